import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { readClassList } from './class-list';
import type { ListRow } from './list-types';

/**
 * Each file in `lists/` is a class list as some school keeps it, a line for each row, and below "=====" what becomes of
 * its rows. "<" is a cell merged with its left neighbour, "^" one merged with that above.
 */
const LISTS = `${import.meta.dirname}/lists`;

function rowsOf(list: string): ListRow[] {
  const above: string[] = [];
  return list.split('\n').flatMap((line, index) => {
    const texts = line.replaceAll('\\n', '\n').split('|');
    const cells = texts.map(text => text.replace(/^[<^]$/, ''));
    const [spans, mergedFromAbove]: [number[], string[]] = [[], []];
    let start = 0;
    for (const [column, text] of texts.entries()) {
      if (text !== '<') start = column;
      else spans[start] = column - start + 1;
      if (text === '^') mergedFromAbove[column] = above[column];
      else above[column] = text;
    }
    return line ? [{ number: index + 1, cells, spans, mergedFromAbove }] : [];
  });
}

/** The student with the username "known" is in the roster. */
function outcomeOf(list: string): string {
  try {
    const { students, errors, notes } = readClassList(rowsOf(list), ({ lrn, name }) =>
      lrn === 'known' ? { lrn, name } : undefined,
    );
    const outcomes = [
      ...students.map(({ row, lrn, name, gradeLevel, section, email, title, hasLeft }) => ({
        row,
        text: [lrn, name, gradeLevel, section, email, title && `below "${title.text}"`, hasLeft && 'has left']
          .filter(Boolean)
          .join(' | '),
      })),
      ...errors.map(({ row, reason }) => ({ row, text: `Error: ${reason}` })),
      ...notes.map(({ number }) => ({ row: number, text: 'No student' })),
    ];
    const inOrder = outcomes.sort((one, other) => one.row - other.row);
    return inOrder.map(({ row, text }) => `${row}: ${text}`).join('\n');
  } catch (error) {
    return (error as Error).message;
  }
}

it.each(readdirSync(LISTS))('reads %s', file => {
  const [list, expected] = readFileSync(`${LISTS}/${file}`, 'utf8').split('\n=====\n');
  expect(outcomeOf(list)).toBe(expected.trimEnd());
});
