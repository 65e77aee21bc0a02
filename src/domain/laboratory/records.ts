import { isMap } from '../basics/wire';
import { readStepProgress, type StepProgress } from './progress';

/** The platform may send an id as a number or as its decimal text. */
export type Id = number | string;

export const sameId = (a: Id | null | undefined, b: Id | null | undefined): boolean =>
  String(a) === String(b);

/** The whole number at the start of a typed text, or null. */
export function wholeNumber(text: string): number | null {
  const number = Number.parseInt(text, 10);
  return Number.isNaN(number) ? null : number;
}

export interface LabCode {
  id: Id;
  topic_id: string;
  teacher_id: number;
  code: string;
  active: boolean;
  access_count?: number;
  submission_count?: number;
}

/** Whose record something is. */
export interface Entrant {
  lab_code_id: Id;
  student_lrn: string;
}

export const sameEntrant = (a: Entrant, b: Entrant): boolean =>
  sameId(a.lab_code_id, b.lab_code_id) && a.student_lrn === b.student_lrn;

/** A student's admission to one laboratory. */
export interface LabAccess extends Entrant {
  code: string;
  topic_id: string;
  student_name: string;
  section: string;
  step_progress: StepProgress;
}

/** An admission as the teacher's list has it. */
export interface LabAccessRow extends LabAccess {
  id: Id;
}

export interface LabSubmission extends Entrant {
  id: Id;
  output_link: string;
  score: number | null;
  teacher_notes: string | null;
  status?: string | null;
}

export const isGrade = (text: string): boolean => /^(100|\d{1,2})$/.test(text);

/** Every grade sets "graded", which the platform takes back when another link comes. */
export const isNewerThanGrade = ({ score, teacher_notes, status }: LabSubmission): boolean =>
  Boolean(status) && status !== 'graded' && ((score ?? null) !== null || Boolean(teacher_notes));

export interface LabAssessmentResult extends Entrant {
  score: number;
  total: number;
  passing_score?: number | null;
  answers?: Record<string, unknown>;
}

/**
 * The one that counts of a student's tries, which come the newest first. Since a teacher can add questions, points count out of
 * the total of now, or out of their own where that is more. Of equal tries the older one counts.
 */
export function bestOf<Result extends { score: number; total: number }>(
  results: Result[],
  totalNow = results[0]?.total,
): Result | undefined {
  const share = ({ score, total }: Result) => score / (Math.max(total, totalNow) || 1);
  return results.reduceRight<Result | undefined>(
    (best, result) => (best && share(best) >= share(result) ? best : result),
    undefined,
  );
}

/** The admission in a reply or a stored value; null when it names no code and student. */
export function readAccess(value: unknown): LabAccess | null {
  if (!isMap(value)) return null;
  const text = (name: string) =>
    ['string', 'number'].includes(typeof value[name]) ? String(value[name]) : '';
  if (!text('lab_code_id') || !text('student_lrn')) return null;
  return {
    lab_code_id: value.lab_code_id as Id,
    code: text('code'),
    topic_id: text('topic_id'),
    student_lrn: text('student_lrn'),
    student_name: text('student_name'),
    section: text('section'),
    step_progress: readStepProgress(value.step_progress),
  };
}
