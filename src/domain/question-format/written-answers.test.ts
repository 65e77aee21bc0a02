/*
 * Feeds text straight to the `read` of the four formats whose answers are written out, without the
 * tidying that a whole page gets first. One part of the cases pins down which questions, answers
 * and counts come out, the other which lines are reported to the teacher. Line numbers count from
 * 1 and include the line with the keyword and empty lines. Many cases come in pairs, a text that
 * must be reported or stripped and a similar one that must not, so a loosened pattern tends to
 * break its counterpart.
 */
import { expect, test } from 'vitest';
import { enumeration } from './enumeration';
import { essay } from './essay';
import { fillBlanks } from './fill-blanks';
import { identification } from './identification';

// Identification keys come out in upper case, those of blanks as written. A blank of four
// underscores is too short, and points must be a plain number above 0. A question that is refused
// doesn't take the next one with it: "When?" is still read after "Who?" is dropped.
test.each([
  [identification, 'ID: Who?\n\n answer: Rizal / Pepe\nmore', [['Who?', 'RIZAL / PEPE']]],
  [identification, 'ID: Who?\nANSWERS: Rizal\nID: When?\nANSWER: 1896', [['When?', '1896']]],
  [identification, 'ID: Who?', []],
  [fillBlanks, 'FILL: Jose ______ wrote it.\nANSWER: Rizal', [['Jose ______ wrote it.', 'Rizal']]],
  [fillBlanks, 'FILL: Jose ____ wrote it.\nANSWER: Rizal', []],
  [essay, 'ESSAY: Why? (Minimum 100 words)\npoints:15', [['Why? (Minimum 100 words)', 15]]],
  [essay, 'ESSAY: Why?\nPOINTS: 0\nESSAY: How?\nPOINTS: 5 points', []],
])('$label: %j', (format, text, expected) => {
  const { questions, problems } = format.read(text);
  // Essays have no answer, so their points take its place in the comparison.
  expect(questions.map(({ question, answer, points }) => [question, answer ?? points])).toEqual(expected);
  // A text that yields no question must say why, or the teacher would see an empty page without a
  // reason.
  if (!expected.length) expect(problems).not.toEqual([]);
});

/** How many items, the required answers and the others. */
const lists = (text: string) =>
  enumeration.read(text).questions.map(item => {
    // The required answers stand first in the full list, the others behind them.
    expect(item.allValidAnswers).toEqual([...item.correctAnswers!, ...item.additionalAnswers!]);
    // Arrays print with commas between their entries, so "0/2 a,b|c" is the first of two items,
    // with a and b required and c accepted as well.
    return `${item.itemIndex}/${item.totalItems} ${item.correctAnswers}|${item.additionalAnswers}`;
  });

// The number in the question sets how many items there are, even if fewer answers follow: "List 2
// colors" with one answer still gives two. Without a usable number, there is one item for each
// answer. Years, ordinals, points and the question's own number are passed over, but "Grade 1:
// list 2 colors" takes the 1, because the first number left wins.
test.each([
  ['as many as asked for', 'List 2 colors', '- a\n-b\n• c', ['0/2 a,b|c', '1/2 a,b|c']],
  ['every answer without a count', 'List colors of the 3rd flag', '* a\n2) b', ['0/2 a,b|', '1/2 a,b|']],
  ['the number of the question does not count', '1. List 2 colors', '- a\n- b', ['0/2 a,b|', '1/2 a,b|']],
  ['nor do those of its items', '11-12. List colors', '11. a\n12. b', ['0/2 a,b|', '1/2 a,b|']],
  ['a year before the count', 'Of 1987: list 1 color', '- a\n- b', ['0/1 a|b']],
  ['points are no count', '(1 point each) Colors', '- a\n- b', ['0/2 a,b|', '1/2 a,b|']],
  ['nor are they in front of it', '5 points. List 2 colors', '- a\n- b', ['0/2 a,b|', '1/2 a,b|']],
  ['or for each item', 'Colors, 1 point per item', '- a\n- b', ['0/2 a,b|', '1/2 a,b|']],
  ['nor are they behind the question', 'Colors, 1 pt.', '- a\n- b', ['0/2 a,b|', '1/2 a,b|']],
  ['members of the PTA are no points', 'Name 1 PTA officer', '- a\n- b', ['0/1 a|b']],
  ['points can be asked for', 'Give 1 point of the speech', '- a\n- b', ['0/1 a|b']],
  ['the first number counts', 'Grade 1: list 2 colors', '1. a\nb', ['0/1 a|b']],
  ['more boxes than answers', 'List 2 colors', '- a', ['0/2 a|', '1/2 a|']],
  ['a year is no count', 'Heroes of 1896', '- a', ['0/1 a|']],
  ['nor is an ordinal', 'Heroes of the ika-1 republika', '- a\n- b', ['0/2 a,b|', '1/2 a,b|']],
  ['no answers', 'List 2 colors', '-', []],
])('enumeration, %s', (_, question, answers, expected) => {
  expect(lists(`ENUM: ${question}\nANSWERS:\n${answers}`)).toEqual(expected);
});

