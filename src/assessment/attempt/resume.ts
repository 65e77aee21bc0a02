/*
 * Moves a running attempt from its row into the session, then reports this device as its holder.
 * Everything up to saving the session runs before the first await, so callers can use the session
 * without waiting. Only the update of the row is left to the promise, and its failure is just
 * logged.
 */
import { apiClient } from '../../core/api/client';
import { getUniqueDeviceId } from '../../core/device/browser-storage';
import { serverNow, toDeviceTime, toPlatformTime } from '../../core/platform-time';
import { attemptOnDevice, takeProgress } from '../../core/session/attempt-on-device';
import { saveSession } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { reconcileAttempt } from '../../domain/attempts/reconcile';
import { parseStartTimeMs } from '../../domain/basics/dates';
import { answerMapOf } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { antiCheat } from '../anti-cheat/monitor';
import { deviceSync } from './device-sync';
import { keepOwnRow } from './own-row';

/**
 * Takes a running attempt over from its row on the platform. The session holds it at once; the returned
 * promise waits until the platform knows, and never fails.
 */
export async function takeCloudRow(row: Result): Promise<void> {
  const session = currentSession;
  const device = getUniqueDeviceId();
  const { activeDeviceId: lastDevice, deviceSwitchCount: count = 0, startTime, lifelineCredits } = row;
  takeProgress(reconcileAttempt([row], { ...attemptOnDevice(), isFirstReading: true }).progress);
  antiCheat.takeReport(row.violationReport);
  session.deviceSwitchCount = count;
  session.rowAnswers = answerMapOf(row);
  // A row without a device, or with this one, is no switch. With a count of 2 and another device,
  // the switch is recorded as number 3.
  if (lastDevice && lastDevice !== device) antiCheat.recordDeviceSwitch(lastDevice, device, count + 1);

  // The row has platform time, while the session counts by the device's clock. Null means that no
  // start is known, and the attempt then begins now.
  const start = startTime ? toDeviceTime(parseStartTimeMs(startTime)) : null;
  session.assessmentStarted = true;
  session.quizStartTime = start ?? Date.now();
  session.currentQuizPage = row.currentPage || 1;
  session.totalQuizPages = session.lesson?.questionPages?.length || 1;
  // Credits of 0 are kept as 0; only a row without the field leaves the session's own number.
  session.lifelineCredits = lifelineCredits ?? session.lifelineCredits;
  const { lesson } = session;
  // With 30 minutes in the lesson, a row with 45 raises it to 45, and one with 20 changes nothing.
  // A missing number becomes NaN, which fails the comparison, and a lesson without a limit stays
  // so.
  const minutes = Number(row.quizTimer);
  // The next class may have less time again. Nobody loses time that the clock has promised.
  if (lesson?.quizTimer && minutes > lesson.quizTimer) lesson.quizTimer = minutes;

  // Puts the row's id on the lesson, so it must come before the session is saved.
  keepOwnRow(row.id);
  deviceSync.noteReading();
  deviceSync.claim();
  saveSession();

  // Converted back to platform time, but sent only if the row had no usable start; a known start
  // is never overwritten here.
  const start_time = new Date(toPlatformTime(session.quizStartTime)).toISOString();
  const startFields = { start_time, assessment_started: true };
  try {
    await apiClient.updateResult(row.id, {
      active_device_id: device,
      device_switched: session.deviceSwitchCount ? 1 : 0,
      device_switch_count: session.deviceSwitchCount,
      device_switch_time: new Date(serverNow()).toISOString(),
      violation_report: JSON.stringify(antiCheat.getViolationReport()),
      ...(start ? {} : startFields),
    });
  } catch (error) {
    console.warn('☁️ The next heartbeat claims the attempt:', (error as Error).message);
  }
}
