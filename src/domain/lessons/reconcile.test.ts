/*
 * Checks the three-way merge of lessons, in which a version changed here and one changed elsewhere
 * are weighed against the version both were loaded from. Two builders turn short strings of words
 * into lessons: one gives each word a page, the other puts a question for each word on one page.
 * Tables then read as loaded, here, there and what is expected of them. Later tests cover single
 * fields, the wording of conflicts, videos, and questions that lie in a flat list.
 */
import { expect, test } from 'vitest';
import { parsePage } from '../question-format/question-types';
import { type Lesson, readLesson } from './lesson';
import { reconcileLesson } from './reconcile';

/** A page for each word, with one question about it. */
function lesson(words: string, fields: Partial<Lesson> = {}): Lesson {
  // The word stands in the text of the page, and pages are compared by that text. Another word in
  // the same place is therefore a changed page, and the page number plays no part in it.
  const question_pages = words.split(' ').map((word, index) => {
    const questionsText = `ID: What is ${word}?\nANSWER: ${word}`;
    const questions = parsePage('identification', questionsText);
    return { pageNumber: index + 1, type: 'identification', questionsText, questions };
  });
  return { ...readLesson({ id: 1, title: 'Atoms', subject: 'Science', question_pages }), ...fields };
}

/**
 * Reads the words back from the merged text of the pages, not from the parsed questions, so the
 * order of the pages shows too.
 */
const wordsOf = ({ questionPages }: Lesson) =>
  questionPages!.map(({ questionsText }) => /is (\w+)/.exec(questionsText!)![1]).join(' ');

// In "one removed, one changed", page a is gone here and untouched there, so it stays away; b is
// untouched here, so B is taken from there. Additions at the same place come with those from there
// first, hence "a theirs mine". A conflict names the question where both versions of the page
// still exist, but only the page where one side removed it.
test.each`
  case                                   | loaded     | here          | there           | merged             | conflicts
  ${'a page added elsewhere'}            | ${'a b'}   | ${'a b'}      | ${'a b c'}      | ${'a b c'}         | ${[]}
  ${'pages added on both sides'}         | ${'a'}     | ${'a mine'}   | ${'a theirs'}   | ${'a theirs mine'} | ${[]}
  ${'the same page, after a lost reply'} | ${'a'}     | ${'a new'}    | ${'a new'}      | ${'a new'}         | ${[]}
  ${'that reply lost, and more since'}   | ${'a'}     | ${'a new'}    | ${'a new more'} | ${'a new more'}    | ${[]}
  ${'different pages changed'}           | ${'a b c'} | ${'A b c'}    | ${'a b C'}      | ${'A b C'}         | ${[]}
  ${'one changed, one added'}            | ${'a b'}   | ${'a B'}      | ${'a b c'}      | ${'a B c'}         | ${[]}
  ${'one removed, one changed'}          | ${'a b c'} | ${'b c'}      | ${'a B c'}      | ${'B c'}           | ${[]}
  ${'the same page changed'}             | ${'a b'}   | ${'a mine'}   | ${'a theirs'}   | ${'a mine'}        | ${['Page 2, “ID: What is b?”']}
  ${'changed here, removed there'}       | ${'a b c'} | ${'a mine c'} | ${'a c'}        | ${'a mine c'}      | ${['Page 2']}
`('$case', ({ loaded, here, there, merged, conflicts }) => {
  const reconciled = reconcileLesson(lesson(loaded), lesson(here), lesson(there));
  expect(wordsOf(reconciled.lesson)).toBe(merged);
  expect(reconciled.conflicts.map(({ part }) => part)).toEqual(conflicts);
});

test('each field keeps the side that changed it, and the person decides where both did', () => {
  // The dates count as one part and are compared as times. The start that is written differently
  // there is no change, so the new end date from here wins without a conflict, and both dates keep
  // the form they have here.
  const loaded = lesson('a', { startDate: '2030-06-01', endDate: '2030-06-30' });
  const here = { ...loaded, title: 'Mine', subject: 'Physics', endDate: '2030-07-01' };
  const rewritten = { startDate: '2030-06-01T00:00:00+08:00' };
  const there = { ...loaded, ...rewritten, title: 'Theirs', quizTimer: 45, status: 'draft' as const };
  const { conflicts, fromThere, lesson: merged } = reconcileLesson(loaded, here, there);
  expect(merged).toMatchObject({ title: 'Mine', subject: 'Physics', quizTimer: 45, status: 'draft' });
  expect(merged).toMatchObject({ startDate: '2030-06-01', endDate: '2030-07-01' });
  expect(conflicts).toEqual([{ part: 'Title', here: 'Mine', there: 'Theirs' }]);
  expect(fromThere).toEqual(['Quiz Timer (45 minutes)', 'Status (draft)']);
  // The winner decides conflicts only. The subject was changed here alone, so it stays "Physics"
  // even when the other side wins.
  expect(reconcileLesson(loaded, here, there, 'there').lesson).toMatchObject({
    title: 'Theirs',
    subject: 'Physics',
  });
});

