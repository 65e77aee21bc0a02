/*
 * Checks the sample class from the outside, as a browser would meet it. One platform is started
 * for all the tests, with fresh records and the sample class filled in, and it is closed after the
 * last one. The lesson texts are checked directly with readPage; the results, lessons and handouts
 * are fetched over HTTP. Attempts still in progress are graded here with the program's own
 * functions, to see that their stored answers fit the questions each student was given.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { studentPages } from '../../src/domain/attempts/question-sets';
import { readLesson } from '../../src/domain/lessons/lesson';
import { readPage } from '../../src/domain/question-format/question-types';
import { gradeAndNormalizeAnswers } from '../../src/domain/results/grading';
import { type Platform, startPlatform } from '../start';
import { earthquakes } from './lessons/earthquakes';
import { fractions } from './lessons/fractions';
import { planets } from './lessons/planets';
import { revolution } from './lessons/revolution';
import { verbs } from './lessons/verbs';

let platform: Platform;
/**
 * Reads platform when it is called, not when it is defined, so it works only after beforeAll has
 * set it.
 */
const read = async (path: string) => (await fetch(`${platform.url}/api/${path}`)).json();

beforeAll(async () => {
  // Started without options, so the records lie in a new temporary folder, the port is a free one
  // and the sample class is there.
  platform = await startPlatform();
});
afterAll(() => platform.close());

it.each([earthquakes, fractions, planets, revolution, verbs])(
  '$title has only questions that are read',
  lesson => {
    // Comparing with an empty list, rather than checking a length, makes a failure print the
    // problems themselves.
    for (const { type, text } of lesson.pages) expect(readPage(type, text).problems).toEqual([]);
  },
);

// The teacher of the sample class is the first row of fresh records, hence teacher_id=1.
it('shows a class in the middle of its year', async () => {
  const { results } = await read('results?teacher_id=1');
  const { lessons } = await read('lessons?teacher_id=1');
  const rows = (status: string) => results.filter((row: { status: string }) => row.status === status);
  expect(rows('in_progress').length).toBeGreaterThan(3);
  for (const row of rows('in_progress')) {
    const lesson = readLesson(lessons.find((other: { id: number }) => other.id === row.lesson_id));
    // Students may have different sets of questions, so the pages are worked out from the set
    // stored in the row and then stand in for the lesson's own.
    const pages = studentPages(lesson, row.assigned_set);
    const answers = gradeAndNormalizeAnswers(row.answers, { ...lesson, questionPages: pages });
    // Graded in another order, hardly any answer would be right.
    const given = answers.filter(answer => answer.selected !== 'No answer');
    // Questions not yet reached are left out, or an attempt that has just begun would look wrong.
    // Four right of ten given is 0.4 and passes; three of ten is 0.3 and doesn't. A row without
    // any given answer yields 0 / 0, which is NaN and fails too.
    expect(given.filter(answer => answer.isCorrect).length / given.length).toBeGreaterThan(0.3);
    // Twenty minutes is less than the shortest time limit of a published lesson here, which is 40,
    // so these attempts still have time left.
    expect(Date.now() - Date.parse(row.start_time)).toBeLessThan(20 * 60_000);
  }
  const shares = rows('completed').map((row: Record<string, number>) => row.score / row.total_questions);
  expect(Math.min(...shares)).toBeLessThan(0.6);
  // Exactly 1: somebody has full marks and nobody has more than the total.
  expect(Math.max(...shares)).toBe(1);
  // The answers arrive as JSON text, so this looks for the flag as JSON.stringify writes it,
  // without a space after the colon.
  const pending = rows('completed').filter((row: { answers: string }) =>
    row.answers.includes('"essayPending":true'),
  );
  expect(pending.length).toBeGreaterThan(5);
});

it('brings its own learning materials', async () => {
  const { materials } = await read('lessons?code=PLANET');
  // The lesson itself holds the path /handouts/planets, and fetch in Node takes no relative
  // address, so this also shows that the reply carries a full one.
  const handout = await fetch(materials.documents[0].url);
  expect(await handout.text()).toContain('Neptune');
});
