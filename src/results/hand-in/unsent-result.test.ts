/*
 * Checks how a result that could not be handed in waits on the device and is sent later by
 * `sendUnsent`. The usual course is that `disturb` makes the requests fail, `page.submitQuiz`
 * hands in, `vi.restoreAllMocks` lets requests through again and `sendUnsent` makes the next try.
 * The tests then compare three places: the rows on the platform, the record that waits on the
 * device and the words in `cloud-save-warning`. The order matters, for a disturbance that is
 * lifted before the hand-in would leave nothing waiting.
 */
import { describe, expect, it, vi } from 'vitest';
import { forgetUnsent, sendUnsent } from '../../core/outbox/outbox';
import { UNSENT_RESULT, unsentResultId, unsentResultOf } from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { pauseSaving } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import type { Row } from '../../domain/basics/wire';
import { newClassroom } from '../../testing/classroom';
import { planFault } from '../../testing/platform';
import { until } from '../../testing/screen';
import { renewShownResult } from '../page/shown-result';
import { attempt, beginAttempt, disturb, questionPages, room, started, text, theOneResult } from './testing';

// By the time of the retry the session belongs to a second student, so the name and teacher in the
// arriving row must come from the waiting result and not from `currentSession`.
it('arrives when the device is next online, and touches nothing of the student who signed in meanwhile', async () => {
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  await page.studentLogout();
  const other = await newClassroom(questionPages);
  attempt(other);
  page.saveSession();
  // Taken as a string, because a kept reference would show every later change of the session too
  // and the comparison below could not fail.
  const session = JSON.stringify(currentSession);
  const { ovrana_session } = localStorage;

  vi.restoreAllMocks();
  await sendUnsent();
  expect(await theOneResult()).toMatchObject({
    score: 2,
    student_name: 'Juan Dela Cruz',
    teacher_id: room.student.teacherId,
  });
  expect(JSON.stringify(currentSession)).toBe(session);
  expect(localStorage.ovrana_session).toBe(ovrana_session);
  expect(Object.keys(localStorage).filter(key => key.includes('unsent'))).toEqual([]);
  expect(await other.rows()).toEqual([]);
});

// Once the result has arrived, neither storage may keep a key of the attempt; the device's own id
// is the one exception.
it('leaves nothing on the device either when it arrives late: its student would never see an essay’s score', async () => {
  pauseSaving(false);
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();
  await sendUnsent();
  await until(() => text('cloud-save-warning').includes('Automatically Synced'));
  // Saving once more after the arrival must not write the finished attempt back to the device.
  page.saveSession();
  expect(
    [localStorage, sessionStorage].flatMap(Object.keys).filter(key => key !== 'ovrana_device_id'),
  ).toEqual([]);
});

// The waiting result has score 2. While the later attempt runs, a retry must leave its row alone,
// and once that row is completed with score 3 the waiting result is dropped instead of replacing
// it.
it('waits for a later attempt, which the teacher allowed by a reset, and gives way to its result', async () => {
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();
  // Two minutes ahead of now, so this row surely started after the attempt that was just handed
  // in.
  const start_time = new Date(Date.now() + 120_000).toISOString();
  const { id } = await room.write({ status: 'in_progress', start_time });
  await sendUnsent();
  expect((await room.rows()).map(({ status }) => status)).toEqual(['in_progress']);
  await room.change(id, { status: 'completed', score: 3, answers: '[]' });
  // The page's own retry may be on its way, and has seen the attempt as it was: the next try is a new one.
  await sendUnsent();
  await sendUnsent();
  expect((await theOneResult()).score).toBe(3);
  expect(unsentResultOf(room.student.lrn, room.lesson.id)).toBeUndefined();
});

// A refusal differs from a lost connection in what the student reads, since the platform's own
// reason is shown. The record stays in both cases.
it('says why a result is refused, and keeps it', async () => {
  // Reads succeed and find no row, so the refusal can come from the write alone.
  disturb(async method =>
    method === 'GET'
      ? Response.json({ results: [] })
      : Response.json({ error: 'The lesson is gone' }, { status: 400 }),
  );
  await page.submitQuiz();
  await sendUnsent();
  await until(() => text('cloud-save-warning').includes('It was refused: The lesson is gone'));
  expect(unsentResultOf(room.student.lrn, room.lesson.id)).toBeTruthy();
});

// Here the write reaches the platform but the reads after it are answered by somebody else. A 401
// of that kind proves nothing about the result, so the notice stays at "Not sent yet" until an
// undisturbed try can confirm the row.
it('does not take the sign-in page of a school network for a refusal', async () => {
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();

  let written = false;
  // Requests pass until the first write has been seen; from then on reads get the 401 while writes
  // still go through.
  disturb((method, send) => {
    written ||= method !== 'GET';
    // Built anew for each request, because the body of a `Response` can be read only once. Inside
    // this callback the name hides the imported `page`.
    const page = Response.json({ error: 'Please sign in to the network' }, { status: 401 });
    return written && method === 'GET' ? Promise.resolve(page) : send();
  });
  await sendUnsent();
  expect(text('cloud-save-warning')).toContain('Not sent yet');
  vi.restoreAllMocks();
  await sendUnsent();
  expect(text('cloud-save-warning')).toContain('Your teacher can now view your results.');
  await theOneResult();
});

