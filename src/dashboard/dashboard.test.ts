/*
 * Runs the teacher's dashboard as a whole: a test changes rows through `room` or `apiClient`, or
 * sets `storage` directly, then calls the functions on `page` and reads the result from the
 * document. Before each test the dashboard is opened anew with one lesson, and after it the
 * polling is stopped and the spies are removed. `storage`, `page` and the browser's storage are
 * shared by all tests, so a load that ends late can reach into the next one. Polls are mostly
 * started by hand with `performDashboardSync`, to fix the moment at which news may arrive.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { apiClient } from '../core/api/client';
import { teacherClass } from '../core/class-data/teacher-class';
import { post } from '../core/device/channel';
import { UNSENT_PREFIX } from '../core/device/storage-keys';
import { page, publish } from '../core/page';
import { storage } from '../core/store';
import type { Row } from '../domain/basics/wire';
import { usernamesAt } from '../domain/people/username';
import type { QuestionPage } from '../domain/question-format/question';
import { readResult } from '../domain/results/result';
import { aStudent } from '../testing/records';
import { until } from '../testing/screen';
import { startDeadlineNotifications } from './live/deadlines';
import { answerDialogs, openDashboard, rowsOf, textOf } from './testing';

const pages: QuestionPage[] = [
  {
    pageNumber: 1,
    type: 'identification',
    questions: [{ type: 'identification', question: 'A part of a whole', answer: 'FRACTION' }],
  },
];
let room: Awaited<ReturnType<typeof openDashboard>>;

// Storage is emptied before the dashboard opens, so that nothing remembered there counts in the
// new test. The empty filter drops a search that an earlier test has left, such as "juan".
beforeEach(async () => {
  localStorage.clear();
  room = await openDashboard(pages);
  page.filterStudents('');
});

afterEach(() => {
  page.dashboardSync.stop();
  vi.restoreAllMocks();
});

/**
 * Gives a list and not a single id, so two sections open at once would fail the comparison as
 * well.
 */
const shown = () => [...document.querySelectorAll('.dashboard-section.active')].map(({ id }) => id);

