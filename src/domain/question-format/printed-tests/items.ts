import { countAsked } from '../enumeration';
import { choiceLetter, cutChoices, cutColumns } from './choices';
import { beginsPart, isAboutQuestions, leftOver, notHowTo, readSection, taskOf } from './directions';

/** "1.", "1)", "(1)" or "1-2.", also as "__B__ 1.", but not "1896." or the sentences "(1) Ana reads. (2) She …" */
export const ITEM =
  /^(?!\(\d\d?\).*[.!?]\W* \(\d\d?\) )\*?(?:_+\s*(?:([^\s_][^_]{0,40}?)\s*_+\s*)?)?(?:(?:no\.|q)\s*)?\(?(?<mark>\d{1,3})(?:\s?[-–]\s?(\d{1,3}))?\s*(\.\)?|\)|:(?!\d))\s*(.*)$/i;
const ITEM_WITHIN = /(?<=^[\W_]*(?:\w__ )?\d.*\s)(?<![+=–-]\s)(\d{1,3})[.)]+(?!\d)[ \t]*(?=\S)/gm;
export const ANSWER =
  /^\W*(?:(?:correct|right|tamang|ang)\s+)*(?:answer(?:\s*key)?|ans|sagot|tubag|sungbat|key)(?:\s+(?:is|ay))?\s*[:.=–-]+\s*(?:\d+ ?[-–] ?\d+[.):]+\s*)?(\S.*)$/i;
/** Lines without a text of their own: pictures leave the letters of choices. An explanation may tell the answer. */
export const NOTHING =
  /^_*$|^(?:true|false|tama|mali)$|^(?:\W*[a-h][.)])+$|^\W*(?:answer|ans|sagot)[\W_]*$|^\W*(?:explanation|rationale|paliwanag)\b|^page\W+\d+$/i;
/** A line that the reader puts above each part of a test */
const PART = '§';

/** "4-6." has a `count` of 3, `sign` follows it, `below` is what questions below need. */
function readNumbered(line: string) {
  const [, answer = '', from, to = from, sign, question] = ITEM.exec(line) ?? [];
  const [choices, below]: string[][] = [[], []];
  const count = Number(to) - Number(from) + 1;
  return { number: Number(from), count, sign, question, choices, answer, below };
}
export type Item = ReturnType<typeof readNumbered> & ReturnType<typeof readSection>;

/** Cuts a test into its numbered questions. A list of choices can stand above some of them. */
export function readItems(text: string[]): Item[] {
  const blocks = [''];
  for (const line of cutColumns(text.join('\n'), ITEM, ITEM_WITHIN)) {
    const own = blocks.at(-1)!;
    // "B. Use the oven" is a choice, but not below another B, nor below "a."
    const isAgain = /^[A-H][.)]/.test(line) && (own.includes(line.slice(0, 2)) || /^\W*a\W/m.test(own));
    const isRow = /(?: B|^C)[.)].* [CD][.)]/m.test(own);
    const isLettered = isAgain && (isRow || isAboutQuestions(line) || beginsPart(line.slice(3)));
    // Statements within a question begin with I, so it has no "IV." without one.
    const isPart = isLettered || (beginsPart(line) && !/\bI[.:)]/.test(own + line));
    // A second "c." was meant as "d."
    const isSlip = /^([A-Ga-g] ?[.)]).*\n\1.*$(?!\n)/m.test(`${own}\n${line}`);
    const meant = isSlip ? String.fromCharCode(line.charCodeAt(0) + 1) + line.slice(1) : line;
    if (isPart) blocks.push(PART);
    blocks.push(isPart || ITEM.test(line) || /^A[.)]/.test(line) ? line : `${blocks.pop()}\n${meant}`);
  }
  const lines = blocks.flatMap(cutChoices);
  let items: Item[] = [];
  for (const [at, line] of lines.entries()) {
    const { number, sign, question } = readNumbered(line);
    const item = items.at(-1);
    const letters = [undefined, ...(item?.choices ?? []).map(choiceLetter)];
    // "A. Cats fly. B. Dogs bark. Which is true?" can come before choices with small letters.
    const isFirst = !letters[1] || (/^\W*A/.test(item!.choices[0]) && /^\W*a/.test(line));
    const next = choiceLetter(lines.slice(at + 1).find(Boolean) ?? '') ?? '';
    const isListed = item?.section.hasChoices === true && items.at(-2)?.section === item.section;
    const isStatement = !!item?.section.truths && /[.?!]\W*$/.test(item.question);
    /** Whether the next number begins a question, even in "2.5 + 3 = ?". Otherwise it can stand within the last one. */
    const isStarted = !item || !!(item.choices[0] || item.answer || item.below[0]) || isStatement;
    // "1. Rinse." and "2. Wash." above "a. 2-1" are steps within the question.
    const isStep = /^(?:\W*\d.*\n+)+\W*a\W+\d(?:[-–, ]+\d){2}/i.test(lines.slice(at, at + 9).join('\n'));
    // Below "List three gases." stand only numbers.
    const isBlank = number && !isStarted && /^_*$/.test(item.question + question);
    if (isBlank && item.count < countAsked(taskOf(item.section))) item.count++;
    else if (number && (isStarted || (sign === item.sign && !isStep && !/^[\W_]*\d+\.\d/.test(line)))) {
      // A list of rules ("1. Read each question carefully.") is no part of the test, nor one without directions.
      const isRule = (one: Item) => / .* /.test(one.question) && !notHowTo(one.question);
      const isAnew = number === 1 && !items.some(one => one.choices[0] || one.answer);
      if (isAnew && (items.some(isRule) || (!isStarted && !item.section.texts[0]))) items = [];
      // "Convert." below "2. 0.6 × 0.3" may be about the questions that follow. It stands in both.
      const isPhrase = /^\W*\d.*[^.?!]\n\p{Lu}.*\p{Ll}[.:]$/u.test(`${lines[at - 2]}\n${lines[at - 1]}`);
      const above = isPhrase && !isStarted ? [lines[at - 1]] : (items.at(-1)?.below ?? lines.slice(0, at));
      items.push({ ...readNumbered(line), ...readSection(above, number, items.at(-1)?.section) });
    } else if (!item || NOTHING.test(line)) continue;
    else if (choiceLetter(line) === 'A' && next > 'A' && isFirst && !isListed && !item.below.includes(PART)) {
      item.question = [item.question, ...item.choices, ...item.below].join(' ').trim();
      [item.choices, item.below, item.section.hasChoices] = [[line], [], 'own'];
    } else if (!item.answer && ANSWER.test(line)) item.answer = ANSWER.exec(line)![1];
    else if (letters[1] && !item.below[0] && !letters.includes(choiceLetter(line))) item.choices.push(line);
    else if (isStarted || (!number && (!lines[at - 1] || /^[A-H][.)]/.test(line) || isAboutQuestions(line))))
      item.below.push(line);
    else item.question = `${item.question} ${line}`.trim();
  }
  // Many tests end with a saying.
  items.at(-1)?.others.push(...leftOver(items.at(-1)!.below).filter(line => !/^[“"].*[”"]$/.test(line)));
  return items;
}
