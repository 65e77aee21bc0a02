import { singleBlanks } from './reading';

/** What marks a line of a list, whatever the other lines have. */
export const ITEM_MARK = new RegExp(
  `^(?:${[
    /[•*●○■▪◦⁃⦁∙]/,
    /[-–—·‣→]\s|-$/,
    // Word's own bullets, pasted as text
    /[§üØ\uf000-\uf0ff]\s|[ovq]\t/,
    // "✔️ " and "1️⃣"
    /\p{So}\ufe0f?\s|\d\ufe0f?\u20e3/u,
    // "1.", "1)", "1.)" and "(1)", but not "3.14" or "(2)(6)"
    /\(?\d+(?:\.?\)(?!\()|\.(?!\d))/,
  ]
    .map(({ source }) => source)
    .join('|')})`,
  'u',
);

/** These can also belong to an answer, such as "-5" or "o negative": they are marks only where every line has one. */
const PERHAPS_MARK = /^(?:-|o\s)/;

/** "1 - Red", "II. Red", "(b) Red" or "c.Red", but not "3.14", "1:2" or "a.m." */
const COUNTER = /^(?!\d+[.:]\d|[a-z]\.[a-z]\.)\(?(\d\d?|[ivx]+|[IVX]+|[a-z])(?:\s*[-–—:.)]+\s|[:.)]+)/;
const ROMAN = ['i', 'ii', 'iii', 'iv', 'v', 'vi', 'vii', 'viii', 'ix', 'x'];

/**
 * The lines that run 1, 2, 3 or 6, 7, 8 or a, b, c or I, II, III. One alone is an answer, such as "I. Newton" or
 * "e. coli".
 */
function countedLines(lines: string[]): string[] {
  // "6 - Sulu" goes on from another list, but "6 - 4" is an answer.
  const first = Number(/^(\d+)\W+\p{L}{2}/u.exec(lines[0])?.[1] ?? 1);
  const counted: string[] = [];
  for (const line of lines) {
    const position = counted.length;
    const next = [String(first + position), ROMAN[position], String.fromCharCode(97 + position)];
    if (next.includes(COUNTER.exec(line)?.[1].toLowerCase() ?? '')) counted.push(line);
  }
  return counted.length > 1 ? counted : [];
}

/** Each line of a list without what marks it. */
export function withoutItemMarks(lines: string[]): string[] {
  const counted = countedLines(lines);
  const texts = lines.map(line => line.replace(counted.includes(line) ? COUNTER : ITEM_MARK, ''));
  const areAllMarked = lines.every((line, index) => texts[index] !== line || PERHAPS_MARK.test(line));
  return texts.map((text, index) =>
    singleBlanks(areAllMarked && text === lines[index] ? text.replace(PERHAPS_MARK, '') : text).trim(),
  );
}
