import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { startPlatform } from '../../platform/start.ts';
import { launch } from './browser.ts';
import { fill } from './records.ts';
import { measureStudent } from './student.ts';
import { measureTeacher } from './teacher.ts';

/** What each figure must be, and what we aim at. */
const TARGETS: Record<string, [must: number, aim: number]> = {
  'kB over the wire until the first answer': [110, 60],
  'seconds until the first answer': [2.5, 1.5],
  'ms of the main thread for one key typed': [7, 2],
  'ms from the slowest press until it shows': [40, 32],
  'ms for one session save': [4, 1],
  'ms for a poll that brings nothing new': [30, 10],
  'ms for a poll with one changed result': [60, 30],
  'ms to open the results section': [200, 100],
};

/** The floor under the times: a page that does nothing, on the same line and processor. */
const bare = createServer((_, response) => {
  response.setHeader('Content-Type', 'text/html');
  response.end('<!doctype html><title>Bare</title><input>');
}).listen(0);
const bareUrl = `http://localhost:${(bare.address() as AddressInfo).port}`;

const platform = await startPlatform({ empty: true, test: true, pages: 'built' });
const browser = await launch();
try {
  const records = await fill(platform.url);
  const figures = {
    ...(await measureStudent(browser, platform.url, bareUrl)),
    ...(await measureTeacher(browser, platform.url, records)),
  };
  console.log('\nMeasured    Must     Aim');
  for (const [name, value] of Object.entries(figures)) {
    const columns = [value, ...(TARGETS[name] ?? [])].map(figure => String(Number(figure.toPrecision(3))));
    console.log(`${[0, 1, 2].map(column => (columns[column] ?? '').padStart(8)).join('')}  ${name}`);
  }
} finally {
  await browser.close();
  await platform.close();
  bare.close();
}
