/*
 * Words everything the teacher is told about an import of a class list: remarks before it, rows
 * that can't be taken, the result, and errors that stopped it. Errors of the list come in two
 * kinds throughout: those with `inRosterAlready`, whose student is in the class list, and the
 * others, which are mistakes in a row. `importFile` builds the remarks once with `remarksOn` and
 * passes them to `showErrors`, into its own question and to `summary`. Apart from `showErrors`,
 * which alerts by itself, the functions return text and leave showing it to the caller.
 */
import { shownUsername } from '../../core/class-data/shown-username';
import { SpreadsheetsMissing } from '../../core/files/spreadsheets';
import { PageUpdatedError } from '../../core/retry-import';
import { groupBy } from '../../domain/basics/group-by';
import type { ClassList } from '../../domain/people/class-list/class-list';
import { inRosterOf } from '../../domain/people/in-roster';
import { inKnownClasses } from '../../domain/people/known-classes';
import { isSameLearner } from '../../domain/people/learner-names';
import { classLabel, type Student } from '../../domain/people/student';
import { isLrn } from '../../domain/people/username';
import { firstOf } from './ask-about-learners';

/**
 * Caps the rows in `showErrors` and the new usernames in `newUsernames`. The row numbers that
 * `byReason` lists aren't capped.
 */
const SHOWN = 5;

/**
 * `from` is the username as it stands in the file, `to` the one under which the student is on the
 * platform now.
 */
interface Replacement {
  from: string;
  to: string;
  name: string;
}

export interface Outcome {
  /**
   * Counts students who are on the platform after their turn, also those whom it refused because
   * they had been added already.
   */
  added: number;
  failures: { row: number; reason: string }[];
  replacements: Replacement[];
  /** another teacher has signed in before these were sent */
  unsent: number;
}

/** "Rows 4, 9: …", one line for each reason. */
function byReason(failures: Outcome['failures']): string[] {
  return [...groupBy(failures, ({ reason }) => reason)].map(
    ([reason, list]) =>
      `Row${list.length > 1 ? 's' : ''} ${list.map(({ row }) => row).join(', ')}: ${reason}`,
  );
}

/**
 * Nothing is added to the summary if no username was replaced. With 8 replacements, 2 of them
 * found by LRN, the first line counts 2, the heading says 6, five are listed and the end reads
 * "... and 1 more".
 */
function newUsernames(all: Replacement[]): string[] {
  // If `shownUsername` alters the new username, the student goes on signing in with the LRN. Such
  // students are only counted, as they have nothing new to learn.
  const replacements = all.filter(({ to }) => shownUsername(to) === to);
  const foundByLrn = all.length - replacements.length;
  const byLrn = foundByLrn
    ? ['', `${foundByLrn} student(s) are in another teacher's class too. They simply sign in with their LRN.`]
    : [];
  if (!replacements.length) return byLrn;
  const more = replacements.length - SHOWN;
  return [
    ...byLrn,
    '',
    `⚠️ AUTO-GENERATED USERNAMES (${replacements.length}):`,
    'The following students had duplicate usernames.',
    'New unique usernames were automatically generated:',
    '',
    ...replacements.slice(0, SHOWN).flatMap(({ from, to, name }) => [`• ${name}`, `  ${from} → ${to}`]),
    ...(more > 0 ? ['', `... and ${more} more`] : []),
    '',
    '📝 IMPORTANT:',
    'Please note these new usernames for your records.',
    'Students must use the NEW username to login.',
  ];
}

/** The import only adds. Whoever has moved a student in the file must not believe that it was taken over. */
function notMoved({ errors }: ClassList, roster: Student[]): string[] {
  const inRoster = inRosterOf(roster);
  const moved = errors.flatMap(({ inRosterAlready: listed }) => {
    // `listed` is unset for a row with a plain mistake, which has nobody to compare with.
    const student = listed && !listed.title && inRoster(listed);
    if (!student) return [];
    // Both pass through `inKnownClasses` before their labels are compared, so that the two labels
    // have had the same treatment.
    const [classInRoster, classInFile] = inKnownClasses([student, listed], roster).map(each =>
      classLabel(each),
    );
    // `flatMap` drops the empty array and keeps the text as one entry.
    return classInRoster === classInFile ? [] : `${student.name} (${classInRoster})`;
  });
  if (!moved.length) return [];
  const names = firstOf(moved);
  return [
    `In another class in your class list, and not moved from there: ${names}`,
    'To move students, delete them in your class list and import this file again. Their results stay with their usernames.',
  ];
}

/** A transferee whose LRN came late has been added by hand, under a made-up username. */
function perhapsTwice({ students }: ClassList, roster: Student[]): string[] {
  // These are the entries of the roster, not those of the file, so the username shown below is the
  // one under which the teacher finds the student in the class list.
  const namesakes = students.flatMap(student =>
    roster.filter(
      other => classLabel(other) === classLabel(student) && isSameLearner(other.name, student.name),
    ),
  );
  if (!namesakes.length) return [];
  const names = namesakes.map(({ name, lrn }) => `${name} (${lrn})`);
  return [`In this class already, under another username: ${firstOf(names)}`];
}

