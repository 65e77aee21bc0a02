/*
 * Checks that graded matching answers find their left items again in the lesson, and that nothing
 * is told when the lesson leaves doubt. Lessons are built from block texts through the parser, a
 * blank attempt is graded on the pages of a set, and its answers go to matchingPairs with the
 * lesson as it was or as changed. Both tests repeat this for four sets.
 */
import { expect, test } from 'vitest';
import { studentPages } from '../attempts/question-sets';
import { type Lesson, questionItems, readLesson } from '../lessons/lesson';
import { parseMatchingQuestions } from '../question-format/parsers';
import { gradeAttempt } from './grading';
import { matchingPairs } from './matching-pairs';
import type { Result } from './result-types';

/**
 * Each key letter belongs to the left item at its position: BAA gives 1-B, 2-A, 3-A. The heading
 * never varies, so two blocks share one question text and are matched as one group.
 */
const block = (left: string[], key = 'BAA') =>
  `MATCH: Match A with B\nLEFT:\n${left.map((text, i) => `${i + 1}. ${text}`).join('\n')}
RIGHT:\nA. Cold\nB. Hot\nANSWERS:\n${[...key].map((letter, i) => `${i + 1}-${letter}`).join('\n')}`;

const lessonWith = (...blocks: string[]): Lesson =>
  readLesson({
    id: 7,
    title: 'Weather',
    classroom_code: 'WTHR22',
    question_pages: blocks.map(text => ({ type: 'matching', questions: parseMatchingQuestions(text) })),
  });

test('the pairs of a matching block are told as long as the lesson still has them', () => {
  const lesson = lessonWith(block(['Sun', 'Ice', 'Snow']), block(['Fire', 'Rain', 'Hail']));
  for (const assignedSet of ['SET 1', 'SET 2', 'SET 3', 'SET 4']) {
    const result = { lessonId: 7, assignedSet } as Result;
    const questionPages = studentPages(lesson, assignedSet);
    const { answers } = gradeAttempt({ questionPages, questions: [] }, {});
    // The map is keyed by the answer objects themselves, so the lookup needs the very list that
    // was passed in.
    const told = (now: Lesson) => {
      const pairs = matchingPairs(result, answers, now);
      return answers.map(answer => pairs.get(answer)?.leftItem);
    };
    const asked = questionItems({ questionPages, questions: [] }).map(({ leftItem }) => leftItem);
    expect(told(lesson)).toEqual(asked);
    // Each item keeps its right letter, but the first two have swapped places: the key by position
    // is now ABA instead of BAA, which drops the whole group.
    const changed = lessonWith(block(['Ice', 'Sun', 'Snow'], 'ABA'), block(['Rain', 'Fire', 'Hail'], 'ABA'));
    expect(told(changed)).toEqual(Array(6).fill(undefined));
  }
});

test('the pairs are still told once another question has been struck out', () => {
  const weather = block(['Sun', 'Ice', 'Snow']);
  const choices = ['One', 'Two', 'Three'].map(question => ({
    ...{ type: 'multiple-choice' as const, question, options: ['Yes', 'No'], correctAnswer: 0 },
  }));
  const lessonAsking = (count: number, ...blocks: string[]): Lesson => {
    const lesson = lessonWith(...blocks);
    const page = { pageNumber: 1, type: 'multiple-choice' as const, questions: choices.slice(0, count) };
    return { ...lesson, questionPages: [page, ...lesson.questionPages!] };
  };
  for (const assignedSet of ['SET 1', 'SET 2', 'SET 3', 'SET 4']) {
    const told = (...blocks: string[]) => {
      const questionPages = studentPages(lessonAsking(3, ...blocks), assignedSet);
      const { answers } = gradeAttempt({ questionPages, questions: [] }, {});
      const result = { lessonId: 7, assignedSet } as Result;
      // One block gives 6 answers against 5 questions, but its items share one left list, so they
      // are told. Two blocks give 9 against 8 with different left lists.
      const pairs = matchingPairs(result, answers, lessonAsking(2, ...blocks));
      return [...pairs.values()].map(({ leftItem }) => leftItem);
    };
    expect(told(weather)).toEqual(['Sun', 'Ice', 'Snow']);
    // Nothing tells any more which of two blocks with one text and one key came first.
    expect(told(weather, block(['Fire', 'Rain', 'Hail']))).toEqual([]);
  }
});
