import { type Browser, chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { chromium as installed } from '../../build/chromium';
import { type Platform, startPlatform } from '../../platform/start';
import { runAttempts } from './run';

let platform: Platform;
let browser: Browser;

beforeAll(async () => {
  platform = await startPlatform({ empty: true, pages: 'built' });
  browser = await chromium.launch({ executablePath: installed() });
});

afterAll(async () => {
  await browser?.close();
  await platform?.close();
});

// The long form: npm run submissions -- --runs 200
it('makes every attempt one right result, whatever happens to the line, the page and the browser', async () => {
  const seed = Date.now().toString(36);
  expect(await runAttempts({ browser, url: platform.url, seed, runs: 8, atOnce: 4 })).toEqual([]);
}, 300_000);
