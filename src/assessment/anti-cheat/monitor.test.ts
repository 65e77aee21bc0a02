/*
 * Drives the monitor through the events a browser would send, on a fake clock and with faked
 * visibility, focus and device type. Before each test a running attempt is put in the session, the
 * questions are drawn and the monitor is switched on; afterwards it is stopped and emptied,
 * because antiCheat is one object shared by all tests. Most tests then compare the labels in the
 * violation log. The later ones cover the keyboard, copying, and the lifecycle that switches
 * monitor and screen lock on and off.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import '../../core';
import { keepScreenOn } from '../../core/device/screen-lock';
import { page, publish } from '../../core/page';
import { noteReplyDate } from '../../core/platform-time';
import {
  currentSession,
  emptySession,
  replaceSession,
  type SessionStudent,
} from '../../core/session/session';
import { storage } from '../../core/store';
import { readReport } from '../../domain/attempts/violation-report';
import { aLesson, aResult } from '../../testing/records';
import { showScreen } from '../../testing/screen';
import { initializeAssessmentProtection } from './copy-protection';
import { antiCheatLifecycle } from './lifecycle';
import { antiCheat } from './monitor';
import { screenshotBy } from './screenshots';

const submitQuiz = vi.fn();
/**
 * The mocks set up in beforeEach read this object at each call, so a test changes the device or
 * the page by writing to it.
 */
const state = { hidden: false, focused: true, phone: false };
/**
 * Gives the labels of the log, such as "Tab Change" for TAB_CHANGE. The number of violations is
 * kept apart from it and can differ.
 */
const counted = () => antiCheat.violationLog.map(({ type }) => type);
const shown = (id: string) => document.getElementById(id)?.textContent?.trim();

/**
 * The state changes before the event is sent, because the handlers ask document.hidden and
 * document.hasFocus() while they run. Blur comes first, then the hidden page.
 */
function leave({ hidden = false } = {}): void {
  state.focused = false;
  window.dispatchEvent(new Event('blur'));
  if (hidden) hide(true);
}

function hide(hidden: boolean): void {
  state.hidden = hidden;
  document.dispatchEvent(new Event('visibilitychange'));
}

/**
 * The page becomes visible before the window has the focus, so the check on focus meets an absence
 * that visibilitychange has already ended.
 */
function comeBack(): void {
  if (state.hidden) hide(false);
  state.focused = true;
  window.dispatchEvent(new Event('focus'));
}

beforeEach(() => {
  // The fake clock also moves Date.now(), from which the length of an absence is measured.
  vi.useFakeTimers({ now: Date.UTC(2025, 2, 4, 5) });
  Object.assign(state, { hidden: false, focused: true, phone: false });
  vi.spyOn(document, 'hidden', 'get').mockImplementation(() => state.hidden);
  vi.spyOn(document, 'hasFocus').mockImplementation(() => state.focused);
  // Every media query gets the same answer, which is how state.phone decides what the monitor
  // takes the device for.
  vi.spyOn(window, 'matchMedia').mockImplementation(() => ({ matches: state.phone }) as MediaQueryList);
  submitQuiz.mockClear();
  publish({ submitQuiz, saveAssessmentProgress: vi.fn() });
  sessionStorage.clear();
  storage.results = [];
  const student: SessionStudent = { lrn: 'Ana' };
  replaceSession({ ...emptySession(), student, lesson: aLesson({ id: 5 }), assessmentStarted: true });
  showScreen(`<section id="assessment-section">
    <header id="assessment-header"><span id="sticky-timer">29:59</span><i id="violation-counter-container"></i></header>
    <input id="answer" /><button>Set</button>
  </section>`);
  // Comes last: the session and the container of the counter have to be there when the monitor
  // starts.
  antiCheat.activate();
});

