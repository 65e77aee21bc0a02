import { tidyText } from '../question-types';
import { KEY_HEADING } from './answer-key';
import { choiceLetter } from './choices';
import { beginsPart, beginsTest, isAboutQuestions } from './directions';
import { ANSWER, ITEM, NOTHING } from './items';

/** What PDFs, Word and chats write in many forms, and the one that the reader knows */
const FORMS: [RegExp, string][] = [
  // Bullets stand in front of choices, and circles to shade also in front of questions.
  [/^#+ |^[-•·[ ]*[☐□\]] *|^(?:[-•·o○◯] ?)+(?=[_(]*(?:\b[a-h]|\d+)[.)](?!\d))|^.*\bpage \d+ of \d+$/gim, ''],
  [/^[^\w\n]*(?:address|tel|telephone|phone|e-?mail|website|facebook|school id)\b[^:\n]{0,20}:.*\n/gim, ''],
  [/√(?![\d\p{L}(]| \d+(?![\d.)]))/gu, '✓'],
  [/^(?:question|item|tanong) *(?:no\.?|#)? *(\d{1,3})(?: *[.:)] *|$)/gim, '$1. '],
  [/^\| *(\d{1,3}) *\| *([^|\n]+).*$/gm, '$1. $2'],
  [/^(_*\s*\d+)(?:\t *(?=\p{Lu}\S* \p{L})|,? +(?=Wh|How|An[gou]|Alin|Sino|Saan|The|Ito?\s))/gmu, '$1. '],
  // "The boys (a. is  b. are) noisy."
  [/ ?_* ?\((a ?[.)].*?)[,/]? +(b ?[.)].*)\)(.*\p{L}.*)/giu, ' ____$3 $1 $2'],
  [/(?<=^\d+\. )\((?:multiple|true|identif)[\w ]+\) /gim, ''],
  [/^([A-DTFM])[ _]+(?=\d{1,3}[.)](?!\d))/gm, '__$1__ '],
  [/^(\d{1,3}[.)]) *_+ ?([A-DTFMa-d]) ?_+ +(?=\p{Lu}\p{L}* )/gmu, '__$2__ $1 '],
  // Two columns of a table: "d. 11", and in the next cell "3. What …"
  [/\t(?=_* ?\d{1,3}[.)](?!\d))(?<=^\W*[b-h][.)](?!\s*\d+[.)]\s).*)/gim, '\n'],
  // "A. 1:00 B. 2:30C. 3:00", "6. nurse ___11. garden" and "5. Rizal II. 1. True"
  [/(?=[B-Db-d][.)]\s)(?<=(?:^|\s)\(?[A-Ca-c][.)].*(?:[\d)%”]|°\p{Lu}|(?<!P)\p{Ll}(?=\p{Lu})))/gmu, ' '],
  [/(?<=\d[^\w\n].*[^_\s])\s*(?=(?:__+|\b(?:[IVX]+|[B-H])[.:]\s*(?=1\b))\d{1,3}\s?[.)-](?!\d))/gm, '\n'],
  // Behind a statement, "Ice is cold. TRUE" or "(T)", or choices: "a. ice b. fire Answer: b"
  [/^(\W*\d+\W.+?)(?:(?<=\S\D[.!?]|\d{3}\.)[\t _–-]+| *\()(true|false|tama|mali)[_)]*$/gim, '$1\nAnswer: $2'],
  [/(?<=^\W*\d+\W.*\p{L}{2}[.!?])[\t ]*[([]?([TFM]|FACT|BLUFF|OPINION)[)\]]?$/gmu, '\nAnswer: $1'],
  [/\s+\(?(?=(?:correct |tamang )?(?:(?:answer|sagot) *:|ans *[:.]) *[^\s_])(?<=^\W*\w+[.)].*)/gim, '\n'],
  // "d pail" below "c. clock"
  [/((?<=^a ?[.)].*\n+)b|(?<=^b ?[.)].*\n+)c|(?<=^c ?[.)].*\n+)d),?\s+(?=\w)/gim, '$1. '],
  // "3 He is" lacks its point; but "3 Sons" can go on with what stands above.
  [/^(_*\s*\d\d?),?\s+(?=\p{Lu})(?<=^(?:\p{L}+[.):].*|\d.*[.?_])\n+.+)(?!.*\n+[b-hB-H][.)])/gmu, '$1. '],
];
const NAME = /^\W*(?:name|pangalan|ngalan|directions?|panuto)\b/i;

/** Whether a line goes on with the one above it, as PDFs cut them: "a. He was born in", "Manila.", "b. …" */
function isCut(line: string, last = '', next = ''): boolean {
  if ([/^$|^\W*[a-h]\s?[.)]|\t/i, ITEM, ANSWER].some(mark => mark.test(line))) return false;
  const isOther = beginsPart(line) || isAboutQuestions(line) || NOTHING.test(line);
  const isFull = !isOther && /^(?:.{60,}[^.!?:]\n\W*\d+|[A-G].*[^.!?:]\n[B-H])[.)]/.test(`${last}\n${next}`);
  const goesOn = !!choiceLetter(last) && (isFull || ANSWER.test(next) || /^\W*[b-h]\s?[.)]/.test(next));
  return goesOn || /[^.!?:]\n(?:\p{Ll}|\d{4}\W?$)|(?<!\S)[A-Da-d][.)]\n/u.test(`${last.slice(-3)}\n${line}`);
}

/** The lines of a pasted text as somebody typed them: what a PDF repeats on each page and cuts is undone. */
export function typedLines(text: string): string[] {
  // An empty cell in front of "3. b" tells its column.
  const tidy = tidyText(text.replace(/^(?=\t+\d)/gm, '_')).replace(/ (?= {3})|[\t ]+$/gm, '');
  const lines = FORMS.reduce((typed, [form, known]) => typed.replace(form, known), tidy).split('\n');
  // Not below a question or its choices. "B. 1. True" is a part of a key.
  const name = lines.findIndex(line => NAME.test(line) || /\?$|^\W*b ?[.)] *[^\s\d]/i.test(line));
  const front = NAME.test(lines[name]) ? lines.slice(0, name) : [];
  const key = front.filter((_, at) => front.slice(0, at + 1).some(line => KEY_HEADING.test(line)));
  const first = lines.findIndex(line => ITEM.test(line) || KEY_HEADING.test(line) || beginsTest(line));
  // Like a key, a table of specifications can stand above the line "Name:".
  const isTable = /sp[ei][cs]i[fp]i[ck]a[st]|no\. ?of (?:items|days)/i.test(front.join(' '));
  const above = lines.slice(0, Math.max(first, key[0] || isTable ? front.length : 0));
  const test = lines.filter(line => !line || !above.includes(line)).concat('', key);
  const whole: string[] = [];
  for (const [at, line] of test.entries())
    whole.push(isCut(line, whole.at(-1), test.slice(at + 1).find(Boolean)) ? `${whole.pop()} ${line}` : line);
  return whole;
}
