import { beforeEach, describe, expect, test, vi } from 'vitest';
import '../../core';
import '../../ui';
import { apiClient } from '../../core/api/client';
import { DEVICE_CHANNEL, post, postReset } from '../../core/device/channel';
import { page, publish } from '../../core/page';
import { getLocalAssessmentBackup } from '../../core/session/save-session';
import { currentSession, emptySession, replaceSession, type Session } from '../../core/session/session';
import { stopSession } from '../../core/session/stop-session';
import { storage } from '../../core/store';
import type { Row } from '../../domain/basics/wire';
import type { Question } from '../../domain/question-format/question';
import { readResult } from '../../domain/results/result';
import { settleAttempt } from '../../student/lesson/settle-attempt';
import { newClassroom } from '../../testing/classroom';
import { showScreen, until } from '../../testing/screen';
import '..';
import questions from '../questions/question-screen.html?markup';
import instructions from './instructions.html?markup';

const others = {
  isDemoSession: () => false,
  showPage: vi.fn(),
  showLanding: vi.fn(),
  showResults: vi.fn(),
  showStudentLoginError: vi.fn(),
  refuseStudent: vi.fn(),
  autoSubmitQuiz: vi.fn(),
  submitQuiz: vi.fn(),
  saveResultToSupabase: vi.fn(),
  closeStudentLogoutModal: vi.fn(),
};

/** A student on the lesson page, ready to take the assessment. */
async function signIn(): Promise<Session> {
  const question = { question: 'Which one?', options: ['This', 'That'], correctAnswer: 0 } as Question;
  const page = { pageNumber: 1, type: 'multiple-choice' as const, questions: [question, question, question] };
  const { student, lesson } = await newClassroom([page], { lifelineCredits: 3 });
  replaceSession({ ...emptySession(), student, lesson, assignedSet: 'SET 1', lifelineCredits: 3 });
  storage.results = [];
  return currentSession;
}

/** The same browser after a reload: what the session's copy keeps, and nothing else of the page. */
function reload(): Session {
  const { student, lesson, ...rest } = JSON.parse(JSON.stringify(currentSession)) as Session;
  stopSession();
  const { assessmentStarted, quizStartTime, currentAnswers, lockedAnswers, currentQuizPage, assignedSet } =
    rest;
  const kept = {
    assessmentStarted,
    quizStartTime,
    currentAnswers,
    lockedAnswers,
    currentQuizPage,
    assignedSet,
  };
  replaceSession({ ...emptySession(), student, lesson, ...kept });
  storage.results = [];
  return currentSession;
}

async function rowsOf({ student, lesson }: Session): Promise<Row[]> {
  const reply = await fetch(`/api/results?student_lrn=${student!.lrn}&lesson_id=${lesson!.id}`);
  return (await reply.json()).results;
}
const answersIn = (row: Row) => JSON.parse(row.answers);
const isSaved = () => until(() => !currentSession.isSavingProgress);

async function platform(path: string, body: object = {}): Promise<void> {
  await fetch(`/test/${path}`, {
    method: 'POST',
    body: JSON.stringify(body),
    headers: { 'Content-Type': 'application/json' },
  });
}

async function start(): Promise<Session> {
  const session = await signIn();
  await page.startAssessment();
  await isSaved();
  return session;
}

/** Another device goes on with the attempt, and this one has had time to notice. */
async function takeOver(session: Session, fields: Row = {}): Promise<void> {
  const [row] = await rowsOf(session);
  await apiClient.updateResult(row.id, { active_device_id: 'device_other', ...fields });
  page.deviceSync.lastClaimTime = 0;
}

beforeEach(async () => {
  await platform('usual');
  stopSession();
  vi.clearAllMocks();
  page.deviceSync.noteStudent();
  publish(others);
  localStorage.clear();
  sessionStorage.clear();
  const lessonPage = `<div id="student-lesson-page" class="page active">${questions}</div>`;
  showScreen(`${lessonPage}<div id="modal-overlay"></div>${instructions}`);
});

