import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { arrangementText, dealGroups, fillSeats } from './groups';
import { parseNames } from './pasted-names';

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
  ['Last Name\tFirst Name\nDela Cruz\tJuan Carlo\nReyes\tAna', ['Dela Cruz, Juan Carlo', 'Reyes, Ana']],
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
    ['CRUZ, JO', 'GO, ANA'],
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
  ['Juan; Ana\nBen; Eva', ['Juan', 'Ana', 'Ben', 'Eva']],
  ['Cruz, Juan; Go, Ana; Lim, Ben', ['Cruz, Juan', 'Go, Ana', 'Lim, Ben']],
  ['Juan Cruz, Ana Go, Bo Lim\nEva Uy, Jo Tan', ['Juan Cruz', 'Ana Go', 'Bo Lim', 'Eva Uy', 'Jo Tan']],
  [
    'Juan, Ana, Ben, Cora, Dan\nEva, Fe, Gil, Hugo, Ina',
    'Juan Ana Ben Cora Dan Eva Fe Gil Hugo Ina'.split(' '),
  ],
  // Boys and girls side by side, each with an LRN, one still without
  [
    '1\t136512340001\tCRUZ, JO\t1\t136512340002\tGO, ANA\n2\t\tLIM, BO\t2\t136512340003\tUY, EVA\n\t\t\t3\t136512340004\tYU, FE',
    ['CRUZ, JO', 'GO, ANA', 'LIM, BO', 'UY, EVA', 'YU, FE'],
  ],
  [
    'LRN\tBOYS\tLRN\tGIRLS\n136512340001\tJo Cruz\t136512340002\tAna Go\n136512340003\tBo Lim\t\t',
    ['Jo Cruz', 'Ana Go', 'Bo Lim'],
  ],
  ['Name\tSex\t\tName\tSex\nJo Cruz\tM\t\tAna Go\tF', ['Jo Cruz', 'Ana Go']],
  // Empty numbered lines, and the adviser's signature beside the last pupil
  [
    '1\tCRUZ, JO\t\n2\t\t\n9\t\t\n1\tGO, ANA\t\n2\tUY, EVA\tClass Adviser (Name and Signature)',
    ['CRUZ, JO', 'GO, ANA', 'UY, EVA'],
  ],
  ['MALE\n1. Jo Cruz\n2.\n9\nFEMALE\n1. Ana Go\n2.', ['Jo Cruz', 'Ana Go']],
  ['1\n2\n3', ['1', '2', '3']],
  // Copied from a PDF
  [
    'MALE\n1 136512340001 CRUZ,JO, LIM M 6/12/2013 13 GO,PETE, UY\n2 136512340002 DELA PEÑA,BO JR. M. M 7/12/2013 13\nFEMALE\n1 136512340003 GO,ANA F F 8/1/2013 12',
    ['CRUZ, JO, LIM', 'DELA PEÑA, BO JR. M.', 'GO, ANA F'],
  ],
  ['1. CRUZ, JO M. 1. GO, ANA\n2. LIM, BO M 2. UY, EVA', ['CRUZ, JO M.', 'GO, ANA', 'LIM, BO M', 'UY, EVA']],
  ['1. Student 1\n2. Student 2', ['Student 1', 'Student 2']],
  [
    "LEARNER'S NAME\n(Last Name, First Name, Middle Name)\n1 136512340001 CRUZ,JO, - M 6/12/2013 13 Cebuano CRUZ,PETE, UY GO,ANA, LIM\n2 136512340002 UY,BO, GO M 7/12/2013 13 Cebuano UY,AL, LIM GO,FE, TAN",
    ['CRUZ, JO', 'UY, BO, GO'],
  ],
  ['Cruz, Jo M\nGo, Ana F\nLim, Bo M', ['Cruz, Jo', 'Go, Ana', 'Lim, Bo']],
  ["GRADE 7 - RIZAL\nGood day Ma'am, here they are:\n1. Jo Cruz\n2. Ana Go", ['Jo Cruz', 'Ana Go']],
  // School Form 1, copied from a spreadsheet program
  [
    'LRN\t"NAME\n(Last Name, First Name)"\t\tGUARDIAN\t\n\t\t\tName\tRelationship\n136512340001\tCRUZ,JO, LIM\t\tGO, AL\tUncle\n136512340002\tGO,ANA, -\t\t\t',
    ['CRUZ, JO, LIM', 'GO, ANA'],
  ],
  // Replies to a form
  [
    'Timestamp,"Name (Last Name, First Name)",Section\n"6/1/2026 8:01:22","Cruz, Jo",Luna\n"6/1/2026 8:05:10","Go, Ana",Luna',
    ['Cruz, Jo', 'Go, Ana'],
  ],
  // A heading that is merged over the parts of the names
  ['No.\tNAME\t\tSex\n1\tCruz\tJo\tM\n2\tCruz\tAna\tF', ['Cruz Jo', 'Cruz Ana']],
  // Only the header tells names from sections and addresses
  ['No.\tName\tAddress\n1\tJo Cruz\tSan Jose\n2\tAna Go\tSta. Maria\nHugo', ['Jo Cruz', 'Ana Go', 'Hugo']],
  ['Group,Student\nGroup 1,Jo\nGroup 2,Ana\n', ['Jo', 'Ana']],
])('the names in %j', (text, names) => expect(parseNames(text).names).toEqual(names));

test('names that stand in a list twice are told; numbers tell two pupils apart', () => {
  expect(parseNames('Juan Cruz\nAna Go\nJuan  Cruz\nAna Go\nAna Go').repeated).toEqual([
    'Juan Cruz',
    'Ana Go',
  ]);
  expect(parseNames('Name\n1. Juan\n2. Ana\n3. Juan\nName').repeated).toEqual([]);
  expect(parseNames('1. Juan\n2. Ana\n1. Juan').repeated).toEqual(['Juan']);
});

test('who is in a class list that can be imported is also read here', () => {
  const lists = `${import.meta.dirname}/../people/class-list/lists`;
  for (const file of readdirSync(lists)) {
    const [list, outcome] = readFileSync(`${lists}/${file}`, 'utf8').split('\n=====\n');
    // Pasted text doesn't tell how far a merged cell reaches.
    if (list.includes('|<')) continue;
    const { names } = parseNames(list.replaceAll('^', '').replaceAll('|', '\t'));
    const learners = [...outcome.matchAll(/^\d+: (?!Error)[^|\n]* \| ([^|\n]+) \|/gm)].map(
      ([, name]) => name,
    );
    const read = names.map(name => name.replace(/^\d+\. /, ''));
    expect(
      learners.filter(name => !read.includes(name)),
      file,
    ).toEqual([]);
  }
});

test('what is taken for a title, a remark or a signature is told', () => {
  const table = 'GRADE 7\t\nLRN\tName\n136512340001\tJo Cruz\n2\t\nLUNA\t\n136512340002\tAna Go\nTOTAL\t2';
  expect(parseNames(`${table}\nPrepared by: R. Uy`).unread).toEqual(['LUNA', 'Prepared by: R. Uy']);
});

test('a copied arrangement can be pasted again', () => {
  const names = ['CRUZ, Jo', 'GO, Ana', 'LIM, Bo'];
  for (const copied of [dealGroups(names, 2), fillSeats(names, 2, 2)])
    expect(parseNames(arrangementText(copied)).names.sort()).toEqual(names);
});
