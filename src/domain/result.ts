import { calculateScoreFromAnswers, toTwoDecimals } from './grading';
import type { Lesson } from './lesson';
import type { QuestionType } from './question';
import { assignedSetOf, studentOf } from './result-row';
import { gradedAnswersOf } from './result-summary';
import { deviceSwitch, readReport } from './violation-report';
import { fromJson, isMap, type Row } from './wire';

/** One graded item of a completed attempt. */
export interface GradedAnswer {
  question: string;
  selected: string;
  selectedLetter: string;
  correct: string;
  correctLetter: string;
  isCorrect: boolean;
  type: QuestionType;
  /** essays only */
  points?: number;
  essayPending: boolean;
  essayScore?: number;
  _originalIndex?: number;
}

export interface ScoreInfo {
  correct: number;
  total: number;
  percentage: number;
  essayPending: boolean;
  essayCount: number;
  essayScore: number;
  essayTotalPoints: number;
}

/** The answers of a running attempt, by question key ("question-0", "question-3-pair-1"). */
export type AnswerMap = Record<string, unknown>;

/** One student's attempt at one lesson, as kept in memory. */
export interface Result {
  id: number | string;
  lessonId: number | string;
  studentLrn: string;
  student_lrn?: string;
  student_username?: string;
  studentUsername?: string;
  studentName: string;
  lessonCode: string;
  lessonTitle: string;
  score: number;
  correct: number;
  total: number;
  total_questions?: number;
  /** a graded list is shared by all readings of a row: whoever changes it sets a new one */
  answers: readonly Readonly<GradedAnswer>[] | AnswerMap;
  rawAnswers?: unknown;
  date: string;
  status: 'in_progress' | 'completed';
  assessmentStarted?: boolean;
  startTime?: string | number | null;
  currentPage?: number;
  quizTimer?: number;
  timeTaken?: number | null;
  submission_mode?: string;
  assigned_set?: string;
  violationReport?: unknown;
  device_switched?: number;
  deviceSwitched?: boolean;
  device_switch_count?: number;
  deviceSwitchCount?: number;
  active_device_id?: string | null;
  locked_answers?: unknown;
  lockedAnswers?: unknown;
  lifeline_credits?: number | null;
  lifelineCredits?: number | null;
  /** false for an attempt completed here whose save has failed or is not confirmed yet */
  cloudSaved?: boolean;
  [extra: string]: unknown;
}

/** The answers of a row, 10 kB of text each: parsed when somebody asks, and only once for the same text. */
class StoredAnswers {
  private parsed?: { value: unknown };
  constructor(readonly source: unknown) {}

  get value(): unknown {
    this.parsed ??= { value: fromJson(this.source) ?? [] };
    return this.parsed.value;
  }
}

/** The dashboard reads its rows anew every few seconds. Results that it has dropped go from here too. */
const lastRead = new Map<Result['id'], WeakRef<StoredAnswers>>();

function storedAnswers(row: Row): StoredAnswers {
  const last = lastRead.get(row.id)?.deref();
  if (last && last.source === row.answers) return last;
  const answers = new StoredAnswers(row.answers);
  lastRead.set(row.id, new WeakRef(answers));
  return answers;
}

/** A field that is worked out when first read. It can be set, copied and stored like any other. */
function defer<Key extends keyof Result>(result: Result, key: Key, read: () => Result[Key]): void {
  const settle = (value: Result[Key]) => {
    Object.defineProperty(result, key, { value, writable: true, enumerable: true, configurable: true });
    return value;
  };
  Object.defineProperty(result, key, {
    get: () => settle(read()),
    set: settle,
    enumerable: true,
    configurable: true,
  });
}

/** A row of the results list. Without its lesson, the answers of an attempt under way are not graded. */
export function readResult(row: Row, lesson?: Lesson | null): Result {
  const student = studentOf(row);
  const inProgress = row.status === 'in_progress';
  const stored = storedAnswers(row);
  const storedReport = row.violation_report || row.violationReport;
  const report = readReport(storedReport);
  const device = deviceSwitch(row, report);
  const lifelines = 'lifeline_credits' in row ? row.lifeline_credits : 5;
  const locks = row.locked_answers || row.lockedAnswers || null;

  const result = {
    id: row.id,
    lessonId: row.lesson_id || row.lessonId,
    studentLrn: student,
    student_lrn: student,
    student_username: student,
    studentUsername: student,
    studentName: row.student_name || row.studentName || student || 'Student',
    lessonCode: row.classroom_code || row.lessonCode,
    lessonTitle: row.lesson_title || row.lessonTitle,
    date: row.submitted_at || row.date,
    status: row.status || 'completed',
    assessmentStarted: row.assessment_started === 1 || row.assessment_started === true || inProgress,
    startTime: row.start_time || row.startTime,
    currentPage: row.current_page || row.currentPage || 1,
    quizTimer: row.quiz_timer ?? row.quizTimer,
    timeTaken: row.time_taken || row.timeTaken,
    submission_mode: row.submission_mode || 'online',
    assigned_set: assignedSetOf(row),
    violationReport: report ?? storedReport ?? null,
    device_switched: device.switched ? 1 : 0,
    deviceSwitched: device.switched,
    device_switch_count: device.count,
    deviceSwitchCount: device.count,
    active_device_id: row.active_device_id || row.activeDeviceId || null,
    locked_answers: locks,
    lockedAnswers: locks,
    lifeline_credits: lifelines,
    lifelineCredits: lifelines,
    cloudSaved: true,
  } as Result;

  const graded = () => gradedAnswersOf({ answers: stored.value, assigned_set: result.assigned_set }, lesson);
  const summary = () => calculateScoreFromAnswers(graded(), row);
  const score = () => row.score || toTwoDecimals(summary().correct);
  const total = () => row.total_questions || row.total || summary().total || lesson?.questions?.length || 0;
  defer(result, 'score', score);
  defer(result, 'correct', score);
  defer(result, 'total', total);
  defer(result, 'total_questions', total);
  defer(result, 'rawAnswers', () => stored.value);
  defer(result, 'answers', () => (inProgress && isMap(stored.value) ? stored.value : graded()));
  return result;
}

/** A row of the student who is signing in. One without a status counts as under way. */
export function readOwnResult(row: Row, lesson: Lesson, username: string): Result {
  const own = {
    status: row.status || 'in_progress',
    student_username: studentOf(row) || username,
    classroom_code: lesson.code,
  };
  return readResult({ ...row, ...own }, lesson);
}
