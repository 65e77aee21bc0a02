import type { Page } from 'playwright-core';
import { createSeededPRNG, hashStringSeed } from '../../src/domain/basics/seeded-random';
import { answerQuestions, give } from '../student';
import type { Row } from './classroom';

const WORDS = ['anahaw', 'bakawan', 'calamansi', 'dapdap', 'duhat', 'guava'];

/** Each question tells its own answer, in whatever order it is asked. */
export const questionPages = [
  {
    pageNumber: 1,
    type: 'multiple-choice',
    questions: WORDS.slice(0, 3).map((word, index) => ({
      type: 'multiple-choice',
      question: `Choose ${word}`,
      options: [...WORDS.slice(0, 3), 'none of them'],
      correctAnswer: index,
    })),
  },
  {
    pageNumber: 2,
    type: 'identification',
    questions: WORDS.slice(3).map(word => ({
      type: 'identification',
      question: `Write ${word}`,
      answer: word.toUpperCase(),
    })),
  },
];

/** The same lesson before its teacher mends it: one question is to go, one to come, one stands elsewhere, and a key is wrong. */
export const unmendedPages = questionPages.map(({ questions: [first, second, third], ...page }) => {
  const isChoice = page.type === 'multiple-choice';
  const gone = { type: 'identification', question: 'Write narra', answer: 'NARRA' };
  return {
    ...page,
    questions: isChoice ? [{ ...second, correctAnswer: 3 }, third, first] : [gone, first, second],
  };
});

export const questionCount = WORDS.length;

/** What the student has answered, on whichever device: the result must say the same. */
export type Sheet = Map<string, string>;

/** Turns the pages whose answers are set: another device may have set those ahead. */
export async function turnToOpenQuestion(page: Page): Promise<void> {
  const next = page.locator('#next-page-btn.btn-primary');
  while (await next.isVisible()) await next.click();
}

/** Answers the next question. On one device the student always gives the same answer to it. */
export async function answer(page: Page, sheet: Sheet, device: string): Promise<void> {
  const answerTo = (question: string) => {
    const isRight = createSeededPRNG(hashStringSeed(device + question))() < 0.6;
    sheet.set(question, isRight ? question.split(' ')[1] : 'none of them');
    return sheet.get(question)!;
  };
  await turnToOpenQuestion(page);
  await answerQuestions(page, answerTo, 1);
}

/** Answers the next question without setting it. */
export async function draft(page: Page, sheet: Sheet, isRight: boolean): Promise<void> {
  await turnToOpenQuestion(page);
  const card = page
    .locator('.question-card')
    .filter({ has: page.getByRole('button', { name: 'Set Answer' }) });
  const [question, word] = /\w+ (\w+)$/.exec(await card.getByRole('heading').innerText())!;
  sheet.set(question, isRight ? word : 'none of them');
  await give(sheet.get(question)!, card);
}

/** How the rows differ from one result that holds the sheet; empty when they don't. */
export function mistakesIn(rows: Row[], sheet: Sheet): string {
  const [row] = rows;
  if (rows.length !== 1 || row.status !== 'completed') return 'not one completed row';
  const graded: { question: string; selected: string }[] = JSON.parse(String(row.answers));
  // Another device asks the questions of now, and what was asked before is no part of its result.
  const asked = new Set(graded.map(({ question }) => question));
  if (asked.size !== questionCount) return `it has ${asked.size} questions`;
  const score = [...sheet].filter(
    ([question, given]) => asked.has(question) && question.endsWith(given),
  ).length;
  const mistakes = graded
    .filter(({ question, selected }) => selected !== (sheet.get(question) ?? 'No answer'))
    .map(({ question, selected }) => `"${question}": ${selected}, not ${sheet.get(question)}`);
  if (row.score !== score) mistakes.push(`the score is not ${score}`);
  return mistakes.join('; ');
}
