import { deviceSwitch, readReport } from '../attempts/violation-report';
import { fromJson, isMap, type Row } from '../basics/wire';
import type { Lesson } from '../lessons/lesson';
import { calculateScoreFromAnswers, toTwoDecimals } from './grading';
import { assignedSetOf, studentOf } from './result-row';
import { gradedAnswersOf } from './result-summary';
import type { Result } from './result-types';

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

interface Source {
  row: Row;
  lesson?: Lesson | null;
  stored: StoredAnswers;
}

function gradedIn({ row, lesson, stored }: Source) {
  const { locked_answers } = row;
  return gradedAnswersOf({ answers: stored.value, assigned_set: assignedSetOf(row), locked_answers }, lesson);
}

const summaryOf = (source: Source) => calculateScoreFromAnswers(gradedIn(source), source.row);

const scoreIn = (source: Source): number => source.row.score || toTwoDecimals(summaryOf(source).correct);

function totalIn(source: Source): number {
  const { row, lesson } = source;
  return row.total_questions || row.total || summaryOf(source).total || lesson?.questions?.length || 0;
}

function answersIn(source: Source): Result['answers'] {
  const { value } = source.stored;
  return source.row.status === 'in_progress' && isMap(value) ? value : gradedIn(source);
}

const sources = new WeakMap<object, Source>();

/** The platform's row that a result was read from; what has been made on this page has none. */
export const storedRow = (result: object): Row | undefined => sources.get(result)?.row;

/** A field that is worked out when first read. It can be set, copied and stored like any other. */
function lazy(key: keyof Result, read: (source: Source) => unknown): PropertyDescriptor {
  const settle = (result: object, value: unknown) => {
    Object.defineProperty(result, key, { value, writable: true, enumerable: true, configurable: true });
    return value;
  };
  return {
    get(this: object) {
      return settle(this, read(sources.get(this)!));
    },
    set(this: object, value: unknown) {
      settle(this, value);
    },
    enumerable: true,
    configurable: true,
  };
}

/** Made once: with accessors of their own, a thousand results take several times as long to build. */
const lazyFields: PropertyDescriptorMap = {
  score: lazy('score', scoreIn),
  correct: lazy('correct', scoreIn),
  total: lazy('total', totalIn),
  total_questions: lazy('total_questions', totalIn),
  rawAnswers: lazy('rawAnswers', source => source.stored.value),
  answers: lazy('answers', answersIn),
};

/** A row of the results list. Without its lesson, the answers of an attempt under way are not graded. */
export function readResult(row: Row, lesson?: Lesson | null): Result {
  const student = studentOf(row);
  const inProgress = row.status === 'in_progress';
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
    lessonCode: row.classroom_code || row.lessonCode || row.classroomCode,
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
    teacherId: row.teacher_id ?? row.teacherId,
  } as Result;

  sources.set(result, { row, lesson, stored: storedAnswers(row) });
  return Object.defineProperties(result, lazyFields);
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
