/*
 * Drives the timer through its exported operations and reads the result from the rendered markup.
 * Fake timers move the clock and the ticks together, while comeBackAfter moves the clock alone and
 * then reports a visibility change, as after a time without ticks. The timer module keeps its
 * state from one test to the next, so the hooks build the screen anew before each test and reset
 * the timer after it. Until the last test the request for the platform's time fails, so the ticker
 * goes by the device's clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { confirmTime } from '../../core/platform-time';
import { dropHiddenPage } from '../../testing/device';
import { showScreen, until } from '../../testing/screen';
import { byId, fieldValue } from '../../ui/elements';
import { ctPause, ctReset, ctSetMode, ctSetPreset, ctSetSound, ctStart, startTimer } from './timer';
import markup from './timer.html?markup';

/**
 * Each note of an alert starts one oscillator, so the calls count notes, not alerts: 3 for the
 * bell, 6 for the alarm.
 */
const notes = vi.spyOn(OscillatorNode.prototype, 'start');
const shown = () => `${byId('ct-time').textContent} ${byId('ct-status').textContent}`;

function comeBackAfter(minutes: number): void {
  // No timer fires here: the ticker learns of the missing minutes from the event alone.
  vi.setSystemTime(Date.now() + minutes * 60_000);
  document.dispatchEvent(new Event('visibilitychange'));
}

beforeEach(() => {
  vi.useFakeTimers();
  notes.mockClear();
  // Without an answer no platform time is confirmed, and a jump of the clock counts as time that
  // has passed.
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  showScreen(markup);
  startTimer();
});

afterEach(() => {
  // Comes before the real timers return, because the ticker's interval and time-out belong to the
  // fake ones and must be cleared there.
  ctReset();
  vi.useRealTimers();
});

test('counts down, keeps its time over a pause and a preset, and rings at the end', () => {
  // dispatchEvent returns false once a listener has called preventDefault, which is how a page
  // asks to stay.
  const asksBeforeLeaving = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(asksBeforeLeaving()).toBe(false);
  ctStart();
  expect(asksBeforeLeaving()).toBe(true);
  expect(shown()).toBe('00:00:00 Counting down...');
  // The 5 minutes of the markup are 300 seconds, so 108 seconds leave 192, or 00:03:12. Neither
  // the preset nor ten minutes of pause may change that, and the bell is due exactly 192 seconds
  // after the second start.
  vi.advanceTimersByTime(108_000);
  ctPause();
  ctSetPreset('60');
  expect([fieldValue('ct-hours'), fieldValue('ct-minutes')]).toEqual(['1', '0']);
  comeBackAfter(10);
  expect(shown()).toBe('00:03:12 Paused');
  ctStart();
  vi.advanceTimersByTime(191_000);
  expect(notes).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(shown()).toBe("00:00:00 ⏰ Time's up!");
  expect(notes).toHaveBeenCalledTimes(3);
  expect([byId('ct-start').hidden, byId('ct-pause').hidden]).toEqual([false, true]);
});

test('a press on the mode that is on leaves a running clock alone', () => {
  ctStart();
  vi.advanceTimersByTime(60_000);
  // Only a change of mode resets a running timer. The same mode returns early in ctSetMode, so 4
  // of the 5 minutes remain.
  ctSetMode('countdown');
  expect(shown()).toBe('00:04:00 Counting down...');
  ctSetMode('stopwatch');
  expect(shown()).toBe('00:00:00 Press Start to begin timing');
});

test('an iPhone that is switched to silent is told of the alert, and of nothing else', () => {
  const audioSession = { type: 'auto' };
  // Configurable, so that the property can be deleted at the end and the other tests find the
  // navigator as it was.
  Object.defineProperty(navigator, 'audioSession', { value: audioSession, configurable: true });
  ctSetPreset(1);
  ctStart();
  // The preset is one minute, so the samples fall at 59, 60 and 65 seconds: before the alert, at
  // it, and after its sound has ended.
  const types = [59, 1, 5].map(seconds => {
    vi.advanceTimersByTime(1000 * seconds);
    return audioSession.type;
  });
  expect(types).toEqual(['auto', 'playback', 'auto']);
  Reflect.deleteProperty(navigator, 'audioSession');
});

test.each([
  ['interval', 'alarm', '00:24:00 ⚡ Work round 3 of 4', 6],
  ['pomodoro', 'none', '00:24:00 🍅 Focus session — Round 3 of 4', 0],
  ['stopwatch', 'bell', '01:01:00 Timing...', 0],
] as const)('%s is right after an hour without ticks, with one alert at most', (mode, sound, text, count) => {
  ctSetMode(mode);
  ctSetSound(sound);
  ctStart();
  // 61 minutes are 25 + 5 + 25 + 5 + 1, so one minute of the third round has gone and 24 remain.
  // Four phases have ended by then, yet the report is a single one and brings one alert: the
  // alarm's 6 notes.
  comeBackAfter(61);
  expect(shown()).toBe(text);
  expect(notes).toHaveBeenCalledTimes(count);
});

test('a phone that drops the hidden page stops neither a running clock nor forgets a paused one', () => {
  const openAnewAfter = (minutes: number) => {
    // Goes before ctReset, which puts an idle timer in the place of the one to be kept. The reset
    // stands for the module state that a real reload would lose.
    dropHiddenPage();
    ctReset();
    vi.setSystemTime(Date.now() + minutes * 60_000);
    showScreen(markup);
    startTimer();
  };
  ctSetSound('none');
  byId<HTMLInputElement>('ct-rest').value = '7';
  ctStart();
  vi.advanceTimersByTime(60_000);
  openAnewAfter(1);
  // 300 seconds less 60 of running and 60 of absence leave 180. The paused timer further down
  // loses nothing while it is away.
  expect([shown(), fieldValue('ct-rest')]).toEqual(['00:03:00 Counting down...', '7']);
  vi.advanceTimersByTime(60_000);
  ctPause();
  openAnewAfter(1);
  expect(shown()).toBe('00:02:00 Paused');
  ctStart();
  vi.advanceTimersByTime(1000);
  openAnewAfter(60);
  expect([shown(), notes.mock.calls]).toEqual(["00:00:00 ⏰ Time's up!", []]);
});