afterEach(() => {
  keepScreenOn(false);
  antiCheat.deactivate();
  antiCheat.clearViolations();
  // The monitor has to be stopped before this, since its timers belong to the fake clock and are
  // cleared there.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('an absence counts by its length', () => {
  const shot = 'Screenshot Attempt';
  const tab = 'Tab Change';
  const app = 'Application/Window Switch';
  // The columns are the time away in ms, whether the page is hidden, whether it is a phone, and
  // the expected log. On a phone 2000 ms stays under the hidden limit of 3000 and is judged on
  // return as a screenshot; at 3200 ms the limit has already counted a tab change, and the return
  // adds nothing.
  test.each<[string, number, boolean, boolean, string[]]>([
    ['desktop, a flicker', 80, false, false, []],
    ['desktop, a screenshot tool', 1000, false, false, [shot]],
    ['desktop, another window', 3000, false, false, [app]],
    ['desktop, another window for long', 6000, false, false, [app]],
    ['desktop, another tab', 3000, true, false, [tab]],
    ['desktop, another tab for long', 6000, true, false, [tab]],
    ['phone, a short look', 2000, true, true, [shot]],
    ['phone, just over the limit', 3200, true, true, [tab]],
    ['phone, another app', 4000, true, true, [tab]],
  ])('%s', (_, ms, hidden, phone, expected) => {
    state.phone = phone;
    leave({ hidden });
    vi.advanceTimersByTime(ms);
    comeBack();
    // Gives leftover timers time to fire. After the flicker of 80 ms the blur check is still due
    // at 1500 ms and must find the focus back.
    vi.advanceTimersByTime(10_000);
    expect(counted()).toEqual(expected);
  });

  test.each<[string, () => void]>([
    ['while typing', () => document.getElementById('answer')?.focus()],
    ['while the page is being left', () => window.dispatchEvent(new Event('beforeunload'))],
    [
      'behind "Connection Lost"',
      () =>
        document.body.insertAdjacentHTML('beforeend', '<dialog id="connection-lost-overlay" open></dialog>'),
    ],
  ])('not %s', (_, begin) => {
    begin();
    leave();
    // By the table above, 3000 ms would otherwise be a window switch.
    vi.advanceTimersByTime(3000);
    comeBack();
    expect(counted()).toEqual([]);
  });

  test('also on a page that was reloaded offline, where nothing covers the questions', () => {
    // Being offline does not excuse an absence by itself; the open "Connection Lost" dialog in the
    // table above does.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    leave({ hidden: true });
    vi.advanceTimersByTime(6000);
    expect(counted()).toEqual(['Tab Change']);
  });

  test('not for the file dialog of a problem report, also on a phone, where it hides the page', () => {
    state.phone = true;
    const file = Object.assign(document.createElement('input'), { type: 'file' });
    document.body.append(file);
    // Keeps the real file dialog shut. The monitor listens in the capture phase and has seen the
    // click by then.
    file.addEventListener('click', event => event.preventDefault());
    file.click();
    leave({ hidden: true });
    vi.advanceTimersByTime(20_000);
    comeBack();
    expect(counted()).toEqual([]);
    // The return of the focus ended the choice of a file, so the same absence now counts.
    leave({ hidden: true });
    vi.advanceTimersByTime(20_000);
    expect(counted()).toEqual([tab]);
  });

  test('again after "Stay" at the leave prompt', () => {
    window.dispatchEvent(new Event('beforeunload'));
    // The pause that beforeunload starts must be over by now; the page is then hidden for 2000 ms,
    // past the desktop limit of 1200.
    vi.advanceTimersByTime(2000);
    hide(true);
    vi.advanceTimersByTime(2000);
    expect(counted()).toEqual([tab]);
  });
});

test('a window that shrinks counts, but not by zoom', () => {
  // Width times zoom is what counts: the full screen at 1, half of it at 2, which is still the
  // full width, and a quarter at 2, which is half the width and a violation.
  const resize = (width: number, zoom: number) => {
    vi.spyOn(window, 'innerWidth', 'get').mockReturnValue(width);
    vi.spyOn(window, 'devicePixelRatio', 'get').mockReturnValue(zoom);
    window.dispatchEvent(new Event('resize'));
    vi.advanceTimersByTime(1000);
  };
  resize(screen.width, 1);
  resize(screen.width / 2, 2);
  expect(counted()).toEqual([]);
  resize(screen.width / 4, 2);
  expect(counted()).toEqual(['Application/Window Switch']);
});