test('whom the platform has let in begins, though it writes Manila’s time as if it were Greenwich’s', async () => {
  const session = await signIn();
  const { code, teacherId: teacher_id } = session.lesson!;
  const start_date = new Date(Date.now() + 8 * 3_600_000 - 60_000).toISOString();
  session.lesson!.startDate = start_date;
  await apiClient.updateLesson(code, { teacher_id, start_date });
  await page.startAssessment();
  expect(others.refuseStudent).not.toHaveBeenCalled();
  expect(session.assessmentStarted).toBe(true);
});

describe('one attempt has one row', () => {
  test('also when the platform says that it stored one, and did not', async () => {
    vi.spyOn(apiClient, 'createResult').mockResolvedValueOnce({ success: true, id: 999_999 });
    const session = await start();
    expect(session.lesson!._resultId).toBeFalsy();
    await page.saveAssessmentProgress();
    const rows = await rowsOf(session);
    expect(rows.map(({ id }) => id)).toEqual([session.lesson!._resultId]);
  });

  test('from the start through every heartbeat', async () => {
    // A browser that is killed after a write must still know what has been sent.
    const keptAsSent = () => JSON.parse(localStorage.ovrana_session).currentSession.rowAnswers;
    const session = await start();
    expect(keptAsSent()).toEqual({});
    session.currentAnswers['question-0'] = '1';
    page.saveSession();
    await page.saveAssessmentProgress();
    const rows = await rowsOf(session);
    expect(rows).toHaveLength(1);
    expect(rows[0]).toMatchObject({ status: 'in_progress', quiz_timer: 30, assigned_set: 'SET 1' });
    expect(answersIn(rows[0])).toEqual({ 'question-0': '1' });
    expect(keptAsSent()).toEqual({ 'question-0': '1' });
  });

  test('when the reply to the start is lost, even if the platform would make a second one', async () => {
    await platform('switches', { mergeStarts: false });
    await platform('fault', { method: 'POST', path: '/api/results', as: 'lost' });
    const session = await start();
    await page.saveAssessmentProgress();
    expect(await rowsOf(session)).toHaveLength(1);
  });

  test('when the rows cannot be read: nothing is created on a guess', async () => {
    await platform('fault', { path: '/api/results', as: 'cut', times: 20 });
    const session = await start();
    await page.saveAssessmentProgress();
    await platform('usual');
    expect(await rowsOf(session)).toHaveLength(0);
    await page.saveAssessmentProgress();
    expect(await rowsOf(session)).toHaveLength(1);
  });

  test.each([{ results: null }, { success: true }])(
    'where the platform writes an empty list as %j',
    async json => {
      await platform('fault', { method: 'GET', path: '/api/results', status: 200, json, times: 9 });
      const session = await start();
      await platform('usual');
      expect(await rowsOf(session)).toHaveLength(1);
    },
  );

  test('after a teacher removed it while the questions are on the screen', async () => {
    const session = await start();
    const [{ id }] = await rowsOf(session);
    await apiClient.deleteResult(id);
    session.currentAnswers['question-0'] = '0';
    await page.saveAssessmentProgress();
    const rows = await rowsOf(session);
    expect(rows).toHaveLength(1);
    expect(rows[0].id).not.toBe(id);
    expect(answersIn(rows[0])).toEqual({ 'question-0': '0' });
  });

  test('after a reload without a line', async () => {
    const session = await start();
    session.currentAnswers['question-0'] = '1';
    const again = reload();
    await platform('fault', { path: '/api/results', as: 'html' });
    page.restoreAssessment();
    await isSaved();
    expect((await rowsOf(again)).map(answersIn), 'what could not be read is not written').toEqual([{}]);
    await page.saveAssessmentProgress();
    const rows = await rowsOf(again);
    expect(rows).toHaveLength(1);
    expect(answersIn(rows[0])).toEqual({ 'question-0': '1' });
  });
});

test('a heartbeat writes no row anew while the device finds out that it was reset', async () => {
  const [{ id }] = await rowsOf(await start());
  await apiClient.deleteResult(id);
  publish({ settleAttempt, loadLessonPage: vi.fn() });
  const session = reload();
  await platform('fault', { method: 'PUT', path: '/api/results', delay: 500 });
  const reading = page.deviceSync.checkForUpdates();
  await until(() => page.deviceSync.hasRead);
  await page.saveAssessmentProgress();
  await reading;
  expect(session.assessmentStarted).toBe(false);
  expect(await rowsOf(session)).toEqual([]);
});

