import { parseStartTimeMs } from '../basics/dates';
import type { Lesson } from '../lessons/lesson';
import { readResult } from '../results/result';
import {
  answerMapOf,
  assignedSetOf,
  isCompleted,
  isEarlierResult,
  isRunning,
  lockMapOf,
  submittedAt,
} from '../results/result-row';
import type { AnswerMap, Result } from '../results/result-types';
import { alignAnswers } from './asked-questions';
import { answerKey, hasAnswer, isLocked, type LockMap, lock } from './attempt';

/** Answers and locks count positions in a question set, so the three travel together. */
export interface Progress {
  answers: AnswerMap;
  locks: LockMap;
  set: string;
}

/** What one device knows of an attempt. Times are milliseconds by the platform's clock. */
export interface AttemptOnDevice {
  deviceId: string;
  progress: Progress;
  /** with the questions that this device asks */
  lesson?: Lesson | null;
  /** null before Start */
  startedAt: number | null;
  /** How often the attempt had changed devices when this one last held it. */
  switchCount: number;
  /** The attempt's row, once this device knows it. A teacher's reset deletes it, and the next attempt gets another. */
  rowId?: number | string | null;
  /** The answers in the attempt's row, as this device last read or wrote them. */
  rowAnswers?: AnswerMap;
  /** set once the attempt has ended on this device */
  handedInAt?: number;
  /** The rows were not read yet since the page load, the sign-in or Start. */
  isFirstReading?: boolean;
  /** The attempt came to this device a moment ago; the other one may still be writing. */
  isFreshClaim?: boolean;
  /** Nobody has touched this device since its line came back. */
  isIdle?: boolean;
}

export type Verdict =
  /** the rows could not be read: nothing may be written */
  | 'unread'
  /** there is no row: never stored, or removed by the teacher */
  | 'missing'
  /** this device may write the row, with the merged progress */
  | 'here'
  /** begun or continued while this page was away: the page takes the row over */
  | 'takeOver'
  /** another device holds the attempt: nothing may be written */
  | 'elsewhere'
  /** handed in, which is final: the row is the result */
  | 'completed'
  /** completed, but not by the student: no progress is written, and the submission decides */
  | 'overruled'
  /** begun anew on another device, which a teacher's reset allows: the old result waits */
  | 'laterAttempt';

export interface Reconciled {
  verdict: Verdict;
  /** its answers stand where this device asks their questions */
  row?: Result;
  /** Device and row merged; the device's own object when the row adds nothing. */
  progress: Progress;
  /** The attempt was begun anew elsewhere: the device's answers are void, and its questions may be old. */
  isAnew?: boolean;
  /** Results of an earlier attempt, which this one's own result replaces. */
  outdated?: Result[];
}

/** Clocks differ, and so do the moments at which a start and its record are noted. */
const SAME_MS = 5000;

/** On a slow connection the platform's clock can only be guessed. */
export const SAME_START_MS = 60_000;

const gradedIn = ({ answers }: Result) => (Array.isArray(answers) ? answers : []);

/** The dashboard ends an attempt from the last answers it saw. */
const isProvisional = (row: Result) => isCompleted(row) && row.submissionMode === 'timer';

/** A graded list holds what people read; an attempt stores the position of a choice and "|" between boxes. */
function answersOfResult(row: Result): AnswerMap {
  const answers = answerMapOf(row);
  gradedIn(row).forEach((graded, index) => {
    const key = answerKey(index);
    if (!graded || !(key in answers)) return;
    const { type, selected, selectedLetter } = graded;
    if (/^[A-Z]$/.test(selectedLetter)) answers[key] = String(selectedLetter.charCodeAt(0) - 65);
    else if (type === 'matching') answers[key] = selected.replaceAll(', ', '|');
  });
  return answers;
}

const positionOf = (key: string) => /^(?:question-)?(\d+)$/.exec(key)?.[1];

/** The row's own locks, also when none is set yet. Only where it doesn't tell, what was answered counts as final. */
function locksOf(row: Result, answers: AnswerMap): LockMap {
  if (row.lockedAnswers) return lockMapOf(row) ?? {};
  const positions = Object.keys(answers).flatMap(key => positionOf(key) ?? []);
  return positions.reduce<LockMap>(lock, {});
}

const isBlank = ({ answers }: Progress) => !Object.values(answers).some(hasAnswer);

