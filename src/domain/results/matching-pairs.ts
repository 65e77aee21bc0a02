import { studentPages } from '../attempts/question-sets';
import { type Lesson, questionItems } from '../lessons/lesson';
import type { Question } from '../question-format/question';
import { assignedSetOf } from './result-row';
import type { GradedAnswer, GradedList, Result } from './result-types';

/**
 * What each matching answer was asked about. A result keeps only the text of the whole block and letters; the pairs
 * stand in the lesson, and tell nothing once the block has changed.
 */
export function matchingPairs(
  result: Result,
  answers: GradedList,
  lesson?: Lesson,
): Map<Readonly<GradedAnswer>, Question> {
  const pairs = new Map<Readonly<GradedAnswer>, Question>();
  if (!lesson || !answers.some(answer => answer?.type === 'matching-item')) return pairs;
  const questionPages = studentPages(lesson, assignedSetOf(result));
  const questions = questionItems({ questions: lesson.questions, questionPages });
  const matchingAnswers = answers.filter(answer => answer?.type === 'matching-item');
  for (const text of new Set(matchingAnswers.map(({ question }) => question))) {
    const block = matchingAnswers.filter(({ question }) => question === text);
    const items = questions.filter(item => item?.question === text);
    // In a lesson with more or fewer questions, a set may ask blocks of one text in another order.
    const isInOrder =
      questions.length === answers.length ||
      items.every(({ allLeftItems }) => `${allLeftItems}` === `${items[0].allLeftItems}`);
    const hasSameKeys = block.every(({ correct }, index) => correct === items[index]?.correctAnswer);
    if (!isInOrder || !hasSameKeys || block.length !== items.length) continue;
    for (const [index, answer] of block.entries()) pairs.set(answer, items[index]);
  }
  return pairs;
}

/** A chosen letter with its text, as far as the pair tells it. */
export function matchedChoice(letter: string, pair?: Question): string {
  const choice = pair?.rightItems?.find(item => item.letter === letter);
  return choice ? `${letter}) ${choice.text}` : letter;
}
