/*
 * Checks how `readClassList` turns the rows of a spreadsheet into students, errors and notes. A
 * sheet is written as strings, one to a line with `|` between the cells; `list` makes numbered
 * rows of them, and `read` passes these on with a tiny roster. Tests that need merged cells add
 * `spans` or `mergedFromAbove` to the rows and call `readClassList` themselves. The results are
 * compared in full or, where several classes are read, in the short form of `inShort`. No test
 * shares any state with another.
 */
import { expect, it } from 'vitest';
import { readClassList } from './class-list';

/**
 * An empty line gives no row but still counts, so the numbers of the rows behind it have a gap, as
 * in a real sheet.
 */
const list = (...lines: string[]) =>
  lines.flatMap((line, index) => (line ? { number: index + 1, cells: line.split('|') } : []));

/**
 * The roster holds one username, "known", and answers with the row's own name, so that its learner
 * counts as the same person and not as somebody else with that username.
 */
const read = (...lines: string[]) =>
  readClassList(list(...lines), ({ lrn, name }) => (lrn === 'known' ? { lrn, name } : undefined));

/**
 * What each layout below must come to, whatever its spelling of the grade, the username or an
 * empty email.
 */
const ana = {
  lrn: '136728140987',
  name: 'Peña, Ana',
  gradeLevel: 'Grade 7',
  section: 'Sampaguita',
  email: '',
};

// Every case holds this one learner. In the last, for example, the "0" under "Username" counts as
// empty, so the username comes from "LRN", and the "0" under "E-mail" becomes an empty address.
it.each([
  [
    'the template',
    [
      'Username|Full Name|Grade Level|Section|Email (Optional)',
      '136728140987|Peña, Ana|Grade 7|Sampaguita|N/A',
    ],
  ],
  [
    'other names, order and spacing',
    [
      ' SECTION |LRN No.|grade\nlevel|NAME (Last Name, First Name)',
      'Sampaguita| 136728140987 |Grade 7|Peña, Ana',
    ],
  ],
  [
    'a title, an adviser and an empty column above the headers',
    [
      '|Bagong Silang National High School',
      '|Section:|Sampaguita|Grade:|Grade 7',
      '',
      '|No.|LRN|Name of Learners||Grade|Section',
      '|1|136728140987|Peña, Ana||Grade 7|Sampaguita',
      '|2|||||',
      '|3||||Grade 7|',
    ],
  ],
  [
    'the grade and the section above the table',
    [
      'School Name|Bagong Silang NHS|Grade Level|Grade 7 (Year I)||Section|Sampaguita',
      '',
      'LRN|NAME (Last Name, First Name, Middle Name)|Sex',
      '136728140987|Peña,Ana, -|F',
    ],
  ],
  ['the class in one cell', ['LRN|Name|Gr. & Sec.', '136728140987|Peña, Ana|7 - Sampaguita']],
  [
    'the class in one line of the title',
    ['Section: Sampaguita   Grade: Grade 7   Adviser: R. Cruz', 'LRN|Name', '136728140987|Peña, Ana'],
  ],
  [
    'the class as its title',
    ['Bagong Silang NHS', 'GRADE 7 – Sampaguita (S.Y. 2026-2027)', 'LRN|Name', '136728140987|Peña, Ana'],
  ],
  [
    'names in three columns',
    ['LRN|Last Name|First Name|Middle Name|Grade|Section', '136728140987|Peña|Ana||Grade 7|Sampaguita'],
  ],
  [
    'the headers of another classroom program',
    ['First name|Last name|ID number|Grade|Section', 'Ana|Peña|136728140987|Grade 7|Sampaguita'],
  ],
  [
    'names under a merged header',
    [
      'No.|LRN|NAME|||Grade|GUARDIAN||Section',
      '||Last Name|First Name|M.I.||Name|Contact No.|',
      '1|136728140987|Peña|Ana|N/A|GRADE 7|Peña, Rosa|0917|Sampaguita',
    ],
  ],
  [
    'its username in a second line',
    ['LEARNER||GRADE|SECTION', 'LRN|LEARNERS’ NAMES||', "'136728 140987|Peña, Ana|Gr. 7|Sampaguita"],
  ],
  [
    'its class in the line above two tables’ worth of headers',
    ['Grade:|7|Section:|Sampaguita', 'LRN|NAME||LRN|NAME', '136728140987|Peña, Ana'],
  ],
  ['Filipino headers', ['LRN|Apelyido|Pangalan|Baitang|Pangkat', '1367-2814-0987.0|Peña|Ana|7|Sampaguita']],
  [
    'formulas that found nothing',
    ['Username|LRN|Name|Grade|Section|E-mail', '0|136728140987|Peña, Ana|Grade 7|Sampaguita|0'],
  ],
])('reads a class list with %s', (_case, lines) => {
  const { students, errors } = read(...lines);
  expect(errors).toEqual([]);
  // She stands in the last line, except in the one case with more than five: its 7 lines end with
  // two numbered but empty rows, so her row is 7 - 2 = 5.
  expect(students).toEqual([{ row: lines.length - (lines.length > 5 ? 2 : 0), ...ana }]);
});

