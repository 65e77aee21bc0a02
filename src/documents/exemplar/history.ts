import bin from 'icon:trash-can';
import { html, render } from 'lit-html';
import { guestNote, MAX_EXEMPLARS, readList, writeList } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { isMap, type Row } from '../../domain/basics/wire';
import type { ExemplarRequest } from '../../domain/documents/exemplar';
import { recordOf, STORAGE_FULL, textOf } from '../../domain/documents/values';
import { byId, field } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import { buildExemplarPayload, chooseSubject, updateSubjectDropdown } from './form/form';
import { noteAutofilled } from './form/unpack';
import { renderExemplarTable, turnToPreview } from './preview/preview';
import { setUnsaved, state } from './state';
import { showStatusMessage } from './status';

/** What an entry keeps of its request: never the key, the files or the images. */
const KEPT = [
  'gradeLevel',
  'subject',
  'topic',
  'competency',
  'contentStandards',
  'performanceStandards',
  'additionalNotes',
  'term',
  'week',
] as const;

const keptOf = (request: ExemplarRequest) => Object.fromEntries(KEPT.map(name => [name, request[name]]));

interface SavedExemplar extends Pick<ExemplarRequest, (typeof KEPT)[number]> {
  id: string;
  data: unknown;
  createdAt: string;
}

const getSavedExemplars = () => readList<SavedExemplar>(TEACHER_KEYS.exemplars);

function store(history: object[]): boolean {
  const isStored = writeList(TEACHER_KEYS.exemplars, history.slice(0, MAX_EXEMPLARS));
  keepFocus(
    renderSavedList,
    lost => lost.closest('.saved-exemplar') && byId('saved-exemplars-title').focus(),
  );
  return isStored;
}

const isSameLesson = (one: Row, other: Row) =>
  (['gradeLevel', 'subject', 'term', 'week', 'topic'] as const).every(name => one[name] === other[name]);

/**
 * Each section that is written anew adds a version. A full history drops the oldest of those before the only exemplar
 * of another week.
 */
function withoutOldest(history: Row[]): Row[] {
  const version = history.findLastIndex((entry, at) =>
    history.slice(0, at).some(newer => isSameLesson(newer, entry)),
  );
  return history.toSpliced(version, 1);
}

/** Answers whether the history took the exemplar. */
export function saveToStorage(data: unknown, request: ExemplarRequest): boolean {
  const now = new Date();
  const id = String(now.getTime());
  const kept = keptOf(request);
  state.madeFrom = kept;
  const history = [{ id, ...kept, data, createdAt: now.toISOString() }, ...getSavedExemplars()];
  const isStored = store(history.length > MAX_EXEMPLARS ? withoutOldest(history) : history);
  state.savedId = isStored ? id : '';
  setUnsaved(!isStored);
  return isStored;
}

/** Asks where the exemplar on the screen, or its last edit, could not be saved. */
export const mayReplaceExemplar = (): boolean =>
  !state.isUnsaved ||
  confirm('This browser could not save the exemplar on the screen. Put another one in its place?');

function fill(id: string, value: unknown): void {
  if (value) field(id).value = textOf(value);
}

/** The model words these freely ("7", "First Quarter") or leaves them out; the form's own choice then serves. */
function choose(id: string, written: unknown, chosen: string): void {
  fill(id, written || chosen);
  if (!field(id).value) fill(id, chosen);
}

function fillFromMeta(meta: Row, { gradeLevel, term, week }: SavedExemplar): void {
  choose('grade-level', meta.gradeLevel, gradeLevel);
  updateSubjectDropdown();
  if (meta.subject) chooseSubject(textOf(meta.subject));
  choose('term', meta.quarter || meta.term, term);
  choose('week', meta.weeks, week);
  fill('school-name', meta.school);
  fill('teacher-name', meta.teacher);
  fill('section-name', meta.section);
  fill('teaching-dates', meta.teachingDates);
  fill('time-allotment', meta.timeAllotment);
}

function loadSavedExemplar(id: string): void {
  const entry = getSavedExemplars().find(saved => saved.id === id);
  if (!entry?.data || !mayReplaceExemplar()) return;
  renderExemplarTable(entry.data);
  state.savedId = id;
  turnToPreview();
  byId('exemplar-title').focus({ preventScroll: true });
  const { meta, section1_curriculum } = recordOf(entry.data);
  const curriculum = recordOf(section1_curriculum);
  if (isMap(meta)) fillFromMeta(meta, entry);
  fill('topic', entry.topic || recordOf(curriculum.content).topic);
  const aims = {
    melc: [entry.competency, curriculum.learningCompetency],
    'content-standard': [entry.contentStandards, curriculum.contentStandards],
    'performance-standard': [entry.performanceStandards, curriculum.performanceStandards],
  };
  for (const [id, [typed, written]] of Object.entries(aims)) fill(id, typed || written);
  noteAutofilled(Object.entries(aims).flatMap(([id, [typed]]) => (typed ? [] : id)));
  fill('additional-notes', entry.additionalNotes || recordOf(meta).additionalNotes);
  state.madeFrom = keptOf(buildExemplarPayload());
}

function deleteSavedExemplar(id: string): void {
  if (!confirm('Are you sure you want to delete this saved exemplar?')) return;
  if (!store(getSavedExemplars().filter(saved => saved.id !== id)))
    showStatusMessage(STORAGE_FULL, 'warning');
}

function dayOf(createdAt: unknown): string {
  const date = new Date(textOf(createdAt));
  return Number.isNaN(date.getTime())
    ? ''
    : date.toLocaleDateString(undefined, { month: 'short', day: 'numeric', year: 'numeric' });
}

const card = ({ id, subject, gradeLevel, topic, term, week, createdAt }: SavedExemplar) => html`
  <li class="file-card saved-exemplar">
    <div>
      <p class="row"><strong class="clipped">${textOf(subject)}</strong><span class="badge info">${textOf(gradeLevel)}</span></p>
      <p class="clipped">${textOf(topic || 'Untitled Lesson')}</p>
      <p class="soft">${textOf([term || 'Quarter 1', week, dayOf(createdAt)].filter(Boolean), ' · ')}</p>
    </div>
    <button class="btn" type="button" @click=${() => loadSavedExemplar(id)}>Load</button>
    <button class="btn btn-quiet btn-icon" type="button" title="Delete" aria-label="Delete"
      @click=${() => deleteSavedExemplar(id)}>${bin}</button>
  </li>`;

export function renderSavedList(): void {
  const history = getSavedExemplars();
  byId('saved-exemplars-note').textContent = guestNote() || 'Saved in browser';
  render(
    history.length ? history.map(card) : html`<li class="soft">No saved exemplars yet.</li>`,
    byId('saved-exemplars-list'),
  );
}
