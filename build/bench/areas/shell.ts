/*
 * Counts what a phone-sized visit loads, including what the service worker fetches for offline
 * use. The page talks to a small relay that passes everything on to the platform and adds up the
 * bytes coming back. A visit ends only when the worker's cache holds the expected page. Both
 * visits share one counter, so they must run one after the other.
 */
import { type AddressInfo, connect, createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import type { Bench, Figure } from '../figure.ts';
import { fill, lrn } from '../records.ts';
import { toTheQuestions } from '../student.ts';

async function untilKept(page: Page, name: string): Promise<void> {
  const end = Date.now() + 60_000;
  // caches.match resolves the name against the page's address and looks through all caches of that
  // origin.
  while (!(await page.evaluate(async key => Boolean(await caches.match(key)), name))) {
    if (Date.now() > end) throw new Error(`The service worker did not keep ${name}`);
    await pause(100);
  }
}

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  await fill(platform.url);
  // Counted on the socket: a page's developer tools don't see what its service worker fetches.
  let bytes = 0;
  const meter = createServer(phone => {
    const server = connect(Number(new URL(platform.url).port), '127.0.0.1');
    server.on('data', ({ length }) => {
      bytes += length;
    });
    // pipe does not pass errors on, so a failure at either end closes both. Without a listener, a
    // dropped connection would end the whole process.
    for (const socket of [phone, server]) socket.on('error', () => [phone.destroy(), server.destroy()]);
    // pipe returns its target, so the chain runs from phone to server and back to the phone.
    phone.pipe(server).pipe(phone);
  });
  await new Promise<void>(done => meter.listen(0, '127.0.0.1', done));
  // Service workers need a secure origin, and browsers accept plain HTTP on localhost as one.
  const url = `http://localhost:${(meter.address() as AddressInfo).port}`;

  async function kilobytesOf(visit: (page: Page) => Promise<void>): Promise<number> {
    // A page made directly from the browser has a context of its own, so each visit starts with
    // empty caches.
    const page = await browser.newPage({ viewport: { width: 360, height: 740 } });
    bytes = 0;
    await visit(page);
    await page.close();
    return bytes / 1000;
  }

  try {
    const attempt = await kilobytesOf(async page => {
      await toTheQuestions(page, url, 'CHOOSE', lrn(0));
      // With force, Playwright skips its checks that the input is visible and not covered.
      await page.locator('#quiz-questions input[type=radio]').first().check({ force: true });
      await untilKept(page, 'student-portal');
    });
    const home = await kilobytesOf(async page => {
      await page.goto(url);
      await untilKept(page, 'index');
    });
    return [
      ['kB for a first attempt, its offline copy included', attempt, 150, 105],
      ['kB for a first visit to the home page, its offline copy included', home],
    ];
  } finally {
    meter.close();
  }
}
