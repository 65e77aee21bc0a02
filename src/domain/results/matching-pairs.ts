import { studentPages } from '../attempts/question-sets';
import { type Lesson, questionItems } from '../lessons/lesson';
import type { Question } from '../question-format/question';
import { assignedSetOf } from './result-row';
import type { GradedAnswer, GradedList, Result } from './result-types';

/**
 * What each matching answer was asked about. A result keeps only the text of the whole block and letters; the pairs
 * stand in the lesson, and tell nothing once the block or its place has changed.
 */
export function matchingPairs(
  result: Result,
  answers: GradedList,
  lesson?: Lesson,
): Map<Readonly<GradedAnswer>, Question> {
  const pairs = new Map<Readonly<GradedAnswer>, Question>();
  if (!lesson || !answers.some(answer => answer?.type === 'matching-item')) return pairs;
  const questionPages = studentPages(lesson, assignedSetOf(result));
  const asked = questionItems({ questions: lesson.questions, questionPages });
  if (asked.length !== answers.length) return pairs;
  const changed = new Set<string>();
  for (const [index, answer] of answers.entries()) {
    if (answer?.type !== 'matching-item') continue;
    const item = asked[index];
    if (item?.question === answer.question && item.correctAnswer === answer.correct) pairs.set(answer, item);
    else changed.add(answer.question);
  }
  for (const answer of pairs.keys()) if (changed.has(answer.question)) pairs.delete(answer);
  return pairs;
}

/** A chosen letter with its text, as far as the pair tells it. */
export function matchedChoice(letter: string, pair?: Question): string {
  const choice = pair?.rightItems?.find(item => item.letter === letter);
  return choice ? `${letter}) ${choice.text}` : letter;
}
