/*
 * Turns a page of matching groups into one question for each answered left item, and such
 * questions back into a page. For reading, the page is cut at its "MATCH:" lines, each group is
 * cut into parts, and items and answers are joined by the number typed in front of them. For
 * writing, questions are gathered by group again, and the typed numbers are recovered from the
 * answer key that each item carries. Older records that hold a whole group in one question go
 * through the same group writer.
 */
import { groupBy } from '../basics/group-by';
import { gradeQuestion } from '../results/grading-rules';
import type { PageFormat } from './page-format';
import type { MatchingChoice, Question } from './question';
import { collectProblems, type Line, oneLine, type Reading } from './reading';

/** A part runs from the first place where its word stands to the next part's word. */
const PARTS = {
  instruction: /MATCH:\s*(.+?)(?=LEFT:|$)/is,
  left: /LEFT:\s*(.+?)(?=RIGHT:|$)/is,
  right: /RIGHT:\s*(.+?)(?=ANSWERS:|$)/is,
  answers: /ANSWERS:\s*(.+)$/is,
};

type Problems = ReturnType<typeof collectProblems>;

/**
 * Gives the lines of a part that are not blank, with their numbers on the page. They are not
 * trimmed one by one, so a choice with blanks in front can be told from a proper one.
 */
function linesOf(page: string, part: RegExp, { report }: Problems): Line[] {
  const found = part.exec(page);
  if (!found) return [];
  const lineNumberAt = (position: number) => page.slice(0, position).split('\n').length;

  // On the first line `lastIndexOf` gives -1, which makes the start 0.
  const lineStart = page.lastIndexOf('\n', found.index) + 1;
  // Other text in front of the word means that it stands within a sentence, as in "those on the
  // left: now". The part is still read from there, so the report explains what follows from it.
  if (page.slice(lineStart, found.index).trim()) {
    const [text] = page.slice(lineStart).split('\n');
    const word = found[0].slice(0, found[0].indexOf(':') + 1);
    report(`"${word}" begins a part of the page. Use another word in this line.`, {
      number: lineNumberAt(lineStart),
      text: text.trim(),
    });
  }
  const first = lineNumberAt(found.index + found[0].length - found[1].length);
  const lines = found[1].trim().split('\n');
  // Numbers are given before blank lines are dropped; the other way round, each line after a gap
  // would get too low a number.
  return lines.map((text, index) => ({ number: first + index, text })).filter(line => line.text.trim());
}

/**
 * Most slips only add a report and reading goes on. `refuse` is for a group that cannot give
 * questions at all: it points at the first line with text and keeps the reports made before it.
 */
