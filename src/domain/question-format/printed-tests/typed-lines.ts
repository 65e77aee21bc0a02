import { tidyText } from '../question-types';
import { KEY_HEADING } from './answer-key';
import { choiceLetter } from './choices';
import { beginsPart, beginsTest, isAboutQuestions } from './directions';
import { ANSWER, ITEM, NOTHING } from './items';

/** What PDFs, Word and chats write in many forms, and the one that the reader knows */
const FORMS: [RegExp, string][] = [
  [/^#{2,}\s+|^(?:[-•·]\s+)?(?:[☐□]|\[ ?\])\s*|^[-•·o○◯]\s+(?=\(?[a-h][.)])|^.*\bpage \d+ of \d+$/i, ''],
  [/√(?![\d\p{L}(])/gu, '✓'],
  [/^(?:question|item|tanong)\s*(?:no\.?|#)?\s*(\d{1,3})(?:\s*[.:)]\s*|$)/i, '$1. '],
  [/^(_*\s*\d+)(?:\t\s*(?=\p{Lu}\p{L}* \p{L})|,?\s+(?=Wh|How|An[gou]|Alin|Sino|Saan|The|Ito?\s))/u, '$1. '],
  [/^\|\s*(\d{1,3})\s*\|\s*([^|]+).*$/, '$1. $2'],
  // "The boys (a. is  b. are) noisy."
  [/\s*_*\s*\((a\s?[.)].*?)[,/]?\s+(b\s?[.)].*)\)(.*\p{L}.*)/iu, ' ____$3 $1 $2'],
  // Circles to shade in front of a number, and the kind of the question behind it
  [/^(?:[o○◯]\s?){3,5}(?=[\s_]*\d)|^\(\w{4,}\)$/i, ''],
  [/(?<=^\d+\. )\((?:multiple|true|identif)[\w ]+\) /i, ''],
  [/^([A-DTFM])[ _]+(?=\d{1,3}[.)](?!\d))/, '__$1__ '],
  [/^(\d{1,3}[.)])\s*_+\s?([A-DTFMa-d])\s?_+\s+(?=\p{Lu}\p{L}* )/u, '__$2__ $1 '],
  // Two columns of a table: "d. 11", and in the next cell "3. What …"
  [/\t\s*(?=_*\s*\d{1,3}[.)](?!\d))(?<=^\W*[b-h][.)](?!\s*\d+[.)]\s).*)/gi, '\n'],
  // "A. 1:00 B. 2:30C. 3:00", "6. nurse ___11. garden" and "5. Rizal II. 1. True"
  [/(?=[B-Db-d][.)]\s)(?<=(?:^|\s)\(?[A-Ca-c][.)].*(?:[\d)%”]|°\p{Lu}|(?<!Ph)\p{Ll}(?=\p{Lu})))/gu, ' '],
  [/(?<=[^_\s])\s*(?=_{2,}\d{1,3}[.)])(?<=\d.*\p{L}.*)/gu, '\n'],
  [/\s+(?=(?:[IVX]+|[B-H])[.:]\s*1\s?[.)-](?!\d))(?<=\d\W.*)/g, '\n'],
  // Behind a statement, "Ice is cold. TRUE" or "(T)", or choices: "a. ice b. fire Answer: b"
  [/^(\W*\d+\W.+?)(?:(?<=\D[.!?]|\d{3}\.)[\s_–-]+|\s*\()(true|false|tama|mali)[_)]*$/i, '$1\nAnswer: $2'],
  [/(?<=^\W*\d+\W.*\p{L}{2}[.!?])\s*[([]?([TFM]|FACT|BLUFF|OPINION)[)\]]?$/u, '\nAnswer: $1'],
  [/\s+\(?(?=(?:correct |tamang )?(?:(?:answer|sagot)\s*:|ans\s*[:.]) *[^\s_])(?<=^\W*\w+[.)].*)/gi, '\n'],
];
/** Below "c. clock", a second "c." or "d pail" was meant as "d." Looked for twice, it also mends "b.", "b.", "c." */
const MISTYPED = /(?<=^([A-Ga-g]) ?[.)].*\n+)([B-Ha-h]) ?([.)]?),?\s+(\S.*)/gm;
function restoreLetter(line: string, above: string, mark: string, point: string, text: string): string {
  const next = String.fromCharCode(above.charCodeAt(0) + 1);
  return mark === next || (point && mark === above && !isAboutQuestions(text)) ? `${next}. ${text}` : line;
}
/** A question's number without its point, as in "3 He is"; but "3 Sons" can go on with what stands above. */
const WITHOUT_POINT =
  /^(_*\s*\d\d?),?\s+(?=\p{Lu})(?<=^(?:\p{L}+[.):].*|\d.*[.?_])\n+.+)(?!.*\n+[b-hB-H][.)])/gmu;