// A row that was stored and is gone has been deleted, and writing it again would undo what the
// teacher did. What is left on the device depends on whether the row went alone or together with
// its lesson.
describe('deleted by the teacher in the moments after its hand-in, it is not sent again', () => {
  // The last value of a case tells whether the waiting result and the stored session stay: false
  // after a reset, which frees the student for a new attempt, and true when the lesson itself is
  // gone.
  it.each([
    [
      'for another try, which the student may then begin',
      async () => room.remove((await room.rows())[0].id),
      'Your teacher has reset this attempt.',
      false,
    ],
    [
      'with its lesson: it stays on its device',
      () => fetch(`/api/lessons?id=${room.lesson.id}`, { method: 'DELETE' }),
      'It was refused: This lesson was deleted.',
      true,
    ],
  ])('%s', async (_, remove, told, isKept) => {
    await started();
    let isDone = false;
    // The first PUT succeeds and the deletion follows before its reply is passed on, so the page
    // hears of a success whose row no longer exists. `isDone` is set before the deletion starts,
    // which keeps it to a single one.
    disturb(async (method, send) => {
      const reply = await send();
      if (method === 'PUT' && !isDone) {
        isDone = true;
        await remove();
      }
      return reply;
    });
    await page.submitQuiz();
    expect(Object.keys(sessionStorage).filter(key => key.startsWith('sync_bug_'))).toEqual([]);
    // As a reload restores it: the session was saved before anything was sent.
    const { cloudSaved, ...restored } = currentSession.completedResult!;
    currentSession.completedResult = restored;
    // Its content does not matter: the presence of the key shows below whether the stored session
    // was cleared.
    localStorage.ovrana_session = '{}';
    await sendUnsent();
    await until(() => text('cloud-save-warning').includes(told));
    expect(await room.rows()).toEqual([]);
    expect('ovrana_session' in localStorage).toBe(isKept);
    expect(Boolean(unsentResultOf(room.student.lrn, room.lesson.id))).toBe(isKept);
  });
});

// The numbers of a case are how far the clock is set back, what the row holds for `question-1`,
// the status of a write to the deleted row, and how many rows must exist at the end. A result is
// given up only where the row already held the same answers and the time had run out; otherwise it
// is stored anew.
it.each([
  ['allows another try', 0, '0', 404, 'Your teacher has reset this attempt.', 0],
  ['allows it also where the platform has another status for it', 0, '0', 400, 'Your teacher has reset', 0],
  ['allows it also where the platform fails on a missing row', 0, '0', 500, 'Your teacher has reset', 0],
  ['takes no newer answer away', 0, '1', 404, 'Your teacher can now view your results.', 1],
  ['takes no test away that was handed in before', 60_000, '0', 404, 'Your teacher can now view', 1],
])('a reset while its time ran out without a line %s', async (_, early, sent, status, told, count) => {
  const { id } = await started();
  const answers = { 'question-0': '0', 'question-1': '0', 'question-2': 'fraction.' };
  const now = Date.now();
  // The start lies 1,801 seconds before `now`. With `early` at 0 that is the time used at the
  // hand-in; with 60,000 it is 1,741 seconds, the case that counts as handed in before.
  Object.assign(currentSession, { quizStartTime: now - 1_801_000, currentAnswers: answers });
  // The hand-in has '0' for `question-1`. A row with '0' lacks nothing of it, while a row with '1'
  // is older than the student's last answer.
  currentSession.rowAnswers = { ...answers, 'question-1': sent };
  currentSession.lesson!._resultId = id;
  vi.spyOn(Date, 'now').mockReturnValue(now - early);
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz({ target: { dataset: { autoSubmit: 'timer' } } });
  // Gives back the clock as well as the network, since `Date.now` was replaced by a spy too.
  vi.restoreAllMocks();
  await room.remove(id);
  // For 404 no fault is planned, because that is what the deleted row yields by itself.
  if (status !== 404) await planFault({ method: 'PUT', path: `/api/results?id=${id}`, status, times: 3 });
  await sendUnsent();
  await until(() => text('cloud-save-warning').includes(told));
  expect(await room.rows()).toHaveLength(count);
  expect(unsentResultOf(room.student.lrn, room.lesson.id)).toBeUndefined();
});

