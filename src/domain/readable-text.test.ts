/*
 * Pins down the exact text that JSON values of many shapes turn into, and how such text is folded
 * into one line. Each table row pairs a value with the string expected for it.
 */
import { expect, it } from 'vitest';
import { readableText } from './readable-text';
import { onOneLine } from './reply-fields';

// "a. Sun" keeps its letter because all choices of that list bring one, but "a + b" has no mark
// after its "a", so both choices there get new letters. In the last row null reads as an empty
// text and is still joined, hence the leading line break.
it.each([
  [{ session: 1, objective: 'Name the stages' }, 'Name the stages'],
  [{ title: 'Evaporation', description: 'Water rises' }, 'Evaporation: Water rises'],
  [
    { engage: 'A film', explain: ['Talk', 'Write'], teacher_notes: '' },
    'Engage: A film\nExplain:\nTalk\nWrite',
  ],
  [
    [{ question: 'Why?', options: { A: 'Sun', B: 'Moon' }, correctAnswer: 'A' }],
    'Why?\nA) Sun\nB) Moon\nCorrect answer: A',
  ],
  [{ question: 'Why?', options: ['Sun', 'Moon'], answer: 'B' }, 'Why?\nA) Sun\nB) Moon\nAnswer: B'],
  [[{ question: 'Why?', answer: 'Rain' }, { question: '2. How?' }], '1. Why?\nAnswer: Rain\n\n2. How?'],
  [{ choices: ['a. Sun', 'b. Moon'] }, 'a. Sun\nb. Moon'],
  [{ choices: ['a - b', 'a + b'] }, 'A) a - b\nB) a + b'],
  [{ group: 'Group 1', task: 'Draw' }, 'Group 1\nDraw'],
  [{ criterion: 'Spelling', points: 5 }, 'Criterion: Spelling\nPoints: 5'],
  [{ word: 'Rain', values: 'Care' }, 'Rain\nValues: Care'],
  [{ Paksa: 'Paksa 2', Oras: '5' }, 'Paksa 2\nOras: 5'],
  [
    { chart: { type: 'bar', title: 'Fare', labels: ['1 km', '2 km'], values: [15, 20] } },
    'Fare\n1 km: 15\n2 km: 20',
  ],
  [{ headers: ['Barangay', 'Riders'], rows: [['San Jose', 100]] }, 'Barangay | Riders\nSan Jose | 100'],
  [{ content: '3 points', grammar: 2, points: 5 }, 'Content: 3 points\nGrammar: 2\nPoints: 5'],
  [{ toString: 1 }, 'To string: 1'],
  [[null, 7, false], '\n7\nfalse'],
])('%j reads %j', (value, text) => expect(readableText(value)).toBe(text));

// "5 cm." ends in a full stop but counts as an abbreviation, so a comma follows it.
it.each([
  [['Heat the water.', 'Cool it.'], 'Heat the water. Cool it.'],
  ['Steps:\nPour the water;\nStir', 'Steps: Pour the water; Stir'],
  [['Mr.', 'Mrs.', '5 cm.', 'Ferdinand Marcos Jr.', 'Cebu'], 'Mr., Mrs., 5 cm., Ferdinand Marcos Jr., Cebu'],
])('%j on one line reads "%s"', (value, text) => expect(onOneLine(value)).toBe(text));

// Reading stops once the depth passes 20, so 50,000 levels can't exhaust the stack.
it('ends in a text however deep a value is', () => {
  let deep: unknown = 'x';
  for (let level = 0; level < 50_000; level++) deep = [deep];
  expect(readableText(deep)).toBe('');
});
