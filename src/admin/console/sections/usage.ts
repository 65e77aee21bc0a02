/*
 * Reads the usage report and passes it to the drawing functions, on request or every five seconds
 * while auto-refresh is on. Each successful read also restarts the countdown to the next reset.
 * The two timers live in module variables and are cleared before being set again, so repeated
 * calls do not pile them up.
 */
import { serverNow } from '../../../core/platform-time';
import { resetCountdown } from '../../../domain/admin/usage-report';
import { parseStamp } from '../../../domain/basics/dates';
import { setShown, updateElementText } from '../../../ui/elements';
import { api, onLogout, toastFailure } from '../api';
import { toast } from '../feedback';
import { drawAssistantMonitor, drawComputeMonitor, runCostSimulation } from './usage-views';

const AUTO_REFRESH_MS = 5000;

let countdown: ReturnType<typeof setInterval> | undefined;
let autoRefresh: ReturnType<typeof setInterval> | undefined;

onLogout(() => {
  clearInterval(countdown);
  clearInterval(autoRefresh);
});

function startResetCountdown(resetTime: string): void {
  clearInterval(countdown);
  const tick = () => updateElementText('reset-time-str', resetCountdown(parseStamp(resetTime) - serverNow()));
  // The first interval tick comes only after a second, so the text is written once at once.
  tick();
  countdown = setInterval(tick, 1000);
}

/**
 * A failed request rejects before anything is drawn, so the old figures stay on the screen.
 */
async function readUsage(): Promise<void> {
  const report = await api('/ai-usage');
  drawAssistantMonitor(report);
  drawComputeMonitor(report);
  if (report.nextResetUTC) startResetCountdown(report.nextResetUTC);
  runCostSimulation();
}

/** Silent: it also runs every five seconds. */
export const loadUsage = (): Promise<void> =>
  readUsage().catch(error => console.error('❌ loadUsage error:', error));

/** The two "Refresh" buttons. */
export const refreshUsage = (whenDone: string): Promise<void> =>
  readUsage().then(() => toast(whenDone), toastFailure);

export function toggleAiAssistantAutoRefresh(on: boolean): void {
  setShown('auto-refresh-icon', on);
  clearInterval(autoRefresh);
  if (on) {
    void loadUsage();
    autoRefresh = setInterval(loadUsage, AUTO_REFRESH_MS);
  }
  toast(on ? 'Live 5s Auto-Refresh Enabled' : 'Auto-Refresh Disabled');
}
