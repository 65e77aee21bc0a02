import { afterEach, beforeEach, expect, vi } from 'vitest';
import markup from '../../student/lesson-page.html?markup';
import '../../core';
import '../../navigation';
import '../../pages/classroom/student-bundle';
import { emptySession, replaceSession } from '../../core/session/session';
import type { Row } from '../../domain/basics/wire';
import type { QuestionPage } from '../../domain/question-format/question';
import { newClassroom } from '../../testing/classroom';
import { showScreen } from '../../testing/screen';

export const questionPages = [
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
export let room: Classroom;

/** A running attempt with two answers given and the third still in its field. */
export function attempt({ student, lesson }: Classroom): void {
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
  // Two blanks at the end, as a phone writes them
  field.value = ' fraction. ';
  document.getElementById('quiz-questions')!.append(field);
  document.getElementById('assessment-section')!.hidden = false;
}

export const started = () => room.write({ status: 'in_progress', answers: '{}', active_device_id: 'here' });
export const text = (id: string) =>
  document.getElementById(id)?.textContent?.replace(/\s+/g, ' ').trim() ?? '';

/** The attempt's 61 s, and what a busy machine adds to them. */
export const aMinute = expect.closeTo(65, -1);

/** Spoils what the page sends, from the outside: the platform is shared with other tests. */
export function disturb(fault: (method: string, send: () => Promise<Response>) => Promise<Response>): void {
  const send = window.fetch.bind(window);
  vi.spyOn(window, 'fetch').mockImplementation((input, init) =>
    String(input).startsWith('/api/results')
      ? fault(init?.method ?? 'GET', () => send(input, init))
      : send(input, init),
  );
}

export async function theOneResult(): Promise<Row> {
  const rows = await room.rows();
  expect(rows.map(({ status }) => status)).toEqual(['completed']);
  return rows[0];
}

/** A student of its own on the platform, whose attempt runs on this page */
export async function beginAttempt(pages = questionPages): Promise<void> {
  room = await newClassroom(pages);
  attempt(room);
}

beforeEach(async () => {
  // The waits of 3 s between checks are the same to the page, only shorter.
  const wait = window.setTimeout;
  vi.spyOn(window, 'setTimeout').mockImplementation(((run: () => void, ms = 0) =>
    wait(run, ms === 3000 ? 60 : ms)) as typeof setTimeout);
  localStorage.clear();
  sessionStorage.clear();
  await beginAttempt();
});

afterEach(() => vi.restoreAllMocks());
