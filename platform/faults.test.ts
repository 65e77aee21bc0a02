/*
 * Checks over real HTTP that planned faults hit the requests they are meant for, and that
 * everything is as usual afterwards. All tests but the last share one platform and its records. A
 * test first plans a fault through `/test/fault`, then sends requests that meet it.
 */
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import { type Platform, startPlatform } from './start';

let platform: Platform;

beforeAll(async () => {
  platform = await startPlatform({ test: true });
});
// Clears planned faults, held requests and switches, but not the records: what a test writes stays
// for the following ones.
afterEach(() => post('/test/usual'));
afterAll(() => platform.close());

/**
 * The body goes out as a string, so fetch names its length, which the platform demands of requests
 * with a body.
 */
const send = (method: string, path: string, body?: object) =>
  fetch(platform.url + path, { method, body: body && JSON.stringify(body) });
const post = (path: string, body: object = {}) => send('POST', path, body);
const read = async (path: string) => (await send('GET', path)).json();

const lessons = '/api/lessons?teacher_id=1';

it('lets the next requests of a kind fail, and no other', async () => {
  await post('/test/fault', { path: '/api/lessons', times: 2, status: 500, json: { error: 'Busy' } });
  // This path doesn't begin with the planned one, so it uses up neither of the two failures.
  expect((await read('/api/students?teacher_id=1')).students).toHaveLength(30);
  for (const _ of [1, 2]) {
    const reply = await send('GET', lessons);
    expect([reply.status, await reply.json()]).toEqual([500, { error: 'Busy' }]);
  }
  expect((await send('GET', lessons)).status).toBe(200);
});

it('answers with what proxies and broken lines bring', async () => {
  // Without `times` and `method`, each fault meets a single GET, so the next one starts afresh.
  const next = (fault: object) => post('/test/fault', { path: '/api/lessons', ...fault });
  await next({ as: 'html' });
  expect(await (await send('GET', lessons)).text()).toMatch(/^<!DOCTYPE/);
  await next({ as: 'empty' });
  expect(await (await send('GET', lessons)).text()).toBe('');
  await next({ as: 'cut' });
  await expect(send('GET', lessons)).rejects.toThrow();

  await next({ as: 'stalled' });
  // The headers and a first "{" do arrive, so fetch itself succeeds. Only reading the text runs
  // into the 300 ms limit.
  const stalled = await fetch(platform.url + lessons, { signal: AbortSignal.timeout(300) });
  await expect(stalled.text()).rejects.toThrow(/aborted/);

  await next({ delay: 200 });
  const start = Date.now();
  await send('GET', lessons);
  // One millisecond of slack, as the timer and `Date.now()` don't round alike.
  expect(Date.now() - start).toBeGreaterThanOrEqual(199);
});

it('loses the reply to a write that happened', async () => {
  await post('/test/fault', { method: 'POST', path: '/api/students', as: 'lost' });
  const student = { username: '990001209999', fullName: 'Reyes, Ana', teacher_id: 1 };
  await expect(post('/api/students', student)).rejects.toThrow();
  // The conflict proves that the first request saved the student although its reply was lost.
  expect((await post('/api/students', student)).status).toBe(409);
});

it('lets a held write land after the next one', async () => {
  const [result] = (await read('/api/results?teacher_id=1')).results;
  const path = `/api/results?id=${result.id}`;
  await post('/test/fault', { method: 'PUT', path: '/api/results', as: 'held' });
  // Not awaited here: the reply comes only after another PUT, so waiting would block the test.
  const late = send('PUT', path, { status: 'in_progress' });
  // Gives the first PUT time to arrive and take the fault. If the second came first, it would be
  // the one held.
  await new Promise(resolve => setTimeout(resolve, 50));
  await send('PUT', path, { status: 'completed' });
  expect((await late).status).toBe(200);
  const { results } = await read(
    `/api/results?student_lrn=${result.student_lrn}&lesson_id=${result.lesson_id}`,
  );
  // "completed" was written first and the held "in_progress" after it, so the older request has
  // the last word.
  expect(results[0].status).toBe('in_progress');
});

it('behaves otherwise for good, until told to be as usual', async () => {
  await post('/test/switches', { hostedAway: true, unstamped: true });
  expect((await send('GET', lessons)).headers.get('ETag')).toBeNull();
  await expect(post('/auth/v1/token')).rejects.toThrow();

  await post('/test/usual');
  expect((await send('GET', lessons)).headers.get('ETag')).not.toBeNull();
  // A 400 for the missing grant type shows that the service answers again instead of cutting the
  // line.
  expect((await post('/auth/v1/token')).status).toBe(400);
});

it('empties the records and makes the sample class anew', async () => {
  await post('/test/empty');
  expect((await send('GET', '/api/lessons?code=PLANET')).status).toBe(404);
  const signIns = await (await post('/test/seed')).json();
  const login = { username: signIns.teacher.email, password: signIns.teacher.password };
  expect((await (await post('/api/auth/login', login)).json()).teacher.name).toBe('Maria Luisa R. Santos');
});

it('offers none of this outside of tests', async () => {
  const school = await startPlatform({ empty: true });
  expect((await fetch(`${school.url}/test/empty`, { method: 'POST' })).status).toBe(404);
  await school.close();
});