/** One page, with a question for each word. */
function onePage(words: string): Lesson {
  // The first letter is the question and the whole word its answer, so "bx" is a corrected "b":
  // the same first line with another answer.
  const text = words.split(' ').map(word => `ID: ${word[0]}?\nANSWER: ${word}`);
  const questionsText = text.join('\n\n');
  const questions = parsePage('identification', questionsText);
  return {
    ...lesson('a'),
    questionPages: [{ pageNumber: 1, type: 'identification', questionsText, questions }],
  };
}

// In "moved on both sides", b and c come in as additions from there, and c comes again because
// here it stands where a was. The second c is dropped, since neither side has it twice, which
// leaves "b c".
test.each`
  case                             | loaded     | here        | there       | merged          | conflicts
  ${'one corrected, one added'}    | ${'a b'}   | ${'aa b'}   | ${'a b c'}  | ${'aa b c'}     | ${[]}
  ${'different ones corrected'}    | ${'a b c'} | ${'a bb c'} | ${'a b cc'} | ${'a bb cc'}    | ${[]}
  ${'added on both sides'}         | ${'a'}     | ${'a mine'} | ${'a his'}  | ${'a his mine'} | ${[]}
  ${'moved on both sides'}         | ${'a b c'} | ${'c b'}    | ${'b c a'}  | ${'b c'}        | ${[]}
  ${'one corrected on both sides'} | ${'a b'}   | ${'a bx'}   | ${'a by c'} | ${'a bx c'}     | ${['Page 1, “ID: b?”']}
`('questions of one page: $case', ({ loaded, here, there, merged, conflicts }) => {
  const reconciled = reconcileLesson(onePage(loaded), onePage(here), onePage(there));
  const { questionPages, questions } = reconciled.lesson;
  expect(questionPages![0].questions.map(({ answer }) => answer!.toLowerCase()).join(' ')).toBe(merged);
  // The builder replaces only the pages, so the flat list fits them only if the merge has built it
  // anew.
  expect(questions).toHaveLength(questionPages![0].questions.length);
  expect(reconciled.conflicts.map(({ part }) => part)).toEqual(conflicts);
});

test('the teacher reads how the two versions of a question differ', () => {
  const versions = ['a b', 'a bx', 'a by'].map(onePage) as [Lesson, Lesson, Lesson];
  // The line "ID: b?" is in both versions and is left out; only the lines that differ are quoted.
  expect(reconcileLesson(...versions).conflicts).toEqual([
    { part: 'Page 1, “ID: b?”', here: 'ANSWER: bx', there: 'ANSWER: by' },
  ]);
});

test('videos and documents are merged one by one', () => {
  const video = (title: string) => ({ title, url: `https://youtu.be/${title}` });
  const loaded = lesson('a', { videos: [video('one')] });
  const here = { ...loaded, videos: [] };
  // The fields of the first video stand in another order here, which is no change, so its removal
  // on the other side holds and only the second video is added.
  const there = { ...loaded, videos: [{ url: 'https://youtu.be/one', title: 'one' }, video('two')] };
  expect(reconcileLesson(loaded, here, there).lesson.videos).toEqual([video('two')]);
});

test('a lesson of old, whose questions lie in one flat list, is not changed by opening it', () => {
  const questions = ['a', 'b'].map(answer => ({ type: 'identification' as const, question: 'Q', answer }));
  const loaded = lesson('a', { questionPages: [], questions });
  // Opening gives the questions a page but changes none of them. If that counted as a change, the
  // question removed elsewhere would make page 1 a conflict.
  const opened = {
    ...loaded,
    questionPages: [{ pageNumber: 1, type: 'identification' as const, questions }],
  };
  const there = { ...loaded, questions: questions.slice(1) };
  const merged = reconcileLesson(loaded, opened, there);
  expect(merged.conflicts).toEqual([]);
  expect(merged.lesson.questionPages).toMatchObject([{ questions: [{ answer: 'b' }] }]);
  expect(merged.lesson.questions).toMatchObject([{ answer: 'b', page: 1, type: 'identification' }]);
});