test.each([400, 500])(
  'a row deleted during its attempt is written anew, also where its update is answered with %i',
  async status => {
    const session = await start();
    const [{ id }] = await rowsOf(session);
    const refused = { method: 'PUT', path: `/api/results?id=${id}`, status };
    session.currentAnswers = { 'question-0': '1' };
    await platform('fault', refused);
    await page.saveAssessmentProgress();
    expect(
      (await rowsOf(session)).map(row => row.id),
      'one that is there is not written twice',
    ).toEqual([id]);

    await apiClient.deleteResult(id);
    await platform('fault', refused);
    await page.saveAssessmentProgress();
    expect((await rowsOf(session)).map(answersIn)).toEqual([{ 'question-0': '1' }]);
  },
);

test('a reload comes back to the same page, answers, locks and time', async () => {
  const session = await start();
  session.currentAnswers = { 'question-0': '1' };
  session.lockedAnswers = { 0: true, 'question-0': true };
  session.currentQuizPage = 2;
  session.quizStartTime = Date.now() - 10 * 60_000;
  const [{ id }] = await rowsOf(session);
  await apiClient.updateResult(id, { start_time: new Date(session.quizStartTime).toISOString() });
  await page.saveAssessmentProgress();
  reload();
  page.restoreAssessment();
  await isSaved();
  expect(currentSession).toMatchObject({ currentQuizPage: 2, lockedAnswers: session.lockedAnswers });
  expect(document.getElementById('current-page-num')?.textContent).toBe('2');
  expect(document.getElementById('timer-display')?.textContent).toMatch(/^(20:00|19:5\d)$/);
});

test('a restore without a lesson leads to the sign-in', () => {
  replaceSession(emptySession());
  page.restoreAssessment();
  expect(others.refuseStudent).toHaveBeenCalledWith('');
});

