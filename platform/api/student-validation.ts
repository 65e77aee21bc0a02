import { Hono } from 'hono';
import { MANILA, parseLessonStartDate } from '../../src/domain/basics/dates';
import { readBody, text } from '../body';
import type { Records } from '../records';
import { findLesson } from './lessons';
import { findStudent } from './students';

const opening = new Intl.DateTimeFormat('en-PH', {
  dateStyle: 'long',
  timeStyle: 'short',
  timeZone: MANILA,
});

/**
 * Whether a student is on the roster of the teacher whose lesson code was typed, and the lesson has begun. Drafts
 * and ended lessons pass: what a student may do with them is the page's decision. A refusal is an answer, not an
 * error.
 */
export function studentValidation(records: Records): Hono {
  return new Hono().post('/', async c => {
    const body = await readBody(c);
    const refusal = (message: string) => c.json({ success: false, message });

    const lesson = findLesson(records, text(body.classroom_code));
    if (!lesson) return refusal('There is no lesson with this code. Please check the lesson code.');
    const student = findStudent(
      records,
      text(body.student_username) || text(body.student_lrn) || text(body.username),
    );
    if (!student) return refusal('This username is not registered yet. Please contact your teacher.');
    if (student.teacher_id !== lesson.teacher_id) {
      return refusal(
        'This lesson belongs to a different teacher than your username. Please ask the teacher of this class for your username and the lesson code.',
      );
    }
    const start = parseLessonStartDate(lesson.start_date as string | null);
    // Whoever has taken it comes back to the result, also when the teacher has opened it anew for others.
    const hasTakenIt = () =>
      records.one(
        'SELECT 1 FROM results WHERE lesson_id = ? AND student_lrn = ?',
        lesson.id,
        student.username,
      );
    if (lesson.status !== 'draft' && start && start.getTime() > Date.now() && !hasTakenIt()) {
      return refusal(`This lesson opens on ${opening.format(start)}. Please come back then.`);
    }
    return c.json({
      success: true,
      message: 'Access granted',
      data: {
        lesson: { id: lesson.id, title: lesson.title, classroom_code: lesson.classroom_code },
        student: {
          id: student.id,
          lrn: student.lrn,
          username: student.username,
          full_name: student.full_name,
          teacher_id: student.teacher_id,
        },
        teacher: records.one('SELECT id, full_name FROM teachers WHERE id = ?', lesson.teacher_id),
      },
    });
  });
}
