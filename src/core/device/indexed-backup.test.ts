/*
 * Plays out a browser that is killed before its key-value storage reaches the disk, and checks
 * what recovery brings back from the indexed store. Each test saves through the session or the
 * outbox, empties or rolls back localStorage and sessionStorage, then runs `recoverFromBackup` and
 * looks at what is there. Neither the indexed store nor the modules' memory is reset between
 * tests, so what one test leaves there meets the next. Ordinary writes are gathered for 400 ms,
 * hence the polling with `until`; where a test expects a result without it, the write has to be
 * immediate.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fillStorage, hidePage } from '../../testing/device';
import { aLesson } from '../../testing/records';
import { until } from '../../testing/screen';
import { forgetUnsent, isOnDevice, keepUnsent, registerSender, sendUnsent, unsentOf } from '../outbox/outbox';
import { getLocalAssessmentBackup, saveSession } from '../session/save-session';
import { currentSession, emptySession, replaceSession } from '../session/session';
import { wipe } from '../session/wipe';
import { getUniqueDeviceId, removeKey, writeKey } from './browser-storage';
import { backUpKey, recoverFromBackup } from './indexed-backup';
import { KEYS, UNSENT_PREFIX } from './storage-keys';

/**
 * The pupil and lesson are those that `beforeEach` puts into the session; undefined means that no
 * backup was found for them.
 */
const kept = () => getLocalAssessmentBackup('990001', 'ABC123')?.currentAnswers;

/** What a killed browser leaves: the key-value storage as it was a while ago. */
function forgetLastMinute(before: Record<string, string> = {}): void {
  localStorage.clear();
  sessionStorage.clear();
  Object.assign(localStorage, before);
}

async function recover(): Promise<unknown> {
  // Emptying first matters when this is polled: a round can't pass on what an earlier round had
  // restored.
  forgetLastMinute();
  await recoverFromBackup();
  return kept();
}

beforeEach(() => {
  forgetLastMinute();
  replaceSession({
    ...emptySession(),
    student: { lrn: '990001' },
    lesson: aLesson({ id: 7, code: 'ABC123' }),
    assessmentStarted: true,
  });
});

test('the last answers outlive a killed browser, also beside an older copy', async () => {
  currentSession.currentAnswers = { 'question-0': 'GRA' };
  saveSession();
  const older = { ...localStorage };
  // The pause sets the two copies apart in time. Recovery keeps a local copy that is as new as the
  // stored one, so the newer answers must carry the later time.
  await new Promise(done => setTimeout(done, 5));
  currentSession.currentAnswers = { 'question-0': 'GRAVITY' };
  saveSession();
  await until(async () => JSON.stringify(await recover()) === '{"question-0":"GRAVITY"}');

  forgetLastMinute(older);
  await recoverFromBackup();
  expect(kept()).toEqual({ 'question-0': 'GRAVITY' });
});

test('a device that has never had room for its id is the same one after a kill', async () => {
  fillStorage();
  const id = getUniqueDeviceId();
  saveSession();
  vi.restoreAllMocks();
  removeKey('localStorage', KEYS.deviceId);
  // An id carries no time, so both sides count as 0; it comes back because its key is missing from
  // localStorage when recovery starts.
  await until(async () => {
    await recover();
    return localStorage.getItem(KEYS.deviceId) === id;
  });
});

function fillDevice(): void {
  // Halves from 4,194,304 characters down to 1 and writes at each size until refused, so that in
  // the end not even a one-character entry fits. `key` also grows on a refused write, which keeps
  // the names unique.
  for (let size = 2 ** 22, key = 0; size >= 1; size /= 2) {
    while (writeKey('localStorage', `filler-${key++}`, 'x'.repeat(size)));
  }
}

test('the last answers outlive it also when the clock was set back since the copy before them', async () => {
  currentSession.currentAnswers = { 'question-0': 'GRA' };
  const { now } = Date;
  // The first copy is stamped 30 hours ahead. 'GRAVITY' can win only if its own stamp is later
  // still, although the real clock reads less by then.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 30 * 3_600_000);
  saveSession();
  vi.restoreAllMocks();
  const older = { ...localStorage };
  currentSession.currentAnswers = { 'question-0': 'GRAVITY' };
  saveSession();
  await until(async () => {
    // Put back in each round, since a recovery that succeeds overwrites the older copy.
    forgetLastMinute(older);
    await recoverFromBackup();
    return kept()?.['question-0'] === 'GRAVITY';
  });
});

test('on a full device a new tab gets the answers into its own storage', async () => {
  currentSession.currentAnswers = { 'question-0': 'FULL' };
  saveSession();
  await until(async () => JSON.stringify(await recover()) === '{"question-0":"FULL"}');
  // The recovery just before has put the answers into localStorage, and a copy as new as the
  // stored one would end this recovery early.
  forgetLastMinute();
  fillDevice();
  await recoverFromBackup();
  expect(sessionStorage.getItem('ovrana_session')).toContain('"question-0":"FULL"');
});

