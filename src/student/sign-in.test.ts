/*
 * Tests signing in, coming back to an attempt and logging out, with the real screens and a
 * classroom on the test platform. `beforeEach` gives every test empty storage and a new room.
 * `running` writes the platform's row of an attempt and `leaveAttempt` what the device keeps of
 * it; a test sets up one or both before `signIn` or `page.restoreSession` brings them together.
 * The outcome is then read from the screen, from `currentSession` and from the room's rows.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import markup from '../pages/classroom/screens.html?markup';
import { planFault } from '../testing/platform';
import { isVisible } from '../testing/screen';
import { byId } from '../ui/elements';
import '../core';
import '../navigation';
import '../pages/classroom/student-bundle';
import { apiClient } from '../core/api/client';
import { getUniqueDeviceId } from '../core/device/browser-storage';
import { KEYS, progressKey } from '../core/device/storage-keys';
import { keepUnsent } from '../core/outbox/outbox';
import { UNSENT_RESULT, unsentResultId } from '../core/outbox/unsent-result';
import { page } from '../core/page';
import { currentSession, emptySession, replaceSession } from '../core/session/session';
import { storage } from '../core/store';
import { teachersUsername } from '../domain/people/username';
import type { QuestionPage } from '../domain/question-format/question';
import { startUp } from '../navigation/start-up';
import { newClassroom } from '../testing/classroom';
import { showScreen, until } from '../testing/screen';

/**
 * The index doubles as the key: option 0, "2", is right for half of 4, and option 1, "3", for half
 * of 6. Answers of "0" and "1" therefore score 2.
 */
const questionPages = ['Half of 4?', 'Half of 6?'].map((question, index) => ({
  pageNumber: index + 1,
  type: 'multiple-choice',
  questions: [{ type: 'multiple-choice', question, options: ['2', '3'], correctAnswer: index }],
})) as QuestionPage[];

type Classroom = Awaited<ReturnType<typeof newClassroom>>;
let room: Classroom;

const shown = () => document.querySelector('.page.active')?.id;
/**
 * A hidden message counts as none, even if its text is still in the element.
 */
const message = () => (isVisible('student-login-error') ? byId('student-login-error').textContent : '');
const yesterday = () => new Date(Date.now() - 86_400_000).toISOString();
const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();

/**
 * Changes the lesson on the platform alone. `room.lesson` and a session that is already open keep
 * the old fields until the lesson is read again.
 */
async function changeLesson(fields: object): Promise<void> {
  const body = JSON.stringify({ teacher_id: room.lesson.teacherId, ...fields });
  const headers = { 'Content-Type': 'application/json' };
  await fetch(`/api/lessons?code=${room.lesson.code}`, { method: 'PUT', body, headers });
}

/**
 * Passing `undefined` picks the room's own code or username, so a test can spoil just one of the
 * two.
 */
async function signIn(code = room.lesson.code, username = room.student.lrn): Promise<void> {
  (byId('classroom-code') as HTMLInputElement).value = code;
  (byId('student-lrn') as HTMLInputElement).value = username;
  await page.studentLogin();
}

/** What this device keeps of an attempt, as a page that was closed in the middle of it leaves it. */
function leaveAttempt(resultId: unknown, answers: Record<string, string>, { minutes = 5 } = {}): void {
  const { student } = room;
  // `page.saveSession` writes the current session, so the attempt has to be the current one for a
  // moment.
  replaceSession({
    ...emptySession(),
    student,
    lesson: { ...room.lesson, _resultId: resultId as number },
    assessmentStarted: true,
    quizStartTime: Date.parse(minutesAgo(minutes)),
    assignedSet: 'SET 1',
    currentAnswers: answers,
    currentQuizPage: 2,
  });
  page.saveSession();
  // The memory and `sessionStorage` are emptied as with a closed tab; what a test finds later can
  // only come from `localStorage` or the platform.
  replaceSession(emptySession());
  sessionStorage.clear();
}

/**
 * The answer in this row, option 1 for the first question, is a wrong one, so it can be told from
 * the "0" that tests leave on the device. Without `active_device_id` among the fields, the row
 * isn't marked as this device's.
 */
const running = (fields: object = {}) =>
  room.write({
    status: 'in_progress',
    start_time: minutesAgo(5),
    assigned_set: 'SET 1',
    answers: '{"question-0":"1"}',
    ...fields,
  });

