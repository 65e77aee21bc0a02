/*
 * Joins the separate lists of a teacher's laboratories into one row per admission, from which the
 * averages and the CSV export are made. Each try is first sorted into the assessment's present
 * quiz or an earlier one, and the best of each quiz is then picked. The summary and the export
 * read only the finished rows, so a change to how tries are matched belongs in the join. Tries
 * must arrive with the newest first, because ties and the grouping of earlier quizzes depend on
 * that order.
 */
import { csvField } from '../basics/csv';
import { groupBy } from '../basics/group-by';
import { byNumbers } from '../basics/order';
import { ASKED, isSameQuiz, isTryAt, type LabAssessment, passingScoreOf, scoreAnswers } from './assessment';
import { findTopic } from './catalogue';
import { percentOf, summarizeProgress } from './progress';
import {
  bestOf,
  isNewerThanGrade,
  type LabAccessRow,
  type LabAssessmentResult,
  type LabCode,
  type LabSubmission,
  sameEntrant,
  sameId,
} from './records';

export interface ResultLists {
  codes: LabCode[];
  access: LabAccessRow[];
  /**
   * The join takes the first one that matches an entrant.
   */
  submissions: LabSubmission[];
  /** the newest first */
  assessmentResults: LabAssessmentResult[];
  assessments: LabAssessment[];
}

/** One student under one lab code. */
export interface ResultRow {
  access: LabAccessRow;
  /**
   * Missing when no listed code has the admission's id.
   */
  code?: LabCode;
  /** empty for a topic that the catalogue lacks */
  title: string;
  submission?: LabSubmission;
  /** the best one at the assessment's questions of now */
  result?: LabAssessmentResult;
  /** how often the student has answered these */
  tries: number;
  /** The best result of each quiz that the assessment was before, the newest first. */
  earlier: LabAssessmentResult[];
  percent: number;
  isCompleted: boolean;
}

/** As a class record lists them. */
export const bySectionAndName = (a: LabAccessRow, b: LabAccessRow): number =>
  byNumbers(a.section ?? '', b.section ?? '') || byNumbers(a.student_name ?? '', b.student_name ?? '');

/**
 * Keeps the order of the admissions, and gives a row even to a student without a submission or a
 * try.
 */
export const joinResults = (lists: ResultLists): ResultRow[] =>
  lists.access.map(entrant => {
    const code = lists.codes.find(({ id }) => sameId(id, entrant.lab_code_id));
    const { done, total, percent } = summarizeProgress(entrant.step_progress);
    const taken = lists.assessmentResults.filter(result => sameEntrant(result, entrant));
    const assessment = lists.assessments.find(each => sameId(each.lab_code_id, entrant.lab_code_id));
    const askedIn = ({ answers }: LabAssessmentResult) => answers?.[ASKED];
    // Without an assessment there is nothing to compare with, so every try is current. So is a try
    // that holds no marks.
    const isNow = (result: LabAssessmentResult) =>
      !assessment || isTryAt(assessment.questions, askedIn(result));
    const current = taken.filter(isNow);
    const before = taken.filter(result => !isNow(result));
    // The key is the newest try of the same quiz. A try always matches itself, so a key is always
    // found, and `String` changes nothing here because tries without marks never get into
    // `before`.
    const earlier = groupBy(before, result =>
      before.find(other => isSameQuiz(String(askedIn(other)), String(askedIn(result)))),
    );
    return {
      access: entrant,
      code,
      title: findTopic(code?.topic_id)?.title ?? '',
      submission: lists.submissions.find(submission => sameEntrant(submission, entrant)),
      result: bestOf(current, assessment && scoreAnswers(assessment.questions, {}).total),
      tries: current.length,
      earlier: [...earlier.values()].map(results => bestOf(results)!),
      percent,
      isCompleted: done === total,
    };
  });

// In whole numbers: 100 × 0.55 is a little more than 55, which would fail a student who is exactly at the mark.
export const isPassed = (result: LabAssessmentResult): boolean =>
  result.score * 100 >= result.total * passingScoreOf(result);

/**
 * An empty list gives 0 instead of NaN.
 */
const mean = (values: number[]) =>
  values.length ? Math.round(values.reduce((sum, value) => sum + value, 0) / values.length) : 0;

/**
 * Progress averages all rows, but the scores only those that have one: `?? []` drops a missing
 * score and keeps a 0. The assessment percentage is out of the try's own total, not the total of
 * now.
 */
export const summarizeResults = (rows: ResultRow[]) => ({
  entered: rows.length,
  completed: rows.filter(row => row.isCompleted).length,
  progress: mean(rows.map(row => row.percent)),
  assessment: mean(rows.flatMap(({ result }) => (result ? [percentOf(result.score, result.total)] : []))),
  output: mean(rows.flatMap(({ submission }) => submission?.score ?? []).map(Number)),
});

export const NEWER_LINK = 'Newer than the grade';
export const earlierScores = (results: LabAssessmentResult[]): string =>
  `Earlier quiz: ${results.map(({ score, total }) => `${score}/${total}`).join(', ')}`;

/**
 * Empty text when neither remark applies.
 */
const remarksOn = ({ submission, earlier }: ResultRow) =>
  [
    ...(submission && isNewerThanGrade(submission) ? [`Output link: ${NEWER_LINK.toLowerCase()}`] : []),
    ...(earlier.length ? [earlierScores(earlier)] : []),
  ].join('; ');

type ShownUsername = (username: string) => string;

/**
 * The order here is the order of the columns; headings and values stay aligned because both are
 * read from this list.
 */
const CSV_COLUMNS: [heading: string, value: (row: ResultRow, shownUsername: ShownUsername) => unknown][] = [
  ['Lab Code', ({ code }) => code?.code],
  ['Laboratory', ({ title }) => title],
  ['Student', ({ access }) => access.student_name],
  ['Username', ({ access }, shownUsername) => shownUsername(access.student_lrn)],
  ['Section', ({ access }) => access.section],
  ['Progress %', ({ percent }) => `${percent}%`],
  ['Completed', ({ isCompleted }) => (isCompleted ? 'Yes' : 'No')],
  ['Output Link', ({ submission }) => submission?.output_link],
  ['Output Score', ({ submission }) => submission?.score],
  ['Assessment Score', ({ result }) => result?.score],
  ['Assessment Total', ({ result }) => result?.total],
  ['Notes', ({ submission }) => submission?.teacher_notes],
  ['Remarks', remarksOn],
];

/**
 * `shownUsername` changes only what is printed, since the rows are already joined by the stored
 * username.
 */
export function resultsCsv(rows: ResultRow[], shownUsername: ShownUsername = username => username): string {
  // Values go through `csvField`, as names and notes may hold commas, quotes or line breaks; the
  // fixed headings hold none.
  const lines = [
    CSV_COLUMNS.map(([heading]) => heading),
    ...rows.map(row => CSV_COLUMNS.map(([, value]) => csvField(value(row, shownUsername)))),
  ].map(fields => fields.join(','));
  return `${lines.join('\n')}\n`;
}
