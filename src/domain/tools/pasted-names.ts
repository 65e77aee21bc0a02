import { withoutInvisible } from '../basics/invisible';

/** "DELA CRUZ, JUAN P." or "REYES, JOSE, JR." */
const SURNAME_FIRST = /^[^,]+(,[^,]+){1,2}$/;
/** In a class list, at least one surname is a single word. In "Juan Cruz, Ana Go", none is. */
const SHORT_SURNAME = /^[^\s,]+\s*,/;

const withoutNumber = (text: string) => text.trim().replace(/^\d{1,3}(?:[.)]+\s*|\s+)(?=\p{L})/u, '');

const SUFFIX = /^(?:[js]r\.?|ii|iii|iv)$/i;

/** "Jose Reyes, Jr." is one. */
function namesIn(line: string): string[] {
  const names: string[] = [];
  for (const name of line.split(',').map(withoutNumber)) {
    const isFullNameBefore = /\s/.test(names.at(-1) ?? '');
    if (SUFFIX.test(name) && isFullNameBefore) names.push(`${names.pop()}, ${name}`);
    else names.push(name);
  }
  return names;
}

/** "Male" or "Female" in a line or a cell of its own */
const SEX = /(^|\t) *(fe)?male *(?=\t|$)/gim;

/** The texts in a row that was copied from a sheet. Around the name it has a number, an LRN and more. */
const textsIn = (row: string) => row.split('\t').filter(cell => /\p{L}{2}/u.test(cell));

/** Makes one text of "CRUZ" and "Juan, Jr." in the next cell. With its comma, it would be read as two names. */
const withFirstName = (row: string) =>
  row.replace(
    /(\p{L}{2}[^\t]*)\t([^\t]*\p{L}{2}[^\t]*)/u,
    (_, surname: string, firstName: string) => `${surname} ${firstName.replace(',', '')}`,
  );

/**
 * The distinct names of a list that is separated by line breaks or commas, and those that stand in it more than once. Of a
 * copied row, only the first text is taken as the name. Where most of these are single words, they are surnames, and the
 * next cell belongs to the name.
 */
export function parseNames(text: string) {
  const typed = withoutInvisible(text)
    .replace(SEX, '$1')
    .split(/[\r\n]+/);
  const firstTexts = typed.filter(row => row.includes('\t')).flatMap(row => textsIn(row).slice(0, 1));
  const surnames = firstTexts.filter(name => /^[^\s,]+$/.test(withoutNumber(name)));
  const rows = surnames.length > firstTexts.length / 2 ? typed.map(withFirstName) : typed;
  const joinedRow = rows.findLast((row, at) => row !== typed[at]);
  const lines = rows.map(line => withoutNumber(line.includes('\t') ? (textsIn(line)[0] ?? '') : line));
  const withComma = lines.filter(line => line.includes(','));
  const isClassList =
    withComma.length > 1 &&
    // Among them, "REYES, JOSE, JR., LIM" may have a comma more.
    withComma.filter(line => SURNAME_FIRST.test(line)).length > withComma.length * 0.9 &&
    withComma.some(line => SHORT_SURNAME.test(line));
  const all = lines.flatMap(line => (isClassList ? line : namesIn(line))).filter(Boolean);
  const names = [...new Set(all)];
  return {
    names,
    repeated: names.filter(name => all.indexOf(name) < all.lastIndexOf(name)),
    // Examples for the messages. They are the last such rows, since the first may be headings.
    joinedName: joinedRow && textsIn(joinedRow)[0],
    copiedRow: rows
      .slice(1)
      .map(textsIn)
      .findLast(texts => texts.length > 1),
  };
}
