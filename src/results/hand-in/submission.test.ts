import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import markup from '../../student/lesson-page.html?markup';
import '../../core';
import '../../navigation';
import '../../pages/classroom/student-bundle';
import { getUniqueDeviceId } from '../../core/device/browser-storage';
import { forgetUnsent, sendUnsent } from '../../core/outbox/outbox';
import { UNSENT_RESULT, unsentResultId, unsentResultOf } from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { pauseSaving } from '../../core/session/save-session';
import { currentSession, emptySession, replaceSession } from '../../core/session/session';
import { studentPages } from '../../domain/attempts/question-sets';
import type { Row } from '../../domain/basics/wire';
import type { QuestionPage } from '../../domain/question-format/question';
import { newClassroom } from '../../testing/classroom';
import { planFault } from '../../testing/platform';
import { showScreen, until } from '../../testing/screen';
import { renewShownResult } from '../page/shown-result';

const questionPages = [
  {
    pageNumber: 1,
    type: 'multiple-choice',
    questions: [
      { type: 'multiple-choice', question: 'Half of 4?', options: ['2', '3'], correctAnswer: 0 },
      { type: 'multiple-choice', question: 'Half of 6?', options: ['2', '3'], correctAnswer: 1 },
    ],
  },
  {
    pageNumber: 2,
    type: 'identification',
    questions: [{ type: 'identification', question: 'A part of a whole', answer: 'FRACTION' }],
  },
] as QuestionPage[];

type Classroom = Awaited<ReturnType<typeof newClassroom>>;
let room: Classroom;

/** A running attempt with two answers given and the third still in its field. */
function attempt({ student, lesson }: Classroom): void {
  showScreen(markup);
  document.getElementById('student-lesson-page')!.classList.add('active');
  replaceSession({
    ...emptySession(),
    student,
    lesson: structuredClone(lesson),
    assessmentStarted: true,
    quizStartTime: Date.now() - 61_000,
    assignedSet: 'SET 1',
    currentAnswers: { 'question-0': '0', 'question-1': '0' },
  });
  const field = document.createElement('input');
  field.name = 'question-2';
  field.value = ' fraction ';
  document.getElementById('quiz-questions')!.append(field);
  document.getElementById('assessment-section')!.hidden = false;
}

const started = () => room.write({ status: 'in_progress', answers: '{}', active_device_id: 'here' });
const text = (id: string) => document.getElementById(id)?.textContent?.replace(/\s+/g, ' ').trim() ?? '';

/** The attempt's 61 s, and what a busy machine adds to them. */
const aMinute = expect.closeTo(65, -1);

/** Spoils what the page sends, from the outside: the platform is shared with other tests. */
function disturb(fault: (method: string, send: () => Promise<Response>) => Promise<Response>): void {
  const send = window.fetch.bind(window);
  vi.spyOn(window, 'fetch').mockImplementation((input, init) =>
    String(input).startsWith('/api/results')
      ? fault(init?.method ?? 'GET', () => send(input, init))
      : send(input, init),
  );
}

async function theOneResult(): Promise<Row> {
  const rows = await room.rows();
  expect(rows.map(({ status }) => status)).toEqual(['completed']);
  return rows[0];
}

beforeEach(async () => {
  // The waits of 3 s between checks are the same to the page, only shorter.
  const wait = window.setTimeout;
  vi.spyOn(window, 'setTimeout').mockImplementation(((run: () => void, ms = 0) =>
    wait(run, ms === 3000 ? 60 : ms)) as typeof setTimeout);
  localStorage.clear();
  sessionStorage.clear();
  room = await newClassroom(questionPages);
  attempt(room);
});

afterEach(() => vi.restoreAllMocks());