function readGroup(page: string): Reading {
  const problems = collectProblems();
  const { report, sorted } = problems;
  const opening = page.split('\n').findIndex(line => line.trim());
  if (opening < 0) return { questions: [], problems: [] };
  const refuse = (expected: string): Reading => {
    report(expected, { number: opening + 1, text: page.split('\n')[opening].trim() });
    return { questions: [], problems: sorted() };
  };
  if (!/^\s*MATCH:/i.test(page)) return refuse('Begin the page with "MATCH:" and the instructions.');

  const left = linesOf(page, PARTS.left, problems).map((line, index) => {
    // Printed tests have a line for the letter in front.
    const text = line.text.trim().replace(/^_+\s*(?=Q?\d+\.)/i, '');
    // "Q11. one" gives number "11" and text "one". A line without a number takes its place in the
    // list, and "5." alone keeps "5." as its text. Numbers stay strings, so "01" and "1" do not
    // meet.
    const [, number, rest] = /^Q?(\d+)\.\)?\s*(.*)$/i.exec(text) ?? [];
    return { line, number: number ?? String(index + 1), text: rest || text };
  });
  // Both items stay in the list. Answers are looked up by number, so they share one.
  left.forEach(({ line, number }, index) => {
    if (left.findIndex(item => item.number === number) === index) return;
    report('An item above has this number too, so both have the same answer.', line);
  });

  const rightItems: MatchingChoice[] = [];
  for (const line of linesOf(page, PARTS.right, problems)) {
    const [, letter, choice] = /^([A-Z])\.\)?\s*(.+)$/i.exec(line.text) ?? [];
    if (letter) {
      if (rightItems.some(item => item.letter === letter.toUpperCase()))
        report('A choice above has this letter too.', line);
      rightItems.push({ letter: letter.toUpperCase(), text: choice.trim() });
    } else report('Choices look like "A. Text", without blanks in front.', line);
  }

  // Keyed by the number as typed, not by the item's place. An answer whose number or letter is
  // unknown is reported but stays in here.
  const allAnswers: Record<string, string> = {};
  for (const line of linesOf(page, PARTS.answers, problems)) {
    const answer = line.text.trim();
    const [, number, letter] = /^(\d+)[-–—]([A-Z])$/i.exec(answer) ?? [];
    // The answers run to the end of the group, so a further "LEFT:" without "MATCH:" turns up
    // among them. Without the break, its answers would overwrite those above.
    if (/^(LEFT|RIGHT|ANSWERS):/i.test(answer)) {
      report('Begin another group with "MATCH:" and its instructions. This one is not read.', line);
      break;
    }
    if (number) {
      // This must come before the assignment, which would make every number look repeated. The
      // last answer counts: "1-A" and then "1-C" give C.
      if (number in allAnswers) report('This number has an answer above. Only this one counts.', line);
      allAnswers[number] = letter.toUpperCase();
      if (!left.some(item => item.number === number)) report(`No item below "LEFT:" has this number.`, line);
      if (!rightItems.some(item => item.letter === allAnswers[number])) {
        report('No choice below "RIGHT:" has this letter.', line);
      }
    } else if (/^Q?\d+\W*[A-Z](?![A-Z])/i.test(answer)) {
      // Near misses such as "1 - B" or "Q1. B" come here. A remark such as "10 points each" does
      // not, because a second letter follows the first, and is passed over.
      report('Answers look like "1-B": a number, a dash and a letter, without blanks.', line);
    }
  }

  if (!left.length) return refuse('Write the numbered items below a line "LEFT:".');
  if (!rightItems.length) return refuse('Write the lettered choices below a line "RIGHT:".');
  if (!Object.keys(allAnswers).length)
    return refuse('Write the answers below a line "ANSWERS:", such as "1-B".');

  const question = PARTS.instruction.exec(page)?.[1].trim() ?? '';
  const allLeftItems = left.map(item => item.text);
  const questions: Question[] = [];
  // The index counts unanswered items too. If only the second of two items has an answer, its
  // question has `pairIndex` 1 and `totalPairs` 2.
  left.forEach(({ line, number, text: leftItem }, pairIndex) => {
    const correctAnswer = allAnswers[number];
    if (!correctAnswer) {
      report(`This item has no answer. Add "${number}-" and its letter below "ANSWERS:".`, line);
      return;
    }
    // The questions of a group share the same `rightItems`, `allLeftItems` and `allAnswers`
    // objects, so a change made through one shows in all.
    questions.push({
      type: 'matching-item',
      question,
      leftItem,
      rightItems,
      correctAnswer,
      pairIndex,
      totalPairs: left.length,
      allLeftItems,
      allAnswers,
    });
  });
  return { questions, problems: sorted() };
}

/** The texts of a page's groups. Each begins with a "MATCH:" line and stays on its lines of the page. */
function groupTexts(page: string): string[] {
  const lines = page.split('\n');
  // The first "MATCH:" is left out because the first group begins at the top of the page. Text
  // above it thus stays in that group, which is then refused, and a page without "MATCH:" is one
  // group.
  const [, ...further] = lines.flatMap((line, index) => (/^\s*MATCH:/i.test(line) ? [index] : []));
  const starts = [0, ...further];
  // The line breaks in front stand for the lines above: a group that begins at index 15 gets 15 of
  // them, so its first line counts as 16. The last group has no next start, and `slice` runs to
  // the end.
  return starts.map((start, index) => '\n'.repeat(start) + lines.slice(start, starts[index + 1]).join('\n'));
}

function read(text: string): Reading {
  const groups = groupTexts(String(text ?? '')).map(readGroup);
  return {
    questions: groups.flatMap(({ questions }) => questions),
    problems: groups.flatMap(({ problems }) => problems),
  };
}

/** `letters` has one place for each item on the left; `key` the letters by number, where numbers are known. */
function writeGroup(
  instruction: string,
  left: string[],
  right: MatchingChoice[],
  letters: unknown[],
  key: Record<string, string> = {},
): string {
  // A copy, since `key` belongs to the question and new numbers are added below.
  const answers = { ...key };
  const unused = new Set(Object.keys(key));
  // Items know their place and letter but not their typed number, so a number with the same letter
  // is looked up: with key { 11: 'B', 26: 'C' }, letters B and C give 11 and 26. Unused numbers go
  // first, so two items with the same letter get one each. Once they run out, a number is used
  // again, as for items that shared one.
  const numbers = left.map((_, index) => {
    const letter = letters[index];
    const fits = (number: string) => key[number] === letter;
    const known = [...unused].find(fits) ?? Object.keys(key).find(fits);
    if (known) {
      unused.delete(known);
      return known;
    }
    let number = index + 1;
    // An item without a known number must not take one from the key, or it would gain another
    // item's answer on the next reading.
    while (number in answers) number++;
    if (letter) answers[number] = String(letter);
    return number;
  });
  return [
    `MATCH: ${instruction}`,
    '',
    'LEFT:',
    ...left.map((text, index) => `${numbers[index]}. ${oneLine(text)}`),
    '',
    'RIGHT:',
    ...right.map(({ letter, text }) => `${letter}. ${oneLine(text)}`),
    '',
    'ANSWERS:',
    ...Object.entries(answers).map(([number, letter]) => `${number}-${letter}`),
  ].join('\n');
}

