/*
 * Renders the results page from its real markup and reads back what a student would see. `show`
 * sets up a new session with lesson 7 and passes a result to `page.showResults`; the helper `text`
 * then gives the visible words. Covered are the score with its colour, the notices around it, and
 * when the answer review opens and what it says. A review that first has to ask the platform
 * appears later, which is why some tests wait with `until`.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import '../../core';
import '../../ui';
import { apiClient } from '../../core/api/client';
import { page } from '../../core/page';
import { currentSession, emptySession, replaceSession } from '../../core/session/session';
import { readReport } from '../../domain/attempts/violation-report';
import { parseMatchingQuestions } from '../../domain/question-format/parsers';
import type { QuestionPage } from '../../domain/question-format/question';
import type { GradedAnswer, Result } from '../../domain/results/result-types';
import { newClassroom } from '../../testing/classroom';
import { planFault } from '../../testing/platform';
import { aLesson, aResult } from '../../testing/records';
import { showScreen, until } from '../../testing/screen';
import '..';
import markup from './results-page.html?markup';

const correct = { type: 'identification', question: 'Q', selected: 'A', correct: 'A', isCorrect: true };
/**
 * Without an `essayScore` it is pending; the tests add one to make it reviewed.
 */
const essay = { type: 'essay', question: 'Why?', selected: 'Because', points: 10, isCorrect: false };
const nine = Array.from({ length: 9 }, () => correct);

/**
 * A full day back, so a lesson with this end has ended.
 */
const yesterday = new Date(Date.now() - 86_400_000).toISOString();
/**
 * Runs of whitespace become one space, so the line breaks of the templates do not matter to the
 * expected words.
 */
const text = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent!.replace(/\s+/g, ' ').trim());

/**
 * Returns the same object that the page has graded in place, so showing it again tests a result
 * that already holds its score. Without an end date the lesson does not expire and the review
 * stays locked.
 */
function show(answers: object[] | string, endDate: string | null = null): Result {
  const lesson = aLesson({ id: 7, title: 'Fractions', endDate });
  replaceSession({ ...emptySession(), lesson, assessmentStarted: true });
  const result = aResult({ lessonId: 7, studentLrn: 's1', answers });
  page.showResults(result);
  return result;
}

beforeEach(() => showScreen(`<div id="student-lesson-page">${markup}</div>`));

describe('the score', () => {
  // An essay counts as one question whatever its points are. Nine correct answers and a pending
  // essay make 9 of 10, or 90%; with 7 of 10 points the essay adds 0.7, which makes 9.7 and 97%.
  // One correct answer of three is 33% and falls below the limit for `warn`.
  it.each([
    [[...nine, essay], '90%', '9 out of 10 correct (essay pending review)', 'ok'],
    [[...nine, { ...essay, essayScore: 7 }], '97%', '9.7 out of 10 correct', 'ok'],
    [[correct, { ...correct, isCorrect: false }], '50%', '1 out of 2 correct', 'warn'],
    [
      [correct, { ...correct, isCorrect: false }, essay],
      '33%',
      '1 out of 3 correct (essay pending review)',
      'danger',
    ],
  ])('%#', (answers, percentage, words, colour) => {
    const result = show(answers);
    // Shown a second time on purpose: grading a graded result must not change its score.
    page.showResults(result);
    expect(text('#score-percentage, #score-text')).toEqual([percentage, words]);
    expect(document.querySelector<HTMLElement>('.score-circle')!.style.color).toBe(`var(--${colour})`);
    expect(document.querySelectorAll('.results-card .notice.info')).toHaveLength(/essay/.test(words) ? 1 : 0);
  });

  // An unreadable result still leads to the last screen, with zeros, instead of sending the
  // student back into the attempt.
  it('of a result that cannot be read is none, and the student stays', () => {
    show([correct]);
    page.showResults(null);
    expect(text('#score-percentage, #score-text')).toEqual(['0%', '0 out of 0 correct']);
    expect(currentSession.showingResults).toBe(true);
  });
});

