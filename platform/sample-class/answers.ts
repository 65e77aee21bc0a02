/*
 * Makes up what a sample student answers to one question, right or wrong as the caller decides.
 * Chance comes only from the `random` passed in, so a seeded generator gives the same answers
 * again.
 */
import type { Question } from '../../src/domain/question-format/question';
import type { SampleLesson } from './sample-lesson';

export type Random = () => number;

/**
 * Expects `random` to stay below 1; an empty list gives `undefined`.
 */
export const oneOf = <Item>(items: readonly Item[], random: Random): Item =>
  items[Math.floor(random() * items.length)];

function essay({ openings, reasons, endings }: NonNullable<SampleLesson['essays']>, random: Random): string {
  const first = oneOf(reasons, random);
  // Drawn from the remaining reasons, so that an essay doesn't repeat itself; this needs two
  // different ones.
  const second = oneOf(
    reasons.filter(reason => reason !== first),
    random,
  );
  return [oneOf(openings, random), first, second, oneOf(endings, random)].join(' ');
}

/** What a student writes or chooses, as the question screen stores it. */
export function answerTo(
  question: Question,
  isKnown: boolean,
  lesson: SampleLesson,
  questions: Question[],
  random: Random,
): string {
  switch (question.type) {
    case 'essay':
      return essay(lesson.essays!, random);
    case 'matching-item': {
      const others = question.rightItems!.filter(({ letter }) => letter !== question.correctAnswer);
      return isKnown ? String(question.correctAnswer) : oneOf(others, random).letter;
    }
    case 'enumeration-item': {
      const { allValidAnswers = [], correctAnswers = [], itemIndex = 0 } = question;
      return isKnown ? (correctAnswers[itemIndex] ?? allValidAnswers[itemIndex]) : 'di ko po alam';
    }
    case 'identification':
    case 'fill-blanks': {
      // A wrong answer is the right one of another question of the same type, so the set needs at
      // least two.
      const others = questions.filter(other => other.type === question.type && other !== question);
      // Of several accepted spellings the first is used: "Araw/Sun" becomes "araw".
      const [answer] = (isKnown ? question : oneOf(others, random)).answer!.split('/');
      return answer.trim().toLowerCase();
    }
    case 'multiple-choice':
    case 'true-false':
    case 'matching':
    case 'enumeration': {
      const others = question.options!.map((_, position) => position);
      // With three options and 1 as the correct position, 0 and 2 remain.
      others.splice(Number(question.correctAnswer), 1);
      return String(isKnown ? question.correctAnswer : oneOf(others, random));
    }
  }
}