test('a phone that is turned does not count, also where the window tells its new size late', () => {
  const resize = (width: number, height: number) => {
    vi.spyOn(window, 'innerWidth', 'get').mockReturnValue(width);
    vi.spyOn(window, 'innerHeight', 'get').mockReturnValue(height);
    window.dispatchEvent(new Event('resize'));
    vi.advanceTimersByTime(2000);
  };
  // An iPhone's screen keeps its upright size.
  vi.spyOn(screen, 'width', 'get').mockReturnValue(390);
  vi.spyOn(screen, 'height', 'get').mockReturnValue(844);
  // Upright, the window is as wide as the screen, 390 of 390.
  resize(390, 664);
  window.dispatchEvent(new Event('orientationchange'));
  // Turned, it is 750 wide against a screen that still says 390, and its height falls from 664 to
  // 340. Neither may pass for a window made smaller.
  resize(750, 340);
  // Its toolbar goes as the questions are scrolled.
  resize(750, 390);
  expect(counted()).toEqual([]);
});

test.each<[Partial<KeyboardEvent>, string | undefined]>([
  [{ key: 'PrintScreen', altKey: true }, 'Print Screen (PrtScn) key detected'],
  [
    { key: 'S', code: 'KeyS', ctrlKey: true, shiftKey: true },
    'Screenshot shortcut detected (Ctrl + Shift + S)',
  ],
  [
    { key: '$', code: 'Digit4', metaKey: true, shiftKey: true },
    'Screenshot shortcut detected (Cmd + Shift + 4)',
  ],
  [{ key: 'g', altKey: true }, 'Screen recording / game bar capture shortcut detected'],
  [{ key: 's', code: 'KeyS', ctrlKey: true }, undefined],
  [{ key: 'S', code: 'KeyS', shiftKey: true }, undefined],
])('the keys %o are %s', (keys, reason) => {
  // The plain object stands for an event, and code is filled in for the rows that give none. With
  // Shift held, the key of the 4 is "$", so the digit in the message has to come from Digit4.
  expect(screenshotBy({ code: '', ...keys } as KeyboardEvent)).toBe(reason);
});

test('one key press counts once, and the same type again after 1200 ms', () => {
  const press = (type: string) =>
    document.body.dispatchEvent(new KeyboardEvent(type, { key: 'PrintScreen', bubbles: true }));
  press('keydown');
  press('keyup');
  // The keyup at 1199 ms is ignored and does not start the wait anew: 1 ms later the next one
  // counts, 1200 ms after the first.
  vi.advanceTimersByTime(1199);
  press('keyup');
  expect(antiCheat.violations).toBe(1);
  vi.advanceTimersByTime(1);
  press('keyup');
  expect(antiCheat.violations).toBe(2);
});

test('each violation is told with what is left; the fifth hands the attempt in', () => {
  // Five different types can be recorded in the same instant, because the wait of 1200 ms holds
  // for each type by itself.
  for (const type of ['A', 'B', 'C', 'D', 'E']) antiCheat.recordViolation(type);
  const warnings = [...document.querySelectorAll('.banner')].map(({ textContent }) => textContent);
  expect(warnings.join()).toMatch(
    /DETECTED: A\s*4 violations.*DETECTED: E\s*0 violations.*Maximum Violations/s,
  );
  expect(shown('violation-count')).toBe('5');
  expect(submitQuiz).toHaveBeenCalledOnce();
  // submitQuiz is handed something shaped like a click event, whose target says that violations
  // caused the hand-in.
  expect(submitQuiz.mock.lastCall?.[0].target.dataset.autoSubmit).toBe('violation');
  expect(antiCheat.getViolationReport()).toMatchObject({ totalViolations: 5, maxViolationsReached: true });

  // Once the attempt is being handed in, a further violation must not hand it in again.
  currentSession.isSubmitting = true;
  antiCheat.recordViolation('F');
  expect(submitQuiz).toHaveBeenCalledOnce();
});

