import type { PageType, Question, QuestionPage } from '../../../domain/question-format/question';
import {
  flatList,
  parsePage,
  QUESTION_TYPES,
  type Reading,
  readPage,
} from '../../../domain/question-format/question-types';
import { untouchedRecord } from '../editor-form';

export const pagesContainer = () => document.getElementById('assessment-pages-container')!;
export const builderPages = () => [...document.querySelectorAll<HTMLElement>('.assessment-page')];
export const pageAt = (number: number): HTMLElement | undefined => builderPages()[number - 1];
export const numberOf = (page: HTMLElement): number => Number(page.dataset.page);

export const typeOf = (page: HTMLElement): PageType =>
  (page.querySelector('select')?.value || 'multiple-choice') as PageType;

/** True or false is written in the text area of multiple choice. */
export const areaType = (type: PageType): PageType => (type === 'true-false' ? 'multiple-choice' : type);

export function questionArea(page: HTMLElement, type: PageType = typeOf(page)): HTMLTextAreaElement {
  return page.querySelector(`#${QUESTION_TYPES[type].input}-${numberOf(page)}`)!;
}

/** The ids of the box that shows what a type's text area reads as, and of its content. */
export function previewIds(type: PageType, number: number): { box: string; content: string } {
  const prefix = areaType(type) === 'multiple-choice' ? '' : `${type}-`;
  return { box: `${prefix || 'questions-'}preview-${number}`, content: `${prefix}preview-content-${number}` };
}

/** The types that have a text area of their own. */
export const AREAS = (Object.keys(QUESTION_TYPES) as PageType[]).filter(type => areaType(type) === type);

/** The types under which a page holds text that is not part of the lesson, since another one is chosen. */
export const otherTypesWritten = (page: HTMLElement): PageType[] =>
  AREAS.filter(type => type !== areaType(typeOf(page)) && questionArea(page, type).value.trim());

const readings = new WeakMap<HTMLElement, { type: PageType; text: string; reading: Reading }>();

/** What the page's text reads as, worked out once for each text. */
export function pageReading(page: HTMLElement): Reading {
  const untouchedPage = untouchedRecord<QuestionPage>(page);
  if (untouchedPage) return { questions: untouchedPage.questions, problems: [] };
  const type = typeOf(page);
  const text = questionArea(page).value;
  const last = readings.get(page);
  if (last?.type === type && last.text === text) return last.reading;
  const reading = readPage(type, text);
  readings.set(page, { type, text, reading });
  return reading;
}

type TypedPage = Omit<QuestionPage, 'questions'> & { questions?: Question[] };

/** All pages, numbered by their place. Only those saved as they came bring their questions along. */
export const typedPages = (): TypedPage[] =>
  builderPages().map((page, index) => {
    const content = untouchedRecord<QuestionPage>(page) ?? {
      type: typeOf(page),
      questionsText: questionArea(page).value.trim(),
    };
    return { ...content, pageNumber: index + 1 };
  });

/** For a draft, which loses nothing: what is written under another type than the chosen one has a page of its own. */
export const draftPages = (): TypedPage[] =>
  typedPages()
    .flatMap((typed, index) => {
      const page = builderPages()[index];
      const others = otherTypesWritten(page).map(type => ({
        type,
        questionsText: questionArea(page, type).value.trim(),
      }));
      return typed.questionsText || typed.questions || !others.length ? [typed, ...others] : others;
    })
    .map((page, index) => ({ ...page, pageNumber: index + 1 }));

/** The pages to be saved: blank ones are left out, and text is read anew. */
export const writtenPages = (): QuestionPage[] =>
  typedPages().flatMap(({ questions, ...page }) => {
    if (questions) return [{ ...page, questions }];
    const text = page.questionsText;
    return text ? [{ ...page, questions: parsePage(page.type as PageType, text) }] : [];
  });

/** The lesson's own list of these pages' questions. Pages saved as they came bring theirs unchanged. */
export function flatQuestions(pages: QuestionPage[]): Question[] {
  const savedLists = new Set(typedPages().map(({ questions }) => questions));
  return pages.flatMap(page => (savedLists.has(page.questions) ? page.questions : flatList([page])));
}
