import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { createSeededPRNG, hashStringSeed } from '../../src/domain/basics/seeded-random';
import { enterLesson, startAssessment } from '../student';
import { Attempt, SAFE_AFTER_MS } from './attempt';
import { MINUTES, newClassroom, type Row } from './classroom';
import { Dashboard } from './dashboard';
import type { Random } from './line';
import { Phone, type Setting, type StudentPage } from './phone';
import { mistakesIn, questionCount, questionPages, turnToOpenQuestion, unmendedPages } from './questions';

const ENDINGS = ['submit', 'submit', 'press twice', 'two tabs', 'time', 'time', 'violations'] as const;
type Ending = (typeof ENDINGS)[number];

/** Taken in turn, so that few runs meet them all. Their number shares no factor with that of the troubles. */
const ROADS = [
  'one tab',
  'older tab',
  'ends on B',
  'back to A',
  'A ends behind B',
  'a look at B',
  'killed before a look at B',
  'reset',
  'reset, and late',
] as const;
type Road = (typeof ROADS)[number];

async function end(phone: Phone, ending: Ending, random: Random): Promise<void> {
  const submit = (clickCount = 1) => phone.page.click('#submit-quiz-btn', { clickCount });
  switch (ending) {
    case 'time':
      // The platform is asked whether the time is over, and that request may be the one that fails.
      phone.line.failingReads = Math.floor(random() * 3);
      return phone.skip(MINUTES * 60_000);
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
async function isSignedOut(phone: Phone): Promise<boolean> {
  const { page } = phone;
  // After a reload, the sign-in shows until the session has been looked for.
  await phone.session();
  const signIn = page.locator('#student-login-form');
  await signIn.or(page.locator('#score-text')).filter({ visible: true }).waitFor();
  return signIn.isVisible();
}

async function logOut({ page }: Phone): Promise<void> {
  const button = page.locator('#results-section [data-action=studentLogout]');
  await button.waitFor();
  // By key: the notice above the button changes its height as the result is sent, and a click can miss.
  await button.press('Enter');
  await page.waitForSelector('#student-login-form', { state: 'visible' });
}

const seen = (rows: Row[]) =>
  rows.map(({ id, status, score }) => `${id} ${status} ${score}`).join(', ') || 'none';

/** Takes the attempt along its road. Answers the phone on which it is to end. */
async function travel(attempt: Attempt, phone: Phone, road: Road): Promise<Phone> {
  const count = Math.min(attempt.someCount(), questionCount - 2);
  if (road === 'older tab') {
    await attempt.startInTwoTabs(phone, count);
    return phone;
  }
  await startAssessment(phone.page);
  if (road === 'one tab') return phone;
  await attempt.answerUpTo(phone, count);
  if (road === 'reset' || road === 'reset, and late') {
    await attempt.reset(phone, road !== 'reset');
    return phone;
  }
  if (road === 'a look at B' || road === 'killed before a look at B') {
    await attempt.lookAtAnother(phone, road !== 'a look at B');
    return phone;
  }
  const second = await attempt.moveOn(phone);
  if (road === 'ends on B') return second;

  await attempt.answerUpTo(second, attempt.someCount(count));
  const given = await second.given();
  await attempt.leave(second);
  if (road === 'A ends behind B') return phone;
  await attempt.comeBack(phone);
  const hasCaughtUp = async () => {
    const here = await phone.given();
    const [row] = await attempt.lesson.rows();
    const isHolder =
      row.active_device_id === (await phone.page.evaluate(() => localStorage.ovrana_device_id));
    return (
      isHolder &&
      [...here].every(([question, answer]) => !given.get(question) || given.get(question) === answer)
    );
  };
  if (!(await phone.until(hasCaughtUp))) throw new Error('A never took the answers of B');
  return phone;
}

/** From the end on it is handed in. Only a kill in its very moment may bring the questions back. */
async function disturbHandIn(phone: Phone, afterMs: number): Promise<void> {
  const { showingResults } = await phone.session();
  await wait(afterMs);
  await phone.disturb(0.6);
  const now = await phone.session();
  if (!now.assessmentStarted || now.showingResults) return;
  if (showingResults && afterMs > SAFE_AFTER_MS) throw new Error('The attempt runs again');
  await phone.page.evaluate(() => void (window as unknown as StudentPage).submitQuiz());
}

/** The device that was left behind is opened again: it must learn of the result, and leave it alone. */
async function showResultOn(attempt: Attempt, phone: Phone): Promise<void> {
  await attempt.comeBack(phone);
  if (!(await phone.until(() => phone.page.isVisible('#score-text')))) throw new Error('A shows no result');
  await phone.line.settled();
}

async function takeLesson(setting: Setting, phones: Phone[], name: string): Promise<void> {
  const { url, random, number } = setting;
  const isMended = number % 2 === 0;
  const pages = isMended ? unmendedPages : questionPages;
  const { teacher, code, students, rowsOf, changeLesson, startElsewhere } = await newClassroom(
    url,
    name,
    pages,
  );
  await startElsewhere();
  setting.dashboard = await Dashboard.open(setting, teacher);
  const [lrn, other] = students;
  const removeRow = async () => {
    const [{ id }] = await rowsOf(lrn);
    await fetch(`${url}/api/results?id=${id}`, { method: 'DELETE' });
  };
  const mend = isMended ? () => changeLesson({ question_pages: questionPages }) : undefined;
  const attempt = new Attempt(setting, phones, { code, lrn, rows: () => rowsOf(lrn), removeRow, mend });
  const chance = (part: number) => random() < part;
  const [first] = phones;
  await enterLesson(first.page, code, lrn);
  // A sign-in that fails is tried again by the student, and no story of an attempt.
  await first.page.getByRole('button', { name: 'Take Assessment' }).waitFor();
  first.line.trouble = random() * 0.8;

  const road = ROADS[number % ROADS.length];
  setting.story.push(road);
  const phone = await travel(attempt, first, road);
  await attempt.mendLesson();
  const { line } = phone;
  const isBehind = road === 'A ends behind B';
  const endings = isBehind ? (['time', 'violations'] as const) : ENDINGS;
  const ending = endings[Math.floor(random() * endings.length)];
  const isAutomatic = ending === 'time' || ending === 'violations';
  // What A never sent counts only if B gives it again: the device that loses the attempt forgets it.
  const gaps = isMended ? questionCount : attempt.sheet.size;
  const least = road === 'ends on B' ? gaps : 0;
  if (!isBehind) await attempt.answerUpTo(phone, isAutomatic ? attempt.someCount(least) : questionCount);
  if (!isAutomatic) await turnToOpenQuestion(phone.page);

  phone.note(`${ending} with ${await phone.answersSet()} of ${questionCount}`);
  const isCut = chance(0.4);
  // Once the browser notices, the questions are covered and the page can't be opened again.
  // Without an answer, time ends an attempt only on a phone that knows itself offline.
  const isNoticed = (isBehind && ending === 'time') || (isCut && isAutomatic && chance(0.5));
  if (isCut || isNoticed) {
    phone.note(isNoticed ? 'offline' : 'no answers from outside');
    await line.cut({ isNoticed });
  }
  await end(phone, ending, random);
  if (!isNoticed) await disturbHandIn(phone, random() ** 3 * 6000);
  // A device that still runs when its line returns loses the attempt, and hands in nothing.
  if (isBehind) await isSignedOut(phone);

  const isOther = chance(0.3);
  if (isOther) {
    if (!(await isSignedOut(phone))) await logOut(phone);
    phone.note('logout, and another student signs in');
    await line.restore();
    await enterLesson(phone.page, code, other);
    await phone.page.waitForSelector('[data-action=showAssessmentInstructions]');
  }
  await line.restore();

  const hasArrived = async () => (await rowsOf(lrn)).some(({ status }) => status === 'completed');
  if (!(await phone.until(hasArrived))) throw new Error(`It never arrived. Rows: ${seen(await rowsOf(lrn))}`);
  await line.settled();
  const isForgotten = () =>
    phone.page.evaluate(() => !Object.keys(localStorage).some(key => key.includes('unsent')));
  if (!(await phone.until(isForgotten))) throw new Error('It has arrived but is still kept');
  if (phone !== first) await showResultOn(attempt, first);

  await setting.dashboard.hasResultOf(lrn);
  const rows = await rowsOf(lrn);
  const mistakes = mistakesIn(rows, attempt.sheet);
  if (mistakes) throw new Error(`${mistakes}. Rows: ${seen(rows)}`);
  if (isOther) {
    const name = await phone.page.innerText('#student-name-display');
    const begun = await rowsOf(other);
    if (name !== other || begun.length) throw new Error(`${other} was touched: "${name}", ${seen(begun)}`);
  } else if (!(await isSignedOut(phone))) {
    const shown = (await phone.page.innerText('#results-section')).replace(/\s+/g, ' ');
    const isTrue = /Your teacher (has|can now)/.test(shown) && shown.includes(`${rows[0].score} out of`);
    if (!isTrue) throw new Error(`The student reads: ${shown}`);
  }
}

/** One student's attempt on a bad connection, up to its result. Fails when that isn't exactly the right one. */
export async function runAttempt(browser: Browser, url: string, seed: string): Promise<void> {
  const random = createSeededPRNG(hashStringSeed(seed));
  const setting: Setting = {
    browser,
    url,
    random,
    number: Number(seed.split('-').at(-1)),
    skippedMs: 0,
    story: [],
  };
  const phones = [await Phone.take('A', setting)];
  try {
    await takeLesson(setting, phones, `${seed}-${Date.now().toString(36)}`);
  } catch (error) {
    const reason = (error as Error).message.split('\n').slice(0, 3).join(' ');
    const sights = await Promise.all(phones.map(phone => phone.lastSight()));
    throw new Error([`${seed}: ${reason}`, setting.story.join(' · '), ...sights].join('\n  '));
  } finally {
    await Promise.all([...phones, setting.dashboard].map(device => device?.context.close()));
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
