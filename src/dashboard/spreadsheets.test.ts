/*
 * Drives class list import and export and the results workbook through the dashboard as a teacher
 * would, then checks three things: the dialogs shown, the roster after a reload, and the contents
 * of the exported file. Before each test a new class is opened and `room`, `said` and `offered`
 * are set anew. An import goes through the page's file input and is over when that input is empty
 * again; only then are `said` and `roster()` worth reading. The class comes with one student of
 * its own, so many checks skip the first entry of the roster.
 */
import { CFB, read, utils, write } from '@e965/xlsx';
import { afterEach, beforeEach, describe, expect, it, type MockInstance, vi } from 'vitest';
import { listenForActions } from '../core/actions';
import { apiClient } from '../core/api/client';
import { refusal } from '../core/api/http';
import { page } from '../core/page';
import { storage } from '../core/store';
import { usernamesAt } from '../domain/people/username';
import type { QuestionPage } from '../domain/question-format/question';
import { chooseFiles } from '../testing/device';
import { planFault } from '../testing/platform';
import { aResult, aStudent } from '../testing/records';
import { until } from '../testing/screen';
import { sheetName } from './results/results-workbook';
import { answerDialogs, openDashboard } from './testing';

listenForActions();

/**
 * One essay page without questions is enough, because these tests look at rosters and at results
 * they make themselves.
 */
const pages: QuestionPage[] = [{ pageNumber: 1, type: 'essay', questions: [] }];

/**
 * Stays on the first class even when a test opens a second dashboard, while
 * `storage.currentTeacher` moves on to the new teacher. Tests about two teachers depend on that
 * difference.
 */
let room: Awaited<ReturnType<typeof openDashboard>>;
/**
 * Alerts and confirms share this list in the order they appear, so `at(-1)` is the latest dialog
 * and fixed indexes count from the start of the test.
 */
let said: string[];
/**
 * The spy lets the real method run and only records its argument, which is the exported file.
 */
let offered: MockInstance<typeof URL.createObjectURL>;

beforeEach(async () => {
  // The dashboard opens before the dialogs are replaced, so `said` holds nothing from the loading.
  room = await openDashboard(pages);
  said = answerDialogs();
  offered = vi.spyOn(URL, 'createObjectURL');
});

afterEach(() => {
  // The sync is stopped first, so that it does not go on into the next test once the replaced
  // dialogs and client methods are back to the real ones.
  page.dashboardSync.stop();
  vi.restoreAllMocks();
});

/**
 * The cast hides that this is undefined as long as nothing has been exported in the test.
 */
const lastFile = () => offered.mock.lastCall?.[0] as Blob;

/** The file as another program finds it: its parts, before any library has interpreted them. */
async function partOf(file: Blob, path: string): Promise<Document> {
  // A workbook is a ZIP archive of XML parts, and this container reader opens it without reading
  // any cells. That way a test sees the stored markup and not what the library makes of it.
  const parts = CFB.read(new Uint8Array(await file.arrayBuffer()), { type: 'array' });
  const content = Uint8Array.from(CFB.find(parts, path)!.content as number[]);
  return new DOMParser().parseFromString(new TextDecoder().decode(content), 'application/xml');
}

/** Chooses a file as a teacher does, and waits until the page is ready for the next. */
async function importFile(content: BlobPart, name: string): Promise<void> {
  const input = document.getElementById('import-excel-input') as HTMLInputElement;
  chooseFiles('#import-excel-input', new File([content], name));
  // The page empties the input when it has finished, so callers may look at `said` straight after
  // this. Without the wait, a second import could start while the first still runs.
  await until(() => !input.files!.length);
}

async function roster() {
  // Forces a reload, so that the answer is what the server holds and not what the page assumes.
  await page.loadAllData(true);
  // The time of adding is dropped because it changes when a student is deleted and imported again,
  // and such lists are compared as equal.
  return storage.students.map(({ addedAt, ...student }) => student);
}

