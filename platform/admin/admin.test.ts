/*
 * Drives the administrator's API over HTTP against a platform that is started anew for each test,
 * since the expected counts rely on untouched sample rows. The setup signs in with the platform's
 * own administrator account and leaves the token in a shared variable, which `call` sends unless a
 * test names another bearer. The tests check who gets in, what outsiders may read, what a deletion
 * takes along, and that the figures follow from rows that exist.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { readReports } from '../../src/domain/admin/problem-report';
import { type Platform, startPlatform } from '../start';

let platform: Platform;
let token: string;

/**
 * The default for `bearer` is read at each call, so the token set by `beforeEach` is used without
 * being passed. A missing `body` stays undefined through `JSON.stringify`, which `fetch` needs for
 * a GET. Each reply is parsed as JSON, refusals too.
 */
async function call(method: string, path: string, body?: unknown, bearer = token) {
  const headers = { Authorization: `Bearer ${bearer}` };
  const reply = await fetch(platform.url + path, { method, headers, body: JSON.stringify(body) });
  return { status: reply.status, headers: reply.headers, body: await reply.json() };
}
const get = async (path: string) => (await call('GET', `/api/admin${path}`)).body;
const post = (path: string, body?: unknown) => call('POST', `/api/admin${path}`, body);

beforeEach(async () => {
  platform = await startPlatform({ test: true });
  token = (await post('/login', platform.admin)).body.token;
});

afterEach(async () => {
  // A test that moved the clock would otherwise leave the next one with a wrong `Date`.
  vi.useRealTimers();
  await platform.close();
});

it('refuses a wrong password, and every request without its own valid token', async () => {
  const { teacher } = platform.signIns!;
  expect(await post('/login', teacher)).toMatchObject({
    status: 403,
    body: { error: 'Wrong e-mail or password' },
  });
  // A genuine token from the teacher's sign-in, to show that it opens nothing here: the two
  // services sign with different secrets.
  const { access_token } = (await call('POST', '/auth/v1/token?grant_type=password', teacher)).body;
  expect(access_token).toBeTruthy();
  const requests = [
    'GET /stats',
    'GET /students',
    'GET /bug-reports',
    'POST /purge-users',
    'POST /settings',
    'DELETE /bug-reports/1',
  ];
  // No token, a teacher's, the administrator's with one letter too many, and three parts that make
  // no token. Each has to end in 401, while a wrong password gives 403.
  for (const bearer of ['', access_token, `${token}x`, 'a.b.c']) {
    for (const [method, path] of requests.map(request => request.split(' '))) {
      expect((await call(method, `/api/admin${path}`, undefined, bearer)).status, path).toBe(401);
    }
  }
  expect((await call('GET', '/api/admin/students')).headers.get('Cache-Control')).toBe('no-store');
  // 3,601 seconds are one hour and one second, after which the token that worked just above is
  // refused.
  vi.setSystemTime(Date.now() + 3_601_000);
  expect((await call('GET', '/api/admin/stats')).status).toBe(401);
});

it('tells every page the locks and the ads switch, and nothing else', async () => {
  await post('/feature-locks', { feature_key: 'assessment', is_locked: true, lock_note: ' Back at 2 ' });
  await post('/settings', { ads_enabled: 'false' });
  // The switch is stored as text, so the boolean is refused and the 'false' written before it
  // stays.
  expect((await post('/settings', { ads_enabled: false })).status).toBe(400);
  // `constructor` is a name that objects inherit, so a plain lookup in the feature list would find
  // it.
  expect((await post('/feature-locks', { feature_key: 'constructor', is_locked: true })).status).toBe(404);
  // Sent with an empty bearer, as from a page without a sign-in. `settings` is compared as a
  // whole, so one more setting in the answer fails the test.
  const { settings, locks } = (await call('GET', '/api/settings', undefined, '')).body;
  expect([settings, locks.assessment]).toEqual([
    { ads_enabled: 'false' },
    { locked: true, note: 'Back at 2' },
  ]);
  // The list keeps the order of `FEATURES`, in which `assessment` is the sixth entry.
  expect((await get('/feature-locks')).locks[5]).toMatchObject({
    is_locked: true,
    locked_by: platform.admin.email,
  });
});

