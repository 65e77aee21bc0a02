/*
 * Plays the whole life of a backup offer on a dashboard opened afresh for each test: a lesson is
 * given an end in the past, the check offers it, buttons are pressed, and the rows left on the
 * platform are counted. The check reads lessons from the page's store, so the helper that ends a
 * lesson also reloads the store. What the page says in its confirm and alert boxes is collected in
 * one list, and the tests wait for that list to grow to know that the work is over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listenForActions } from '../../core/actions';
import { apiClient } from '../../core/api/client';
import { page } from '../../core/page';
import { storage } from '../../core/store';
import type { QuestionPage } from '../../domain/question-format/question';
import { until } from '../../testing/screen';
import { answerDialogs, openDashboard, textOf } from '../testing';

// The dialog's buttons have nothing but a data-action, so without this listener a press would do
// nothing.
listenForActions();

const pages: QuestionPage[] = [
  {
    pageNumber: 1,
    type: 'identification',
    questionsText: 'Q: Planet\nA: Mars',
    questions: [{ type: 'identification', question: 'Planet', answer: 'Mars' }],
  },
];
/**
 * Sent to the platform as JSON text, and expected back as this array once the backup has been
 * imported.
 */
const answers = [
  { question: 'Planet', selected: 'Mars', correct: 'Mars', isCorrect: true, type: 'identification' },
];
/**
 * Fixed, so that the first test can tell that an imported result keeps its own time instead of
 * getting the time of the import.
 */
const submitted_at = '2026-03-01T02:00:00.000Z';
/**
 * Fractions and negative numbers work too: 14.9 lies just inside the 15 days, and -400 gives a
 * time 400 days ahead.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

let room: Awaited<ReturnType<typeof openDashboard>>;
/**
 * Holds the texts of confirm and alert in order. With the usual confirm, the question is said[0]
 * and the outcome said[1]. A test that replaces the confirm for one call keeps that question out
 * of the list.
 */
let said: string[];

const dialog = () => document.querySelector<HTMLElement>('#lesson-retention-modal.active');
/**
 * Throws when the dialog is closed, so a press also proves that it is open.
 */
const press = (selector: string) => dialog()!.querySelector<HTMLElement>(selector)!.click();

/** A lesson that ended so many days ago and was renamed after a student had taken it. */
async function endLesson(days: number): Promise<void> {
  const { code, teacherId: teacher_id } = room.lesson;
  await apiClient.updateLesson(code, {
    teacher_id,
    title: 'Planets',
    quiz_timer: 0,
    end_date: daysAgo(days),
  });
  // The check fetches results but takes the lessons from the store, which must know the new end
  // first.
  await page.loadAllData(true);
}

beforeEach(async () => {
  // Closing the dialog stores the dismissed lessons and the time here. Left over from another
  // test, they could hold back an offer.
  localStorage.clear();
  room = await openDashboard(pages);
  said = answerDialogs();
  await room.write({
    status: 'completed',
    student_name: 'Ana',
    lesson_title: 'Fractions',
    answers: JSON.stringify(answers),
    score: 1,
    total_questions: 1,
    assigned_set: 'SET 4',
    submitted_at,
  });
});

afterEach(() => {
  page.dashboardSync.stop();
  vi.restoreAllMocks();
});

/** Chooses the file wherever the page next asks for one. */
function answerFilePicker(text: string): void {
  // A plain function, since `this` must be the input that was clicked. It serves a single click,
  // so it has to be set up right before the import that asks for a file.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementationOnce(function (this: HTMLInputElement) {
    // An input's own `files` takes no plain array, so a property on this one element covers it.
    Object.defineProperty(this, 'files', { value: [new File([text], 'backup.json')] });
    this.dispatchEvent(new Event('change'));
  });
}

