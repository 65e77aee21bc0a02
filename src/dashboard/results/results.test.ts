/*
 * Drives the dashboard's results, result files and running attempts through the functions of page,
 * and checks what the teacher reads and what the platform holds. Before each test, a dashboard is
 * opened on a lesson of ten short items and one essay, and said starts to collect the texts of
 * alerts and questions. Rows are written straight to the platform with room.write or completed,
 * and load makes the page read and draw them. room.change and room.remove then stand for another
 * device: the page knows nothing of them until it reads again. The test of the stopped clock must
 * stay last.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { apiClient } from '../../core/api/client';
import { DEVICE_CHANNEL, listen } from '../../core/device/channel';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import { studentPages } from '../../domain/attempts/question-sets';
import type { Row } from '../../domain/basics/wire';
import type { QuestionPage } from '../../domain/question-format/question';
import { analyzeItems } from '../../domain/reports/item-analysis';
import { retentionEntry } from '../../domain/reports/retention-backup';
import { readResult } from '../../domain/results/result';
import { newClassroom } from '../../testing/classroom';
import { planFault } from '../../testing/platform';
import { until } from '../../testing/screen';
import { answerDialogs, openDashboard, rowsOf, textOf } from '../testing';

const words = ['ONE', 'TWO', 'THREE', 'FOUR', 'FIVE', 'SIX', 'SEVEN', 'EIGHT', 'NINE', 'TEN'];
/**
 * Ten items and one essay make a total of 11: the essay counts as one item, however many points it
 * has. With 7 of its 10 points it adds 0.7 to the score.
 */
const pages: QuestionPage[] = [
  {
    pageNumber: 1,
    type: 'identification',
    questions: words.map(answer => ({ type: 'identification', question: `Write ${answer}`, answer })),
  },
  { pageNumber: 2, type: 'essay', questions: [{ type: 'essay', question: 'Tell of your town', points: 10 }] },
];
let room: Awaited<ReturnType<typeof openDashboard>>;
/**
 * Texts of alerts and confirmations in the order in which they came. Unless a test says otherwise,
 * confirmations are answered with yes.
 */
let said: string[];

beforeEach(async () => {
  // A test may leave entries behind, such as the backup of a student's session.
  localStorage.clear();
  room = await openDashboard(pages);
  // The page outlives a test, and so does a filter: "switched device (2x)" would hide the rows of
  // the tests that follow.
  page.filterResults('');
  page.filterProgress('');
  said = answerDialogs();
});

afterEach(() => {
  page.dashboardSync.stop();
  vi.restoreAllMocks();
});

/** What a student of this set has answered: the first items rightly, and the essay. */
function answersOf(set: string, right: number): string {
  // Answers are keyed by the question's place among all pages of the set, so the questions must
  // come from studentPages for the same set; the order of the lesson itself could differ.
  const questions = studentPages(room.lesson, set).flatMap(({ questions }) => questions);
  let left = right;
  // The essay is tested for first and so uses up none of the right answers. With right = 3, the
  // first three items get their answer, the other seven "no idea". The tags in the essay show
  // whether it is displayed as text.
  const given = questions.map(({ type, answer }, index) => [
    `question-${index}`,
    type === 'essay' ? 'It <b>is</b> small.' : left-- > 0 ? answer : 'no idea',
  ]);
  return JSON.stringify(Object.fromEntries(given));
}

/**
 * An answer in the form that is stored after grading. The extra fields come last and win, so that
 * { type: 'essay' } turns it into an essay.
 */
const graded = (isCorrect: boolean, extra: Row = {}) => ({
  question: 'Q',
  selected: 'a',
  selectedLetter: '',
  correct: 'a',
  correctLetter: '',
  type: 'identification',
  essayPending: false,
  isCorrect,
  ...extra,
});

/**
 * Rows that a test has written become known to the page here, and both tables are drawn from them.
 */
async function load(): Promise<void> {
  await page.loadAllData(true);
  page.loadResultsTable();
  page.loadInProgressTable();
}

/**
 * The given fields come last, so a test can replace the defaults, including the student.
 */
const completed = (row: Row = {}) =>
  room.write({ status: 'completed', student_name: 'Ana', lesson_title: 'Fractions', ...row });

