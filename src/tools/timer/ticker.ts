import { confirmedTime, confirmTime, toPlatformTime } from '../../core/platform-time';

/** A timer may fire a moment before the clock says that its second is over. */
const EARLY_MS = 50;
const LONGEST_TIMEOUT_MS = 2 ** 31 - 1;
const JUMP_MS = 4000;

/** Changes only when the device's clock is set, or, on many devices, when it has slept. */
const clockAgainstTicks = () => Date.now() - performance.now();

export interface Ticker {
  /** Reports the seconds that have passed since the last report, if any. */
  catchUp(): void;
  /** Makes sure of a report this many seconds after the last one, also in a hidden tab. */
  wakeAfter(seconds: number): void;
  stop(): void;
}

/** Reports whole seconds by the clock, however seldom the browser lets its timers run. */
export function startTicker(onSeconds: (seconds: number) => void): Ticker {
  let countedUntil = Date.now();
  let lastDifference = clockAgainstTicks();
  let isStopped = false;
  let isAsking = false;
  let wakeUp: ReturnType<typeof setTimeout> | undefined;

  /** School computers get the right time minutes after they start. A clock that was set has not slept for hours. */
  async function askPlatform(): Promise<void> {
    const offset = toPlatformTime(0);
    isAsking = true;
    await confirmTime();
    isAsking = false;
    countedUntil += offset - toPlatformTime(0);
    if (!isStopped) catchUp();
  }

  function catchUp(): void {
    if (isAsking) return;
    const jump = clockAgainstTicks() - lastDifference;
    lastDifference += jump;
    if (Math.abs(jump) > JUMP_MS && confirmedTime()) {
      void askPlatform();
      return;
    }
    const seconds = Math.floor((Date.now() - countedUntil + EARLY_MS) / 1000);
    // A negative count means that the device's clock was set back: go on from there.
    countedUntil += seconds * 1000;
    if (seconds > 0) onSeconds(seconds);
  }

  // A hidden tab runs repeating timers, and time-outs set from timers, once a minute. One set from a message
  // counts as a plain time-out and is on time.
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = ({ data: wakeAt }) => {
    clearTimeout(wakeUp);
    wakeUp = setTimeout(catchUp, Math.min(wakeAt - Date.now(), LONGEST_TIMEOUT_MS));
  };

  const interval = setInterval(catchUp, 1000);
  document.addEventListener('visibilitychange', catchUp);
  return {
    catchUp,
    wakeAfter: seconds => port2.postMessage(countedUntil + seconds * 1000),
    stop() {
      isStopped = true;
      port1.onmessage = null;
      port1.close();
      clearInterval(interval);
      clearTimeout(wakeUp);
      document.removeEventListener('visibilitychange', catchUp);
    },
  };
}