describe('an attempt becomes one completed result', () => {
  it('over its own row, with what was typed last, and leaves nothing on the device', async () => {
    const { id } = await started();
    await Promise.all([page.submitQuiz(), page.submitQuiz()]);
    expect(await theOneResult()).toMatchObject({ id, score: 2, total_questions: 3, time_taken: aMinute });
    expect(currentSession.completedResult).toMatchObject({ id, timeTaken: aMinute });
    expect(text('score-text')).toBe('2 out of 3 correct');
    expect(text('cloud-save-warning')).toBe('Your teacher has your answers.');
    page.saveSession();
    expect(Object.keys(localStorage)).toEqual(['ovrana_device_id']);
    expect(Object.keys(sessionStorage)).toEqual([]);
  });

  it('when the time runs out: the score is shown before anything is sent', async () => {
    await started();
    let seen = '';
    disturb((method, send) => {
      if (method === 'PUT') seen ||= `${text('score-text')}; ${text('cloud-save-warning')}`;
      return send();
    });
    await page.submitQuiz({ target: { dataset: { autoSubmit: 'timer' } } });
    expect(seen).toMatch(/^2 out of 3 correct; Sending your answers to your teacher…/);
    expect(await theOneResult()).toMatchObject({ score: 2, time_taken: aMinute });
  });

  const unavailable = async () => Response.json({ error: 'Service unavailable' }, { status: 503 });
  const page502 = async () => new Response('<!DOCTYPE html><h1>Bad gateway</h1>', { status: 502 });
  const offline = () => Promise.reject(new TypeError('Failed to fetch'));
  it.each([
    [
      'the reply to the write is lost',
      (method: string, send: () => Promise<Response>) => (method === 'PUT' ? send().then(offline) : send()),
    ],
    [
      'updates fail',
      (method: string, send: () => Promise<Response>) => (method === 'PUT' ? unavailable() : send()),
    ],
    [
      'all writes fail for a while',
      (method: string, send: () => Promise<Response>) => (method === 'GET' ? send() : page502()),
    ],
    ['there is no connection', offline],
    [
      'a sign-in page of the school network answers',
      () => Promise.resolve(new Response('{}', { status: 401 })),
    ],
  ])('although %s', async (_, fault) => {
    await started();
    disturb(fault);
    await page.submitQuiz();
    expect(text('score-text')).toBe('2 out of 3 correct');
    const isWaiting = Boolean(unsentResultOf(room.student.lrn, room.lesson.id));
    expect(text('cloud-save-warning')).toMatch(isWaiting ? /^Not sent yet/ : /^Your teacher has/);
    vi.restoreAllMocks();
    await sendUnsent();
    await until(() => /^✅ Automatically Synced|^Your teacher has/.test(text('cloud-save-warning')));
    expect(await theOneResult()).toMatchObject({ score: 2, assigned_set: 'SET 1', time_taken: aMinute });
  });

  it('while the reply to it never ends, the student reads the score, and where the answers are', async () => {
    await started();
    const stalled = new Response(
      new ReadableStream({ start: stream => stream.enqueue(new Uint8Array([123])) }),
    );
    disturb((method, send) => (method === 'PUT' ? Promise.resolve(stalled) : send()));
    void page.submitQuiz();
    await until(() => text('score-text'), 6000);
    expect(text('score-text')).toBe('2 out of 3 correct');
    expect(text('cloud-save-warning')).toMatch(/^Sending your answers to your teacher….*safe on this device/);
  });

  it('although a write of progress lands after it', async () => {
    const { id } = await started();
    let late = true;
    disturb(async (method, send) => {
      const reply = await send();
      if (method === 'PUT' && late) {
        late = false;
        await room.change(id, { status: 'in_progress', score: 0, answers: '{"question-0":"1"}' });
      }
      return reply;
    });
    await page.submitQuiz();
    const result = await theOneResult();
    expect(result.score).toBe(2);
    expect(JSON.parse(result.answers)).toHaveLength(3);
  });
});

it('is graded in the student’s own order, and without another one’s answers, when the time was over at the sign-in', async () => {
  const questionsOf = (set: string) => studentPages(room.lesson, set).flatMap(({ questions }) => questions);
  const sets = Array.from({ length: 19 }, (_, index) => `SET ${index + 2}`);
  const assignedSet = sets.find(set => questionsOf(set)[0].question !== 'Half of 4?')!;
  const rightAnswers = questionsOf(assignedSet).map(({ answer, correctAnswer }, i) => [
    `question-${i}`,
    `${answer ?? correctAnswer}`,
  ]);
  const quizStartTime = Date.now() - 48 * 3_600_000;
  const currentAnswers = Object.fromEntries(rightAnswers);
  Object.assign(currentSession, { assignedSet, currentAnswers, quizStartTime });
  document.getElementById('assessment-section')!.hidden = true;
  await page.submitQuiz({ target: { dataset: { autoSubmit: 'timer' } } });
  const all = room.lesson.quizTimer * 60;
  expect(await theOneResult()).toMatchObject({ score: 3, assigned_set: assignedSet, time_taken: all });
});

