import { withoutMarks } from './directions';

/** "Science Answer Key", "Ans. Key", "Answers to Quiz 1" or "Susi sa Pagwawasto", but not "Quiz with Answer Key" */
const KEY_NAME = String.raw`(?:.*\b(?=(?:answer key|key to corr\w+)\W*$))?(?:ans(?:wers?)?\.?\s*keys?|answers to (?:quiz|test|act)[^:\n]*|keys?\s+(?:to|of)\s+(?:corr|ans)\w+|(?:mga )?(?:susi|sagot)\s+[ns]\w+\s+pag\w+)(?<!with.*)(?: *\([^)\n]*\)| for [^:\n]*:|(?!.*\d(?:[.):–-]+ *[^\d\n]|[^\w\n]*[A-H]+\b))[^:\n]*:?$)?\s*[:.–-]?`;
/** "Answers" and "Sagot" also stand below questions: only alone, or with a number or letters behind, they head a key. */
const ANSWERS_NAME = String.raw`(?:(?:key |correct )?answers?|keys?|susi|(?:mga |tamang )*(?:sagot|kasagutan|tubag|sungbat))(?:\s*[:.–-]\s*(?=(?:\w+ )?(?:[A-I]+\W+)?\d+(?:[–-]\d+)? ?(?:[).:–-]\D|[A-H]+\b)|(?:[A-HTFM]\b[\s,]*){2,}$|[A-HTF]{5,}$)|\W*$)`;
export const KEY_HEADING = new RegExp(`^\\W*(?:${KEY_NAME}|${ANSWERS_NAME})`, 'im');
/** "1. B", "1-B", "1 - Rizal", "1 Rizal", "1-3. heat", "II. 4. ice", or in a cell; not "3.14" or "Answers may vary." */
const NUMBER = String.raw`(?:(?:T[Ee][Ss][Tt]|P[Aa][Rr][Tt]|Bahagi) [IVX\d]+[.:]?\s+|[IVX]{2,}[.:]\s*|^\w{4,} \d ?[:–-]\s+(?=\d))?(?<![+=–-]\s)(\d{1,3})(?:\s?[-–]\s?\d{1,3}(?=\s?[.):]))?\s*(?:[.):]+(?!\d)|[-–]+(?=\s|[A-Ha-h]\b)|(?<=^\d+)(?:\s|[-–](?=[a-zA-Z]{3}))|(?<=\t\d+)\t)\s*(?!\W*(?:[Aa]nswers? (?:may|will) vary|[Ss]ariling sagot|[Dd]epende sa))`;
/** "1 B", "1b 2c", "3. True" or "Test II", where a line holds nothing else */
const LETTERS = /^(?:\w+ )?[IVX]+\W*$|^\s*(?:\d{1,3}[\s.):–-]*(?:[A-HTFM]|true|false|tama|mali)\b[\s,;]*)*$/i;
/** Choices, and lines to write answers on */
const ABOVE_KEY = /^(?:\(?[a-c][.)]|B[.)] (?!\d+[.)-]).*\nC[.)]|(?:Answer|ANSWER|Sagot)\W*\n|_+ ?\d|\d+\W*_)/;
/** Another key, or a part that has the list as its questions: "II. Copy these letters." */
const NO_KEY_BELOW = /^\W*(?:answer key|susi sa pag).*\n|^(?:[IVX]+\.|dir|panuto).*\n\d.*$(?!\n)/im;
const ANSWERS = new RegExp(String.raw`(?<![^\s,;])${NUMBER}(\S.*?)(?=[\s,;]+${NUMBER}\S|[,;\s]*$)`, 'g');
/** "1-5. B C A D A", "6-8: TFF", "II. TRUE FALSE", or letters without numbers, but not the subject "MATH" */
const SERIES =
  /(?:(\d+) ?[-–] ?\d+\W+|(?:(?<![\s\S])\s*|^(?:(?:\w+ )?[IVX]+|\w{4,} \d)[.:) –-]+)(?!MATH|FACT|A\tB))((?:(?:[TFM](?:rue|alse|ama|ali|RUE|ALSE|AMA|ALI)\b|[A-HTFM]|\b[a-h]\b)[\s,;]*){2,})(?!\w| *[^\s\d])/gm;

/** The parts of a key can stand side by side, as in "1. B 1. C" or a table. Then its columns are read down. A rubric ends it. */
function answersIn(text: string) {
  const columns = text.replace(/(?<=^(\d+)\D.*)(?<![+=–-]) (?=\1(?:[.)]|[ -]?[a-z]\b))/gim, '\t');
  const single = columns.replace(SERIES, (_, next = 1, letters: string) =>
    letters.replace(/(?:[TFM](?:rue|alse|ama|ali)\b|\w)\W*/gi, answer => `${next++}. ${answer}\n`),
  );
  const found: { number: number; answer: string; column: number }[] = [];
  for (const line of single.split(/^\W*rubri/im)[0].split('\n')) {
    const answers = withoutMarks(line).matchAll(LETTERS.test(line) ? /(\d+)\W*([a-z]+)/gi : ANSWERS);
    for (const { 1: number, 2: answer, index } of answers)
      found.push({ number: Number(number), answer, column: line.slice(0, index).split('\t').length });
  }
  const gaps = (all: typeof found) => all.filter((one, at) => one.number !== all[at - 1]?.number + 1).length;
  const [across, down] = [found, [...found].sort((one, other) => one.column - other.column)].map(inParts);
  const areParts = found.some(({ number, column }, at) => column > 1 && number <= found[at - 1]?.number);
  return areParts || gaps(down) < gaps(across) ? down : across;
}

/** Parts a test from the list of answers at its end, perhaps in columns. One of letters needs no heading. */
export function splitAnswerKey(lines: string[]): { test: string[]; key: ReturnType<typeof answersIn> } {
  const last = lines.findLastIndex((line, at) => ABOVE_KEY.test(`${line}\n${lines[at + 1]}`));
  const aboveLetters = lines.findLastIndex(line => !LETTERS.test(line));
  const start = lines.findIndex((line, at) => at >= last && (KEY_HEADING.test(line) || at > aboveLetters));
  const key = answersIn(lines.slice(start).join('\n').replace(KEY_HEADING, ''));
  const isKey = start >= 0 && key[1] && !NO_KEY_BELOW.test(lines.slice(0, start + 1).join('\n'));
  return isKey ? { test: lines.slice(0, start), key } : { test: lines, key: [] };
}

/** Each part of a test can begin with 1 again, and so can its key. */
export function inParts<Item extends { number: number }>(all: Item[]): (Item & { part: number })[] {
  let part = 0;
  const found = all.map(one => ({ ...one, part: one.number === 1 ? ++part : part }));
  return found.sort((one, other) => one.part - other.part || one.number - other.number);
}
