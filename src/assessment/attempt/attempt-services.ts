/*
 * Sets going the timers, monitor and device watchers that accompany the questions. A demo gets
 * just the local saving and the monitor.
 */
import { page } from '../../core/page';
import { saveSessionIfChanged } from '../../core/session/save-session';
import { currentSession, stopSessionTimers } from '../../core/session/session';
import { initializeAssessmentProtection } from '../anti-cheat/copy-protection';
import { antiCheat } from '../anti-cheat/monitor';
import { enterAssessmentMode } from '../screen';
import { deviceSync } from './device-sync';
import { saveAssessmentProgress } from './heartbeat';
import { HEARTBEAT_MS } from './intervals';
import { takeLongerTime } from './longer-time';
import { announceAttempt } from './open-tabs';
import { setupTeacherResetWatchdog } from './teacher-reset';

/** All that runs beside the questions of an attempt. Starting again replaces what runs. */
export function startAttemptServices(): void {
  const session = currentSession;
  // Stopped before the demo check, so a demo is not left with an earlier attempt's heartbeat.
  stopSessionTimers('autoSaveInterval', 'cloudAutoSaveInterval');
  session.autoSaveInterval = setInterval(saveSessionIfChanged, 1000);
  initializeAssessmentProtection();
  // A monitor that is already on only reloads its violations; one that is off stays off unless the
  // questions are on display by now.
  antiCheat.activate();
  enterAssessmentMode();
  if (page.isDemoSession()) return;
  session.cloudAutoSaveInterval = setInterval(() => {
    void saveAssessmentProgress();
    takeLongerTime();
  }, HEARTBEAT_MS);
  deviceSync.initialize();
  announceAttempt();
  setupTeacherResetWatchdog();
}
