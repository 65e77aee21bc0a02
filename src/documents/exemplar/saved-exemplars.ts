import { readStoredList, writeStoredList } from '../../core/device/stored-list';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { isSameButForTypos } from '../../domain/documents/typos';
import { STORAGE_FULL, textOf } from '../../domain/documents/values';
import type { ExemplarRequest } from './form/form';
import { setUnsaved, state } from './state';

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

export const keptOf = (request: ExemplarRequest) =>
  Object.fromEntries(KEPT.map(name => [name, request[name]])) as LessonFields;

export interface SavedExemplar extends LessonFields {
  id: string;
  data: unknown;
  createdAt: string;
}

export const getSavedExemplars = (): SavedExemplar[] => readStoredList(TEACHER_KEYS.exemplars);

let redrawList = (): void => {};

export function onExemplarsStored(listener: () => void): void {
  redrawList = listener;
}

export function storeExemplars(exemplars: object[]): boolean {
  const isStored = writeStoredList(TEACHER_KEYS.exemplars, exemplars);
  redrawList();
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

export function dayOf(createdAt: unknown): string {
  const date = new Date(textOf(createdAt));
  return Number.isNaN(date.getTime())
    ? ''
    : date.toLocaleDateString(undefined, { month: 'short', day: 'numeric', year: 'numeric' });
}

/**
 * Puts a new entry in front of the history. Where there is no room, the teacher is asked about one older exemplar after
 * the other, since each may hold what she has written. Another tab can save while she reads the question, so each try
 * reads the history anew.
 */
function addToHistory(entry: SavedExemplar, deleted: string[] = []): 'stored' | 'full' | 'declined' {
  const history = [entry, ...getSavedExemplars().filter(({ id }) => !deleted.includes(id))];
  if ((deleted.length || history.length <= MAX_SAVED) && storeExemplars(history)) return 'stored';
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