// A mark is removed only where it can't belong to the answer. "o Sulu" loses its bullet while "o
// negative" keeps its letter; "I., II., III." number a list while "I. Newton" and "V. Luna" are
// initials; "6 - Sulu" is numbered while "6 - 4" is a sum. At most one mark goes, so "- -5" leaves
// "-5".
test.each([
  [
    'ü Sulu|ü\tBohol|Ø\tSibuyan|§ Celebes|● Samar|✓ Visayan|➢ Luzon|\uf0b7\tMoro',
    'Sulu|Bohol|Sibuyan|Celebes|Samar|Visayan|Luzon|Moro',
  ],
  ['o Sulu|o\tBohol|– Samar|·\tMoro', 'Sulu|Bohol|Samar|Moro'],
  ['a positive|o negative', 'a positive|o negative'],
  ['a. Sulu|b) Bohol|c.Samar|d.) Moro', 'Sulu|Bohol|Samar|Moro'],
  ['1.) Sulu|2.)Bohol|(3) Moro', 'Sulu|Bohol|Moro'],
  ['●Sulu|⁃ Bohol|⦁ Moro|→ Samar|✔️ Luzon|1️⃣ Visayan', 'Sulu|Bohol|Moro|Samar|Luzon|Visayan'],
  ['1 - Sulu|2: Bohol|3 – Moro|NOTE: any order', 'Sulu|Bohol|Moro'],
  ['I. Sulu|II. Bohol|III.Moro', 'Sulu|Bohol|Moro'],
  ['6 - Sulu|7 - Bohol|also Moro', 'Sulu|Bohol|also Moro'],
  ['6 - 4|7 - 5', '6 - 4|7 - 5'],
  ['3 : 4|4 : 5', '3 : 4|4 : 5'],
  ['(2)(6)|(3)(4)', '(2)(6)|(3)(4)'],
  ['1896 - Sulu|1897 - Bohol', '1896 - Sulu|1897 - Bohol'],
  ['(a) Sulu|(b) Bohol', 'Sulu|Bohol'],
  ['1-propanol|2-propanol', '1-propanol|2-propanol'],
  ['a-flat|b-flat', 'a-flat|b-flat'],
  ['1:2|2:4', '1:2|2:4'],
  ['I. Newton|V. Luna', 'I. Newton|V. Luna'],
  ['A. Mabini|E. coli|e. coli|a.m.', 'A. Mabini|E. coli|e. coli|a.m.'],
  ['3.14|-5|1. 7|2.Pi', '3.14|-5|7|Pi'],
  ['- 3.14|- -5|-Pi', '3.14|-5|Pi'],
  ['mag-|-in|- an', 'mag-|-in|an'],
  ['- Jose  Rizal|-|- Luna|NOTE: any order', 'Jose Rizal|Luna'],
])('what marks the line of an enumeration is no part of the answer: %j', (lines, answers) => {
  const text = `ENUM: Name them\nANSWERS:\n${lines.replaceAll('|', '\n')}`;
  // The first item is enough, since each one carries the full list.
  expect(enumeration.read(text).questions[0].allValidAnswers?.join('|')).toBe(answers);
});

