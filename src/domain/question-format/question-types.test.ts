/*
 * Guards the way from pasted text to questions and back. `readPage` tidies a text and hands it to
 * the format of its page type, `parsePage` keeps only the questions, `write` makes text of them
 * again, and `pagesWithText` uses that for pages which have none. The samples in `QUESTION_TYPES`
 * double as test data, so an edited sample is checked here too. Several cases compare two readings
 * with each other, which holds whatever fields a format sets.
 */
import { expect, test } from 'vitest';
import type { PageType, Question } from './question';
import { pagesWithText, parsePage, QUESTION_TYPES, readPage } from './question-types';

const types = Object.keys(QUESTION_TYPES) as PageType[];

test.each(types)('the %s sample reads without a complaint, also with the line ends of Windows', type => {
  const { sample } = QUESTION_TYPES[type];
  const questions = parsePage(type, sample);
  expect(questions.length).toBeGreaterThan(1);
  expect(readPage(type, sample).problems).toEqual([]);
  expect(parsePage(type, sample.replaceAll('\n', '\r\n'))).toEqual(questions);
});

/**
 * The numbers start at 7, the letters skip B and one item is itself "3.", so pairs must be found
 * by their labels and not by their position.
 */
const matchingPage = (answers: string) =>
  `MATCH: Match them\nin pairs.\nLEFT:\n7. one\n8. two\n9. 3.\nRIGHT:\nA. Ant\nC. Cat\nANSWERS:\n${answers}`;

test.each<[PageType, string]>([
  ...types.map((type): [PageType, string] => [type, QUESTION_TYPES[type].sample]),
  ['true-false', 'Q: 1\nA) False [correct]\nB) True\nQ: 2\nA) Yes\nB) No [correct]'],
  ['matching', matchingPage('7-C\n8-C\n9-A')],
  ['matching', matchingPage('9-C\n1-A\n8-A')],
  ['enumeration', 'ENUM: Name seas\nANSWERS:\n- -5\n* b, c'],
])('%s questions written as text read the same: %j', (type, text) => {
  const questions = parsePage(type, text);
  // Two empty lists are equal, so a text that reads as nothing could otherwise pass the round
  // trip.
  expect(questions).not.toEqual([]);
  // Questions are compared, not texts: "A) False [correct]" is read with True first and the mark
  // moved from 0 to 1 - 0 = 1, so it is written back in another order.
  expect(parsePage(type, QUESTION_TYPES[type].write(questions))).toEqual(questions);
});

test('questions pasted from Word keep their numbers out, and their answers can be typed', () => {
  const numbered = '____ 1.\tQ: One?\nA) x [correct]\nB) y\n\n2-3.) Q: Two?\nA) x\nB) y [correct]';
  expect(parsePage('multiple-choice', numbered).map(({ question }) => question)).toEqual(['One?', 'Two?']);
  expect(parsePage('identification', 'ID: Who?\vANSWER: Jose\u00a0Rizal')[0].answer).toBe('JOSE RIZAL');
  const indented = numbered.replace(/^.*Q:/gm, '\t Q:');
  expect(parsePage('multiple-choice', indented)).toEqual(parsePage('multiple-choice', numbered));
  const match = matchingPage('7-C\n8-A');
  expect(parsePage('matching', match.replace(/^/gm, '  '))).toEqual(parsePage('matching', match));
  // A page break in front of "ID:" would hide the keyword from a check of the line's first
  // letters.
  const pages = 'ID: Who?\nANSWER: Rizal\n\n\fID: When?\nANSWER: 1896';
  expect(parsePage('identification', pages).map(({ answer }) => answer)).toEqual(['RIZAL', '1896']);
  const invisible = '\ufeffID: Pho\u00adto?\n\u200bANSWER: Jo\u00adse\u200b  \u2003Rizal';
  expect(parsePage('identification', invisible)).toMatchObject([
    { question: 'Photo?', answer: 'JOSE RIZAL' },
  ]);
});

test('the title of a test is no lost question, but one without its keyword is', () => {
  const lines = (text: string) => readPage('identification', text).problems.map(({ line }) => line);
  const question = 'ID: Who?\nANSWER: Rizal';
  // Text above the first keyword counts as a title unless one of its lines looks like part of a
  // question. "Write the correct answer:" doesn't, because "answer:" must open the line.
  expect(lines(`Grade 6\nI. Write the answer.\n\n${question}`)).toEqual([]);
  expect(lines(`Total Points: 10\nWrite the correct answer:\n${question}`)).toEqual([]);
  expect(lines(`1. When?\nANSWER: 1896\n${question}`)).toEqual([1]);
  expect(lines(`- ID: When?\n- ANSWER: 1896\n${question}`)).toEqual([1]);
  // Without any keyword on the page there is no question for a title to stand above, so the first
  // line is reported.
  expect(lines('Grade 6\n1. When? 1896')).toEqual([1]);
});

