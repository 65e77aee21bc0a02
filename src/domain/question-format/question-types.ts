import { migrateToMultiPageFormat } from '../attempts/question-sets';
import { withoutLatex } from '../formulas';
import { EMPHASIS } from '../markdown';
import { enumeration } from './enumeration';
import { essay } from './essay';
import { fillBlanks } from './fill-blanks';
import { identification } from './identification';
import { matching } from './matching';
import { multipleChoice } from './multiple-choice';
import type { PageFormat } from './page-format';
import type { PageType, Question, QuestionPage, QuestionType } from './question';
import { QUESTION_NUMBER, type QuestionProblem, questionsOf, type Reading } from './reading';
import { trueFalse } from './true-false';

export type { PageFormat, QuestionProblem, Reading };

export const QUESTION_TYPES: Record<PageType, PageFormat> = {
  'multiple-choice': multipleChoice,
  'true-false': trueFalse,
  matching,
  identification,
  'fill-blanks': fillBlanks,
  enumeration,
  essay,
};

const anyOf = (formats: PageFormat[]) => formats.map(({ keyword }) => keyword).join('|');

const QUESTION_START = new RegExp(`\\n(?=${anyOf(Object.values(QUESTION_TYPES))})`, 'i');

const KEYWORDS = anyOf(Object.values(QUESTION_TYPES).filter(format => format !== matching));

/** Printed tests have a line for the answer and a number in front. The numbers on a matching page belong to its items. */
const IN_FRONT = new RegExp(`^(?:_+[ \\t]*)?(?:${QUESTION_NUMBER}[ \\t]*)?(?=${KEYWORDS})`, 'gim');

/** Joiners and direction marks hold emoji and Arabic together, but in front of a keyword they hide it, as page breaks do. */
const UNSEEN = /[\u00ad\u200b\u2060\ufeff]|^[\f\u200c-\u200f\u202a-\u202e\u2066-\u2069]+/gm;

/** Chats draw lines between questions and fences around all of them. In a list, each would be an answer. */
const LINE_OR_FENCE = /^(?:([-*_–—])\1{2,}|```\w*)[ \t]*$/gm;

/** Chats write formulas in LaTeX, and a blank as "\_\_\_". */
const CODED = /^.*[\\$].*$/gm;
const decoded = (line: string) => withoutLatex(line.replace(/\\([_*])/g, '$1')).replace(/\s*\n\s*/g, ' ');

/** Text pasted from Word brings line ends, blanks and numbers that look right and match nothing. */
export const tidyText = (text: string): string =>
  text
    .replace(UNSEEN, '')
    .replace(/\r\n?|[\v\u2028]/g, '\n')
    .replace(/[\u00a0\u2000-\u200a\u202f\u3000]/g, ' ')
    .replace(/^[ \t]+/gm, '')
    .replace(CODED, decoded)
    .replace(LINE_OR_FENCE, '')
    .replace(EMPHASIS, '$2')
    .replace(IN_FRONT, '');

/** The questions of a page, and what the teacher should look at before it is published. */
export const readPage = (type: PageType, text: string): Reading => QUESTION_TYPES[type].read(tidyText(text));

export const parsePage = (type: PageType, text: string): Question[] => questionsOf(readPage(type, text));

/** The texts of a page's questions, or of its matching groups. What stands above the first is an item too. */
export const questionTexts = (text: string): string[] =>
  tidyText(text)
    .split(QUESTION_START)
    .map(question => question.trim())
    .filter(Boolean);

/** The questions of all pages as a lesson lists them too: each names its page and that page's type. */
export const flatList = (pages: readonly QuestionPage[]): Question[] =>
  pages.flatMap(({ pageNumber, type, questions }) =>
    questions.map(question => ({ ...question, page: pageNumber, type })),
  );

export const pageTypeOf = (type: QuestionType): PageType => {
  const page = type?.replace('-item', '') as PageType;
  return page in QUESTION_TYPES ? page : 'multiple-choice';
};

/**
 * The pages as the editor shows them. Those without text get the text that reads as their questions; where
 * one text can't hold them, they become several pages.
 */
export function pagesWithText(pages: readonly QuestionPage[]): (QuestionPage & { type: PageType })[] {
  return pages
    .flatMap(page => {
      if (page.questionsText?.trim()) return [{ ...page, type: pageTypeOf(page.type) }];
      const questions = (page.questions ?? []).map(question => ({
        ...question,
        type: question.type || page.type,
      }));
      return migrateToMultiPageFormat(questions).map(({ type: partType, questions }) => {
        const type = pageTypeOf(partType);
        return { ...page, type, questions, questionsText: QUESTION_TYPES[type].write(questions) };
      });
    })
    .map((page, index) => ({ ...page, pageNumber: index + 1 }));
}
