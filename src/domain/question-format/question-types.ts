import { migrateToMultiPageFormat } from '../attempts/question-sets';
import { enumeration } from './enumeration';
import { essay } from './essay';
import { fillBlanks } from './fill-blanks';
import { identification } from './identification';
import { matching } from './matching';
import { multipleChoice } from './multiple-choice';
import type { PageFormat } from './page-format';
import type { PageType, Question, QuestionPage, QuestionType } from './question';
import { accepted, type QuestionProblem, type Reading } from './reading';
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

/** Text pasted from Word brings line ends, blanks, bullets and numbers that look right and match nothing. */
export const tidyText = (text: string): string =>
  text
    .replace(/\r\n?|[\v\u2028]/g, '\n')
    .replace(/\u00a0/g, ' ')
    .replace(/^[–—·\uf0b7](?=\s)/gm, '-')
    .replace(/^[ \t]*\d+[.)][ \t]*(?=(?:Q|ID|FILL|ENUM|ESSAY):)/gim, '');

/** The questions of a page, and what the teacher should look at before it is published. */
export const readPage = (type: PageType, text: string): Reading => QUESTION_TYPES[type].read(tidyText(text));

export const parsePage = (type: PageType, text: string): Question[] => accepted(readPage(type, text));

export const pageTypeOf = (type: QuestionType): PageType => {
  const page = type?.replace('-item', '') as PageType;
  return page in QUESTION_TYPES ? page : 'multiple-choice';
};

/** A text holds one matching group, but pages made from a flat list can hold several. */
function matchingGroups(questions: Question[]): Question[][] {
  const groups = new Map<unknown, Question[]>();
  for (const question of questions) {
    const group =
      question.leftItem === undefined ? question : JSON.stringify([question.question, question.allLeftItems]);
    groups.set(group, [...(groups.get(group) ?? []), question]);
  }
  return [...groups.values()];
}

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
      return migrateToMultiPageFormat(questions).flatMap(part => {
        const type = pageTypeOf(part.type);
        const groups = type === 'matching' ? matchingGroups(part.questions) : [part.questions];
        return groups.map(questions => {
          return { ...page, type, questions, questionsText: QUESTION_TYPES[type].write(questions) };
        });
      });
    })
    .map((page, index) => ({ ...page, pageNumber: index + 1 }));
}
