import { getUniqueDeviceId } from '../../core/device/browser-storage';
import type { UnsentResult } from '../../core/outbox/unsent-result';
import { parseStartTimeMs } from '../../domain/basics/dates';
import { USUAL_FIELDS } from '../../domain/lessons/lesson-fields';
import { assignedSetOf } from '../../domain/results/result-row';

/** In seconds, from start to hand-in. A page that was closed meanwhile makes no attempt longer than its lesson allows. */
export function timeTaken({ result, lesson, attempt }: UnsentResult): number | null {
  if (!attempt?.startedAt) return result.timeTaken ?? null;
  const seconds = Math.max(0, Math.floor((parseStartTimeMs(result.date) - attempt.startedAt) / 1000));
  return Math.min(seconds, Number(lesson.quizTimer) * 60 || seconds);
}

/** The row of a completed attempt. Sent again, it is the same row: a reply that was lost does no harm. */
export function completedRow(record: UnsentResult) {
  const { result, lesson } = record;
  const { studentLrn } = result;
  return {
    lesson_id: lesson.id,
    lessonId: lesson.id,
    student_lrn: studentLrn,
    studentLrn,
    student_username: studentLrn,
    studentUsername: studentLrn,
    student_name: result.studentName,
    score: result.score,
    total_questions: result.total,
    answers: JSON.stringify(result.answers ?? {}),
    time_taken: timeTaken(record),
    status: 'completed',
    assessment_started: false,
    submitted_at: result.date,
    lesson_title: lesson.title,
    classroom_code: lesson.code,
    current_page: 1,
    quiz_timer: lesson.quizTimer || USUAL_FIELDS.quizTimer,
    violation_report: result.violationReport ? JSON.stringify(result.violationReport) : null,
    device_switched: record.deviceSwitchCount ? 1 : 0,
    device_switch_count: record.deviceSwitchCount,
    device_switch_time: null,
    active_device_id: getUniqueDeviceId(),
    teacher_id: lesson.teacherId ?? null,
    submission_mode: 'online',
    assigned_set: assignedSetOf(result),
  };
}

export type CompletedRow = ReturnType<typeof completedRow>;
