import { expect, test } from 'vitest';
import { openSchool } from '../school';
import { runAttempts } from './run';

const school = openSchool({ empty: true });

// The long form, which draws new stories each time: npm run submissions -- --runs 200
test('every attempt ends in one right result, whatever happens to the line, the page and the browser', async () => {
  const { browser, platform } = school;
  expect(await runAttempts({ browser, url: platform.url, seed: 'check', runs: 10, atOnce: 4 })).toEqual([]);
}, 900_000);
