import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { startPlatform } from '../../platform/start.ts';
import { launch } from './browser.ts';
import { fill } from './records.ts';
import { measureStudent } from './student.ts';
import { measureTeacher } from './teacher.ts';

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
  for (const [name, value] of Object.entries(figures)) {
    console.log(`${value.toFixed(value < 10 ? 2 : 0).padStart(8)}  ${name}`);
  }
} finally {
  await browser.close();
  await platform.close();
  bare.close();
}
