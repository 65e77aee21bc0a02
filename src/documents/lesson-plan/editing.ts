import type { LessonPlan } from '../../domain/documents/lesson-plan';
import { textOf } from '../../domain/documents/values';
import { drawPlan, redraw } from './draw';
import { state } from './state';

/** Of two parts with one key, the first is the one edited. */
const sectionOf = (key: string) => state.generatedLessonPlan?.sections.find(section => section.key === key);

const bodyOf = (key: string) => document.getElementById(`lp-section-body-${key}`);
const editorOf = (key: string) => bodyOf(key)?.querySelector('textarea');

export function lpEditSection(key: string): void {
  if (!sectionOf(key)) return;
  state.editing.add(key);
  drawPlan();
  bodyOf(key)?.querySelector('textarea')?.focus();
}

/** The other open editors stay, with what was typed there. */
export function lpCancelSectionEdit(key: string): void {
  state.editing.delete(key);
  drawPlan();
  bodyOf(key)?.parentElement?.querySelector('button')?.focus();
}

/** Writes the text of a part's editor into the plan. Answers whether that editor is open. */
function applyEdit(key: string): boolean {
  const section = sectionOf(key);
  const editor = editorOf(key);
  if (!section || !editor) return false;
  section.content = textOf(editor.value);
  return true;
}

export function lpSaveSectionEdit(key: string): void {
  if (applyEdit(key)) lpCancelSectionEdit(key);
}

export function applyOpenEdits(): void {
  for (const key of state.editing) applyEdit(key);
  redraw();
}

/** The open plan as the teacher sees it, with the text in its open editors. These stay open, and can be cancelled. */
export function editedPlan(): LessonPlan | null {
  const plan = structuredClone(state.generatedLessonPlan);
  for (const key of state.editing) {
    const section = plan?.sections.find(part => part.key === key);
    if (section) section.content = editorOf(key)?.value ?? section.content;
  }
  return plan;
}

/** Whether the open plan holds anything that its entry lacks. */
export const hasUnsavedPlan = (): boolean =>
  state.generatedLessonPlan !== null &&
  (state.editing.size > 0 || JSON.stringify(state.generatedLessonPlan) !== state.savedPlan);
