/*
 * Runs the section inside a real dashboard page, pressing its buttons and reading the text on
 * screen. Before each test the storage gets four students, two lessons and two results, and the
 * clipboard is replaced so that copied texts land in an array. The tests cover the figures,
 * opening and searching, refreshing, printing, the wording of reminders, the feedback on buttons
 * and the workbook.
 */
import { read, utils } from '@e965/xlsx';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { page as browser } from 'vitest/browser';
import { listenForActions } from '../../core/actions';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { aLesson, aResult, aStudent } from '../../testing/records';
import { until } from '../../testing/screen';
import '../../ui/styles/index.css';
import { byId } from '../../ui/elements';
import { answerDialogs, openDashboard, textOf } from '../testing';
import '.';

listenForActions();

const heavy = '━'.repeat(28);
const closing = [heavy, '📌 Please log in to Ovrana Online to complete your assessment.'];

const student = (lrn: string, name: string, gradeLevel?: string, section?: string) =>
  aStudent({ lrn, name, gradeLevel, section });

let copied: string[];

beforeEach(async () => {
  await openDashboard([]);
  // Polling stops before the storage is filled, so that no background load replaces these records
  // in the middle of a test.
  page.dashboardSync.stop();
  storage.students = [
    student('1001', 'Cruz, Ana', 'Grade 7', "D'Amore"),
    student('1002', 'Abad, <Ben>', 'Grade 7', "D'Amore"),
    student('1003', 'Diaz, Cara', 'Grade 10', 'A'),
    student('Dan', 'Dan', undefined, undefined),
  ];
  storage.lessons = [
    aLesson({ id: 2, title: 'Weather', code: 'WTHR22', subject: 'Science' }),
    aLesson({ id: 1, title: 'Fractions & "more"', code: 'FRAC11' }),
  ];
  // Dan's result is stored under "dan" although the roster says "Dan", so the figures come out
  // right only if case is ignored.
  storage.results = [
    aResult({ lessonId: 1, studentLrn: '1003', status: 'completed' }),
    aResult({ lessonId: 1, studentLrn: 'dan', status: 'in_progress' }),
  ];
  copied = [];
  vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(async text => void copied.push(text));
  // At this instant it is still March 6, 23:00, in UTC. The reminders are expected to say Mar 7,
  // while the workbook's file name carries 2026-03-06.
  vi.setSystemTime(new Date('2026-03-07T07:00:00+08:00'));
  document.getElementById('not-taken-section')!.classList.add('active');
  page.loadNotTakenSection();
});

afterEach(() => {
  vi.restoreAllMocks();
  // The clock was set for each test, so it has to be given back even where no fake timers were
  // used.
  vi.useRealTimers();
});

const counters = () =>
  ['total', 'completed', 'enrolled', 'lessons'].map(name => textOf(byId(`not-taken-${name}-count`)));
const cards = () => [...document.querySelectorAll('.not-taken-lesson')];
const openCards = () =>
  cards()
    .filter(card => !card.classList.contains('collapsed'))
    .map(({ id }) => id);
/**
 * Takes the first button in the document whose title or text contains the label. The number in
 * "Copy Lesson (2)" singles out Fractions, because Weather has 4 pending.
 */
const button = (label: string) =>
  [...document.querySelectorAll('button')].find(({ title, textContent }) =>
    `${title}${textContent}`.includes(label),
  )!;
const toast = () => textOf(document.querySelector('.toast'));

async function copy(label: string): Promise<string[]> {
  button(label).click();
  await until(() => copied.length);
  // Taking the text out leaves the array empty, so the next call really waits for its own copy.
  return copied.pop()!.split('\n');
}

it('shows each lesson with those who have not taken it', async () => {
  // Four students times two lessons make 8 pairs; less one completed and one in progress, 6
  // remain.
  expect(counters()).toEqual(['6', '1', '4', '2']);
  expect(textOf(cards()[0].firstElementChild)).toBe(
    'Fractions & "more" FRAC11 Enrolled: 4 · Completed: 1 · In Progress: 1 · Not Yet Taken: 2 Copy Lesson (2)',
  );
  // A card opened by hand has its list drawn at once, so the rows can be read without waiting.
  button('Fractions').click();
  expect(openCards()).toEqual(['not-taken-lesson-1']);
  expect([...cards()[0].querySelectorAll('tbody tr')].map(textOf)).toEqual([
    '1 1002 Abad, <Ben> Not Started',
    '2 1001 Cruz, Ana Not Started',
  ]);

  button('Expand All').click();
  // Expand All only opens the cards. The list of the second one is drawn once the observer reports
  // it near the window, hence the scrolling and the wait.
  cards()[1].scrollIntoView();
  await vi.waitFor(() => expect(cards()[1].querySelectorAll('tbody tr')).toHaveLength(4));
  const search = byId('not-taken-search-input') as HTMLInputElement;
  search.value = 'cara';
  // Setting the value fires no event, and the listener sits on the document, so the event must
  // bubble.
  search.dispatchEvent(new Event('input', { bubbles: true }));
  // Only Cara matches, and she has completed Fractions, which leaves one pending pair in Weather.
  // Enrolled stays at 4, and both cards stay open because Expand All still holds.
  expect([counters(), openCards().length]).toEqual([['1', '1', '4', '2'], 2]);
  // Ana and Ben have not taken it either.
  expect(textOf(cards()[0])).toMatch(/Not Yet Taken: 0 No unassessed student matches this search\.$/);
  // Cara has completed Fractions and Dan has begun it, so 1 + 1 now equals the 2 enrolled and the
  // message changes.
  storage.students = storage.students.slice(2);
  page.updateNotTakenSection();
  expect(textOf(cards()[0])).toContain('🎉 No unassessed students for this lesson!');

  byId('not-taken-section').querySelector<HTMLElement>('[title="Refresh data"]')!.click();
  // The cards close before the news is awaited, so this holds right after the click.
  expect([openCards(), textOf(byId('not-taken-toggle-all-btn'))]).toEqual([[], 'Expand All']);
  storage.lessons = [];
  page.loadNotTakenSection();
  expect(textOf(byId('not-taken-content-container'))).toContain('No Lessons Found');
});