const NAME = /^\W*(?:name|pangalan|ngalan|directions?|panuto)\b/i;
const CONTACT = /^\W*(?:address|tel|telephone|phone|fax|e-?mail|website|facebook|school id)\b[^:]{0,20}:/i;

/** Whether a line goes on with the one above it, as PDFs cut them: "a. He was born in", "Manila.", "b. …" */
function isCut(line: string, last = '', next = ''): boolean {
  if ([/^$|^\W*(?:[a-h]|[ivx]+)\s?[.)]|\t/i, ITEM, ANSWER].some(mark => mark.test(line))) return false;
  const isOther = beginsPart(line) || isAboutQuestions(line) || NOTHING.test(line);
  const isFull = !isOther && /^(?:.{60,}[^.!?:]\n\W*\d+|[A-G].*[^.!?:]\n[B-H])[.)]/.test(`${last}\n${next}`);
  const goesOn = !!choiceLetter(last) && (isFull || ANSWER.test(next) || /^\W*[b-h]\s?[.)]/.test(next));
  return goesOn || /[^.!?:]\n(?:\p{Ll}|\d{4}\W?$)|(?<!\S)[A-Da-d][.)]\n/u.test(`${last.slice(-3)}\n${line}`);
}

/** The lines of a pasted text as somebody typed them: what a PDF repeats on each page and cuts is undone. */
export function typedLines(text: string): string[] {
  const known = (line: string) => FORMS.reduce((text, [from, to]) => text.replace(from, to), line.trim());
  // An empty cell in front of "3. b" tells its column.
  const tidy = tidyText(text.replace(/^(?=\t+\d)/gm, '_')).replace(/ {4,}/g, '   ');
  const marked = tidy.replace(/.+/g, known).replace(WITHOUT_POINT, '$1. ');
  const lines = marked.replace(MISTYPED, restoreLetter).replace(MISTYPED, restoreLetter).split('\n');
  // Not below a question or its choices. "B. 1. True" is a part of a key.
  const name = lines.findIndex(line => NAME.test(line) || /\?$|^\W*[bc]\s?[.)]\s*(?!\d+[.)])\S/i.test(line));
  const front = NAME.test(lines[name]) ? lines.slice(0, name) : [];
  const key = front.filter((_, at) => front.slice(0, at + 1).some(line => KEY_HEADING.test(line)));
  const first = lines.findIndex(line => ITEM.test(line) || KEY_HEADING.test(line) || beginsTest(line));
  // Above "Name:" can stand a table of specifications, but above "Directions:" also a text to read.
  const above = lines.slice(0, Math.max(first, key[0] || !beginsPart(lines.at(name)!) ? front.length : 0));
  const test = lines.filter(line => !line || !(CONTACT.test(line) || above.includes(line))).concat('', key);
  const whole: string[] = [];
  for (const [at, line] of test.entries())
    whole.push(isCut(line, whole.at(-1), test.slice(at + 1).find(Boolean)) ? `${whole.pop()} ${line}` : line);
  return whole;
}