test('enumeration tells what is read otherwise than meant', () => {
  const text =
    'ENUM: List 3 colors\nANSWERS: red\n- blue\n\nENUM: Name seas\nANSWER:\n- Sulu\nNOTE: any order';
  expect(enumeration.read(text).problems.map(({ line }) => line)).toEqual([1, 2]);
  expect(enumeration.read('ENUM: List 3 colors\n- blue').problems).toHaveLength(1);
  const chat = 'ENUM: Name seas\nANSWERS:\n- Sulu\n- Celebes\n\nWould you like more?';
  expect(enumeration.read(chat).problems.map(({ line }) => line)).toEqual([6]);
  // Each of these lists can be read in two ways, such as "-5" as a marked 5 or a negative number.
  for (const unclear of [
    '-5\n-3',
    'A. Red\nB. Blue',
    '1 Red\n2 Blue',
    '- Jump / Leap\n- Run',
    'jump/leap\nrun',
    'red, blue',
  ]) {
    const { problems } = enumeration.read(`ENUM: Name them\nANSWERS:\n${unclear}`);
    expect(problems.map(({ line }) => line)).toContain(3);
  }
});

test('a full stop at the end of an answer is pointed out, but not that of an abbreviation', () => {
  const text = 'ID: Who?\nANSWER: Juan Luna.\nID: Who?\nANSWER: Sammy Davis Jr.\nID: Where?\nANSWER: U.S.A.';
  // The period counts as a full stop after three letters or digits, or after a single digit, "%"
  // or ")". "Luna." fits, but "Jr." has two letters and the last part of "U.S.A." has one.
  expect(identification.read(text).problems.map(({ line }) => line)).toEqual([2]);
  const list = 'ENUM: Name 2 dances\nANSWERS:\n1. Tinikling.\n2. Itik-itik';
  expect(enumeration.read(list).problems.map(({ line }) => line)).toEqual([3]);
});

// The expected part is the spelling that students would type and that the key refuses, or a piece
// of the advice. "₱1,500" loses its sign and its comma and becomes "1500"; "x ≥ 5" becomes "x >=
// 5" and then "x>=5".
test.each([
  [
    'Bagyo (storm)|Newton (N)|a, e, i|Bagyo o storm|Bagyo; storm|Bagyo: a storm|Rizal - a hero|Gomez, Burgos|1896 (1 pt)|Sagot: 7',
    'must type all',
  ],
  ['- Rizal|● Rizal|1. Rizal|B) Rizal|Rizal ✅|Rizal,|[Rizal]|_Rizal_|‘Rizal’|Rizal!', '"Rizal"'],
  ['12.|25%.', 'period'],
  ['José Rizal', '"Jose Rizal"'],
  ['Cariñosa', '"Carinosa"'],
  ['A. Mabini', '"Mabini"'],
  ['June 12, 1898', '"June 12 1898"'],
  ['5 cm', '"5cm"'],
  ['5cm', '"5 cm"'],
  ['x = -5', '"x=-5"'],
  ['x=5', '"x = 5"'],
  ['(2, -3)', '"(2,-3)"'],
  ['4, 8, 12', '"4,8,12"'],
  ['(x + 2)(x − 2)', '"(x+2)(x-2)"'],
  ['1,000', '"1000"'],
  ['₱1,500', '"1500"'],
  ['50 eggs|50 ITLOG', '"50"'],
  ['x ≥ 5', '"x>=5"'],
  ['9 m²', '"9m2"'],
])('a key that refuses right answers is pointed out: %s', (keys, expected) => {
  for (const key of keys.split('|')) {
    const { problems } = identification.read(`ID: What?\nANSWER: ${key}`);
    // Exactly one problem is allowed. Several checks can object to the same key, but only the
    // first note on a line is kept, so their order decides which message appears.
    expect(problems, key).toMatchObject([{ line: 2, expected: expect.stringContaining(expected) }]);
  }
});

test('every question without its keyword is named', () => {
  const { problems } = identification.read('ID: Who?\nANSWER: Rizal\n2. When?\nANSWER: 1896\n3. Where?');
  expect(problems.map(({ line }) => line)).toEqual([3, 4, 5]);
  expect(problems[0].expected).toContain('"ID:"');
});

test('what costs a question comes before what makes its key strict', () => {
  const { problems } = identification.read('ID: What?\nANSWER: 5 cm\nID: Who?\nID: When?\nANSWER: 1,000');
  expect(problems.map(({ line }) => line)).toEqual([3, 2, 5]);
});

