/** Unseen before the text of a choice that stood out from the others when it was copied. */
export const KEY_SIGN = '\u2063';
/** "a.", "A)", "(a)" or "a.)", also behind an asterisk; but not "a.m." or "(x + a)" */
const MARKER = String.raw`(?:[*✓✔✅]\ufe0f?\s*)?\(?(?<![+–-]\s)(?<mark>[A-Ha-h]\s?(?:\)|\.\)?))(?!\p{L}\.)\s*`;
const AT_START = new RegExp(`^${MARKER}`, 'u');
/** In "a. B. Franklin" only the first mark counts, and in "D. Ferdinand E. Marcos" too. */
const WITHIN = new RegExp(String.raw`(?<=\s)(?<!\b[A-H][.)]+\s*|\p{Lu}\S* (?=[E-H]\.))${MARKER}`, 'gu');
/** Where choices stand behind their question: "2 + 2 = a. 4 b. 5"; but "Who met A. Mabini and B. Aquino?" has none. */
const BEHIND_QUESTION = /(?<=^.*)\s+(?=\(?a\s?[.)][\s\S]*\s\(?b\s?[.)])(?<=[\W_]\s+|(?=.*\s\(?c\s?[.)]))/i;
/** A gap between two choices, which an initial within a name doesn't have in front */
const GAP = new RegExp(String.raw`(?:\t\s*|\s{2,})(?=${MARKER})(?<=^\W*[A-Ha-h]\s?[.)]+\s*[^\s.)].*)`, 'gmu');
const MARK = /^[*✓✔✅\u2063]\ufe0f?\s*|\s*(?:\[correct\]|\(correct\)|[*✓✔✅]\ufe0f?)$/gi;
export const choiceLetter = (line: string): string | undefined => AT_START.exec(line)?.[1][0].toUpperCase();
const placeOf = (mark = ''): number => Number.parseInt(mark, 10) || mark.charCodeAt(0);

export type Choice = ReturnType<typeof readChoice>;
export function readChoice(line: string, at = 0) {
  const whole = line.replace(AT_START, '').replace(/(?:(?<=^[^(]+)\)\W*)?[\s,]*$/, '');
  const text = whole.replace(MARK, '').trim() || whole;
  return { letter: choiceLetter(line) ?? 'AB'[at], text, isMarked: text !== whole || /^[*✓✔✅]/.test(line) };
}

/** "1. box  6. fox" become two lines. What begins a line of its own begins nothing within another. */
export function cutColumns(lines: string, start: RegExp, within: RegExp): string[] {
  const begun = new Set(lines.split('\n').map(line => placeOf(start.exec(line)?.groups?.mark)));
  const places = Array.from(lines.matchAll(within), ([, mark]) => placeOf(mark));
  const goesOn = (last: number): boolean => begun.has(last) || (places.includes(last) && goesOn(last - 1));
  const next = new Set(places.filter(place => !begun.has(place) && goesOn(place - 1)));
  const cut = lines.replace(within, (text, mark) => (next.delete(placeOf(mark)) ? `\n${text}` : text));
  return cut.split(/[ \t]*\n/);
}

/** Gives each choice of a question a line of its own. They can stand behind it or in columns. */
export const cutChoices = (question: string): string[] =>
  cutColumns(question.replace(BEHIND_QUESTION, '\n').replace(GAP, '\n'), AT_START, WITHIN);