describe('another device', () => {
  test('takes the attempt over: this one leaves after the second reading and writes nothing', async () => {
    const session = await start();
    const answers = JSON.stringify({ 'question-1': '1' });
    await takeOver(session, { answers });
    session.currentAnswers['question-0'] = '0';
    await page.saveAssessmentProgress();
    expect(currentSession).toBe(session);
    await page.deviceSync.checkForUpdates();
    expect(currentSession.student).toBeNull();
    expect(localStorage.getItem('ovrana_logged_out')).toBe('true');
    expect((await rowsOf(session))[0]).toMatchObject({ answers, active_device_id: 'device_other' });
    await until(() => others.showStudentLoginError.mock.calls.length);
    expect(others.showStudentLoginError).toHaveBeenCalledWith(
      expect.stringContaining('on another device'),
      true,
    );
  });

  test('has later answers: a page that comes back takes them and fills their gaps', async () => {
    const session = await start();
    session.currentAnswers = { 'question-0': '0', 'question-2': '1' };
    await takeOver(session, {
      answers: JSON.stringify({ 'question-0': '1', 'question-1': '1', 'question-2': ' ' }),
      current_page: 3,
      lifeline_credits: 0,
    });
    reload();
    page.restoreAssessment();
    await isSaved();
    const answers = { 'question-0': '1', 'question-1': '1', 'question-2': '1' };
    expect(currentSession).toMatchObject({ currentAnswers: answers, currentQuizPage: 3, lifelineCredits: 0 });
    const [row] = await rowsOf(currentSession);
    expect(answersIn(row)).toEqual(answers);
    expect(row).toMatchObject({ active_device_id: page.getUniqueDeviceId(), device_switch_count: 1 });
  });

  test('is at work on it: a page that was only opened waits for a press', async () => {
    const session = await start();
    await takeOver(session, { time_taken: 0, answers: JSON.stringify({ 'question-0': '1' }) });
    reload();
    page.deviceSync.isUntouched = true;
    page.restoreAssessment();
    await isSaved();
    await page.saveAssessmentProgress();
    expect(await rowsOf(session)).toMatchObject([{ active_device_id: 'device_other' }]);
    document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    await page.saveAssessmentProgress();
    expect(await rowsOf(session)).toMatchObject([{ active_device_id: page.getUniqueDeviceId() }]);
    expect(currentSession.currentAnswers).toEqual({ 'question-0': '1' });
  });

  test('has begun it: Start goes on with it', async () => {
    const session = await start();
    session.currentAnswers = { 'question-0': '1' };
    await page.saveAssessmentProgress();
    await takeOver(session);
    const { student, lesson } = reload();
    replaceSession({ ...emptySession(), student, lesson: { ...lesson!, _resultId: null } });
    await page.startAssessment();
    await isSaved();
    expect(currentSession.currentAnswers).toEqual({ 'question-0': '1' });
    expect(currentSession.quizStartTime).toBe(session.quizStartTime);
    expect(await rowsOf(session)).toHaveLength(1);
  });

  test('has begun it since the sign-in, which Start could not read: its answers stand', async () => {
    const session = await start();
    session.currentAnswers = { 'question-0': '1' };
    await page.saveAssessmentProgress();
    await takeOver(session);
    const { student, lesson } = reload();
    replaceSession({ ...emptySession(), student, lesson: { ...lesson!, _resultId: null } });
    page.deviceSync.noteReading();
    await platform('fault', { path: '/api/results', as: 'cut' });
    await page.startAssessment();
    await isSaved();
    await page.saveAssessmentProgress();
    expect(currentSession.currentAnswers).toEqual({ 'question-0': '1' });
    expect((await rowsOf(session)).map(answersIn)).toEqual([{ 'question-0': '1' }]);
  });

  describe('has begun it while this one had no line', () => {
    async function beginOnBoth(): Promise<Session> {
      await platform('fault', { path: '/api/results', as: 'cut', times: 1000 });
      const session = await start();
      session.currentAnswers = { 'question-0': '0', 'question-2': '1' };
      await platform('usual');
      const { student, lesson } = session;
      await apiClient.createResult({
        lesson_id: lesson!.id,
        student_lrn: student!.lrn,
        teacher_id: student!.teacherId,
        status: 'in_progress',
        start_time: new Date().toISOString(),
        answers: JSON.stringify({ 'question-0': '1' }),
        active_device_id: 'device_other',
      });
      return session;
    }

    test('and keeps it while nobody is at this one, whose own answers stay here', async () => {
      const session = await beginOnBoth();
      const [row] = await rowsOf(session);
      await page.saveAssessmentProgress();
      await page.deviceSync.checkForUpdates();
      expect(currentSession.student).toBeNull();
      expect(await rowsOf(session)).toEqual([row]);
      const kept = getLocalAssessmentBackup(session.student!.lrn, session.lesson!.code);
      expect(kept?.currentAnswers).toEqual(session.currentAnswers);
    });

    test('and gives it up to a student who goes on here', async () => {
      const session = await beginOnBoth();
      document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }));
      await page.saveAssessmentProgress();
      expect(currentSession.currentAnswers).toEqual({ 'question-0': '1', 'question-2': '1' });
      expect(await rowsOf(session)).toMatchObject([{ active_device_id: page.getUniqueDeviceId() }]);
    });
  });

  test('has handed it in: its result is shown here, and the row stays completed', async () => {
    const session = await start();
    const submitted_at = new Date(Date.now() + 6000).toISOString();
    await takeOver(session, { status: 'completed', score: 2, submitted_at });
    await page.saveAssessmentProgress();
    await until(() => others.showResults.mock.calls.length);
    expect(others.showResults.mock.lastCall?.[0]).toMatchObject({ status: 'completed', score: 2 });
    expect((await rowsOf(session))[0].status).toBe('completed');
    expect(currentSession).toMatchObject({ assessmentStarted: false, showingResults: true });
  });
});

describe('a submission has the last word', () => {
  test('over a heartbeat that was still reading', async () => {
    const session = await start();
    const [{ id }] = await rowsOf(session);
    await platform('fault', { path: '/api/results', delay: 300 });
    const beat = page.saveAssessmentProgress();
    session.isSubmitting = true;
    await page.waitForProgress();
    await apiClient.updateResult(id, { status: 'completed' });
    await beat;
    expect((await rowsOf(session))[0].status).toBe('completed');
  });

  test('over a heartbeat that was already writing', async () => {
    const session = await start();
    const [{ id }] = await rowsOf(session);
    await platform('fault', { method: 'PUT', path: '/api/results', delay: 500 });
    void page.saveAssessmentProgress();
    await new Promise(done => setTimeout(done, 250));
    session.isSubmitting = true;
    await page.waitForProgress();
    await apiClient.updateResult(id, { status: 'completed' });
    await new Promise(done => setTimeout(done, 500));
    expect((await rowsOf(session))[0].status).toBe('completed');
  });
});

