/*
 * Runs the laboratory endpoints over HTTP against a platform that is started once and emptied
 * before each test. The setup then builds the same small world: teachers 1 and 2, Ana with the
 * first, ben with the second, and one code of teacher 1, whose id is kept in codeId. The short
 * helpers post the usual bodies for that world, so a test spells out just what differs.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { Row } from '../../../src/domain/basics/wire';
import { usernamesAt } from '../../../src/domain/people/username';
import { type Platform, startPlatform } from '../../start';

let platform: Platform;
let codeId: number;

/**
 * The status comes after the spread, so it stands under `http` whatever the answer holds. Without
 * a body JSON.stringify gives undefined, and fetch sends none, as a GET requires.
 */
async function call(method: string, path: string, body?: object): Promise<Row> {
  const reply = await fetch(`${platform.url}/api/${path}`, { method, body: JSON.stringify(body) });
  return { ...(await reply.json()), http: reply.status };
}

const code = { teacher_id: 1, topic_id: 'av-capcut', code: 'sine', active: true };
/**
 * A function, because codeId gets its value in beforeEach. An object built on loading would hold
 * undefined.
 */
const ana = () => ({ lab_code_id: codeId, student_lrn: 'Ana' });
/**
 * The letter case differs from the stored "Ana" and "SINE" on purpose, and the typed name must
 * give way to the one on record.
 */
const enter = (student_lrn = 'ana', labCode = 'Sine') =>
  call('POST', 'lab-access', { code: labCode, student_lrn, student_name: 'typed' });
const addAssessment = () =>
  call('POST', 'lab-assessments', {
    lab_code_id: codeId,
    title: 'Quiz',
    passing_score: 60,
    questions: [{ a: 1 }],
  });
const results = async () => (await call('GET', 'lab-assessment-results?teacher_id=1')).results;

beforeAll(async () => {
  platform = await startPlatform({ empty: true, test: true });
});
afterAll(() => platform.close());
beforeEach(async () => {
  await fetch(`${platform.url}/test/empty`, { method: 'POST' });
  // The posts wait for one another, because the tests count on cora being teacher 1 and dan
  // teacher 2.
  for (const name of ['cora', 'dan']) await call('POST', 'teachers', { email: `${name}@school.ph` });
  await call('POST', 'students', { username: 'Ana', fullName: 'Ana Cruz', section: 'Narra', teacher_id: 1 });
  await call('POST', 'students', { username: 'ben', teacher_id: 2 });
  codeId = (await call('POST', 'lab-codes', code)).id;
});

it('keeps codes unique, one for a teacher and topic, and makes one for a blank', async () => {
  // The first clash is a second code for the same teacher and topic, the next one the same code
  // for another teacher.
  expect((await call('POST', 'lab-codes', { ...code, code: 'OTHER' })).http).toBe(409);
  expect((await call('POST', 'lab-codes', { ...code, teacher_id: 2 })).http).toBe(409);
  expect((await call('POST', 'lab-codes', { ...code, teacher_id: 2, code: '' })).code).toMatch(
    /^[^0O1I5S2Z8B]{6}$/,
  );
  expect((await call('PUT', `lab-codes?id=${codeId}`, { ...code, teacher_id: 2 })).http).toBe(403);
  // The blank code must leave SINE in place while the code is closed.
  await call('PUT', `lab-codes?id=${codeId}`, { ...code, code: '', active: false });
  expect((await call('GET', 'lab-codes?teacher_id=1')).codes).toMatchObject([
    { code: 'SINE', active: false },
  ]);
});

