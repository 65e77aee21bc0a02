/*
 * Sets up, through the platform's API, what an attempt at a quiz needs. The teacher comes first,
 * because the lesson and the students carry her id. `newClassroom` returns functions that keep the
 * ids and the code, so a test can read a student's results or change the lesson without them.
 */
import { questionPages } from './questions';

export type Row = Record<string, unknown>;

export const MINUTES = 10;

/**
 * A body makes the request a POST. Without one, `JSON.stringify` gives undefined, and a GET goes
 * out with no body.
 */
async function ask(address: string, body?: Row): Promise<Row> {
  const reply = await fetch(address, {
    method: body ? 'POST' : 'GET',
    body: JSON.stringify(body),
    headers: { 'Content-Type': 'application/json' },
  });
  return reply.json();
}

/** A teacher, a lesson and two students who share a phone. */
export async function newClassroom(
  url: string,
  name: string,
  pages: object[] = questionPages,
  videos: object[] = [],
) {
  const reply = await ask(`${url}/api/teachers`, { email: `${name}@school.ph`, name: 'Ana Cruz' });
  const teacher = reply.teacher as Row;
  const teacher_id = teacher.id;
  // The name two-tabs-kill-12 gives TABSKILL12, so names must differ within their last ten letters
  // and digits.
  const code = name.replace(/\W/g, '').slice(-10).toUpperCase();
  const { id } = await ask(`${url}/api/lessons`, {
    title: name,
    classroom_code: code,
    teacher_id,
    question_pages: pages,
    videos,
    quiz_timer: MINUTES,
  });
  const students = ['juan', 'maria'].map(first => `${first}-${name}`);
  for (const lrn of students) {
    await ask(`${url}/api/students`, { username: lrn, lrn, fullName: lrn, teacher_id });
  }
  const rowsOf = async (lrn: string) =>
    (await ask(`${url}/api/results?lesson_id=${id}&student_lrn=${lrn}`)).results as Row[];
  const changeLesson = (fields: object) =>
    fetch(`${url}/api/lessons?code=${code}`, {
      method: 'PUT',
      body: JSON.stringify({ teacher_id, ...fields }),
    });
  /** Somebody is at work in another lesson of hers. */
  const startElsewhere = async () => {
    const other = await ask(`${url}/api/lessons`, { title: 'Other', classroom_code: `${code}2`, teacher_id });
    const start_time = new Date().toISOString();
    await ask(`${url}/api/results`, {
      lesson_id: other.id,
      student_lrn: 'ben',
      status: 'in_progress',
      start_time,
    });
  };
  return { teacher, code, students, rowsOf, changeLesson, startElsewhere };
}