test('says that a press brings the sound where nobody has pressed anything yet, and takes the press', () => {
  const state = vi.spyOn(BaseAudioContext.prototype, 'state', 'get').mockReturnValue('suspended');
  const active = vi.spyOn(UserActivation.prototype, 'hasBeenActive', 'get').mockReturnValue(false);
  const resume = vi.spyOn(AudioContext.prototype, 'resume').mockResolvedValue();
  ctStart();
  // The display is drawn again with the tick, and the note about the sound with it.
  vi.advanceTimersByTime(1000);
  expect(byId('ct-sound-note').hidden).toBe(false);
  // ctStart has already asked for the audio context, so earlier calls are dropped and only those
  // of the press count.
  resume.mockClear();
  active.mockReturnValue(true);
  byId('ct-time').click();
  expect([resume.mock.calls.length > 0, byId('ct-sound-note').hidden]).toEqual([true, true]);
  // Restored by hand, or the later tests would go on with a suspended audio context.
  for (const mock of [state, active, resume]) mock.mockRestore();
});

test('keeps the screen on while it runs', async () => {
  const release = vi.fn(async () => {});
  vi.spyOn(navigator.wakeLock, 'request').mockResolvedValue({ release } as unknown as WakeLockSentinel);
  ctStart();
  // The async variant also lets promises settle between the ticks. Each tick calls keepScreenOn
  // again, but the lock may be requested only once.
  await vi.advanceTimersByTimeAsync(5000);
  expect(navigator.wakeLock.request).toHaveBeenCalledOnce();
  expect(release).not.toHaveBeenCalled();
  ctPause();
  await vi.advanceTimersByTimeAsync(0);
  expect(release).toHaveBeenCalledOnce();
});

test('rings on time when the browser holds back the repeating tick', async () => {
  vi.useRealTimers();
  // Only the repeating tick is faked, and nobody advances it. The one way left to the end is the
  // real time-out that wakeAfter sets through its message channel.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  ctSetPreset(0);
  byId<HTMLInputElement>('ct-seconds').value = '1';
  ctStart();
  await until(() => notes.mock.calls.length);
  expect(shown()).toBe("00:00:00 ⏰ Time's up!");
});

test('a clock that is set back does not stop the count', () => {
  ctStart();
  vi.advanceTimersByTime(10_000);
  // The ticker finds a count of -3600 seconds, moves its mark back by as much and reports nothing.
  // So only 10 + 5 seconds are counted, and 285 remain.
  comeBackAfter(-60);
  vi.advanceTimersByTime(5000);
  expect(shown()).toBe('00:04:45 Counting down...');
});

test.each([
  ['countdown', 'minutes', '0', 'Set at least 1 second, then press Start'],
  ['interval', 'rest', '-5', 'Set Rest to 1 or more, then press Start'],
  ['pomodoro', 'longBreak', '-1', 'Set Long Break to 1 or more, then press Start'],
] as const)('%s with %s %s says why nothing starts', (mode, field, value, status) => {
  ctSetMode(mode);
  byId<HTMLInputElement>(`ct-${field}`).value = value;
  ctStart();
  // Had a ticker started in spite of the bad value, two ticks would have changed the time or the
  // status.
  vi.advanceTimersByTime(2000);
  expect([shown(), byId('ct-start').hidden]).toEqual([`00:00:00 ${status}`, false]);
});

test('half a minute of work counts as the default, and the teacher is told', () => {
  ctSetMode('interval');
  byId<HTMLInputElement>('ct-work').value = '0.5';
  ctStart();
  vi.advanceTimersByTime(1000);
  expect(shown()).toBe('00:24:59 ⚡ Work round 1 of 4');
  expect(document.querySelector('.toast')?.textContent).toBe('Work must be 1 or more, so 25 is used.');
});

// The last one: from here on the page knows the platform's time.
test('a clock that is set counts no seconds, and a sleep counts all of them', async () => {
  // Stands for the true time. It moves with the ticks and during a sleep, but not when only the
  // device's clock is set.
  let platformTime = Date.now();
  const pass = (seconds: number) => {
    platformTime += 1000 * seconds;
    vi.advanceTimersByTime(1000 * seconds);
  };
  vi.mocked(fetch).mockImplementation(async () => {
    return new Response(null, { headers: { Date: new Date(platformTime).toUTCString() } });
  });
  await confirmTime();
  ctStart();
  pass(10);
  // Each round ends with 10 counted seconds. From 290, the clock set a day ahead leaves 280, the
  // sleep of 120 seconds leaves 150, and the clock set back an hour leaves 140.
  for (const [minutes, isSleep, time] of [
    [24 * 60, false, '00:04:40'],
    [2, true, '00:02:30'],
    [-60, false, '00:02:20'],
  ] as const) {
    if (isSleep) platformTime += minutes * 60_000;
    comeBackAfter(minutes);
    // The ticker counts nothing while its own question to the platform is open, so the answer has
    // to be in before the ticks go on.
    await confirmTime();
    pass(10);
    expect(shown()).toBe(`${time} Counting down...`);
  }
});
