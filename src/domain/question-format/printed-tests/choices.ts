/** Unseen before the text of a choice that stood out from the others when it was copied. */
export const KEY_SIGN = '\u2063';

/** "a.", "A)", "(a)" or "a.)", also behind an asterisk; but not "a.m." */
const MARKER = String.raw`(?:[*✓✔✅]\ufe0f?\s*)?\(?([A-Ha-h]\s?(?:\)|\.\)?))(?!\p{L}\.)\s*`;
const AT_START = new RegExp(`^${MARKER}`, 'u');
/** In "a. B. Franklin" only the first mark counts, and in "D. Ferdinand E. Marcos" too. */
const WITHIN = new RegExp(
  String.raw`(?<=\s)(?<!\b[A-Ha-h][.)]+\s*|\p{Lu}\S* (?=[E-H]\.))${MARKER}(?=\S)`,
  'gu',
);
/** Where choices stand behind their question: "2 + 2 = a. 4 b. 5"; but "Who met A. Mabini and B. Aquino?" has none. */
const BEHIND_QUESTION =
  /\s+(?=\(?a\s?[.)](?![\s\S]*\n\(?a\s?[.)])[\s\S]*\s\(?b\s?[.)])(?<=^.*(?:[.?!:=_…]\s|\t|\s\s|\s(?=.*\s\(?b\s?[.)].*\s\(?c\s?[.)])))/i;
/** Four choices on a line need no other one, though a part D may follow. */
const ROW = /^(A\. .+?) (B\. .+?) (C\. .+?) (D\. .+)$/;
const MARK = /^[*✓✔✅\u2063]\ufe0f?\s*|\s*(?:\[correct\]|\(correct\)|[*✓✔✅]\ufe0f?)$/gi;
const markOf = (line: string): string | undefined => AT_START.exec(line)?.[1];
export const choiceLetter = (line: string): string | undefined => markOf(line)?.[0].toUpperCase();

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
function cutLine(line: string, marks: RegExp, begins: (mark: string, before: string) => boolean): string[] {
  const starts = [0];
  for (const { index, 1: mark } of line.matchAll(marks)) {
    if (begins(mark, line.slice(starts.at(-1), index))) starts.push(index);
  }
  return starts.map((start, at) => line.slice(start, starts[at + 1]).trim());
}

const placeOf = (mark = ''): number => Number.parseInt(mark, 10) || mark.charCodeAt(0);

/** "1. box  6. fox" become two lines. What begins a line of its own begins nothing within another. */
export function cutColumns(lines: string[], markAt: (line: string) => string | undefined, marks: RegExp) {
  const begun = new Set(lines.map(line => placeOf(markAt(line))));
  const begins = (mark: string) =>
    !begun.has(placeOf(mark)) && begun.has(placeOf(mark) - 1) && !!begun.add(placeOf(mark));
  return lines.flatMap(line => (markAt(line) ? cutLine(line, marks, begins) : line));
}

/** Gives each choice of a question a line of its own. They can stand behind it, several on a line, or in columns. */
export function cutChoices(question: string[]): string[] {
  // Unlike "b.", "B)" or what stands behind a gap, "B." can be an initial within a name.
  const isChoice = (mark: string, before: string) =>
    !/\S [A-H]\s?\.$/.test(before + mark) && mark[0].toUpperCase() > choiceLetter(before)!;
  const lines = question.join('\n').replace(BEHIND_QUESTION, '\n').split('\n');
  const certain = lines.flatMap(line => (markOf(line) ? cutLine(line, WITHIN, isChoice) : line));
  const parts = certain.flatMap(line => ROW.exec(line)?.slice(1) ?? line);
  const letters = parts.map(choiceLetter);
  return [...'ABCD'].every(letter => letters.includes(letter)) ? parts : cutColumns(parts, markOf, WITHIN);
}
