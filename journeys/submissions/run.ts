import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { createSeededPRNG, hashStringSeed } from '../../src/domain/seeded-random';
import { enterLesson, startAssessment } from '../student';
import { MINUTES, newClassroom, type Row } from './classroom';
import type { Random } from './line';
import { Phone, type StudentPage } from './phone';
import { answer, questionCount } from './questions';

const ENDINGS = ['submit', 'submit', 'press twice', 'two tabs', 'time', 'time', 'violations'] as const;

/** Answers up to the end, or until the time or the monitor ends it. Returns the score that this must give. */
async function takeAssessment(phone: Phone, isCutShort: boolean, random: Random): Promise<number> {
  const answered = isCutShort ? Math.floor(random() * (questionCount + 1)) : questionCount;
  let score = 0;
  for (let n = 0; n < answered; n++) {
    if (await answer(phone.page, random)) score += 1;
    await phone.disturb(0.2);
    await phone.page.waitForSelector('#quiz-questions input');
  }
  return score;
}

async function end(phone: Phone, ending: (typeof ENDINGS)[number]): Promise<void> {
  const submit = (clickCount = 1) => phone.page.click('#submit-quiz-btn', { clickCount });
  switch (ending) {
    case 'time':
      return phone.context.clock.fastForward(MINUTES * 60_000);
    case 'violations':
      return phone.page.evaluate(() => (window as unknown as StudentPage).antiCheat.triggerAutoSubmit());
    case 'two tabs': {
      const first = phone.page;
      // A browser without a window never tells a tab that another one has covered it.
      await first.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      await phone.openTab();
      await phone.page.waitForSelector('#submit-quiz-btn');
      const pressed = first.evaluate(() => (window as unknown as StudentPage).submitQuiz());
      // Whichever comes first leaves the other nothing to press.
      await Promise.allSettled([pressed, phone.page.click('#submit-quiz-btn', { timeout: 3000 })]);
      return;
    }
    default:
      return submit(ending === 'press twice' ? 2 : 1);
  }
}

/** A reload finds the results, or nobody at all once the result was confirmed. */
async function isSignedOut({ page }: Phone): Promise<boolean> {
  // After a reload, the sign-in lies behind it until the session has been looked for.
  await page.locator('#global-loader').waitFor({ state: 'hidden' });
  const signIn = page.locator('#student-login-form');
  await signIn.or(page.locator('#score-text')).filter({ visible: true }).waitFor();
  return signIn.isVisible();
}

const seen = (rows: Row[]) =>
  rows.map(({ id, status, score }) => `${id} ${status} ${score}`).join(', ') || 'none';

async function takeLesson(phone: Phone, url: string, name: string, random: Random): Promise<void> {
  const { page, line, story } = phone;
  const { code, students, rowsOf } = await newClassroom(url, name);
  const [lrn, other] = students;
  const chance = (part: number) => random() < part;
  await enterLesson(page, code, lrn);
  line.trouble = random() * 0.8;
  await startAssessment(page);

  const ending = ENDINGS[Math.floor(random() * ENDINGS.length)];
  const isAutomatic = ending === 'time' || ending === 'violations';
  const score = await takeAssessment(phone, isAutomatic, random);
  story.push(`${ending} with ${score} of ${questionCount}`);
  const isCut = chance(0.4);
  // Once the browser notices, the questions are covered and the page can't be opened again.
  const isNoticed = isCut && isAutomatic && chance(0.5);
  if (isCut) {
    story.push(isNoticed ? 'offline' : 'no answers from outside');
    await line.cut(isNoticed);
  }
  await end(phone, ending);

  // From here on it is handed in, whatever happens.
  await wait(random() * 4000);
  if (!isNoticed) await phone.disturb(0.5);
  const isOther = chance(0.3);
  if (isOther) {
    if (!(await isSignedOut(phone))) await phone.page.click('#results-section [data-action=studentLogout]');
    await phone.page.waitForSelector('#student-login-form', { state: 'visible' });
    story.push('logout, and another student signs in');
    await line.mend();
    await enterLesson(phone.page, code, other);
    await phone.page.waitForSelector('[data-action=showAssessmentInstructions]');
  }
  await line.mend();

  const hasArrived = async () => (await rowsOf(lrn)).some(({ status }) => status === 'completed');
  if (!(await phone.until(hasArrived))) throw new Error(`It never arrived. Rows: ${seen(await rowsOf(lrn))}`);
  await line.quiet();
  const isForgotten = () =>
    phone.page.evaluate(() => !Object.keys(localStorage).some(key => key.includes('unsent')));
  if (!(await phone.until(isForgotten))) throw new Error('It has arrived but is still kept');

  const rows = await rowsOf(lrn);
  const isRight = rows.length === 1 && rows[0].status === 'completed' && rows[0].score === score;
  if (!isRight) throw new Error(`Expected one completed row with ${score}. Rows: ${seen(rows)}`);
  if (isOther) {
    const name = await phone.page.innerText('#student-name-display');
    const begun = await rowsOf(other);
    if (name !== other || begun.length) throw new Error(`${other} was touched: "${name}", ${seen(begun)}`);
  } else if (!(await isSignedOut(phone))) {
    const notice = await phone.page.innerText('#cloud-save-warning');
    if (!/Your teacher (has|can now)/.test(notice)) throw new Error(`The student reads: ${notice.trim()}`);
  }
}

/** One student's attempt on a bad line, up to its result. Fails when that isn't exactly the right one. */
export async function runAttempt(browser: Browser, url: string, seed: string): Promise<void> {
  const random = createSeededPRNG(hashStringSeed(seed));
  const phone = await Phone.take(browser, url, random, Number(seed.split('-').at(-1)));
  try {
    await takeLesson(phone, url, `${seed}-${Date.now().toString(36)}`, random);
  } catch (error) {
    const [reason] = (error as Error).message.split('\n');
    throw new Error([`${seed}: ${reason}`, phone.story.join(' · '), await phone.lastSight()].join('\n  '));
  } finally {
    await phone.context.close();
  }
}

export interface Runs {
  browser: Browser;
  url: string;
  seed: string;
  runs: number;
  atOnce: number;
  done?(number: number, failure?: string): void;
}

/** Many random attempts, several at a time. Returns what went wrong; each failure names its own seed. */
export async function runAttempts({ browser, url, seed, runs, atOnce, done }: Runs): Promise<string[]> {
  const failures: string[] = [];
  let next = 0;
  const work = async () => {
    while (next < runs) {
      const number = ++next;
      const failure = await runAttempt(browser, url, `${seed}-${number}`).then(
        () => undefined,
        (error: Error) => error.message,
      );
      if (failure) failures.push(failure);
      done?.(number, failure);
    }
  };
  await Promise.all(Array.from({ length: atOnce }, work));
  return failures;
}