/** Older records hold one question for the whole group, keyed by letters or by the matching texts themselves. */
function writeGrouped(question: Question): string {
  const instruction = question.question || 'Match the following terms with their correct descriptions';
  if (question.leftItems?.length) {
    // Grading an empty answer is done only for `correct`, which lists the right letters as one
    // text. "B, A" becomes one letter for each left item.
    const letters = gradeQuestion({ ...question, type: 'matching' }, '').correct.split(', ');
    return writeGroup(instruction, question.leftItems.map(String), question.rightItems ?? [], letters);
  }
  const pairs = (Array.isArray(question.pairs) ? question.pairs : []) as Record<string, unknown>[];
  const texts = pairs.map(({ answer, match, right }) => oneLine(answer ?? match ?? right));
  // Equal texts become one choice with one letter. For the texts Bee and Ant, the sorted choices
  // are A. Ant and B. Bee, so the items get B and A.
  const choices = [...new Set(texts)].sort();
  const letterOf = (text: string) => String.fromCharCode(65 + choices.indexOf(text));
  const right = choices.map(text => ({ letter: letterOf(text), text }));
  return writeGroup(
    instruction,
    pairs.map(pair => String(pair.left ?? '')),
    right,
    texts.map(letterOf),
  );
}

function writeItems(questions: Question[]): string {
  const [first] = questions;
  if (first.leftItem === undefined) return writeGrouped(first);
  // The stored list also has the items without an answer, so they are written too and the others
  // keep their places. Their letter is undefined, and no answer line is added for them.
  const left = first.allLeftItems ?? questions.map(item => item.leftItem ?? '');
  const letters = left.map((_, index) => questions.find(item => item.pairIndex === index)?.correctAnswer);
  return writeGroup(first.question, left, first.rightItems ?? [], letters, first.allAnswers);
}

/**
 * Items belong together when instruction and left list are equal. The JSON text compares them by
 * content, where two arrays would differ even with equal items. An older record is its own key and
 * so stays alone.
 */
const groupOf = (question: Question) =>
  question.leftItem === undefined ? question : JSON.stringify([question.question, question.allLeftItems]);

const write = (questions: Question[]): string =>
  [...groupBy(questions, groupOf).values()].map(writeItems).join('\n\n');

/**
 * The note has to stay behind the answers: lines there that do not look like an answer are passed
 * over, while below "RIGHT:" each would be reported.
 */
const sample = `MATCH: Match each web technology with its description.

LEFT:
1. HTML
2. CSS
3. JavaScript
4. SQL

RIGHT:
A. Styles the look of a web page
B. Gives a web page its structure
C. Makes a web page react to its visitors
D. Reads and changes the data of a database

ANSWERS:
1-B
2-A
3-C
4-D

NOTE:
• LEFT items may carry any numbers, such as 1-4, 26-30 or Q11-Q14
• Use the same numbers in ANSWERS as in LEFT
• A hyphen (-), an en dash (–) or an em dash (—) may join number and letter
• The quiz numbers the items continuously, whatever numbers you type`;

export const matching: PageFormat = {
  heading: 'Matching Type Questions',
  input: 'matching-questions-input',
  keyword: 'MATCH:',
  sample,
  placeholder: ` REQUIRED FORMAT - Copy this example:\n\n${sample}`,
  rules: [
    { text: '"MATCH:" starts the question with its instructions' },
    { text: '"LEFT:" items carry numbers such as "1.", "26." or "Q11.", one per line' },
    { text: '"RIGHT:" holds the lettered options "A.", "B.", and so on' },
    { text: '"ANSWERS:" pairs them by the LEFT numbers, such as "1-B" or "26-C"' },
    { caption: '🔢 Any numbers', text: 'LEFT items may use any numbers: 1-4, 26-30, Q11-Q14' },
    { caption: '🔗 Same numbers', text: 'the answers must use the same numbers as the LEFT items' },
    {
      caption: '➖ Any dash',
      text: 'a hyphen (-), an en dash (–) or an em dash (—) may join number and letter',
    },
    { caption: '📊 Continuous numbering', text: 'the quiz numbers the items on, whatever numbers you type' },
    { caption: '📝 Answer boxes', text: 'students see one numbered box for each LEFT item' },
    { caption: '✅ Points', text: 'each match is worth 1 point: 5 LEFT items give 5 points' },
  ],
  read,
  write,
};
