import { nonBlankLines } from '../basics/text';
import type { Slide } from './deck';

/** How a slide's points are read by its content type: on the screen, on paper and in the file. */

/** The row of dashes under the header of a Markdown table. */
const isTableRule = (row: string) => /^[\s|:]*-{3}[\s|:-]*$/.test(row);

export const isTable = (rows: string[]): boolean =>
  rows.some(isTableRule) && rows.every(row => row.includes('|'));

/** Splits a row at its bars. The bars of the absolute value "|−7|" end no cell: they touch what they hold. */
function cellsOf(row: string): string[] {
  const cells = ` ${row} `.split(/ \|(?= )/);
  return (cells.length > 1 ? cells : row.split('|')).map(cell => cell.trim());
}

/** The cells of each row, without the rule. Rows pasted from a spreadsheet come together, with tabs between their cells. */
export function tableRows(points: string[]): string[][] {
  const rows = points
    .flatMap(point => (/^[^|]*\t[^|]*$/.test(point) ? nonBlankLines(point.replaceAll('\t', ' | ')) : point))
    .filter(row => !isTableRule(row));
  const isFramed = /^\s*\|.*\|\s*$/s.test(rows[0] ?? '');
  return rows.map(row => cellsOf(isFramed ? row.replace(/^\s*\||\|\s*$/g, '') : row));
}

export const plainRows = (points: string[]): string[] => tableRows(points).map(row => row.join(' | '));

/** Two headings that end in a colon tell where the columns begin. Otherwise each has half of the points. */
export function twoColumns(points: string[]): string[][] {
  const headings = [...points.keys()].filter(at => /\S:\s*$/.test(points[at]));
  const isHeaded = headings.length === 2 && headings[0] === 0;
  const second = isHeaded ? headings[1] : Math.ceil(points.length / 2);
  return [points.slice(0, second), points.slice(second)];
}

/** The rows of a table, or of two columns with headings, the headings first. Other slides have none. */
export function tableOf(slide: Slide): string[][] {
  if (slide.contentType === 'table') {
    const rows = tableRows(filledPoints(slide));
    return rows.some(row => row.length > 1) ? rows : [];
  }
  const columns = slide.contentType === 'twoColumn' ? twoColumns(slide.contentPoints) : [];
  if (!columns.length || !columns.every(([heading = '']) => /\S:\s*$/.test(heading))) return [];
  const longest = Math.max(...columns.map(column => column.length));
  return Array.from({ length: longest }, (_, at) =>
    columns.map(column => (at ? (column[at] ?? '') : column[at].replace(/\s*:\s*$/, ''))),
  );
}

/** A teacher may empty a point in place of removing it. Some types tell by its place what the others are. */
export const filledPoints = ({ contentType, contentPoints }: Slide): string[] =>
  contentPoints.filter(point => ['twoColumn', 'misconceptionAlert'].includes(contentType) || point.trim());

const FACT = /^[^\p{L}]*(?:✅|(?:fact|truth|reality|katotohanan)\b)/iu;

/** Myths and facts take turns, unless a point says which it is. */
export const isMyth = (point: string, position: number): boolean =>
  !FACT.test(point) && (/❌|myth|misconception|maling akala/i.test(point) || position % 2 === 0);

/** "Myth: …" or "Fact: …", for paper, where no colour tells them apart. A point that begins with a label keeps it. */
export const withMythOrFact = (point: string, position: number): string =>
  /^[^:]{1,30}: /.test(point) ? point : `${isMyth(point, position) ? 'Myth' : 'Fact'}: ${point}`;

/** A slide's points for paper and for plain text. */
export function printedPoints(slide: Slide): string[] {
  const points = filledPoints(slide);
  if (slide.contentType === 'table') return plainRows(points);
  return slide.contentType === 'misconceptionAlert' ? points.map(withMythOrFact) : points;
}

/** "1.", "2.)" and "Step 3:", but neither "3.14 m" nor "1521. Magellan came." */
const NUMBER = /^\s*(?:(\d{1,3})[.)]+(?!\d)|(?:step|hakbang|question|tanong) (\d+):)\s*/i;
/** A point without the number that its list draws anyway. */
export const withoutNumberPrefix = (point: string): string => point.replace(NUMBER, '');

const letterOf = (point: string) => /^\s*\(?([A-H])[.)]\s/i.exec(point)?.[1].toUpperCase();

/** Choices have an "A." and a "B." among them: "A. Bonifacio" is a name. */
export const isChoice = (point: string, points: string[]): boolean =>
  Boolean(letterOf(point)) && ['A', 'B'].every(letter => points.some(other => letterOf(other) === letter));

/**
 * The number of each point of a list. Where points bring numbers, only these have one: the others are their choices and answers.
 * Numbered lists otherwise count all but choices, and what leads into the points ("We will be able to:").
 */
export function numbersOf(points: string[], type: Slide['contentType']): (number | undefined)[] {
  const writtenNumbers = points.map(point => Number(NUMBER.exec(point)?.slice(1).find(Boolean)) || undefined);
  if (writtenNumbers.some(Boolean) || !['numbered', 'stepByStep'].includes(type)) return writtenNumbers;
  let last = 0;
  return points.map(point => (isChoice(point, points) || /:\s*$/.test(point) ? undefined : ++last));
}

/** Lists draw no dots beside "1." and "A." */
export const hasDots = (points: string[], type: Slide['contentType']): boolean =>
  !numbersOf(points, type).some(Boolean) && !points.some(point => isChoice(point, points));
