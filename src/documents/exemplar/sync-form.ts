import { isMap } from '../../domain/basics/wire';
import { isSameButForTypos } from '../../domain/documents/typos';
import { type Fields, recordOf, textOf } from '../../domain/documents/values';
import { byId, field } from '../../ui/elements';
import { buildExemplarPayload, chooseSubject, showClassAndDates, updateSubjectDropdown } from './form/form';
import { noteAutofilled } from './form/unpack';
import { writeHeld } from './preview/editing';
import { drawDocument, renderExemplarTable, turnToPreview } from './preview/preview';
import {
  getSavedExemplars,
  isSameLesson,
  keptOf,
  mayReplaceExemplar,
  type SavedExemplar,
} from './saved-exemplars';
import { state } from './state';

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
  teachingDates: 'teaching-dates',
} as const;

type TextName = keyof typeof TEXTS;
type LessonTexts = Record<TextName, string>;
const TEXT_NAMES = Object.keys(TEXTS) as TextName[];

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
    teachingDates: textOf(recordOf(meta).teachingDates),
  };
}

/** What Load has put into the form. The exemplar may have been edited or deleted since. */
let loadedTexts: LessonTexts | undefined;

/** What the form says of a lesson that no saved exemplar is about. */
function typedTexts() {
  const form = buildExemplarPayload();
  const lessons = getSavedExemplars().map(textsOf);
  if (loadedTexts) lessons.push(loadedTexts);
  return TEXT_NAMES.filter(
    name => form[name].trim() && !lessons.some(lesson => isSameButForTypos(lesson[name], form[name])),
  );
}

/** Standards are found anew, and dates alone are no work. */
const isWork = (name: TextName): boolean => ['topic', 'competency', 'additionalNotes'].includes(name);

export const isTyped = (): boolean => typedTexts().some(isWork);

export function loadSavedExemplar(id: string): void {
  const entry = getSavedExemplars().find(saved => saved.id === id);
  if (!entry?.data) return;
  const texts = textsOf(entry);
  const typed = typedTexts();
  if (!mayReplaceExemplar(typed.some(name => isWork(name) && texts[name]))) return;
  renderExemplarTable(entry.data);
  state.savedId = id;
  turnToPreview();
  byId('exemplar-title').focus({ preventScroll: true });
  // Her own standards and dates hold for more than one lesson.
  const inForm = TEXT_NAMES.filter(
    name =>
      (name === 'teachingDates' || entry[name]) && field(TEXTS[name]).value.trim() === texts[name].trim(),
  );
  const { meta } = recordOf(entry.data);
  if (isMap(meta)) fillFromMeta(meta, entry);
  loadedTexts = texts;
  const filled = TEXT_NAMES.filter(name => texts[name] || !typed.includes(name));
  for (const name of filled) field(TEXTS[name]).value = texts[name];
  const ofThisLesson = filled.filter(name => !isWork(name) || (name === 'competency' && !entry.competency));
  noteAutofilled(ofThisLesson.filter(name => !inForm.includes(name)).map(name => TEXTS[name]));
  showClassAndDates();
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
    });
}

/** The form's lists for what these cells correct. */
const LISTS: Record<string, 'term' | 'week'> = { 'meta.quarter': 'term', 'meta.weeks': 'week' };

/** The form follows the document, too, or an exemplar made anew would have the wrong choice again. */
export function followCorrection(path: string, text: string): void {
  const { madeFrom } = state;
  const id = LISTS[path];
  if (!id || !madeFrom) return;
  const { value, options } = byId<HTMLSelectElement>(id);
  if (![...options].some(option => option.value === text)) return;
  // Another choice may be the next lesson's.
  if (value === madeFrom[id]) field(id).value = text;
  madeFrom[id] = text;
}
