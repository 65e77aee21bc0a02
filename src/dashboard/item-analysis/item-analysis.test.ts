import { read, utils } from '@e965/xlsx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listenForActions } from '../../core/actions';
import { apiClient } from '../../core/api/client';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { studentPages } from '../../domain/attempts/question-sets';
import type { QuestionPage } from '../../domain/question-format/question';
import { gradeAttempt } from '../../domain/results/grading';
import { aResult } from '../../testing/records';
import { until } from '../../testing/screen';
import { byId } from '../../ui/elements';
import { answerDialogs, openDashboard, textOf } from '../testing';

listenForActions();

const choices = ['Force', 'Mass', 'Weight <b>'].map(question => ({
  ...{ type: 'multiple-choice' as const, question, options: ['Yes', 'No'], correctAnswer: 0 },
}));
const pages: QuestionPage[] = [{ pageNumber: 1, type: 'multiple-choice', questions: choices }];

let room: Awaited<ReturnType<typeof openDashboard>>;
let said: string[];

/** A finished attempt with these answers ("+-+", in the order of the lesson). */
async function take(number: number, name: string, set: string, marks: string): Promise<void> {
  const questionPages = studentPages(room.lesson, set);
  const asked = questionPages.flatMap(({ questions }) => questions);
  const given = asked.map(({ question }, index) => {
    const mark = marks[choices.findIndex(choice => choice.question === question)];
    return [`question-${index}`, mark === '+' ? '0' : '1'];
  });
  const { answers, correct } = gradeAttempt({ questionPages, questions: [] }, Object.fromEntries(given));
  const lrn = `${room.student.lrn}-${number}`;
  await room.write({
    ...{
      status: 'completed',
      student_lrn: lrn,
      student_username: lrn,
      student_name: name,
      assigned_set: set,
    },
    ...{ lesson_title: 'Ang Puwersa', score: correct, total_questions: 3, answers: JSON.stringify(answers) },
  });
}

function choose(id: string, text: string): void {
  const list = byId(id) as HTMLSelectElement;
  list.selectedIndex = [...list.options].findIndex(option => option.text === text);
  list.dispatchEvent(new Event('change', { bubbles: true }));
}

beforeEach(async () => {
  room = await openDashboard(pages);
  said = answerDialogs();
  const { lrn } = room.student;
  await apiClient.addStudent(`${lrn}-1`, 'Ana Reyes', '', 'Grade 7', 'A');
  await apiClient.addStudent(`${lrn}-2`, 'Ana Reyes', '', 'Grade 7', 'B');
  await apiClient.addStudent(`${lrn}-corrected`, ' CORA ', '', 'Grade 7', 'A');
  await take(1, 'Ana Reyes', 'SET 3', '++-');
  await take(2, 'Ana Reyes', 'SET 8', '+--');
  await take(3, 'Cora', 'SET 5', '+-+');
  await page.showDashboardSection('item-analysis');
  await until(() => document.querySelector('#ia-content .items'));
});

afterEach(() => {
  page.dashboardSync.stop();
  vi.restoreAllMocks();
});

test('tells which topics to teach again, for the lesson or one section of it', () => {
  const cards = () => [...document.querySelectorAll('#ia-summary-cards dd')].map(textOf);
  const topics = () => [...document.querySelectorAll('#ia-remedial tbody tr')].map(textOf);
  expect(cards()).toEqual(['3', '3', '56%', '3']);
  expect(topics()).toEqual([
    '2 Mass 1/3 33% Low mastery + Poor discrimination',
    '3 Weight <b> 1/3 33% Low mastery',
    '1 Force 3/3 100% Poor discrimination',
  ]);

  // Cora's username was corrected after she had taken the lesson; the Ana of section B is another one.
  choose('ia-section-filter', 'Grade 7 - A');
  expect(cards()).toEqual(['2', '3', '67%', '3']);
  choose('ia-section-filter', 'No Grade - No Section');
  expect(textOf(byId('ia-content'))).toBe('No completed results found for this selection');
  expect(cards()).toEqual([]);
});