/** A digit too few or too many would keep its student out on the day of the test. */
function mistypedLrns({ students }: ClassList): string[] {
  // Exactly one digit off, 11 or 13. Other lengths and anything with a letter may be usernames of
  // another kind and aren't reported.
  const mistyped = students.filter(({ lrn }) => /^(?:\d{11}|\d{13})$/.test(lrn));
  // At least one proper LRN must show that the list uses them. Without one, 11 digits may be meant
  // just so.
  if (!mistyped.length || !students.some(({ lrn }) => isLrn(lrn))) return [];
  return [
    `An LRN has 12 digits. Check these: ${firstOf(mistyped.map(({ name, lrn }) => `${name} (${lrn})`))}`,
  ];
}

/** What the file holds beside the students that were found. */
export function leftOut({ notes }: ClassList, otherSheets: string[]): string[] {
  const texts = notes.map(
    ({ number, cells }) => `${cells.filter(Boolean).join(' ').slice(0, 60)} (row ${number})`,
  );
  // Without other sheets this is an empty string, which drops the sentence below.
  const sheets = otherSheets.map(name => `"${name}"`).join(', ');
  return [
    ...(texts.length ? [`Read as titles or remarks, not as students: ${firstOf(texts)}`] : []),
    ...(sheets ? [`Only the first sheet was read, not ${sheets}. Save these as files of their own.`] : []),
  ];
}

/** What the teacher is told both before the import and after it. */
export const remarksOn = (list: ClassList, otherSheets: string[], roster: Student[]): string[] => [
  ...leftOut(list, otherSheets),
  ...notMoved(list, roster),
  ...perhapsTwice(list, roster),
  ...mistypedLrns(list),
];

/**
 * Takes the remarks as they were worded before the import. Building them anew from a roster that
 * now holds the added students would find other matches.
 */
export function summary(
  list: ClassList,
  remarks: string[],
  { added, failures, replacements, unsent }: Outcome,
): string {
  const { errors } = list;
  const { length: knownCount } = errors.filter(({ inRosterAlready }) => inRosterAlready);
  // Known students are counted but get no reason. With 3 errors, 2 of them known, the text has
  // "Skipped: 3", "Already in your class list: 2" and a reason for the one row left. Mistakes in
  // the file and refusals by the platform share a line if the reason is the same.
  const reasons = byReason([...errors.filter(({ inRosterAlready }) => !inRosterAlready), ...failures]);
  return [
    failures.length && !added ? '❌ Nobody was imported.' : '✅ Import completed!',
    '',
    `Successful: ${added}`,
    `Failed: ${failures.length}`,
    ...(errors.length ? [`Skipped: ${errors.length}`] : []),
    ...(knownCount ? [`Already in your class list: ${knownCount}`] : []),
    ...(unsent ? [`Not sent, because you are no longer signed in: ${unsent}`] : []),
    ...(reasons.length ? ['', ...reasons] : []),
    ...remarks.flatMap(line => ['', line]),
    ...newUsernames(replacements),
  ].join('\n');
}

export function showErrors({ students, errors }: ClassList, remarks: string[]): void {
  // One row that can't be taken must not be overlooked among forty known ones.
  const mistakes = errors.filter(({ inRosterAlready }) => !inRosterAlready);
  const addedAlready = errors.filter(({ inRosterAlready }) => inRosterAlready);
  // Mistakes go first because the list is cut: with 2 mistakes and 40 known students, both
  // mistakes and 3 known ones are shown, then "...".
  const lines = [...mistakes, ...addedAlready]
    .slice(0, SHOWN)
    .map(({ row, reason }) => `Row ${row}: ${reason}`);
  if (errors.length > SHOWN) lines.push('...');
  // With nobody to add, `importFile` asks no question after this, so the remarks are shown here.
  // Otherwise they follow in that question.
  if (!students.length && addedAlready.length) {
    // A row with a mistake may hold a new student, so this is said only if there is none.
    const nobody = mistakes.length ? '' : ' There is nobody new to add.';
    lines.push('', `Already in your class list: ${addedAlready.length}.${nobody}`);
    lines.push(...remarks.flatMap(line => ['', line]));
  }
  alert(`⚠️ Found ${errors.length} error(s):\n\n${lines.join('\n')}`);
}

/**
 * The specific errors are tested first, since each of them is an `Error` too and would otherwise
 * get the general advice at the end.
 */
export function explain(error: Error): string {
  if (error instanceof PageUpdatedError) return error.message;
  if (error instanceof SpreadsheetsMissing)
    return `${error.message}\n\nPlease refresh the page and try again.`;
  // Browsers report a file that can't be read as a `DOMException`, whose own message would tell a
  // teacher little.
  if (error instanceof DOMException) {
    return 'Unable to read the file.\n\nPlease make sure the file is a valid Excel file (.xlsx or .xls).';
  }
  return `Error: ${error.message}

Please check:
1. The file is a valid Excel file (.xlsx or .xls)
2. The file has the correct column headers
3. The file is not corrupted or password-protected`;
}
