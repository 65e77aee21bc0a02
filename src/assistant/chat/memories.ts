/*
 * Keeps what was learnt about the teacher and draws the drawer that lists it. A change is held as
 * a function rather than as a finished list, and is replayed over whatever is stored just before
 * writing, so entries from another tab survive. Learning, deleting and clearing all take this one
 * path: queue the change, load, save, redraw.
 */
import brain from 'icon:brain';
import bin from 'icon:trash-can';
import cross from 'icon:xmark';
import { html, type TemplateResult } from 'lit-html';
import { readJson, writeKey } from '../../core/device/browser-storage';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import {
  findMemories,
  memoriesOf,
  memoryLabel,
  type TeacherMemory,
  withMemories,
} from '../../domain/assistant/memories';
import { assistant } from '../state';
import { iconButton } from './icon-button';
import { redraw, view } from './view-state';

/**
 * A change runs again on each load until a write succeeds, so it must work on whatever list it
 * gets and must not rely on positions.
 */
type Change = (memories: TeacherMemory[]) => TeacherMemory[];

/** What was learnt or forgotten here and is not stored yet. */
let unsaved: Change[] = [];

export function saveMemories(): void {
  // After a failed write the queue stays, and the next load applies the same changes again.
  if (writeKey('localStorage', TEACHER_KEYS.assistantMemories, JSON.stringify(assistant.memories)))
    unsaved = [];
}

/** Another tab may have learnt or forgotten something meanwhile. What is not stored yet goes over that. */
export function loadMemories(): void {
  const stored = memoriesOf(readJson('localStorage', TEACHER_KEYS.assistantMemories));
  // With A and B stored and a deletion of A still waiting, the result is B alone.
  assistant.memories = unsaved.reduce((memories, change) => change(memories), stored);
}

function changeMemories(change: Change): void {
  // The change has to be queued before loading, because loading is what applies it.
  unsaved.push(change);
  loadMemories();
  saveMemories();
  redraw();
}

export function extractMemories(userMessage: string): void {
  const found = findMemories(userMessage, Date.now());
  if (found.length) changeMemories(memories => withMemories(memories, found));
}

const focusDrawer = () => document.getElementById('ovrana-ai-memory-modal')?.focus();

export function deleteMemory(index: number): void {
  // The index belongs to the list as drawn, and the reload inside changeMemories may shift
  // positions. The entry is therefore looked up first and then matched by type and value, which
  // also removes exact duplicates.
  const { type, value } = assistant.memories[index];
  changeMemories(memories => memories.filter(memory => memory.type !== type || memory.value !== value));
  // The pressed button can vanish along with its row, so focus moves to the drawer instead of
  // being lost.
  focusDrawer();
}

export const clearMemories = (): void => changeMemories(() => []);

export function toggleMemoryModal(): void {
  if (!view.showsMemories) loadMemories();
  // The drawer has to be shown before it is focused, since a hidden element can't take focus.
  redraw({ showsMemories: !view.showsMemories });
  if (view.showsMemories) focusDrawer();
  else document.querySelector<HTMLElement>('.ovrana-ai-open-memories')?.focus();
}

const memoryRow = ({ type, value }: TeacherMemory, index: number) =>
  html`<li>
    <span><strong>${memoryLabel(type)}:</strong> ${value}</span>
    ${iconButton(`Delete ${memoryLabel(type)}: ${value}`, bin, () => deleteMemory(index))}
  </li>`;

export const renderMemoriesList = (): TemplateResult =>
  html`<div id="ovrana-ai-memory-modal" tabindex="-1" role="group" aria-labelledby="ovrana-ai-memory-title"
    ?hidden=${!view.showsMemories}>
    <div class="ovrana-ai-header row nowrap">
      <h2 id="ovrana-ai-memory-title" class="row nowrap">${brain} Teacher Memory Profile</h2>
      ${iconButton('Close', cross, toggleMemoryModal)}
    </div>
    <p class="hint">The AI automatically remembers your teaching context to personalize lesson planning and advice:</p>
    <ul id="ovrana-ai-memory-list" class="stack">
      ${
        assistant.memories.length
          ? assistant.memories.map(memoryRow)
          : html`<li class="empty-state">No teacher memories recorded yet. Talk to the assistant to save your subject, grade level, and preferences!</li>`
      }
    </ul>
    <button class="btn btn-danger" type="button" @click=${clearMemories}>${bin} Clear All Memories</button>
  </div>`;
