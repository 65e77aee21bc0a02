/*
 * Checks how names are dealt into groups and seats, and how both arrangements read as CSV and as
 * plain text.
 */
import { expect, test } from 'vitest';
import { arrangementCsv, arrangementText, dealGroups, fillSeats } from './groups';

// With 23 names, the three left over after five rounds go to the first three groups. Two names in
// eight groups give two groups, not six empty ones.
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
  // The third name is dealt to group 1 again, so it comes before the second one here.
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