beforeEach(async () => {
  // Runs before the storage is cleared, so that whatever it leaves there goes as well.
  page.clearStudentSession?.(false);
  localStorage.clear();
  sessionStorage.clear();
  showScreen(markup);
  room = await newClassroom(questionPages);
});

it('where an attempt has gone on is said until somebody signs in', async () => {
  // The fake clock has to be in place before the messages are shown, or their timers would run on
  // the real one.
  vi.useFakeTimers();
  const isShown = () => byId('student-login-error').classList.contains('show');
  // `false` is an ordinary error, which is gone after a minute; `true` says that the attempt is
  // open elsewhere, and that has to stay.
  const stays = [false, true].map(isElsewhere => {
    page.showStudentLoginError(isElsewhere ? 'Open in another tab.' : 'Please check the code.', isElsewhere);
    vi.advanceTimersByTime(60_000);
    return isShown();
  });
  expect(stays).toEqual([false, true]);
  const notice = 'Your assessment was resumed on another device.';
  // With a notice kept, an ordinary error may cover it only for a while: after a minute the notice
  // is back.
  sessionStorage.setItem(KEYS.signInNotice, notice);
  page.showStudentLoginError('Please check the code.');
  vi.advanceTimersByTime(60_000);
  // The sign-ins below wait for real replies and need the real clock.
  vi.useRealTimers();
  expect(byId('student-login-error').textContent).toBe(notice);
  // Neither a refused sign-in nor a fresh login page may lose the notice. Only the sign-in that
  // succeeds removes it, from the screen and from storage.
  await signIn('WRONG1');
  page.showStudentLogin();
  await vi.waitFor(() => expect(byId('student-login-error').textContent).toBe(notice));
  await signIn();
  expect(isShown()).toBe(false);
  expect(sessionStorage.getItem(KEYS.signInNotice)).toBeNull();
});

