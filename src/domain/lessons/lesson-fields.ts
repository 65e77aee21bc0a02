import type { Row } from '../basics/wire';

const text = (value: unknown): string => String(value ?? '');

/** Whatever is no whole number from 0 up counts as the usual one. */
const wholeNumber =
  (usual: number) =>
  (value: unknown): number => {
    const number = Number.parseInt(String(value), 10);
    return number >= 0 ? number : usual;
  };

interface Field {
  /** its name on the platform */
  column: string;
  read: (value: unknown) => unknown;
  /** the id of its control in the lesson dialog */
  control: string;
  /** what the teacher reads where it was changed elsewhere too */
  label: string;
  unit?: string;
}

/**
 * What a teacher fills in of a lesson, each in one control. A line here is all it takes to load, draft, save, merge,
 * export and import a field. Dates, materials, questions and the status each need more than that, and have it where
 * these things are done.
 */
const FIELDS = {
  title: { column: 'title', read: text, control: 'lesson-title-input', label: 'Title' },
  subject: { column: 'subject', read: text, control: 'lesson-subject-input', label: 'Subject' },
  code: { column: 'classroom_code', read: text, control: 'lesson-code-input', label: 'Lesson Code' },
  /** 0 means no limit */
  quizTimer: {
    column: 'quiz_timer',
    read: wholeNumber(30),
    control: 'quiz-timer-input',
    label: 'Quiz Timer',
    unit: 'minutes',
  },
  lifelineCredits: {
    column: 'lifeline_credits',
    read: wholeNumber(5),
    control: 'lifeline-credits-input',
    label: 'Lifeline Credits',
  },
} satisfies Record<string, Field>;

export type LessonFields = { [Name in keyof typeof FIELDS]: ReturnType<(typeof FIELDS)[Name]['read']> };

export const LESSON_FIELDS = Object.entries(FIELDS) as [keyof LessonFields, Field][];

/** Takes these fields from a row, a file, the dialog or a lesson. */
export const readFields = (from: Row): LessonFields =>
  Object.fromEntries(
    LESSON_FIELDS.map(([name, { column, read }]) => [name, read(from[column] ?? from[name])]),
  ) as LessonFields;

/** What counts where a lesson doesn't say it. */
export const USUAL_FIELDS = readFields({});