test('a second tab takes over from the first, which leaves store and row alone', async () => {
  const session = await start();
  page.saveSession();
  const opened = {
    type: 'attempt_opened' as const,
    studentLrn: session.student?.lrn,
    lessonId: session.lesson?.id,
  };
  post({ ...opened, openedAt: Date.now() - 60_000 }, DEVICE_CHANNEL);
  await new Promise(done => setTimeout(done, 100));
  expect(currentSession).toBe(session);

  others.showPage.mockImplementationOnce(() => page.saveSession());
  post({ ...opened, openedAt: Date.now() + 1 }, DEVICE_CHANNEL);
  await until(() => others.showStudentLoginError.mock.calls.length);
  expect(others.showStudentLoginError).toHaveBeenCalledWith('This assessment is open in another tab.', true);
  expect(currentSession.student).toBeNull();
  expect(sessionStorage.length).toBe(0);
  expect(localStorage.getItem('ovrana_assessment_backup')).toContain(session.student?.lrn);
  expect(localStorage.getItem('ovrana_logged_out')).toBeNull();
});

describe('an attempt whose time ran out while the page was closed', () => {
  const settleAttempt = vi.fn();
  const loadLessonPage = vi.fn();
  beforeEach(async () => {
    publish({ settleAttempt, loadLessonPage });
    const quizStartTime = Date.now() - 31 * 60_000;
    Object.assign(await signIn(), { assessmentStarted: true, quizStartTime });
  });

  test('is handed in once the platform knows no better', async () => {
    settleAttempt.mockImplementation(async () => page.deviceSync.noteReading());
    await Promise.all([page.autoSubmitQuiz(), page.autoSubmitQuiz()]);
    expect(settleAttempt).toHaveBeenCalledOnce();
    expect(others.autoSubmitQuiz).toHaveBeenCalled();
    expect(loadLessonPage).not.toHaveBeenCalled();
  });

  test('is asked for again until the platform has answered', async () => {
    settleAttempt.mockRejectedValueOnce(new Error('No reply')).mockResolvedValueOnce(undefined);
    settleAttempt.mockImplementation(async () => {
      page.deviceSync.noteReading();
      currentSession.assessmentStarted = false;
    });
    await page.autoSubmitQuiz();
    expect(settleAttempt).toHaveBeenCalledTimes(3);
    expect(others.autoSubmitQuiz).not.toHaveBeenCalled();
  });

  test('is handed in by its own clock on a phone that knows itself offline', async () => {
    settleAttempt.mockResolvedValue(undefined);
    const line = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    await page.autoSubmitQuiz();
    line.mockRestore();
    expect(others.autoSubmitQuiz).toHaveBeenCalledOnce();
  });

  test('is left alone when the teacher took it back', async () => {
    settleAttempt.mockImplementation(async () => {
      page.deviceSync.noteReading();
      currentSession.assessmentStarted = false;
    });
    await page.autoSubmitQuiz();
    expect(others.autoSubmitQuiz).not.toHaveBeenCalled();
    expect(loadLessonPage).toHaveBeenCalledOnce();
  });
});

