/*
 * Checks when the outbox sends a record, keeps it or forgets it, with a mocked sender and an
 * emptied localStorage. The sender is registered once, as the outbox remembers it by kind; after a
 * reset it returns undefined, which counts as arrived.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { fillStorage } from '../../testing/device';
import { keepUnsent, registerSender, sendNow, sendUnsent, unsentOf } from './outbox';

const send = vi.fn<(record: unknown, id: string) => Promise<void>>();
registerSender('note', send);

beforeEach(() => {
  localStorage.clear();
  send.mockReset();
});

it('what could not be sent is sent again until it arrives, then once only', async () => {
  keepUnsent('note', 'a', { text: 'Older' });
  keepUnsent('note', 'a', { text: 'Magandang umaga' });
  // An error without a status is no refusal, so the record waits for the next try.
  send.mockRejectedValueOnce(new Error('Failed to fetch'));
  await sendUnsent();
  expect(unsentOf('note')).toHaveLength(1);
  // Both calls share one run, and the one after them finds nothing waiting: two sends in all, with
  // the failed one.
  await Promise.all([sendUnsent(), sendUnsent()]);
  await sendUnsent();
  expect(send.mock.calls).toEqual([
    [{ text: 'Magandang umaga' }, 'a'],
    [{ text: 'Magandang umaga' }, 'a'],
  ]);
  expect(unsentOf('note')).toEqual([]);
});

it('a record that was sent at once is not sent a second time by whoever sends all', async () => {
  keepUnsent('note', 'a', 1);
  await Promise.all([sendNow('note', 'a'), sendUnsent()]);
  expect(send).toHaveBeenCalledOnce();
  expect(unsentOf('note')).toEqual([]);
});

it.each([409, 200])('a refusal (%i) stays with its reason and is not asked again', async status => {
  keepUnsent('note', 'a', {});
  send.mockRejectedValue(Object.assign(new Error('The code is taken'), { status }));
  await sendUnsent();
  await sendUnsent();
  expect(send).toHaveBeenCalledOnce();
  expect(unsentOf('note')[0].refused).toBe('The code is taken');
});

it('a change made while the record is on its way is sent too', async () => {
  keepUnsent('note', 'a', 1);
  // The change gets a `keptAt` of its own, so the success of the older try doesn't forget it.
  send.mockImplementationOnce(async () => void keepUnsent('note', 'a', 2));
  await sendUnsent();
  expect(unsentOf('note')[0].record).toBe(2);
});

it('a device without room keeps the record as long as the page is open', async () => {
  fillStorage();
  // False means that the record lies in memory only, where sendUnsent finds it too.
  expect(keepUnsent('note', 'a', 'kept')).toBe(false);
  vi.restoreAllMocks();
  await sendUnsent();
  expect(send).toHaveBeenCalledWith('kept', 'a');
  expect(unsentOf('note')).toEqual([]);
});
