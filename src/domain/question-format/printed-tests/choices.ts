/** Unseen before the text of a choice that stood out from the others when it was copied. */
export const KEY_SIGN = '\u2063';

/** "a.", "A)", "(a)" or "a.)", also behind an asterisk; but not "a.m." */
const MARKER = String.raw`(?:[*✓✔✅]\ufe0f?\s*)?\(?([A-Ha-h])\s?(?:\)|\.\)?)(?!\p{L}\.)\s*`;
const AT_START = new RegExp(`^${MARKER}`, 'u');
/** In "A. Group B. B. Group C." the second B counts. */
const WITHIN = new RegExp(String.raw`(?<=\s)${MARKER}(?!\1[.)])(?=\S)`, 'gu');

const MARK = /^[*✓✔✅\u2063]\ufe0f?\s*|\s*(?:\[correct\]|\(correct\)|[*✓✔✅]\ufe0f?)$/gi;

export const choiceLetter = (line: string): string | undefined => AT_START.exec(line)?.[1].toUpperCase();

export type Choice = ReturnType<typeof readChoice>;
export function readChoice(line: string) {
  const text = line.replace(AT_START, '').trim();
  const bare = text.replace(MARK, '').trim();
  return {
    letter: choiceLetter(line) ?? '',
    text: bare || text,
    isMarked: (bare !== '' && bare !== text) || /^[*✓✔✅]/.test(line),
  };
}

/** Cuts a line before each mark that `begins` something there. */
export function cutLine(line: string, marks: RegExp, begins: (mark: string, before: string) => boolean) {
  const starts = [0];
  for (const { index, 1: mark } of line.matchAll(marks)) {
    if (begins(mark, line.slice(starts.at(-1), index))) starts.push(index);
  }
  return starts.map((start, at) => line.slice(start, starts[at + 1]).trim());
}

/** "b. E. Aguinaldo" has no fifth choice, nor has "a. B. Franklin" a second one. */
function isLater(mark: string, before: string): boolean {
  const [letter, last] = [mark.toUpperCase(), choiceLetter(before) ?? ''];
  return letter > last && (letter <= 'D' || last === 'D') && before.replace(AT_START, '').trim() !== '';
}

/** Gives each choice a line of its own. They can stand behind their question, several on a line, or in columns. */
export function cutChoices(line: string, next: string): string[] {
  const parts = cutLine(line, WITHIN, isLater);
  const [first, second] = parts.map(choiceLetter);
  const isInColumns = /\t|\s{2}/.test(line);
  // "A. Vitamin B. complex" is one choice above "B. Vitamin C".
  if (first) return parts.length > 2 || isInColumns || choiceLetter(next) !== second ? parts : [line];
  // "Who met A. Mabini and B. Aquino?" has none.
  const fewest = isInColumns || /[.?!:=_…]$/.test(parts[0]) ? 2 : 3;
  const count = parts.length - (parts.length === 2 && choiceLetter(next) === 'B' ? 0 : 1);
  return second === 'A' && count >= fewest ? parts : [line];
}