test('keeps the chosen lesson and section when the lists are read anew', () => {
  const chosen = () =>
    ['ia-lesson-filter', 'ia-section-filter'].map(
      id => (byId(id) as HTMLSelectElement).selectedOptions[0].text,
    );
  const algebra = aResult({ id: 9, lessonId: 999_999, lessonTitle: 'Algebra' });
  storage.results = [...storage.results, algebra];
  choose('ia-section-filter', 'Grade 7 - A');
  page.updateItemAnalysis();
  expect(chosen()).toEqual(['Fractions', 'Grade 7 - A']);
  expect(textOf(byId('ia-summary-cards'))).toContain('Total Students2');

  storage.results = [algebra];
  page.updateItemAnalysis();
  expect(chosen()).toEqual(['Algebra', 'Grade 7 - A']);
  storage.results = [];
  page.updateItemAnalysis();
  expect(textOf(byId('ia-content'))).toBe('Select a lesson to view item analysis');

  storage.results = [algebra];
  page.initializeItemAnalysis();
  expect(chosen()).toEqual(['Algebra', 'All Sections']);
});

test('says that essays are not analysed, also in the workbook', async () => {
  const answers = [{ type: 'essay', question: 'Why?', selected: 'So.', essayPending: true }];
  storage.results = storage.results.map(result => aResult({ ...result, answers }));
  page.filterItemAnalysis();
  const reason = 'Essays are not analyzed, and these results have no other answers.';
  expect([textOf(byId('ia-content')), textOf(byId('ia-remedial'))]).toEqual([reason, '']);
  const offer = vi.spyOn(URL, 'createObjectURL');
  await page.exportItemAnalysisReport();
  const { Sheets } = read(await (offer.mock.calls[0][0] as Blob).arrayBuffer());
  expect(utils.sheet_to_json<unknown[]>(Sheets['Remedial Items'], { header: 1 })[1][1]).toBe(reason);
  expect(utils.sheet_to_json(Sheets.Summary, { header: 1 })).toContainEqual(['Note:', reason]);
  expect(said).toEqual([expect.stringContaining('⚠️ 3 result(s) have essays without a score.')]);
});

test('lists each lesson once, whatever it was called, and tells those of one title apart', () => {
  const lessons = () => [...(byId('ia-lesson-filter') as HTMLSelectElement).options].map(({ text }) => text);
  storage.results[0].lessonTitle = 'Another title';
  page.populateLessonFilter();
  expect(lessons()).toEqual(['All Lessons', 'Fractions']);

  const older = aResult({ id: 9, lessonId: 9, lessonTitle: 'Fractions', lessonCode: 'OLD999' });
  storage.results = [...storage.results, older];
  page.populateLessonFilter();
  const { code } = room.lesson;
  expect(lessons()).toEqual(['All Lessons', ...[`${code}: Fractions`, 'OLD999: Fractions'].sort()]);
});

test('goes into a workbook as the results are now, once a lesson is chosen', async () => {
  const offer = vi.spyOn(URL, 'createObjectURL');
  const late = storage.results.pop()!;
  page.filterItemAnalysis();
  storage.results.push(late);
  await page.exportItemAnalysisReport();
  const book = read(await (offer.mock.calls[0][0] as Blob).arrayBuffer());
  expect(book.SheetNames).toEqual(['Summary', 'Item Analysis', 'Remedial Items', 'Student Scores']);
  const rows = (name: string) => utils.sheet_to_json<unknown[]>(book.Sheets[name], { header: 1 });
  expect(rows('Summary')).toContainEqual(['Lesson:', 'Fractions']);
  expect(rows('Item Analysis')[2]).toEqual([
    ...[2, 'Mass', 'A', 1, 3, 33, 0.3333, 'Average', 0, 'Poor', 'YES'],
  ]);
  expect(rows('Student Scores').at(-1)).toEqual([
    ...['Cora', `${room.student.lrn}-3`, 'No Grade', 'No Section', 2, 3, '67%'],
  ]);

  page.refreshItemAnalysis();
  expect(textOf(byId('ia-content'))).toBe('Select a lesson to view item analysis');
  await page.exportItemAnalysisReport();
  expect(said).toEqual(['⚠️ No analysis data available. Please select a lesson first.']);
});
