/*
 * Checks how the platform's time follows from the dates of replies and the device's clock, with
 * `fetch` and `Date.now` mocked. The module keeps what it has learnt from one test to the next, so
 * several tests end with a reply dated by the real clock. The first one counts on no reply having
 * been heard before it.
 */
import { expect, it, vi } from 'vitest';
import { apiClient } from './api/client';
import { confirmedTime, isLessonExpired, noteReplyDate, onClockSet, serverNow } from './platform-time';

const HOUR = 3_600_000;
/**
 * A Date header carries whole seconds only, and the test itself takes time, hence the 3 seconds of
 * tolerance.
 */
const near = (time: number) => Math.abs(Date.now() + time - serverNow()) < 3000;
const dated = (ms: number) => ({ headers: { Date: new Date(Date.now() + ms).toUTCString() } });

it('the time is the pages’ server’s while the API hides its own, and nobody’s while neither tells it', async () => {
  const ended = { endDate: new Date(Date.now() - HOUR).toISOString() };
  let pages: ResponseInit | null = null;
  let api: ResponseInit = {};
  const asked = vi.spyOn(window, 'fetch').mockImplementation(async (_, init) => {
    if (init?.method !== 'HEAD') return new Response('{}', api);
    if (!pages) throw new TypeError('Failed to fetch');
    return new Response(null, pages);
  });

  await apiClient.getLessonByCode('X');
  // By the device's clock the lesson ended an hour ago, but without a confirmed time it stays
  // open.
  expect([confirmedTime(), isLessonExpired(ended)]).toEqual([0, false]);

  pages = dated(-2 * HOUR);
  await apiClient.getLessonByCode('X');
  expect(near(-2 * HOUR)).toBe(true);
  // The server's clock is two hours behind the device's and the lesson's end only one, so an hour
  // is left.
  expect(isLessonExpired(ended)).toBe(false);

  asked.mockClear();
  await apiClient.getLessonByCode('X');
  // The one request is the lesson's own: the pages' server is not asked again while its answer
  // still holds.
  expect(asked).toHaveBeenCalledOnce();

  api = dated(0);
  await apiClient.getLessonByCode('X');
  expect(near(0)).toBe(true);
  expect(isLessonExpired(ended)).toBe(true);
  asked.mockRestore();
});

it('asks the pages’ server at once when the device’s clock was set, as a phone’s is that has just come online', async () => {
  const now = Date.now();
  const asked = vi.spyOn(window, 'fetch').mockImplementation(async (_, init) => {
    const headers = { Date: new Date(now).toUTCString() };
    return init?.method === 'HEAD' ? new Response(null, { headers }) : new Response('{}');
  });
  await apiClient.getLessonByCode('X');
  // Only `Date.now` jumps by four hours; the server's date stays at `now`, and the listener hears
  // the jump as +4.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now + 4 * HOUR);
  const shifts: number[] = [];
  onClockSet(shift => shifts.push(Math.round(shift / HOUR)));

  await apiClient.getLessonByCode('X');
  expect(Math.abs(serverNow() - now)).toBeLessThan(3000);
  expect(shifts).toEqual([4]);
  clock.mockRestore();
  asked.mockRestore();
});

it('a reply that was being read while the device slept sets no clock back', async () => {
  const now = Date.now();
  let slept = 0;
  let sleep = 0;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now + slept);
  const asked = vi.spyOn(window, 'fetch').mockImplementation(async (_, init) => {
    if (init?.method === 'HEAD') throw new TypeError('Failed to fetch');
    // The device sleeps between the headers and the body. With a `highWaterMark` of 0 the stream
    // calls `pull` only when somebody reads; otherwise the hour would pass before the reply is
    // there. By the time the body is read, its Date header is an hour old and must not count as
    // the present time.
    const body = new ReadableStream(
      {
        pull(reader) {
          slept = sleep;
          reader.enqueue(new TextEncoder().encode('{}'));
          reader.close();
        },
      },
      { highWaterMark: 0 },
    );
    return new Response(body, { headers: { Date: new Date(now).toUTCString() } });
  });
  await apiClient.getLessonByCode('X');
  sleep = HOUR;
  await apiClient.getLessonByCode('X');
  expect(near(0)).toBe(true);
  clock.mockRestore();
  asked.mockRestore();
});

it('a phone that is 40 minutes slow and slept for 20 has not set its clock', async () => {
  const now = Date.now();
  await noteReplyDate(now + (40 * HOUR) / 60);
  // The count of many phones stands still in their sleep.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + (20 * HOUR) / 60);
  // 40 minutes slow and 20 minutes asleep: the platform's time is now an hour past `now`. Had the
  // sleep been taken for a clock that was set, the 20 minutes would be lost.
  expect(Math.abs(serverNow() - now - HOUR)).toBeLessThan(3000);
  clock.mockRestore();
  await noteReplyDate(Date.now());
});

it('late replies set no clock back and forth, and the next one in time puts a moved clock right', async () => {
  const now = Date.now();
  let moved = 0;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now + moved);
  const shifts: number[] = [];
  onClockSet(shift => shifts.push(Math.round(shift / 1000)));
  // Dates that lag by up to 9 seconds are put down to slow replies, so no listener is called. The
  // clock moved by 30 seconds below is reported as +30.
  for (const late of [0, 9000, 0, 6000]) await noteReplyDate(now - late);
  expect(shifts).toEqual([]);
  moved = 30_000;
  await noteReplyDate(now);
  expect(shifts).toEqual([30]);
  clock.mockRestore();
  await noteReplyDate(Date.now());
});

it('a phone that had lost its clock has it right again after 45 minutes without a line', async () => {
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.UTC(2010));
  await noteReplyDate(now);
  clock.mockReturnValue(now + (45 * HOUR) / 60);
  // The difference learnt in 2010 must not be added to a clock that is right again, or the time
  // would be years ahead. Both clock values are fixed, so the result is exact.
  expect(serverNow()).toBe(now + (45 * HOUR) / 60);
  clock.mockRestore();
  await noteReplyDate(Date.now());
});

it('a clock that is 10 seconds fast ends nothing early, also where the replies come late', async () => {
  // A page that has heard no reply yet.
  const address = new URL('./platform-time.ts?new', import.meta.url).href;
  // The query in the address makes this a second instance of the module, with none of the state
  // the tests above have left.
  const time: typeof import('./platform-time') = await import(/* @vite-ignore */ address);
  const now = Date.now() - 10_000;
  // These replies make the device seem 14, 10 and 16 seconds fast. A delay can only make a date
  // older, so the least of them, 10, is the nearest to the truth, and the late third reply must
  // not replace it.
  for (const late of [4000, 0, 6000]) await time.noteReplyDate(now - late);
  expect(Math.abs(time.confirmedTime() - now)).toBeLessThan(1000);
  expect(Math.abs(time.serverNow() - now)).toBeLessThan(1000);
});
