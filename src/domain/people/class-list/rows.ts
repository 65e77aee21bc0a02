import { haveWordInCommon } from '../learner-names';
import { withoutListNumber } from '../student';
import { tidyUsername } from '../username';
import type { Table } from './class-above';
import { type Columns, endsForm, type Field, isSubheading, LRN, textIn } from './columns';
import type { ListedStudent, ListRow } from './list-types';
import { gradeName, readClass, type SchoolClass, splitClass, withStrand } from './school-class';
import type { Block } from './tables';

/** School Form 1 writes "REYES,MARK, -" for a learner without a middle name, and other lists "REYES,MARK,". */
const tidyName = (name: string): string =>
  /\p{L}/u.test(name)
    ? withoutListNumber(name)
        .replace(/\s*,\s*/g, ', ')
        .replace(/(?<=,.*), -?$/, '')
    : '';

const isBlankMark = (text: string) =>
  /^([-–—?.]+|n\/?a|none|tb[ad]|pending|to follow|(no|without) lrn( yet)?)$/i.test(text);

/** Lower-case words with a blank in front of each, so that only whole ones match: "Carl T." ends in "T", and "JR" is "Jr." */
const spacedWords = (name: string) => ` ${name.toLowerCase().replace(/[.,\s]+/g, ' ')}`.trimEnd();

/** The name from one column or from several; "Pangalan" beside "Apelyido" is the first name. */
function nameIn(text: (field: Field) => string, { firstName }: Columns): string {
  const fullName = tidyName(text('name'));
  const surname = tidyName(text('lastName')).replace(/,\s*$/, '');
  // Beside other parts of the name. In a list with one column, the full name passes through `first` as it is.
  const isFull =
    fullName && (firstName || (surname && `${spacedWords(fullName)} `.includes(`${spacedWords(surname)} `)));
  const first = text('firstName') || fullName;
  const middle = text('middleName');
  const givenNames = [first, spacedWords(first).endsWith(spacedWords(middle)) ? '' : middle].filter(
    part => part && !isBlankMark(part),
  );
  const name = isFull ? fullName : [surname, givenNames.join(' ')].filter(Boolean).join(', ');
  const extension = text('extension');
  const isNew = !isBlankMark(extension) && !`${spacedWords(name)} `.includes(`${spacedWords(extension)} `);
  return isNew ? `${name} ${extension}`.trim() : name;
}

/** "T/O to Rizal High School, 8/15", "DRP", "NLPA" (no longer participating), "Lumipat ng paaralan" */
const HAS_LEFT =
  /(?<![\p{L}\d])(?:[TD]\s?[/-]\s?O|T\.O\.|DRP|NLPA|NLS|no longer|withdrawn|(nag-?)?drop(ped|-?out)?|trans(fer(red)?|\.)?[\s-](out|to)|shift(ed)?[\s-]out|lumipat|huminto)(?![\p{L}\d])/iu;

/** "T/I from San Jose NHS (T/O 6/15)" */
const HAS_JOINED = /(?<!\p{L})(?:T\s?\/\s?I|trans(?:fer(?:red)?|\.)?[\s-]in)(?!\p{L})/iu;

/** The class that a learner's own cells name. Where the list has no column for it, the title above tells. */
function classOfLearner(
  { cells, mergedFromAbove }: ListRow,
  { columns, above }: Table,
  hasUsername: boolean,
): SchoolClass {
  // One merged cell often names the grade or the section for the whole class.
  const text = (field: Field) => textIn(cells, columns[field]) || textIn(mergedFromAbove, columns[field]);
  const wholeClass = readClass(text('gradeAndSection'), text('gradeLevel') || above.gradeLevel);
  // A signature below a table has no username. It must not get the class of the title.
  const partOfClass = (field: 'gradeLevel' | 'section') =>
    text(field) || wholeClass[field] || (!columns[field] && hasUsername ? above[field] : '');
  const gradeText = partOfClass('gradeLevel');
  const gradeLevel = wholeClass.gradeLevel || gradeName(gradeText) || gradeText;
  const sectionText = partOfClass('section');
  // "VI-RIZAL" is section RIZAL of Grade 6.
  const inSectionText = readClass(sectionText);
  const isGradeConsistent = inSectionText.section && ['', gradeLevel].includes(inSectionText.gradeLevel);
  const strand =
    text('strand') ||
    // "11 STEM" beside section "A", but not "ALS"
    wholeClass.section ||
    (gradeLevel !== gradeText && splitClass(text('gradeLevel')).section) ||
    (gradeLevel === above.gradeLevel ? above.strand : '');
  return { gradeLevel, section: withStrand(isGradeConsistent ? inSectionText.section : sectionText, strand) };
}

function readStudent(row: ListRow, table: Table): ListedStudent {
  const { columns, title } = table;
  const text = (field: Field) => textIn(row.cells, columns[field]);
  const lrn = isBlankMark(text('lrn')) ? '' : tidyUsername(text('lrn'));
  const hasUsername = /\d|^[a-z._-]+$/.test(lrn);
  const { gradeLevel, section } = classOfLearner(row, table, hasUsername);
  // Where the list has a column for it, an empty cell is a mistake, and the teacher isn't asked about the title.
  const needsClass =
    !columns.gradeAndSection && ((!gradeLevel && !columns.gradeLevel) || (!section && !columns.section));
  return {
    row: row.number,
    lrn,
    name: nameIn(text, columns),
    gradeLevel,
    section,
    email: isBlankMark(text('email')) ? '' : text('email'),
    title: hasUsername && needsClass ? title : undefined,
    hasLeft: row.cells.some(cell => HAS_LEFT.test(cell) && !HAS_JOINED.test(cell)),
  };
}

function isSubheadingRow({ lrn, name }: ListedStudent, cells: string[]): boolean {
  if (LRN.test(lrn)) return false;
  if (/\p{L}/u.test(name)) return isSubheading(name);
  // A learner's sex may stand in a column of its own; "TOTAL" does so only in a subheading.
  return isSubheading(lrn) || cells.some(cell => isSubheading(cell) && /total|comb/i.test(cell));
}

/**
 * Reads the rows in and below the tables, and tells learners from sums, remarks and signatures. Remarks below the form's end
 * are left out, unless they may be the name of a late learner: "Cruz, Ana".
 */
export function readRows(blocks: Block[]) {
  let isBelowForm = false;
  return blocks.flatMap(block => {
    if (block.hasHeader) isBelowForm = false;
    const [heading = '', ...others] = block.titles.at(-1)?.cells.filter(Boolean) ?? [];
    const areThoseWhoLeft = !others.length && HAS_LEFT.test(heading);
    return block.rows.flatMap(row => {
      const student = readStudent(row, block);
      student.hasLeft ||= areThoseWhoLeft;
      const { lrn, name, email, gradeLevel, section } = student;
      isBelowForm ||= endsForm(row.cells);
      // Printed forms number their empty lines, and may name the class in them.
      if (isSubheadingRow(student, row.cells) || !(lrn || name || email)) return [];
      // "Ana Cruz" beside "Cruz, Ana"
      const isUsernameOfWords = gradeLevel && section && haveWordInCommon(lrn, name);
      // A title, a remark or a signature: "Prepared by" in the column of the usernames. Below the form's end, everything is
      // one that has no username beside a name.
      const isRemark = isBelowForm
        ? !(name && /^\S*\d\S*$/.test(lrn))
        : !/\d/.test(lrn) && (!name || (/\s/.test(lrn) && !isUsernameOfWords));
      return isBelowForm && isRemark && !name.includes(',') ? [] : { student, isRemark };
    });
  });
}
