import { bare, type Field, HEADERS, isHeader } from './columns';
import type { ListRow } from './list-types';

export interface SchoolClass {
  gradeLevel: string;
  section: string;
}

/** "7", "GRADE 7", "Gr. 7" and "Grade 7 (Year I)" are one grade. */
export const gradeName = (grade: string): string => {
  const [, number] = /^(?:(?:grade|gr|g)[\s.-]*)?0*(\d+)(?:\.0)?\s*(?:\(.*\))?$/i.exec(grade) ?? [];
  return number ? `Grade ${number}` : grade;
};

/** "Grade 7 - Rizal", "7-Rizal", "11 STEM A" */
export function splitClass(text: string): SchoolClass {
  const [, gradeLevel = '', section = ''] = /^(\D*\d+)(?!\d)[^\p{L}\d]*(.+)$/u.exec(text) ?? [];
  return { gradeLevel: gradeName(gradeLevel), section };
}

/**
 * Many lists name the class once, above their table: "Section", "Rizal" in two cells as in School Form 1,
 * "Section: Rizal" in one, or "Grade 7 - Rizal" as a title. The nearest counts.
 */
export function classIn(titles: string[][]): SchoolClass {
  const lines = titles
    .map(cells => cells.flatMap(cell => cell.split(/(?<=:)|\s{2,}/)).filter(part => part.trim()))
    .reverse();
  const named = (field: Field) => {
    const isLabel = (part: string) => HEADERS[field].includes(bare(part));
    const value = lines.map(parts => parts[parts.findIndex(isLabel) + 1 || parts.length]).find(Boolean) ?? '';
    // Behind a label without a value comes the next label.
    const isValue = !/:\s*$/.test(value) && !isHeader(bare(value));
    return isValue ? value.replace(/\(.*\)/, '').trim() : '';
  };
  const title = lines.flat().find(part => /^\s*(grade|gr\.?)\s*\d+\s*[-–—]\s*\p{L}/iu.test(part)) ?? '';
  const both = splitClass(named('gradeAndSection') || title.replace(/\(.*\)/, '').trim());
  return {
    gradeLevel: gradeName(named('gradeLevel')) || both.gradeLevel,
    section: named('section') || both.section,
  };
}

const CLASS_LABELS = [...HEADERS.gradeLevel, ...HEADERS.section, ...HEADERS.gradeAndSection];

/** Among learners, "7 - Rizal" and "Grade 7 Rizal" name a class too; above them, "Grade 7 Masterlist" doesn't. */
export function spellOutClass(row: ListRow): ListRow {
  const parts = row.cells.filter(Boolean);
  const [, grade, section] =
    /^(?:grade|gr\.?|g)?\s*(\d{1,2})(?:\s*[-–—:]\s*|\s+)(\p{L}[^,]*)$/iu.exec(parts[0] ?? '') ?? [];
  return grade && parts.length === 1 ? { ...row, cells: [`Grade ${grade} - ${section}`] } : row;
}

/** "Section: Rizal" or "Grade 7 - Rizal" between two tables. */
export function isClassTitle({ cells }: ListRow): boolean {
  const parts = cells.filter(Boolean);
  const { gradeLevel, section } = parts.length < 3 ? classIn([parts]) : { gradeLevel: '', section: '' };
  return Boolean(gradeLevel || section) || parts.some(part => CLASS_LABELS.includes(bare(part)));
}
