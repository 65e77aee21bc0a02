import { choiceLetter } from './choices';
import { beginsPart, beginsTest, isAboutQuestions } from './directions';
import { ANSWER, ITEM } from './items';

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
export const NAME = /^\W*(?:name|pangalan|ngalan)\b/i;
const CONTACT = /^\W*(?:address|tel|phone|fax|e-?mail|website|facebook|school id)\b[^:]{0,20}:/i;

/** Whether a line goes on with the one above it, as PDFs cut them: "a. He was born in", "Manila.", "b. …" */
function isCut(line: string, last: string, next: string): boolean {
  if (/^$|^\W*(?:[a-h]|[ivx]+)\s?[.)]/i.test(line) || ITEM.test(line) || ANSWER.test(line) || /\t/.test(last + line)) return false;
  const letter = choiceLetter(last);
  const isWithin = letter && (ANSWER.test(next) || /^\W*[b-h]\s?[.)]/.test(next));
  const isOpen = /^\p{Ll}/u.test(line) || (letter && last.length > 50 && !beginsPart(line) && !isAboutQuestions(line));
  return !!isWithin || /\s[a-d][.)]$/i.test(last) || (isOpen && /[^.!?:]$/.test(last));
}

/** The lines of a pasted test as somebody typed them. What a PDF repeats on each page and cuts is undone here. */
export function typedLines(text: string): string[] {
  const lines = text.split('\n').flatMap(inKnownForm);
  const table = lines.findIndex(line => SPECIFICATIONS.test(line));
  const name = lines.findIndex((line, at) => at > table && NAME.test(line));
  if (table >= 0 && name > 0) lines.splice(table, name - table);
  const heading = lines.slice(0, lines.findIndex(line => ITEM.test(line) || beginsTest(line))).filter(Boolean);
  const own = lines.filter((line, at) => !CONTACT.test(line) && !(heading.includes(line) && lines.indexOf(line) < at));
  return own.reduce<string[]>((whole, line, at) => {
    const last = whole.at(-1) ?? '';
    whole.push(isCut(line, last, own[at + 1] ?? '') ? `${whole.pop()} ${line}` : line);
    return whole;
  }, []);
}
