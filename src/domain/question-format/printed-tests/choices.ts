export interface Choice {
  letter: string;
  text: string;
  isMarked: boolean;
}

/** Unseen before the text of a choice that stood out from the others when it was copied. */
export const KEY_SIGN = '\u2063';

/** "a.", "A)", "(a)" or "a.)", also behind an asterisk; but not "a.m." */
const marker = (letters = '[A-Ha-h]') =>
  String.raw`(?:[*✓✔✅]\ufe0f?\s*)?\(?${letters}(?:\)|\.\)?)(?!\p{L}\.)\s*`;
const AT_START = new RegExp(`^${marker()}`, 'u');
/** Columns are set with tabs or several blanks. Word also has a tab behind a letter: "d.\tB. Franklin" is one choice. */
const COLUMNS = new RegExp(
  String.raw`(?<!(?:^|\s)\(?[A-Ha-h][.)]+\s*)(?:\t|\s{2,})\s*(?=${marker()}\S)`,
  'u',
);

const MARK = /^[*✓✔✅\u2063]\ufe0f?\s*|\s*(?:\[correct\]|\(correct\)|[*✓✔✅]\ufe0f?)$/gi;

export const choiceLetter = (line: string): string | undefined =>
  /[a-h]/i.exec(AT_START.exec(line)?.[0] ?? '')?.[0].toUpperCase();

const nextLetter = (letter: string) => String.fromCharCode(letter.charCodeAt(0) + 1);

/** Where the choice with this letter begins within a line. */
function placeOf(letter: string, line: string): number {
  const either = `[${letter}${letter.toLowerCase()}]`;
  // In "A. Group B. B. Group C." the second one counts.
  return line.search(new RegExp(String.raw`(?<=^|\s)${marker(either)}(?!${either}[.)])\S`, 'u'));
}

/** "a. red b. blue c. green", where single blanks are all that parts them. */
function inSequence(line: string): string[] {
  const letter = choiceLetter(line);
  const next = letter ? placeOf(nextLetter(letter), line) : -1;
  return next < 0 ? [line] : [line.slice(0, next), ...inSequence(line.slice(next))];
}

function readChoice(part: string): Choice {
  const text = part.replace(AT_START, '').trim();
  const bare = text.replace(MARK, '').trim();
  return {
    letter: choiceLetter(part) ?? '',
    text: bare || text,
    isMarked: (bare !== '' && bare !== text) || /^[*✓✔✅]/.test(part),
  };
}

const isWhole = (choices: Choice[]) =>
  choices.length > 1 && choices.every(({ letter }, index) => letter.charCodeAt(0) === 65 + index);

/** The choices on these lines, by their letters. They stand one a line, several on a line, or in columns. */
export function readChoices(lines: string[]): Choice[] {
  const read = (parts: string[]) =>
    parts.map(readChoice).sort((a, b) => a.letter.charCodeAt(0) - b.letter.charCodeAt(0));
  const parts = lines.flatMap(line => line.split(COLUMNS));
  const choices = read(parts);
  // "A. Vitamin B. complex" is one choice where the others have lines of their own.
  return isWhole(choices) ? choices : read(parts.flatMap(inSequence));
}

/** A question, and the choices that begin on its own line. */
export function withoutChoices(question: string, below: string[]): [question: string, choices: string[]] {
  const first = below.some(line => choiceLetter(line) === 'A') ? -1 : placeOf('A', question);
  const choices = question.slice(first);
  // "A. Mabini and B. Aquino" are people.
  const fewest = /\t|\s{2}/.test(question.slice(Math.max(0, first - 2), first)) || !first ? 2 : 3;
  return first < 0 || (!below.length && readChoices([choices]).length < fewest)
    ? [question, []]
    : [question.slice(0, first).trim(), [choices]];
}