describe('the time ends while the questions are on the screen', () => {
  async function answerUntilTheEnd(): Promise<Session> {
    publish({ settleAttempt, loadLessonPage: vi.fn() });
    const session = await start();
    session.currentAnswers['question-0'] = '1';
    session.quizStartTime = Date.now() - 1_801_000;
    const [{ id }] = await rowsOf(session);
    await apiClient.updateResult(id, { start_time: new Date(session.quizStartTime).toISOString() });
    await page.saveAssessmentProgress();
    expect(page.deviceSync.hasJustRead).toBe(true);
    return session;
  }

  test.each(['read', 'failed'])(
    'more time goes on, given in the last minute, when the first reading %s',
    async as => {
      const { lesson } = await answerUntilTheEnd();
      await apiClient.updateLesson(lesson!.code, { teacher_id: lesson!.teacherId, quiz_timer: 40 });
      if (as === 'failed') await platform('fault', { path: '/api/lessons', status: 500 });
      await page.autoSubmitQuiz();
      expect(others.autoSubmitQuiz).not.toHaveBeenCalled();
      expect(document.getElementById('timer-display')?.textContent).toMatch(/^(10:00|09:5\d)$/);
    },
  );

  test.each([
    ['opens the lesson afresh', '1', false],
    ['is handed in with a newer answer', '0', true],
  ])('an attempt that was reset meanwhile %s', async (_, answer, isHandedIn) => {
    const session = await answerUntilTheEnd();
    const [{ id }] = await rowsOf(session);
    await apiClient.deleteResult(id);
    session.currentAnswers['question-0'] = answer;
    await page.autoSubmitQuiz();
    expect(others.autoSubmitQuiz).toHaveBeenCalledTimes(Number(isHandedIn));
    expect(session.assessmentStarted).toBe(isHandedIn);
    expect(await rowsOf(session)).toEqual([]);
  });
});

test.each([
  ['opens the lesson afresh', '1', false],
  ['is handed in with an answer given since', '0', true],
])(
  'when the time ends, an attempt reset while its reloaded page had no line %s',
  async (_, answer, isHandedIn) => {
    const loadLessonPage = vi.fn();
    publish({ settleAttempt, loadLessonPage });
    (await start()).currentAnswers['question-0'] = '1';
    await page.saveAssessmentProgress();
    const session = reload();
    const [{ id }] = await rowsOf(session);
    await platform('fault', { path: '/api/results', as: 'html', times: 9 });
    page.restoreAssessment();
    await isSaved();
    await platform('usual');
    session.lesson!._resultId = id;
    await apiClient.deleteResult(id);
    session.currentAnswers['question-0'] = answer;
    session.quizStartTime = Date.now() - 1_801_000;
    await page.autoSubmitQuiz();
    expect(others.autoSubmitQuiz).toHaveBeenCalledTimes(Number(isHandedIn));
    expect(session.assessmentStarted).toBe(isHandedIn);
    expect(loadLessonPage.mock.calls.length > 0).toBe(!isHandedIn);
    expect(document.getElementById('timer-display')?.textContent).not.toBe('No Limit');
  },
);

test('what a device asked before it slept does not pass for news when the time is over', async () => {
  const results = await rowsOf(await start());
  const { now } = Date;
  vi.spyOn(apiClient, 'request').mockImplementationOnce(async () => {
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 600_000);
    return { results };
  });
  expect(await page.deviceSync.checkForUpdates()).toBe('here');
  expect(page.deviceSync.hasJustRead).toBe(false);
  vi.mocked(Date.now).mockRestore();
});

test("a teacher's reset sends a student back to the sign-in, but never out of the questions", async () => {
  const session = await start();
  const told = vi.spyOn(window, 'alert').mockImplementation(() => {});
  const reset = async () => {
    postReset({ studentLrn: ` ${session.student!.lrn.toUpperCase()} `, resultId: 1 });
    await new Promise(done => setTimeout(done, 100));
  };
  await reset();
  expect(currentSession).toBe(session);

  session.assessmentStarted = false;
  document.body.classList.remove('in-assessment');
  document.getElementById('assessment-section')!.hidden = true;
  await reset();
  expect(currentSession.student).toBeNull();
  expect(told).toHaveBeenCalledOnce();
  expect(others.showPage).toHaveBeenCalledWith('student-login-page');
});

