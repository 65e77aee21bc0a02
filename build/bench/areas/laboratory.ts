import { median, slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';

/** Presses "Next" and answers when the frame with the next step has been painted. */
const timeNextStep = () =>
  new Promise<number>(done => {
    const start = performance.now();
    document.querySelector<HTMLElement>('.mlab-step-nav .btn-primary')!.click();
    requestAnimationFrame(() => setTimeout(() => done(performance.now() - start)));
  });

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  const { labCode, username } = platform.signIns!.student;
  // Without the worker, whose own requests the page's count would miss.
  const { page, received } = await slowPage(browser, { serviceWorkers: 'block' });
  await page.goto(`${platform.url}/student-portal`);
  // What the portal fetches for lessons while it is idle is not the laboratory's.
  await page.waitForFunction(() => 'showDashboardSection' in window);
  await page.waitForTimeout(3000);

  const before = received();
  await page.click('#tab-portal-mapeh');
  await page.fill('#mlab-access-code', labCode);
  await page.fill('#mlab-access-lrn', username);
  await page.keyboard.press('Enter');
  await page.waitForSelector('.mlab-step');
  await page.waitForTimeout(2000);
  const kilobytes = received() - before;

  const times: number[] = [];
  for (let step = 1; step < 9; step++) {
    times.push(await page.evaluate(timeNextStep));
    await page.waitForTimeout(1000);
  }
  await page.context().close();
  return [
    { name: 'kB from the Laboratory tab to the first step', value: kilobytes, must: 80, aim: 50 },
    { name: 'ms from "Next" until the next step shows', value: median(times), must: 150, aim: 80 },
    { name: 'the same for the slowest step', value: Math.max(...times) },
  ];
}