describe('signing in', () => {
  it('opens the lesson for a code and a username as students type them', async () => {
    // A code such as ABC123 is entered as “abc 123” in curly quotes, followed by a zero-width
    // space, a full stop and a line break.
    await signIn(
      ` “${room.lesson.code.toLowerCase().replace(/^(...)/, '$1 ')}”\u200b. \n`,
      ` ${room.student.lrn} `,
    );
    expect([shown(), byId('lesson-title').textContent]).toEqual(['student-lesson-page', 'Fractions']);
    expect(byId('student-name-display').textContent).toBe('Juan Dela Cruz');
    expect(byId('lesson-status').textContent).toBe('Ready for Assessment');
    expect(isVisible('document-take-assessment-btn')).toBe(true);
    expect(byId('loading-overlay').classList.contains('active')).toBe(false);
    expect((byId('student-lrn') as HTMLInputElement).value).toBe('');
  });

  // The expected values are functions because this table is built before `beforeEach` has made a
  // room.
  it.each([
    ['LASTWEEK', () => room.lesson.code],
    ['', () => ''],
  ])(
    'leaves in place of the code that a link had filled in, %j, the one that was entered',
    async (linked, left) => {
      // Resetting a form brings back `defaultValue`, so a code from an old link would return in
      // place of the one that worked.
      const code = byId<HTMLInputElement>('classroom-code');
      code.defaultValue = linked;
      await signIn();
      expect(code.value).toBe(left());
    },
  );

  it.each([
    ['a blank field', '  ', undefined, 'Please enter both lesson code and username.'],
    ['a wrong code', 'NOSUCH', undefined, 'There is no lesson with this code. Please check the lesson code.'],
    [
      'an unknown student',
      undefined,
      'nobody',
      'This username is not registered yet. Please contact your teacher.',
    ],
  ])('says what is wrong with %s', async (_case, code, username, reason) => {
    await signIn(code, username);
    await until(() => message() === reason);
    expect([shown(), currentSession.student]).toEqual(['student-login-page', null]);
  });

  // The first loses its hyphen and its space and becomes twelve digits; the second keeps its
  // hyphen, which belongs to the username.
  it.each([
    ['1365-1540 0001', '136515400001'],
    ['2026-0001', '2026-0001'],
  ])('takes the username %s for %s', async (written, username) => {
    // The spy has no reply of its own, so the call still goes through and only its arguments are
    // recorded.
    const ask = vi.spyOn(apiClient, 'validateStudentAccess');
    await signIn(undefined, written);
    expect(ask).toHaveBeenCalledWith(room.lesson.code, username);
  });

  it('tells a lab code apart, and leads to the Laboratory', async () => {
    const code = `lab${room.student.teacherId}`;
    const lab = { teacher_id: room.student.teacherId, topic_id: 'av-capcut', code };
    await fetch('/api/lab-codes', { method: 'POST', body: JSON.stringify(lab) });
    await signIn(code);
    await until(() => message()?.includes(`"${code}" is a lab code.`));
    expect(document.querySelector<HTMLAnchorElement>('#student-login-error a')?.search).toBe(
      '?tab=laboratory',
    );
  });

  it('refuses a draft, also right after another message', async () => {
    await changeLesson({ status: 'draft' });
    // Leaves another message on the screen first, so the wait below ends only when the draft's own
    // message has replaced it.
    await signIn('NOSUCH');
    await signIn();
    await until(() => message() === 'Invalid lesson code or lesson not published yet');
  });

  it.each([
    ['the line is down', () => Promise.reject(new TypeError('Failed to fetch'))],
    ['the server fails', async () => Response.json({ error: 'Service unavailable' }, { status: 503 })],
  ])('does not blame the code alone when %s', async (_case, reply) => {
    vi.spyOn(window, 'fetch').mockImplementation(reply);
    await signIn();
    // The toast and the message are already on the page, so the real `fetch` can come back before
    // they are read.
    vi.restoreAllMocks();
    expect(message()).toBe('Failed to fetch lesson. Please check the lesson code.');
    expect(document.querySelector('.toast')?.textContent).toContain('Your code may be right');
    expect(byId('student-login-form').querySelector<HTMLButtonElement>('[type=submit]')!.disabled).toBe(
      false,
    );
  });

  it('closes an ended lesson to whoever has not begun it', async () => {
    await changeLesson({ end_date: yesterday() });
    await signIn();
    expect(shown()).toBe('student-login-page');
    expect(message()).toContain('This lesson has expired.');
    // A refusal because of the date also leaves the student marked as logged out, and no row is
    // written.
    expect(localStorage.getItem('ovrana_logged_out')).toBe('true');
    expect(await room.rows()).toEqual([]);
  });

  it.each(['on this device', 'on another device'])(
    'goes on with what was begun %s before the end',
    async where => {
      // The row comes first, because the device has to keep its id.
      const { id } = await running();
      if (where === 'on this device') {
        leaveAttempt(id, { 'question-0': '1' });
        // Marks the row as this device's. In the other case nothing is left here, and the same
        // answer has to come from the platform's row.
        await room.change(id, { active_device_id: getUniqueDeviceId() });
      }
      await changeLesson({ end_date: yesterday() });
      await signIn();
      await until(() => isVisible('assessment-section'));
      expect(currentSession.currentAnswers).toEqual({ 'question-0': '1' });
    },
  );

  it('refuses nobody whose result could not be read', async () => {
    await room.write({ status: 'completed', score: 1, total_questions: 2, answers: '{"question-0":"0"}' });
    await changeLesson({ end_date: yesterday() });
    const send = window.fetch.bind(window);
    // Only reading results fails; the lesson itself still loads. Without the student's rows nobody
    // can tell whether she had finished before the end, so the message must not say that the
    // lesson has expired.
    const broken = vi.spyOn(window, 'fetch').mockImplementation((input, init) => {
      const isResults = String(input).startsWith('/api/results');
      return isResults ? Promise.reject(new TypeError('Failed to fetch')) : send(input, init);
    });
    await signIn();
    broken.mockRestore();
    expect(message()).toBe('Failed to fetch lesson. Please check the lesson code.');
    expect([shown(), currentSession.student]).toEqual(['student-login-page', null]);
    // With the line back, the same sign-in finds the completed row and shows the result in spite
    // of the end date.
    await signIn();
    expect(currentSession.showingResults).toBe(true);
  });

  it('shows the result of a finished lesson', async () => {
    await room.write({ status: 'completed', score: 1, total_questions: 2, answers: '{"question-0":"0"}' });
    await signIn();
    expect([shown(), currentSession.showingResults]).toEqual(['student-lesson-page', true]);
    expect([isVisible('results-section'), isVisible('document-take-assessment-btn')]).toEqual([true, false]);
  });

  it('counts a result that waits on this device as finished, and sends it first', async () => {
    const { student, lesson } = room;
    const { id, title, code, quizTimer } = lesson;
    const result = { status: 'completed', studentLrn: student.lrn, lessonId: id, lessonCode: code };
    const record = {
      result: { ...result, answers: [], correct: 0, total: 2, cloudSaved: false },
      lesson: { id, title, code, quizTimer, teacherId: student.teacherId },
    };
    // The platform still believes the attempt is running while its finished result waits here.
    await running();
    keepUnsent(UNSENT_RESULT, unsentResultId(student.lrn, id), record);

    const send = window.fetch.bind(window);
    const broken = vi.spyOn(window, 'fetch').mockImplementation((input, init) => {
      const isResults = String(input).startsWith('/api/results');
      return isResults ? Promise.reject(new TypeError('Failed to fetch')) : send(input, init);
    });
    // The sending fails, yet the lesson is locked with the waiting result, which is still marked
    // as not saved.
    await signIn();
    expect([currentSession.showingResults, currentSession.completedResult?.cloudSaved]).toEqual([
      true,
      false,
    ]);

    broken.mockRestore();
    await signIn();
    expect([currentSession.showingResults, currentSession.completedResult?.cloudSaved]).toEqual([true, true]);
    // A single row, now completed: the sent result took the place of the running one and was not
    // added beside it.
    expect((await room.rows()).map(row => row.status)).toEqual(['completed']);
  });
});

