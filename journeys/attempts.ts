import type { BrowserContext, Page } from 'playwright-core';
import { agree, type School } from './school';
import { answerQuestions, enterLesson } from './student';
import { newClassroom } from './submissions/classroom';

export const SLOW = { timeout: 40_000 };
export const RESULTS = '**/api/results*';

export const answer = (page: Page, count: number): Promise<void> =>
  answerQuestions(page, text => text.split(' ')[1], count);
export const answersSet = (page: Page): Promise<number> => page.locator('.palette-answered').count();
export const cutConnection = (device: BrowserContext): Promise<unknown> =>
  device.route(RESULTS, route => route.abort());

/** Lessons of six questions each, and the portal on which two students of a class take them. */
export function attemptsAt(school: School) {
  let lessons = 0;

  async function openPortal(device: BrowserContext): Promise<Page> {
    const page = await device.newPage();
    agree(page);
    await page.goto(`${school.platform.url}/student-portal`);
    return page;
  }

  /** A lesson, and what the platform holds of the first student's attempt. */
  async function newLesson() {
    const { code, students, rowsOf, changeLesson } = await newClassroom(
      school.platform.url,
      `pair${++lessons}`,
    );
    const [lrn, brother] = students;
    const row = async () => (await rowsOf(lrn))[0];
    /** How many set answers have arrived. One that is only chosen would be asked again on another device. */
    const sent = async () => {
      const locks = Object.keys(JSON.parse(String((await row())?.locked_answers ?? '{}')));
      return locks.filter(key => key.startsWith('question-')).length;
    };
    const enter = (page: Page, username = lrn) => enterLesson(page, code, username);
    const signIn = async (device: BrowserContext) => {
      const page = await openPortal(device);
      await enter(page);
      return page;
    };
    return { row, sent, signIn, enter, brother, changeLesson };
  }

  return { newLesson, openPortal };
}
