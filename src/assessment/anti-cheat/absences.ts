/*
 * Turns the page's visibility, blur and focus events into at most one violation for each absence.
 * Long absences are counted by timers while they last, short ones when the focus returns, by the
 * time that has passed. The handlers share their state through the closure, and the signal of the
 * watch ends them all.
 */
import { wipeClipboard } from './clipboard';
import { isPhone } from './phone';
import { countsAbsences, type Watch } from './watch';

const FIELDS = 'input, textarea, select';
const TYPING_MS = 2500;
const WINDOW_SWITCH_MS = 1500;
/** Long enough on a phone to pull down the notification panel. */
const hiddenLimit = () => (isPhone() ? 3000 : 1200);
const VOLUME_DOWN_MS = 1500;

export const isField = (target: EventTarget | null) => target instanceof Element && target.matches(FIELDS);

const isVolumeDown = ({ key, code, keyCode }: KeyboardEvent) =>
  /^(audio)?volumedown$/i.test(key) || code === 'AudioVolumeDown' || keyCode === 25;

/** Counts a hidden page, a window without focus, and short absences, which are how a screenshot looks. */
export function addTabChangeDetection(watch: Watch): void {
  const { signal, record } = watch;
  const options = { signal };
  let hiddenCheck: ReturnType<typeof setTimeout>;
  let blurCheck: ReturnType<typeof setTimeout>;
  // Zero means that no blur is waiting to be judged; handleWindowFocus then has nothing to
  // measure.
  let leftAt = 0;
  let lastInputInteractionTime = 0;
  let lastVolumeDownTime = 0;
  let mobileBlurHadVolumeDown = false;
  /** The system's file dialog takes the focus, and on a phone hides the page. */
  let isChoosingFile = false;

  let isAway = false;
  // Outlives isAway: on the way back visibilitychange clears isAway before focus arrives, and the
  // screenshot check there must still find the absence counted.
  let isCounted = false;

  function noteAbsence(): void {
    if (!isAway) isCounted = false;
    isAway = true;
  }

  /** One absence is one violation, whichever of its signs comes first. */
  function count(...violation: Parameters<Watch['record']>): void {
    if (!isCounted) record(...violation);
    isCounted = true;
  }

  // A field keeps document.activeElement while the window is without focus; the time covers a
  // field that was left just before.
  const isTyping = () => isField(document.activeElement) || Date.now() - lastInputInteractionTime < TYPING_MS;

  function handleVisibilityChange(): void {
    clearTimeout(hiddenCheck);
    if (document.hidden) noteAbsence();
    else isAway = false;
    if (!document.hidden || !countsAbsences(watch) || isChoosingFile) return;
    hiddenCheck = setTimeout(() => {
      if (!countsAbsences(watch) || !document.hidden) return;
      count('TAB_CHANGE', 'Student switched away from assessment tab or opened another app');
    }, hiddenLimit());
  }

  function handleWindowBlur(): void {
    // Comes before the guard, so that a page hidden after this blur belongs to the same absence.
    noteAbsence();
    if (!countsAbsences(watch) || isChoosingFile || isTyping()) return;
    leftAt = Date.now();
    if (isPhone()) {
      mobileBlurHadVolumeDown = leftAt - lastVolumeDownTime < VOLUME_DOWN_MS;
      return;
    }
    clearTimeout(blurCheck);
    blurCheck = setTimeout(() => {
      // After 80 ms away the timer is still running and finds the focus back. A hidden page is
      // left to hiddenCheck.
      if (!countsAbsences(watch) || document.hidden || document.hasFocus()) return;
      count('APP_SWITCH', 'Student switched to another application or window');
    }, WINDOW_SWITCH_MS);
  }

  function handleWindowFocus(): void {
    isChoosingFile = false;
    isAway = false;
    if (!leftAt) return;
    const awayMs = Date.now() - leftAt;
    leftAt = 0;
    if (isPhone()) {
      if (mobileBlurHadVolumeDown) {
        wipeClipboard();
        count('SCREENSHOT', 'Mobile screenshot detected (Hardware button combination)');
      } else if (awayMs >= 50 && awayMs <= 3500 && !isTyping()) {
        wipeClipboard();
        count('SCREENSHOT', 'Mobile screenshot attempt detected');
      }
    } else if (awayMs >= 100 && awayMs <= 5000 && !isTyping()) {
      // Back after 1000 ms, the timer of 1500 ms must not add a window switch. After 3000 ms it
      // has already counted, and count drops the screenshot.
      clearTimeout(blurCheck);
      wipeClipboard();
      count('SCREENSHOT', 'Screenshot or quick application switch detected');
    }
  }

  document.addEventListener('visibilitychange', handleVisibilityChange, options);
  window.addEventListener('blur', handleWindowBlur, options);
  window.addEventListener('focus', handleWindowFocus, options);
  document.addEventListener(
    'focusout',
    ({ target }) => {
      if (isField(target)) lastInputInteractionTime = Date.now();
    },
    options,
  );
  // Listening on the window in the capture phase hears the key before a handler further down can
  // stop it.
  for (const event of ['keydown', 'keyup'] as const) {
    window.addEventListener(
      event,
      key => {
        if (isVolumeDown(key)) lastVolumeDownTime = Date.now();
      },
      { signal, capture: true },
    );
  }
  document.addEventListener(
    'click',
    ({ target }) => {
      if (target instanceof HTMLInputElement && target.type === 'file') isChoosingFile = true;
    },
    { signal, capture: true },
  );
  // The signal removes listeners, but timers that are already running have to be cleared by hand.
  signal.addEventListener('abort', () => {
    clearTimeout(hiddenCheck);
    clearTimeout(blurCheck);
  });
}
