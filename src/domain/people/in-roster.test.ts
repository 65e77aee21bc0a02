import { expect, it } from 'vitest';
import { inRosterOf } from './in-roster';

it.each([
  ['136515300001', 'Alcantara, Joy', '136515300001'],
  // Another teacher has these, so their usernames had to be changed.
  ['136515300002', 'BERNARDO, Noel P.', '136515300002-4NWJ'],
  ['136515300003', 'Castro, Ana', '136515300003-a'],
  ['136515300003', 'Castro, Ben', '136515300003-FPCD'],
  ['136515300003', 'Castro, Carla', undefined],
  // In the list of another teacher, whose usernames had to be changed.
  ['136515300001-7QWX', 'Alcantara, Joy', '136515300001'],
  ['136515300002-8ZZA', 'Bernardo, Noel', '136515300002-4NWJ'],
  ['136515300001-7QWX', 'Alcantara, Kim', undefined],
  ['SHS-2026-0002', 'Diaz, Ana', undefined],
  ['SHS-2026-124B', 'Diaz, Ana', undefined],
  // Typed by mistake for somebody else, who has it.
  ['136515300001', 'Alcantara, Kim', '136515300001'],
  ['136515300009', 'Alcantara, Joy', undefined],
])('finds %s %s', (lrn, name, found) => {
  const roster = [
    { lrn: '136515300001', name: 'Joy Alcantara' },
    { lrn: '136515300002-4NWJ', name: 'Bernardo, Noel' },
    { lrn: '136515300003-a', name: 'Castro, Ana' },
    { lrn: '136515300003-FPCD', name: 'Castro, Ben' },
    { lrn: 'SHS-2026-0001', name: 'Diaz, Ana' },
  ];
  expect(inRosterOf(roster)({ lrn, name })?.lrn).toBe(found);
});