test('the marks of bold text from a chat are no part of a question or an answer', () => {
  // In "1. **ID:**" the number stands before a keyword only once the stars are gone, so `tidyText`
  // must remove emphasis before numbers.
  const text =
    '**ID: Who?**\n**ANSWER:** **Rizal**\nID: 2 * 3 * 4 = _x_?\nANSWER: *Homo sapiens*\n1. **ID:** What is 2**3 in 2**3**2?\nANSWER: 8\nID: Is *x* or *y* longer?\nANSWER: x';
  expect(parsePage('identification', text)).toMatchObject([
    { question: 'Who?', answer: 'RIZAL' },
    { question: '2 * 3 * 4 = _x_?', answer: 'HOMO SAPIENS' },
    { question: 'What is 2**3 in 2**3**2?', answer: '8' },
    { question: 'Is x or y longer?', answer: 'X' },
  ]);
});

test('formulas from a chat read as students type them, and prices stay', () => {
  const text = String.raw`FILL: \( \frac{1}{2} + \frac{1}{4} \) = \_\_\_\_\_
ANSWER: $\frac{3}{4}$
FILL: $5 and $10 are _____.
ANSWER: $15`;
  // The line with prices holds "$" and takes the same way through the LaTeX decoding as the
  // formulas, but must come out unchanged.
  expect(parsePage('fill-blanks', text)).toMatchObject([
    { question: '1/2 + 1/4 = _____', answer: '3/4' },
    { question: '$5 and $10 are _____.', answer: '$15' },
  ]);
});

test('the lines and fences that a chat draws around questions are no answers', () => {
  const text =
    '```text\nENUM: Name two\nANSWERS:\n- --\n- ===\n\n---\nENUM: Name one\nANSWERS:\n- Sulu\n___\n```';
  const { questions, problems } = readPage('enumeration', text);
  // "Name two" gives two items that each carry the whole list, hence the repeated entry. "- --"
  // stays an answer because only a line made of nothing but the drawn signs is dropped.
  expect(questions.map(({ allValidAnswers }) => allValidAnswers)).toEqual([
    ['--', '==='],
    ['--', '==='],
    ['Sulu'],
  ]);
  expect(problems).toEqual([]);
});

test('pages without text get one that holds their questions', () => {
  const first = parsePage('matching', matchingPage('7-C\n8-A'));
  const second = parsePage('matching', QUESTION_TYPES.matching.sample);
  const choice = { type: 'multiple-choice', question: 'b?', options: ['x', 'y'], correctAnswer: 'B' };
  const pages = pagesWithText([
    { pageNumber: 4, type: 'essay', questionsText: 'ESSAY: a\nPOINTS: 1', questions: [] },
    {
      pageNumber: 5,
      type: 'multiple-choice',
      questionsText: '',
      questions: [choice as Question, ...first, ...second],
    },
  ]);
  // The page with mixed questions is split by type, and the numbers 4 and 5 give way to a count
  // from 1.
  expect(pages.map(({ pageNumber, type }) => [pageNumber, type])).toEqual([
    [1, 'essay'],
    [2, 'multiple-choice'],
    [3, 'matching'],
  ]);
  expect(pages[0].questionsText).toBe('ESSAY: a\nPOINTS: 1');
  expect(pages[1].questionsText).toBe('Q: b?\nA) x\nB) y [correct]');
  expect(parsePage('matching', pages[2].questionsText!)).toEqual([...first, ...second]);
});

test('an older enumeration, which holds its whole list, keeps answers with commas', () => {
  const question = { type: 'enumeration', question: 'Dates?', answers: ['June 12, 1898', 'July 4, 1946'] };
  const [page] = pagesWithText([{ pageNumber: 1, type: 'enumeration', questions: [question as Question] }]);
  // Each answer gets a line of its own, so the comma in "June 12, 1898" doesn't split it.
  expect(page.questionsText).toBe('ENUM: Dates?\nANSWERS:\n- June 12, 1898\n- July 4, 1946');
});