it('asks the platform for news when the teacher refreshes, and leaves cards open', async () => {
  const room = await openDashboard([]);
  page.dashboardSync.stop();
  byId('not-taken-section').classList.add('active');
  page.loadNotTakenSection();
  await room.write({ status: 'completed', score: 1 });
  button('Refresh data').click();
  // Opened after the refresh has closed everything but before the news is in. The redraw that
  // follows must leave this card open.
  button('Fractions').click();
  await until(() => counters()[1] === '1');
  expect(openCards()).toHaveLength(1);
});

it('follows a page that stays open, and leaves cards open', async () => {
  const room = await openDashboard([]);
  await page.showDashboardSection('not-taken');
  button('Fractions').click();
  await room.write({ status: 'completed', score: 1 });
  page.dashboardSync.isActive = true;
  // A poll reads nothing while an earlier load is under way; the next one does.
  await vi.waitFor(async () => {
    await page.dashboardSync.performDashboardSync();
    expect([counters()[1], openCards().length]).toEqual(['1', 1]);
  });
  page.dashboardSync.stop();
});

it('keeps the figures of a big school on one line', async () => {
  await browser.viewport(1000, 740);
  const figure = byId('not-taken-total-count');
  figure.textContent = '12,000';
  const text = document.createRange();
  text.selectNodeContents(figure);
  // A range gives one rectangle for each line its text takes up, so a wrapped figure would give
  // more than one.
  expect(text.getClientRects()).toHaveLength(1);
});

it('prints the list of every open lesson, also of those further down', () => {
  storage.lessons = Array.from({ length: 20 }, (_, id) => aLesson({ id, title: `Lesson ${id}` }));
  page.loadNotTakenSection();
  button('Expand All').click();
  // The handler draws every open card at once, so there is nothing to wait for.
  window.dispatchEvent(new Event('beforeprint'));
  // The two stored results still belong to lesson 1, so 80 pairs less 2 leave 78 rows.
  expect(document.querySelectorAll('.pending .lrn')).toHaveLength(4 * 20 - 2);
});

it('copies reminders for a student, a section, a grade, a lesson and all lessons', async () => {
  button('Fractions').click();
  expect(await copy('Copy reminder for Abad')).toEqual([
    '📋 Reminder: Abad, <Ben> (Username: 1002)',
    "Grade & Section: Grade 7 - D'Amore",
    'Please take your assessment for: "Fractions & "more"" on Ovrana Online.',
  ]);
  const head = [
    '📋 LIST OF STUDENTS NOT YET TAKEN ASSESSMENT',
    heavy,
    '📚 Lesson: Fractions & "more" (FRAC11)',
  ];
  const date = '📅 Date Generated: Mar 7, 2026';
  // Whoever reads the lesson's code must not find a classmate's username beside it.
  const students = ['1. Abad, <Ben>', '2. Cruz, Ana'];
  expect(await copy('Copy Section')).toEqual([
    ...head,
    "🏫 Grade & Section: Grade 7 - D'Amore",
    '👥 Pending Students: 2 of 2',
    ...[date, heavy, ...students, ...closing],
  ]);
  await until(() => toast() === "📋 Copied 2 unassessed students from Section D'Amore!");
  expect(await copy('Copy Grade 7')).toEqual([
    ...head,
    '🏫 Grade Level: Grade 7 (All Sections)',
    '👥 Total Pending: 2 Students',
    ...[
      date,
      heavy,
      '',
      "📌 Section D'Amore (2 students):",
      ...students.map(line => `  ${line}`),
      '',
      ...closing,
    ],
  ]);
  // "Dan" has begun as "dan".
  expect((await copy('Copy Lesson (2)')).slice(3)).toEqual([
    '👥 Total Pending: 2 of 4 Enrolled',
    ...[
      date,
      heavy,
      '',
      "🏫 Grade 7 - Section D'Amore (2 students):",
      ...students.map(line => `  ${line}`),
      '',
    ],
    ...closing,
  ]);
  // Fourteen lines reach to the end of the first lesson's part. The total of 6 is 2 for Fractions
  // and 4 for Weather.
  expect((await copy('Copy All Unassessed')).slice(0, 14)).toEqual([
    '📋 OVRANA ONLINE - UNASSESSED STUDENTS REPORT (ALL LESSONS)',
    ...[heavy, '👥 Total Unassessed: 6 Students', '📅 Date: Mar 7, 2026', heavy, ''],
    '📚 LESSON: Fractions & "more" (FRAC11)',
    '   Not Yet Taken: 2 | Completed: 1',
    `   ${'─'.repeat(28)}`,
    "   🏫 Grade 7 - Section D'Amore (2 unassessed):",
    ...students.map(line => `      ${line}`),
    ...['', ''],
  ]);
});