// A missing row does not by itself mean a reset: when the lesson was deleted as well, the earlier
// notice has to stay.
it('is said to be reset when its student looks at it again, but not when its lesson was deleted', async () => {
  await page.submitQuiz();
  const state = async () => {
    await renewShownResult();
    return text('cloud-save-warning');
  };
  await fetch(`/api/lessons?id=${room.lesson.id}`, { method: 'DELETE' });
  expect(await state()).toBe('Your teacher has your answers.');

  await beginAttempt();
  await page.submitQuiz();
  await room.remove((await theOneResult()).id);
  expect(await state()).toContain('Your teacher has reset this attempt.');
});

// With the waiting copy gone, the result on the screen is the one source left. It may complete the
// row of its own attempt but not a row that was started afterwards.
it('is sent from the page that still shows it, once a full device has lost what waited, but into no later attempt', async () => {
  const { id } = await started();
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  forgetUnsent(UNSENT_RESULT, unsentResultId(room.student.lrn, room.lesson.id));
  // A retry that has begun still has it.
  await sendUnsent();
  vi.restoreAllMocks();
  // The shown result is renewed first, because after `forgetUnsent` nothing waits that
  // `sendUnsent` could take up by itself.
  const lookAgain = async () => {
    await renewShownResult();
    await sendUnsent();
  };
  // A start ten seconds ahead turns the row into a later attempt, which must stay in progress. The
  // start a minute back, set further down, makes it the result's own attempt again, and score 2
  // arrives.
  await room.change(id, { start_time: new Date(Date.now() + 10_000).toISOString() });
  await lookAgain();
  expect((await room.rows()).map(({ status }) => status)).toEqual(['in_progress']);
  await room.change(id, { start_time: new Date(Date.now() - 60_000).toISOString() });
  await lookAgain();
  expect((await theOneResult()).score).toBe(2);
});

it('arrives although another lesson has the same code in other letters', async () => {
  const { code, teacherId: teacher_id } = room.lesson;
  const add = async (title: string, classroom_code: string) => {
    const body = JSON.stringify({ title, classroom_code, teacher_id, question_pages: questionPages });
    return (await (await fetch('/api/lessons', { method: 'POST', body })).json()) as Row;
  };
  await add('Fractions', `${code}Q`);
  const { id, classroom_code, title } = await add('Decimals', `${code}q`);
  // The id and `classroom_code` are those of "Decimals", while `code` is spelled like that of
  // "Fractions". A search by `code` alone would lead to the wrong lesson, so the result is looked
  // for under the id.
  Object.assign(currentSession.lesson!, { id, classroom_code, title, code: `${code}Q` });
  await page.submitQuiz();
  const { results } = await (await fetch(`/api/results?lesson_id=${id}`)).json();
  expect(results).toMatchObject([{ status: 'completed', score: 2 }]);
});

// While the lesson cannot be read the result is held back, yet a lesson that stays unreadable must
// not block it for good. The lessons still fail at the second try, which sends the result all the
// same.
it('waits for its lesson, where a key may have been mended, but not for ever', async () => {
  // Taken before the spy is set, as the spy would otherwise call itself; bound because `fetch`
  // needs its window.
  const send = window.fetch.bind(window);
  vi.spyOn(window, 'fetch').mockImplementation(async (input, init) =>
    String(input).startsWith('/api/lessons') ? new Response('', { status: 500 }) : send(input, init),
  );
  await page.submitQuiz();
  await sendUnsent();
  expect(text('cloud-save-warning')).toMatch(/^Not sent yet/);
  expect(await room.rows()).toEqual([]);
  const now = performance.now();
  // The wait is measured with `performance.now`, so moving that clock on by two minutes ends it
  // without a real delay.
  vi.spyOn(performance, 'now').mockReturnValue(now + 120_000);
  await sendUnsent();
  expect((await theOneResult()).score).toBe(2);
});

// One successful write is not the end: a late progress write can set the row back to
// `in_progress`. The record has to outlast that, so that the row can be completed again.
it('is kept until progress that a closed page had sent can undo it no more', async () => {
  const { id } = await started();
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();

  let lands: 'after a write' | 'now' | 'landed' = 'after a write';
  // The first PUT arms the trap, and the request after it springs it. That request has its reply
  // before the row is set back, so it still sees the completed state and only a later look can
  // notice the change.
  disturb(async (method, send) => {
    const reply = await send();
    if (method === 'PUT' && lands === 'after a write') lands = 'now';
    else if (lands === 'now') {
      // Set before the wait, so that a request made in the meantime does not set the row back a
      // second time.
      lands = 'landed';
      await room.change(id, { status: 'in_progress', score: 0 });
    }
    return reply;
  });
  // Ends when the record is dropped; the assertion after it proves that this did not happen before
  // the row was repaired.
  while (unsentResultOf(room.student.lrn, room.lesson.id)) await sendUnsent();
  expect(await theOneResult()).toMatchObject({ id, score: 2 });
});
