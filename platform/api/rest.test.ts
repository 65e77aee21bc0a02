/*
 * Tests the endpoints for students, lessons, results and teachers over HTTP, on one platform for
 * the whole run. Each test starts from an emptied store with two teachers, who are expected to
 * have the ids 1 and 2. The sample records `lesson` and `start` belong to teacher 1, and tests
 * spread them and change the fields they are about. Records are made through the same API that is
 * tested, so a broken create shows up in many tests at once.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { type Platform, startPlatform } from '../start';

let platform: Platform;

beforeAll(async () => {
  platform = await startPlatform({ empty: true, test: true });
});
// Emptying comes first, then the teachers one after the other, because the tests name them by
// number.
beforeEach(async () => {
  await call('POST', '/test/empty');
  for (const name of ['cora', 'dan']) await call('POST', '/api/teachers', { email: `${name}@school.ph` });
});
afterAll(() => platform.close());

/**
 * A string goes out as it stands, which lets a test send broken JSON. An answer without a body,
 * such as a 304, gives undefined instead of failing in JSON.parse.
 */
async function call(method: string, path: string, body?: unknown, headers?: HeadersInit) {
  const text = typeof body === 'string' ? body : JSON.stringify(body);
  const reply = await fetch(platform.url + path, { method, body: text, headers });
  const answer = await reply.text();
  return { status: reply.status, headers: reply.headers, body: answer ? JSON.parse(answer) : undefined };
}

const lrn = '990001200001';
const questions = [{ type: 'identification', question: 'Who?', answer: 'RIZAL' }];
/**
 * Holds the values that are easily lost on the way: null, 0 and nested lists. The mixed case of
 * "Bayani" serves the tests on codes.
 */
const lesson = {
  title: 'Heroes',
  subject: 'Araling Panlipunan',
  classroom_code: 'Bayani',
  start_date: '2026-06-01T07:00',
  end_date: null,
  videos: [{ title: 'Clip', url: 'https://youtu.be/abcdefghijk' }],
  materials: [{ name: 'Notes', url: 'https://drive.google.com/file/d/1/view' }],
  quiz_timer: 0,
  lifeline_credits: 3,
  questions,
  question_pages: [{ pageNumber: 1, type: 'identification', questions }],
  ai_assessment_enabled: 0,
  status: 'draft',
  teacher_id: 1,
};
/**
 * The device id makes this a student's own attempt; without it a post counts as an import. Lesson
 * 5 need not exist for a result to be stored.
 */
const start = {
  lesson_id: 5,
  student_lrn: 'Ana-1',
  student_username: 'Ana-1',
  status: 'in_progress',
  answers: '{}',
  active_device_id: 'phone',
  teacher_id: 1,
};

it('adds nothing for a teacher who does not exist', async () => {
  const labCode = { topic_id: 'av-capcut' };
  // The keys are the last part of each address. Teacher 3 is the first number without a teacher.
  const records = { students: { username: lrn }, lessons: lesson, results: start, 'lab-codes': labCode };
  for (const [list, record] of Object.entries(records)) {
    const reply = await call('POST', `/api/${list}`, { ...record, teacher_id: 3 });
    expect([list, reply.status, reply.body.error]).toEqual([list, 403, expect.stringContaining('no longer')]);
  }
});

