import { withoutItemMarks } from '../question-format/list-marks';
import { type LabAssessmentQuestion, pointsOf, sameAnswer } from './assessment';
import { wholeNumber } from './records';

/** The types that the form can edit. The builder's other types pass through it unchanged. */
export const ROW_TYPES = {
  'multiple-choice': 'Multiple Choice',
  'true-false': 'True / False',
  identification: 'Identification',
  'fill-blanks': 'Fill in the Blank',
};

/** The texts of one row's fields. */
export type RowFields = Record<'type' | 'question' | 'options' | 'answer' | 'points', string>;

export const isEditable = (question: LabAssessmentQuestion): boolean =>
  Object.hasOwn(ROW_TYPES, question.type);

/** False for a key that no answer can meet, such as the letter of an option in place of its text. */
export function canBeRight(question: LabAssessmentQuestion): boolean {
  const { type, options = [], answer } = question;
  if (!isEditable(question)) return true;
  if (type === 'multiple-choice') return options.some(option => sameAnswer(option, answer));
  if (type === 'true-false') return ['true', 'false'].some(value => sameAnswer(value, answer));
  return Boolean(answer.trim());
}

export const fieldsOf = (question?: LabAssessmentQuestion): RowFields => ({
  type: question?.type ?? 'multiple-choice',
  question: question?.question ?? '',
  options: question?.options?.join(', ').trim() ?? '',
  answer: question?.answer ?? '',
  points: String(question ? pointsOf(question) : 1),
});

/**
 * Choices copied as a list from a document, or as cells from a spreadsheet, in the form of the options' field; null
 * for any other text. A field of one line would join them into a single choice.
 */
export function pastedOptions(text: string): string | null {
  const lines = text.split(/[\r\n\t]+/).flatMap(line => line.trim() || []);
  if (lines.length < 2) return null;
  const isLettered = lines.every(
    (line, position) => /^.[.)]/.test(line) && line.toUpperCase().charCodeAt(0) === 65 + position,
  );
  const options = isLettered
    ? lines.map(line => line.replace(/^.[.)]+/, '').trim())
    : withoutItemMarks(lines);
  return options.filter(Boolean).join(', ');
}

/**
 * The question that a row stands for; none while its text is empty. Options that were not touched stay as
 * `loaded` has them, since they may hold commas.
 */
export function questionOfRow(
  fields: RowFields,
  loaded?: LabAssessmentQuestion,
): LabAssessmentQuestion | undefined {
  if (loaded && !isEditable(loaded)) return loaded;
  const text = fields.question.trim();
  if (!text) return undefined;
  const question: LabAssessmentQuestion = {
    ...(loaded?.type === fields.type && loaded),
    type: fields.type as keyof typeof ROW_TYPES,
    question: text,
    answer: fields.answer.trim(),
    points: wholeNumber(fields.points) || 1,
  };
  if (question.type !== 'multiple-choice') return question;
  const typed = fields.options.split(',').map(option => option.trim());
  const untouched = fields.options === fieldsOf(loaded).options ? loaded?.options : undefined;
  return { ...question, options: untouched ?? typed.filter(Boolean) };
}
