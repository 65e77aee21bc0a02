import { apiClient, type RestError } from '../../core/api/client';
import { canAnswer, currentSession, sessionLife, timeLeft } from '../../core/session/session';
import { withTimeout } from '../../core/with-timeout';
import { exactCode } from '../../domain/lessons/lesson';
import { startQuizTimerWithTime } from './countdown';

const LAST_SECONDS = 300;
const OFTEN_MS = 60_000;
const READING_MS = 15_000;

let readAt = Number.NEGATIVE_INFINITY;

/** Takes over the limit that the lesson has now. Nobody loses time that the clock has promised. */
export async function readLongerTime(): Promise<void> {
  const { lesson } = currentSession;
  if (!lesson || !canAnswer()) return;
  readAt = performance.now();
  const reading = withTimeout(READING_MS, apiClient.getLessonByCode(exactCode(lesson)));
  const row = await sessionLife.during(
    reading.catch((error: RestError) => {
      if (!error.status) readAt = Number.NEGATIVE_INFINITY;
    }),
  );
  if (!canAnswer() || String(row?.id) !== String(lesson.id)) return;
  const minutes = Number(row.quiz_timer) || 0;
  // Without a number the teacher has taken the limit away.
  if (minutes && minutes <= lesson.quizTimer) return;
  lesson.quizTimer = minutes;
  startQuizTimerWithTime(timeLeft());
}

/**
 * Teachers give a class more time when it is nearly over. In the last minutes the lesson is read now and then, and what
 * could not be read is asked for again at the next heartbeat.
 */
export async function takeLongerTime(): Promise<void> {
  const left = timeLeft();
  if (left > 0 && left <= LAST_SECONDS && performance.now() - readAt > OFTEN_MS) await readLongerTime();
}
