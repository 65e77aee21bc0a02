/*
 * Puts small class lists through `inKnownClasses` with a roster and checks which spelling each
 * student ends up with.
 */
import { expect, test } from 'vitest';
import { inKnownClasses } from './known-classes';
import { classLabel } from './student';

test('a class keeps one name, however a list writes it', () => {
  const named = (...sections: string[]) => sections.map(section => ({ gradeLevel: 'Grade 7', section }));
  // "luna" is not in the roster, so the list's own first spelling holds for "Luna " too. Another
  // grade's "rizal" stays apart.
  const listed = [...named('RIZAL', 'luna', 'Luna '), { gradeLevel: 'Grade 8', section: 'rizal' }];
  expect(inKnownClasses(listed, named('Rizal', 'rizal')).map(student => classLabel(student))).toEqual([
    'Grade 7 - Rizal',
    'Grade 7 - luna',
    'Grade 7 - luna',
    'Grade 8 - rizal',
  ]);
});

test.each([
  ['7-Rizal', 'Rizal'],
  ['Grade 7 RIZAL', 'Rizal'],
  ['St Jose', 'St. José'],
  ['Saint Jose', 'St. José'],
  ['STE - Rizal', 'Rizal'],
  ['Rizal (SPA)', 'Rizal'],
  ['7-1', '1'],
  ['8-Rizal', '8-Rizal'],
  ['7A', '7A'],
  ['Rizal 2', 'Rizal 2'],
])('the section %s of Grade 7 is %s', (written, name) => {
  // "7A" does not become "A": a grade is cut off only where something other than a letter or digit
  // follows it.
  const roster = ['Rizal', 'St. José', '1', 'A'].map(section => ({ gradeLevel: 'Grade 7', section }));
  expect(inKnownClasses([{ gradeLevel: 'Grade 7', section: written }], roster)[0].section).toBe(name);
});
