import type { Lesson } from '../../domain/lessons/lesson';
import type { Result } from '../../domain/results/result-types';
import { readAttemptRows } from '../api/attempt-rows';
import { apiClient, type RestError } from '../api/client';
import { delay } from '../delay';
import { getUniqueDeviceId } from '../device/browser-storage';
import { lessonOnPlatform } from './renew-lesson';
import { currentSession, sessionLife } from './session';

/** What the platform has of the session's student and lesson; null when it can't be read. */
export function readOwnRows(): Promise<Result[] | null> {
  const { student, lesson } = currentSession;
  const teacherId = student!.teacherId ?? lesson!.teacherId;
  const reading = readAttemptRows({ lrn: student!.lrn, lesson: lesson!, teacherId });
  return sessionLife.during(
    reading.catch((error: Error) => {
      console.warn('⚠️ The results could not be read', error.message);
      return null;
    }),
  );
}

const CLAIMS = 3;
const CLAIM_AGAIN_MS = 1000;

/** These pass: the sign-in of a school's network, a server that is too busy. */
const TEMPORARY_STATUSES = [401, 408, 429];

/**
 * A teacher's reset deletes the row. Claiming it for this device tells whether it is still there: not every API refuses
 * that with a 404. A claim that fails otherwise tells nothing, and undefined says so.
 */
export async function isRowDeleted(id: number | string, lesson: Lesson): Promise<boolean | undefined> {
  let isRefused: true | undefined;
  for (let claim = 1; claim <= CLAIMS; claim++) {
    if (claim > 1) await delay(CLAIM_AGAIN_MS);
    // Some fail on a missing row as they do without their database, which then has no lesson either.
    const isWorking =
      claim === CLAIMS && typeof (await lessonOnPlatform(lesson).catch(() => {})) === 'object';
    try {
      await apiClient.updateResult(id, { active_device_id: getUniqueDeviceId() });
      return false;
    } catch (error) {
      const { status = 0 } = error as RestError;
      if (status === 404) return true;
      const isAnswer = status < 500 || (status === 500 && isWorking);
      isRefused = (status && isAnswer && !TEMPORARY_STATUSES.includes(status)) || undefined;
    }
  }
  return isRefused;
}
