import type { Question, QuestionPage } from './question';

export interface LessonVideo {
  title: string;
  url: string;
  [field: string]: unknown;
}

export interface LessonDocument {
  name: string;
  url: string;
  [field: string]: unknown;
}

/** A lesson in memory. Fields of imported lessons that the editor doesn't know travel along. */
export interface Lesson {
  id: number;
  title: string;
  subject: string;
  code: string;
  startDate: string | null;
  endDate: string | null;
  videos: LessonVideo[];
  documents: LessonDocument[];
  materials?: LessonDocument[];
  /** minutes; 0 means no limit */
  quizTimer: number;
  lifelineCredits: number;
  lifeline_credits: number;
  questions: Question[];
  questionPages: QuestionPage[] | null;
  aiAssessmentEnabled: boolean;
  status: 'published' | 'draft';
  createdAt?: string;
  updatedAt?: string;
  /** what the preparation of a student's question set keeps on the lesson */
  _originalQuestionPages?: QuestionPage[];
  _masterPreparedPages?: QuestionPage[];
  /** the row of the running attempt */
  _resultId?: number | string | null;
  [extra: string]: unknown;
}
