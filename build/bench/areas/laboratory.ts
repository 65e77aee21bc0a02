import { median, slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';

/** Presses "Next" and times two frames: the one with the step's opening, and the next with all the rest. */
const timeNextStep = () =>
  new Promise<{ shown: number; whole: number }>(done => {
    const start = performance.now();
    // Asked for before the press, so that its timer runs ahead of the step's own.
    requestAnimationFrame(() =>
      setTimeout(() => {
        const shown = performance.now() - start;
        setTimeout(() =>
          requestAnimationFrame(() => setTimeout(() => done({ shown, whole: performance.now() - start }))),
        );
      }),
    );
    document.querySelector<HTMLElement>('.mlab-step-nav .btn-primary')!.click();
  });

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  const { labCode, username } = platform.signIns!.student;
  // Without the worker, whose own requests the page's count would miss.
  const { page, receivedKb } = await slowPage(browser, { serviceWorkers: 'block' });
  await page.goto(`${platform.url}/student-portal`);
  // What the portal fetches for lessons while it is idle is not the laboratory's.
  await page.waitForFunction(() => 'showDashboardSection' in window);
  await page.waitForTimeout(3000);

  const before = receivedKb();
  await page.click('#tab-portal-mapeh');
  await page.fill('#mlab-access-code', labCode);
  await page.fill('#mlab-access-lrn', username);
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.waitForSelector('.mlab-step');
  await page.waitForTimeout(2000);
  const kilobytes = receivedKb() - before;

  const times = [];
  for (let step = 1; step < 9; step++) {
    times.push(await page.evaluate(timeNextStep));
    await page.waitForTimeout(1000);
  }
  await page.context().close();
  const shown = times.map(time => time.shown);
  return [
    ['kB from the Laboratory tab to the first step', kilobytes, 80, 50],
    ['ms from "Next" until the next step shows', median(shown), 150, 80],
    ['the same for the slowest step', Math.max(...shown)],
    ['ms until its picture and later blocks show too', median(times.map(time => time.whole))],
  ];
}
