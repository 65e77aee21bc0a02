/*
 * Connects the timer's rules, which live in the domain module, with the page. The current timer is
 * one shared object: the operations change or replace it and then call updateDisplay, which draws
 * it and also stops the ticker and adjusts the screen lock. While it runs, the ticker reports
 * whole seconds to passSeconds, which advances the timer and plays the alert. startTimer has to
 * run once the markup is in place, and takes up a timer that was kept while the page was hidden.
 */
import { keepWhileHidden } from '../../core/device/keep-while-hidden';
import { keepScreenOn } from '../../core/device/screen-lock';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { confirmTime } from '../../core/platform-time';
import { formatHours } from '../../domain/basics/clock';
import {
  advance,
  fallbackNotice,
  idleTimer,
  pause,
  start,
  type TimerFields,
  type TimerMode,
} from '../../domain/tools/timer';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { byId, fieldValue } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { refuseBadInput } from '../../ui/refuse-bad-input';
import { markChosen, showModeSettings } from '../controls';
import { getAudioCtx, needsPress, playSound, type SoundKind } from './alert-sounds';
import { startTicker, type Ticker } from './ticker';

const MODE_LABELS: Record<TimerMode, string> = {
  countdown: 'Countdown Timer',
  stopwatch: 'Stopwatch',
  interval: 'Interval Timer',
  pomodoro: 'Pomodoro Timer',
};

let timer = idleTimer('countdown');
let soundType: SoundKind = 'bell';
/**
 * Stays set after a stop, so from the first start on bringSound answers to presses.
 */
let ticker: Ticker | undefined;

/**
 * Reads the input at each call, so a later phase gets the value that stands there by then.
 */
const fields: TimerFields = name => fieldValue(`ct-${name}`);

/**
 * Has to follow each change of the timer, since more than the picture depends on it: a timer that
 * has ended, paused or been reset loses its ticker here.
 */
function updateDisplay(): void {
  const time = byId('ct-time');
  time.textContent = formatHours(timer.shownSeconds);
  time.style.setProperty('--characters', String(time.textContent.length));
  time.dataset.tone = timer.tone;
  // Only ever added here. resetTo takes the class away.
  if (timer.running || timer.remaining > 0) time.classList.add('ct-started');

  const bar = byId('ct-progress');
  bar.style.width = `${timer.percentLeft}%`;
  bar.classList.toggle('warning', timer.percentLeft < 20);

  // Written only when it changes, or a screen reader would repeat it every second.
  const status = byId('ct-status');
  if (status.textContent !== timer.status) status.textContent = timer.status;

  byId('ct-sound-note').hidden = timer.mode === 'stopwatch' || soundType === 'none' || !needsPress();

  keepScreenOn(timer.running);
  if (!timer.running) ticker?.stop();
  // The order matters: a hidden button can't take the focus, and hiding the focused one first
  // would lose it. So the new button appears, takes over the focus if the old one had it, and only
  // then the old one goes.
  const [shown, gone] = (timer.running ? ['ct-pause', 'ct-start'] : ['ct-start', 'ct-pause']).map(byId);
  shown.hidden = false;
  if (document.activeElement === gone) shown.focus({ preventScroll: true });
  gone.hidden = true;
}

/**
 * A stopwatch has no end to wake for. The seconds count from the ticker's last report, so this is
 * called right after a start or within a report, when remaining is up to date.
 */
function wakeAtPhaseEnd(): void {
  if (timer.mode !== 'stopwatch') ticker?.wakeAfter(Math.max(1, timer.remaining));
}

function passSeconds(seconds: number): void {
  // One report may span several phases, yet it plays one sound. If another phase has begun, the
  // ticker needs a new time to wake.
  if (advance(timer, seconds, fields)) {
    playSound(soundType);
    if (timer.running) wakeAtPhaseEnd();
  }
  updateDisplay();
}

/**
 * Starts an idle timer and resumes a paused one. The notice is worked out before start changes the
 * timer, but shown only if it then runs. Otherwise the display already gives the reason, and no
 * ticker is made.
 */
export function ctStart(): void {
  if (timer.running || refuseBadInput(document.body)) return;
  const notice = fallbackNotice(timer, fields);
  start(timer, fields);
  updateDisplay();
  if (!timer.running) return;
  if (notice) showToastNotification(notice, 'warning');
  // Whoever has scrolled down to the settings would start a clock that the class can't see.
  byId('ct-time').closest('section')!.scrollIntoView({ block: 'nearest' });
  getAudioCtx();
  ticker = startTicker(passSeconds);
  wakeAtPhaseEnd();
}

export function ctPause(): void {
  // Counts the seconds since the last report first. They may be the last ones and end the timer,
  // hence the check after it.
  ticker?.catchUp();
  if (!timer.running) return;
  pause(timer);
  updateDisplay();
}

function resetTo(mode: TimerMode): void {
  timer = idleTimer(mode);
  markChosen('ctSetMode', mode);
  showModeSettings(mode);
  byId('ct-mode-label').textContent = MODE_LABELS[mode];
  byId('ct-time').classList.remove('ct-started');
  updateDisplay();
}

/**
 * A press on the current mode resets a timer that stands still, but not one that runs. ctReset
 * goes round this check.
 */
export function ctSetMode(mode: TimerMode): void {
  if (!timer.running || mode !== timer.mode) resetTo(mode);
}

export function ctReset(): void {
  resetTo(timer.mode);
}

export function ctSetPreset(minutes: number | string): void {
  // For example, 90 gives 1 hour and 30 minutes. Only the inputs change, so a running or paused
  // timer keeps its time.
  const parts = { hours: Math.floor(Number(minutes) / 60), minutes: Number(minutes) % 60, seconds: 0 };
  for (const [name, value] of Object.entries(parts))
    byId<HTMLInputElement>(`ct-${name}`).value = String(value);
}

export function ctSetSound(kind: SoundKind): void {
  soundType = kind;
  markChosen('ctSetSound', kind);
}

/** Any press will do, wherever it falls: the page was loaded anew while its clock ran, or a call has taken the sound. */
function bringSound(): void {
  if (!ticker) return;
  getAudioCtx();
  updateDisplay();
}

export function startTimer(): void {
  const settings = [...document.querySelectorAll<HTMLInputElement>('.ct-container input')];
  // Gives false when no time remains, so there is nothing to keep.
  const work = () =>
    timer.remaining > 0 && {
      timer,
      soundType,
      hiddenAt: Date.now(),
      settings: Object.fromEntries(settings.map(({ id, value }) => [id, value])),
    };
  const kept = keepWhileHidden(TEACHER_KEYS.timer, work);
  // Comes before the kept timer is put in place, because a change of mode makes an idle one.
  ctSetMode(kept?.timer.mode ?? 'countdown');
  ctSetSound(kept?.soundType ?? 'bell');
  askBeforeLeaving(() => timer.running);
  for (const press of ['click', 'touchend', 'keydown']) document.addEventListener(press, bringSound);
  void confirmTime();
  if (!kept) return;
  timer = kept.timer;
  // The next phases read them, and not every browser puts them back.
  for (const field of settings) field.value = kept.settings?.[field.id] ?? field.value;
  // Without a sound: it would wait for the next press, and ring then.
  advance(timer, Math.round((Date.now() - kept.hiddenAt) / 1000), fields);
  updateDisplay();
  if (!timer.running) return;
  // ctStart returns at once for a running timer, and this one has no ticker on the new page.
  // Paused first, it starts again with the time that remains.
  pause(timer);
  ctStart();
}