/**
 * Imitates a new page in the same tab: the monitor forgets everything, while sessionStorage is put
 * back as it was. The copy has to be taken before clearViolations, or what that removes would be
 * lost to activate.
 */
function reload(): void {
  const store = { ...sessionStorage };
  antiCheat.deactivate();
  antiCheat.clearViolations();
  Object.assign(sessionStorage, store);
  antiCheat.activate();
}

test('a page that the phone drops during a call costs no more than the call', () => {
  state.phone = true;
  leave({ hidden: true });
  vi.advanceTimersByTime(60_000);
  // Set without an event, because a page that was dropped does not see the student come back.
  state.hidden = false;
  reload();
  expect(counted()).toEqual(['Tab Change']);
  // The first reload belonged to the absence; this one, 5000 ms later, has no such excuse and
  // counts.
  vi.advanceTimersByTime(5000);
  reload();
  expect(counted()).toEqual(['Tab Change', 'Page Reload/Refresh']);
});

test('count and log survive a reload, which counts itself unless the line was lost', () => {
  antiCheat.recordViolation('A');
  reload();
  expect(counted()).toEqual(['A', 'Page Reload/Refresh']);
  expect([...document.querySelectorAll('.banner')].at(-1)?.textContent).toContain('Page Reload/Refresh');
  // Without a line the reload is not held against the student, so the count stays at 2.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  reload();
  expect(antiCheat.violations).toBe(2);
});

describe('on a page that has brought the attempt back', () => {
  const answer = (event = 'change') =>
    document.getElementById('answer')?.dispatchEvent(new Event(event, { bubbles: true }));
  // Away for 5000 ms, which passes the desktop limit of 1200 and would normally be a tab change at
  // once.
  const lookAway = () => {
    leave({ hidden: true });
    vi.advanceTimersByTime(5000);
    comeBack();
  };

  // Runs after the outer beforeEach, which has already started the monitor; the reload makes it
  // start again with isBroughtBack set.
  beforeEach(() => {
    currentSession.isBroughtBack = true;
    reload();
  });

  test('a reload and the first absence count with the next answer, also after a second reload', () => {
    lookAway();
    reload();
    lookAway();
    // At the limit, a word would be handed in as its first letter.
    answer('input');
    expect(counted()).toEqual([]);
    // Two answers are given, yet the reloads and absences so far come to one of each.
    for (const _ of 'ab') answer();
    expect(counted()).toEqual(['Page Reload/Refresh', 'Tab Change']);
    // Puts the next tab change beyond the 1200 ms in which the same type is not counted again.
    vi.advanceTimersByTime(5000);
    lookAway();
    // From the first answer on nothing is held back: this absence is logged without another one.
    expect(counted().slice(2)).toEqual(['Tab Change']);
  });

  test('an absence in which the phone drops the page again costs no more than the absence', () => {
    // Discards the reload made in beforeEach, so what is counted below comes from the absence
    // alone.
    antiCheat.dropUncounted();
    state.phone = true;
    leave({ hidden: true });
    vi.advanceTimersByTime(60_000);
    state.hidden = false;
    reload();
    answer();
    expect(counted()).toEqual(['Tab Change']);
  });

  test('nothing counts that was there before "Not you?", which may fail without a line', () => {
    lookAway();
    antiCheat.dropUncounted();
    // Offline, the following reload adds nothing either, and the answer finds nothing left to
    // count.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    reload();
    answer();
    expect(counted()).toEqual([]);
  });
});

test('leaving the page and pressing Back counts, also where the browser has kept the page', () => {
  // With persisted set, the browser shows a page it had kept, so no script starts afresh and this
  // event is the one sign of the return.
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  expect(counted()).toEqual(['Page Reload/Refresh']);
});

