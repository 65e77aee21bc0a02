import { lessonOnPlatform } from '../../core/session/renew-lesson';
import { canAnswer, currentSession, sessionLife, timeLeft } from '../../core/session/session';
import { startQuizTimerWithTime } from './countdown';

const LAST_SECONDS = 300;
const OFTEN_MS = 60_000;

let readAt = Number.NEGATIVE_INFINITY;

/**
 * Takes over the limit that the lesson has now. Fails without an answer. Nobody loses time that the clock has promised.
 */
export async function readLongerTime(): Promise<void> {
  const { lesson } = currentSession;
  if (!lesson || !canAnswer()) return;
  readAt = performance.now();
  const lessonNow = await sessionLife.during(lessonOnPlatform(lesson));
  if (!lessonNow || lessonNow === 'deleted' || !canAnswer()) return;
  // Without a number the teacher has taken the limit away.
  if (lessonNow.quizTimer && lessonNow.quizTimer <= lesson.quizTimer) return;
  lesson.quizTimer = lessonNow.quizTimer;
  startQuizTimerWithTime(timeLeft());
}

/** Nobody should hurry who has been given more time, so the lesson is read now and then before the time is over. */
export function takeLongerTime(): void {
  const left = timeLeft();
  if (left > 0 && left <= LAST_SECONDS && performance.now() - readAt > OFTEN_MS) {
    readLongerTime().catch(() => {});
  }
}