it('takes the place of an old result that was imported while the lesson was taken again', async () => {
  const old = { status: 'completed', active_device_id: null, submitted_at: '2026-01-05T01:00:00.000Z' };
  const start_time = new Date(Date.now() - 61_000).toISOString();
  const { id } = await room.write({ status: 'in_progress', answers: '{}', start_time });
  currentSession.lesson!._resultId = id;
  await room.write({ ...old, answers: '[]', score: 0 });
  await page.saveAssessmentProgress();
  expect((await room.rows()).find(row => row.id === id)!.answers).toContain('question-1');
  await page.submitQuiz();
  expect(await theOneResult()).toMatchObject({ id, score: 2 });
  expect(text('score-text')).toBe('2 out of 3 correct');
});

describe('a result that was there before', () => {
  const graded = (answer: object) => JSON.stringify([{ isCorrect: true, question: 'Half of 4?', ...answer }]);
  it.each([
    ['another device’s stays, and is what the student sees', {}, '1 out of 1 correct', 1],
    ['the dashboard’s gives way to the student’s own', { submission_mode: 'timer' }, '2 out of 3 correct', 2],
  ])('%s', async (_, fields, shown, score) => {
    await room.write({ status: 'completed', score: 1, total_questions: 1, answers: graded({}), ...fields });
    await page.submitQuiz();
    expect(text('score-text')).toBe(shown);
    expect((await theOneResult()).score).toBe(score);
  });

  it('the dashboard’s leaves the scores of essays whose text has stayed the same', async () => {
    const questions = ['Why?', 'How?'].map(question => ({ type: 'essay' as const, question, points: 10 }));
    room = await newClassroom([{ pageNumber: 1, type: 'essay', questions }]);
    attempt(room);
    const [same, longer] = ['It rains.', 'The sun warms the sea.'];
    currentSession.currentAnswers = { 'question-0': same, 'question-1': longer };
    const scored = [same, longer.slice(0, 9)].map((selected, index) => ({
      ...questions[index],
      ...{ selected, essayScore: 8, essayPending: false },
    }));
    const ended = { status: 'completed', submission_mode: 'timer', active_device_id: getUniqueDeviceId() };
    await room.write({ ...ended, answers: JSON.stringify(scored) });
    await page.submitQuiz();
    const result = await theOneResult();
    expect(JSON.parse(result.answers)).toMatchObject([
      { selected: same, essayScore: 8, essayPending: false },
      { selected: longer, essayPending: true },
    ]);
    expect(result.score).toBe(1);
    expect(text('score-text')).toBe('0.8 out of 2 correct (essay pending review)');
  });
});

it('arrives when the device is next online, and touches nothing of the student who signed in meanwhile', async () => {
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  await page.studentLogout();
  const other = await newClassroom(questionPages);
  attempt(other);
  page.saveSession();
  const session = JSON.stringify(currentSession);
  const { ovrana_session } = localStorage;

  vi.restoreAllMocks();
  await sendUnsent();
  expect(await theOneResult()).toMatchObject({
    score: 2,
    student_name: 'Juan Dela Cruz',
    teacher_id: room.student.teacherId,
  });
  expect(JSON.stringify(currentSession)).toBe(session);
  expect(localStorage.ovrana_session).toBe(ovrana_session);
  expect(Object.keys(localStorage).filter(key => key.includes('unsent'))).toEqual([]);
  expect(await other.rows()).toEqual([]);
});

