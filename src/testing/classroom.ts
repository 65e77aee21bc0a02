import type { Row } from '../domain/basics/wire';
import type { Lesson } from '../domain/lessons/lesson';
import type { QuestionPage } from '../domain/question-format/question';
import { aLesson } from './records';

async function ask(method: string, path: string, body?: unknown): Promise<Row> {
  const reply = await fetch(`/api/${path}`, {
    method,
    body: body ? JSON.stringify(body) : undefined,
    headers: { 'Content-Type': 'application/json' },
  });
  if (!reply.ok) throw new Error(`${method} ${path}: ${await reply.text()}`);
  return reply.json();
}

/** A teacher with one student and one lesson of their own on the real platform, whatever other tests do there. */
export async function newClassroom(questionPages: QuestionPage[], fields: Partial<Lesson> = {}) {
  const email = `${crypto.randomUUID()}@school.ph`;
  const { teacher } = await ask('POST', 'teachers', { email, name: 'Ana Cruz' });
  // No other test has the teacher's number, and a page reads neither a class nor a date in it.
  const number = String(teacher.id).padStart(5, '0');
  const lrn = `s${number}`;
  const student = { username: lrn, lrn, fullName: 'Juan Dela Cruz', teacher_id: teacher.id };
  await ask('POST', 'students', student);
  const code = `Q${number}`;
  const lesson = aLesson({ title: 'Fractions', code, ...fields, teacherId: teacher.id, questionPages });
  const { id } = await ask('POST', 'lessons', {
    title: lesson.title,
    classroom_code: code,
    teacher_id: teacher.id,
    question_pages: questionPages,
    quiz_timer: lesson.quizTimer,
  });
  return {
    student: { lrn, name: 'Juan Dela Cruz', teacherId: teacher.id },
    lesson: { ...lesson, id },
    write: (row: Row): Promise<Row> =>
      ask('POST', 'results', { lesson_id: id, student_lrn: lrn, active_device_id: 'another', ...row }),
    change: (rowId: unknown, row: Row): Promise<Row> => ask('PUT', `results?id=${rowId}`, row),
    remove: (rowId: unknown): Promise<Row> => ask('DELETE', `results?id=${rowId}`),
    rows: async (): Promise<Row[]> => (await ask('GET', `results?lesson_id=${id}`)).results,
  };
}
