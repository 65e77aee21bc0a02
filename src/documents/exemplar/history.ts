import bin from 'icon:trash-can';
import { html, render } from 'lit-html';
import { howLongKept, readStoredList, writeStoredList } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { isMap } from '../../domain/basics/wire';
import { isSameButForTypos } from '../../domain/documents/typos';
import { type Fields, recordOf, STORAGE_FULL, textOf } from '../../domain/documents/values';
import { byId, field } from '../../ui/elements';
import { keepFocus } from '../../ui/keep-focus';
import {
  buildExemplarPayload,
  chooseSubject,
  type ExemplarRequest,
  updateSubjectDropdown,
} from './form/form';
import { noteAutofilled } from './form/unpack';
import { writeHeld } from './preview/editing';
import { drawDocument, renderExemplarTable, turnToPreview } from './preview/preview';
import { setUnsaved, state } from './state';
import { showStatusMessage } from './status';

const MAX_SAVED = 100;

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

export type LessonFields = Record<(typeof KEPT)[number], string>;

const keptOf = (request: ExemplarRequest) =>
  Object.fromEntries(KEPT.map(name => [name, request[name]])) as LessonFields;

export interface SavedExemplar extends LessonFields {
  id: string;
  data: unknown;
  createdAt: string;
}

const getSavedExemplars = () => readStoredList<SavedExemplar>(TEACHER_KEYS.exemplars);

function store(history: object[]): boolean {
  const isStored = writeStoredList(TEACHER_KEYS.exemplars, history);
  keepFocus(
    renderSavedList,
    lost => lost.closest('.saved-exemplar') && byId('saved-exemplars-title').focus(),
  );
  return isStored;
}

export const isSameLesson = (one: LessonFields, other: LessonFields) =>
  (['gradeLevel', 'term', 'week'] as const).every(name => one[name] === other[name]) &&
  (['subject', 'topic'] as const).every(name => isSameButForTypos(one[name], other[name]));

/**
 * The exemplar that goes first where there is no room: the oldest version of a lesson that has a newer one, since each
 * section that is written anew adds a version, or else the oldest of all.
 */
function mostExpendable(history: SavedExemplar[]): SavedExemplar {
  const oldVersion = history.findLast((older, at) =>
    history.slice(0, at).some(newer => isSameLesson(newer, older)),
  );
  return oldVersion ?? history.at(-1)!;
}

/**
 * Puts a new entry in front of the history. Where there is no room, the teacher is asked about one older exemplar after
 * the other, since each may hold what she has written. Another tab can save while she reads the question, so each try
 * reads the history anew.
 */
function addToHistory(entry: SavedExemplar, deleted: string[] = []): 'stored' | 'full' | 'declined' {
  const history = [entry, ...getSavedExemplars().filter(({ id }) => !deleted.includes(id))];
  if ((deleted.length || history.length <= MAX_SAVED) && store(history)) return 'stored';
  if (history.length === 1) return 'full';
  const { id, topic, subject, createdAt } = mostExpendable(history);
  const name = textOf([topic || 'Untitled Lesson', subject, dayOf(createdAt)].filter(Boolean), ' · ');
  const question = `There is no room for another exemplar. Delete this older one, with what you wrote into it?\n\n${name}`;
  return confirm(question) ? addToHistory(entry, [...deleted, id]) : 'declined';
}

const WHY_NOT_STORED = {
  full: STORAGE_FULL,
  declined: 'Not saved: the older exemplars stay. Download this one as a Word file.',
};

/** Answers why the history did not take the exemplar; empty if it did. */
export function saveToStorage(data: unknown, request: ExemplarRequest): string {
  const now = new Date();
  const id = String(now.getTime());
  const keptRequest = keptOf(request);
  state.madeFrom = keptRequest;
  const entry = { id, ...keptRequest, data, createdAt: now.toISOString() };
  const outcome = addToHistory(entry);
  const isStored = outcome === 'stored';
  state.savedId = isStored ? id : '';
  setUnsaved(!isStored);
  return isStored ? '' : WHY_NOT_STORED[outcome];
}

/** Asks where the exemplar on the screen, or its last edit, could not be saved, and where a typed lesson would go too. */
export function mayReplaceExemplar(replacesTyped = false): boolean {
  const losses = [
    state.isUnsaved && 'The exemplar on the screen is not saved.',
    replacesTyped && 'The lesson in the form is not saved.',
  ].filter(Boolean);
  return !losses.length || confirm(`${losses.join(' ')} Put another one in its place?`);
}

function fill(id: string, value: unknown): void {
  if (value) field(id).value = textOf(value);
}

/** The model words these freely ("7", "First Quarter") or leaves them out; the form's own choice then serves. */
function choose(id: string, fromModel: unknown, fromForm: string): void {
  fill(id, fromModel || fromForm);
  if (!field(id).value) fill(id, fromForm);
}

const TEACHER_DETAILS = Object.entries({
  'school-name': 'school',
  'teacher-name': 'teacher',
  'section-name': 'section',
  'teaching-dates': 'teachingDates',
  'time-allotment': 'timeAllotment',
});