describe('class lists', () => {
  it('come back from a workbook as they went out, every LRN whole', async () => {
    // Five fixed digits and the first ten of the clock: 1700000000123 gives 136721700000000. The
    // result has 15 digits and differs from one second to the next.
    const lrn = `13672${Date.now()}`.slice(0, 15);
    // The quotes, angle brackets, ampersand and apostrophe would break the XML or come back
    // changed if they were not escaped properly.
    await apiClient.addStudent(lrn, 'Peña, “Jun” <Niño> & Co.', 'jun@school.ph', 'Grade 7', "D'Amore");
    // The leading zero would be lost if the username were stored as a number, and the name would
    // become a formula if it were not stored as text.
    await apiClient.addStudent(`0${lrn}`, '=SUM(1)', '', 'Grade 7', 'A');
    // Without the class's own student the export holds just the two added above, which the count
    // in the message relies on.
    await apiClient.deleteStudent(room.student.lrn);
    const before = await roster();
    await page.exportStudentsToExcel();
    const file = lastFile();
    expect(said).toEqual([expect.stringContaining('Exported 2 student(s) successfully!')]);

    const sheet = await partOf(file, '/xl/worksheets/sheet1.xml');
    const cell = sheet.querySelector('c[r="A2"]')!;
    // On paper every row is whole.
    expect(sheet.querySelector('sheetPr:first-child > pageSetUpPr')?.getAttribute('fitToPage')).toBe('1');
    // Zero sets no limit on the number of pages in height. The selectors also check the order of
    // elements that the format prescribes: `sheetPr` first, `pageSetup` after `sheetData`.
    expect(sheet.querySelector('sheetData ~ pageSetup')?.getAttribute('fitToHeight')).toBe('0');
    const texts = (await partOf(file, '/xl/sharedStrings.xml')).querySelectorAll('si');
    // Type `s` marks a cell whose content is an index into the shared strings, so a cell with 8
    // shows the ninth text. This proves that the LRN is kept as text, not as a number that a
    // spreadsheet would round or shorten.
    expect([cell.getAttribute('t'), texts[Number(cell.textContent)].textContent]).toEqual(['s', lrn]);

    // The same file is imported twice: first while both students are still there, which must add
    // nobody, then after they are deleted, which must restore the same roster.
    await importFile(file, 'again.xlsx');
    expect(said.at(-1)).toContain('Already in your class list: 2. There is nobody new to add.');
    for (const student of before) await apiClient.deleteStudent(student.lrn);
    expect(await roster()).toEqual([]);
    await importFile(file, 'again.xlsx');
    expect(said.at(-1)).toContain('Successful: 2\nFailed: 0');
    expect(await roster()).toEqual(before);
  });

  it('take grade and section from merged cells, and wait for a roster that can be read', async () => {
    // A number on purpose, as LRNs are often typed into sheets. With 14 digits it is still exact,
    // and adding 1 gives the next student.
    const lrn = Date.now() * 10;
    const rows = [
      ['LRN', 'Name', 'Grade', 'Section'],
      [lrn, 'Abad, Ben', 'Grade 7', 'Rizal'],
      [lrn + 1, 'Diaz, Eva'],
    ];
    // The second student's row ends after the name. Grade and section reach it only through the
    // merged ranges C2:C3 and D2:D3.
    const sheet = { ...utils.aoa_to_sheet(rows), '!merges': ['C2:C3', 'D2:D3'].map(utils.decode_range) };
    // The message must name `8-B`, which has content but is not read. `Sheet3` is empty, so it is
    // not worth a mention.
    const Sheets = { SF1: sheet, '8-B': utils.aoa_to_sheet([['LRN']]), Sheet3: utils.aoa_to_sheet([]) };
    const file = write({ SheetNames: Object.keys(Sheets), Sheets }, { type: 'array' });
    // The first import meets a roster that can't be read. Without it, duplicates could not be
    // recognised, so nobody may be imported; the second attempt with the same file succeeds.
    await planFault({ path: '/api/students', status: 500 });
    await importFile(file, 'sf1.xlsx');
    expect(said).toEqual([expect.stringContaining('nobody was imported')]);
    await importFile(file, 'sf1.xlsx');
    expect(said.at(-1)).toContain('Only the first sheet was read, not "8-B".');
    expect((await roster()).slice(1)).toMatchObject([
      { section: 'Rizal' },
      { gradeLevel: 'Grade 7', section: 'Rizal' },
    ]);
  });

  it('are found behind empty and hidden sheets, and looked for behind a cover', async () => {
    const classes = utils.aoa_to_sheet([
      ['LRN', 'Name'],
      [Date.now() * 10, 'Abad, Ben'],
    ]);
    const cover = utils.aoa_to_sheet([['How to fill in this form']]);
    // The entries under `Workbook.Sheets` belong to the sheet names by position, so `Hidden`
    // applies to the cover alone.
    const book = (Hidden: 0 | 1) => ({
      SheetNames: ['Empty', 'Cover', '7-A'],
      Sheets: { Empty: utils.aoa_to_sheet([]), Cover: cover, '7-A': classes },
      Workbook: { Sheets: [{}, { Hidden }, {}] },
    });
    await importFile(write(book(0), { type: 'array' }), 'cover.xlsx');
    // A visible cover counts as the first sheet with content, so the class behind it is reported
    // as unread. Once the cover is hidden, the next import reads `7-A`.
    expect(said.at(-1)).toContain('Only the first sheet was read, not "7-A".');
    await importFile(write(book(1), { type: 'array' }), 'hidden.xlsx');
    expect(said.at(-1)).toContain('Successful: 1\nFailed: 0');
    // The rows have no grade or section, so both come from the sheet's name: `7-A` gives Grade 7
    // and A.
    expect((await roster()).at(-1)).toMatchObject({ gradeLevel: 'Grade 7', section: 'A' });
  });

  it('come in from what other programs write', async () => {
    const number = Date.now() * 10;
    // The header stands in the second row, below an empty one, so it has to be looked for. Each
    // file gets its own number, counted up from `number`.
    const files = ['biff8', 'xlsx', 'ods'].map((bookType, index) => {
      const headers = ['LRN', 'Name', 'Grade', 'Section'];
      const sheet = utils.aoa_to_sheet([[], headers, [number + index, 'Peña, Ana', 'Grade 7', 'Niño']]);
      const book = { SheetNames: ['7-A'], Sheets: { '7-A': sheet } };
      return write(book, { type: 'array', bookType: bookType as 'biff8' }) as ArrayBuffer;
    });
    // The LRN is the last column, so that each variant can append its own number to the same text.
    const text = `Name;Grade;Section;LRN\r\n"Peña, Ana";Grade 7;Niño;`;
    // Each character becomes one byte, so ñ is 0xF1 here. Read as UTF-8 this would be invalid.
    const ansi = Uint8Array.from(`${text}${number + 4}`, letter => letter.charCodeAt(0));
    // Builds the same text with another byte for ñ, 0xA4 for `dos` and 0x96 for `mac`, while the
    // other characters keep their codes.
    const written = (ñ: number, index: number) =>
      Uint8Array.from(`${text}${number + index}`, letter => (letter === 'ñ' ? ñ : letter.charCodeAt(0)));
    const row = (...cells: unknown[]) => `<tr><td>${cells.join('</td><td>')}</td></tr>`;
    const lines =
      row('Name', 'Grade', 'Section', 'LRN') + row('Pe&ntilde;a, Ana', 'Grade 7', 'Niño', number + 5);
    const texts = [`\ufeff${text}${number + 3}`, ansi, `<table>${lines}</table>`];
    const [dos, mac] = [written(0xa4, 6), written(0x96, 7)];
    // The order here must follow the numbers: 0 to 2 for the workbooks, then 3 for the text with a
    // byte order mark, 4 for `ansi`, 5 for the table, 6 and 7 for the last two. The check below
    // takes the position in the roster as the number's offset.
    for (const file of [...files, ...texts, dos, mac]) {
      // The name has no extension, so the kind of file must be found from its content.
      await importFile(file, 'list');
      expect(said.at(-1)).toContain('Successful: 1\nFailed: 0');
    }
    const added = (await roster()).slice(1);
    expect(added).toHaveLength(8);
    for (const [index, student] of added.entries()) {
      expect(student).toMatchObject({ lrn: `${number + index}`, name: 'Peña, Ana', section: 'Niño' });
    }
  });

  it('are added as far as they can be, with a truthful count', async () => {
    const { lrn } = room.student;
    // From here on the second teacher is signed in. The first class's `lrn` is thus a username
    // taken by someone else, and `mine` is one in this teacher's own list.
    const other = await openDashboard(pages);
    // Only the first request is refused, which is Ana's. The later ones reach the server.
    vi.spyOn(apiClient, 'addStudent').mockImplementationOnce(() => {
      throw refusal(500, 'POST', '/api/students', { error: 'Request timed out.' });
    });
    const mine = other.student.lrn;
    // Counting the header as row 1, these are rows 2 to 7: a refused request, a good row, a
    // missing username, a username another teacher has, one in this class under another name, and
    // a missing name.
    const lines = [`${mine}a,Ana`, `${mine}b,Ben`, ',Cara', `${lrn},Dan`, `${mine},Eva`, `${mine}x,`];
    await importFile(
      ['Username,Name,Grade,Section', ...lines.map(line => `${line},Grade 7,A`)].join('\n'),
      'list.csv',
    );
    const missing = 'Missing required fields (Username, Full Name, Grade Level, or Section)';
    const taken = `Student with Username "${mine}" already exists: Juan Dela Cruz`;
    expect(said.slice(0, 2)).toEqual([
      `⚠️ Found 3 error(s):\n\nRow 4: ${missing}\nRow 6: ${taken}\nRow 7: ${missing}`,
      `📊 Ready to import 3 student(s).\n\nGrade 7 - A: 3\n\n⚠️ 3 row(s) will be skipped due to errors.\n\nDo you want to continue?`,
    ]);
    // Ben and Dan got in, Ana's request failed, and three rows were skipped. Rows with the same
    // reason are put together, as 4 and 7 are.
    expect(said[2]).toContain(
      `Successful: 2\nFailed: 1\nSkipped: 3\n\nRows 4, 7: ${missing}\nRow 6: ${taken}\nRow 2: Request timed out.\n\n⚠️ AUTO-GENERATED USERNAMES (1):`,
    );
    const names = (await roster()).map(student => student.lrn);
    expect(names).toEqual([mine, `${mine}b`, expect.stringMatching(new RegExp(`^${lrn}-[0-9A-Z]{4}$`))]);
    expect(said[2]).toContain(`• Dan\n  ${lrn} → ${names[2]}\n`);

    // The same list again, with more learners than are named at once and one who lacks something.
    const more = 'cdefg'.split('').map(letter => `${mine}${letter},Learner ${letter},Grade 7,A`);
    const rows = [`${lrn},Dan,Grade 7,A`, ...more];
    await importFile(['Username,Name,Grade,Section', ...rows].join('\n'), 'list.csv');
    expect(said.at(-3)).toBe(`⚠️ Found 1 error(s):\n\nRow 2: Student with Username "${lrn}" already exists`);
    expect(said.at(-1)).toContain('Successful: 5\nFailed: 0\nSkipped: 1\nAlready in your class list: 1');
    await importFile(['Username,Name,Grade,Section', ...rows, `${mine}h,Hana,,A`].join('\n'), 'list.csv');
    // Seven errors are Dan, the five learners already added, and Hana without a grade. Hers comes
    // first although her row is last, so that it isn't lost behind the ones that need no action.
    expect(said.at(-1)).toMatch(/^⚠️ Found 7 error\(s\):\n\nRow 8: Missing required fields/);
  });

  it('give students whose usernames another teacher has the same new ones each time, which a board shows rightly', async () => {
    const { lrn } = room.student;
    const owner = storage.currentTeacher;
    // Eight usernames of the first teacher: the class's own LRN with a digit from 1 to 8 appended.
    const taken = Array.from('12345678', digit => lrn + digit);
    await Promise.all(taken.map(username => apiClient.addStudent(username, username, '', 'Grade 7', 'A')));
    // Empties the class and imports it again, with `taken[index]` as the name whatever the
    // username is. The constant names let a student be recognised when only the username differs.
    const importAnew = async (usernames: string[]) => {
      await Promise.all((await roster()).map(student => apiClient.deleteStudent(student.lrn)));
      const rows = usernames.map((username, index) => `${username},${taken[index]},7,A`);
      await importFile(['LRN,Name,Grade,Section', ...rows].join('\n'), 'list.csv');
      return (await roster()).map(student => student.lrn);
    };
    // O and 0, I and 1 look alike.
    const isNew = (username: string, index: number) =>
      username.startsWith(taken[index]) && /^-[^01IO]{4}$/.test(username.slice(taken[index].length));
    // Another teacher takes over, so the eight usernames now belong to somebody else and each
    // student needs a new one.
    await openDashboard(pages);
    const given = await importAnew(taken);
    expect(given.filter(isNew)).toHaveLength(taken.length);
    expect(await importAnew(taken)).toEqual(given);

    // The next teacher gets the list from this one.
    const { write: writeResult } = await openDashboard(pages);
    const next = await importAnew(given);
    // `isNew` allows exactly one ending after the original number, so the ending from the previous
    // teacher must have been replaced and not extended.
    expect(next.filter(isNew)).toHaveLength(taken.length);
    expect(await importAnew(taken)).toEqual(next);

    // Whoever has results keeps the username also once its number is free.
    await writeResult({ student_lrn: next[0], status: 'completed' });
    const teacher = storage.currentTeacher;
    // The owner becomes the current teacher just long enough to delete the eight students and free
    // their numbers.
    storage.currentTeacher = owner;
    await Promise.all(taken.map(username => apiClient.deleteStudent(username)));
    storage.currentTeacher = teacher;
    // Seven students get their plain number now that it is free. The first keeps the username with
    // the ending, because a result is stored under it.
    expect(await importAnew(taken)).toEqual([next[0], ...taken.slice(1)]);
  });

  it('let students whose LRN another teacher has sign in with it', async () => {
    // The last twelve digits of the clock, as many as an LRN has. Cutting one off below gives a
    // number that must be reported.
    const lrn = `${Date.now()}`.slice(-12);
    await apiClient.addStudent(lrn, 'Ana', '', 'Grade 7', 'A');
    await openDashboard(pages);
    const tooShort = lrn.slice(1);
    await importFile(`LRN,Name,Grade,Section\n${tooShort},Ben,7,A\n${lrn},Ana,7,A`, 'list.csv');
    expect(said.at(-1)).toContain(`An LRN has 12 digits. Check these: Ben (${tooShort})`);
    expect(said.at(-1)).toMatch(/They simply sign in with their LRN\.$/);
    const { lrn: hers } = (await roster()).at(-1)!;
    // She is stored under the second username that `usernamesAt` derives from the teacher and the
    // LRN, yet the table must show the plain LRN she signs in with.
    expect(hers).toBe(usernamesAt(storage.currentTeacher?.id, lrn)[1]);
    const shown = document.querySelectorAll('#students-table-body .lrn');
    expect(Array.from(shown, cell => cell.textContent?.trim())).toContain(lrn);

    // The next teacher gets the list from this one, who has left the class.
    await apiClient.deleteStudent(hers);
    await openDashboard(pages);
    // Both usernames carry an ending from elsewhere. Ana's LRN is still taken by the first
    // teacher, so she gets this teacher's own form of it; Ben's number is free, so his ending is
    // dropped.
    await importFile(`LRN,Name,Grade,Section\n${hers},Ana,7,A\n1${lrn.slice(1)}-K38J,Ben,7,A`, 'list.csv');
    expect((await roster()).slice(1).map(student => student.lrn)).toEqual([
      usernamesAt(storage.currentTeacher?.id, lrn)[1],
      `1${lrn.slice(1)}`,
    ]);
    expect(said.at(-1)).not.toContain('AUTO-GENERATED');
  });

  it('ask for a class without a name and for learners who have left, and tell who comes into which class', async () => {
    const number = Date.now();
    // Three classes one below the other, each with a title and its own header. The first title
    // names a grade and a section, the second only a section, and the third is no class name.
    const lines = [
      ...['GRADE 7 - ROSAL', 'LRN,Name,Remarks', `${number}1,"Abad, Ana",`, `${number}2,"Cruz, Ben",T/O`],
      ...['ILANG-ILANG', 'LRN,Name,Remarks', `${number}3,"Diaz, Eva",`, `${number}4,"Lim, Dan",`],
      ...['Adviser: R. Cruz', 'LRN,Name,Remarks', `${number}5,"Ong, Fe",`],
    ];
    // Used up in order: an answer without a section, which makes the question come again; a full
    // one; and a cancelled prompt, which leaves that class out.
    const answers = ['Grade 8', 'Grade 8 - Ilang-Ilang (SPA)', null];
    const ask = vi.spyOn(window, 'prompt').mockImplementation(() => answers.shift()!);
    // `push` answers the new length, so a confirm that is the second dialog is declined and the
    // third accepted. Declining the question about Ben Cruz leaves him out; accepting the last
    // starts the import.
    vi.mocked(window.confirm).mockImplementation(text => said.push(text!) > 2);
    await importFile(lines.join('\n'), 'list.csv');
    // Only the first line of each question is compared. The second question proposes the
    // incomplete answer, so that the teacher can finish it instead of typing it again.
    expect(ask.mock.calls.map(([question, proposed]) => [question?.split('\n')[0], proposed])).toEqual([
      ['Which class is this? Row 5 says "ILANG-ILANG".', 'Grade 7 - ILANG-ILANG'],
      ['Which class is this? Row 5 says "ILANG-ILANG".', 'Grade 8'],
      ['Which class is this? Row 9 says "Adviser: R. Cruz".', 'Grade 7'],
    ]);
    expect(said[0]).toContain('in one line, such as Grade 7 - Rizal');
    expect(said[1]).toContain('Marked as transferred out or dropped: Cruz, Ben.');
    expect(said[2].split('\n\n').slice(0, 4)).toEqual([
      '📊 Ready to import 3 student(s).',
      'Grade 7 - ROSAL: 1\nGrade 8 - Ilang-Ilang (SPA): 2',
      'Left out, because their class has no name: Ong, Fe',
      'Left out, because they are marked as transferred out or dropped: Cruz, Ben',
    ]);
    expect((await roster()).slice(1).map(({ name, section }) => [name, section])).toEqual([
      ['Abad, Ana', 'ROSAL'],
      ['Diaz, Eva', 'Ilang-Ilang (SPA)'],
      ['Lim, Dan', 'Ilang-Ilang (SPA)'],
    ]);
    // Forgets the earlier calls, so the next check sees only the new questions, and cancels each
    // prompt from now on.
    ask.mockClear().mockReturnValue(null);
    // Two classes side by side, each with its own LRN and name columns. Each title stands above
    // its own columns, so two questions are expected.
    const twoClasses = [
      'STEM (Newton),,STEM (Archimedes)',
      'LRN,Name,LRN,Name',
      `${number}6,Gil,${number}7,Ian`,
    ];
    await importFile(twoClasses.join('\n'), 'list.csv');
    expect(ask.mock.calls.map(([, proposed]) => proposed)).toEqual(['STEM (Newton)', 'STEM (Archimedes)']);
    expect(said.at(-1)).toMatch(/^Nobody was imported\.\n\nLeft out, because their class has no name/);
    // The answer is split at the hyphen into grade and section, also when the grade is no number.
    ask.mockReturnValue('ALS - Hope');
    await importFile(`Hope\nLRN,Name\n${number}8,Kai`, 'list.csv');
    expect((await roster()).at(-1)).toMatchObject({ name: 'Kai', gradeLevel: 'ALS', section: 'Hope' });
  });

  it('leave each result with its student, though two have one number by mistake', async () => {
    const lrn = `${Date.now()}`.slice(-12);
    const list = `LRN,Name,Grade,Section\n${lrn},Ana,7,A\n${lrn},Ben,7,A`;
    await importFile(list, 'list.csv');
    const before = (await roster()).slice(1);
    // With the LRN, Ben would sign in as Ana.
    expect(said.at(-1)).toContain(`• Ben\n  ${lrn} → ${before[1].lrn}\n`);
    // Gives Ben a result under his new username. If a later import gave him another one, the
    // result would no longer be his.
    await room.write({ student_lrn: before[1].lrn, student_name: 'Ben', status: 'completed' });
    for (const student of before) await apiClient.deleteStudent(student.lrn);
    await roster();
    // After both are deleted, the same list must give the same usernames, Ben's included, or his
    // result would be cut off from him.
    await importFile(list, 'list.csv');
    expect((await roster()).slice(1)).toEqual(before);
  });

  it('leave out the sample above a class that was written into the template', async () => {
    // The first row is the template's sample and must be reported as a remark, while the real
    // student below it is imported.
    const lines = ['123456789,JUAN DELA CRUZ,Grade 10,SAPPHIRE', `${Date.now()},Ana,Grade 7,A`];
    await importFile(['Username,Full Name,Grade Level,Section', ...lines].join('\n'), 'list.csv');
    expect(said.at(-1)).toContain(
      'Successful: 1\nFailed: 0\n\nRead as titles or remarks, not as students: 123456789 JUAN DELA CRUZ Grade 10 SAPPHIRE (row 2)',
    );
    expect((await roster()).map(({ name }) => name).slice(1)).toEqual(['Ana']);
    await importFile(['Username,Full Name,Grade Level,Section', ...lines].join('\n'), 'list.csv');
    expect(said.at(-1)).toContain('There is nobody new to add.');
  });

  it('move nobody who is in another class already, and say so', async () => {
    const { lrn } = room.student;
    await apiClient.addStudent(`${lrn}a`, 'Ana', '', 'Grade 7', 'Rizal');
    await apiClient.addStudent(`${lrn}b`, 'Ben', '', 'Grade 7', 'Rizal');
    // Ana's class is the same one despite `7` for Grade 7 and the capitals in RIZAL. Ben's section
    // differs, so he is reported and stays where he is.
    const list = `LRN,Name,Grade,Section\n${lrn}a,Ana,7,RIZAL\n${lrn}b,Ben,7,Mabini`;
    const remark = 'In another class in your class list, and not moved from there: Ben (Grade 7 - Rizal)';
    await importFile(list, 'list.csv');
    expect(said).toEqual([expect.stringMatching(/nobody new to add\.\n\nIn another/)]);
    expect(said[0]).toContain(`${remark}\n\nTo move students, delete them in your class list and import`);
    await importFile(`${list}\n${lrn}c,Cara,7,Mabini`, 'list.csv');
    expect(said.at(-1)).toContain(remark);
    // Her LRN came late.
    await importFile(`LRN,Name,Grade,Section\n${lrn}d,CARA,7,Mabini`, 'list.csv');
    expect(said.at(-2)).toContain(`In this class already, under another username: Cara (${lrn}c)`);
  });

  it('are added once when a reply is lost and the browser repeats the request', async () => {
    // Bound before the spy is set, so `addTwice` reaches the real method. Through the spied one it
    // would count its own calls.
    const add = apiClient.addStudent.bind(apiClient);
    // The first reply is thrown away and the second is what the page gets, as when a connection
    // breaks after the server has stored the student. It must not be taken for a duplicate.
    const addTwice = async (...student: Parameters<typeof add>) =>
      add(...student).then(() => add(...student));
    const { lrn } = room.student;
    const send = vi.spyOn(apiClient, 'addStudent').mockImplementationOnce(addTwice);
    await importFile(`LRN,Name,Grade,Section\n${lrn}a,Ana,7,A`, 'list.csv');
    expect(said.at(-1)).toMatch(/Successful: 1\nFailed: 0$/);

    send.mockImplementationOnce(addTwice);
    for (const [field, value] of Object.entries({ username: `${lrn}b`, name: 'Ben', section: 'A' })) {
      document.querySelector<HTMLInputElement>(`#student-${field}-input`)!.value = value;
    }
    await page.addStudent();
    // Both dialogs are from the import before, so adding through the form raised none.
    expect(said).toHaveLength(2);
    expect((await roster()).map(({ name }) => name).slice(1)).toEqual(['Ana', 'Ben']);
  });

  it('stop when another teacher signs in, and say why a file can’t be read', async () => {
    // The teacher changes while the first request is under way. The remaining two students must
    // not be sent, as they would land in the next teacher's class.
    const add = vi.spyOn(apiClient, 'addStudent').mockImplementation(async () => {
      storage.currentTeacher = { id: 999_999, email: 'next@school.ph', name: 'Next' };
      return { id: 1 };
    });
    await importFile('LRN,Name,Grade,Section\n1,Ana,7,A\n2,Ben,7,A\n3,Cara,7,A', 'list.csv');
    expect(add).toHaveBeenCalledTimes(1);
    expect(said.at(-1)).toContain('Not sent, because you are no longer signed in: 2');
    // The student sent before the change must not show up in the list of the teacher who is there
    // now.
    expect(storage.students.map(({ lrn }) => lrn)).not.toContain('1');

    await importFile('LRN,Name\n1,Ana', 'list.csv');
    expect(said.at(-1)).toContain('These columns are missing: "Grade Level", "Section".');
    await importFile('', 'list.csv');
    expect(said.at(-1)).toBe('⚠️ The Excel file is empty. Please add student data.');
    // The text in the LRN column is no username, so the row is reported as a remark and not added
    // as a student.
    await importFile('LRN,Name,Grade,Section\nWala pa,Ana Cruz,7,A', 'list.csv');
    expect(said.at(-1)).toContain('not as students: Wala pa Ana Cruz 7 A (row 2)');
    // Begins like a ZIP archive, as a workbook does, but nothing in it can be read. The message
    // must pass on the reason and say what to check.
    await importFile(new Uint8Array([0x50, 0x4b, 3, 4, 0, 0, 0, 0]), 'list.xlsx');
    expect(said.at(-1)).toMatch(/^❌ Error importing Excel file.\n\nError: .+\n\nPlease check:/);
  });
});

