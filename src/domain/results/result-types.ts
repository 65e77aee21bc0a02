import type { ViolationReport } from '../attempts/violation-report';
import type { QuestionType } from '../question-format/question';

/** One graded item of a completed attempt. */
export interface GradedAnswer {
  question: string;
  selected: string;
  selectedLetter: string;
  correct: string;
  correctLetter: string;
  isCorrect: boolean;
  type: QuestionType;
  /** a right answer of an enumeration that has its point in another box */
  isRepeated?: boolean;
  /** essays only */
  points?: number;
  essayPending: boolean;
  essayScore?: number;
  _originalIndex?: number;
}

/** All readings of a row share its list, so whoever changes an answer sets a new list. */
export type GradedList = readonly Readonly<GradedAnswer>[];

/** The answers of a running attempt, by question key ("question-0", "question-3-pair-1"). */
export type AnswerMap = Record<string, unknown>;

/** One student's attempt at one lesson, as kept in memory. `readResult` makes it from a row of the platform. */
export interface Result {
  id: number | string;
  lessonId: number | string;
  studentLrn: string;
  studentName: string;
  lessonCode: string;
  lessonTitle: string;
  /** the count of right answers, to two decimals: an essay counts as the part of its points that it was given */
  score: number;
  total: number;
  answers: GradedList | AnswerMap;
  /** when it was handed in */
  date: string;
  status: 'in_progress' | 'completed';
  startTime?: string | number | null;
  currentPage?: number;
  quizTimer?: number;
  /** in seconds */
  timeTaken?: number | null;
  /** "timer" for an attempt that the dashboard has ended */
  submissionMode?: string;
  assignedSet?: string;
  violationReport?: ViolationReport | null;
  /** how often the attempt has moved to another device */
  deviceSwitchCount?: number;
  activeDeviceId?: string | null;
  /** as the platform stores them; `lockMapOf` reads them */
  lockedAnswers?: unknown;
  lifelineCredits?: number | null;
  /** false for an attempt completed here whose save has failed or is not confirmed yet */
  cloudSaved?: boolean;
  cloudSaveError?: string;
  cloudSaveAttempts?: number;
  /** deleted by the teacher while its student was still reading the score */
  isReset?: boolean;
  teacherId?: number;
}
