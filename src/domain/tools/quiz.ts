import type { GeneratedQuiz } from './quiz-reply';

/** The model's own `totalPoints` is often not the sum of its items, so it is never used. */
export function totalPoints({ questions }: GeneratedQuiz): number {
  return Number(questions.reduce((sum, { points }) => sum + points, 0).toFixed(2));
}

export const quizTitle = ({ title }: GeneratedQuiz): string => title || 'Generated Quiz';

/** Pasted into a lesson, "2. Rain" within a question or "2-C" within its answer would count as item 2. */
const withoutItems = (text: string): string =>
  text.replace(/(?<=^|; )(\d+)\. |(?<=^|[,;] )(\d+) ?[-–:.)] ?(?=[A-Z](?:[,;]|$))/gm, '($1$2) ');

export function quizText(quiz: GeneratedQuiz, subtitle: string): string {
  const items = quiz.questions.map(
    ({ number, type, question, options }) =>
      `${number}. ${type && `(${type}) `}${withoutItems(question)}\n${options.map(option => `   ${option}\n`).join('')}\n`,
  );
  const answers = quiz.questions.map(({ number, answer }) => `${number}. ${withoutItems(answer)}\n`);
  return [
    `${quizTitle(quiz)}\n${subtitle}\n\n`,
    ...items,
    '\n--- ANSWER KEY ---\n',
    ...answers,
    `\nTotal Points: ${totalPoints(quiz)}`,
  ].join('');
}