it('tells the class which of the lessons can’t be taken now', async () => {
  const [weather, fractions] = storage.lessons;
  // Measured against March 7, one end date has passed and one start date is still to come. The
  // lessons are stored in another order than the one expected in the report, which goes by title.
  storage.lessons = [
    { ...weather, status: 'draft' },
    { ...fractions, endDate: '2026-03-01' },
    { ...weather, id: 3, title: 'Wind', startDate: '2026-04-01' },
  ];
  expect((await copy('Copy All Unassessed')).filter(line => line.startsWith('📚'))).toEqual([
    '📚 LESSON: Fractions & "more" (FRAC11) · Has ended',
    '📚 LESSON: Weather (WTHR22) · Draft, not open yet',
    '📚 LESSON: Wind (WTHR22) · Not open yet',
  ]);
});

it('says on the button and in words whether a text reached the clipboard', async () => {
  vi.useFakeTimers();
  const copyAll = byId('copy-all-filtered-btn');
  const press = async () => {
    copyAll.click();
    // Advancing by 0 lets the pending promises settle, since the button changes only after the
    // clipboard has answered.
    await vi.advanceTimersByTimeAsync(0);
  };
  await press();
  expect([textOf(copyAll), copyAll.classList.contains('copied')]).toEqual(['Copied!', true]);
  await vi.advanceTimersByTimeAsync(1500);
  // The second press comes 1500 ms into the first wait of 2200 ms and starts it afresh. Afterwards
  // the original label must return, not "Copied!".
  await press();
  await vi.advanceTimersByTimeAsync(2200);
  expect([textOf(copyAll), copyAll.classList.contains('copied')]).toEqual(['Copy All Unassessed', false]);

  vi.mocked(navigator.clipboard.writeText).mockRejectedValue(new DOMException('No', 'NotAllowedError'));
  // With the clipboard API refusing, a copy by execCommand still counts as success. Only when that
  // returns false too does the button keep its label and the error appear.
  const byCommand = vi.spyOn(document, 'execCommand').mockReturnValue(true);
  await press();
  expect(textOf(copyAll)).toBe('Copied!');
  await vi.advanceTimersByTimeAsync(2200);
  byCommand.mockReturnValue(false);
  await press();
  expect(textOf(copyAll)).toBe('Copy All Unassessed');
  expect(document.querySelector('.toast-error')?.textContent).toContain('Nothing was copied');

  // The section isn't redrawn here, so the button still says 2. Pressing it must go by the results
  // as they are now.
  storage.results = storage.students.map(({ lrn }) =>
    aResult({ lessonId: 1, studentLrn: lrn, status: 'completed' }),
  );
  button('Copy Lesson (2)').click();
  expect(toast()).toBe('ℹ️ All students have completed or started Fractions & "more"!');
});

it('goes into a workbook as far as the search leaves it', async () => {
  const said = answerDialogs();
  const offered = vi.spyOn(URL, 'createObjectURL');
  // Keeps the browser from starting a download, while the mock remembers the link it was called
  // on. createObjectURL is only watched, so the blob is real and can be read back.
  const clicked = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  const search = byId('not-taken-search-input') as HTMLInputElement;
  // No input event is sent: the export has to read the search field itself.
  search.value = 'WTHR';
  await page.exportNotTakenToExcel();
  expect((clicked.mock.contexts[0] as HTMLAnchorElement).download).toBe(
    'Ovrana_Not_Yet_Taken_Students_2026-03-06.xlsx',
  );
  const book = read(await (offered.mock.lastCall![0] as Blob).arrayBuffer());
  const rows = utils.sheet_to_json<unknown[]>(book.Sheets['Not Yet Taken'], { header: 1 });
  // One row of headings and the four students of Weather. Fractions doesn't match the search.
  expect(rows).toHaveLength(5);
  expect(rows[1]).toEqual([
    ...['Weather', 'WTHR22', 'Science', 'Grade 7', "D'Amore", '1002', 'Abad, <Ben>', 'Not Started'],
  ]);
  search.value = 'nobody';
  await page.exportNotTakenToExcel();
  expect(said).toEqual(['ℹ️ No unassessed students to export.']);
});
