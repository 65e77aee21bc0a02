import { groupBy } from '../basics/group-by';
import { createSeededPRNG, hashStringSeed, seededShuffle } from '../basics/seeded-random';
import type { Lesson } from '../lessons/lesson';
import type { Question, QuestionPage, QuestionType } from '../question-format/question';

type AnyLesson = Partial<Lesson>;

export const SET_COUNT = 20;

/** Whether a type's questions stand one a page. The order is that of pages made from a flat list of questions. */
const ONE_PER_PAGE: Record<QuestionType, boolean> = {
  'multiple-choice': true,
  matching: false,
  'matching-item': false,
  identification: true,
  'fill-blanks': true,
  enumeration: false,
  'enumeration-item': false,
  'true-false': true,
  essay: false,
};

export const isKnownType = (type: unknown): type is QuestionType =>
  typeof type === 'string' && Object.hasOwn(ONE_PER_PAGE, type);

/** The flat list of a lesson carries the page's type, with which an item can be neither drawn nor graded. */
function withOwnType(question: Question): Question {
  if (question.type === 'matching' && question.leftItem !== undefined) {
    return { ...question, type: 'matching-item' };
  }
  if (question.type === 'enumeration' && question.itemIndex !== undefined) {
    return { ...question, type: 'enumeration-item' };
  }
  return question;
}

/** Pages for a lesson that has only a flat list of questions: one for each type. */
export function migrateToMultiPageFormat(questions: readonly Question[]): QuestionPage[] {
  const byType = groupBy(questions, ({ type }) => type || 'multiple-choice');
  const types = new Set([...(Object.keys(ONE_PER_PAGE) as QuestionType[]), ...byType.keys()]);
  return [...types]
    .filter(type => byType.has(type))
    .map((type, index) => ({ pageNumber: index + 1, type, questions: byType.get(type)!.map(withOwnType) }));
}

/** The pages as the teacher wrote them, also when the lesson already carries a student's pages. */
export function authoredPages(lesson: AnyLesson): QuestionPage[] {
  const pages = lesson._originalQuestionPages ?? lesson.questionPages;
  return pages?.length ? pages : migrateToMultiPageFormat(lesson.questions ?? []);
}

/** The authored order, with the types of one answer split into one question a page. This is SET 1. */
export function masterPages(lesson: AnyLesson): QuestionPage[] {
  const master: QuestionPage[] = [];
  for (const page of authoredPages(lesson)) {
    if (!page?.questions?.length) continue;
    const pageType = page.type || 'multiple-choice';
    const questions = page.questions.map(question => ({ ...question, type: question.type || pageType }));
    if (ONE_PER_PAGE[pageType]) {
      for (const question of questions) {
        master.push({ pageNumber: master.length + 1, type: question.type, questions: [question] });
      }
    } else {
      master.push({ pageNumber: master.length + 1, type: pageType, questions });
    }
  }
  return master;
}

/**
 * The pages of one set. Every device works them out anew, so the draws must stay in this order: the pages
 * of a type, then the questions of each of those pages, then the next type.
 */
function orderPages(lesson: AnyLesson, master: readonly QuestionPage[], set: number): QuestionPage[] {
  const copies = master.map(page => ({
    ...page,
    questions: page.questions.map(question => ({ ...question })),
  }));
  if (set === 1) return copies;

  const { classroom_code, code, id, title } = lesson;
  const identifier = classroom_code || code || id || title || 'ovrana_lesson';
  const random = createSeededPRNG(hashStringSeed(`${identifier}_SET_${set}`));

  const byType = groupBy(copies, page => page.type || page.questions[0]?.type || 'multiple-choice');
  const ordered: QuestionPage[] = [];
  for (const group of byType.values()) {
    for (const page of seededShuffle(group, random)) {
      const keepsOrder = page.type === 'matching' || page.questions.length < 2;
      const questions = keepsOrder ? page.questions : seededShuffle(page.questions, random);
      ordered.push({ ...page, pageNumber: ordered.length + 1, questions });
    }
  }
  return ordered;
}

export function generate20AssessmentSets(
  lesson: AnyLesson | null | undefined,
  basePreparedPages: readonly QuestionPage[] | null | undefined,
): { setName: string; questionPages: QuestionPage[] }[] {
  if (!lesson || !basePreparedPages?.length) return [];
  return Array.from({ length: SET_COUNT }, (_, index) => ({
    setName: `SET ${index + 1}`,
    questionPages: orderPages(lesson, basePreparedPages, index + 1),
  }));
}

/**
 * The pages that a student of this set sees. Answer keys count the questions of these pages, so whoever
 * reads an attempt's answers needs them. The lesson stays as it is.
 */
export function studentPages(lesson: AnyLesson, set: string | null | undefined): QuestionPage[] {
  const master = masterPages(lesson);
  const number = Number(/^SET ([1-9]\d?)$/.exec(set ?? '')?.[1]);
  return number > 1 && number <= SET_COUNT ? orderPages(lesson, master, number) : master;
}

/**
 * Puts a student's pages on the lesson, where everything that counts questions looks. The authored pages
 * stay beside them, so doing this again gives the same pages.
 */
export function installSet(lesson: AnyLesson, set: string | null | undefined): QuestionPage[] {
  lesson._originalQuestionPages ??= authoredPages(lesson);
  lesson._masterPreparedPages = masterPages(lesson);
  lesson.questionPages = studentPages(lesson, set);
  return lesson.questionPages;
}