test('the higher count and the longer log win, each by itself', () => {
  antiCheat.recordViolation('A');
  antiCheat.recordViolation('B');
  const violationReport = readReport({ totalViolations: 4, violationLog: [{ type: 'C' }] });
  // The stored result must be found although it spells the student "ANA" instead of "Ana" and has
  // the lesson as "5" instead of 5.
  storage.results = [
    aResult({ id: 1, studentLrn: 'ANA', lessonId: '5', status: 'in_progress', violationReport }),
  ];
  antiCheat.loadViolations();
  // The stored count of 4 beats 2, while the two entries here beat the single stored one.
  expect([antiCheat.violations, counted()]).toEqual([4, ['A', 'B']]);
});

test("the log names the platform's time, whatever the clock of the device says", async () => {
  // Three hours ahead of the device's clock, so an entry stamped with the device's time would
  // show.
  const platformTime = Date.now() + 3 * 3_600_000;
  await noteReplyDate(platformTime);
  antiCheat.recordViolation('A');
  antiCheat.recordDeviceSwitch();
  const times = antiCheat.violationLog.map(({ timestamp }) => Date.parse(timestamp));
  expect(times).toEqual([platformTime, platformTime]);
  // Brings the platform's time back to the device's, since the difference would reach into later
  // tests.
  await noteReplyDate(Date.now());
});

test('a change of device is logged and costs nothing', () => {
  // Without an old device the log says "Device A"; the new id is cut to its first 12 characters.
  antiCheat.recordDeviceSwitch(null, 'device_0123456789', 2);
  expect(antiCheat.violationLog[0]).toMatchObject({
    oldDeviceId: 'Device A',
    newDeviceId: 'device_01234',
    count: 0,
  });
  expect(antiCheat.getViolationReport()).toMatchObject({ deviceSwitched: true, deviceSwitchCount: 2 });
});

test('Tab goes round the page, which it would leave for the toolbar', () => {
  // The last control is the "Set" button. The first is the button of the violation counter, which
  // the running monitor has put in the header.
  const [answer, set] = document.querySelectorAll<HTMLElement>('#answer, button:last-child');
  /** Whether the browser is left to move the focus; then where it is. */
  const tab = (shiftKey = false) => {
    const event = new KeyboardEvent('keydown', { key: 'Tab', shiftKey, bubbles: true, cancelable: true });
    return [document.activeElement?.dispatchEvent(event), document.activeElement];
  };
  const first = document.querySelector('#assessment-section button')!;
  answer.focus();
  // Between the ends the browser is left to move the focus. A dispatched event does not make it do
  // so, hence the answer box is still focused.
  expect(tab()).toEqual([true, answer]);
  set.focus();
  expect(tab()).toEqual([false, first]);
  expect(tab(true)).toEqual([false, set]);

  // A press below the last control moves the place from which Tab sets out.
  set.blur();
  document.body.insertAdjacentHTML('beforeend', '<p>The end</p>');
  // Nothing has the focus now, and the press was below the last control, so Tab has to start again
  // from the first.
  document.querySelector('p:last-child')!.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  expect(tab()).toEqual([false, first]);

  document.body.insertAdjacentHTML('beforeend', '<dialog open><button>1</button><button>2</button></dialog>');
  const [one, two] = document.querySelectorAll<HTMLElement>('dialog button');
  two.focus();
  // While a dialog is open the round is limited to its own controls: after its second button comes
  // its first, not the counter.
  expect(tab()).toEqual([false, one]);
});

test('keys that open a part of the browser, which takes the focus, do nothing', () => {
  // Tells whether the monitor let a key through: dispatchEvent gives false once preventDefault was
  // called.
  const isLeftToBrowser = (on: string) => (keys: KeyboardEventInit) => {
    const focused = document.querySelector<HTMLElement>(on)!;
    focused.focus();
    return focused.dispatchEvent(new KeyboardEvent('keydown', { ...keys, bubbles: true, cancelable: true }));
  };
  // Small and capital letters are mixed because Shift or Caps Lock changes the key that is
  // reported.
  const bars = [
    ...['F1', 'F10', 'Alt'].map(key => ({ key })),
    ...['f', 's', 'B', 'u'].map(key => ({ key, ctrlKey: true })),
    ...['f', 'D', ' '].map(key => ({ key, altKey: true })),
  ];
  const typed = ["'", '/', 'f', 'F5', 'AltGraph', 'ñ'].map(key => ({ key }));
  const edits = [
    ...['z', 'Backspace', '+'].map(key => ({ key, ctrlKey: true })),
    // "ñ" by Alt+164, and by Option+N on a Mac
    ...['1', 'Dead'].map(key => ({ key, altKey: true })),
  ];
  expect(bars.filter(isLeftToBrowser('#answer'))).toEqual([]);
  expect([...typed, ...edits].filter(isLeftToBrowser('#answer'))).toEqual([...typed, ...edits]);
  // Outside a field the quote and the slash can open a browser's quick search, so these first two
  // are blocked on a button though they may be typed in the box.
  expect(typed.filter(isLeftToBrowser('button'))).toEqual(typed.slice(2));
});

