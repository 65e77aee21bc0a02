import { KEY_HEADING } from './answer-key';
import { choiceLetter } from './choices';
import { beginsPart, beginsTest, isAboutQuestions } from './directions';
import { ANSWER, ITEM, NOTHING } from './items';

/** What PDFs, Word and chats write in many forms, and the one that the reader knows */
const FORMS: [RegExp, string][] = [
  [/^#{2,}\s+/, ''],
  [/^(?:question|item|tanong)\s*(?:no\.?|#)?\s*(\d{1,3})(?:\s*[.:)]\s*|$)/i, '$1. '],
  [/^(\d+\. )\((?:multiple choice|true or false|identification)\) /i, '$1'],
  // "The boys (a. is  b. are) noisy."
  [/\((a\s?[.)].*?)[,/]?\s+(b\s?[.)].*)\)\W*$/i, '$1 $2'],
  [/\s*_*\s*\((a\s?[.)].*?)[,/]?\s+(b\s?[.)].*)\)(.*)/i, ' ____$3 $1 $2'],
  [/^(?:[-•·]\s+)?(?:[☐□]|\[ ?\])\s*|^[-•·]\s+(?=\(?[a-h][.)])/i, ''],
  // Circles to shade, or the answer, in front of a number
  [/^(?:[oO○◯]\s?){3,5}(?=[\s_]*\d)/, ''],
  [/^([A-D])[ _]+(?=\d{1,3}[.)])/, '__$1__ '],
  // "A. 1:00 B. 2:30C. 3:00" and "6. nurse ___11. garden"
  [/(?<=(?:^|\s)\(?[A-Ca-c][.)].*(?:\d|(?<!Ph)\p{Ll}(?=\p{Lu})))(?=[B-Db-d][.)]\s)/gu, ' '],
  [/^(.*\d.*\p{L}.*?)\s*(?=_{2,}\d{1,3}[.)])/u, '$1\n'],
];
/** Right after a statement: "The sun is a star. TRUE" or "(Tama)" */
const SAID = /(?<!(?:\d|\b[a-h])[.)]*)(?:(?<=[.!?])\s+|\s*\()(true|false|tama|mali)\)?$/i;
/** Not "Choose the correct answer. Ana …" */
const ANSWER_BEHIND = /\s+\(?(?=(?:(?:correct |tamang )?(?:answer|sagot)\s*:|ans\s*[:.]) *[^\s_])/gi;

function inKnownForm(raw: string): string[] {
  const line = FORMS.reduce((text, [form, known]) => text.replace(form, known), raw.trim());
  const isItem = /^\W*(?:\d+|[a-h])[.)]/i.test(line);
  return (isItem ? line.replace(SAID, ' Answer: $1').replace(ANSWER_BEHIND, '\n') : line).split('\n');
}

/** It can stand in front of a test, for the school head. */
const SPECIFICATIONS = /\b(?:table|tala\p{L}*) (?:of|ng) \p{L}*(?:spec|spes)/iu;
/** Where it begins for students */
export const NAME = /^\W*(?:name|pangalan|ngalan|directions?|panuto)\b/i;
const CONTACT = /^\W*(?:address|tel|telephone|phone|fax|e-?mail|website|facebook|school id)\b[^:]{0,20}:/i;

/** Whether a line goes on with the one above it, as PDFs cut them: "a. He was born in", "Manila.", "b. …" */
function isCut(line: string, last: string, next: string): boolean {
  const isMarked = [/^$|^\W*(?:[a-h]|[ivx]+)\s?[.)]|\t/i, ITEM, ANSWER].some(mark => mark.test(line));
  if (isMarked || /\t/.test(last)) return false;
  const isOpen = /[^.!?:]$/.test(last);
  const isOther = beginsPart(line) || isAboutQuestions(line) || NOTHING.test(line);
  const isFull = isOpen && last.length > 60 && !isOther;
  const goesOn =
    ANSWER.test(next) || /^\W*[b-h]\s?[.)]/.test(next) || (isFull && /^\W*(?:\d+|[B-H])[.)]/.test(next));
  return (isOpen && /^\p{Ll}/u.test(line)) || /\s[a-d][.)]$/i.test(last) || (goesOn && !!choiceLetter(last));
}

/** The lines of a pasted text as somebody typed them: what a PDF repeats on each page and cuts is undone. */
export function typedLines(text: string): string[] {
  const lines = text.split('\n').flatMap(inKnownForm);
  const isKey = (line: string) => KEY_HEADING.test(line);
  const name = lines.findIndex(line => NAME.test(line));
  const first = lines.findIndex(line => ITEM.test(line) || beginsTest(line));
  const above = lines.slice(0, Math.max(name, first, 0));
  const heading = above.filter(line => line && !beginsTest(line) && !isKey(line));
  // A table of specifications, or the key, can stand in front of a test.
  const front = above.slice(0, Math.max(name, 0));
  const hasList = front.some(line => SPECIFICATIONS.test(line) || isKey(line));
  const test = lines.slice(hasList ? name : 0).filter(line => !CONTACT.test(line) && !heading.includes(line));
  if (front.some(isKey)) test.push('', ...front.slice(front.findIndex(isKey)));
  const whole: string[] = [];
  for (const [at, line] of test.entries()) {
    const next = test.slice(at + 1).find(Boolean) ?? '';
    whole.push(isCut(line, whole.at(-1) ?? '', next) ? `${whole.pop()} ${line}` : line);
  }
  return whole;
}
