import type { Row } from '../domain/basics/wire';
import type { Lesson } from '../domain/lessons/lesson';
import type { QuestionPage } from '../domain/question-format/question';

async function ask(method: string, path: string, body?: unknown): Promise<Row> {
  const reply = await fetch(`/api/${path}`, {
    method,
    body: body ? JSON.stringify(body) : undefined,
    headers: { 'Content-Type': 'application/json' },
  });
  return reply.json();
}

/** Test files run side by side, and two can begin within the same millisecond. */
const ofPage = crypto.randomUUID().slice(0, 4);
let made = 0;
const unique = () => `${Date.now().toString(36)}${ofPage}${++made}`.toUpperCase();

/** A teacher with one student and one lesson of their own on the real platform, whatever other tests do there. */
export async function newClassroom(questionPages: QuestionPage[], fields: Partial<Lesson> = {}) {
  const { teacher } = await ask('POST', 'teachers', { email: `${unique()}@school.ph`, name: 'Ana Cruz' });
  const lrn = `s${unique()}`;
  const student = { username: lrn, lrn, fullName: 'Juan Dela Cruz', teacher_id: teacher.id };
  await ask('POST', 'students', student);
  const code = unique().slice(-6);
  const lesson = { title: 'Fractions', code, quizTimer: 30, endDate: null, ...fields, questionPages };
  const { id } = await ask('POST', 'lessons', {
    title: lesson.title,
    classroom_code: code,
    teacher_id: teacher.id,
    question_pages: questionPages,
    quiz_timer: lesson.quizTimer,
  });
  return {
    student: { lrn, name: 'Juan Dela Cruz', teacherId: teacher.id },
    lesson: { ...lesson, id, teacherId: teacher.id } as Lesson,
    write: (row: Row): Promise<Row> =>
      ask('POST', 'results', { lesson_id: id, student_lrn: lrn, active_device_id: 'another', ...row }),
    change: (rowId: unknown, row: Row): Promise<Row> => ask('PUT', `results?id=${rowId}`, row),
    remove: (rowId: unknown): Promise<Row> => ask('DELETE', `results?id=${rowId}`),
    rows: async (): Promise<Row[]> => (await ask('GET', `results?lesson_id=${id}`)).results,
  };
}