it("admits only the teacher's students to an active code, and takes and tells their ticks also after it has closed", async () => {
  expect(await enter()).toMatchObject({
    success: true,
    ...ana(),
    code: 'SINE',
    topic_id: 'av-capcut',
    student_name: 'Ana Cruz',
    section: 'Narra',
    step_progress: {},
  });
  // Ben belongs to teacher 2, "nobody" is no student and NONE is no code. The fourth refusal is
  // Ana's own, once the code is closed.
  const refusals = [await enter('ben'), await enter('nobody'), await enter('ana', 'NONE')];
  await call('PUT', `lab-codes?id=${codeId}`, { ...code, active: false });
  refusals.push(await enter());
  expect(refusals.map(({ http }) => http)).toEqual([403, 404, 404, 403]);
  // Statuses repeat among the four, so the messages have to tell the reasons apart.
  expect(new Set(refusals.map(({ error }) => error)).size).toBe(4);

  const progress = { ...ana(), step_progress: { 2: true }, status: 'in_progress' };
  expect((await call('PUT', 'lab-progress', progress)).success).toBe(true);
  expect((await call('PUT', 'lab-progress', { ...progress, student_lrn: 'ben' })).http).toBe(404);
  // FORMER matches no code and the laboratory is closed, yet the code's id and Ana's earlier entry
  // still bring back her ticks.
  expect(await call('POST', 'lab-access', { ...ana(), code: 'FORMER' })).toMatchObject(progress);
  expect((await call('POST', 'lab-access', { ...ana(), student_lrn: 'ben' })).http).toBe(404);
  expect((await call('GET', `lab-access?lab_code_id=${codeId}&teacher_id=1`)).access).toMatchObject([
    progress,
  ]);
  expect((await call('GET', `lab-access?lab_code_id=${codeId}&teacher_id=2`)).http).toBe(403);
});

it('admits a learner by her LRN to the laboratory of each teacher who has her in class', async () => {
  const lrn = '136500000001';
  const [, second] = usernamesAt(2, lrn);
  await call('POST', 'students', { username: lrn, teacher_id: 1 });
  await call('POST', 'lab-codes', { ...code, teacher_id: 2, code: 'AWIT' });
  // So far the LRN is known with teacher 1 alone, so the code of teacher 2 refuses it.
  expect((await enter(lrn, 'AWIT')).http).toBe(403);
  await call('POST', 'students', { username: second, teacher_id: 2 });
  // One typed LRN leads to two records: the code decides which teacher's username comes back.
  expect([await enter(lrn, 'AWIT'), await enter(lrn)]).toMatchObject([
    { code: 'AWIT', student_lrn: second },
    { code: 'SINE', student_lrn: lrn },
  ]);
});

it('keeps the grade when a new link comes, but no longer says that the link is graded', async () => {
  const submit = (output_link: string) => call('POST', 'lab-submissions', { ...ana(), output_link });
  const submissions = async (teacher = 1) =>
    (await call('GET', `lab-submissions?teacher_id=${teacher}`)).submissions;
  // Nobody has entered yet, so there is no entrant to hand in a link for.
  expect((await submit('early')).http).toBe(404);
  await enter();
  await submit('first');
  const [{ id }] = await submissions();
  // A score of 0 is a real grade and must not be taken for a missing one.
  await call('PUT', `lab-submissions?id=${id}`, { score: 0, teacher_notes: 'Again', status: 'graded' });
  const grade = { id, score: 0, teacher_notes: 'Again' };
  // Sending the same link again changes nothing, while a different one sets the status back to
  // "submitted" and leaves score and notes.
  await submit('first');
  expect(await submissions()).toMatchObject([{ ...grade, status: 'graded' }]);
  await submit('second');
  expect(await submissions()).toMatchObject([{ ...grade, output_link: 'second', status: 'submitted' }]);
  expect(await submissions(2)).toEqual([]);
});

it.each(['lab-assessments', 'lab-codes'])(
  'lists every result, newest first, until a delete of %s',
  async resource => {
    await enter();
    const { id } = await addAssessment();
    // A laboratory code holds one assessment at a time.
    expect((await addAssessment()).http).toBe(409);
    const post = (score: number, lab_assessment_id = id) =>
      call('POST', 'lab-assessment-results', {
        ...ana(),
        lab_assessment_id,
        answers: { 0: 'x' },
        score,
        total: 5,
      });
    // No assessment has the id after the one just made, so this result is refused and must not
    // show up in the list.
    expect((await post(1, id + 1)).http).toBe(404);
    await post(2);
    await post(4);
    expect(await results()).toMatchObject([
      { score: 4, passing_score: 60, answers: { 0: 'x' } },
      { score: 2 },
    ]);

    await call('DELETE', `${resource}?id=${resource === 'lab-codes' ? codeId : id}`);
    expect((await call('GET', `lab-assessments?lab_code_id=${codeId}`)).assessment).toBeNull();
    // With the code gone Ana's entry is gone too. After a deleted assessment a new one is added,
    // which must not bring the old results back.
    if (resource === 'lab-codes')
      expect((await call('PUT', 'lab-progress', { ...ana(), step_progress: {} })).http).toBe(404);
    else await addAssessment();
    expect(await results()).toEqual([]);
  },
);