describe('a cloud row is taken as it is', () => {
  test.each<[string, Row, Partial<Session>]>([
    [
      'without locks, what was answered is final',
      { answers: '{"question-3":"B","q_4":"x"}' },
      { lockedAnswers: { 3: true, 'question-3': true } },
    ],
    [
      'with locks, a half-typed answer stays open',
      { answers: '{"question-0":"B","question-1":"so fa"}', locked_answers: '{"question-0":true}' },
      { lockedAnswers: { 'question-0': true } },
    ],
    [
      'before any answer is set, the first one stays open too',
      { answers: '{"question-0":"Rain fa"}', locked_answers: '{}' },
      { lockedAnswers: {} },
    ],
    [
      'with unreadable locks, nothing is final',
      { answers: '{"question-0":"B"}', locked_answers: '{' },
      { lockedAnswers: {} },
    ],
    [
      'with a graded list',
      { answers: [{ selected: 'B' }, { selected: 'No answer' }, { selected: 'C' }], assigned_set: 'SET 4' },
      { currentAnswers: { 'question-0': 'B', 'question-2': 'C' }, assignedSet: 'SET 4' },
    ],
    [
      'with a start in plain UTC',
      { start_time: '2025-03-04 05:06:07' },
      { quizStartTime: Date.UTC(2025, 2, 4, 5, 6, 7) },
    ],
  ])('%s', async (_, row, expected) => {
    await signIn();
    void page.takeCloudRow(
      readResult({ id: 1, status: 'in_progress', start_time: '2025-03-04T05:00:00Z', ...row }),
    );
    expect(currentSession).toMatchObject({ assessmentStarted: true, lifelineCredits: 3, ...expected });
    // An empty map would match any other.
    if (expected.lockedAnswers) expect(currentSession.lockedAnswers).toEqual(expected.lockedAnswers);
  });
});

test('Cancel still holds while Start asks the platform', async () => {
  await signIn();
  page.showAssessmentInstructions();
  const started = page.startAssessment();
  page.closeAssessmentInstructions();
  await started;
  expect(currentSession.assessmentStarted).toBe(false);
});

test('the rules must be confirmed, each time anew', async () => {
  await signIn();
  page.showAssessmentInstructions();
  const box = document.getElementById('ai-ack-checkbox') as HTMLInputElement;
  const button = document.getElementById('modal-start-assessment-btn') as HTMLButtonElement;
  expect(document.getElementById('quiz-pages-count')?.textContent).toBe('3');
  expect(button.disabled).toBe(true);
  box.checked = true;
  page.toggleAssessmentAck();
  expect(button.disabled).toBe(false);
  expect(button.textContent).toContain('Start Assessment');
  page.closeAssessmentInstructions();
  currentSession.lesson!.quizTimer = 0;
  page.showAssessmentInstructions();
  expect([box.checked, button.disabled]).toEqual([false, true]);
  expect(document.getElementById('quiz-time-display')?.textContent).toBe('No limit');
});

test('the rules name the dark screen only where the browser refuses to keep it on', async () => {
  const request = vi.spyOn(navigator.wakeLock, 'request');
  const rule = () => document.getElementById('dark-screen-rule')!;
  await signIn();
  request.mockRejectedValue(new DOMException('Battery saver', 'NotAllowedError'));
  page.showAssessmentInstructions();
  await until(() => !rule().hidden);
  request.mockResolvedValue({ release: async () => {} } as WakeLockSentinel);
  page.showAssessmentInstructions();
  await until(() => rule().hidden);
});

test.for([
  [0, true],
  [2, true],
  [1, false],
] as const)(
  'a clock that is set forward ends no attempt, nor takes time away, after %i failed readings, online: %s',
  async ([times, isOnline]) => {
    const session = await start();
    const now = Date.now.bind(Date);
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 3_600_000);
    if (times) await platform('fault', { method: 'GET', path: '/api/results', as: 'cut', times });
    const line = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
    await page.autoSubmitQuiz();
    line.mockRestore();
    expect(others.autoSubmitQuiz).not.toHaveBeenCalled();
    expect(document.getElementById('timer-display')?.textContent).toMatch(/^(30:00|29:5\d)$/);
    await page.saveAssessmentProgress();
    const [{ start_time }] = await rowsOf(session);
    expect(Math.abs(Date.parse(start_time) - now())).toBeLessThan(10_000);
    vi.restoreAllMocks();
  },
);

test('a phone whose clock has begun anew in 1970 gives the time that the row tells, and no more', async () => {
  const session = await start();
  const [{ id }] = await rowsOf(session);
  const now = Date.now.bind(Date);
  const began = now();
  await apiClient.updateResult(id, { start_time: new Date(began - 1_200_000).toISOString() });
  vi.spyOn(Date, 'now').mockImplementation(() => now() - began + 300_000);
  await page.saveAssessmentProgress();
  expect(document.getElementById('timer-display')?.textContent).toMatch(/^(10:0|09:5)\d$/);
  vi.restoreAllMocks();
});
