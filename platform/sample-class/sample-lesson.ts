import type { PageType } from '../../src/domain/question-format/question';
import { QUESTION_TYPES } from '../../src/domain/question-format/question-types';

export interface SampleLesson {
  title: string;
  subject: string;
  code: string;
  status: 'published' | 'draft';
  /** days from today; a draft may have none */
  starts?: number;
  ends?: number;
  /** 0 for no limit */
  minutes: number;
  videos?: { title: string; url: string }[];
  documents?: { name: string; url: string }[];
  pages: { type: PageType; text: string }[];
  /** what students write in the lesson's essay: each takes one opening, two reasons and one ending */
  essays?: { openings: string[]; reasons: string[]; endings: string[] };
}

/** The text that a teacher would have typed. */
export const trueFalse = (statements: Record<string, boolean>): string =>
  QUESTION_TYPES['true-false'].write(
    Object.entries(statements).map(([question, isTrue]) => ({
      type: 'true-false',
      question,
      correctAnswer: isTrue ? 0 : 1,
    })),
  );