test('a key that students can type is not', () => {
  // Keys such as "5 cm / 5cm" pass because the spelling that would be advised is already accepted.
  // Others come close to a pattern without matching it: "wood etching" begins a word with "etc",
  // "18 years old" has more than a unit behind its number, and "Iron (II) oxide" has a Roman
  // numeral in its brackets. "Ñ" and "₱" pass as single signs.
  const keys =
    "5 cm / 5cm|José Rizal / Jose Rizal|Itik-itik|3/4|1 1/2|H₂O|(2, 3) / (2,3)|(x-2) / (x - 2)|f(x)|A minor|1896|-5|25%|Type O|km/h|H2O/water|metro/m|“Noli”|18 years old|9.8 m/s^2|60 km/h|180°|boys'|n!|wood etching|?|;|C:\\|x++;|Iron (II) oxide|(2)(3)|g/cm³|(x+1)/2|Ñ|₱";
  const text = keys.split('|').map(key => `ID: What?\nANSWER: ${key}`);
  expect(identification.read(text.join('\n')).problems).toEqual([]);
});

test('no wrong answer is advised for a sign that has a stroke', () => {
  // Decomposing "≠" leaves "=" and a separate stroke. If the stroke were removed like an accent,
  // the advice would be "x = 5", the opposite of the key.
  expect(identification.read('ID: What?\nANSWER: x ≠ 5\nID: What?\nANSWER: a ∉ B').problems).toEqual([]);
});

test('a number in words does not say how many answers are asked for', () => {
  const problems = (question: string) =>
    enumeration.read(`ENUM: ${question}\nANSWERS:\n- Pula\n- Asul\n- Puti`).problems.length;
  // All questions get three answers. "dalawang" and "two" disagree with that and are reported;
  // "Tatlong" means three and agrees, and "Colors" names no number.
  expect(['Magbigay ng dalawang kulay', 'Give two colors', 'Tatlong kulay', 'Colors'].map(problems)).toEqual([
    1, 1, 0, 0,
  ]);
});

test.each([
  [
    'another number than the first can be the count',
    'ENUM: Grade 4: name 2\nANSWERS:\n- a\n- b\n- c\n- d',
    [1],
  ],
  ['the number of a war is none', 'ENUM: In World War 2, name the Axis powers\nANSWERS:\n- a\n- b\n- c', [1]],
  ['nor where a range begins', 'ENUM: Give the odd numbers from 1 to 6\nANSWERS:\n- 1\n- 3\n- 5', [1]],
  ['nor that of the whole', 'ENUM: Of the 3 colors, name 2\nANSWERS:\n- a\n- b\n- c', [1]],
  [
    'a number after the count is no other',
    'ENUM: Name 2 of the 3 Group 1 colors\nANSWERS:\n- a\n- b\n- c',
    [],
  ],
  ['nor is a title', 'ENUM: Magbigay Ng 2 Kulay\nANSWERS:\n- a\n- b\n- c', []],
  ['a list may hold more than asked for', 'ENUM: Colors? Give 2\nANSWERS:\n- a\n- b\n- c', []],
  ['a dash without an answer is none', 'ENUM: Name 1\nANSWERS:\n- a\n- b\n-', []],
  [
    'who prepared the test is no answer',
    'ENUM: Name them\nANSWERS:\na. Red\nb. Blue\nc. Green\nd. Pink\nPrepared by: Ana Cruz\nChecked by: Jo Lim',
    [7, 8],
  ],
  ['points are no count', 'ENUM: Name 3 (2 points each)\nANSWERS:\n- a\n- b\n- c', []],
  ['a question behind a letter', 'ENUM: Name 1\nANSWERS:\n- a\nB. ENUM: Name 1\nANSWERS:\n- b', [4, 5]],
])('enumeration tells: %s', (_, text, lines) => {
  expect(enumeration.read(text).problems.map(({ line }) => line)).toEqual(lines);
});

test('a sentence with two blanks has one answer, and says so', () => {
  const problems = (question: string) => fillBlanks.read(`FILL: ${question}\nANSWER: x`).problems.length;
  // Blanks side by side stand for one answer of several words. Only blanks with text between them
  // suggest that two answers were meant.
  expect(['_____ at _____.', '_____ _____ ito.', 'Si ____________.'].map(problems)).toEqual([1, 0, 0]);
});