it('leaves nothing on the device either when it arrives late: its student would never see an essay’s score', async () => {
  pauseSaving(false);
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();
  await sendUnsent();
  await until(() => text('cloud-save-warning').includes('Automatically Synced'));
  page.saveSession();
  expect(
    [localStorage, sessionStorage].flatMap(Object.keys).filter(key => key !== 'ovrana_device_id'),
  ).toEqual([]);
});

it('waits for a later attempt, which the teacher allowed by a reset, and gives way to its result', async () => {
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();
  const start_time = new Date(Date.now() + 120_000).toISOString();
  const { id } = await room.write({ status: 'in_progress', start_time });
  await sendUnsent();
  expect((await room.rows()).map(({ status }) => status)).toEqual(['in_progress']);
  await room.change(id, { status: 'completed', score: 3, answers: '[]' });
  await sendUnsent();
  expect((await theOneResult()).score).toBe(3);
  expect(unsentResultOf(room.student.lrn, room.lesson.id)).toBeUndefined();
});

it('says why a result is refused, and keeps it', async () => {
  disturb(async method =>
    method === 'GET'
      ? Response.json({ results: [] })
      : Response.json({ error: 'The lesson is gone' }, { status: 400 }),
  );
  await page.submitQuiz();
  await sendUnsent();
  await until(() => text('cloud-save-warning').includes('It was refused: The lesson is gone'));
  expect(unsentResultOf(room.student.lrn, room.lesson.id)).toBeTruthy();
});

it('does not take the sign-in page of a school network for a refusal', async () => {
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();

  let written = false;
  disturb((method, send) => {
    written ||= method !== 'GET';
    const page = Response.json({ error: 'Please sign in to the network' }, { status: 401 });
    return written && method === 'GET' ? Promise.resolve(page) : send();
  });
  await sendUnsent();
  expect(text('cloud-save-warning')).toContain('Not sent yet');
  vi.restoreAllMocks();
  await sendUnsent();
  expect(text('cloud-save-warning')).toContain('Your teacher can now view your results.');
  await theOneResult();
});

describe('deleted by the teacher in the moments after its hand-in, it is not sent again', () => {
  it.each([
    [
      'for another try, which the student may then begin',
      async () => room.remove((await room.rows())[0].id),
      'Your teacher has reset this attempt.',
      false,
    ],
    [
      'with its lesson: it stays on its device',
      () => fetch(`/api/lessons?id=${room.lesson.id}`, { method: 'DELETE' }),
      'It was refused: This lesson was deleted.',
      true,
    ],
  ])('%s', async (_, remove, told, isKept) => {
    await started();
    let isDone = false;
    disturb(async (method, send) => {
      const reply = await send();
      if (method === 'PUT' && !isDone) {
        isDone = true;
        await remove();
      }
      return reply;
    });
    await page.submitQuiz();
    expect(Object.keys(sessionStorage).filter(key => key.startsWith('sync_bug_'))).toEqual([]);
    // As a reload restores it: the session was saved before anything was sent.
    const { cloudSaved, ...restored } = currentSession.completedResult!;
    currentSession.completedResult = restored;
    localStorage.ovrana_session = '{}';
    await sendUnsent();
    await until(() => text('cloud-save-warning').includes(told));
    expect(await room.rows()).toEqual([]);
    expect('ovrana_session' in localStorage).toBe(isKept);
    expect(Boolean(unsentResultOf(room.student.lrn, room.lesson.id))).toBe(isKept);
  });
});

it.each([
  ['allows another try', '0', 404, 'Your teacher has reset this attempt.', 0],
  ['allows it also where the platform has another status for it', '0', 400, 'Your teacher has reset', 0],
  ['allows it also where the platform fails on a missing row', '0', 500, 'Your teacher has reset', 0],
  ['takes no newer answer away', '1', 404, 'Your teacher can now view your results.', 1],
])('a reset while its time ran out on a phone without a line %s', async (_, sent, status, told, count) => {
  const { id } = await started();
  const answers = { 'question-0': '0', 'question-1': '0', 'question-2': 'fraction' };
  Object.assign(currentSession, { quizStartTime: Date.now() - 1_801_000, currentAnswers: answers });
  currentSession.rowAnswers = { ...answers, 'question-1': sent, 'question-2': 'fraction ' };
  currentSession.lesson!._resultId = id;
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz({ target: { dataset: { autoSubmit: 'timer' } } });
  vi.restoreAllMocks();
  await room.remove(id);
  if (status !== 404) await planFault({ method: 'PUT', path: `/api/results?id=${id}`, status, times: 3 });
  await sendUnsent();
  await until(() => text('cloud-save-warning').includes(told));
  expect(await room.rows()).toHaveLength(count);
  expect(unsentResultOf(room.student.lrn, room.lesson.id)).toBeUndefined();
});

