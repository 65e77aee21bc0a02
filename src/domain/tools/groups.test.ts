import { expect, test } from 'vitest';
import { arrangementCsv, arrangementText, dealGroups, fillSeats, parseNames } from './groups';

test.each([
  ['a, b\n\nc,,d', ['a', 'b', 'c', 'd']],
  ['Ana\r\nana\n Ana ', ['Ana', 'ana']],
  [' \n, ', []],
  [
    'DELA CRUZ, JUAN P.\n REYES, JOSE, JR.\r\n\nPEÑA,ANA,LIM',
    ['DELA CRUZ, JUAN P.', 'REYES, JOSE, JR.', 'PEÑA,ANA,LIM'],
  ],
  ['MALE\nDELA CRUZ, JUAN P.\nREYES, JOSE\nTOTAL MALE: 2', ['DELA CRUZ, JUAN P.', 'REYES, JOSE']],
  [
    'No.\tLRN\tNAME (Last, First)\tSex\n1\t136512340001\tCRUZ, JUAN P.\tM\n2\t136512340002\tPEÑA, ANA\tF\n3\t\tPEÑA, ANA\tF',
    ['CRUZ, JUAN P.', 'PEÑA, ANA', '3. PEÑA, ANA'],
  ],
  ['Last Name\tFirst Name\nDela Cruz\tJuan Carlo\nReyes\tAna', ['Dela Cruz Juan Carlo', 'Reyes Ana']],
  ['1\tCRUZ,\tJUAN\n2\tPEÑA,\tANA', ['CRUZ, JUAN', 'PEÑA, ANA']],
  ['Juan\tAna\tJo', ['Juan', 'Ana', 'Jo']],
  ['Juan Cruz\tAna Peña\nJo Reyes\tEva Go', ['Juan Cruz', 'Ana Peña', 'Jo Reyes', 'Eva Go']],
  [
    'Student names:\n• Juan  Cruz\n• Juan\u00a0Cruz\n"Peña, Ana"; "Reyes, Jo"',
    ['Juan Cruz', 'Peña, Ana', 'Reyes, Jo'],
  ],
  ['"Cruz, Juan";"M"\n"Peña, Ana";"F"', ['Cruz, Juan', 'Peña, Ana']],
  ['Group,Student\nGroup 1,"Cruz, Juan"\nGroup 2,"Peña, Ana"\n', ['Cruz, Juan', 'Peña, Ana']],
  ['"LRN","Name"\n"136512340001","Juan Cruz"\n"136512340002","Ana Go"', ['Juan Cruz', 'Ana Go']],
  ['Ana\nNoé\nNo\nNono', ['Ana', 'Noé', 'Nono']],
  ['Name;Sex\nJuan Cruz;M\nAna Peña;F\n\u200b', ['Juan Cruz', 'Ana Peña']],
  ['MALE\tFEMALE\n1\tCRUZ, Jo\t1\tGO, Ana\n2\tLIM, Bo\n', ['CRUZ, Jo', 'GO, Ana', 'LIM, Bo']],
  [
    'No.\tBOYS\tNo.\tGIRLS\n1.)\tJo Cruz\t1.)\tAna Go\n2.)\tBo Lim\t2.)\tEva Uy',
    ['Jo Cruz', 'Ana Go', 'Bo Lim', 'Eva Uy'],
  ],
  [
    '136512340001\tCRUZ,JO\tM\tCRUZ,PETE\tGO,ANA\n1\t<=== TOTAL MALE\n\tGO, ANA\nFEMALE | TOTAL Per Day',
    ['CRUZ,JO', 'GO, ANA'],
  ],
  // The rows of the dashboard's class list, as a browser copies them
  [
    ' Grade 7 - Rizal\n2\nDelete Section\n2026-0001\nCruz, Jo\nGrade 7\nRizal\nN/A\n\n2026-0002\nGo, Ana\nN/A\nN/A\nana@school.example\n\n',
    ['Cruz, Jo', 'Go, Ana'],
  ],
  // On a phone, the rows have no more than this
  ['2026-0001\nCruz, Jo\n\n2026-0002\nGo, Ana\n\n', ['Cruz, Jo', 'Go, Ana']],
  ['Group 1, Group 2', ['Group 1', 'Group 2']],
  ['Juan, Ana', ['Juan', 'Ana']],
  ['Juan Cruz, Jr.\nAna Go\nJR\nJr Uy', ['Juan Cruz, Jr.', 'Ana Go', 'JR', 'Jr Uy']],
  ['Juan P. Cruz, III, Ana, JR, Jr Uy, Ben', ['Juan P. Cruz, III', 'Ana', 'JR', 'Jr Uy', 'Ben']],
  ['Names: Ana, Ben, Cora', ['Ana', 'Ben', 'Cora']],
  ['136512340001\nAna Go\nGrade 7\n136512340002\nBen Lim', ['Ana Go', 'Grade 7', 'Ben Lim']],
  [
    'CRUZ, JO\tM\t6/12/12\tCRUZ, PETE\tGO, ANA\nGO, BEN\tM\t7/12/12\tGO, AL\tUY, EVA',
    ['CRUZ, JO', 'GO, BEN'],
  ],
  ['1. Cruz, Juan\n2.) Peña, Ana\n3\tReyes, Jo', ['Cruz, Juan', 'Peña, Ana', 'Reyes, Jo']],
  ['1. Juan, 2. Ana, 2. Ana, 10. Juan, 7-Rizal, 8', ['Juan', 'Ana', '10. Juan', '7-Rizal', '8']],
  ['Juan,\nAna,', ['Juan', 'Ana']],
  ['Juan Cruz, Ana Go, Bo Lim\nEva Uy, Jo Tan', ['Juan Cruz', 'Ana Go', 'Bo Lim', 'Eva Uy', 'Jo Tan']],
  [
    'Juan, Ana, Ben, Cora, Dan\nEva, Fe, Gil, Hugo, Ina',
    'Juan Ana Ben Cora Dan Eva Fe Gil Hugo Ina'.split(' '),
  ],
])('the names in %j', (text, names) => expect(parseNames(text).names).toEqual(names));

