import { page } from '../../core/page';
import { onClockSet, serverNow } from '../../core/platform-time';
import { currentSession, stopSessionTimers, timeLeft } from '../../core/session/session';
import { SAME_START_MS } from '../../domain/attempts/reconcile';
import { formatMinutes } from '../../domain/basics/clock';
import { updateElementText } from '../../ui/elements';
import { announce } from '../questions/announce';

const WARNING_SECONDS = 600;
const DANGER_SECONDS = 300;
const NOTICE_SECONDS = [60, DANGER_SECONDS, WARNING_SECONDS];
let lastNotice: number | undefined;

function showTime(text: string): void {
  // "Connection Lost" covers the timer.
  updateElementText('time-left-offline', text);
  const display = document.getElementById('timer-display');
  const node = display?.firstChild;
  // With a size of its own, and the same text node, a tick lays out nothing around it.
  if (node?.nodeValue?.length === text.length) node.nodeValue = text;
  else if (display) {
    display.style.width = `${text.length}ch`;
    display.textContent = text;
  }
}

/** Puts the timer back into its header and shows it; the fixed bar takes it again if it must. */
export function positionStickyTimer(): void {
  const timer = document.getElementById('sticky-timer');
  const header = document.getElementById('assessment-header');
  if (!timer || !header) return;
  if (!header.contains(timer)) header.prepend(timer);
  timer.hidden = false;
}

export function updateTimerDisplay(seconds: number): void {
  const left = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  showTime(formatMinutes(left));

  const notice = NOTICE_SECONDS.find(seconds => left < seconds);
  if (notice && notice !== lastNotice) {
    announce(`Less than ${notice === 60 ? '1 minute' : `${notice / 60} minutes`} left`);
  }
  lastNotice = notice;

  const timer = document.getElementById('sticky-timer');
  timer?.classList.toggle('timer-danger', left < DANGER_SECONDS);
  timer?.classList.toggle('timer-warning', notice === WARNING_SECONDS);
}

onClockSet(shiftMs => {
  const left = timeLeft();
  if (currentSession.timerInterval && left && Math.abs(shiftMs) > SAME_START_MS) startQuizTimerWithTime(left);
});

/** Counts down to the automatic submission. 0 seconds, or no number, means no limit. */
export function startQuizTimerWithTime(seconds: number): void {
  stopSessionTimers('timerInterval');
  positionStickyTimer();
  if (!Number.isFinite(seconds) || seconds <= 0) {
    showTime('No Limit');
    document.getElementById('sticky-timer')?.classList.remove('timer-warning', 'timer-danger');
    return;
  }
  const total = Math.floor(seconds);
  const startedAt = serverNow();
  const startedTicks = performance.now();
  let shownSeconds = total;
  updateTimerDisplay(total);
  // Each tick reads the clock: after sleep, or in a hidden tab, the next one is right again. Some browsers'
  // own count stands still in sleep; the device's clock can be set back.
  currentSession.timerInterval = setInterval(() => {
    const elapsed = Math.max(serverNow() - startedAt, performance.now() - startedTicks);
    const left = total - Math.floor(elapsed / 1000);
    if (left !== shownSeconds) updateTimerDisplay(left);
    shownSeconds = left;
    if (left > 0) return;
    stopSessionTimers('timerInterval');
    page.autoSubmitQuiz();
  }, 500);
}
