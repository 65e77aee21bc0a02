/*
 * Fills one platform with records and takes both the student's and the teacher's figures from it.
 * The student's part also gets the address of a bare page served by this process, to compare with.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Bench, Figure } from '../figure.ts';
import { fill } from '../records.ts';
import { measureStudent } from '../student.ts';
import { measureTeacher } from '../teacher.ts';

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  // The floor under the times: a page that does nothing, on the same line and processor.
  const bare = createServer((_, response) => {
    response.setHeader('Content-Type', 'text/html');
    const choices = '<p><label><input type="radio" name="choice"> Choice</label></p>'.repeat(4);
    response.end(`<!doctype html><title>Bare</title><input>${choices}`);
  });
  // Port 0 lets the system choose a free port, which can be read only once the server listens.
  await new Promise<void>(done => bare.listen(0, '127.0.0.1', done));
  try {
    const bareUrl = `http://localhost:${(bare.address() as AddressInfo).port}`;
    const records = await fill(platform.url);
    // The awaits run in order, so the teacher's part starts after the student's has ended and the
    // two don't compete for the processor.
    return [
      ...(await measureStudent(browser, platform.url, bareUrl)),
      ...(await measureTeacher(browser, platform.url, records)),
    ];
  } finally {
    bare.close();
  }
}
