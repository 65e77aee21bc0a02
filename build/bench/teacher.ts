import type { Browser, Page } from 'playwright-core';
import { median, slowPage } from './browser.ts';
import type { Figure } from './figure.ts';
import type { Measured } from './records.ts';

interface Dashboard {
  dashboardSync: { stop(): void; isActive: boolean; performDashboardSync(): Promise<void> };
}

/** One poll from its first step to the screen that shows what it brought. */
const poll = (page: Page) =>
  page.evaluate(async () => {
    const { dashboardSync } = window as unknown as Dashboard;
    dashboardSync.stop();
    dashboardSync.isActive = true;
    await dashboardSync.performDashboardSync();
    await new Promise(done => requestAnimationFrame(() => setTimeout(done)));
  });

async function changeResult(url: string, id: number, score: number): Promise<void> {
  await fetch(`${url}/api/results?id=${id}`, {
    method: 'PUT',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ score }),
  });
}

export async function measureTeacher(
  browser: Browser,
  url: string,
  { email, teacherId, resultId }: Measured,
): Promise<Figure[]> {
  const { page, devtools, busyMs } = await slowPage(browser, { viewport: { width: 1280, height: 800 } });
  const teacher = JSON.stringify({ id: teacherId, email, name: 'Bench Teacher' });
  await page.addInitScript(text => localStorage.setItem('ovrana_teacher_session', text), teacher);
  await page.goto(`${url}/teacher-dashboard`);
  await page.waitForFunction(() => document.getElementById('total-results')?.textContent === '1000', null, {
    timeout: 180_000,
  });
  await page.waitForTimeout(8000);
  await poll(page);
  // The browser would clear its memory at about this time: within the opening in one run, before it in the next.
  await devtools.send('HeapProfiler.collectGarbage');

  // Pressed from inside the page: a robot's first click keeps it busy for longer than the section does.
  const opening = await busyMs(async () => {
    await page.evaluate(() => document.querySelector<HTMLElement>('[data-section="results"]')!.click());
    await page.waitForTimeout(400);
  });
  await page.waitForSelector('#results-table-body [data-lrn]');

  const quiet: number[] = [];
  const changed: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    quiet.push(await busyMs(() => poll(page)));
    await changeResult(url, resultId, 10 + round);
    changed.push(await busyMs(() => poll(page)));
  }
  await page.context().close();
  return [
    ['ms for a poll that brings nothing new', median(quiet), 15, 5],
    ['ms for a poll with one changed result', median(changed), 60, 30],
    ['ms to open the results section', opening, 200, 100],
  ];
}