describe('students', () => {
  const student = {
    username: lrn,
    lrn,
    fullName: 'Abad, Ana',
    gradeLevel: 'Grade 6',
    section: 'Narra',
    teacher_id: 1,
  };

  it('have usernames of their own over all teachers', async () => {
    expect((await call('POST', '/api/students', student)).body.id).toBeGreaterThan(0);
    // Another teacher doesn't make the username free again, and the refused student must not
    // appear in that teacher's list.
    const again = await call('POST', '/api/students', { ...student, teacher_id: 2 });
    expect([again.status, again.body.error]).toEqual([409, expect.stringContaining('already exists')]);
    expect((await call('GET', '/api/students?teacher_id=1')).body.students).toMatchObject([
      { lrn, full_name: 'Abad, Ana', grade_level: 'Grade 6', section: 'Narra' },
    ]);
    expect((await call('GET', '/api/students?teacher_id=2')).body.students).toEqual([]);
  });

  it('are deleted by their own teacher only', async () => {
    await call('POST', '/api/students', student);
    const remove = async (teacher: string) => {
      const { status, body } = await call('DELETE', `/api/students?username=${lrn}&lrn=${lrn}${teacher}`);
      return [status, body.error ?? body];
    };
    // The order matters: the two refusals must leave the student in place for the delete that
    // succeeds, and the last call shows that it took effect.
    expect(await remove('')).toEqual([400, 'Teacher ID is required']);
    expect(await remove('&teacher_id=2')).toEqual([403, expect.stringContaining('not authorized')]);
    expect(await remove('&teacher_id=1')).toEqual([200, { success: true }]);
    expect(await remove('&teacher_id=1')).toEqual([404, expect.stringContaining('not found')]);
  });

  it('enter the lessons of their own teacher, whatever the letter case', async () => {
    await call('POST', '/api/students', { ...student, username: 'Ana-1', lrn: 'Ana-1' });
    await call('POST', '/api/lessons', lesson);
    await call('POST', '/api/lessons', { ...lesson, classroom_code: 'OTHER', teacher_id: 2 });
    // The typed name is sent under all three field names.
    const enter = async (classroom_code: string, username: string) => {
      const names = { student_username: username, student_lrn: username, username };
      return (await call('POST', '/api/student-validation', { classroom_code, ...names })).body;
    };
    // Both the code and the name are typed in other letter case, and the answer gives the stored
    // spelling "Ana-1".
    const { data, success } = await enter('BAYANI', 'ana-1');
    expect([success, data.student.lrn, data.teacher.id]).toEqual([true, 'Ana-1', 1]);
    // The letter ñ lies outside A to Z, so a comparison that folds those letters alone would miss
    // both the lesson and the student.
    await call('POST', '/api/students', { ...student, username: 'Niño-1', lrn: 'Niño-1' });
    await call('POST', '/api/lessons', { ...lesson, classroom_code: 'PEÑA' });
    expect((await enter('peña', 'NIÑO-1')).data?.student.lrn).toBe('Niño-1');
    const refused = (message: RegExp) => ({ success: false, message: expect.stringMatching(message) });
    // Each reason has its own message: no such lesson, no such student, and a student of teacher 1
    // at a lesson of teacher 2.
    expect(await enter('WRONG', 'ana-1')).toEqual(refused(/no lesson with this code/));
    expect(await enter('BAYANI', 'ben-1')).toEqual(refused(/contact your teacher/));
    expect(await enter('OTHER', 'ana-1')).toEqual(refused(/different teacher/));

    // The start date is far ahead, so the lesson is still closed whenever the test runs.
    const later = { classroom_code: 'LATER', status: 'published', start_date: '2099-06-01T07:30' };
    const { body } = await call('POST', '/api/lessons', { ...lesson, ...later });
    expect(await enter('LATER', 'ana-1')).toEqual(refused(/opens on June 1, 2099 at 7:30/));
    // A completed result lets the student in again, although the lesson hasn't opened yet.
    await call('POST', '/api/results', { lesson_id: body.id, student_lrn: 'Ana-1', status: 'completed' });
    expect((await enter('LATER', 'ana-1')).success).toBe(true);
  });
});

describe('lessons', () => {
  it('come back as they were sent, with videos and documents side by side', async () => {
    const { body } = await call('POST', '/api/lessons', lesson);
    // Videos and materials are sent as two plain lists and come back together under `materials`,
    // so they are compared apart from the other fields.
    const { videos, materials, ...fields } = lesson;
    const kept = { ...fields, id: body.id, materials: { videos, documents: materials } };
    expect((await call('GET', '/api/lessons?code=Bayani')).body).toMatchObject(kept);
    expect((await call('GET', '/api/lessons?teacher_id=1')).body.lessons).toMatchObject([kept]);
    expect((await call('GET', '/api/lessons?code=nothing')).status).toBe(404);
  });

  it('take a code that differs in letter case only, and are found by the very code first', async () => {
    await call('POST', '/api/lessons', lesson);
    // Phones type capitals by themselves, and would lead students to the other teacher's lesson.
    for (const classroom_code of [lesson.classroom_code, 'bayani'])
      expect((await call('POST', '/api/lessons', { ...lesson, classroom_code, teacher_id: 2 })).status).toBe(
        409,
      );
    // The teacher who owns "Bayani" may add "BAYANI" as well. Each spelling must then lead to its
    // own lesson.
    const capitals = { ...lesson, classroom_code: 'BAYANI', title: 'In capitals' };
    expect((await call('POST', '/api/lessons', capitals)).status).toBe(201);
    const titleOf = async (code: string) => (await call('GET', `/api/lessons?code=${code}`)).body.title;
    expect([await titleOf('BAYANI'), await titleOf('Bayani')]).toEqual(['In capitals', 'Heroes']);
  });

  it('are changed by their own teacher and deleted with their results', async () => {
    const { id } = (await call('POST', '/api/lessons', lesson)).body;
    const change = (teacher_id: number) =>
      call('PUT', '/api/lessons?code=Bayani', { title: 'New', teacher_id });
    // An update looks for code and teacher together, so teacher 2 gets a 404 for a lesson that
    // does exist.
    expect((await change(2)).status).toBe(404);
    expect((await change(1)).body).toEqual({ success: true, id });

    // One result belongs to the lesson and the other to lesson 5. The delete must count and remove
    // the first alone, which leaves one in the teacher's list.
    await call('POST', '/api/results', { ...start, lesson_id: id });
    await call('POST', '/api/results', start);
    expect((await call('DELETE', `/api/lessons?id=${id}`)).body).toEqual({
      success: true,
      resultsDeleted: 1,
    });
    expect((await call('DELETE', `/api/lessons?id=${id}`)).status).toBe(404);
    expect((await call('GET', '/api/results?teacher_id=1')).body.results).toHaveLength(1);
  });
});