describe('the results workbook', () => {
  // Seven right answers, two wrong ones and an essay with 5 of 10 points. The essay counts as half
  // an answer, which makes 7.5 of 10, or 75%.
  const graded = Array.from({ length: 10 }, (_, index) =>
    index === 9 ? { type: 'essay', points: 10, essayScore: 5 } : { isCorrect: index < 7 },
  );
  // `fields` is spread last, so a test can replace any default, the answers included.
  const result = (fields: Parameters<typeof aResult>[0]) =>
    aResult({ studentLrn: room.student.lrn, studentName: 'Juan', answers: graded, ...fields });

  it('holds a sheet for each lesson ticked and a block for each class', async () => {
    // The LRN is in lower case here but not in the results, so the match with the class must
    // ignore case.
    storage.students = [
      aStudent({ lrn: room.student.lrn.toLowerCase(), name: 'Juan', gradeLevel: 'Grade 7', section: 'A' }),
    ];
    // The second result belongs to nobody in the roster and has no answers, so it goes under "No
    // Grade - No Section" with its stored score: 1 of 3 is 33%. The fourth is still running, so
    // its lesson must not be offered.
    storage.results = [
      result({
        id: 1,
        lessonTitle: 'Part A/B: "Quiz" <1>',
        date: '2026-03-07T23:30:00Z',
        assignedSet: 'SET 4',
      }),
      result({
        id: 2,
        lessonTitle: 'Part A/B: "Quiz" <1>',
        studentLrn: 'left',
        answers: [],
        score: 1,
        total: 3,
      }),
      result({ id: 3, lessonTitle: 'Another' }),
      result({ id: 4, lessonTitle: 'Running', status: 'in_progress' }),
    ];
    // With the server out of reach, the export has to work from the results set above.
    vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Failed to fetch'));
    // Not awaited, because the test must first answer the dialog that this opens.
    void page.exportResultsToExcelMultiTab();
    const dialog = await until(() => document.getElementById('exportSelectionModal'));
    const boxes = dialog.querySelectorAll('input');
    expect([...boxes].map(box => [box.value, box.checked])).toEqual([
      ['Another', false],
      ['Part A/B: "Quiz" <1>', false],
    ]);
    const exportButton = dialog.querySelector<HTMLButtonElement>('.btn-primary')!;
    // Exporting with nothing ticked must warn and leave the dialog open, since the next clicks use
    // the same boxes.
    exportButton.click();
    await until(() => said.at(-1) === '⚠️ Please select at least one lesson to export');
    boxes[1].click();
    exportButton.click();
    await until(() => !document.getElementById('exportSelectionModal'));
    expect(said.at(-1)).toContain('• Lessons Exported: 1');

    const book = read(await lastFile().arrayBuffer(), { cellDates: true, UTC: true });
    expect(book.SheetNames).toEqual(['Part AB "Quiz" <1>']);
    const rows = utils.sheet_to_json<unknown[]>(book.Sheets[book.SheetNames[0]], { header: 1, UTC: true });
    const { lrn } = room.student;
    expect(rows[0]).toEqual(['Lesson: Part A/B: "Quiz" <1>']);
    // The result from 23:30 UTC on 7 March is expected under 8 March, the date it has in a time
    // zone ahead of UTC. A result without a date shows N/A.
    expect(rows.slice(3)).toEqual([
      ['Section: Grade 7 - A'],
      [],
      ['Username', 'Student Name', 'Assigned Set', 'Score %', 'Correct', 'Total', 'Date', 'Status'],
      [lrn, 'Juan', 'SET 4', 75, 7.5, 10, new Date('2026-03-08'), 'completed'],
      [],
      ['Section: No Grade - No Section'],
      [],
      ['Username', 'Student Name', 'Assigned Set', 'Score %', 'Correct', 'Total', 'Date', 'Status'],
      ['left', 'Juan', 'SET 1', 33, 1, 3, 'N/A', 'completed'],
    ]);
  });

  it('has the names of a class in the order of a class record, and counts the essays without a score', async () => {
    const essay = [{ type: 'essay', selected: 'So.' }];
    // The order must ignore capitals and put Ñ between N and R. Sorted by character codes, `abad`
    // would come after Reyes and Ñepomuceno last.
    const names = ['Ñepomuceno, Al', 'Reyes, Eva', 'abad, Ben'];
    // Only id 0 is falsy, so only the first result gets the essay without a score.
    const results = names.map((studentName, id) =>
      result({ id, studentName, lessonTitle: 'Quiz', ...(id ? {} : { answers: essay }) }),
    );
    page.showExportSelectionModal({ Quiz: results }, results);
    page.selectAllLessons();
    await page.proceedWithExport({ Quiz: results });
    const { Sheets } = read(await lastFile().arrayBuffer());
    // Three heading rows, the section, an empty row and the column titles come first, so the
    // students begin at index 6.
    const rows = utils.sheet_to_json<unknown[]>(Sheets.Quiz, { header: 1 });
    expect(rows.slice(6, 9).map(([, name]) => name)).toEqual(['abad, Ben', 'Ñepomuceno, Al', 'Reyes, Eva']);
    expect(said.at(-1)).toContain('⚠️ 1 result(s) have essays without a score.');

    // Another lesson with the same title, placed first in the list. Cruz must still come after
    // Reyes in the file, because rows are grouped by lesson before they are sorted by name.
    const ofNextQuiz = result({ id: 9, lessonId: 9, studentName: 'Cruz, Ana', lessonTitle: 'Quiz' });
    storage.results = [ofNextQuiz, ...results];
    vi.spyOn(apiClient, 'getResults').mockRejectedValue(new Error('Failed to fetch'));
    await page.exportResultsCSV();
    expect((await lastFile().text()).match(/abad|Cruz|Ñepomuceno|Reyes/g)).toEqual([
      'abad',
      'Ñepomuceno',
      'Reyes',
      'Cruz',
    ]);
  });

  it('keeps lessons of one title apart in their sheet', async () => {
    // With no lessons loaded, the codes in the sheet must come from the results themselves.
    storage.students = [];
    storage.lessons = [];
    const quiz = (id: number, lessonCode: string) =>
      result({ id, lessonId: id, lessonTitle: 'Quiz 1', lessonCode });
    page.showExportSelectionModal({ 'Quiz 1': [quiz(1, 'MATH01'), quiz(2, 'SCIE01')] }, []);
    page.selectAllLessons();
    await page.proceedWithExport({ 'Quiz 1': [quiz(1, 'MATH01'), quiz(2, 'SCIE01')] });
    const { Sheets } = read(await lastFile().arrayBuffer());
    const rows = utils.sheet_to_json<unknown[]>(Sheets['Quiz 1'], { header: 1 });
    const { lrn } = room.student;
    // Keeps just the code lines and the student rows, which shows that each lesson's code stands
    // above its own results. Empty rows have no first cell, hence the `String`.
    expect(rows.map(([first]) => first).filter(text => text === lrn || /Code/.test(String(text)))).toEqual([
      'Lesson Code: MATH01',
      lrn,
      'Lesson Code: SCIE01',
      lrn,
    ]);
  });

  it('gives every sheet a name that spreadsheet programs take', () => {
    const long = 'The Planets of the Solar System and';
    // Names are compared without regard to case, lose apostrophes at their ends and fall back to
    // their position when nothing is left, as `[?]` does in fourth place. Excel reserves History.
    // The limit is 31 characters, and a numbered name is cut shorter to fit its ending. The last
    // title has 32 units, and a cut at 31 would split the emoji, so it goes entirely.
    const titles = [
      'MATH',
      'Math',
      "'Tis ours'",
      '[?]',
      'History',
      long,
      `${long} more`,
      `${long} most`,
      `${'a'.repeat(30)}😀`,
    ];
    const names: string[] = [];
    // Each name depends on those given before it, so the titles have to be taken in this order.
    for (const title of titles) names.push(sheetName(title, names));
    expect(names).toEqual([
      'MATH',
      'Math_1',
      'Tis ours',
      'Lesson_4',
      'History_1',
      'The Planets of the Solar System',
      'The Planets of the Solar _1',
      'The Planets of the Solar _2',
      'a'.repeat(30),
    ]);
  });
});