describe('coming back to a running attempt', () => {
  it('goes on with what this device kept', async () => {
    const { id } = await running({ active_device_id: getUniqueDeviceId() });
    // The device holds "0" for the first question and the row "1". As the row names this device,
    // the device's own answers win.
    leaveAttempt(id, { 'question-0': '0', 'question-1': '1' });
    await signIn();
    await until(() => isVisible('assessment-section'));
    expect(currentSession.currentAnswers).toEqual({ 'question-0': '0', 'question-1': '1' });
    expect(currentSession.currentQuizPage).toBe(2);
  });

  it('finds a student by her LRN, which another teacher’s student has as the username', async () => {
    // The last twelve digits of the time in milliseconds give an LRN that earlier runs have not
    // used.
    const lrn = `${Date.now()}`.slice(-12);
    const add = (username: string, teacher_id: unknown) =>
      fetch('/api/students', {
        method: 'POST',
        body: JSON.stringify({ username, lrn: username, fullName: 'Ana Reyes', teacher_id }),
        headers: { 'Content-Type': 'application/json' },
      });
    // At first only another teacher's student has this LRN as the username, so the sign-in finds
    // the wrong classroom.
    await add(lrn, (await newClassroom(questionPages)).student.teacherId);
    await signIn(undefined, lrn);
    expect(message()).toContain('This lesson belongs to a different teacher');

    const username = teachersUsername(lrn, room.student.teacherId);
    await add(username, room.student.teacherId);
    // From here on the room's student has the longer username, and `leaveAttempt` keeps the
    // attempt under it.
    room.student.lrn = username;
    // A message about the opening date shows that the student was found: the sign-in has got past
    // the question of the teacher.
    await changeLesson({ start_date: '2999-01-01T07:00' });
    await signIn(undefined, lrn);
    expect(message()).toContain('This lesson opens on');
    await changeLesson({ start_date: null });
    await planFault({ path: '/api/lessons', status: 500 });
    await signIn(undefined, lrn);
    expect(message()).toContain('Failed to fetch lesson');

    // Left only after the username was changed. The student types the plain LRN and must still
    // reach what is kept under the other name.
    leaveAttempt(null, { 'question-0': '0' });
    await signIn(undefined, lrn);
    await until(() => isVisible('assessment-section'));
    expect([currentSession.student?.lrn, currentSession.currentAnswers]).toEqual([
      username,
      { 'question-0': '0' },
    ]);
  });

  it('goes on with the questions that this device kept, whatever the teacher has changed', async () => {
    const { id } = await running({ active_device_id: getUniqueDeviceId() });
    leaveAttempt(id, { 'question-0': '0', 'question-1': '1' });
    // The platform now has one question and a timer of 45. The attempt keeps its two pages, since
    // its answers are numbered by them, but takes the new timer.
    await changeLesson({ question_pages: questionPages.slice(1), quiz_timer: 45 });
    await signIn();
    await until(() => isVisible('assessment-section'));
    expect(currentSession.currentAnswers).toEqual({ 'question-0': '0', 'question-1': '1' });
    const { quizTimer, questionPages: asked } = currentSession.lesson!;
    expect([asked?.length, quizTimer]).toEqual([2, 45]);
  });

  it('takes the later answers of another device, and fills their gaps', async () => {
    const { id } = await running();
    leaveAttempt(id, { 'question-0': '0', 'question-1': '1' });
    await signIn();
    await until(() => isVisible('assessment-section'));
    // For the first question the row's "1" beats the device's "0"; the second is missing in the
    // row and is filled from the device.
    expect(currentSession.currentAnswers).toEqual({ 'question-0': '1', 'question-1': '1' });
    // The claim on the row is written in the background, so it may arrive after the questions are
    // on the screen.
    await until(async () => (await room.rows())[0].active_device_id === getUniqueDeviceId());
  });

  it('hands in the answers of this device when the dashboard has ended the attempt without them', async () => {
    const dashboards = { status: 'completed', submission_mode: 'timer', score: 0, total_questions: 2 };
    const { id } = await running({ active_device_id: getUniqueDeviceId(), start_time: minutesAgo(60) });
    // The dashboard closed the row with no answers and a score of 0, while the device still holds
    // two right ones.
    await room.change(id, { ...dashboards, answers: '[]' });
    leaveAttempt(id, { 'question-0': '0', 'question-1': '1' }, { minutes: 60 });
    await signIn();
    const row = await until(async () => (await room.rows()).find(one => one.submission_mode === 'online'));
    // The same id with a score of 2: the device's answers replaced the dashboard's result in its
    // own row.
    expect([row.id, row.status, row.score]).toEqual([id, 'completed', 2]);
  });

  it('has its time left when the clock was set meanwhile, also if the platform never heard of it', async () => {
    leaveAttempt(null, { 'question-0': '0' });
    // Kept aside, because a mock that called `Date.now` itself would never end.
    const { now } = Date;
    // The clock jumps 15 hours ahead after the attempt was saved. Only the five minutes from
    // before may count, which leaves 24 or 25 on the timer.
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 15 * 3_600_000);
    page.restoreSession();
    await until(() => isVisible('assessment-section') && currentSession.timerInterval);
    expect(byId('timer-display').textContent).toMatch(/^2[45]:/);
    vi.restoreAllMocks();
  });

  it('lets the student start afresh after the teacher took the attempt back', async () => {
    const { id } = await running();
    leaveAttempt(id, { 'question-0': '0' }, { minutes: 60 });
    // The device still knows the row's id, and that is what tells a row taken back from one that
    // never reached the platform.
    await room.remove(id);
    await signIn();
    expect([currentSession.assessmentStarted, currentSession.currentAnswers]).toEqual([false, {}]);
    expect(isVisible('document-take-assessment-btn')).toBe(true);
    expect(await room.rows()).toEqual([]);
  });
});