it('deletes a teacher with all that is hers, so that no sign-in brings her back', async () => {
  // Ben and his student must outlive the deletion, so teachers and students are expected to be 1
  // each, not 0.
  const other = (await call('POST', '/api/teachers', { email: 'ben@school.ph' })).body.teacher;
  await call('POST', '/api/students', { username: 'kept', fullName: 'Kept', teacher_id: other.id });
  const labCodes = async () => (await call('GET', '/api/lab-codes?teacher_id=1')).body.codes;
  // The codes must exist first, or the empty list after the deletion would prove nothing.
  expect(await labCodes()).not.toEqual([]);
  expect((await post('/delete-teacher', { id: 1 })).status).toBe(200);
  expect(await labCodes()).toEqual([]);
  expect(await get('/stats')).toEqual({ teachers: 1, students: 1, lessons: 0, results: 0 });
  expect((await call('POST', '/auth/v1/token?grant_type=password', platform.signIns!.teacher)).status).toBe(
    400,
  );
  expect((await post('/delete-teacher', { id: 1 })).status).toBe(404);
});

it('spares the named accounts in any letter case, and counts people', async () => {
  // After these lines the teachers are the one the platform starts with, the administrator's
  // address in capitals, and Ben, who also gets an account; the newcomer has an account only. The
  // purge takes Ben once and the newcomer, hence 2. Of the two teachers left, the later request
  // keeps the administrator and deletes 1.
  for (const email of ['ADMIN@example.com', 'ben@school.ph']) await call('POST', '/api/teachers', { email });
  for (const email of ['ben@school.ph', 'new@school.ph'])
    await call('POST', '/auth/v1/signup', { email, password: 'secret1' });
  expect((await post('/purge-users')).body.deletedCount).toBe(2);
  expect((await post('/delete-all-teachers', { keepEmail: ' ' })).status).toBe(400);
  expect((await post('/delete-all-teachers', { keepEmail: 'Admin@Example.com' })).body.deleted).toBe(1);
  expect((await get('/teachers')).teachers).toHaveLength(1);
});

it('counts the real rows, and makes up no figure for an empty platform', async () => {
  // `en-CA` writes a date as year-month-day, like the labels.
  const today = () => new Date().toLocaleDateString('en-CA', { timeZone: 'Asia/Manila' });
  // Taken before and after the request, since midnight in Manila may pass in between.
  const before = today();
  const analytics = await get('/analytics');
  // Holds as long as the sample results all fall within the 30 days shown.
  expect(analytics.results.reduce((sum: number, count: number) => sum + count)).toBe(analytics.totalResults);
  expect([before, today()]).toContain(analytics.labels.at(-1));
  await call('POST', '/test/empty');
  expect(await get('/analytics')).toMatchObject({ averageScore: null, assessmentTypes: [] });
  expect(await get('/ai-usage')).toMatchObject({ totalCalls: 0, tools: [], daily30Days: [] });
});

it('reports AI requests as usage, and refused ones as errors', async () => {
  // Two are answered and one is refused: the empty message adds to no usage figure and is the
  // single error.
  for (const [message, provider] of [
    ['Hello', 'workers'],
    ['Hello', 'google-default'],
    ['', 'workers'],
  ]) {
    await call('POST', '/api/ai-assistant-chat', { message, provider });
  }
  const usage = await get('/ai-usage');
  expect(usage.assistantMetrics).toMatchObject({ callsToday: 2, workersCallsToday: 1, geminiCallsToday: 1 });
  expect(usage.daily30Days).toMatchObject([{ calls: 2, neurons: usage.totalNeurons }]);
  expect(usage.totalNeurons).toBeGreaterThan(0);
  expect((await get('/ai-errors')).errorsByTool).toEqual([{ tool: 'ai-assistant-chat', errors: 1 }]);
});

it('lists problem reports without their pictures, and tells which are sent twice', async () => {
  const send = (screenshot_data?: string) =>
    call('POST', '/api/bug-reports', { description: 'Grey', metadata: { reportId: 7 }, screenshot_data });
  // Sent one after another to fix the order of the IDs. Only the picture differs, so it alone
  // tells the reports apart. Newest first, the list shows the one without a picture, then `b`,
  // then `a` with its one repeat.
  const [first] = [await send('data:,a'), await send('data:,a'), await send('data:,b'), await send()];
  const { reports } = await get('/bug-reports');
  expect(JSON.stringify(reports)).not.toContain('data:,');
  expect(
    readReports(reports).map(({ repeats, screenshotMark }) => [repeats.length, Boolean(screenshotMark)]),
  ).toEqual([
    [0, false],
    [0, true],
    [1, true],
  ]);
  expect((await get(`/bug-reports/${first.body.id}`)).report.screenshot_data).toBe('data:,a');
});