describe('the dashboard', () => {
  it('shows one section at a time and closes its drawer', async () => {
    for (const [key, sections] of [
      ['results', ['results-section-teacher']],
      ['not-taken', ['not-taken-section']],
      ['in-progress-section', []],
      ['overview', ['overview-section']],
    ] as const) {
      // Opens the drawer before each change of section, so that there is something to close. The
      // third key is a section's id and not its key: it leaves no section active, yet the drawer
      // must close and the page must scroll again.
      page.toggleMobileMenu();
      await page.showDashboardSection(key);
      expect(shown()).toEqual(sections);
      expect(document.querySelectorAll('#dashboard-sidebar.active')).toHaveLength(0);
      expect(document.body.style.overflow).toBe('');
    }
    expect(page.dashboardSync.getCurrentActiveSection()).toBe('overview');

    // The administrator's lock stands in front of this section.
    vi.spyOn(page, 'showDashboardSection').mockResolvedValue();
    // With `showDashboardSection` replaced by a stub, only the click on the menu entry itself can
    // close the drawer here.
    page.toggleMobileMenu();
    document.querySelector<HTMLElement>('[data-section=mapeh-lab]')!.click();
    expect(document.querySelectorAll('#dashboard-sidebar.active')).toHaveLength(0);
  });

  it.each<[string, Row[], string[]]>([
    ['nothing', [], ['0', '0', '0%']],
    [
      'raw counts, with halves up; a result without a status is complete',
      [
        { status: 'completed', score: 5, total: 8 },
        { score: 0, total_questions: 10 },
        { status: 'completed', score: 10, total_questions: 8 },
        { status: 'in_progress', score: 1, total: 1 },
      ],
      ['1', '3', '63%'],
    ],
    ['no questions at all', [{ score: 3 }, { score: 2, total: 2 }], ['0', '2', '50%']],
  ])('counts %s', (_, results, figures) => {
    // The average is taken over percentages, not over pooled points. In the second case 62.5, 0
    // and 125 make 62.5, shown as 63%; pooling 15 of 26 would give 58%, and cutting 125 down to
    // 100 would give 54%. In the third case a score without a total counts as 0%, so with 100%
    // beside it the average is 50%.
    storage.results = results.map(row => readResult(row));
    page.updateDashboardStats();
    const ids = ['total-in-progress', 'total-results', 'average-score'];
    expect(ids.map(id => textOf(document.getElementById(id)))).toEqual(figures);
  });

  it('prints a long table whole, also what nobody has scrolled to', () => {
    storage.students = Array.from({ length: 450 }, (_, index) => aStudent({ lrn: `s${index}`, name: 'Ana' }));
    document.getElementById('students-section')!.classList.add('active');
    page.loadStudentsTable();
    const rows = () => document.querySelectorAll('#students-table-body [data-username]').length;
    // On screen only part of the 450 rows is in the document. The count is read right after
    // `beforeprint`, so the rest must be drawn within the event, before the browser takes its
    // picture of the page.
    expect(rows()).toBeLessThan(450);
    window.dispatchEvent(new Event('beforeprint'));
    expect(rows()).toBe(450);
  });

  it('says the next step until a student has begun, and when nothing new arrives', async () => {
    const nextStep = () => textOf(document.querySelector('#next-step .btn'));
    // Keeps the loaded list, because the steps below replace `storage.lessons` and the polls
    // further down start from the real one.
    const { lessons } = storage;
    page.updateDashboardStats();
    expect(nextStep()).toBe('See the codes');
    // A draft refuses whoever has its code.
    storage.lessons = lessons.map(lesson => ({ ...lesson, status: 'draft' }));
    page.updateDashboardStats();
    expect(nextStep()).toBe('See your lessons');
    // The lessons are still drafts here, and in the next step the students are still gone. So this
    // also shows the order of the advice: having no students comes before having only drafts, and
    // having no lesson comes before both.
    storage.students = [];
    page.updateDashboardStats();
    expect(nextStep()).toBe('Add your students');
    storage.lessons = [];
    page.updateDashboardStats();
    expect(nextStep()).toBe('Create your first lesson');
    storage.lessons = lessons;

    const note = document.getElementById('connection-note');
    page.dashboardSync.isActive = true;
    vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Network error'));
    // Counting from noon keeps the first check, 20 seconds later, on the same day whenever the
    // test runs, so the note gives a time. The second check is 24 hours later, and the note must
    // give the date.
    const noon = new Date().setHours(12, 0, 0, 0);
    teacherClass.readAt = noon;
    vi.setSystemTime(noon + 20_000);
    await page.dashboardSync.performDashboardSync();
    expect(textOf(note)).toMatch(/^Your classes can’t be reached right now. You see them as of \d+:\d\d/);
    // Has to be worked out before the clock moves on, or it would name the next day instead of the
    // day of the reading.
    const readOn = new Date().toLocaleDateString([], { dateStyle: 'medium' });
    vi.setSystemTime(noon + 86_400_000);
    await page.dashboardSync.performDashboardSync();
    expect(textOf(note)).toContain(`as of ${readOn}`);
    vi.useRealTimers();
    vi.restoreAllMocks();
    // The clock and `getResults` are real again, so this poll succeeds and has to take the note
    // away.
    await page.dashboardSync.performDashboardSync();
    expect(textOf(note)).toBe('');
  });

  it('shows no figures before its first load, and says why', async () => {
    const note = () => textOf(document.getElementById('connection-note'));
    const showsFigures = () => document.getElementById('total-students')!.checkVisibility();
    let reject = (_error: Error) => {};
    const promise = new Promise<never>((_, fail) => {
      reject = fail;
    });
    // A late poll of an earlier test must not be the read that waits.
    const former = storage.currentTeacher;
    // The answer depends on who is signed in when the call is made: the former teacher gets an
    // empty list at once, the one whom `openDashboard` signs in gets the promise that this test
    // holds back.
    const lessons = vi
      .spyOn(apiClient, 'getLessons')
      .mockImplementation(() =>
        storage.currentTeacher === former ? Promise.resolve({ lessons: [] }) : promise,
      );
    const opening = openDashboard(pages);
    // Compares the promise itself, so the test goes on only when the new teacher's read is the one
    // that waits.
    await until(() => lessons.mock.results.some(({ value }) => value === promise));
    expect([note(), showsFigures()]).toEqual(['Loading your classes…', false]);
    reject(new Error('Network error'));
    await opening;
    // The failed load must not show zeros as if they had been read: the note changes, but the
    // figures stay hidden until a load has succeeded.
    expect([note(), showsFigures()]).toEqual([expect.stringContaining('can’t be reached'), false]);
    lessons.mockRestore();
    await page.loadAllData(true);
    expect([note(), showsFigures()]).toEqual(['', true]);
  });

  it('takes the keyboard along from a figure to its section', async () => {
    // The focus starts on a link that leads away from the overview. It has to move to the heading
    // of the new section, or a keyboard user would have to start again from the top of the page.
    document.querySelector<HTMLElement>('.figure-link')!.focus();
    await page.showDashboardSection('students');
    expect(document.activeElement?.id).toBe('students-heading');
  });

  it('opens what needs no lists at once, and leaves alone what its teacher does there until they come', async () => {
    const open = vi.fn();
    publish({ loadToolsSection: open, MAPEH_LAB: { init: open } });
    let arrive = () => {};
    const news = new Promise<void>(resolve => {
      arrive = resolve;
    });
    vi.spyOn(page, 'loadNews').mockReturnValue(news);
    // The calls are not awaited, so the first count is taken while `loadNews` is still pending:
    // both sections have opened without it. The second count, after the news has come, must still
    // be two, because opening a section again would undo what the teacher has begun there.
    const opened = ['tools', 'mapeh-lab'].map(key => page.showDashboardSection(key));
    expect(open).toHaveBeenCalledTimes(2);
    arrive();
    await Promise.all(opened);
    expect(open).toHaveBeenCalledTimes(2);
  });

  it('offers nobody for a reminder before the results have been read', async () => {
    vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Network error'));
    await openDashboard(pages);
    await page.showDashboardSection('not-taken');
    const card = await until(() => document.querySelector('.not-taken-lesson'));
    // Without results, whoever has finished looks the same as whoever has not begun. The lesson's
    // card may be in the document, but it must not be visible.
    expect(card.checkVisibility()).toBe(false);
  });

  it('catches up in any section once the platform can be reached', async () => {
    const unread = vi.spyOn(apiClient, 'getLessons').mockRejectedValue(new Error('Network error'));
    await openDashboard(pages);
    await page.showDashboardSection('not-taken');
    const list = () => textOf(document.getElementById('not-taken-content-container'));
    await until(() => list().includes('No Lessons Found'));
    unread.mockRestore();
    // Its later loads would reach into the next test.
    vi.spyOn(page.dashboardSync, 'refreshAllBackgroundTabs').mockReturnValue();
    page.dashboardSync.isActive = true;
    await page.dashboardSync.performDashboardSync();
    // Stopped before the wait, so the list has to catch up from the one poll above.
    page.dashboardSync.stop();
    await until(() => list().includes('Fractions'));
  });

  it('calls no list empty that a big school’s first load has just brought', async () => {
    let arrive = () => {};
    const onItsWay = new Promise<void>(resolve => {
      arrive = resolve;
    });
    // Taken before the spy is set, so that the held-back first call can still reach the real
    // method. It is called on `apiClient` because a method taken off its object loses its `this`.
    const { getResults } = apiClient;
    const results = vi.spyOn(apiClient, 'getResults').mockImplementationOnce(async () => {
      await onItsWay;
      return getResults.call(apiClient);
    });
    const opening = openDashboard(pages);
    await until(() => results.mock.calls.length);
    page.dashboardSync.isActive = true;
    await page.showDashboardSection('lessons');
    // The first load still waits for its results, so this poll reads nothing and the grid goes on
    // saying that it is empty. The load has to redraw the open section itself when it ends.
    await page.dashboardSync.performDashboardSync();
    const list = () => textOf(document.getElementById('lessons-grid'));
    expect(list()).toBe('No lessons created yet');
    arrive();
    await opening;
    page.dashboardSync.stop();
    expect(list()).toContain('Fractions');
  });

  it('sees a student on another device start and finish, and disturbs nobody who is searching', async () => {
    await page.showDashboardSection('students');
    const box = document.querySelector<HTMLInputElement>('#student-search-input')!;
    box.focus();
    box.value = 'juan';
    box.dispatchEvent(new Event('input', { bubbles: true }));
    // Keeps the element itself. The comparison at the end is by identity, so a table redrawn with
    // the same text would fail, just as a lost focus or an emptied search box would.
    const row = document.querySelector('#students-table-body [data-username]');

    page.dashboardSync.isActive = true;
    const start = { status: 'in_progress', answers: '{}', quiz_timer: 30 };
    const { id } = await room.write({ ...start, start_time: new Date().toISOString() });
    // A poll reads nothing while an earlier load is under way; the next one does.
    const afterPoll = (selector: string) =>
      expect.poll(
        async () => {
          await page.dashboardSync.performDashboardSync();
          return document.querySelector(selector)?.textContent?.trim();
        },
        { timeout: 10_000 },
      );
    await afterPoll('#total-in-progress').toBe('1');
    // The count is one more than the number of attempts: one attempt makes two rows here, and four
    // results make five further down.
    await until(() => rowsOf('in-progress-table-body').length === 2);

    await room.change(id, { status: 'completed', score: 1, total_questions: 1 });
    await afterPoll('.completion-toast span').toBe('✅ 1 student completed their assessment!');
    await until(() => rowsOf('results-table-body').length === 2);

    // Another device imports results of last month, and one student more hands in.
    document.querySelector('.completion-toast')!.remove();
    const { lrn } = room.student;
    const old = new Date(Date.now() - 30 * 86_400_000).toISOString();
    const finished = { status: 'completed', score: 1, total_questions: 1, answers: '[]' };
    await room.write({ ...finished, student_lrn: `${lrn}-1`, submitted_at: old });
    await room.write({ ...finished, student_lrn: `${lrn}-2`, submitted_at: old });
    await room.write({ ...finished, student_lrn: `${lrn}-3`, submitted_at: new Date().toISOString() });
    // The earlier toast had the same words, so it was removed first, or it would pass for the new
    // one. Three results have arrived, but the two handed in 30 days ago are not announced. The
    // table takes in all of them.
    await afterPoll('.completion-toast span').toBe('✅ 1 student completed their assessment!');
    await until(() => rowsOf('results-table-body').length === 5);
    expect(document.activeElement).toBe(box);
    expect(box.value).toBe('juan');
    expect(document.querySelector('#students-table-body [data-username]')).toBe(row);
  });

  it('announces who hands in in another tab of this browser, where the result waited until it had arrived', async () => {
    page.dashboardSync.isActive = true;
    // The other tab's messages have the lists read before the next poll.
    const readUntil = (status: string) =>
      expect
        .poll(() => page.loadNews(true).then(() => storage.results[0]?.status), { timeout: 10_000 })
        .toBe(status);
    const { id } = await room.write({ status: 'in_progress', start_time: new Date().toISOString() });
    await readUntil('in_progress');
    // This poll sees the attempt in progress. The next status is then read by `loadNews`, outside
    // a poll, so `storage` already says "completed" when the following poll begins, and that poll
    // must still announce it.
    await page.dashboardSync.performDashboardSync();
    await room.change(id, { status: 'completed', score: 1, total_questions: 1 });
    await readUntil('completed');
    // A browser sends this event only to the other tabs of a site, so the test has to dispatch it
    // by hand to play the tab that handed in.
    window.dispatchEvent(new StorageEvent('storage', { key: `${UNSENT_PREFIX}result_1` }));
    await page.dashboardSync.performDashboardSync();
    expect(textOf(document.querySelector('.completion-toast span'))).toContain('1 student completed');
  });

  it('rests without a teacher, and polls once however often it is opened', async () => {
    // A second reading for the attempts on screen would take in who has finished without a word.
    await page.showDashboardSection('in-progress');
    const load = vi.spyOn(apiClient, 'getResults');
    page.dashboardSync.initialize();
    page.dashboardSync.initialize();
    // Waits until the load has ended, so that a second one started by the repeated `initialize`
    // would have been counted.
    await until(() => page.dashboardSync.lastUpdateTime > 0 && !storage.isLoading);
    expect(load).toHaveBeenCalledTimes(1);
    // Signing out must be enough to keep a poll from reading: the count of calls stays at one.
    storage.currentTeacher = null;
    await page.dashboardSync.performDashboardSync();
    expect(load).toHaveBeenCalledTimes(1);
  });

  it('tells at once who has finished in the same browser, whatever their name', async () => {
    page.setupTeacherDashboardListener();
    const message = {
      studentName: '<b>Ana</b>',
      studentLrn: '7',
      score: 2,
      total: 3,
      submissionType: 'timer',
      lessonId: storage.lessons[0].id,
    };
    const show = vi.spyOn(page, 'showDashboardNotification');
    // Messages arrive in the order in which they are posted. Once the card for the last one is
    // there, the two before it have been handled, so the list of calls at the end proves that they
    // were passed over.
    post({ type: 'sync_bug_report' });
    // Of a colleague's lesson, on a computer that they share
    post({ type: 'assessment_completed', ...message, studentName: 'Ben', lessonId: 999_999 });
    post({ type: 'assessment_completed', ...message });
    const card = await until(() => document.getElementById('dashboard-notification'));
    // The tags of the name are part of the text, so the name was not taken as markup. The score of
    // 2 out of 3 is rounded to 67%.
    expect(textOf(card)).toBe(
      'Assessment Completed! <b>Ana</b> (7) Score: 67% (2/3) ⏰ Auto-submitted (Time Expired)',
    );
    card.click();
    expect(card.isConnected).toBe(false);
    expect(show.mock.calls.map(([{ studentName }]) => studentName)).toEqual([message.studentName]);
  });

  it('warns once a day of lessons that end within a day', () => {
    const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();
    const [lesson] = storage.lessons;
    const notices = () => document.querySelectorAll('.deadline-notification').length;
    // One lesson on each side of the range: 25 hours is more than a day ahead, and -1 hour has
    // already ended. Half an hour, below, lies inside it, and the second check must not repeat its
    // warning.
    storage.lessons = [25, -1].map(hours => ({ ...lesson, endDate: inHours(hours) }));
    page.checkDeadlines();
    expect(notices()).toBe(0);
    storage.lessons = [{ ...lesson, endDate: inHours(0.5) }];
    page.checkDeadlines();
    page.checkDeadlines();
    expect(notices()).toBe(1);
  });

  it('warns nobody at midnight, but the teacher who comes in the morning', () => {
    // The fake clock has to be in place before `startDeadlineNotifications` sets its timer, or
    // moving the clock on would not set it off.
    vi.useFakeTimers();
    localStorage.clear();
    const notices = () => document.querySelectorAll('.deadline-notification').length;
    const [lesson] = storage.lessons;
    storage.lessons = [];
    startDeadlineNotifications();
    const fiveMinutes = () => vi.advanceTimersByTime(300_000);
    fiveMinutes();
    // Later counts are compared with this one, so a notice that is already on the page does no
    // harm.
    const before = notices();
    storage.lessons = [{ ...lesson, endDate: new Date(Date.now() + 3_600_000).toISOString() }];
    fiveMinutes();
    expect(notices()).toBe(before);
    // Five minutes have passed with a lesson due and nobody at the screen, without a warning. The
    // touch of the pointer stands for the teacher coming back, and the next check may warn.
    document.dispatchEvent(new Event('pointerdown'));
    fiveMinutes();
    expect(notices()).toBe(before + 1);
    vi.useRealTimers();
  });

  it('warns as soon as the lessons are there', async () => {
    localStorage.clear();
    document.querySelector('.deadline-notification')?.remove();
    const { code, title, teacherId: teacher_id } = room.lesson;
    const end_date = new Date(Date.now() + 3_600_000).toISOString();
    await apiClient.updateLesson(code, { teacher_id, title, end_date });
    // The new end date is now on the platform only. With no lesson in memory there is nothing to
    // warn of at the start, so the notice has to come from the load itself and not from a timer
    // five minutes later.
    storage.lessons = [];
    startDeadlineNotifications();
    await page.loadAllData(true);
    expect(document.querySelectorAll('.deadline-notification')).toHaveLength(1);
  });
});

