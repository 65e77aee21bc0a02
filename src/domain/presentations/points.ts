import { nonBlankLines } from '../basics/text';
import { type Slide, words } from './deck';
import { verdictsOf, withVerdict } from './myths';

/** How a slide's points are read by its content type: on the screen, on paper and in the file. */

/** The row of hyphens under the header of a Markdown table. */
const isTableRule = (point: string) => /^[\s|:]*-{3}[\s|:-]*$/.test(point);

export const isTable = (points: string[]): boolean =>
  points.some(point => point.includes('|') && isTableRule(point)) &&
  points.every(point => point.includes('|'));

/** A bar between cells. Those of "|−7|" touch what they hold. */
const CELL_BAR = /(?<=\s|^)\|(?=\s|$)/;

/**
 * A row may come as Markdown writes it: with bars at its ends too, and a row of hyphens under the header. Rows pasted
 * from a spreadsheet come together, with tabs between their cells.
 */
export const tableRows = (points: string[]): string[][] =>
  points
    .flatMap(point => (/^[^|]*\t[^|]*$/.test(point) ? nonBlankLines(point.replaceAll('\t', ' | ')) : point))
    .filter(point => !isTableRule(point))
    .map(row => {
      const cells = row.split(/ \| /.test(row) ? CELL_BAR : '|').map(cell => cell.trim());
      return cells.length > 2 && !cells[0] && !cells.at(-1) ? cells.slice(1, -1) : cells;
    });

/** The rows without what only Markdown needs. */
export const plainRows = (points: string[]): string[] => tableRows(points).map(row => row.join(' | '));

type Columns = Pick<Slide, 'title' | 'contentPoints'>;

const countWords = (text: string) => text.split(/\s+/).length;
export const isHeading = (text: string) => /:$/.test(text) || (countWords(text) <= 6 && /[^.!?]$/.test(text));

/** Whether two headings have a word in common, as "Advantages" and "Disadvantages", or "Anyong Lupa" and "Anyong Tubig". */
const areAlike = (first: string, second: string) =>
  countWords(first) === countWords(second) &&
  Boolean(first.match(/\p{L}{4,}/gu)?.some(word => second.includes(word)));

/** Headings of two columns that no word connects. */
const OPPOSITES = words(
  'pros/cons cause/effect before/after do/don needs/wants problem/solution similarities/differences strengths/weaknesses fact/opinion sanhi/bunga noon/ngayon dati/ngayon tama/mali mabuti/masama kabutihan/kasamaan kalakasan/kahinaan pagkakatulad/pagkakaiba suliranin/solusyon',
);

/** Where the second column begins. Models make columns of different lengths, and only their headings tell. */
export function secondColumnAt({ title, contentPoints }: Columns): number | undefined {
  // "Sanhi (Cause)"
  const plain = (point: string) => point.toLowerCase().replace(/^\s+|\s*\([^()]*\)(?=:?\s*$)|\s+$/g, '');
  const [first = '', ...others] = contentPoints.map(plain);
  const isNamed = (heading: string) => title.toLowerCase().includes(heading.replace(/:$/, ''));
  const signs: ((heading: string, at: number) => boolean)[] = [
    heading => first.endsWith(':') && heading.endsWith(':'),
    heading => isNamed(first) && isNamed(heading),
    heading => areAlike(first, heading),
    heading => OPPOSITES.some(pair => `${first}/${heading}`.startsWith(pair)),
    (_heading, at) => at > 1,
  ];
  const headings = others.flatMap((text, index) => (isHeading(text) ? { text, at: index + 1 } : []));
  return signs
    .map(sign => headings.filter(({ text, at }) => isHeading(first) && sign(text, at)))
    .find(found => found.length === 1)?.[0].at;
}

/** A two-column slide's columns, each with its heading first. Where nothing tells them apart, each has half. */
export function twoColumns(slide: Columns): string[][] {
  const { contentPoints: points } = slide;
  const second = secondColumnAt(slide);
  // Both headings come first, and then one point for each in turn.
  if (second === 1 && points.length > 3)
    return [0, 1].map(side => points.filter((_point, at) => at % 2 === side));
  const split = second ?? Math.ceil(points.length / 2);
  return [points.slice(0, split), points.slice(split)];
}

/** The rows of a table, or of two columns with headings, the headings first. Other slides have none. */
export function tableOf(slide: Slide): string[][] {
  if (slide.contentType === 'table') {
    const rows = tableRows(filledPoints(slide));
    return rows.some(row => row.length > 1) ? rows : [];
  }
  const columns = slide.contentType === 'twoColumn' ? twoColumns(slide) : [];
  if (!columns.length || !columns.every(([heading = '']) => /\S:\s*$/.test(heading))) return [];
  const longest = Math.max(...columns.map(column => column.length));
  return Array.from({ length: longest }, (_, at) =>
    columns.map(column => (at ? (column[at] ?? '') : column[at].replace(/\s*:\s*$/, ''))),
  );
}

/** A teacher may empty a point in place of removing it. Some types tell by its place what the others are. */
export const filledPoints = ({ contentType, contentPoints }: Slide): string[] =>
  contentPoints.filter(point => ['twoColumn', 'misconceptionAlert'].includes(contentType) || point.trim());

/** A slide's points for paper and for plain text. */
export function printedPoints(slide: Slide): string[] {
  if (slide.contentType === 'table') return plainRows(filledPoints(slide));
  if (slide.contentType !== 'misconceptionAlert') return filledPoints(slide);
  const verdicts = verdictsOf(slide.contentPoints);
  return slide.contentPoints.map((point, position) => withVerdict(point, verdicts[position]));
}

/** "1.", "2)", "Step 3:", "Tanong 4 -". "3.14 m" has none, nor has "1521. Magellan came." */
const NUMBER =
  /^\s*(?:(\d{1,3})(?:\.(?!\d)|\))|(?:step|hakbang|question|tanong|item|q) ?#?(\d+)\s*[:.)–—-])\s*/i;
export const isNumbered = (point: string): boolean => NUMBER.test(point);
export const isChoice = (point: string): boolean => /^\s*\(?[A-Ha-h][.)]\s/.test(point);

export function numberOf(point: string): number | undefined {
  const [, number, ofItem] = NUMBER.exec(point) ?? [];
  return Number(number ?? ofItem) || undefined;
}

/**
 * The number of each point of a list. One that it brings along stays: its answer stands under it. Others are counted, but
 * for what leads into the points ("We will be able to:"), comes between them or closes them ("Write T or F.").
 */
export function numbersOf(points: string[]): (number | undefined)[] {
  const own = points.map(numberOf);
  // Among items with numbers, "Sagot: ____" and "Note: …" are none.
  const headings = points.filter(point => (own.some(Boolean) ? /:(?:\s|$)/ : /:\s*$/).test(point));
  let last = 0;
  return own.map((number, at) => {
    const next = own.slice(at).findIndex(Boolean);
    const isHeading = headings.length < points.length && headings.includes(points[at]);
    const isCounted = next < 0 ? !isHeading && !own.filter(Boolean)[1] : own[at + next] === last + 1 + next;
    if (!number && !isCounted) return undefined;
    last = number ?? last + 1;
    return last;
  });
}

/** A point without the number that its list draws anyway. */
export const withoutNumberPrefix = (point: string): string => point.replace(NUMBER, '');
