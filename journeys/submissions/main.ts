/*
 * Starts an empty platform and one browser, then runs either the single attempt named by `only` or
 * a batch spread over several workers. A batch prints each outcome as it comes, and its count of
 * failures becomes the exit code. Browser and platform are shared by all attempts, so they close
 * last.
 */
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import { chromium as installed } from '../../build/chromium';
import { startPlatform } from '../../platform/start';
import { runAttempt, runAttempts } from './run';

// npm run submissions -- --runs 200 --seed rain --at-once 4, or --only rain-17 for one of them again
const { values } = parseArgs({
  options: {
    runs: { type: 'string', default: '200' },
    seed: { type: 'string', default: Math.random().toString(36).slice(2, 8) },
    'at-once': { type: 'string', default: '4' },
    only: { type: 'string' },
  },
});
const platform = await startPlatform({ empty: true, pages: 'built' });
const browser = await chromium.launch({ executablePath: installed() });
const { url } = platform;
if (values.only) {
  // The number ending the seed also picks the case: rain-17 takes road 17 % 9 = 8, "reset, and
  // late".
  await runAttempt(browser, url, values.only).then(
    () => console.log('right'),
    error => console.log(error.message),
  );
} else {
  const { seed } = values;
  const runs = Number(values.runs);
  console.log(`${runs} submissions on a bad line, seed "${seed}"`);
  const failures = await runAttempts({
    browser,
    url,
    seed,
    runs,
    atOnce: Number(values['at-once']),
    done: (number, failure) => console.log(failure ? `\n✗ ${failure}\n` : `✓ ${number}`),
  });
  console.log(`\n${runs - failures.length} right, ${failures.length} wrong (seed "${seed}")`);
  // Setting the code instead of exiting lets the closing below still run.
  process.exitCode = failures.length ? 1 : 0;
}
await browser.close();
await platform.close();