describe('the class list', () => {
  const add = (lrn: string, grade: string, section: string, name = lrn) =>
    apiClient.addStudent(lrn, name, '', grade, section);
  // One stamp for all tests of this group: usernames differ from those of an earlier run, and each
  // test puts its own letters in front.
  const unique = Date.now();

  it('is grouped by class; folds and searches last over redraws', async () => {
    await add(`a${unique}`, 'Grade 2', 'A');
    await add(`b${unique}`, 'Grade 10', "Sto. Niño - <i>B</i>'s");
    await page.loadAllData(true);
    page.loadStudentsTable();
    const headers = () => [...document.querySelectorAll('#students-table-body .group-title')].map(textOf);
    // The names are in the order of text, not of numbers: "Grade 10" comes before "Grade 2"
    // because 1 comes before 2. The tags in the section's name must appear as they were typed.
    const all = ["Grade 10 - Sto. Niño - <i>B</i>'s", 'Grade 2 - A', 'No Grade - No Section'];
    expect(headers()).toEqual(all);
    expect(rowsOf('students-table-body').at(-1)).toContain('Juan Dela Cruz N/A N/A N/A');

    document.querySelector<HTMLElement>('#students-table-body .group-header')!.click();
    page.loadStudentsTable();
    // Three headings and two students: the first class is folded, and stays so when the table is
    // drawn again. A search shows its match even in the folded class, hence two rows below, and
    // once the search is emptied the fold is back with five rows.
    expect(rowsOf('students-table-body')).toHaveLength(5);
    page.filterStudents(` B${unique} `);
    expect(headers()).toEqual([all[0]]);
    expect(rowsOf('students-table-body')).toHaveLength(2);
    // Finds "Sto. Niño", so neither capitals nor the tilde matter to the search.
    page.filterStudents('STO. NINO');
    expect(headers()).toEqual([all[0]]);
    for (const term of ['sec', 'n/a']) {
      page.filterStudents(term);
      expect(headers()).toEqual(all);
    }
    page.filterStudents('');
    expect(rowsOf('students-table-body')).toHaveLength(5);
  });

  it('takes a new student, or says why not and keeps what was typed', async () => {
    const said = answerDialogs();
    const fill = (values: Record<string, string>) => {
      for (const [name, value] of Object.entries(values)) {
        document.querySelector<HTMLInputElement>(`#student-${name}-input`)!.value = value;
      }
    };
    const { lrn } = room.student;
    const number = `${Date.now()}`.slice(-12);
    await add(number, 'Grade 7', 'Rizal');
    await openDashboard(pages);
    fill({ username: number, name: 'Ana Reyes', grade: 'Grade 7', section: 'Rizal' });
    await page.addStudent();
    // The number is taken, so the first try adds nobody but puts another username into the form.
    // Sending the form again, unchanged, must add the student under that name.
    expect(said.pop()).toContain('is in the form now');
    await page.addStudent();
    expect(storage.students.at(-1)?.lrn).toBe(usernamesAt(storage.currentTeacher?.id, number)[1]);

    fill({ username: lrn, name: 'Ana Reyes', grade: 'Grade 7', section: 'Rizal', email: 'Ana@School.ph' });
    await page.addStudent();
    expect(said.pop()).toContain(`The username "${lrn}" is already taken.`);
    // Only the username is filled in again. The name, the section and the e-mail address checked
    // below are those typed before the refusal, so the form has kept them.
    fill({ username: `n${unique}` });
    await page.addStudent();
    expect(said).toEqual([]);
    expect(storage.students.at(-1)).toMatchObject({
      lrn: `n${unique}`,
      email: 'ana@school.ph',
      section: 'Rizal',
    });
    expect(textOf(document.querySelector('.toast'))).toBe('Ana Reyes was added to Grade 7 - Rizal.');

    fill({ username: `m${unique}`, name: 'Ben Luna', grade: 'Grade 7', section: 'RIZAL' });
    // Not awaited on purpose: the next student is typed while Ben is still being saved. His record
    // must have his own values, with "RIZAL" in the spelling the class already has, and the form
    // must not be emptied of Carla's name.
    const adding = page.addStudent();
    fill({ username: `o${unique}`, name: 'Carla Cruz' });
    await adding;
    expect(storage.students.at(-1)).toMatchObject({ lrn: `m${unique}`, section: 'Rizal' });
    expect(document.querySelector<HTMLInputElement>('#student-name-input')!.value).toBe('Carla Cruz');
  });

  it('deletes a class and says how many went', async () => {
    for (const name of ['w', 'x', 'y', 'z']) await add(`${name}${unique}`, 'Grade 7', 'Rizal');
    await page.loadAllData(true);
    const said = answerDialogs();
    const remove = apiClient.deleteStudent.bind(apiClient);
    vi.spyOn(apiClient, 'deleteStudent').mockImplementation(async lrn => {
      if (lrn === `y${unique}`) throw new Error('Request timed out');
      await remove(lrn);
      // The reply to the last is lost, and the browser repeats the request.
      return lrn === `z${unique}` ? remove(lrn) : {};
    });
    const read = apiClient.getStudents.bind(apiClient);
    const reading = vi.spyOn(apiClient, 'getStudents').mockImplementationOnce(async () => {
      // While she was asked, a colleague has moved one to the class next door.
      await remove(`x${unique}`);
      await apiClient.addStudent(`x${unique}`, 'Moved', '', 'Grade 7', 'Sampaguita');
      return read();
    });
    await page.deleteStudentSection('Grade 7 - Rizal');
    // The class is read once more, and only once, before anything is deleted. Of the four, w and z
    // are gone, z even though its deletion was sent twice; x has moved away and y has failed,
    // which makes 2 of 4.
    expect(reading).toHaveBeenCalledTimes(1);
    expect(said).toEqual([
      expect.stringMatching(
        /delete ALL students in section "Grade 7 - Rizal"\?\n\nTheir results stay as they are\. To correct/,
      ),
      `Successfully deleted 2 of 4 student(s) from section "Grade 7 - Rizal".\nx${unique}: now in Grade 7 - Sampaguita\ny${unique}: Request timed out`,
    ]);
    await page.loadAllData(true);
    // The moved student comes last because the colleague's change deleted the record and added it
    // again.
    expect(storage.students.map(({ lrn }) => lrn)).toEqual([room.student.lrn, `y${unique}`, `x${unique}`]);
  });
});
