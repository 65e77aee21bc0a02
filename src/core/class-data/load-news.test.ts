/*
 * Runs `loadAllData` and `loadNews` against a test platform and checks two things: which results
 * were asked for, and what the store holds afterwards. Before each test a new classroom, a
 * signed-in teacher and a second lesson are set up, and a spy is put on `getResults`. Tests write
 * through `room` or `inOtherLesson` to change the platform behind the page's back, then poll and
 * look at `storage.results`. Seconds between polls are not waited for: `clock` is added to
 * `performance.now`, by which the looks are timed.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import '../../ui';
import type { Row } from '../../domain/basics/wire';
import { newClassroom } from '../../testing/classroom';
import { planFault } from '../../testing/platform';
import { apiClient } from '../api/client';
import { type List, readingOf } from '../api/polled-lists';
import { noteListChange, storage } from '../store';
import { loadAllData } from './load-data';
import { loadNews } from './load-news';

const running = { status: 'in_progress', answers: '{}', start_time: new Date().toISOString() };

let room: Awaited<ReturnType<typeof newClassroom>>;
let otherLesson: number;
let asked: ReturnType<typeof vi.spyOn>;
/**
 * Milliseconds by which `performance.now` runs ahead. It only grows, also from one test to the
 * next, so no time noted earlier can lie in the future.
 */
let clock = 0;
/**
 * Bound before the spy exists. A test that replaces the spy's implementation can still reach the
 * real method, where `apiClient.getResults` would call the replacement again.
 */
const getResults = apiClient.getResults.bind(apiClient);

/** What was asked for since the last time: the lessons, and "all" for the whole list. */
function readings(): unknown[] {
  const ids = asked.mock.calls.map(([, lessonId]: unknown[]) => (lessonId ? Number(lessonId) : 'all'));
  // Forgets the calls but keeps the spy's implementation, so the next answer covers only what came
  // after this one.
  asked.mockClear();
  return ids.sort();
}

/**
 * Moves the time on, polls once and tells which results were read. The search for new starts goes
 * through `fetch`, not `getResults`, and doesn't show here.
 */
async function pollAfter(seconds: number, isWatched = false): Promise<unknown[]> {
  clock += seconds * 1000;
  await loadNews(false, isWatched);
  return readings();
}

const inOtherLesson = (fields: Row): Promise<Row> => room.write({ ...fields, lesson_id: otherLesson });
const pagesOf = (lessonId: number) =>
  storage.results.filter(result => result.lessonId === lessonId).map(({ currentPage }) => currentPage);

beforeEach(async () => {
  // Bound before it is spied on, or the implementation below would call itself without end.
  const now = performance.now.bind(performance);
  vi.spyOn(performance, 'now').mockImplementation(() => now() + clock);
  room = await newClassroom([]);
  const teacher_id = room.student.teacherId as number;
  storage.currentTeacher = { id: teacher_id, email: `ana${teacher_id}@school.ph`, name: 'Ana' };
  const lesson = { title: 'Decimals', classroom_code: `D${Date.now()}`, teacher_id, status: 'published' };
  otherLesson = (await apiClient.createLesson(lesson)).id!;
  asked = vi.spyOn(apiClient, 'getResults');
});

// The next `beforeEach` has to find the real `performance.now`. If it bound the spy, `clock` would
// be added twice.
afterEach(() => void vi.restoreAllMocks());

it('while students answer, only their lesson is read each time, and the others by turns', async () => {
  const attempt = await room.write(running);
  await inOtherLesson({ status: 'completed', score: 1 });
  await loadAllData(true);
  // Also empties the list of calls, so that the first poll below is judged by its own readings.
  expect(readings()).toEqual(['all']);
  for (const current_page of [2, 3, 4]) {
    await room.change(attempt.id, { current_page });
    const lessons = await pollAfter(3);
    expect(lessons).toContain(room.lesson.id);
    expect(lessons).not.toContain('all');
    expect(pagesOf(room.lesson.id)).toEqual([current_page]);
  }
  // What somebody begins elsewhere shows within 15 s.
  await inOtherLesson({ ...running, student_lrn: 'another', student_username: 'another' });
  const seen = [];
  // The numbers only name the seconds passed: each round moves the time on by 3 s, 12 s in all.
  for (const _ of [3, 6, 9, 12]) seen.push(...(await pollAfter(3)));
  expect(seen).not.toContain('all');
  expect(storage.results).toHaveLength(3);
  // The whole list is read once in a while all the same.
  expect(await pollAfter(60)).toEqual(['all']);
});