describe('a page that is opened again after the teacher took the attempt back', () => {
  const reopen = async () => {
    const { id } = await running({ active_device_id: getUniqueDeviceId() });
    leaveAttempt(id, { 'question-0': '0' });
    await room.remove(id);
    // Not awaited: the attempt is opened from the device before the platform has said that its row
    // is gone.
    page.restoreSession();
  };

  it('opens the lesson afresh', async () => {
    await reopen();
    await until(() => isVisible('document-take-assessment-btn'));
    expect([currentSession.assessmentStarted, currentSession.currentAnswers]).toEqual([false, {}]);
    expect(isVisible('assessment-section')).toBe(false);
    expect(await room.rows()).toEqual([]);
  });

  it('goes on when the student has answered before that was known', async () => {
    await reopen();
    // Has to follow `reopen` directly, before the deletion is known. An answer given by then keeps
    // the attempt alive, and a new row takes both answers.
    currentSession.currentAnswers['question-1'] = '1';
    const row = await until(async () => (await room.rows())[0]);
    expect(JSON.parse(row.answers)).toEqual({ 'question-0': '0', 'question-1': '1' });
    expect(isVisible('assessment-section')).toBe(true);
  });
});

describe('a lesson that the teacher mends after the sign-in', () => {
  // Makes option 1 right everywhere. The first page changes from 0 to 1 and the second had 1
  // already, so the keys go from [0, 1] to [1, 1].
  const mended = questionPages.map(one => ({
    ...one,
    questions: one.questions.map(question => ({ ...question, correctAnswer: 1 })),
  }));
  const keys = () => currentSession.lesson?.questionPages?.map(({ questions }) => questions[0].correctAnswer);

  beforeEach(async () => {
    // The session signs in with an end one hour away. Moving `performance.now` two hours on makes
    // that copy look expired, while the platform's lesson no longer has an end.
    await changeLesson({ end_date: new Date(Date.now() + 3_600_000).toISOString() });
    await signIn();
    const { now } = performance;
    // Taken off its object, `now` throws when called, so it gets `performance` back as `this`.
    vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + 2 * 3_600_000);
    await changeLesson({ question_pages: mended, quiz_timer: 45, end_date: null });
  });

  // Otherwise the shifted clock would reach into the next test.
  afterEach(() => void vi.restoreAllMocks());

  it('is taken as it is at Start', async () => {
    await page.startAssessment();
    expect([keys(), currentSession.lesson?.quizTimer]).toEqual([[1, 1], 45]);
    expect(isVisible('assessment-section')).toBe(true);
    // Once started, the lesson is fixed: a restore must keep the 45 and not pick up the new 5.
    await changeLesson({ quiz_timer: 5 });
    page.restoreSession();
    expect(currentSession.lesson?.quizTimer).toBe(45);
  });

  it('is read again before its student is refused, and the rules open if it was extended', async () => {
    // The copy in the session looks expired, so the rules may open only after the lesson has been
    // read again.
    page.showAssessmentInstructions();
    await until(() => currentSession.lesson?.quizTimer === 45);
    expect([shown(), isVisible('document-take-assessment-btn')]).toEqual(['student-lesson-page', true]);
    expect(document.querySelector('#assessment-instructions-modal.active')).toBeTruthy();
  });

  it('is read again at a reload', async () => {
    page.saveSession();
    // Emptying the memory after the save stands for the reload; `startUp` has to find the lesson
    // from storage.
    replaceSession(emptySession());
    await startUp({ student: async () => {}, teacher: async () => {} });
    expect([keys(), shown()]).toEqual([[1, 1], 'student-lesson-page']);
  });
});

