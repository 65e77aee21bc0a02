import { withoutInvisible } from '../basics/invisible';

/** "DELA CRUZ, JUAN P." or "REYES, JOSE, JR." */
const SURNAME_FIRST = /^[^,]+(,[^,]+){1,2}$/;
/** Not "Juan Cruz, Ana Go": in a class, one of the surnames is a single word. */
const SHORT_SURNAME = /^[^\s,]+\s*,/;

const trimmed = (text: string) => text.trim().replace(/^\d{1,3}(?:[.)]+\s*|\s+)(?=\p{L})/u, '');

/** A row that was copied from a sheet has a number, an LRN and more around the name. */
const wordsIn = (row: string) => row.split('\t').filter(cell => /\p{L}{2}/u.test(cell));

/**
 * The distinct names of a list that is separated by line breaks or commas, those that stand in it more than once, and
 * a name with the text beside it that was taken for none.
 */
export function parseNames(text: string) {
  const rows = withoutInvisible(text).split(/[\r\n]+/);
  const lines = rows.map(line => trimmed(line.includes('\t') ? (wordsIn(line)[0] ?? '') : line));
  const withComma = lines.filter(line => line.includes(','));
  const isClassList =
    withComma.length > 1 &&
    withComma.every(line => SURNAME_FIRST.test(line)) &&
    withComma.some(line => SHORT_SURNAME.test(line));
  const all = lines.flatMap(line => (isClassList ? line : line.split(',').map(trimmed))).filter(Boolean);
  const names = [...new Set(all)];
  return {
    names,
    repeated: names.filter(name => all.indexOf(name) < all.lastIndexOf(name)),
    // Not from the headings of a sheet, which stand in its first row.
    besideName: rows.map(wordsIn).findLast(cells => cells[1]),
  };
}
