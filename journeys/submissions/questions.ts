import type { Page } from 'playwright-core';
import { answerQuestions } from '../student';
import type { Random } from './line';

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

export const questionCount = WORDS.length;

/** Answers the next question. Returns whether the answer was right. */
export async function answer(page: Page, random: Random): Promise<boolean> {
  const isRight = random() < 0.7;
  const answerTo = (question: string) => (isRight ? question.split(' ')[1] : 'none of them');
  await answerQuestions(page, answerTo, 1);
  return isRight;
}