describe('results', () => {
  it('of one lesson stay together when its title is mended while students answer', async () => {
    // This row keeps the misspelt title, the next one has the mended title. Both belong to the
    // same lesson, whose present title must name the one group, in the table as in the choice for
    // the export.
    await completed({ lesson_title: 'Fraktions' });
    await completed({ student_lrn: 'another' });
    await load();
    const groups = [...document.querySelectorAll('#results-table-body .group-title')].map(textOf);
    expect(groups).toEqual(['Fractions - No Grade - No Section']);
    await page.exportResultsToExcelMultiTab();
    const lessons = [...document.querySelectorAll('#exportSelectionModal .check')].map(textOf);
    page.closeExportModal();
    expect(lessons).toEqual(['Fractions (2 results)']);
  });

  it('and attempts are deleted under the title that their row has', async () => {
    const done = await completed({ lesson_title: 'Fraktions' });
    const running = await room.write({
      status: 'in_progress',
      lesson_title: 'Fraktions',
      student_lrn: 'ben',
    });
    const { code, title, teacherId: teacher_id } = room.lesson;
    // A second lesson of the same title, so that "Fractions" alone no longer tells which lesson
    // the result is of. The question before the deletion must name the code as well.
    await apiClient.createLesson({ title, classroom_code: `${code}-B`, teacher_id, question_pages: pages });
    await load();
    // push returns the new length, which is at least 1, so its negation is false: each question is
    // noted and answered with no. Nothing gets deleted, and said holds just the two questions.
    vi.mocked(window.confirm).mockImplementation(text => !said.push(String(text)));
    await page.deleteResult(done.id);
    await page.resetStudentAttempt(running.id);
    expect(said).toEqual([
      expect.stringContaining(`(${code}: Fractions)?`),
      expect.stringContaining('(Fractions)'),
    ]);
  });

  it('of an LRN have the name as it was put right in the class list, and its place in the alphabet', async () => {
    // Twelve digits that follow one another, different from run to run, so that students added in
    // an earlier run do not get in the way.
    const lrns = [0, 1, 2, 3].map(number => String(Date.now() + number).slice(1));
    await apiClient.addStudent(lrns[1], 'Cruz, Benjie', '', '', '');
    await apiClient.addStudent(lrns[2], 'Perez, Juan', '', '', '');
    await apiClient.addStudent(lrns[3], 'Perez, Juana', '', '', '');
    // "Bemjie" is a slip for the "Benjie" of the class list and is put right. "Perez, Juan" also
    // differs by one letter from the name under its LRN, "Juana", but must stay, since the list
    // has a Juan of its own. Pedro stays too, being nobody's misspelling.
    for (const [student_lrn, student_name] of [
      [lrns[0], 'Vautista, Ana'],
      [lrns[1], 'Cruz, Bemjie'],
      // whose LRNs were another's while the class list stood one row off
      [lrns[3], 'Perez, Juan'],
      [lrns[2], 'Perez, Pedro'],
      // the same LRN in a colleague's class
      [`${lrns[0]}-K7QX`, 'Zamora, Ana'],
      // who had this username last year
      [room.student.lrn, 'Diaz, Juan'],
    ]) {
      await completed({ student_lrn, student_name });
    }
    await load();
    // Takes the "Surname, Name" out of each row. Rows without one, such as the header of a group,
    // give an empty list and vanish in flatMap.
    const names = () => rowsOf('results-table-body').flatMap(row => /\w+, \w+/.exec(row) ?? []);
    const others = ['Cruz, Benjie', 'Diaz, Juan', 'Perez, Juan', 'Perez, Pedro'];
    expect(names()).toEqual([...others, 'Vautista, Ana', 'Zamora, Ana']);

    // Now the class list knows the first LRN, and "Vautista" becomes "Bautista". It moves from
    // near the end to the front, so names must be corrected before they are sorted. Zamora has the
    // same digits with a suffix and is left alone.
    await apiClient.addStudent(lrns[0], 'Bautista, Ana', '', '', '');
    await load();
    const corrected = ['Bautista, Ana', ...others, 'Zamora, Ana'];
    expect(names()).toEqual(corrected);
    const offer = vi.spyOn(URL, 'createObjectURL');
    await page.exportResultsCSV();
    const csv = await (offer.mock.lastCall![0] as Blob).text();
    // The CSV must have the same names in the same order as the table. The lookbehind finds them
    // at the start of a quoted cell.
    expect(csv.match(/(?<=")\w+, \w+/g)).toEqual(corrected);
  });

  it('are found by a change of device too', async () => {
    await completed({ device_switch_count: 2 });
    await completed({ student_lrn: 'another' });
    await load();
    // Typed in small letters, while the table says "Switched Device (2x)". The first row is left
    // out below because it is the group's header.
    page.filterResults('switched device (2x)');
    expect(rowsOf('results-table-body').slice(1)).toEqual([
      expect.stringContaining('Ana Switched Device (2x) Fractions'),
    ]);
  });

  it('count against the set that the student sat, and the platform learns a missing score', async () => {
    // The score of 0 contradicts the answers, of which three are right in the order of SET 5.
    // Graded against another set, the count could come out differently.
    const { id } = await completed({ assigned_set: 'SET 5', answers: answersOf('SET 5', 3), score: 0 });
    await load();
    expect(rowsOf('results-table-body')[1]).toMatch(/Ana Fractions SET 5 27% \(3\/11\) Essay Pending/);
    // Nobody asks for this: drawing the table sets off the repair, which writes the score later.
    // Hence the wait. The answers are by then a list of all 11 graded items, no longer a map of
    // what was given.
    const row = await until(async () => (await room.rows()).find(({ score }) => score === 3));
    expect(JSON.parse(row.answers)).toHaveLength(11);

    page.viewResultDetails(id);
    const details = document.getElementById('result-details-content')!;
    expect(textOf(details.querySelector('.written'))).toBe('It <b>is</b> small.');
    // The list of essays is followed by its save button and is no last child, so this counts the
    // ten other items.
    expect(details.querySelectorAll('.answers:last-child .answer')).toHaveLength(10);
  });

  it('take the essay’s score, and keep the choice over polls and a closed dialog', async () => {
    const essay = graded(false, { type: 'essay', points: 10, essayPending: true });
    // Eight right answers of ten and an essay worth 10 points that nobody has scored.
    const answers = [...Array.from({ length: 10 }, (_, i) => graded(i < 8)), essay];
    const { id } = await completed({ score: 8, answers: JSON.stringify(answers) });
    await load();
    page.viewResultDetails(id);
    // Nothing is chosen yet. The list stands at "--", which must be refused rather than saved as
    // 0.
    await page.saveEssayScores(id, 1);
    // splice(0) hands over the texts and empties the list, so that later checks start from
    // nothing.
    expect(said.splice(0)).toEqual(['Please select a valid score from 1 to 10 for Essay 1.']);

    const choice = document.querySelector<HTMLSelectElement>('#essay-score-0')!;
    // Set without a change event, so the page has not been told of the choice. It survives the
    // next load only if the open dialog is not drawn again, which isConnected confirms.
    choice.value = '7';
    await load();
    expect(choice.isConnected && choice.value).toBe('7');
    // The handler sits on the list around the essays, so the event has to bubble. It keeps the
    // choice, and opening the dialog again puts it back.
    choice.dispatchEvent(new Event('change', { bubbles: true }));
    page.closeModal();
    page.viewResultDetails(id);
    await page.saveEssayScores(id, 1);
    expect(said).toEqual(["✅ Essay scores saved successfully! The student's final score has been updated."]);
    // 8 right answers and 7 of 10 points make 8.7, which is 79% of 11. The platform's own score
    // column holds the whole number, 9.
    expect(rowsOf('results-table-body')[1]).toContain('79% (8.7/11)');
    expect((await room.rows())[0].score).toBe(9);
    // The dialog comes back after a save, now drawn from the stored result.
    await until(() => document.querySelector('#view-results-modal.active'));
    expect(textOf(document.querySelector('#result-details-content .answer .badge'))).toBe('✅ Graded');
  });

  it('keep what another device has scored meanwhile, unless the teacher wants her own score', async () => {
    const essays = (...scores: (number | undefined)[]) =>
      JSON.stringify(scores.map(essayScore => graded(false, { type: 'essay', points: 10, essayScore })));
    const stored = async () =>
      JSON.parse((await room.rows())[0].answers).map(({ essayScore }: Row) => essayScore);
    const choose = (index: number, score: string) => {
      const list = document.querySelector<HTMLSelectElement>(`#essay-score-${index}`)!;
      list.value = score;
      list.dispatchEvent(new Event('change', { bubbles: true }));
    };
    // All three essays have 5 points when the dialog opens. Another device then gives 9 to the
    // first, and the teacher gives 7 to the second.
    const { id } = await completed({ answers: essays(5, 5, 5) });
    await load();
    page.viewResultDetails(id);
    await room.change(id, { status: 'completed', answers: essays(9, 5, 5) });
    choose(1, '7');
    await page.saveEssayScores(id, 3);
    await until(() => document.querySelector('#view-results-modal.active'));
    // The lists here still say 5 for the first essay, but she did not choose that, so the 9
    // stands. Her 7 meets an unchanged 5, so there is nothing to ask: the one text is the news of
    // the save.
    expect(await stored()).toEqual([9, 7, 5]);
    expect(said.splice(0)).toHaveLength(1);

    // With the tab's storage full, the choices live in memory alone. They must still be there when
    // the dialog is closed and opened again.
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('', 'QuotaExceededError');
    });
    choose(0, '10');
    choose(2, '8');
    page.closeModal();
    page.viewResultDetails(id);
    full.mockRestore();
    // The third essay gets 6 elsewhere while 8 is chosen here. Both sides have changed it, so this
    // time the teacher is asked, and she says no.
    await room.change(id, { status: 'completed', answers: essays(9, 7, 6) });
    vi.mocked(window.confirm).mockImplementationOnce(text => {
      said.push(String(text));
      return false;
    });
    await page.saveEssayScores(id, 3);
    await until(() => document.querySelector('#view-results-modal.active'));
    expect(said[0]).toContain('Essay 3: 6 of 10 points there, 8 here');
    // Her no concerns the third essay alone, which keeps the 6. The 10 for the first is saved,
    // since nobody else has changed that score since she saw it.
    expect(await stored()).toEqual([10, 7, 6]);
  });

  it('are still the teacher’s own where the reply to her first save was lost', async () => {
    const { id } = await completed({
      answers: JSON.stringify([graded(false, { type: 'essay', points: 10 })]),
    });
    await load();
    page.viewResultDetails(id);
    const choose = (score: string) => {
      const list = document.querySelector<HTMLSelectElement>('#essay-score-0')!;
      list.value = score;
      list.dispatchEvent(new Event('change', { bubbles: true }));
    };
    choose('7');
    // The platform carries out the request but the reply never arrives. Twice, so that a repeated
    // request fares no better and the page has to report a failure.
    await planFault({ method: 'PUT', path: `/api/results?id=${id}`, as: 'lost', times: 2 });
    await page.saveEssayScores(id, 1);
    choose('8');
    page.closeModal();
    await load();
    page.viewResultDetails(id);
    // The platform now has the 7, while the dialog had opened without a score. That looks like a
    // score from another device, which would stand. Because the page remembers having sent the 7,
    // it puts back the later choice of 8.
    expect(document.querySelector<HTMLSelectElement>('#essay-score-0')!.value).toBe('8');
    const badges = document.querySelectorAll('#result-details-content .answer .badge:not([hidden])');
    expect([...badges].map(textOf)).toEqual(['Not saved']);
    // The 7 on the platform is her own, so replacing it with 8 raises no question: said holds the
    // failure and the success, nothing between.
    await page.saveEssayScores(id, 1);
    expect(said).toEqual([
      'Failed to save essay scores. Please try again.',
      expect.stringContaining('saved successfully'),
    ]);
    expect(JSON.parse((await room.rows())[0].answers)[0].essayScore).toBe(8);
    // The dialog that comes back must not look for this result in the next test.
    await until(() => document.querySelector('#view-results-modal.active'));
  });

  it('get no point where nothing was written, and hold up no other essay', async () => {
    // The second essay is "No answer", which counts as blank. Its list begins at 0 and stands
    // there from the start. Scores left out are undefined, and JSON drops them.
    const essays = (...scores: number[]) =>
      JSON.stringify(
        ['My town.', 'No answer'].map((selected, index) =>
          graded(false, { type: 'essay', points: 10, selected, essayScore: scores[index] }),
        ),
      );
    // Chooses for the first essay alone and saves both. It uses id, which is declared below, so it
    // can't be called before that line has run.
    const scoreFirst = async (score: string) => {
      document.querySelector<HTMLSelectElement>('#essay-score-0')!.value = score;
      await page.saveEssayScores(id, 2);
      await until(() => document.querySelector('#view-results-modal.active'));
      return JSON.parse((await room.rows())[0].answers).map(({ essayScore }: Row) => essayScore);
    };
    const { id } = await completed({ answers: essays() });
    await load();
    page.viewResultDetails(id);
    // The blank essay is saved with its 0 without a choice by the teacher. Otherwise the result
    // would stay pending for good.
    expect(await scoreFirst('6')).toEqual([6, 0]);
    expect(rowsOf('results-table-body')[1]).not.toContain('Essay Pending');

    // A point given elsewhere meanwhile stays: nobody has chosen the 0 that stands here.
    await room.change(id, { status: 'completed', answers: essays(6, 1) });
    expect(await scoreFirst('7')).toEqual([7, 1]);
  });

  it('save their scores without taking the next student’s essays off the screen', async () => {
    const answers = JSON.stringify([graded(false, { type: 'essay', points: 10 })]);
    const rows: Row[] = [];
    for (const student_name of ['Ana', 'Ben']) {
      // Both essays have the same text and no score, so just the result's id tells Ana's dialog
      // from Ben's.
      rows.push(await completed({ answers, student_name, active_device_id: null }));
    }
    await load();
    page.viewResultDetails(rows[0].id);
    document.querySelector<HTMLSelectElement>('#essay-score-0')!.value = '4';
    // Not awaited: Ben's result is opened while Ana's is still being saved.
    const saving = page.saveEssayScores(rows[0].id, 1);
    page.closeModal();
    page.viewResultDetails(rows[1].id);
    await saving;
    // Time for a dialog that would wrongly come back for Ana. Without the wait, the check could
    // pass too early.
    await new Promise(resolve => setTimeout(resolve, 400));
    // The message begins with Ana's name, because another student is on the screen by now.
    expect(said).toEqual([expect.stringMatching(/^Ana\n\n✅ Essay scores saved/)]);
    expect(textOf(document.querySelector('.modal.active dd'))).toContain('Ben');
  });

  it('get no essay score for a text that arrived while the dialog was open', async () => {
    // The text is cut short because the time ran out. The whole text arrives from the student
    // after the dialog has opened.
    const essay = (selected: string) => JSON.stringify([graded(false, { type: 'essay', selected })]);
    const { id } = await completed({ answers: essay('My to'), submission_mode: 'timer' });
    await load();
    page.viewResultDetails(id);
    document.querySelector<HTMLSelectElement>('#essay-score-0')!.value = '1';
    await room.change(id, { status: 'completed', answers: essay('My town is small.') });
    await page.saveEssayScores(id, 1);
    // The teacher scored "My to", which is no longer what is stored. Nothing is written, and the
    // dialog comes back with the new text for her to read.
    expect(said).toEqual([expect.stringContaining('No score was saved')]);
    expect((await room.rows())[0].answers).toBe(essay('My town is small.'));
    await until(() => textOf(document.querySelector('.modal.active .written')) === 'My town is small.');

    document.querySelector<HTMLSelectElement>('#essay-score-0')!.value = '1';
    // The same with a result that is gone: the teacher is told, and no dialog opens for it.
    await room.remove(id);
    await page.saveEssayScores(id, 1);
    expect(said.slice(1)).toEqual([expect.stringContaining('this result has been deleted')]);
    expect(document.querySelector('.modal.active')).toBeNull();
  });

  it('are neither scored nor deleted by a reply of 200 that refuses', async () => {
    // The null in the list is no answer at all. Viewing and saving have to get past it.
    const { id } = await completed({ answers: JSON.stringify([graded(false, { type: 'essay' }), null]) });
    await load();
    for (const method of ['PUT', 'DELETE']) {
      // A status of 200 alone proves nothing: the body says that the request was refused, and the
      // page must report a failure.
      await planFault({ method, path: `/api/results?id=${id}`, status: 200, json: { success: false } });
    }
    page.viewResultDetails(id);
    document.querySelector<HTMLSelectElement>('#essay-score-0')!.value = '1';
    await page.saveEssayScores(id, 1);
    await page.deleteResult(id);
    // The text between these two is the question before the deletion.
    expect([said[0], said[2]]).toEqual([
      'Failed to save essay scores. Please try again.',
      'Failed to delete result. Please try again.',
    ]);
  });

  it('tell in their row and details which of two lessons of one title they are of', async () => {
    const { id } = await completed();
    await load();
    const lessonShown = () => {
      page.loadResultsTable();
      page.viewResultDetails(id);
      return [
        textOf(document.querySelector('#results-table-body td.in-title')!),
        textOf(document.querySelectorAll('#result-details-content dd')[1]),
      ];
    };
    expect(lessonShown()).toEqual(['Fractions', 'Fractions']);
    // A second lesson with the same title. Now the title alone is ambiguous, and both the table
    // and the details put the code before it. The table has to be drawn again for that, since its
    // lookups are renewed there.
    storage.lessons = [...storage.lessons, { ...room.lesson, id: 0, code: 'OTHER1' }];
    expect(lessonShown()).toEqual(Array(2).fill(`${room.lesson.code}: Fractions`));
  });

  it('of lessons whose titles encode alike are two groups', async () => {
    // The titles differ in their last sign only. If the ids of their groups were the same, one
    // record would overwrite the other and there would be a single group.
    for (const lesson_title of ['Qz?', 'Qz>']) await completed({ lesson_title, active_device_id: null });
    await load();
    // Results that have outlived their lesson are known by their own titles.
    storage.lessons = [];
    page.loadResultsTable();
    const groups = Object.values(page._resultGroups).filter(({ lessonTitle }) =>
      lessonTitle.startsWith('Qz'),
    );
    expect(groups).toHaveLength(2);
    // Later tests take the last key of this record for the group just drawn. Entries left here
    // could stand behind it.
    for (const id of Object.keys(page._resultGroups)) delete page._resultGroups[id];
  });

  it('leave as a group; what could not be deleted stays, and each student’s page hears of it', async () => {
    const rows: Row[] = [];
    for (const name of ['A', 'B', 'C']) {
      rows.push(await completed({ student_name: name, active_device_id: null }));
    }
    await load();
    const heard: unknown[] = [];
    const stop = listen(DEVICE_CHANNEL, ({ resultId }) => heard.push(resultId));
    // Bound before the spy takes its place; otherwise the replacement below would call itself.
    const remove = apiClient.deleteResult.bind(apiClient);
    // A is deleted as usual, B fails, and C is deleted twice. The second request for C finds no
    // row, yet C must count as deleted.
    vi.spyOn(apiClient, 'deleteResult').mockImplementation(async id => {
      if (id === rows[1].id) throw new Error('Request timed out');
      await remove(id);
      // The reply to the last is lost, and the browser repeats the request.
      return id === rows[2].id ? remove(id) : {};
    });
    await page.deleteResultGroup(Object.keys(page._resultGroups).at(-1)!);
    expect(said[0]).toMatch(
      /^🗑 Delete ALL 3 results for:\n\n📘 Lesson: Fractions\n🏫 Class: No Grade - No Section/,
    );
    expect(said[1]).toBe('Deleted 2, failed 1. Failed rows kept — try again.');
    // The header of the group and the one row that is left, B's.
    expect(rowsOf('results-table-body')).toHaveLength(2);
    // Messages on the channel arrive later than the deletion returns. A and C are announced, but
    // not B, whose result is still there.
    await until(() => heard.length === 2);
    stop();
    expect(heard).toEqual([rows[0].id, rows[2].id]);
  });

  it('of two lessons with one title are not deleted as one without a word', async () => {
    await completed();
    await completed({ student_lrn: 'another' });
    await load();
    const [first, second] = storage.results;
    // Moves the second result to another lesson of the same title, on the page alone. The table
    // still shows one group, so the question has to say that two lessons are in it, with their
    // codes and counts.
    storage.results = [first, { ...second, lessonId: 'older', lessonCode: 'OLD999' }];
    page.loadResultsTable();
    // Notes the question and answers no, so nothing is deleted and no second text follows.
    vi.mocked(window.confirm).mockImplementation(text => !said.push(String(text)));
    await page.deleteResultGroup(Object.keys(page._resultGroups).at(-1)!);
    expect(said).toEqual([
      expect.stringContaining(`2 lessons have this title: ${room.lesson.code} (1), OLD999 (1).`),
    ]);
  });

  it('forget only the deleted attempt on this browser, also where the reply is lost', async () => {
    const { id } = await completed();
    await load();
    const backup = (lrn: string) =>
      JSON.stringify({ currentSession: { student: { lrn }, lesson: { id: room.lesson.id } } });
    // Belongs to another student of the same lesson. Deleting Ana's result must not clear it.
    localStorage.setItem('ovrana_assessment_backup', backup('somebody else'));
    // The row is deleted, though no reply says so. The page still has to find that out and report
    // success.
    await planFault({ method: 'DELETE', path: `/api/results?id=${id}`, as: 'lost' });
    await page.deleteResult(id);
    expect(said).toEqual([
      'Are you sure you want to delete the result for "Ana" (Fractions)?\n\nThis will allow the student to retake the assessment.',
      'Result for Ana deleted successfully.\n\nThe student can now retake this assessment.',
    ]);
    expect(localStorage.getItem('ovrana_assessment_backup')).toContain('somebody else');
    expect(await room.rows()).toEqual([]);
  });

  it('stay when their student has handed in since the table was drawn, until the teacher has seen that', async () => {
    const rows = [
      await completed({ submission_mode: 'timer', score: 3 }),
      await completed({ student_lrn: 'ben' }),
    ];
    await load();
    // The student's own hand-in replaces what the timer had sent, after the table was drawn. Ten
    // right answers and an unread essay make 10/11, or 91%.
    const own = {
      submission_mode: 'online',
      submitted_at: new Date().toISOString(),
      answers: answersOf('SET 1', 10),
    };
    await room.change(rows[0].id, own);
    // The row is no longer the one that the teacher saw, so it stays, and the table is drawn with
    // the new score for her to look at.
    await page.deleteResult(rows[0].id);
    expect(said.at(-1)).toContain('was not deleted: it has changed since you saw it');
    expect(rowsOf('results-table-body').join()).toContain('91% (10/11)');
    // Changed once more, so deleting the group takes just Ben's result. The text must name Ana as
    // the one left.
    await room.change(rows[0].id, { submitted_at: '2026-01-05T01:00:00.000Z' });
    await page.deleteResultGroup(Object.keys(page._resultGroups).at(-1)!);
    expect(said.at(-1)).toMatch(/^Deleted 1, failed 1.*Changed since you saw them: Ana$/s);
    expect(await room.rows()).toHaveLength(1);

    // A question of the browser stands open while the row that was read waits for the page.
    const read = apiClient.getResults.bind(apiClient);
    // The hand-in arrives right after the row was read, and the clock jumps ten seconds ahead. A
    // row read that long ago must not decide about a deletion.
    const now = Date.now();
    vi.spyOn(apiClient, 'getResults').mockImplementationOnce(async (...asked) => {
      const reply = await read(...asked);
      await room.change(rows[0].id, own);
      vi.spyOn(Date, 'now').mockReturnValue(now + 10_000);
      return reply;
    });
    await page.deleteResult(rows[0].id);
    expect(await room.rows()).toHaveLength(1);
    // The replaced reading applied once. This time the teacher has seen the newest state, and the
    // result goes.
    await page.deleteResult(rows[0].id);
    expect(await room.rows()).toEqual([]);
  });

  it('free their student to take the lesson again only with the last of them', async () => {
    const newest = await completed();
    const older = await completed({ submitted_at: '2026-06-08T08:00:00Z', active_device_id: null });
    await load();
    await page.deleteResult(older.id);
    await page.deleteResult(newest.id);
    // The second paragraph of each text: a question and an outcome for the older result, then the
    // same for the newest. While one result is left, the student is not free to retake.
    expect(said.map(text => text.split('\n\n')[1])).toEqual([
      'The student has another result for this assessment. It stays and counts.',
      'The student’s other result for this assessment counts.',
      'This will allow the student to retake the assessment.',
      'The student can now retake this assessment.',
    ]);
  });

  it('free nobody to take an ended lesson again, which is said before and after', async () => {
    const results = [await completed(), await completed({ student_lrn: 'Ben' })];
    await load();
    // The lesson has ended, which is known to the page alone here. Deleting a result no longer
    // lets anybody in, so no text may speak of a retake.
    storage.lessons = [{ ...room.lesson, endDate: '2026-01-01' }];
    await page.deleteResult(results[0].id);
    page.loadResultsTable();
    await page.deleteResultGroup(Object.keys(page._resultGroups).at(-1)!);
    // Two texts come from the single deletion, before and after, and one from the group.
    expect(said).toHaveLength(3);
    for (const text of said)
      expect(text).toMatch(/ended\. Before it can be taken again, give it a later end date/);
    expect(said.join()).not.toMatch(/retake/);
  });
});

describe('result files', () => {
  /** What the page offers as a download. */
  async function exported(run: () => Promise<void>): Promise<string> {
    // The file is read from the Blob that the page turns into a download address, so nothing has
    // to be saved.
    const offer = vi.spyOn(URL, 'createObjectURL');
    await run();
    return (offer.mock.calls[0][0] as Blob).text();
  }

  async function choose(text: string): Promise<void> {
    const files = [new File([text], 'results.json')];
    // Stands for the change event of a file field, with no more of it than the import is expected
    // to use.
    await page.importResults({ target: { files, value: 'results.json' } } as unknown as Event);
  }

  it('show the score of the table, as do the overview, the analysis and the backup', async () => {
    // 1 + 1 + 0 + 3/10 makes 2.3 of 4, or 57.5%. The stored score of 2 must lose against this sum
    // in each of the places checked. The overview, the table and the CSV round to 58%, while the
    // analysis keeps 57.5.
    const essay = graded(false, { type: 'essay', points: 10, essayScore: 3 });
    await completed({
      score: 2,
      total_questions: 4,
      answers: JSON.stringify([graded(true), graded(true), null, essay]),
    });
    await page.loadAllData(true);
    expect(page.updateDashboardStats().averageScore).toBe(58);
    expect(await exported(() => page.exportResultsCSV())).toContain('58%,2.3,4');
    expect(analyzeItems(storage.results, undefined, []).studentDetails[0].score).toBe(2.3);
    expect(retentionEntry(room.lesson, storage.results, '')).toMatchObject({
      results: [{ score: 2.3 }],
      itemAnalysis: { averagePercentage: 57.5 },
    });
    page.loadResultsTable();
    expect(rowsOf('results-table-body')[1]).toContain('58% (2.3/4)');
  });

  it('hold a score that was corrected on another device since the last poll', async () => {
    // With no answers to count, the stored score is what is shown.
    const stored = { score: 1, total_questions: 4, answers: '[]', lesson_title: 'Fraktions' };
    const { id } = await completed(stored);
    await load();
    await room.change(id, { score: 2 });
    // The export reads the results anew, so it has 2 of 4 although the page last saw 1.
    expect(await exported(() => page.exportResultsCSV())).toContain('"Fractions","N/A",50%,2,4');
    vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Failed to fetch'));
    await page.exportResultsCSV();
    // When reading fails, the export goes on with what the page has and says so. The text after
    // this one belongs to the export itself.
    expect(said.at(-2)).toContain('The newest results could not be read');
  });

  it('are not imported while the results that exist can’t be read', async () => {
    await completed({ score: 1, total_questions: 1, submitted_at: '2026-03-01T02:00:00.000Z' });
    await load();
    const file = await exported(() => page.exportResults());
    // The page now knows of no results and can't read them either. Importing would take the
    // existing one for new and store it twice, so the import must stop.
    storage.results = [];
    vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Failed to fetch'));
    await choose(file);
    expect(said.at(-1)).toContain('❌ Error importing results file.');
    expect(await room.rows()).toHaveLength(1);
  });

  it('bring back what was exported, with its set; what is here already is passed over', async () => {
    const report = JSON.stringify({ totalViolations: 2 });
    const answers = JSON.stringify([graded(true), graded(false)]);
    const date = '2026-03-01T02:00:00.000Z';
    await completed({
      score: 1,
      total_questions: 2,
      answers,
      assigned_set: 'SET 7',
      submitted_at: date,
      submission_mode: 'timer',
      violation_report: report,
      // The title has been mended since.
      lesson_title: 'Fraktions',
    });
    await load();
    const file = await exported(() => page.exportResults());
    expect(JSON.parse(file)).toMatchObject({
      version: '1.0',
      exportedBy: storage.currentTeacher!.email,
      totalResults: 1,
    });
    await choose(file);
    const skipped = '✅ Import completed!\n\nSuccessful: 0\nSkipped (duplicates): 1\nFailed: 0';
    // Found again although the row has a different title from its lesson by now.
    expect(said.at(-1)).toBe(skipped);
    // As another program may write the same.
    await choose(
      file.replace(/"lessonId": (\d+)/, '"lessonId": "$1"').replaceAll(date, '2026-03-01 02:00:00'),
    );
    // A lesson number written as text, or a time without its T and Z, must not make a known result
    // look new.
    expect(said.at(-1)).toBe(skipped);

    const [{ id }] = await room.rows();
    await room.remove(id);
    await load();
    // The backup of an ended lesson names the lesson as it was before it was deleted and brought back.
    const { results } = JSON.parse(file);
    // Here the lesson's number is unknown to the platform, so the result has to find its lesson by
    // other means than the id.
    const backup = {
      version: '2.0',
      lessons: [{ lesson: {}, results: [{ ...results[0], lessonId: 999_999_999 }] }],
    };
    const create = apiClient.createResult.bind(apiClient);
    // The reply is lost, and the browser repeats the request.
    vi.spyOn(apiClient, 'createResult').mockImplementation(async row => create(row).then(() => create(row)));
    await choose(JSON.stringify(backup));
    expect(said.at(-1)).toContain('Successful: 1');
    const [row, ...others] = await room.rows();
    // The row is asked for twice but must exist once.
    expect(others).toEqual([]);
    const lesson_id = storage.lessons[0].id;
    expect(row).toMatchObject({ lesson_id, score: 1, total_questions: 2, assigned_set: 'SET 7' });
    // The student's phone may still be without a line, and have more than the dashboard could hand in.
    expect(row).toMatchObject({ submitted_at: date, submission_mode: 'timer' });
    expect(JSON.parse(row.violation_report)).toMatchObject({ totalViolations: 2 });
  });

  // The same question texts as in the lesson's pages, so that an import can recognise the quiz by
  // them.
  const sameQuestions = [...words.map(word => `Write ${word}`), 'Tell of your town'].map(question =>
    graded(true, { question }),
  );

  /** An older export, of a lesson that has been deleted since. */
  const oldFile = (answers: unknown[], ...students: string[]) =>
    JSON.stringify({
      version: '1.0',
      results: students.map(studentLrn => ({
        lessonId: 999_999_999,
        lessonTitle: 'Fractions',
        studentLrn,
        answers,
        date: '2026-01-05T01:00:00.000Z',
      })),
    });

  it('join another lesson of the same title only with the same questions, or when the teacher says so', async () => {
    const { id } = room.lesson;
    await load();
    // Turned round, because a set may ask in another order. The same eleven questions still mean
    // the same quiz.
    await choose(oldFile(sameQuestions.toReversed(), 'ana'));
    expect(said).toHaveLength(2);
    expect((await room.rows()).map(row => row.lesson_id)).toEqual([id]);

    const other = oldFile([graded(true)], 'ben', 'cara');
    // Says no to the one question about other questions and yes to the rest. It is asked once for
    // both students. Their results are imported, but not into this lesson, whose rows still list
    // ana alone.
    vi.spyOn(window, 'confirm').mockImplementation(text => {
      said.push(String(text));
      return !String(text).includes('other questions');
    });
    await choose(other);
    expect(said.filter(text => text.includes('other questions'))).toHaveLength(1);
    expect(said.at(-1)).toContain('Successful: 2');
    expect((await room.rows()).map(row => row.student_lrn)).toEqual(['ana']);
  });

  it('join the lesson with their code where its make-up test asks the same', async () => {
    const { id, title, code, teacherId: teacher_id } = room.lesson;
    const makeUp = `${code}-M`;
    // Two lessons now have the same title and the same questions, so neither can decide. What is
    // left is the classroom code in each result. It also serves as the username, which makes the
    // outcome easy to read.
    await apiClient.createLesson({ title, classroom_code: makeUp, teacher_id, question_pages: pages });
    await load();
    const answers = sameQuestions;
    const results = [code, makeUp].map((classroomCode, index) => ({
      ...{ lessonId: 999_999_998 + index, lessonTitle: title, classroomCode, studentLrn: classroomCode },
      ...{ answers, date: '2026-01-05T01:00:00.000Z' },
    }));
    await choose(JSON.stringify({ version: '1.0', results }));
    const other = storage.lessons.find(lesson => lesson.code === makeUp)!.id;
    await load();
    const lessonsOf = storage.results.map(({ studentLrn, lessonId }) => [studentLrn, lessonId]);
    expect(Object.fromEntries(lessonsOf)).toEqual({ [code]: id, [makeUp]: other });
  });

  it('of each section go to a copy of their own where its copies of a quiz have come back under new codes', async () => {
    const { id, title, code, teacherId: teacher_id } = room.lesson;
    await apiClient.createLesson({ title, classroom_code: `${code}-B`, teacher_id, question_pages: pages });
    await load();
    // Neither the numbers nor the codes exist here, but there are two copies of the quiz for two
    // sections. Each section must get its own: mixed, the results of ROSAL and LUNA could not be
    // told apart.
    const results = ['ROSAL', 'LUNA'].map((classroomCode, index) => ({
      ...{ lessonId: 999_999_998 + index, lessonTitle: title, classroomCode, studentLrn: classroomCode },
      ...{ answers: sameQuestions, date: '2026-01-05T01:00:00.000Z' },
    }));
    await choose(JSON.stringify({ version: '1.0', results }));
    expect((await room.rows()).map(row => row.lesson_id)).toEqual([id]);
    // LUNA alone, a second time. It must be found where it went before, not sent to the first copy
    // because that one is now the only choice to make.
    await choose(JSON.stringify({ version: '1.0', results: results.slice(1) }));
    expect(said.at(-1)).toContain('Skipped (duplicates): 1');
  });

  it.each([
    ['2026-01-12T07:00', null, true],
    [null, '2026-01-02T17:00', false],
  ])(
    'join a lesson that gives the same quiz at another time (%s to %s) only if the teacher says so',
    async (start_date, end_date, isAsked) => {
      // The result is of 5 January. In the first case the lesson begins on the 12th, after it, so
      // the teacher is asked. In the second it had ended on the 2nd, and the result stays apart
      // without a question.
      const { id, code, teacherId: teacher_id } = room.lesson;
      await apiClient.updateLesson(code, { teacher_id, start_date, end_date });
      // An ended lesson without results would be deleted.
      await completed();
      await load();
      let belongs = false;
      // Notes each text and says yes, except to the question about a later beginning, which gets a
      // no until belongs is set.
      vi.mocked(window.confirm).mockImplementation(
        text => Boolean(said.push(String(text))) && (belongs || !text!.includes('begins after')),
      );
      // One row is in the lesson from the start. After the teacher's yes, the second import moves
      // the result there and makes it 2. The page has two results both times, so nothing was
      // stored double.
      for (const stored of [1, isAsked ? 2 : 1]) {
        await choose(oldFile(sameQuestions, 'ana'));
        expect(said.some(text => text.includes('the same questions, but begins after'))).toBe(isAsked);
        expect((await room.rows()).filter(row => row.lesson_id === id)).toHaveLength(stored);
        expect(storage.results).toHaveLength(2);
        belongs = true;
      }
    },
  );

  it('of another platform’s lesson stay apart from the one that has its number and title here', async () => {
    const { id: lessonId, title: lessonTitle, code: classroomCode } = room.lesson;
    // Number, title and code all match the lesson here, but the date lies before it. These must be
    // another year's results, not new rows beside ana's.
    const from = { lessonId, lessonTitle, classroomCode, date: '2025-07-05T01:00:00.000Z' };
    const results = [
      { ...from, studentLrn: room.student.lrn, answers: [graded(true)] },
      // Who never handed in has no date.
      { ...from, studentLrn: 'ben', answers: {}, status: 'in_progress', date: null },
    ];
    await apiClient.updateLesson(classroomCode, {
      teacher_id: room.student.teacherId,
      start_date: '2026-01-05T07:00',
    });
    // Somebody has taken this year's already.
    await completed({ student_lrn: 'ana', lesson_title: lessonTitle });
    await load();
    // The second import must find both results where the first has put them, also the one without
    // a date.
    for (const outcome of ['Successful: 2', 'Skipped (duplicates): 2']) {
      await choose(JSON.stringify({ version: '1.0', results }));
      expect(said.at(-1)).toContain(outcome);
    }
    expect((await room.rows()).map(row => row.student_lrn)).toEqual(['ana']);
    // Two years ago, that number was another lesson's.
    const earlier = { ...from, lessonTitle: 'Earlier', date: '2024-07-05T01:00:00.000Z', studentLrn: 'ben' };
    await choose(JSON.stringify({ version: '1.0', results: [earlier] }));
    await load();
    // This year's lesson, last year's and the one called "Earlier" make three, although the files
    // give the same number for all of them.
    expect(new Set(storage.results.map(result => result.lessonId)).size).toBe(3);
  });

  it('find their lesson by number and title where the platform doesn’t say when it was made', async () => {
    const { id: lessonId, title: lessonTitle } = room.lesson;
    const startDate = '2026-01-12T07:00';
    // The result is older than the lesson's start, which alone could speak against it. With no
    // createdAt to compare, the number and title together are enough.
    storage.lessons = storage.lessons.map(lesson => ({ ...lesson, startDate, createdAt: undefined }));
    const entry = { lessonId, lessonTitle, studentLrn: 'ana', answers: [graded(true)] };
    await choose(
      JSON.stringify({ version: '1.0', results: [{ ...entry, date: '2026-01-05T01:00:00.000Z' }] }),
    );
    expect((await room.rows()).map(row => row.student_lrn)).toEqual(['ana']);
  });

  it('of a substitute go to the learners whom this class list knows by other usernames', async () => {
    const { lrn, name } = room.student;
    const { id: lessonId, title: lessonTitle } = room.lesson;
    const entry = { lessonId, lessonTitle, answers: [graded(true)], date: '2026-01-05T01:00:00.000Z' };
    // Both usernames are the known LRN with a suffix. The first has the learner's name too and
    // goes to her username. The second has another name, so it keeps its own.
    const results = [
      { ...entry, studentLrn: `${lrn}-7QWX`, studentName: name },
      { ...entry, studentLrn: `${lrn}-8ABC`, studentName: 'Somebody Else' },
    ];
    await choose(JSON.stringify({ version: '1.0', results }));
    expect((await room.rows()).map(row => row.student_lrn)).toEqual([`${lrn}-8ABC`, lrn]);
  });

  it('that come before the class list join its learners once they are imported again', async () => {
    const { id: lessonId, title: lessonTitle } = room.lesson;
    // Twelve digits that no class list has yet.
    const lrn = `9${Date.now()}`.slice(0, 12);
    const entry = { lessonId, lessonTitle, answers: [graded(true)], date: '2026-01-05T01:00:00.000Z' };
    const results = [{ ...entry, studentLrn: `${lrn}-K38J`, studentName: 'Dela Cruz, Ana' }];
    const usernames = async () => (await room.rows()).map(row => row.student_lrn);
    await choose(JSON.stringify({ version: '1.0', results }));
    // Without a learner to match, the suffix is dropped. Once the class list has the same digits
    // and name under another suffix, importing again moves the result there instead of adding a
    // second row.
    expect(await usernames()).toEqual([lrn]);
    await apiClient.addStudent(`${lrn}-7QWX`, 'Dela Cruz, Ana', '', '', '');
    await load();
    await choose(JSON.stringify({ version: '1.0', results }));
    expect(await usernames()).toEqual([`${lrn}-7QWX`]);
  });

  it('never get into a colleague’s lesson, whose students could not take it again', async () => {
    const hers = await newClassroom([], { title: 'Decimals' });
    // The number is a real lesson's on this platform, but not one of this teacher's. The results
    // are imported all the same, and none may appear among the colleague's rows.
    const { id: lessonId, title: lessonTitle, code: classroomCode } = hers.lesson;
    const results = ['ana', 'ben'].map(studentLrn => ({ lessonId, lessonTitle, classroomCode, studentLrn }));
    const file = JSON.stringify({ version: '1.0', results });
    await choose(file);
    expect(said.at(-1)).toContain('Successful: 2');
    expect(await hers.rows()).toEqual([]);
  });

  it('leave an attempt that is under way in a colleague’s copy of the lesson to her', async () => {
    const { id: lessonId, title: lessonTitle, code: classroomCode } = (await newClassroom(pages)).lesson;
    const from = { lessonId, lessonTitle, classroomCode };
    const answers = sameQuestions;
    // The colleague's copy asks the same questions. Ben has finished and joins the lesson here;
    // Ana's attempt is still under way there, so it is counted in the message and not imported.
    const results = [
      { ...from, studentLrn: 'ana', status: 'in_progress', answers: {} },
      { ...from, studentLrn: 'ben', answers },
    ];
    await load();
    await choose(JSON.stringify({ version: '1.0', results }));
    expect((await room.rows()).map(row => row.student_lrn)).toEqual(['ben']);
    expect(said.at(-1)).toContain('under way when the file was made: 1');
  });

  it('bring no attempt back that was reset after the export', async () => {
    const start_time = new Date().toISOString();
    const attempt = await room.write({ status: 'in_progress', start_time, answers: '{"question-0":"OLD"}' });
    await load();
    const file = await exported(() => page.exportResults());
    // The attempt is taken back after the file was made. Importing it would undo the reset, so it
    // is passed over and counted.
    await room.remove(attempt.id);
    await choose(file);
    expect(said.at(-1)).toContain('Successful: 0');
    expect(said.at(-1)).toContain('under way when the file was made: 1');
    expect(await room.rows()).toEqual([]);
  });

  it('join their lesson, with the scores given since, where it has come back after them', async () => {
    const submitted_at = '2026-01-05T01:00:00.000Z';
    const { teacherId: teacher_id } = room.student;
    // The result still points to the lesson's former number, and its score of 9 was given after
    // the export. The import must move this row to the present lesson rather than write the file's
    // older score over it.
    await completed({ lesson_id: 999_999_999, teacher_id, submitted_at, score: 9, active_device_id: null });
    await load();
    await choose(oldFile([graded(true)], room.student.lrn));
    expect(said.at(-1)).toContain('Successful: 1');
    expect(await room.rows()).toMatchObject([{ score: 9 }]);
    expect(storage.results).toHaveLength(1);
  });

  it('pass over a student who is taking the lesson again', async () => {
    await load();
    const read = apiClient.getResults.bind(apiClient);
    // The first reading goes through as usual. The attempt appears with the second, so a check
    // against the first alone would miss it.
    const reading = vi.spyOn(apiClient, 'getResults').mockImplementationOnce(read);
    // He begins while his teacher is asked to which lesson the results belong.
    reading.mockImplementationOnce(async () => {
      await room.write({ status: 'in_progress', start_time: new Date().toISOString() });
      return read();
    });
    // Written in small letters, since a username counts as the same in either case. Ben's result
    // is imported; this student's is not, because of the running attempt.
    await choose(oldFile(sameQuestions, room.student.lrn.toLowerCase(), 'ben'));
    expect(said.at(-1)).toContain('Successful: 1');
    expect(said.at(-1)).toContain('taking the lesson now: 1');
    expect((await room.rows()).map(row => row.status).sort()).toEqual(['completed', 'in_progress']);
  });

  it('summarise for spreadsheets, and run no formula there', async () => {
    await completed({
      student_name: '=1+1',
      lesson_title: 'Say "hi"',
      score: 8.7,
      total_questions: 11,
      answers: '[]',
    });
    await load();
    // It has outlived its lesson; otherwise it would come under the lesson's title.
    storage.lessons = [];
    const [header, line] = (await exported(() => page.exportResultsCSV())).split('\n');
    expect(header).toBe(
      'Username,Name,Lesson,Lesson Code,Score %,Correct,Total,Status,Time Taken (seconds),Date',
    );
    const { lrn } = room.student;
    // The apostrophe before =1+1 makes a spreadsheet take it as text, and quotes within a cell are
    // doubled. 8.7 of 11 is 79%, taken from the stored score because there are no answers.
    expect(line).toBe(`"${lrn}","'=1+1","Say ""hi""","N/A",79%,8.7,11,"completed",N/A,"N/A"`);
  });

  it.each([
    [
      '{"results": []}',
      '⚠️ Invalid results file format. Please select a valid Ovrana Online results export file.',
    ],
    ['{"version": "1.0", "results": []}', '⚠️ The results file is empty.'],
    ['{"version": "1.0", "results": 5}', '❌ Error importing results file.'],
    ['PK', '❌ Error importing results file.'],
  ])('say what is wrong with %s', async (text, words) => {
    await choose(text);
    expect(said[0]).toContain(words);
  });
});

describe('attempts under way', () => {
  // An attempt of 30 minutes that began five minutes and one second ago, unless a test says
  // otherwise.
  const start = (row: Row = {}, minutesAgo = 5) =>
    room.write({
      status: 'in_progress',
      // The platform tells its time in whole seconds, and may seem to be one behind.
      start_time: new Date(Date.now() - minutesAgo * 60_000 - 1000).toISOString(),
      quiz_timer: 30,
      student_name: 'Ana',
      ...row,
    });
  const timeOf = ({ id }: Row) => document.getElementById(`timer-${id}`)!;

  // Starting a second early means that 25 minutes may show as 24:59, so both are accepted. With 4
  // minutes left the time is marked as short, and a timer of 0 means no limit.
  it.each([
    [5, 30, /^(25:00|24:5\d)$/, false],
    [26, 30, /^(4:00|3:5\d)$/, true],
    [90, 0, /^No limit$/, false],
  ])('%i minutes into %i show what is left', async (minutesAgo, quiz_timer, left, isShort) => {
    const row = await start({ quiz_timer, current_page: 3, answers: '{}' }, minutesAgo);
    await load();
    expect(textOf(timeOf(row))).toMatch(left);
    expect(timeOf(row).classList.contains('short')).toBe(isShort);
    expect(rowsOf('in-progress-table-body')[1]).toContain('Page 3 / 11');
    // Hiding the rows and showing them again must not lose the time that was written into them.
    page.filterProgress('nobody');
    page.filterProgress('');
    expect(textOf(timeOf(row))).toMatch(left);
  });

  it('end when their time is over, graded by the student’s own set', async () => {
    // One minute over its 30. Four answers are right, and the unread essay counts as one, so 5 is
    // stored. The table leaves the essay out and shows 4/11 as pending.
    await start({ assigned_set: 'SET 5', answers: answersOf('SET 5', 4) }, 31);
    // In any section: nobody has to look at the attempts.
    page.dashboardSync.isActive = true;
    await page.dashboardSync.performDashboardSync();
    const row = await until(async () => (await room.rows()).find(({ status }) => status === 'completed'));
    // The essay counts until it has been read.
    expect(row).toMatchObject({ score: 5, total_questions: 11, submission_mode: 'timer' });
    await until(() => rowsOf('results-table-body')[1]?.includes('(4/11) Essay Pending'));
  });

  it('are left to the student who has handed in or has been given time', async () => {
    const { id } = await start({ answers: answersOf('SET 1', 1) }, 31);
    await load();
    const own = { status: 'completed', score: 9, submission_mode: 'online' };
    // The page still believes that the attempt is running. It must look again before it ends it,
    // or it would overwrite the student's own score of 9.
    await room.change(id, own);
    await page.autoSubmitExpiredAssessment(id);
    expect((await room.rows())[0]).toMatchObject(own);
    // 31 minutes into 60 there is time left, though the page last knew of 30.
    await room.change(id, { status: 'in_progress', quiz_timer: 60 });
    await page.autoSubmitExpiredAssessment(id);
    expect((await room.rows())[0].status).toBe('in_progress');
  });

  it('are left to a page that wrote a moment ago, and to whoever has been given time on another device', async () => {
    const { code, teacherId: teacher_id } = room.lesson;
    const { id } = await start({ answers: answersOf('SET 1', 1) }, 31);
    const atWork = await start({ student_lrn: 'ben' }, 31);
    await load();
    // The time taken is just seconds behind the time since the start, so a page has written very
    // lately and is still at work.
    await room.change(atWork.id, { time_taken: 31 * 60 - 5 });
    // The lesson's timer is raised to 60 on another device, so neither attempt is over, although
    // their rows still say 30.
    await apiClient.updateLesson(code, { teacher_id, quiz_timer: 60 });
    await page.autoSubmitExpiredAssessment(id);
    expect((await room.rows()).map(({ status }) => status)).toEqual(['in_progress', 'in_progress']);

    // A copy, because the other tests share pages.
    const mended = structuredClone(pages);
    mended[0].questions[1].answer = 'no idea';
    await apiClient.updateLesson(code, { teacher_id, quiz_timer: 30, question_pages: mended });
    await page.autoSubmitExpiredAssessment(atWork.id);
    await page.autoSubmitExpiredAssessment(id);
    // With the timer back at 30, the attempt at work is still left alone and the other one ends.
    // It gets 3: one right answer, "no idea" now being right for the second item, and the unread
    // essay.
    expect(await room.rows()).toMatchObject([{ status: 'in_progress' }, { status: 'completed', score: 3 }]);
  });

  it('that were ended here keep the student’s own result, which arrives before the next poll', async () => {
    const { id } = await start({ answers: answersOf('SET 1', 4) }, 31);
    await load();
    await page.autoSubmitExpiredAssessment(id);
    const own = { submission_mode: 'online', score: 10, answers: '[{"isCorrect":true}]' };
    // The platform has the student's own result, while the page still has the one that it made
    // itself. Its repair must not write the older score back.
    await room.change(id, own);
    // Another lesson brings news. Scores are set right in the order of the list, so this one's comes last.
    const other = await completed({ student_lrn: 'another', answers: answersOf('SET 1', 2), score: 0 });
    storage.results = [...storage.results, readResult(other, room.lesson)];
    page.loadResultsTable();
    await until(async () => (await room.rows()).some(({ score }) => score === 2));
    expect((await room.rows()).find(row => row.id === id)).toMatchObject(own);
  });

  it('can be taken back, but not once they are handed in', async () => {
    const row = await start();
    await load();
    // Handed in after the page last read. The reset is refused, the row stays, and the attempt
    // leaves the table of those under way.
    await room.change(row.id, { status: 'completed', score: 2 });
    await page.resetStudentAttempt(row.id);
    expect(said.splice(0).at(-1)).toContain('already submitted');
    expect(await room.rows()).toHaveLength(1);
    expect(rowsOf('in-progress-table-body')).toEqual(['No students currently taking assessments']);

    await room.change(row.id, { status: 'in_progress' });
    await load();
    // The section has to be shown, since a hidden button can't take the focus. The button goes
    // with its row, and the focus must land in the search field instead of getting lost.
    document.getElementById('in-progress-section')!.classList.add('active');
    document.querySelector<HTMLElement>('#in-progress-table-body .delete')!.focus();
    await page.resetStudentAttempt(row.id);
    expect(document.activeElement?.id).toBe('progress-search-input');
    expect(said.at(-1)).toBe(
      'Student attempt has been reset. The student will be logged out and can now take the assessment again.',
    );
    expect(await room.rows()).toEqual([]);
    expect(storage.results).toEqual([]);
  });

  it.each([
    ['goes on', 0, '⚠️ Ana is still answering'],
    ['has begun anew', 60_000, ''],
  ])('are called reset unless a page with the questions %s, also after a while', async (_, later, notice) => {
    // Just setTimeout is replaced, so the page's later checks can be brought forward while Date
    // still tells the real time.
    vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true });
    // The attempt began about 300 seconds ago. With 295 seconds taken it was being answered a
    // moment ago; with 60 it has been quiet for minutes.
    const { id, start_time } = await start({ time_taken: notice ? 295 : 60 });
    await load();
    await page.resetStudentAttempt(id);
    expect(said.at(-1)).toContain(notice ? 'was answering a moment ago' : 'has been reset');
    await vi.advanceTimersByTimeAsync(15_000);
    // The same start time means that the old page has written its attempt back. A start one minute
    // later is a new attempt, for which there must be no notice.
    await start({ start_time: new Date(Date.parse(start_time) + later).toISOString() });
    await load();
    const shown = () => textOf(document.querySelector('.deadline-notification strong'));
    await vi.advanceTimersByTimeAsync(15_000);
    expect(shown()).toBe(notice);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(shown()).toBe(notice);
    vi.useRealTimers();
    // In the second case there is no notice to close.
    document.querySelector<HTMLElement>('.notification-close')?.click();
    expect(shown()).toBe('');
  });
});

// Last, since the page keeps to the time that it is told here.
it('dates a file by the platform where the device’s clock has stopped', async () => {
  await completed();
  const today = () => new Date().toISOString().slice(0, 10);
  // Midnight may pass during the test, so the day before and the day after the export are both
  // accepted.
  const before = today();
  // The device now believes that it is 2010. The file's name must still have today's date, which
  // the page can learn from the platform alone.
  vi.setSystemTime(new Date('2010-01-01'));
  await load();
  await page.exportResults();
  vi.useRealTimers();
  expect([before, today()]).toContain(/Ovrana_Results_Complete_(.*?)\.json/.exec(said[0])?.[1]);
});
