/*
 * Takes a running attempt through submitQuiz and checks both ends: the row that the platform holds
 * afterwards, and what the student reads on the screen. Each attempt test starts from the page and
 * session that testing.ts sets up, then changes the rows, the session or the replies of the
 * network before it submits. theOneResult fails unless exactly one row is left and it is
 * completed, so duplicates and unfinished rows show up everywhere. The last test stands apart: it
 * steps a fake clock past the notice of a sync bug.
 */
import { describe, expect, it, vi } from 'vitest';
import { getUniqueDeviceId } from '../../core/device/browser-storage';
import { sendUnsent } from '../../core/outbox/outbox';
import { unsentResultOf } from '../../core/outbox/unsent-result';
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { studentPages } from '../../domain/attempts/question-sets';
import { find, until } from '../../testing/screen';
import type { SyncBugReport } from './sync-bug';
import { aMinute, beginAttempt, disturb, room, started, text, theOneResult } from './testing';

describe('an attempt becomes one completed result', () => {
  it('over its own row, with what was typed last, and leaves nothing on the device', async () => {
    const { id } = await started();
    // The second call finds isSubmitting set by the first, which does so before it waits for
    // anything, and returns without grading.
    await Promise.all([page.submitQuiz(), page.submitQuiz()]);
    // The stored answers are '0' and '0', of which the first is right, and the field still holds '
    // fraction. ', which counts as right once it is taken from the screen: 2 of 3. The time is 61
    // s, and aMinute accepts what is less than 5 s away from 65.
    expect(await theOneResult()).toMatchObject({ id, score: 2, total_questions: 3, time_taken: aMinute });
    expect(currentSession.completedResult).toMatchObject({ id, timeTaken: aMinute });
    expect(text('score-text')).toBe('2 out of 3 correct');
    expect(text('cloud-save-warning')).toBe('Your teacher has your answers.');
    // Saving again after the end must not bring the attempt back to the disk; the two checks of
    // keys below would find it.
    page.saveSession();
    expect(Object.keys(localStorage)).toEqual(['ovrana_device_id']);
    expect(Object.keys(sessionStorage)).toEqual([]);
  });

  it('with what another device has answered since', async () => {
    // This row holds the right answer to question-1, where the session has a wrong one. Only an
    // attempt that is merged with the row and graded again can reach 3.
    await room.write({ status: 'in_progress', answers: '{"question-1":"1"}' });
    await page.submitQuiz();
    expect((await theOneResult()).score).toBe(3);
    expect(text('score-text')).toBe('3 out of 3 correct');
  });

  it('when the time runs out: the score is shown before anything is sent', async () => {
    await started();
    let seen = '';
    disturb((method, send) => {
      // Keeps what the screen showed at the first PUT only, since the notice changes as the
      // sending goes on.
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
  // Each fault replaces or spoils replies to requests for results alone; other requests go
  // through. In the first case the write does arrive and only its reply is lost, so sending it
  // again must not make a second row.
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
    // Whether the result still waits depends on the fault, so it is read from the outbox, and the
    // notice has to agree with it.
    const isWaiting = Boolean(unsentResultOf(room.student.lrn, room.lesson.id));
    expect(text('cloud-save-warning')).toMatch(isWaiting ? /^Not sent yet/ : /^Your teacher has/);
    // Ends the fault, and with it the shortened timers of testing.ts: a wait of 3 s that starts
    // after this line takes its full time.
    vi.restoreAllMocks();
    await sendUnsent();
    await until(() => /^✅ Automatically Synced|^Your teacher has/.test(text('cloud-save-warning')));
    expect(await theOneResult()).toMatchObject({ score: 2, assigned_set: 'SET 1', time_taken: aMinute });
  });

  it('while the reply to it never ends, the student reads the score, and where the answers are', async () => {
    await started();
    // The reply has a status and a first byte, but its body never closes. The fetch itself
    // succeeds, and whoever reads the body waits for ever.
    const stalled = new Response(
      new ReadableStream({ start: stream => stream.enqueue(new Uint8Array([123])) }),
    );
    disturb((method, send) => (method === 'PUT' ? Promise.resolve(stalled) : send()));
    // Not awaited, because the save hangs on that body. The result appears through the 5 s timer
    // in submitQuiz, which the limit of 6000 below leaves time for.
    void page.submitQuiz();
    await until(() => text('score-text'), 6000);
    expect(text('score-text')).toBe('2 out of 3 correct');
    expect(text('cloud-save-warning')).toMatch(/^Sending your answers to your teacher….*safe on this device/);
  });

  it('although a write of progress lands after it', async () => {
    const { id } = await started();
    // Happens once only. If every PUT were followed by the late write, the row could never stay
    // completed.
    let late = true;
    disturb(async (method, send) => {
      const reply = await send();
      if (method === 'PUT' && late) {
        late = false;
        // Puts the row back in progress, with one answer and no score, before the page has the
        // reply to its own write. The page must notice this and write the completed row again to
        // pass.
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
  // Looks through SET 2 to SET 20 for the first one that opens with another question than the
  // lesson does. In such a set the positions differ, so grading in the lesson's order would match
  // answers to the wrong questions.
  const assignedSet = sets.find(set => questionsOf(set)[0].question !== 'Half of 4?')!;
  // Answers are stored by position in the student's set, as text: a correctAnswer of 0 becomes
  // '0'. Identification questions have an answer instead.
  const rightAnswers = questionsOf(assignedSet).map(({ answer, correctAnswer }, i) => [
    `question-${i}`,
    `${answer ?? correctAnswer}`,
  ]);
  // 48 hours ago, far beyond the lesson's limit, so that timeTaken has to cut it down to quizTimer
  // times 60.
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
  // Ties the lesson in the session to the row of this attempt, so that the completed row written
  // next isn't taken for it.
  currentSession.lesson!._resultId = id;
  await room.write({ ...old, answers: '[]', score: 0 });
  await page.saveAssessmentProgress();
  // Progress must still reach the attempt's own row although a completed one has come in since.
  expect((await room.rows()).find(row => row.id === id)!.answers).toContain('question-1');
  await page.submitQuiz();
  expect(await theOneResult()).toMatchObject({ id, score: 2 });
  expect(text('score-text')).toBe('2 out of 3 correct');
});

describe('a result that was there before', () => {
  const graded = (answer: object) => JSON.stringify([{ isCorrect: true, question: 'Half of 4?', ...answer }]);
  // The two cases differ in submission_mode alone. Without it the earlier result stands, 1 out of
  // 1; with 'timer' the attempt is handed in over it, 2 out of 3.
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
    await beginAttempt([{ pageNumber: 1, type: 'essay', questions }]);
    const [same, longer] = ['It rains.', 'The sun warms the sea.'];
    currentSession.currentAnswers = { 'question-0': same, 'question-1': longer };
    // The scored row has the first essay word for word, but only the first nine characters of the
    // second, 'The sun w'. Both were given 8 points, and only the first score may be carried over.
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
    // 8 of 10 points are worth 0.8 of one question. The screen shows that fraction, while the row
    // holds the whole number 1.
    expect(result.score).toBe(1);
    expect(text('score-text')).toBe('0.8 out of 2 correct (essay pending review)');
  });
});

it('the notice of a sync bug begins to fade after 15 s, and is gone 300 ms later', () => {
  // Has to come before the notice is shown, or its timer would run on the real clock.
  vi.useFakeTimers();
  const report = { studentName: 'Ana Cruz', lessonTitle: 'Fractions', score: '2/3 (67%)' } as SyncBugReport;
  page.showTeacherSyncBugNotification(report);
  const card = find('.sync-bug');
  // The steps add up, so the order of the calls matters: they look at 14,999, 15,000, 15,299 and
  // 15,300 ms.
  const stateAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return [card.isConnected, card.classList.contains('leaving')];
  };
  expect([stateAfter(14_999), stateAfter(1), stateAfter(299), stateAfter(1)]).toEqual([
    [true, false],
    [true, true],
    [true, true],
    [false, true],
  ]);
  vi.useRealTimers();
});