const inShort = ({ students, errors, notes }: ReturnType<typeof read>) => [
  students.map(({ lrn, name, gradeLevel, section }) => `${lrn} ${name}, ${gradeLevel} ${section}`),
  errors.map(({ row }) => row),
  notes,
];

it('reads classes that stand below each other, each by its own headers', () => {
  const list = read(
    'LRN|Name|Grade|Section',
    '1|Ana|7|Rizal',
    '|Ben|7|Rizal',
    'Adviser: R. Cruz',
    'LRN|Last Name|First Name|Name Extension|Section|Grade|Email',
    '3|Cruz|Carlo|Jr.|Mabini|8|c@school.ph',
    'Section: Bonifacio   Grade: 9',
    'LRN|Name',
    '136728140987|Dan',
  );
  const students = ['1 Ana, Grade 7 Rizal', '3 Cruz, Carlo Jr., Grade 8 Mabini'];
  // Rows 3 and 4 both lack something, and are judged only when the header in row 5 comes: Ben has
  // a name and a class, so he is an error, while the adviser's line has no name and becomes a
  // note.
  expect(inShort(list)).toEqual([[...students, '136728140987 Dan, Grade 9 Bonifacio'], [3], [4]]);
});

it('reads classes under one header, each by its own title', () => {
  const list = read(
    'Grade 7 - Rizal',
    'LRN|Name|Sex',
    '1|Ana|F',
    'Grade 7 - Mabini||Adviser: R. Cruz',
    '2|Ben|M',
    'Section:|Luna',
    '3|Carla|F',
    '8 - Luna',
    '4|Dan|M',
  );
  const students = ['1 Ana, Grade 7 Rizal', '2 Ben, Grade 7 Mabini', '3 Carla, Grade 7 Luna'];
  // "Section:|Luna" tells no grade, so Carla keeps the 7 of the title before it. "8 - Luna" is
  // read as "Grade 8 - Luna" because a header has already come.
  expect(inShort(list)).toEqual([[...students, '4 Dan, Grade 8 Luna'], [], []]);
  // A title may also follow the header. The table has no class until then, but one table with all
  // it needs is enough for the file.
  expect(inShort(read('LRN|Name', 'Grade 7 - Rizal', '1|Ana'))).toEqual([[students[0]], [], []]);
});

it('takes the columns under one merged "NAME" for the parts of the names', () => {
  // The header's second cell covers columns 1 to 3; its first covers only itself.
  const withMerged = (...lines: string[]) =>
    list(...lines).map((row, index) => (index ? row : { ...row, spans: [1, 3] }));
  const names = (...lines: string[]) =>
    readClassList(withMerged(...lines), () => undefined).students.map(({ name }) => name);
  expect(names('LRN|NAME|||Grade|Section', '1|Abad|Jo|P.|7|A')).toEqual(['Abad, Jo P.']);
  // Column 1 holds only a list number. A single column of the three has letters, so that one is
  // the whole name.
  expect(names('LRN|NAME|||Grade|Section', '1|1|Abad, Jo||7|A')).toEqual(['Abad, Jo']);
  // The merged cells of a School Form 1 hold the whole name, and its remarks stand in the columns behind.
  const form = [
    'LRN|NAME|||Grade|Section',
    '1|REYES,MARK, -|||7|A',
    '1|<=== TOTAL',
    'Indicator|T/O|Moved|To',
  ];
  // Only rows with a number as username tell which columns hold names. "Moved" and "To" stand
  // behind "Indicator", so they don't make parts of the name out of columns 2 and 3.
  expect(names(...form)).toEqual(['REYES, MARK']);
  expect(names('LRN|NAME|||Grade|Section', '1|Abad,|Jo||7|A')).toEqual(['Abad, Jo']);
});

it('reads classes that stand side by side', () => {
  const list = read(
    'Grade 7 - Rizal||||Grade 7 - Mabini',
    'BOYS||||GIRLS',
    'No.|LRN|Name||No.|LRN|Name',
    '1|136728140981|Ben||1|136728140983|Ana',
    '2|136728140982|Dan||2|136728140984|',
    'TOTAL|2|||TOTAL|2',
  );
  const students = ['136728140981 Ben, Grade 7 Rizal', '136728140983 Ana, Grade 7 Mabini'];
  // Each row is read from the left table to the right, which puts Ana between Ben and Dan. Row 5
  // is an error for the right table alone: a long number without a name is no empty line.
  expect(inShort(list)).toEqual([[...students, '136728140982 Dan, Grade 7 Rizal'], [5], []]);
});

