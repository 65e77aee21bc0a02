/*
 * Plays a student on the page: signs in, starts the assessment, then answers one question per
 * call. The calls build on each other, as each expects the screen the one before it leaves. Every
 * question names its own right answer, so answering needs no key, and the caller can add up the
 * score from what is returned.
 */
import type { Page } from 'playwright-core';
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

export async function signIn(page: Page, code: string, lrn: string): Promise<void> {
  await page.fill('#classroom-code', code);
  await page.fill('#student-lrn', lrn);
  await page.click('#student-login-form [type=submit]');
}

export async function start(page: Page): Promise<void> {
  await page.click('[data-action=showAssessmentInstructions]');
  await page.check('#ai-ack-checkbox');
  await page.click('#modal-start-assessment-btn');
  // Answering reads the question at once, so the start counts as done only when an input is there.
  await page.waitForSelector('#quiz-questions input');
}

/** Answers the question on the screen and goes on to the next one. Returns whether the answer was right. */
export async function answer(page: Page, random: Random): Promise<boolean> {
  // "Write guava" gives "guava"; a screen without such a question throws here.
  const [, , word] = /(Choose|Write) (\w+)/.exec(await page.innerText('#quiz-questions'))!;
  // Drawn once per question, whatever its type: 0.69 answers rightly, 0.7 wrongly.
  const isRight = random() < 0.7;
  const field = page.locator('#quiz-questions input').first();
  if ((await field.getAttribute('type')) === 'radio') {
    await page.click(`#quiz-questions label:has-text("${isRight ? word : 'none of them'}")`);
  } else await field.fill(isRight ? word : 'di ko po alam');
  await page.click('[id^=btn-set-answer]');
  // Without a visible button, as where no page follows, the answer is set and the screen stays.
  if (await page.isVisible('#next-page-btn')) await page.click('#next-page-btn');
  return isRight;
}