test('names that stand in a list twice are told; numbers tell two pupils apart', () => {
  expect(parseNames('Juan Cruz\nAna Go\nJuan  Cruz\nAna Go\nAna Go').repeated).toEqual([
    'Juan Cruz',
    'Ana Go',
  ]);
  expect(parseNames('Name\n1. Juan\n2. Ana\n3. Juan\nName').repeated).toEqual([]);
  expect(parseNames('1. Juan\n2. Ana\n1. Juan').repeated).toEqual(['Juan']);
});

test('a copied arrangement can be pasted again', () => {
  const names = ['CRUZ, Jo', 'GO, Ana', 'LIM, Bo'];
  for (const copied of [dealGroups(names, 2), fillSeats(names, 2, 2)])
    expect(parseNames(arrangementText(copied)).names.sort()).toEqual(names);
});

test.each([
  [23, 4, [6, 6, 6, 5]],
  [10, 4, [3, 3, 2, 2]],
  [2, 8, [1, 1]],
])('%i names in %i groups', (count, wanted, sizes) => {
  const names = Array.from({ length: count }, (_, i) => `Student ${i}`);
  const { groups } = dealGroups(names, wanted);
  expect(groups.map(group => group.length)).toEqual(sizes);
  expect(groups.flat().sort()).toEqual(names.sort());
});

test('groups as CSV and as text; only names that a spreadsheet would misread are quoted', () => {
  expect(arrangementCsv(dealGroups(['REYES, JOSE'], 1))).toBe('Group,Student\nGroup 1,"REYES, JOSE"\n');
  const groups = dealGroups(['Niño', '=1+1', '"Jun" Cruz'], 2);
  expect(arrangementCsv(groups)).toBe(
    `Group,Student\nGroup 1,Niño\nGroup 1,"""Jun"" Cruz"\nGroup 2,"'=1+1"\n`,
  );
  expect(arrangementText(groups)).toBe('Group 1:\n  1. Niño\n  2. "Jun" Cruz\n\nGroup 2:\n  1. =1+1\n\n');
});

test('seats fill from the front; empty ones are left out of the CSV', () => {
  const plan = fillSeats(['Ana', 'Ben', 'Cora'], 2, 2);
  expect(arrangementCsv(plan)).toBe('Row,Col,Student\n1,1,Ana\n1,2,Ben\n2,1,Cora\n');
  expect(arrangementText(plan)).toBe('FRONT OF CLASSROOM\n\nAna\tBen\nCora\t---\n');
});
