/*
 * Feeds pasted lists to `parseNames` and compares the names it finds, and in the last test the
 * repeated ones.
 */
import { expect, test } from 'vitest';
import { parseNames } from './pasted-names';

// Many cases come in pairs that differ in one sign of a class list. Two lines such as "Juan Cruz,
// Ana Go" are split, because no surname there is a single word. In the list with ten times "GO,
// ANA, LIM", 10 of 11 lines have the usual commas, just above the limit of 9.9, so the last line
// stays whole too.
test.each([
  ['a, b\n\nc,,d', ['a', 'b', 'c', 'd']],
  ['Ana\r\nana\n Ana ', ['Ana', 'ana']],
  [' \n, ', []],
  ['F\nM\nNo\n8', ['F', 'M', 'No', '8']],
  ['Juan, Ana', ['Juan', 'Ana']],
  ['Juan Cruz, Ana Go,\nBo Lim, Eva Uy,\nJo Tan', ['Juan Cruz', 'Ana Go', 'Bo Lim', 'Eva Uy', 'Jo Tan']],
  ['Juan Cruz, Ana Go\nBo Lim, Eva Uy', ['Juan Cruz', 'Ana Go', 'Bo Lim', 'Eva Uy']],
  ['Ana Go\n2. Jose Reyes, Jr.\nJR Lim', ['Ana Go', 'Jose Reyes, Jr.', 'JR Lim']],
  ['Jose Reyes, JR, JR Lim, Juan Dela Cruz, III', ['Jose Reyes, JR', 'JR Lim', 'Juan Dela Cruz, III']],
  ['Ana, JR, Ben', ['Ana', 'JR', 'Ben']],
  [
    'DELA CRUZ, JUAN P.\n REYES, JOSE, JR.\r\n\nPEÑA,ANA,LIM\nGo Ben',
    ['DELA CRUZ, JUAN P.', 'REYES, JOSE, JR.', 'PEÑA,ANA,LIM', 'Go Ben'],
  ],
  [
    '1. Cruz, Juan\n2.) Peña, Ana\n3 Reyes, Jo\n4.\tLim, Bo',
    ['Cruz, Juan', 'Peña, Ana', 'Reyes, Jo', 'Lim, Bo'],
  ],
  [`${'GO, ANA, LIM\n'.repeat(10)}REYES, JOSE, JR., LIM`, ['GO, ANA, LIM', 'REYES, JOSE, JR., LIM']],
  ['Ana, Ben, Cara\nDan, Eva, Fe, Gio', ['Ana', 'Ben', 'Cara', 'Dan', 'Eva', 'Fe', 'Gio']],
  ['1. Juan, 2. Ana, 3. Student 3', ['Juan', 'Ana', 'Student 3']],
  [
    '1\t136512340001\tCRUZ, JUAN P.\tM\tCebuano\n2\t136512340002\tPEÑA, ANA\tF\tTagalog\n3\t\t\t',
    ['CRUZ, JUAN P.', 'PEÑA, ANA'],
  ],
  // Surname and first name in cells of their own
  [
    'MALE\t\t\t\n1\tCruz\tJuan, Jr.\tSantos\n2\tDela Peña\tBo\tLim\nFEMALE\t\t\t\n1\tCruz\tAna Fe\tUy',
    ['Cruz Juan Jr.', 'Dela Peña Bo', 'Cruz Ana Fe'],
  ],
  ['Juan Cruz\tMale\nAna Go\tFemale\tCebuano\nHugo\tMale', ['Juan Cruz', 'Ana Go', 'Hugo']],
  ['Juan\tM\tCebuano\nAna\tF\tTagalog', ['Juan', 'Ana']],
  ['MALE\r\nCRUZ,JO\tTagalog\r\nFemale\r\nGO,ANA\tTagalog', ['CRUZ,JO', 'GO,ANA']],
])('the names in %j', (text, names) => expect(parseNames(text).names).toEqual(names));

test('names that stand in a list twice are told', () => {
  // Numbers are removed before the comparison, so "3. Juan Cruz" counts as a repeat. A name that
  // stands there three times is told once, in the order of first appearance.
  expect(parseNames('Juan Cruz\nAna Go\n3. Juan Cruz\nAna Go\nAna Go').repeated).toEqual([
    'Juan Cruz',
    'Ana Go',
  ]);
});
