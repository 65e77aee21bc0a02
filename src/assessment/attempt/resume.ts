import { apiClient, toDeviceTime, toPlatformTime } from '../../core/api/client';
import { getUniqueDeviceId } from '../../core/device/browser-storage';
import { saveSession } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { hasAnswer, type LockMap, lock } from '../../domain/attempts/attempt';
import { deviceSwitch } from '../../domain/attempts/violation-report';
import { parseStartTimeMs } from '../../domain/dates';
import { answerMapOf, assignedSetOf, lifelinesOf, lockMapOf } from '../../domain/results/result-row';
import type { AnswerMap } from '../../domain/results/result-types';
import type { Row } from '../../domain/wire';
import { antiCheat } from '../anti-cheat/monitor';
import { deviceSync } from './device-sync';
import { keepOwnRow } from './own-row';

/** The row's own locks; only where it has none, what was answered counts as final. */
function locksOf(row: Row, answers: AnswerMap): LockMap {
  const stored = lockMapOf(row);
  if (!stored || Object.keys(stored).length) return stored ?? {};
  return Object.keys(answers).reduce<LockMap>((locks, key) => {
    const [, index] = /^(?:question-)?(\d+)$/.exec(key) ?? [];
    return index ? lock(locks, index) : locks;
  }, {});
}

/**
 * The later answers, with the others in their gaps: what this device wrote to the row itself is older than what it
 * holds. In another question set the same numbers are other questions.
 */
function withOwnAnswers(answers: AnswerMap, set: string, isOwnRow: boolean): AnswerMap {
  const { assessmentStarted, assignedSet, currentAnswers } = currentSession;
  if (!assessmentStarted || assignedSet !== set) return answers;
  const [earlier, later] = isOwnRow ? [answers, currentAnswers] : [currentAnswers, answers];
  const given = Object.entries(later).filter(([, answer]) => hasAnswer(answer));
  return { ...later, ...earlier, ...Object.fromEntries(given) };
}

/**
 * Takes a running attempt over from its row on the platform. The session holds it at once; the returned
 * promise waits until the platform knows, and never fails.
 */
export async function takeCloudRow(row: Row): Promise<void> {
  const session = currentSession;
  const device = getUniqueDeviceId();
  const lastDevice = row.active_device_id || row.activeDeviceId;
  const { switched, count } = deviceSwitch(row);
  antiCheat.takeReport(row);
  session.deviceSwitched = switched;
  session.deviceSwitchCount = count;
  if (lastDevice && lastDevice !== device) antiCheat.recordDeviceSwitch(lastDevice, device, count + 1);

  const stored = row.startTime || row.start_time;
  const start = stored && stored !== 'null' ? toDeviceTime(parseStartTimeMs(stored)) : null;
  const answers = answerMapOf(row);
  const set = assignedSetOf(row);
  const lifelines = Number.parseInt(String(lifelinesOf(row)), 10);
  session.lockedAnswers = locksOf(row, answers);
  session.currentAnswers = withOwnAnswers(answers, set, lastDevice === device);
  session.assignedSet = set;
  session.assessmentStarted = true;
  session.quizStartTime = start ?? Date.now();
  session.currentQuizPage = row.currentPage || row.current_page || 1;
  session.totalQuizPages = session.lesson?.questionPages?.length || 1;
  if (Number.isFinite(lifelines)) session.lifelineCredits = lifelines;

  keepOwnRow(row.id);
  deviceSync.noteReading();
  deviceSync.claim();
  saveSession();

  const startTime = new Date(toPlatformTime(session.quizStartTime)).toISOString();
  const began = { start_time: startTime, assessment_started: true };
  try {
    await apiClient.updateResult(row.id, {
      active_device_id: device,
      device_switched: session.deviceSwitched ? 1 : 0,
      device_switch_count: session.deviceSwitchCount,
      device_switch_time: new Date().toISOString(),
      violation_report: JSON.stringify(antiCheat.getViolationReport()),
      ...(start ? {} : began),
    });
  } catch (error) {
    console.warn('☁️ The next heartbeat claims the attempt:', (error as Error).message);
  }
}
