/** The types of an assessment page. A page holds questions of one type. */
export type PageType =
  'multiple-choice' | 'true-false' | 'matching' | 'identification' | 'fill-blanks' | 'enumeration' | 'essay';

/** In the order in which the lesson editor offers them. */
export const PAGE_TYPE_NAMES: Record<PageType, string> = {
  'multiple-choice': 'Multiple Choice',
  'true-false': 'True or False',
  matching: 'Matching Type',
  identification: 'Identification',
  'fill-blanks': 'Fill in the Blanks',
  enumeration: 'Enumeration',
  essay: 'Essay',
};

export function getAssessmentTypeName(type: string): string {
  return PAGE_TYPE_NAMES[type as PageType] ?? PAGE_TYPE_NAMES['multiple-choice'];
}

/** Matching and enumeration pages are answered item by item, so their questions carry types of their own. */
export type QuestionType = PageType | 'matching-item' | 'enumeration-item';

export interface MatchingChoice {
  letter: string;
  text: string;
}

/**
 * One question as the parsers produce it. Which fields are set follows from `type`; records stored by
 * older releases can hold the grouped shapes ("matching" with `answers` or `pairs`, "enumeration" with
 * `answers`), and the flat list of a lesson writes the page's type over the question's own.
 */
export interface Question {
  type: QuestionType;
  question: string;
  /** multiple choice, true or false: the texts; `correctAnswer` is the position of the right one */
  options?: string[];
  /** a position (choices) or an upper-case letter (matching items) */
  correctAnswer?: number | string;
  /** identification, fill in the blanks; "/" and "|" separate accepted alternatives */
  answer?: string;
  /** imported questions can list the alternatives */
  acceptableAnswers?: string[];
  leftItem?: string;
  rightItems?: MatchingChoice[];
  pairIndex?: number;
  totalPairs?: number;
  allLeftItems?: string[];
  allAnswers?: Record<string, string>;
  itemIndex?: number;
  totalItems?: number;
  correctAnswers?: string[];
  additionalAnswers?: string[];
  allValidAnswers?: string[];
  points?: number;
  /** essays of older records can name it; else it stands in the question text */
  minWords?: number;
  /** the page number, in the flat list of a lesson */
  page?: number;
  /** grouped shapes of older records */
  leftItems?: unknown[];
  answers?: unknown;
  pairs?: unknown;
}

export interface QuestionPage {
  pageNumber: number;
  type: QuestionType;
  questionsText?: string;
  questions: Question[];
}