function progressOf(row: Result, ownSet: string): Progress {
  const answers = isRunning(row) ? answerMapOf(row) : answersOfResult(row);
  const progress = { answers, locks: locksOf(row, answers), set: assignedSetOf(row) };
  // The first write of an attempt names no set.
  return isBlank(progress) && !row.assignedSet ? { ...progress, set: ownSet } : progress;
}

/** More than a short answer: a student who shortened one of those meant it. */
const SENTENCE_LENGTH = 40;

/** Whoever writes on also corrects typos in what was sent already, above all in its last word. */
const WORDS_PER_TYPO = 10;

/** The other device has only the beginning of an essay, as far as it had been sent. */
function continues(text: string, beginning: string): boolean {
  if (text.length <= beginning.length + SENTENCE_LENGTH) return false;
  const [words, sentWords] = [text, beginning].map(part => part.trim().split(/\s+/));
  const changedWords = sentWords.filter((word, index) => !words[index]?.startsWith(word));
  return changedWords.length * WORDS_PER_TYPO <= sentWords.length;
}

type IsGap = (laterAnswer: unknown, earlierAnswer: unknown, key: string) => boolean;

/** The later progress with the earlier answers in its gaps. In another set the same numbers are other questions. */
function fillGaps(later: Progress, earlier: Progress, isGap: IsGap): Progress {
  if (isBlank(earlier)) return later;
  if (later.set !== earlier.set) return isBlank(later) ? earlier : later;
  let merged = later;
  for (const [key, answer] of Object.entries(earlier.answers)) {
    if (!hasAnswer(answer) || !isGap(later.answers[key], answer, key)) continue;
    const position = positionOf(key);
    const isSet = position && isLocked(earlier.locks, Number(position));
    merged = {
      set: later.set,
      answers: { ...merged.answers, [key]: answer },
      locks: isSet ? lock(merged.locks, position) : merged.locks,
    };
  }
  return merged;
}

/** What the student erased stays erased. */
const isMissing: IsGap = laterAnswer => laterAnswer === undefined;

const isUnanswered: IsGap = (laterAnswer, earlierAnswer) =>
  !hasAnswer(laterAnswer) || continues(String(earlierAnswer), String(laterAnswer));

/**
 * A device that takes an attempt over leaves most answers as it found them. So what was changed here since the row
 * was last seen is newer than what still stands there, unless that has been set as final; and what was not changed
 * here is no continuation of a text that was shortened there.
 */
function isGapIn(row: Result, { rowAnswers, rowId }: AttemptOnDevice): IsGap {
  if (!rowAnswers || row.id !== rowId) return isUnanswered;
  const locks = lockMapOf(row);
  return (answerInRow, answerHere, key) => {
    const lastSeen = rowAnswers[key];
    const isUntouched = answerInRow === lastSeen && !isLocked(locks, Number(positionOf(key)));
    return (
      !hasAnswer(answerInRow) ||
      (answerHere !== lastSeen && (isUntouched || isUnanswered(answerInRow, answerHere, key)))
    );
  };
}

function mergeProgress(row: Result, device: AttemptOnDevice, standing: Standing): Progress {
  const ownProgress = device.progress;
  const rowProgress = progressOf(row, ownProgress.set);
  const { isNewRow, isOtherStart, isOwn, isLater, isCopyOutdated } = standing;
  // Begun anew after a teacher's reset: what was answered before it is void.
  if (isNewRow && isOtherStart) return rowProgress;
  if (isLater || isCopyOutdated || device.startedAt === null)
    return fillGaps(rowProgress, ownProgress, isGapIn(row, device));
  return fillGaps(ownProgress, rowProgress, isOwn && !isOtherStart ? isMissing : isUnanswered);
}