test('an ended lesson with results goes once it is backed up, and the file brings it back whole', async () => {
  await endLesson(16);
  expect(storage.lessons).toHaveLength(1);
  await page.LessonRetention.check();
  // The lesson ended 16 days ago but was created in this run, and the age counts from its
  // creation: hence 0 days.
  expect(textOf(dialog()!.querySelector('#retention-lessons-list'))).toMatch(
    /^Planets N\/A · Code: \w{6} · 0 days old · 1 result\(s\)$/,
  );

  // A result that reaches the platform while the dialog is open belongs to the backup too.
  await room.write({ status: 'completed', student_lrn: 'late', student_username: 'late', answers: '[]' });
  // Still makes the real call, and keeps the Blob for reading the file's content later.
  const offer = vi.spyOn(URL, 'createObjectURL');
  // The browser has asked where to save the file, and she has cancelled that.
  const asked = vi.mocked(window.confirm).mockReturnValueOnce(false);
  press('#retention-download-btn');
  await until(() => asked.mock.lastCall?.[0]?.includes('among your downloads'));
  expect(await room.rows()).toHaveLength(2);
  // Works because declining draws the dialog again without progress, which enables the button.
  press('#retention-download-btn');
  await until(() => said.length > 1);
  expect(said[1]).toMatch(/Lessons backed up: 1\nLessons deleted: 1\nResults deleted: 2/);
  expect(dialog()).toBeNull();
  expect(await room.rows()).toEqual([]);
  await page.loadAllData(true);
  expect(storage.lessons).toEqual([]);

  // The first call belongs to the attempt that was declined. Its file already has both results, as
  // the results are reloaded before each file is written.
  const text = await (offer.mock.calls[0][0] as Blob).text();
  const [{ itemAnalysis, resultCount }] = JSON.parse(text).lessons;
  expect(resultCount).toBe(2);
  // One correct answer from two results: the late one came with an empty list of answers.
  expect(itemAnalysis.items).toMatchObject([{ question: 'Planet', correctCount: 1 }]);

  answerFilePicker(text);
  await page.importLessonJSON();
  await page.loadAllData(true);
  // The end comes back empty. With its old end, 16 days ago, the lesson would be due for deletion
  // again at once.
  expect(storage.lessons).toMatchObject([
    { title: 'Planets', endDate: null, quizTimer: 0, questionPages: pages },
  ]);
  const files = [new File([text], 'backup.json')];
  await page.importResults({ target: { files } } as unknown as Event);
  await page.loadAllData(true);
  // The id is read after the import, because the results must belong to the lesson as it is stored
  // now.
  const [{ id: lessonId }] = storage.lessons;
  expect(storage.results).toHaveLength(2);
  expect(storage.results.find(({ studentLrn }) => studentLrn === room.student.lrn)).toMatchObject({
    ...{ lessonId, answers, score: 1, total: 1, assignedSet: 'SET 4', date: submitted_at },
  });
});

test('a result that comes once the file is made stays, with its lesson', async () => {
  await endLesson(16);
  await page.LessonRetention.check();
  // Taken before the method is replaced, so the replacement can write the late row and then still
  // read the lessons.
  const read = apiClient.getLessons.bind(apiClient);
  // The confirm comes after the content was noted and the file made, and before the lessons are
  // loaded again for deletion. A row written in between makes the two contents differ, so the
  // lesson is kept.
  vi.mocked(window.confirm).mockImplementationOnce(() => {
    // While she looks for the file, a phone finds its line again.
    vi.spyOn(apiClient, 'getLessons').mockImplementationOnce(async () => {
      await room.write({ status: 'completed', student_lrn: 'late', student_username: 'late', answers: '[]' });
      return read();
    });
    return true;
  });
  press('#retention-download-btn');
  await until(() => said.length);
  expect(said[0]).toMatch(/Lessons deleted: 0\nResults deleted: 0\n\nNot deleted: Planets\./);
  expect(await room.rows()).toHaveLength(2);
});

test('ended lessons go though somebody has looked at their results before, and an essay has part of its points', async () => {
  // Worth 7 of 10 points, so 0.7 on top of the one correct answer.
  const essay = { type: 'essay', question: 'Why?', selected: 'So', points: 10, essayScore: 7 };
  // The platform keeps whole numbers; the dialog shows 1.7.
  const scored = { answers: JSON.stringify([...answers, essay]), score: 2, total_questions: 2 };
  const other = { title: 'Stars', classroom_code: `${room.lesson.code}-B`, end_date: daysAgo(16) };
  const { id } = await apiClient.createLesson({ ...other, teacher_id: room.lesson.teacherId });
  await room.write({ status: 'completed', student_lrn: 'ben', student_username: 'ben', ...scored });
  // Belongs to the second lesson. With Ana's and Ben's results in the first, that makes the three
  // deleted below.
  await room.write({ status: 'completed', ...scored, lesson_id: id });
  await endLesson(16);
  await page.LessonRetention.check();
  // Viewing changes the records in the store. Unless they are loaded anew before the backup notes
  // their content, 1.7 would be compared with 2 and both lessons would stay.
  for (const result of storage.results) page.viewResultDetails(result.id);
  press('#retention-download-btn');
  await until(() => said.length > 1);
  // "Your" right after the counts shows that no lesson is reported as not deleted.
  expect(said[1]).toMatch(/Lessons deleted: 2\nResults deleted: 3\n\nYour/);
});

