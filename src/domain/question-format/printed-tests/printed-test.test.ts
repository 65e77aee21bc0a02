import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import type { PageType } from '../question';
import { readPage } from '../question-types';
import { readPrintedTest, withAnswerKey } from './printed-test';

/**
 * Each file in `papers/` is a test as somebody pastes it, and below "=====" what becomes of it: each question with its
 * choices in brackets, the right one with a star, or with its page and typed answers; behind "?" what the editor names.
 * The text can go into a page of another type ("===== essay"), and below "-----" comes a key that is pasted by itself.
 */
const PAPERS = `${import.meta.dirname}/papers`;

function outcomeOf(test: string, keys: string[], pageType: PageType): string {
  const pages = [...readPrintedTest(test, pageType)].flatMap(([type, text]) => {
    const refusals: string[] = [];
    const refuse = (reason: string) => refusals.push(`Refused: ${reason}`);
    const keyed = keys.reduce((page, key) => withAnswerKey(page, key, refuse) || page, text);
    const { questions, problems } = readPage(type, keyed);
    return [
      ...questions.map(({ question, options, correctAnswer, answer, allValidAnswers }) => {
        const choices = options
          ?.map((option, at) => `[${at === correctAnswer ? '*' : ''}${option}]`)
          .join('');
        return `${question} ${choices ?? `${type}: ${answer ?? allValidAnswers}`}`;
      }),
      ...problems.map(({ question, text: line }) => `? ${question} ${line}`),
      ...refusals,
    ];
  });
  return pages.join('\n') || 'No test';
}

it.each(readdirSync(PAPERS))('reads %s', file => {
  const [text, type = 'multiple-choice', expected] = readFileSync(`${PAPERS}/${file}`, 'utf8').split(
    /\n=====(?: (.+))?\n/,
  );
  const [test, ...keys] = text.split('\n-----\n');
  expect(outcomeOf(test, keys, type as PageType)).toBe(expected.trimEnd());
});
