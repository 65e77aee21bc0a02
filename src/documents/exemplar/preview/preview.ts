import check from 'icon:check';
import pen from 'icon:pen';
import { html, render } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { page } from '../../../core/page';
import { isMap } from '../../../domain/basics/wire';
import { normalizeExemplarData } from '../../../domain/documents/exemplar';
import { recordOf, textOf } from '../../../domain/documents/values';
import { byId, field } from '../../../ui/elements';
import { restoreLostFocus } from '../../../ui/keep-focus';
import { getSubjectValue } from '../form/form';
import { exemplarDocument } from '../paper/document';
import { setUnsaved, state } from '../state';
import { markEditableCells } from './editing';

export function showInPreview(view: 'empty' | 'progress' | 'document'): void {
  byId('empty-state').hidden = view !== 'empty';
  byId('exemplar-generating-state').hidden = view !== 'progress';
  byId('action-buttons-bar').hidden = view !== 'document';
  byId('generated-output').hidden = view !== 'document';
}

/** On a phone the form and the preview are two tabs. */
export function turnToPreview(): void {
  if (innerWidth <= 992) page.ovranaShowMobilePreview?.();
}

/** After a failure a phone shows the form again, unless there is an earlier document. */
export function turnBackToForm(): void {
  if (innerWidth > 992 || state.currentExemplarData) return;
  page.ovranaShowMobileForm?.();
  restoreLostFocus(byId('generate-btn'), { preventScroll: true });
}

/** On a phone, showing the preview hides the form with the focused button, so the focus moves to the preview. */
export function keepFocusInPreview(): void {
  const title = byId(state.currentExemplarData ? 'exemplar-title' : 'empty-state-title');
  restoreLostFocus(title, { preventScroll: true });
}

/** What stands in for a history entry whose exemplar is no record. */
const blankExemplar = () => ({
  meta: {
    subject: getSubjectValue() || 'Music and Arts',
    quarter: field('term').value,
    weeks: field('week').value,
  },
});

export function drawDocument(exemplar: unknown): void {
  const normalized = normalizeExemplarData(isMap(exemplar) ? exemplar : blankExemplar());
  if (!isMap(exemplar)) normalized.meta.timeAllotment = '';
  // Typing destroys the template's markers inside a cell, so no element of the last document is reused.
  render(keyed(normalized, exemplarDocument(normalized)), byId('generated-output'));
  markEditableCells();
}

/** Holds an exemplar and shows it as the document. */
export function renderExemplarTable(exemplar: unknown): void {
  drawDocument(exemplar);
  Object.assign(state, { currentExemplarData: exemplar, savedId: '' });
  setUnsaved(false);
  showInPreview('document');
  byId('generated-output').scrollIntoView({ behavior: 'smooth', block: 'start' });
}

export function drawEditButton(): void {
  const button = byId('edit-btn');
  button.classList.toggle('btn-primary', state.isEditMode);
  render(state.isEditMode ? html`${check} Done Editing` : html`${pen} Edit Content`, button);
}

export function toggleEditMode(): void {
  state.isEditMode = !state.isEditMode;
  markEditableCells();
  drawEditButton();
  // The colour of a "Fact" or "Bluff" and the target of a link follow from texts that may have been edited.
  if (!state.isEditMode && state.currentExemplarData) drawDocument(state.currentExemplarData);
}

export const documentRoot = (): HTMLElement | null =>
  document.querySelector('#generated-output .exemplar-container');

export function exemplarTitle(): string | undefined {
  const { meta, section1_curriculum: curriculum } = normalizeExemplarData(state.currentExemplarData);
  if (!meta) return;
  const { topic } = recordOf(curriculum?.content);
  const names = [meta.subject, meta.gradeLevel, meta.quarter, meta.weeks, topic];
  return `Lesson Exemplar - ${textOf(names.filter(Boolean), ' ')}`;
}

export function printExemplar(): void {
  if (state.currentExemplarData) print();
}
