import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Bench, Figure } from '../figure.ts';
import { fill } from '../records.ts';
import { measureStudent } from '../student.ts';
import { measureTeacher } from '../teacher.ts';

const TARGETS: Record<string, [must: number, aim: number]> = {
  'kB over the wire until the first answer': [86, 60],
  'seconds until the first answer': [2.1, 1.5],
  'ms of the main thread for a pressed choice, above the same press on a bare page': [10, 3],
  'ms of the main thread for one key typed': [7, 2],
  'ms from the slowest press until it shows': [50, 24],
  'ms for one session save': [4, 1],
  'ms for a poll that brings nothing new': [15, 5],
  'ms for a poll with one changed result': [60, 30],
  'ms to open the results section': [200, 100],
};

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  // The floor under the times: a page that does nothing, on the same line and processor.
  const bare = createServer((_, response) => {
    response.setHeader('Content-Type', 'text/html');
    const choices = '<p><label><input type="radio" name="choice"> Choice</label></p>'.repeat(4);
    response.end(`<!doctype html><title>Bare</title><input>${choices}`);
  });
  await new Promise<void>(done => bare.listen(0, '127.0.0.1', done));
  try {
    const bareUrl = `http://localhost:${(bare.address() as AddressInfo).port}`;
    const records = await fill(platform.url);
    const figures = {
      ...(await measureStudent(browser, platform.url, bareUrl)),
      ...(await measureTeacher(browser, platform.url, records)),
    };
    return Object.entries(figures).map(([name, value]) => {
      const [must, aim] = TARGETS[name] ?? [];
      return { name, value, must, aim };
    });
  } finally {
    bare.close();
  }
}