/** How a row stands to the device. Each takeover raises the switch count, which so orders the devices' writes. */
function compare(row: Result, device: AttemptOnDevice) {
  const rowDevice = row.activeDeviceId;
  const isOwn = rowDevice === device.deviceId;
  const lead = (row.deviceSwitchCount ?? 0) - device.switchCount;
  const start = row.startTime ? parseStartTimeMs(row.startTime) : Number.NaN;
  const isOther = Boolean(rowDevice) && !isOwn;
  const isStillClaiming = lead === 0 && Boolean(device.isFreshClaim) && !device.isFirstReading;
  const isNewRow = Boolean(device.rowId) && row.id !== device.rowId;
  const isOtherStart = Math.abs(start - (device.startedAt ?? start)) > SAME_START_MS;
  return {
    start,
    isNewRow,
    isOwn,
    isOther,
    isOtherStart,
    /** this device has taken the attempt over since its copy was made, as a killed browser may have forgotten */
    isCopyOutdated: isOwn && lead > 0 && !isOtherStart,
    /** written by another device after this one last held the attempt */
    isLater: isOther && (isNewRow || (lead >= 0 && !isStillClaiming)),
  };
}

type Standing = ReturnType<typeof compare>;

function verdictOf(row: Result, device: AttemptOnDevice, standing: Standing): Verdict {
  const { startedAt, handedInAt, rowId, isFirstReading } = device;
  const { start, isNewRow, isOther, isOtherStart, isLater } = standing;
  const hasEnded = !isRunning(row);
  if (handedInAt !== undefined) {
    if (hasEnded) return isProvisional(row) ? 'here' : 'completed';
    // Times count only where the row's id is unknown: a page loaded offline has nothing but the device's clock.
    const isAnew = rowId ? isNewRow && isOtherStart : start > handedInAt + SAME_START_MS;
    return isOther && isAnew ? 'laterAttempt' : 'here';
  }
  if (startedAt === null) return hasEnded ? 'completed' : 'takeOver';
  if (hasEnded) {
    const isResult = isFirstReading
      ? !isProvisional(row) || isLater
      : isOther && submittedAt(row) > startedAt + SAME_MS && (!isProvisional(row) || isLater);
    return isResult ? 'completed' : 'overruled';
  }
  if (isFirstReading && !(device.isIdle && isOther)) return isLater || isOtherStart ? 'takeOver' : 'here';
  return isLater ? 'elsewhere' : 'here';
}

/**
 * A result from before this attempt. Only a row of its own proves that the attempt was allowed: a device that had
 * not heard of the result may have begun without one.
 */
function isOutdated(row: Result, rows: readonly Result[], { rowId, startedAt }: AttemptOnDevice): boolean {
  if (isRunning(row) || row.id === rowId) return false;
  // Only students' own pages name a device. What they have handed in is not weighed by this device's clock.
  if (!row.activeDeviceId && rowId && startedAt !== null && submittedAt(row) < startedAt) return true;
  return rows.some(other => other !== row && isEarlierResult(row, other));
}

/**
 * Weighs what a device knows of an attempt against the platform's rows (null: they could not be read). Sign-in,
 * Start, restore, heartbeat and submission all go by it:
 * - handed in is final;
 * - a row that another device wrote later is not overwritten by older answers;
 * - a blank never replaces an answer, unless the student erased it on the device that gave it;
 * - a row that could not be read is not written.
 */
export function reconcileAttempt(rows: readonly Result[] | null, device: AttemptOnDevice): Reconciled {
  const ownProgress = device.progress;
  if (!rows) return { verdict: 'unread', progress: ownProgress };
  const outdated = rows.filter(row => isOutdated(row, rows, device));
  const currentRows = rows.filter(row => !outdated.includes(row));
  const results = currentRows.filter(row => !isRunning(row));
  const row = results.find(result => !isProvisional(result)) ?? results[0] ?? currentRows[0];
  if (!row) {
    // The platform takes no new row beside a result, so the attempt goes into the old one's, and takes nothing of it.
    const [oldResult, ...others] = outdated;
    if (!oldResult) return { verdict: 'missing', progress: ownProgress };
    const { id, lessonId, studentLrn } = oldResult;
    const row = readResult({ id, lessonId, studentLrn, status: 'in_progress' });
    return { verdict: 'here', row, progress: ownProgress, outdated: others };
  }
  const standing = compare(row, device);
  const verdict = verdictOf(row, device, standing);
  // A result stands as it was handed in. Whatever goes on here goes on with this device's questions.
  const alignedRow = verdict === 'completed' ? row : alignAnswers(row, device.lesson);
  const isAnew = verdict === 'takeOver' && standing.isNewRow && standing.isOtherStart;
  return {
    verdict,
    row: alignedRow,
    progress: mergeProgress(alignedRow, device, standing),
    isAnew,
    outdated,
  };
}
