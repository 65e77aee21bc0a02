/*
 * Runs one row after another through saveResultToSupabase against a fake fetch. The column list,
 * the missing lesson_id and the stop after a failure are checked by the request bodies and the
 * count of calls.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { saveResultToSupabase } from './mirror';

afterEach(() => vi.restoreAllMocks());

it('copies what the hosted table knows, and gives up after one failure', async () => {
  const fetch = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response(null, { status: 201 }));
  const row = { student_lrn: 's1', lesson_id: 7, status: 'completed', answers: [{ isCorrect: true }] };
  await saveResultToSupabase({ ...row, studentLrn: 's1', time_taken: null });
  const [address, { body }] = fetch.mock.calls[0] as [string, RequestInit];
  expect(String(address)).toContain('/rest/v1/results?on_conflict=student_lrn%2Clesson_id');
  expect(JSON.parse(String(body))).toEqual({ ...row, answers: '[{"isCorrect":true}]', time_taken: null });

  await saveResultToSupabase({ ...row, lesson_id: '' });
  expect(fetch).toHaveBeenCalledTimes(1);
  // The failure has to come last: it sets a flag on the window that ends later writes early. So
  // two more calls add one request, two in all.
  fetch.mockImplementation(async () => Response.json({ message: 'no such table' }, { status: 404 }));
  await saveResultToSupabase(row);
  await saveResultToSupabase(row);
  expect(fetch).toHaveBeenCalledTimes(2);
});