it('says that the monitor has ended the attempt, and above the score whether the teacher has the answers', () => {
  const result = show([correct]);
  const isSaid = () => text('.results-card > p').some(line => /automatically after 5 violations/.test(line));
  expect(isSaid()).toBe(false);
  const violationReport = readReport({ totalViolations: 5, maxViolationsReached: true });
  page.showResults({ ...result, violationReport });
  expect(isSaid()).toBe(true);
  // The `~` matches a score circle only when it comes after the notice under the same parent, so
  // this checks the order on the page.
  expect(text('#cloud-save-warning ~ .score-circle')).toEqual(['100%']);
  expect(text('#cloud-save-warning')).toEqual(['Your teacher has your answers.']);
});

describe('the review', () => {
  it('is locked until the lesson ends', () => {
    show([correct], '2099-03-09');
    expect(text('.answer')).toEqual([]);
    expect(text('#results-details p').at(-1)).toContain('Log in again after 3/9/2099 to view');
    // Without an end date the lock stays, "N/A" stands in place of the day, and there is no date
    // to come back after.
    show([correct]);
    expect(text('#results-details dd')).toEqual(['N/A', 'Active']);
  });

  // The device believes that the lesson ended yesterday, while the platform has an end in 2099.
  // Opening the review on the device's word would show the answers too early.
  it('stays locked on a device that has not heard of a later end: others are still answering', async () => {
    const { lesson } = await newClassroom([]);
    const end_date = '2099-03-09';
    await apiClient.updateLesson(lesson.code, { teacher_id: lesson.teacherId, end_date });
    // The end date is changed in a copy, which leaves the lesson of the classroom as it was.
    replaceSession({ ...emptySession(), lesson: { ...lesson, endDate: yesterday } });
    // A phone that wakes up has no line yet.
    await planFault({ path: '/api/lessons', as: 'cut' });
    page.showResults(aResult({ lessonId: lesson.id, studentLrn: 's1', answers: [correct] }));
    // The first request for the lesson is cut, so the new date can appear only after the page has
    // asked again.
    await until(() => text('#results-details dd')[0] === '3/9/2099');
    expect(text('.answer')).toEqual([]);
  });

  // Both answers have the same question text and neither names its left item, so the pair has to
  // be found from their order: 1-B is Sun with Hot, and 2-A is Ice with Cold.
  it('says which pair each matching answer is for', () => {
    const block = 'MATCH: Where?\nLEFT:\n1. Sun\n2. Ice\nRIGHT:\nA. Cold\nB. Hot\nANSWERS:\n1-B\n2-A';
    const questions = parseMatchingQuestions(block);
    const questionPages: QuestionPage[] = [{ pageNumber: 1, type: 'matching', questions }];
    const lesson = aLesson({ id: 7, title: 'Heat', endDate: yesterday, questionPages });
    replaceSession({ ...emptySession(), lesson });
    const answer = { type: 'matching-item', question: 'Where?', selected: 'B' };
    const answers = [
      { ...answer, correct: 'B', isCorrect: true },
      { ...answer, correct: 'A', isCorrect: false },
    ];
    // The second argument opens the review at once, without asking the platform about the end.
    page.showResults(aResult({ lessonId: 7, studentLrn: 's1', answers }), true);
    expect(text('.answer')).toEqual([
      'Q1: Where? — Sun (matching-item) ✅ Your answer: B) Hot Perfect! 🎉',
      'Q2: Where? — Ice (matching-item) ❌ Your answer: B) Hot ✓ Correct answer: A) Cold',
    ]);
  });

  // The answers arrive as a JSON string here. The tags in the first question must come back in the
  // text; had they been rendered as markup, `textContent` would lack them.
  it('shows essays first, each answer under its own number and as text', async () => {
    const choice: Partial<GradedAnswer> = {
      type: 'multiple-choice',
      question: '<b>2</b> + 2',
      selected: 'No answer',
      selectedLetter: '-',
      correct: '4',
      correctLetter: 'B',
      isCorrect: false,
    };
    show(JSON.stringify([choice, correct, { ...essay, essayScore: 7 }]), yesterday);
    await until(() => text('.answer').length);
    expect(text('.answer')).toEqual([
      'Q3 (Essay): Why? 📝 Your answer: Because ⚠️ Score: 7 / 10 points Partial credit awarded',
      'Q1: <b>2</b> + 2 (multiple-choice) ❌ Your answer: -) No answer ✓ Correct answer: B) 4',
      'Q2: Q (identification) ✅ Your answer: A Perfect! 🎉',
    ]);
  });
});
