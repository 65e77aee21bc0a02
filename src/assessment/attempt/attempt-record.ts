/*
 * Builds the row that stands for a running attempt on the platform, from the current session. The
 * starting row has no score and no time spent; the progress row is built on it afresh at each call
 * and adds what changes meanwhile: seconds, violations, device switches, locks and lifelines.
 * Nothing is sent or stored here, and both need a lesson in the session.
 */
import { getUniqueDeviceId } from '../../core/device/browser-storage';
import { toPlatformTime } from '../../core/platform-time';
import { currentSession } from '../../core/session/session';
import { storage } from '../../core/store';
import { locksWithMarks } from '../../domain/attempts/asked-questions';
import { questionItems } from '../../domain/lessons/lesson';
import { antiCheat } from '../anti-cheat/monitor';

/** The row of a running attempt as it begins: what teachers see, and another device goes on from. */
export function startRecord() {
  const { student, lesson, currentAnswers, currentQuizPage, quizStartTime } = currentSession;
  const lrn = student?.lrn ?? '';
  // Only null or undefined leads on to the next source: the student's teacher, then the lesson's,
  // then the one in the store.
  const teacher = student?.teacherId ?? lesson?.teacherId ?? storage.currentTeacher?.id;
  return {
    lesson_id: lesson!.id,
    student_lrn: lrn,
    student_username: lrn,
    student_name: student?.name || lrn || 'Student',
    score: 0,
    total_questions: questionItems(lesson!).length,
    answers: JSON.stringify(currentAnswers ?? {}),
    time_taken: 0,
    status: 'in_progress' as const,
    classroom_code: String(lesson!.code || lesson!.classroom_code || '').toUpperCase(),
    lesson_title: lesson!.title || 'Assessment',
    assessment_started: true,
    start_time: new Date(toPlatformTime(Number(quizStartTime))).toISOString(),
    // Without a number the dashboard would take 30 minutes and end the attempt.
    quiz_timer: Number(lesson!.quizTimer) || 0,
    current_page: currentQuizPage || 1,
    teacher_id: (teacher ?? undefined) as number | undefined,
    active_device_id: getUniqueDeviceId(),
  };
}

export type StartRecord = ReturnType<typeof startRecord>;

/** Updates name student, lesson and teacher in both spellings. */
export const withBothSpellings = <Fields extends StartRecord>(record: Fields) => ({
  ...record,
  lessonId: record.lesson_id,
  studentLrn: record.student_lrn,
  studentUsername: record.student_username,
  studentName: record.student_name,
  lrn: record.student_lrn,
  lessonTitle: record.lesson_title,
  teacherId: record.teacher_id,
});

/** The row as the attempt stands now. */
export function progressRecord(assignedSet: string) {
  // A session that has counted no switch of device reports 0, and the flag derived from it is 0
  // too.
  const { lesson, quizStartTime, deviceSwitchCount = 0, lifelineCredits } = currentSession;
  const { currentAnswers: answers, lockedAnswers: locks } = currentSession;
  const progress = { answers, locks: locks ?? {}, set: assignedSet };
  // The spread must come first, or its `time_taken` of 0 would overwrite the real one. Both times
  // in the subtraction are this device's, so no conversion to platform time is needed: a start
  // 90,500 ms ago gives 90 whole seconds.
  return withBothSpellings({
    ...startRecord(),
    time_taken: Math.floor((Date.now() - Number(quizStartTime)) / 1000),
    assigned_set: assignedSet,
    violation_report: JSON.stringify(antiCheat.getViolationReport()),
    device_switched: deviceSwitchCount ? 1 : 0,
    device_switch_count: deviceSwitchCount,
    locked_answers: JSON.stringify(locksWithMarks(lesson!, progress)),
    lifeline_credits: lifelineCredits,
  });
}