it('while students answer, a teacher who asks sees a score corrected elsewhere in a lesson long over', async () => {
  await room.write(running);
  const over = { title: 'Over', classroom_code: `O${Date.now()}`, teacher_id: room.student.teacherId };
  const { id: lesson_id } = await apiClient.createLesson({ ...over, status: 'draft' });
  const { id } = await room.write({ status: 'completed', score: 1, lesson_id });
  await loadAllData(true);
  await room.change(id, { score: 2 });
  // Looks the record up anew each time, since a changed row is read into another record.
  const score = () => storage.results.find(result => result.id === id)?.score;
  await pollAfter(12);
  expect(score()).toBe(1);
  await loadNews(true);
  expect(score()).toBe(2);
});

it('while nobody answers, the whole list is only asked whether it has changed', async () => {
  await room.write({ status: 'completed' });
  await loadAllData(true);
  readings();
  // The polls run one after the other, at 3, 6 and 9 s, and only the one at 6 s asks for the whole
  // list.
  expect([await pollAfter(3), await pollAfter(3), await pollAfter(3)]).toEqual([[], ['all'], []]);
  await inOtherLesson(running);
  await pollAfter(9);
  expect(pagesOf(otherLesson)).toEqual([1]);
});

it('an attempt that was left is followed again once it goes on', async () => {
  const attempt = await room.write(running);
  await loadAllData(true);
  // Gives the lesson a look of its own while the attempt is fresh. `readList` can set `newsAt`
  // only on a look that exists.
  await pollAfter(3);
  expect([await pollAfter(130), await pollAfter(3)]).toEqual([['all'], []]);
  await room.change(attempt.id, { current_page: 2 });
  expect(await pollAfter(3)).toEqual(['all']);
  for (const _ of [1, 2]) expect(await pollAfter(3)).toContain(room.lesson.id);
});

describe('where lists have no stamp', () => {
  const setSwitches = (switches: Row) =>
    fetch('/test/switches', { method: 'POST', body: JSON.stringify(switches) });
  // Another learner than the one who has completed the lesson. With the same LRN, `leftoversIn`
  // could take this attempt for the leftover of the completed one and drop it.
  const another = { ...running, student_lrn: 'another', student_username: 'another' };
  // Random, since compressed lists are small: as much as the polls may read of it in a minute.
  const answers = JSON.stringify(Array.from({ length: 60_000 }, () => Math.random()));

  let result: Row;

  beforeEach(async () => {
    await setSwitches({ unstamped: true });
    await inOtherLesson({ status: 'completed', answers });
    result = await room.write({ status: 'completed', answers, score: 10 });
  });
  // The switches belong to the platform, not to the page, so they would stay on for the tests that
  // follow.
  afterEach(() => setSwitches({ unstamped: false, unmeasured: false }));

  it('their length tells soon who has begun', async () => {
    await loadAllData(true);
    for (const _ of [1, 2, 3]) await pollAfter(12);
    await inOtherLesson(another);
    await pollAfter(12);
    expect(pagesOf(otherLesson)).toHaveLength(2);
  });

  it('a teacher who asks sees at once who has begun, though no length is told either', async () => {
    await setSwitches({ unmeasured: true });
    await loadAllData(true);
    for (const _ of [1, 2, 3]) await pollAfter(12);
    await inOtherLesson(another);
    await pollAfter(12);
    expect(pagesOf(otherLesson)).toHaveLength(1);
    await loadNews(true);
    expect(pagesOf(otherLesson)).toHaveLength(2);
  });

  it('a teacher who only watches sees within a minute who has begun, though no length is told', async () => {
    await setSwitches({ unmeasured: true });
    await loadAllData(true);
    for (let n = 0; n < 15; n += 1) await pollAfter(60, true);
    await inOtherLesson(another);
    await pollAfter(45, true);
    // `findNewStarts` only notes a lesson in `lessonsToRead`, and a later poll has to fetch its
    // results. Both polls together take 48 s, within the minute.
    await pollAfter(3, true);
    expect(pagesOf(otherLesson)).toHaveLength(2);
  });

  it.each([
    ['their length is told', { unmeasured: false }, 100_000],
    ['it is not', { unmeasured: true }, 1_500_000],
  ])('an hour in which nothing happens costs little where %s', async (_, switches, most) => {
    await setSwitches(switches);
    await loadAllData(true);
    let bytes = 0;
    // Hands on the very same reply, because `readList` tells news by comparing the object with the
    // last one.
    const count = async (reading: Promise<List>) => {
      const reply = await reading;
      bytes += readingOf(reply).bytes;
      return reply;
    };
    // Counts only from here, so the first full load is left out of the hour's bytes.
    asked.mockImplementation((...args: Parameters<typeof getResults>) => count(getResults(...args)));
    for (let n = 0; n < 60; n += 1) await pollAfter(60);
    expect(bytes).toBeLessThan(most);
  });

  it('a score that was corrected elsewhere leaves them as long, and shows all the same', async () => {
    await loadAllData(true);
    const score = () => storage.results.find(({ id }) => id === result.id)?.score;
    for (const _ of [1, 2, 3]) await pollAfter(12);
    // From 10 to 20: both have two digits, so the list keeps its length. `storeReply` ignores a
    // reply of which only the length was compared, and the poll below still shows 10.
    await room.change(result.id, { score: 20 });
    await pollAfter(12);
    expect(score()).toBe(10);
    clock += 60_000;
    await loadNews(true);
    expect(score()).toBe(20);
  });
});