test('an attempt that has ended does not come back', async () => {
  saveSession();
  await until(recover);
  const running = { ...localStorage };
  await new Promise(done => setTimeout(done, 5));
  wipe('studentLogout');
  // No polling is needed: the end is marked at once in a store that is already open, and the
  // reading that starts later waits for that write.
  expect(await recover()).toBeUndefined();

  // Now the running attempt is back in localStorage, and the later end mark in the store has to
  // remove it.
  forgetLastMinute(running);
  await recoverFromBackup();
  expect(localStorage.getItem('ovrana_assessment_backup')).toBeNull();
});

/** As Safari does to a page that was long out of sight. Answers how it is loaded anew. */
function cutOff(): () => void {
  // A throw here makes `writeWaiting` answer false, which is what leads `removeBackedUpKey` to
  // note the key under `KEYS.endedCopies`.
  const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(() => {
    throw new DOMException('The database connection is closing.', 'InvalidStateError');
  });
  return () => transaction.mockRestore();
}

test('what ends on a page that is cut off from the store does not come back, and all else does', async () => {
  // An attempt that shows results is recovered under `KEYS.session`, the key checked below.
  currentSession.showingResults = true;
  saveSession();
  keepUnsent('result', 'hers', { score: 3 });
  keepUnsent('result', 'his', { score: 4 });
  const waiting = () => unsentOf('result').map(({ id }) => id);
  await until(async () => (await recover()) && waiting().length === 2);

  const loadAnew = cutOff();
  wipe('studentLogout');
  forgetUnsent('result', 'hers');
  await until(() => localStorage.getItem(KEYS.endedCopies)?.includes('hers'));
  loadAnew();
  // The device had no room for this one, and only the store has it.
  localStorage.removeItem(`${UNSENT_PREFIX}result_his`);
  // The first start works through the note and then removes it. The second has no note left, so it
  // shows that the ended copies are gone from the store itself.
  for (const _start of [1, 2]) {
    await recoverFromBackup();
    expect([localStorage.getItem(KEYS.session), waiting()]).toEqual([null, ['his']]);
    localStorage.removeItem(`${UNSENT_PREFIX}result_his`);
  }
  // The store outlives this test, and a later one counts on an empty outbox.
  forgetUnsent('result', 'his');
});

test('an attempt that begins anew after a reset outlives a browser that is killed at once', async () => {
  saveSession();
  localStorage.clear();
  currentSession.assessmentStarted = false;
  saveSession();
  currentSession.assessmentStarted = true;
  saveSession();
  // Polling would hide a write that is merely gathered; the new attempt must already be in the
  // store.
  expect(await recover()).toEqual({});
});

test('what waits to be sent outlives it too, until it has arrived', async () => {
  const recovered = async () => {
    forgetLastMinute();
    await recoverFromBackup();
    return unsentOf('result').length;
  };
  keepUnsent('result', '7', { score: 3 });
  await until(recovered);
  forgetUnsent('result', '7');
  expect(await recovered()).toBe(0);
});

test('on a full device it is sent from where it lies', async () => {
  const send = vi.fn(async () => {});
  registerSender('result', send);
  fillDevice();
  // What a page that has been closed had no room for elsewhere.
  currentSession.showingResults = true;
  saveSession();
  const waiting = { id: '8', record: { score: 4 }, keptAt: Date.now() };
  // Goes past the outbox, which can therefore learn of the record only through recovery.
  backUpKey(`${UNSENT_PREFIX}result_8`, JSON.stringify(waiting), { atOnce: true });
  await until(async () => {
    await recoverFromBackup();
    return unsentOf('result').length;
  });
  expect([isOnDevice('result', '8'), sessionStorage.ovrana_session]).toEqual([
    true,
    expect.stringContaining('"showingResults":true'),
  ]);
  await sendUnsent();
  expect(send).toHaveBeenCalledWith({ score: 4 }, '8');
  // Reads the store once more, to show that the sent record has left it too.
  await recoverFromBackup();
  expect(unsentOf('result')).toEqual([]);
});

test('newer copies are left alone', async () => {
  saveSession();
  await until(recover);
  currentSession.currentAnswers = { 'question-0': 'later' };
  saveSession();
  // The local answers are newer than any stored copy, so recovery has to stop before it writes.
  await recoverFromBackup();
  expect(kept()).toEqual({ 'question-0': 'later' });
});

test('an answer given just as the page goes out of sight is on the disk at once', async () => {
  saveSession();
  await until(recover);
  currentSession.currentAnswers = { 'question-0': 'last' };
  // Must come before the save: `backUpKey` skips the gathering when the page is hidden at that
  // moment.
  hidePage();
  saveSession();
  expect(await recover()).toEqual({ 'question-0': 'last' });
});

test('an answer that waits to be written does not bring an ended attempt back', async () => {
  saveSession();
  await until(recover);
  currentSession.currentAnswers = { 'question-0': 'last' };
  saveSession();
  wipe('studentLogout');
  // Longer than the 400 ms of gathering, so a timer still pending from the answer would have fired
  // by now and replaced the end mark.
  await new Promise(done => setTimeout(done, 700));
  expect(await recover()).toBeUndefined();
});
