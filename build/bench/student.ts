import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Locator, Page } from 'playwright-core';
import { median, SLOWER, type SlowPage, slowPage } from './browser.ts';
import type { Figure } from './figure.ts';
import { lrn } from './records.ts';

const PRESSES = 20;
const CHOICES = 30;
const SETTLED_MS = 6000;

/** Opens the portal and goes on as fast as the page lets a robot: sign in, read the rules, start. */
export async function toTheQuestions(page: Page, url: string, code: string, username: string): Promise<void> {
  await page.goto(`${url}/student-portal`, { waitUntil: 'commit' });
  await page.fill('#classroom-code', code);
  await page.fill('#student-lrn', username);
  await page.press('#student-lrn', 'Enter');
  // A locator that has waited a quarter of a second looks again only every half second.
  await page.waitForFunction(() => document.querySelector('#student-lesson-page.active'));
  await page.locator('button:visible', { hasText: 'Take Assessment' }).first().click();
  await page.check('#ai-ack-checkbox');
  await page.locator('.modal.active button', { hasText: 'Start Assessment' }).click();
}

/** One press as a finger makes it. The robot's own looking around would take the page's time while it draws. */
async function press(control: Locator): Promise<void> {
  await control.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await control.boundingBox())!;
  await control.page().waitForTimeout(150);
  await control.page().mouse.click(x + width / 2, y + height / 2);
  await control.page().waitForTimeout(250);
}

/** Watches how long each press takes until the screen shows it. */
async function slowestPress(page: Page): Promise<() => Promise<number>> {
  await page.evaluate(() => {
    const shelf = window as unknown as { slowest: number };
    shelf.slowest = 0;
    new PerformanceObserver(list => {
      for (const { name, duration } of list.getEntries()) {
        if (name === 'click') shelf.slowest = Math.max(shelf.slowest, duration);
      }
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
  });
  return async () => {
    await page.waitForTimeout(300);
    return page.evaluate(() => (window as unknown as { slowest: number }).slowest);
  };
}

async function timePerKey({ page, busyMs }: SlowPage, field: string): Promise<number> {
  await page.focus(field);
  const rounds: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    const time = await busyMs(async () => {
      for (let n = 0; n < PRESSES; n += 1) await page.keyboard.press('a');
    });
    rounds.push(time / PRESSES);
    await page.fill(field, '');
  }
  return median(rounds);
}

/**
 * The main thread's own time in the second after a press, less what a second costs without one. Wherever a whole second
 * begins, it holds the timed save. In two of five an attempt reads or writes its row, pressed or not, so the lower
 * quartile counts and not the median. It is taken at full speed and multiplied: under the browser's own slowing, the
 * same press differs by 10 ms from run to run.
 */
async function timePerChoice({ page, devtools, busyMs }: SlowPage, choices: string): Promise<number> {
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await devtools.send('Performance.disable');
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const second = (work = async () => {}) => busyMs(() => work().then(() => wait(1000)));
  const pressed: number[] = [];
  const unpressed: number[] = [];
  for (let n = 1; n <= CHOICES; n += 1) {
    const { x, y, width, height } = (await page
      .locator(choices)
      .nth(n % 4)
      .boundingBox())!;
    pressed.push(await second(() => page.mouse.click(x + width / 2, y + height / 2)));
    unpressed.push(await second());
  }
  const usual = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 2];
  return SLOWER * (usual(pressed) - usual(unpressed));
}

export async function measureStudent(browser: Browser, url: string, bareUrl: string): Promise<Figure[]> {
  const bare = await slowPage(browser);
  const bareStart = performance.now();
  await bare.page.goto(`${bareUrl}`, { waitUntil: 'commit' });
  await bare.page.waitForSelector('input');
  const bareSeconds = (performance.now() - bareStart) / 1000;
  const floor = await timePerKey(bare, 'input');

  const opened: { seconds: number; received: number }[] = [];
  const slowest: number[] = [];
  for (let run = 0; run < 3; run += 1) {
    const phone = await slowPage(browser);
    const start = performance.now();
    await toTheQuestions(phone.page, url, 'CHOOSE', lrn(run));
    const option = phone.page.locator('#quiz-questions input[type=radio]').first();
    await option.check({ force: true });
    opened.push({ seconds: (performance.now() - start) / 1000, received: phone.receivedKb() });

    const slowestSoFar = await slowestPress(phone.page);
    const visible = (selector: string, hasText?: string | RegExp) =>
      phone.page.locator(`${selector}:visible`, { hasText });
    for (let n = 0; n < 5; n += 1) {
      await press(visible('#quiz-questions input[type=radio]').nth(n % 4));
      await press(visible('button', 'Set Answer').first());
      await press(visible('button', /^\s*Next/).first());
    }
    slowest.push(await slowestSoFar());
    await phone.page.context().close();
  }

  const chooser = await slowPage(browser);
  await toTheQuestions(chooser.page, url, 'CHOOSE', lrn(8));
  // The page's last files and the monitor's notice are no part of a press.
  await chooser.page.waitForTimeout(SETTLED_MS);
  // At the same time, so that whatever else the machine does counts in both.
  const [choice, choiceFloor] = await Promise.all([
    timePerChoice(chooser, '#quiz-questions [type=radio]'),
    timePerChoice(bare, '[type=radio]'),
  ]);
  const choosing = choice - choiceFloor;
  await chooser.page.context().close();

  const writer = await slowPage(browser);
  await toTheQuestions(writer.page, url, 'TYPING', lrn(9));
  const field = '#quiz-questions input[type=text]';
  await writer.page.waitForSelector(field);
  const typing = (await timePerKey(writer, field)) - floor;
  const saving = await writer.page.evaluate(() => {
    const shelf = window as unknown as {
      currentSession: { currentAnswers: Record<string, string> };
      saveSession(): void;
    };
    const times = Array.from({ length: 30 }, (_, n) => {
      shelf.currentSession.currentAnswers['question-0'] = `answer ${n}`;
      const start = performance.now();
      shelf.saveSession();
      return performance.now() - start;
    });
    return times.sort((a, b) => a - b)[15];
  });
  await writer.page.context().close();
  await bare.page.context().close();

  return [
    ['kB over the wire until the first answer', median(opened.map(({ received }) => received)), 89, 60],
    ['seconds until the first answer', median(opened.map(({ seconds }) => seconds)), 2.1, 1.5],
    ['seconds until a bare page stands, the floor', bareSeconds],
    ['ms of the main thread for a pressed choice, above the same press on a bare page', choosing, 12, 3],
    ['ms for that press on the bare page, the floor', choiceFloor],
    ['ms of the main thread for one key typed', typing, 7, 2],
    ['ms for the same on a bare page, the floor', floor],
    ['ms from the slowest press until it shows', median(slowest), 50, 24],
    ['ms for one session save', saving, 4, 1],
  ];
}
