import { expect, it, vi } from 'vitest';
import { apiClient } from './api/client';
import { confirmedTime, isLessonExpired, serverNow } from './platform-time';

const HOUR = 3_600_000;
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
  expect([confirmedTime(), isLessonExpired(ended)]).toEqual([0, false]);

  pages = dated(-2 * HOUR);
  await apiClient.getLessonByCode('X');
  expect(near(-2 * HOUR)).toBe(true);
  expect(isLessonExpired(ended)).toBe(false);

  asked.mockClear();
  await apiClient.getLessonByCode('X');
  expect(asked).toHaveBeenCalledOnce();

  api = dated(0);
  await apiClient.getLessonByCode('X');
  expect(near(0)).toBe(true);
  expect(isLessonExpired(ended)).toBe(true);
  asked.mockRestore();
});