it('a result deleted on another device goes, and those of other lessons stay', async () => {
  const attempt = await room.write(running);
  await inOtherLesson({ status: 'completed' });
  await loadAllData(true);
  await room.remove(attempt.id);
  await pollAfter(3);
  expect(storage.results.map(({ lessonId }) => lessonId)).toEqual([otherLesson]);
});

it('what was deleted here does not come back with the news of a lesson', async () => {
  await room.write(running);
  const result = await inOtherLesson({ status: 'completed' });
  await loadAllData(true);
  await apiClient.deleteResult(result.id);
  storage.results = storage.results.filter(({ id }) => id !== result.id);
  noteListChange();
  // `withLesson` starts from the list in the store, not from the rows of the last whole list, so
  // the deleted result has no way back.
  await pollAfter(3);
  expect(storage.results.map(({ lessonId }) => lessonId)).toEqual([room.lesson.id]);
});

it('a whole list that arrives late does not undo what was read of a lesson meanwhile', async () => {
  const attempt = await room.write(running);
  await inOtherLesson({ status: 'completed' });
  await loadAllData(true);
  const readWhole = vi.fn();
  let release = () => {};
  const held = new Promise<void>(resolve => {
    release = resolve;
  });
  // Holds back one whole list after it was read. It still has the attempt in progress when the
  // lesson's own reading overtakes it.
  asked.mockImplementationOnce(async () => {
    const reply = await getResults();
    readWhole();
    await held;
    return reply;
  });
  const whole = loadAllData(true);
  // The attempt may change only once the whole list has been read, or that list would already
  // bring the completed state and the test would prove nothing.
  await vi.waitFor(() => expect(readWhole).toHaveBeenCalled());
  await room.change(attempt.id, { status: 'completed', score: 1 });
  await pollAfter(3);
  expect(storage.results.map(({ status }) => status)).toEqual(['completed', 'completed']);
  // Now the older list reaches `storeAllResults`, which puts the rows of any lesson read with a
  // higher `order` in place of its own.
  release();
  await whole;
  expect(storage.results.map(({ status }) => status)).toEqual(['completed', 'completed']);
});

it('results stay as they were when a lesson can’t be read', async () => {
  const attempt = await room.write(running);
  await loadAllData(true);
  await planFault({
    path: `/api/results?teacher_id=${room.student.teacherId}&lesson_id`,
    as: 'html',
    times: 2,
  });
  await room.change(attempt.id, { current_page: 5 });
  await pollAfter(3);
  // `readOne` stores nothing when a reading fails, so page 1 remains though the platform has 5.
  expect(pagesOf(room.lesson.id)).toEqual([1]);
});

it('results are graded anew when their lesson changes on another device, though nobody answers it', async () => {
  const question = (answer: string) => ({
    title: 'Fractions',
    teacher_id: room.student.teacherId,
    classroom_code: room.lesson.code,
    question_pages: [
      {
        pageNumber: 1,
        type: 'identification',
        questions: [{ type: 'identification', question: 'Q', answer }],
      },
    ],
  });
  const change = (answer: string) =>
    apiClient.request(`lessons?code=${room.lesson.code}`, {
      method: 'PUT',
      body: JSON.stringify(question(answer)),
    });
  // The lesson first expects another answer than the learner gives, which makes the score 0 until
  // the key is put right.
  await change('WRONG');
  await room.write({ status: 'completed', answers: JSON.stringify({ 'question-0': 'RIGHT' }) });
  const attempt = await inOtherLesson(running);
  await loadAllData(true);
  const score = () => storage.results.find(({ lessonId }) => lessonId === room.lesson.id)?.score;
  expect(score()).toBe(0);
  await change('RIGHT');
  await room.change(attempt.id, { current_page: 2 });
  await pollAfter(12);
  // The first poll brings the changed lesson. `storeLessons` then puts it into `lessonsToRead` and
  // drops the stored records of the results, without which the unchanged row would keep its old
  // score. This poll reads the row again and grades it by the new key.
  await pollAfter(3);
  expect(score()).toBe(1);
});
