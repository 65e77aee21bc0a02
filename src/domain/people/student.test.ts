/*
 * Checks how students are read, labelled and found, how labels are sorted, and how typed usernames
 * are tidied. The cases are mostly edge cases: missing grades, usernames that differ only in case,
 * and numbers as spreadsheets and chats write them.
 */
import { expect, test } from 'vitest';
import { byAlphabet, byCharacters, byNumbers } from '../basics/order';
import { classLabel, gradeOf, readStudent, rosterIndex, sectionOf } from './student';
import { tidyUsername } from './username';

test('each list labels a class in its own words', () => {
  const ana = readStudent({ lrn: '1', full_name: 'Ana', grade_level: 'Grade 7', section: 'A' });
  expect(classLabel(ana)).toBe('Grade 7 - A');
  expect(classLabel(undefined)).toBe('No Grade - No Section');
  // With an empty word for a missing grade, only the section would be left; here the grade is
  // known, so both appear.
  expect(classLabel({ gradeLevel: 'Grade 7' }, '', 'General')).toBe('Grade 7 - General');
  expect(classLabel({ gradeLevel: '', section: 'A' }, '', 'General')).toBe('A');
  expect([gradeOf({ ...ana, gradeLevel: ' Grade 7 ' }), sectionOf({ ...ana, section: '' })]).toEqual([
    'Grade 7',
    'No Section',
  ]);
});

test('a result finds its student in any case, the first of the roster first', () => {
  const roster = [
    { lrn: 'Ana', name: 'first' },
    { lrn: 'ANA', name: 'second' },
    { lrn: '2', name: 'third' },
  ];
  const find = rosterIndex(roster);
  // "Ana" and "ANA" share the key "ana", and the later one does not replace the first. A blank
  // username is never a key, so it finds nobody.
  expect([find('ana'), find('2'), find('')]).toEqual([roster[0], roster[2], undefined]);
});

test('the three orders', () => {
  const labels = ['Grade 2', 'grade 1', 'Grade 10', 'Ñino', 'Zoe'];
  // Plain character order puts capitals before small letters and "Ñ" after both; the other two
  // orders differ in whether 10 comes before 2.
  expect([...labels].sort(byCharacters)).toEqual(['Grade 10', 'Grade 2', 'Zoe', 'grade 1', 'Ñino']);
  expect([...labels].sort(byAlphabet)).toEqual(['grade 1', 'Grade 10', 'Grade 2', 'Ñino', 'Zoe']);
  expect([...labels].sort(byNumbers)).toEqual(['grade 1', 'Grade 2', 'Grade 10', 'Ñino', 'Zoe']);
});

// Only what turns out to be a number is changed: "ana d'amore-7.0" keeps its apostrophe and its
// ".0". The digits that "1.36728E+11" has lost can't be recovered, so it stays as written.
test.each([
  ["'136728140987", '136728140987'],
  [' 1367-2814 0987 ', '136728140987'],
  ['136,728,140,987', '136728140987'],
  ['136728140987.0', '136728140987'],
  ['“136728140987”', '136728140987'],
  ['136728140987. ', '136728140987'],
  ['ana.', 'ana.'],
  ["'2026 – 0001", '2026-0001'],
  ['20260001.0', '20260001'],
  ['136728140987-K3QA', '136728140987-K3QA'],
  ["ana d'amore-7.0", "ana d'amore-7.0"],
  ['1.36728E+11', '1.36728E+11'],
])('the username %s is %s', (written, username) => {
  expect(tidyUsername(written)).toBe(username);
});