describe('logging out', () => {
  it('leaves nothing of the student on the device but what waits to be sent, and what is a sister’s', async () => {
    // Three things have to outlive the logout: the device's id, a result waiting to be sent and
    // the progress of another student.
    localStorage.setItem('ovrana_device_id', 'this one');
    keepUnsent('result', 'somebody_1', { answers: 'kept' });
    localStorage.setItem(progressKey('sister', 'CODE'), 'not sent yet');
    leaveAttempt(null, { 'question-0': '0' });
    await signIn();
    // Logging out is refused during an attempt, so the resumed one is marked as not started.
    replaceSession({ ...currentSession, assessmentStarted: false });
    page.requestStudentLogout();
    expect(byId('student-logout-modal').classList.contains('active')).toBe(true);
    page.confirmStudentLogout();
    await until(() => shown() === 'student-login-page');

    // The whole list is compared, so any further key left behind by the student fails the test.
    expect(Object.keys(localStorage).sort()).toEqual([
      progressKey('sister', 'CODE'),
      'ovrana_device_id',
      'ovrana_logged_out',
      'ovrana_teacher_signed_out_at',
      'ovrana_unsent_result_somebody_1',
    ]);
    expect(localStorage.getItem('ovrana_device_id')).toBe('this one');
    expect(JSON.stringify(sessionStorage)).not.toContain(room.student.lrn);
    expect([currentSession.student, storage.results]).toEqual([null, []]);
  });

  it('is refused in the middle of an attempt', async () => {
    leaveAttempt(null, { 'question-0': '0' });
    await signIn();
    page.requestStudentLogout();
    expect(byId('student-logout-modal').classList.contains('active')).toBe(false);
    // The refusal also hides the logout button, and the attempt goes on.
    expect([isVisible('navbar-logout-btn'), currentSession.assessmentStarted]).toEqual([false, true]);
  });
});