describe('results', () => {
  // Keeps the device id of `start`, so it counts as a student handing in.
  const finish = { ...start, status: 'completed', score: 2.5, answers: '[]' };

  it('hold one row for an attempt, which is handed in once', async () => {
    const { id } = (await call('POST', '/api/results', start)).body;
    // "ANA-1" must meet the attempt of "Ana-1" and not open a second one.
    const again = { ...start, student_lrn: 'ANA-1', answers: '{"question-0":"1"}' };
    // The second post is `start` again, with "{}" for answers, as from a device that begins anew.
    // The answers of the first post have to survive it.
    for (const body of [again, start]) {
      expect((await call('POST', '/api/results', body)).body).toMatchObject({ id, answers: again.answers });
    }
    expect((await call('PUT', `/api/results?id=${id}`, finish)).body).toEqual({ success: true, id });
    // The attempt is completed by now, so another post from the student's device is refused and
    // adds no row.
    const second = await call('POST', '/api/results', finish);
    expect([second.status, second.body.error]).toEqual([
      409,
      expect.stringContaining('DUPLICATE_SUBMISSION'),
    ]);
  });

  it('are imported as often as a teacher likes, also for a lesson that is gone', async () => {
    // Without the device id the posts are imports: no earlier attempt is looked for, and both
    // become rows of their own.
    const { active_device_id, ...imported } = finish;
    const ids = [await call('POST', '/api/results', imported), await call('POST', '/api/results', imported)];
    const { results } = (await call('GET', '/api/results?student_lrn=ana-1&lesson_id=5')).body;
    // Results come newest first, so the ids are expected in the reverse order of their posts.
    expect(results.map((row: { id: number }) => row.id)).toEqual(ids.map(reply => reply.body.id).reverse());
  });

  it('of another platform’s lesson are not those of the next new one here', async () => {
    const { id } = (await call('POST', '/api/lessons', lesson)).body;
    // The imported result names the number that the next lesson would get. If the first lesson is
    // 1, the result names 2, so the new lesson has to become 3.
    await call('POST', '/api/results', { lesson_id: id + 1, student_lrn: lrn, teacher_id: 1 });
    const next = (await call('POST', '/api/lessons', { ...lesson, classroom_code: 'NEXT' })).body;
    expect((await call('GET', `/api/results?lesson_id=${next.id}`)).body.results).toEqual([]);
  });

  it('take the fields given and keep the others', async () => {
    const { id } = (await call('POST', '/api/results', { ...start, assigned_set: 'SET 5' })).body;
    // A null for teacher_id is dropped, or the result would vanish from the teacher's list below.
    // The misspelt lessonId leaves lesson_id at 5, and assigned_set stays because it wasn't sent.
    await call('PUT', `/api/results?id=${id}`, {
      submitted_at: '2026-06-01T01:02:03.004Z',
      lessonId: 9,
      time_taken: null,
      teacher_id: null,
    });
    expect((await call('GET', '/api/results?teacher_id=1')).body.results).toMatchObject([
      { id, lesson_id: 5, assigned_set: 'SET 5', submitted_at: '2026-06-01T01:02:03.004Z', time_taken: null },
    ]);
    // A result can't lose its student, which is a bad request, whereas an unknown id is simply not
    // found.
    expect((await call('PUT', `/api/results?id=${id}`, { student_lrn: null })).status).toBe(400);
    expect((await call('PUT', '/api/results?id=9999', { score: 1 })).status).toBe(404);
  });

  it('never pass their id on to a later attempt', async () => {
    const { id } = (await call('POST', '/api/results', start)).body;
    expect((await call('DELETE', `/api/results?id=${id}`)).body).toEqual({ success: true });
    expect((await call('DELETE', `/api/results?id=${id}`)).status).toBe(404);
    // The deleted result had the highest id, the very one SQLite would hand out again without
    // AUTOINCREMENT.
    expect((await call('POST', '/api/results', start)).body.id).toBeGreaterThan(id);
  });

  it('are not written over by an attempt of another student or lesson', async () => {
    const { id } = (await call('POST', '/api/results', start)).body;
    const put = async (row: object) => (await call('PUT', `/api/results?id=${id}`, row)).status;
    // A put that names another student or another lesson is answered as if the id were unknown.
    // Other letter case is still the same student.
    expect(await put({ ...start, student_lrn: 'Ben-2' })).toBe(404);
    expect(await put({ ...start, lesson_id: 6 })).toBe(404);
    expect(await put({ ...start, student_lrn: 'ANA-1' })).toBe(200);
  });
});

