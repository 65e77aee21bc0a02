/*
 * Tests the REST client on two footings: with `fetch` replaced, for the wording of failures and
 * for timing, and against the test platform, for lists that must change after a write. The
 * signed-in teacher in `storage` is shared state that decides which lists are asked for, so it is
 * set anew before each test, when the spies are removed too. Tests that need another teacher
 * overwrite it.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { storage } from '../store';
import { apiClient } from './client';

const teacher = { email: 'ana@school.ph', name: 'Ana Cruz' };

/**
 * The mock hands out one Response object, whose body can be read once, so an answer serves a
 * single request.
 */
function answer(body: string, init: ResponseInit = {}): void {
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response(body, init));
}

beforeEach(() => {
  vi.restoreAllMocks();
  storage.currentTeacher = { ...teacher, id: 7 };
});

describe('a failed request says what happened', () => {
  it.each([
    [
      'an HTML page, even with status 200',
      ' <html><p>Bad gateway',
      200,
      'Server returned HTML error page (Status: 200). Please check server logs.',
    ],
    ['no JSON', '', 200, 'Invalid JSON response: '],
    [
      'a refusal in words',
      '{"error":"No such code"}',
      404,
      'No such code (HTTP 404 on GET /api/lessons?code=X)',
    ],
    [
      'a refusal with details',
      '{"error":"No","hint":"Ask"}',
      500,
      'No (HTTP 500 on GET /api/lessons?code=X) | serverDetails: {"hint":"Ask"}',
    ],
    [
      'a refusal without words',
      '{}',
      429,
      'Request failed with status 429 (HTTP 429 on GET /api/lessons?code=X)',
    ],
  ])('%s', async (_, body, status, message) => {
    answer(body, { status });
    // The property has to equal the whole message, while `toThrow` with a string would be content
    // with a part of it.
    await expect(apiClient.getLessonByCode('X')).rejects.toHaveProperty('message', message);
  });

  it('a head or a body that never comes ends in words', async () => {
    vi.useFakeTimers();
    vi.spyOn(window, 'fetch').mockImplementation(async (_, init) => {
      // The head arrives at once and the stream never gives a byte. It ends by the request's own
      // abort signal, as a real body would.
      const stalled = new ReadableStream({
        start: body => init!.signal!.addEventListener('abort', () => body.error(new Error('aborted'))),
      });
      return new Response(stalled);
    });
    // The expectation is attached before the clock moves, or the rejection would come while nobody
    // handles it.
    const request = expect(apiClient.getLessonByCode('X')).rejects.toThrow(
      'Request timed out. Please check your internet connection and try again.',
    );
    await vi.advanceTimersByTimeAsync(60_001);
    await request;
    vi.useRealTimers();
  });

  it('a long body on a weak line arrives, however long it takes', async () => {
    vi.useFakeTimers();
    vi.spyOn(window, 'fetch').mockImplementation(async (_, init) => {
      const parts = ['{"title"', ':"Pe\u00f1', 'a"}'].map(part => new TextEncoder().encode(part));
      const slow = new ReadableStream({
        start: body => init!.signal!.addEventListener('abort', () => body.error(new Error('aborted'))),
        // Three pulls bring a part each and the fourth closes the stream, so the body is complete
        // after 4 × 40 = 160 seconds. That is far beyond the minute of the test above, though no
        // single wait is longer than 40 seconds.
        async pull(body) {
          await new Promise(resolve => setTimeout(resolve, 40_000));
          const part = parts.shift();
          if (part) body.enqueue(part);
          else body.close();
        },
      });
      return new Response(slow);
    });
    const request = expect(apiClient.getLessonByCode('X')).resolves.toEqual({ title: 'Peña' });
    await vi.advanceTimersByTimeAsync(161_000);
    await request;
    vi.useRealTimers();
  });
});

describe('a teacher’s lists', () => {
  it.each([
    [null, 'No valid teacher session - please login again'],
    [0, 'No valid teacher session - please login again'],
    [1.5, 'Invalid teacher session - please login again'],
    ['12', 'Invalid teacher session - please login again'],
  ])('are not asked for under the id %s', async (id, message) => {
    const asked = vi.spyOn(window, 'fetch');
    storage.currentTeacher = id === null ? null : { ...teacher, id: id as number };
    await expect(apiClient.getStudents()).rejects.toThrow(message);
    // The id is checked while the address is being built, so a bad one fails before there is a
    // request.
    expect(asked).not.toHaveBeenCalled();
  });

  it('are the same object while the platform has nothing new', async () => {
    const created = await apiClient.request('teachers', {
      method: 'POST',
      body: JSON.stringify({ email: `rest-${Date.now()}@school.ph`, name: 'Ana' }),
    });
    // The lists are asked for under the id in `storage`, so the new teacher starts with no
    // students of other tests.
    storage.currentTeacher = { ...teacher, id: created.teacher.id };
    const first = await apiClient.getStudents();
    expect(await apiClient.getStudents()).toBe(first);
    // Twelve digits: a 1 and the first eleven of the time in milliseconds, which gives a new
    // number every 100 ms.
    await apiClient.addStudent(`1${Date.now()}`.slice(0, 12), 'Niño Peña');
    const second = await apiClient.getStudents();
    expect(second).not.toBe(first);
    expect(second.students[0].full_name).toBe('Niño Peña');
  });
});

it('a result without lesson or student is not sent', async () => {
  // The missing username is undefined in the object that the message quotes, and JSON leaves such
  // fields out.
  await expect(apiClient.submitResult({ lesson_id: 4 })).rejects.toThrow(
    'lesson_id and student_username are required (400). Got: {"lesson_id":4}',
  );
  await expect(apiClient.updateResult('undefined', {})).rejects.toThrow(
    'Invalid result ID - cannot update (400). ID was: undefined',
  );
});
