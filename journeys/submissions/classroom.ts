import { questionPages } from './questions';

export type Row = Record<string, unknown>;

export const MINUTES = 10;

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
  const { teacher } = await ask(`${url}/api/teachers`, { email: `${name}@school.ph`, name: 'Ana Cruz' });
  const teacher_id = (teacher as Row).id;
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
  return { code, students, rowsOf, changeLesson };
}
