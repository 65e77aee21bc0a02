import { readReport } from '../attempts/violation-report';
import { fromJson, isMap, type Row } from '../basics/wire';
import type { Lesson } from '../lessons/lesson';
import { calculateScoreFromAnswers, toTwoDecimals } from './grading';
import { isRunning, readStatus, studentIn } from './result-row';
import { gradedAnswersOf } from './result-summary';
import type { AnswerMap, GradedList, Result } from './result-types';

/** The answers of a row, 10 kB of text each: parsed when somebody asks, and only once for the same text. */
class StoredAnswers {
  private parsed?: { value: GradedList | AnswerMap };
  constructor(readonly source: unknown) {}

  get value(): GradedList | AnswerMap {
    if (!this.parsed) {
      const value = fromJson(this.source);
      this.parsed = { value: isMap(value) || Array.isArray(value) ? value : [] };
    }
    return this.parsed.value;
  }
}

/** The dashboard reads its rows anew every few seconds. Results that it has dropped go from here too. */
const lastRead = new Map<Result['id'], WeakRef<StoredAnswers>>();

function storedAnswers(row: Row): StoredAnswers {
  const readBefore = lastRead.get(row.id)?.deref();
  if (readBefore && readBefore.source === row.answers) return readBefore;
  const answers = new StoredAnswers(row.answers);
  lastRead.set(row.id, new WeakRef(answers));
  return answers;
}

/** What the fields of a result are worked out from when they are first read. */
interface Source extends Pick<Result, 'assignedSet' | 'lockedAnswers' | 'status'> {
  stored: StoredAnswers;
  lesson?: Lesson | null;
  score?: number;
  total?: number;
}

const gradedIn = ({ stored, lesson, assignedSet, lockedAnswers }: Source): GradedList =>
  gradedAnswersOf({ answers: stored.value, assignedSet, lockedAnswers }, lesson);

const summaryOf = (source: Source) => calculateScoreFromAnswers(gradedIn(source), source);

const scoreIn = (source: Source): number => source.score || toTwoDecimals(summaryOf(source).correct);

const totalIn = (source: Source): number =>
  source.total || summaryOf(source).total || source.lesson?.questions?.length || 0;

function answersIn(source: Source): Result['answers'] {
  const { value } = source.stored;
  return isMap(value) && (isRunning(source) || !source.lesson) ? value : gradedIn(source);
}

const sources = new WeakMap<object, Source>();

/** Whether the platform holds a result with its score and its graded answers. What was made on this page counts as it is. */
export function storedGrading(result: Result): { hasScore: boolean; isGraded: boolean } {
  const { score, stored } = sources.get(result) ?? { score: result.score };
  return { hasScore: Boolean(score), isGraded: Array.isArray(stored ? stored.value : result.answers) };
}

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
  total: lazy('total', totalIn),
  answers: lazy('answers', answersIn),
};

/** To find the lesson that a row is to be read with. */
export const lessonIdIn = (row: Row): string => String((row.lesson_id || row.lessonId) ?? '');

/** Some platforms send numbers as texts, and "0" would count as something. */
const numberIn = (value: unknown) =>
  (typeof value === 'string' && value ? Number(value) : value) as number | undefined;

/**
 * The platform's row of an attempt, or an entry of a file. Rows from before attempts under way were kept have no status.
 * Without its lesson, answers that are not graded yet stay as they were given.
 */
export function readResult(row: Row, lesson?: Lesson | null): Result {
  const studentLrn = studentIn(row);
  const startTime = row.start_time || row.startTime;
  const violationReport = readReport(row.violation_report || row.violationReport);
  const isSwitched =
    Number(row.device_switched || row.deviceSwitched) === 1 || violationReport?.deviceSwitched;
  const result = {
    id: row.id,
    lessonId: row.lesson_id || row.lessonId,
    studentLrn,
    studentName: row.student_name || row.studentName || studentLrn || 'Student',
    lessonCode: row.classroom_code || row.lessonCode || row.classroomCode,
    lessonTitle: row.lesson_title || row.lessonTitle,
    date: row.submitted_at || row.submittedAt || row.date,
    status: readStatus(row),
    startTime: startTime === 'null' ? null : startTime,
    currentPage: numberIn(row.current_page || row.currentPage) || 1,
    quizTimer: numberIn(row.quiz_timer ?? row.quizTimer),
    timeTaken: numberIn(row.time_taken || row.timeTaken),
    submissionMode: row.submission_mode || row.submissionMode,
    assignedSet: row.assigned_set || row.assignedSet,
    violationReport,
    deviceSwitchCount:
      numberIn(row.device_switch_count || row.deviceSwitchCount) ||
      violationReport?.deviceSwitchCount ||
      Number(Boolean(isSwitched)),
    activeDeviceId: row.active_device_id || row.activeDeviceId,
    lockedAnswers: row.locked_answers || row.lockedAnswers,
    lifelineCredits: numberIn(row.lifeline_credits ?? row.lifelineCredits),
    cloudSaved: true,
    teacherId: row.teacher_id ?? row.teacherId,
  } as Result;

  const { status, assignedSet, lockedAnswers } = result;
  sources.set(result, {
    stored: storedAnswers(row),
    lesson,
    status,
    assignedSet,
    lockedAnswers,
    score: numberIn(row.correct ?? row.score),
    total: numberIn(row.total_questions || row.total),
  });
  return Object.defineProperties(result, lazyFields);
}