test('nothing is offered early, nor again within a day', async () => {
  await endLesson(14.9);
  await page.LessonRetention.check();
  expect(dialog()).toBeNull();

  await endLesson(15.1);
  await page.LessonRetention.check();
  // The footer is named because the cross in the header has the same action.
  press('.modal-footer [data-action="closeRetentionModal"]');
  await page.LessonRetention.check();
  expect(dialog()).toBeNull();

  // Neither time is within a day of now, in either direction, so the dismissed ids are ignored and
  // the lesson is offered again. Each closing stores the present time, which is why the loop sets
  // it every round.
  for (const days of [1.1, -400]) {
    localStorage.setItem('ovrana_retention_last_check', daysAgo(days));
    await page.LessonRetention.check();
    expect(dialog()).not.toBeNull();
    press('.modal-footer [data-action="closeRetentionModal"]');
  }
});

test('a page that stays open offers the backup where its lessons are, once a day', async () => {
  await endLesson(15.1);
  await page.showDashboardSection('lessons');
  await until(dialog);
  press('.modal-footer [data-action="closeRetentionModal"]');
  const check = vi.spyOn(page.LessonRetention, 'check');
  await page.showDashboardSection('lessons');
  // Waits for the check itself to end. Looking for the dialog earlier would pass even if it were
  // about to open.
  await check.mock.results[0].value;
  expect(dialog()).toBeNull();
  // A big school's results take minutes on a weak line.
  const readResults = vi.spyOn(apiClient, 'getResults');
  await page.LessonRetention.check();
  // A dismissed lesson is sorted out before the results are fetched.
  expect(readResults).not.toHaveBeenCalled();
});

test('the offer waits while another dialog is open', async () => {
  await endLesson(16);
  const editor = document.body.appendChild(document.createElement('div'));
  // These are the classes that showModal looks for before it offers anything.
  editor.className = 'modal active';
  await page.LessonRetention.check();
  expect(dialog()).toBeNull();
  editor.remove();
  // The offer that was held back stored no dismissal, so it comes at the next check.
  await page.LessonRetention.check();
  expect(dialog()).not.toBeNull();
});

test('on a second device, after the first has finished, no empty backup is saved', async () => {
  await endLesson(16);
  await page.LessonRetention.check();
  // Sent past the page's own functions, so the store still lists the lesson, as on a device that
  // hasn't heard of the deletion.
  await apiClient.request(`lessons?id=${room.lesson.id}&teacher_id=${room.lesson.teacherId}`, {
    method: 'DELETE',
  });
  const offer = vi.spyOn(URL, 'createObjectURL');
  press('#retention-download-btn');
  await until(() => said.length);
  expect(said[0]).toContain('nothing left to back up');
  expect(offer).not.toHaveBeenCalled();
  expect(dialog()).toBeNull();
  expect(storage.lessons).toEqual([]);
});

test('without a sure look at the results nothing is offered or deleted', async () => {
  await endLesson(16);
  const unread = vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Request timed out'));
  await page.LessonRetention.check();
  expect(dialog()).toBeNull();

  unread.mockRestore();
  await page.LessonRetention.check();
  // Now the reading fails after the offer, while the backup is being prepared. The exact list
  // below shows that no confirm was asked, so the work stopped before any deletion.
  vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Request timed out'));
  press('#retention-download-btn');
  await until(() => said.length);
  expect(said).toEqual([
    '❌ An error occurred during backup: Request timed out\n\nYour lessons were NOT deleted. Please try again.',
  ]);
  expect(dialog()!.querySelector<HTMLButtonElement>('#retention-download-btn')!.disabled).toBe(false);
  expect(await room.rows()).toHaveLength(1);
});