it('is said to be reset when its student looks at it again, but not when its lesson was deleted', async () => {
  await page.submitQuiz();
  const state = async () => {
    await renewShownResult();
    return text('cloud-save-warning');
  };
  await fetch(`/api/lessons?id=${room.lesson.id}`, { method: 'DELETE' });
  expect(await state()).toBe('Your teacher has your answers.');

  room = await newClassroom(questionPages);
  attempt(room);
  await page.submitQuiz();
  await room.remove((await theOneResult()).id);
  expect(await state()).toContain('Your teacher has reset this attempt.');
});

it('is sent from the page that still shows it, once a full device has lost what waited, but into no later attempt', async () => {
  const { id } = await started();
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  forgetUnsent(UNSENT_RESULT, unsentResultId(room.student.lrn, room.lesson.id));
  // A retry that has begun still has it.
  await sendUnsent();
  vi.restoreAllMocks();
  const lookAgain = async () => {
    await renewShownResult();
    await sendUnsent();
  };
  await room.change(id, { start_time: new Date(Date.now() + 10_000).toISOString() });
  await lookAgain();
  expect((await room.rows()).map(({ status }) => status)).toEqual(['in_progress']);
  await room.change(id, { start_time: new Date(Date.now() - 60_000).toISOString() });
  await lookAgain();
  expect((await theOneResult()).score).toBe(2);
});

it('arrives although another lesson has the same code in other letters', async () => {
  const { code, teacherId: teacher_id } = room.lesson;
  const add = async (title: string, classroom_code: string) => {
    const body = JSON.stringify({ title, classroom_code, teacher_id, question_pages: questionPages });
    return (await (await fetch('/api/lessons', { method: 'POST', body })).json()) as Row;
  };
  await add('Fractions', `${code}Q`);
  const { id, classroom_code, title } = await add('Decimals', `${code}q`);
  Object.assign(currentSession.lesson!, { id, classroom_code, title, code: `${code}Q` });
  await page.submitQuiz();
  const { results } = await (await fetch(`/api/results?lesson_id=${id}`)).json();
  expect(results).toMatchObject([{ status: 'completed', score: 2 }]);
});

it('waits for its lesson, where a key may have been mended, but not for ever', async () => {
  const send = window.fetch.bind(window);
  vi.spyOn(window, 'fetch').mockImplementation(async (input, init) =>
    String(input).startsWith('/api/lessons') ? new Response('', { status: 500 }) : send(input, init),
  );
  await page.submitQuiz();
  await sendUnsent();
  expect(text('cloud-save-warning')).toMatch(/^Not sent yet/);
  expect(await room.rows()).toEqual([]);
  const now = performance.now();
  vi.spyOn(performance, 'now').mockReturnValue(now + 120_000);
  await sendUnsent();
  expect((await theOneResult()).score).toBe(2);
});

it('is kept until progress that a closed page had sent can undo it no more', async () => {
  const { id } = await started();
  disturb(() => Promise.reject(new TypeError('Failed to fetch')));
  await page.submitQuiz();
  vi.restoreAllMocks();

  let lands: 'after a write' | 'now' | 'landed' = 'after a write';
  disturb(async (method, send) => {
    const reply = await send();
    if (method === 'PUT' && lands === 'after a write') lands = 'now';
    else if (lands === 'now') {
      lands = 'landed';
      await room.change(id, { status: 'in_progress', score: 0 });
    }
    return reply;
  });
  while (unsentResultOf(room.student.lrn, room.lesson.id)) await sendUnsent();
  expect(await theOneResult()).toMatchObject({ id, score: 2 });
});