function fillFromMeta(meta: Fields, { gradeLevel, term, week }: SavedExemplar): void {
  choose('grade-level', meta.gradeLevel, gradeLevel);
  updateSubjectDropdown();
  if (meta.subject) chooseSubject(textOf(meta.subject));
  choose('term', meta.quarter || meta.term, term);
  choose('week', meta.weeks, week);
  for (const [id, name] of TEACHER_DETAILS) fill(id, meta[name]);
}

/** The form's fields for a lesson's texts. */
const TEXTS = {
  topic: 'topic',
  competency: 'melc',
  contentStandards: 'content-standard',
  performanceStandards: 'performance-standard',
  additionalNotes: 'additional-notes',
} as const;

type LessonTexts = Record<keyof typeof TEXTS, string>;

/** What the form says of a saved exemplar's lesson: what was typed for it, and for the rest the document's own text. */
function textsOf(entry: SavedExemplar): LessonTexts {
  const { meta, section1_curriculum } = recordOf(entry.data);
  const curriculum = recordOf(section1_curriculum);
  return {
    topic: textOf(entry.topic || recordOf(curriculum.content).topic),
    competency: textOf(entry.competency || curriculum.learningCompetency),
    contentStandards: textOf(entry.contentStandards || curriculum.contentStandards),
    performanceStandards: textOf(entry.performanceStandards || curriculum.performanceStandards),
    additionalNotes: textOf(entry.additionalNotes || recordOf(meta).additionalNotes),
  };
}

/** What Load has put into the form. The exemplar may have been edited or deleted since. */
let loadedTexts: LessonTexts | undefined;

/** What the form says of a lesson that no saved exemplar is about. */
function typedTexts() {
  const form = buildExemplarPayload();
  const lessons = getSavedExemplars().map(textsOf);
  if (loadedTexts) lessons.push(loadedTexts);
  return (['topic', 'competency', 'additionalNotes'] as const).filter(
    name => form[name].trim() && !lessons.some(lesson => isSameButForTypos(lesson[name], form[name])),
  );
}

export const isTyped = (): boolean => typedTexts().length > 0;

function loadSavedExemplar(id: string): void {
  const entry = getSavedExemplars().find(saved => saved.id === id);
  if (!entry?.data) return;
  const texts = textsOf(entry);
  if (!mayReplaceExemplar(typedTexts().some(name => texts[name]))) return;
  renderExemplarTable(entry.data);
  state.savedId = id;
  turnToPreview();
  byId('exemplar-title').focus({ preventScroll: true });
  const { meta } = recordOf(entry.data);
  if (isMap(meta)) fillFromMeta(meta, entry);
  loadedTexts = texts;
  for (const [name, text] of Object.entries(texts)) fill(TEXTS[name as keyof LessonTexts], text);
  const aims = ['competency', 'contentStandards', 'performanceStandards'] as const;
  noteAutofilled(aims.filter(name => !entry[name]).map(name => TEXTS[name]));
  state.madeFrom = keptOf(buildExemplarPayload());
}

/**
 * The document names the teacher and her class. They may be typed after it was made, or be those of the next lesson, which
 * a colleague may teach.
 */
export function listenForTeacherDetails(): void {
  for (const [id, name] of TEACHER_DETAILS)
    field(id).addEventListener('change', () => {
      const { currentExemplarData: held, madeFrom } = state;
      if (!isMap(held) || !madeFrom || !isSameLesson(madeFrom, buildExemplarPayload())) return;
      writeHeld(held, `meta.${name}`, field(id).value);
      drawDocument(held);
      renderSavedList();
    });
}

/** The form's lists for what these cells correct. */
const LISTS: Record<string, 'term' | 'week'> = { 'meta.quarter': 'term', 'meta.weeks': 'week' };

/** The form follows the document, too, or an exemplar made anew would have the wrong choice again. */
export function followCorrection(path: string, text: string): void {
  renderSavedList();
  const { madeFrom } = state;
  const id = LISTS[path];
  if (!id || !madeFrom) return;
  const { value, options } = byId<HTMLSelectElement>(id);
  if (![...options].some(option => option.value === text)) return;
  // Another choice may be the next lesson's.
  if (value === madeFrom[id]) field(id).value = text;
  madeFrom[id] = text;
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

function card({ id, subject, gradeLevel, topic, term, week, createdAt, data }: SavedExemplar) {
  // They can be corrected in the document.
  const { quarter, weeks } = recordOf(recordOf(data).meta);
  return html`
  <li class="file-card saved-exemplar">
    <div>
      <p class="row"><strong class="one-line">${textOf(subject)}</strong><span class="badge info">${textOf(gradeLevel)}</span></p>
      <p class="one-line">${textOf(topic || 'Untitled Lesson')}</p>
      <p class="soft">${textOf([quarter || term || 'Quarter 1', weeks || week, dayOf(createdAt)].filter(Boolean), ' · ')}</p>
    </div>
    <button class="btn" type="button" @click=${() => loadSavedExemplar(id)}>Load</button>
    <button class="btn btn-quiet btn-icon" type="button" title="Delete" aria-label="Delete"
      @click=${() => deleteSavedExemplar(id)}>${bin}</button>
  </li>`;
}

export function renderSavedList(): void {
  const history = getSavedExemplars();
  byId('saved-exemplars-note').textContent = howLongKept() || 'Saved in browser';
  render(
    history.length ? history.map(card) : html`<li class="soft">No saved exemplars yet.</li>`,
    byId('saved-exemplars-list'),
  );
}