test('nothing is counted or blocked once the questions are out of sight', () => {
  // Gives false while copying is blocked, and true once the event passes.
  const copy = () => document.body.dispatchEvent(new Event('copy', { bubbles: true, cancelable: true }));
  expect(copy()).toBe(false);
  document.getElementById('assessment-section')!.hidden = true;
  // The monitor is still on here, but with the section hidden the violation must be dropped.
  antiCheat.recordViolation('A');
  antiCheat.deactivate();
  expect(copy()).toBe(true);
  leave();
  vi.advanceTimersByTime(6000);
  expect(antiCheat.violations).toBe(0);
  expect(document.getElementById('violation-counter')).toBeNull();
});

test('questions are never copied; a student may select what they typed', () => {
  // The mark on page outlives a test, while each test draws a new section. Left set, it would keep
  // the handlers off this one.
  page.__ovrProtectionBound = false;
  initializeAssessmentProtection();
  const press = (on: string, key: string) =>
    document
      .querySelector(on)!
      .dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true, cancelable: true }));
  expect([press('#answer', 'a'), press('button', 'A'), press('#answer', 'v')]).toEqual([true, false, false]);
});

test('the monitor is on exactly while the questions of a running attempt show', () => {
  antiCheat.deactivate();
  antiCheatLifecycle();
  const isOnAfter = (change: () => unknown) => {
    change();
    vi.advanceTimersByTime(1000);
    return antiCheat.isActive;
  };
  const section = document.getElementById('assessment-section')!;
  // The steps build on each other, each followed by one check of the lifecycle. During the hand-in
  // and before the start, a monitor that is off stays off; later, hiding the section stops it and
  // showing it starts it again.
  expect([
    isOnAfter(() => Object.assign(currentSession, { isSubmitting: true })),
    isOnAfter(() => Object.assign(currentSession, { isSubmitting: false, assessmentStarted: false })),
    isOnAfter(() => Object.assign(currentSession, { assessmentStarted: true })),
    isOnAfter(() => section.toggleAttribute('hidden', true)),
    isOnAfter(() => section.toggleAttribute('hidden', false)),
  ]).toEqual([false, false, true, false, true]);
});

test('the screen stays on until the results are shown, and again after another app', async () => {
  // Holds the locks requested and not yet released, so its size shows a second lock as well as a
  // missing one.
  const held = new Set<unknown>();
  vi.spyOn(navigator.wakeLock, 'request').mockImplementation(async () => {
    const lock = { release: async () => void held.delete(lock) };
    held.add(lock);
    return lock as unknown as WakeLockSentinel;
  });
  antiCheatLifecycle();
  const heldAfter = async (change: () => unknown) => {
    change();
    // The async form also lets the promises of the wake lock settle between the timers.
    await vi.advanceTimersByTimeAsync(1000);
    return held.size;
  };
  expect(await heldAfter(() => {})).toBe(1);
  hide(true);
  // The browser does so by itself.
  held.clear();
  expect(await heldAfter(() => hide(false))).toBe(1);
  // The monitor may rest during the hand-in, but the screen has to stay on until it is done.
  expect(await heldAfter(() => Object.assign(currentSession, { isSubmitting: true }))).toBe(1);
  const section = document.getElementById('assessment-section')!;
  expect(await heldAfter(() => section.toggleAttribute('hidden', true))).toBe(0);
});