it('finds or makes the record of a teacher, and says when there is none', async () => {
  const teacher = { email: 'Ana@school.ph', firstName: 'Ana', fullName: 'Ana Cruz', school: 'Rizal ES' };
  // An email without a record is answered with 200 and an object, not with a 404.
  expect(await call('GET', '/api/teachers?email=ana@school.ph')).toMatchObject({ status: 200, body: {} });
  const { id } = (await call('POST', '/api/teachers', teacher)).body.teacher;
  // A second post with the same email returns the record already there and doesn't write the new
  // name over it.
  const again = (await call('POST', '/api/teachers', { ...teacher, fullName: 'Someone else' })).body.teacher;
  expect(again).toMatchObject({ id, full_name: 'Ana Cruz' });

  await call('PATCH', `/api/teachers/${id}`, { full_name: 'Ana Reyes' });
  await call('PATCH', `/api/teachers/${id}/sync`, { sync_status: 'synced' });
  // The two patches change the name and the sync status, while the first name and the school stay
  // as they were posted.
  expect((await call('GET', `/api/teachers?id=${id}`)).body.teacher).toMatchObject({
    full_name: 'Ana Reyes',
    first_name: 'Ana',
    school_name: 'Rizal ES',
    sync_status: 'synced',
  });
});

it('answers an unchanged list without sending it, and a changed one anew', async () => {
  await call('POST', '/api/results', start);
  // An empty tag matches no state, so a call without an argument gets the full list.
  const poll = (known = '') =>
    call('GET', '/api/results?teacher_id=1', undefined, { 'If-None-Match': known });
  const first = (await poll()).headers.get('ETag')!;
  expect((await poll(first)).status).toBe(304);
  // A new result of teacher 2 must not count as a change for teacher 1, whose tag stays good.
  await call('POST', '/api/results', { ...start, teacher_id: 2, lesson_id: 6 });
  expect((await poll(first)).status).toBe(304);
  // These answers go into teacher 1's own attempt, so the old tag no longer fits and the list is
  // sent.
  await call('POST', '/api/results', { ...start, answers: '{"question-0":"2"}' });
  expect((await poll(first)).status).toBe(200);
});

// Covers bodies that aren't JSON or aren't an object, fields of the wrong kind, missing fields and
// a body that is too large. Ids must be numbers as a whole, so "1 OR 1" gets a 400, while a lesson
// code is looked up as plain text and gets a 404.
it.each([
  ['POST', '/api/results', '{', 400],
  ['POST', '/api/results', '[]', 400],
  ['POST', '/api/results', { ...start, lesson_id: 'five' }, 400],
  ['POST', '/api/results', { lesson_id: 5 }, 400],
  ['PUT', '/api/results?id=1 OR 1', { score: 1 }, 400],
  ['POST', '/api/lessons', { ...lesson, questions: 'none' }, 400],
  ['POST', '/api/lessons', { ...lesson, title: 'x'.repeat(33 * 1024 * 1024) }, 413],
  ['GET', "/api/lessons?code=' OR ''='", undefined, 404],
  ['GET', '/api/results', undefined, 400],
  ['GET', '/api/nothing', undefined, 404],
])('answers %s %s with an error in words', async (method, path, body, status) => {
  await call('POST', '/api/results', start);
  const reply = await call(method, path, body);
  // The pattern allows no braces, so the error has to be a sentence and not JSON or code passed on
  // as text.
  expect([reply.status, reply.body]).toEqual([status, { error: expect.stringMatching(/^[^{}]+$/) }]);
});