// Row 7 is taken though its username is that of row 2, since only the same username with the same
// name is a repeat. Row 10 is in no list: a lone comma is no name. Errors keep the order of the
// rows because doubtful ones are settled before the next learner is taken.
it('says which rows it can’t take, and why', () => {
  const missing = 'Missing required fields (Username, Full Name, Grade Level, or Section)';
  expect(
    read(
      'LRN|Name|Grade|Section',
      '1|Ana|Grade 7|A',
      '',
      '|Ben|Grade 7|A',
      'known|Carla|Grade 7|A',
      '1.36728E+11|Dan|Grade 7|A',
      '1|Ana again|Grade 7|A',
      'N/A|Eva|Grade 7|A',
      'To follow|Fe|Grade 7|A',
      '|, |Grade 7|A',
    ),
  ).toMatchObject({
    students: [{ row: 2 }, { row: 7 }],
    errors: [
      { row: 4, reason: missing },
      { row: 5, reason: 'Student with Username "known" already exists', known: { name: 'Carla' } },
      { row: 6, reason: expect.stringContaining('cut short to 1.36728E+11') },
      { row: 8, reason: missing },
      { row: 9, reason: missing },
    ],
  });
});

it('takes a learner who stands there twice once, and says so', () => {
  const { students, errors } = read(
    'LRN|Name|Grade|Section',
    '136728140981|1. Dela Cruz, Juan|7|A',
    '136728140982|2) Peña, Ana|7|A',
    '1367-2814-0981|JUAN DELA CRUZ|Grade 7|A',
    '|3\tPeña, Ana|7|A',
    '|Peña, Ana|8|B',
    '136728140983|Peña, Ana|7|A',
  );
  expect(students.map(({ row, name }) => [row, name])).toEqual([
    [2, 'Dela Cruz, Juan'],
    [3, 'Peña, Ana'],
    [7, 'Peña, Ana'],
  ]);
  // Without a username, name and class decide: row 5 matches row 3, but row 6 is in another class.
  // Row 5 is settled before row 7 is noted under the same name and class; otherwise it would point
  // to row 7.
  expect(errors).toEqual([
    { row: 4, reason: 'JUAN DELA CRUZ is already there, in row 2' },
    { row: 5, reason: 'Peña, Ana is already there, in row 3' },
    { row: 6, reason: expect.stringMatching(/^Missing/) },
  ]);
});

it('names the columns that are missing', () => {
  expect(() => read('Class 7-A', 'LRN|Name|Grade', '1|Ana|7')).toThrow('The column "Section" is missing.');
  // No line is a header here, so the nearest one is searched for columns. "First Name" isn't asked
  // for, as it is needed only beside a last name.
  expect(() => read('Ana|7|A')).toThrow(
    'These columns are missing: "Username", "Full Name", "Grade Level", "Section".',
  );
});

it('takes neither an empty label’s neighbour for the section, nor signatures for students', () => {
  const table = ['LRN|Name', '1|Ana', 'Prepared by:|R. Cruz'];
  expect(() => read('Grade:|7|Section:||Adviser:|R. Cruz', ...table)).toThrow(
    'The column "Section" is missing.',
  );
  const { students, errors } = read('Grade:|7|Section:|Rizal', ...table);
  // The class above the table is given only to rows with a digit in the username, so "Prepared
  // by:" gets none and stays incomplete.
  expect([students.map(({ lrn }) => lrn), errors.map(({ row }) => row)]).toEqual([['1'], [4]]);
});

it('a School Form 1: sums, repeated headers and remarks are no students, merged cells count for every row', () => {
  const header = ['LRN', 'NAME', 'Grade', 'Section'];
  // Columns 2 and 3 are merged downwards, so the rows below have no text of their own there.
  const mergedFromAbove = ['', '', 'Grade 7', 'Rizal'];
  const lines = [
    { cells: header },
    { cells: ['136,500,000,023', 'Abad, Ben', 'Grade 7', 'Rizal'] },
    { cells: ['136500000024', 'Total, Carlo'], mergedFromAbove },
    { cells: ['2', '<=== TOTAL MALE'], mergedFromAbove },
    { cells: header },
    { cells: ['136500000025', 'Diaz, Eva'], mergedFromAbove },
    { cells: ['TOTAL FEMALE', '1'], mergedFromAbove },
    { cells: ['3', '<=== COMBINED'], mergedFromAbove },
    { cells: ['Transferred Out', 'T/O'], mergedFromAbove },
    { cells: ['Generated on: June 20, 2026'] },
  ];
  // "Total, Carlo" is a learner, because a sum must match as a whole. After "COMBINED" only rows
  // with a long number can be students: "Transferred Out" with "T/O" would otherwise have a
  // username, a name and, from the merged cells, a class.
  const { students, errors } = readClassList(
    lines.map((line, index) => ({ ...line, number: index + 1 })),
    () => undefined,
  );
  expect(errors).toEqual([]);
  expect(students.map(({ lrn, gradeLevel, section }) => `${lrn} ${gradeLevel} ${section}`)).toEqual([
    '136500000023 Grade 7 Rizal',
    '136500000024 Grade 7 Rizal',
    '136500000025 Grade 7 Rizal',
  ]);
});
