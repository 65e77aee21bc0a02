/*
 * Checks how tests typed for print, or copied from a chat, become text in the format of a page.
 * The first table sends the rewritten text on through readPage and compares what a reader of the
 * page would get; the second wants certain texts back untouched. The rest is about answer keys
 * that arrive apart from their page: isAnswerKey tells a key from a test, and withAnswerKey writes
 * the answers into the page or, when they don't fit, puts the key below it.
 */
import { expect, test } from 'vitest';
import { isAnswerKey, readPrintedTest, withAnswerKey, withoutKeyTitle } from './printed-test';
import type { PageType } from './question';
import { readPage } from './question-types';

/** Each question with its choices in brackets, the right one with a star, or with its answer; then the lines that are named. */
function outcome(type: PageType, page: string): string {
  // The page is already rewritten here, so a problem quotes the new line: "2. Cold?" is named as
  // "Q: Cold?".
  const { questions, problems } = readPage(type, page);
  const read = questions.map(({ question, options, correctAnswer, answer }) => {
    // Without options this is undefined, and the next line falls back to the answer, as in "The
    // red planet = MARS".
    const choices = options?.map((option, at) => `[${at === correctAnswer ? '*' : ''}${option}]`).join('');
    return `${question} ${choices ?? `= ${answer}`}`;
  });
  // Minor problems are left out, so a passing case doesn't prove that there were none.
  const named = problems.filter(({ isMinor }) => !isMinor).map(({ text }) => `? ${text}`);
  // Questions come first and named lines after them, so the result doesn't show where between the
  // questions a line stood.
  return [...read, ...named].join('\n');
}

test.each<[string, PageType, string, string]>([
  [
    'a quarterly test with its key at the end',
    'multiple-choice',
    `Sampaguita Elementary School
Name: ______________ Score: ____
I. Multiple Choice (2 points each)
Directions: Write the letter of the correct answer on the blank.

_____1. Which of these is a solid?
a. air
b. rock

_____2. What do maps show?
a. Direction
b. Smoke

Answer Key
1. b
2. a`,
    `Which of these is a solid? [air][*rock]
What do maps show? [*Direction][Smoke]`,
  ],
  [
    'choices side by side, with initials in names',
    'multiple-choice',
    `Panuto: Piliin ang titik ng tamang sagot.
1. Sino ang naging pangulo noong 1935?
A. Corazon C. Aquino	B. Manuel L. Quezon	C. Franklin D. Roosevelt	D. Jose P. Laurel
2. Sino ang sumulat ng Noli Me Tangere?
A. Jose P. Rizal   B. A. Mabini   C. E. Jacinto
Susi sa Pagwawasto: 1. B 2. A`,
    `Sino ang naging pangulo noong 1935? [Corazon C. Aquino][*Manuel L. Quezon][Franklin D. Roosevelt][Jose P. Laurel]
Sino ang sumulat ng Noli Me Tangere? [*Jose P. Rizal][A. Mabini][E. Jacinto]`,
  ],
  [
    'initials that could be choices leave their line as it is',
    'multiple-choice',
    `1. Sino ang unang pangulo?
A. Emilio F. Aguinaldo B. Andres C. Bonifacio C. Apolinario M. Mabini
2. Sino ang Dakilang Lumpo?
a. Emilio F. Aguinaldo b. Apolinario M. Mabini*
Answer Key – Quiz No. 3
1. A
2. b`,
    `Sino ang Dakilang Lumpo? [Emilio F. Aguinaldo][*Apolinario M. Mabini]
? Q: Sino ang unang pangulo?
? ANSWER: A
? A. Emilio F. Aguinaldo B. Andres C. Bonifacio C. Apolinario M. Mabini`,
  ],
  [
    'initials behind marks, in questions and in answers',
    'multiple-choice',
    `1. Sino ang Ama ng Katipunan?
A.\tJ. Rizal
B.\tA. Bonifacio
C.\tG. Silang
D.\tE. Jacinto
Sagot: A. Bonifacio
2. Sino si D. Macapagal?
a. pangulo b. pari c. guro
Answer: A
D. Panuto: Piliin ang tamang sagot.
3. Kailan sumisikat ang araw?
a. p.m.
b. a.m.
Answer: a.m.`,
    `Sino ang Ama ng Katipunan? [J. Rizal][*A. Bonifacio][G. Silang][E. Jacinto]
Sino si D. Macapagal? [*pangulo][pari][guro]
Kailan sumisikat ang araw? [p.m.][*a.m.]
? D. Panuto: Piliin ang tamang sagot.`,
  ],
  [
    'the heading of the next part is no choice',
    'multiple-choice',
    `1. What is 0.5 × 0.1?
A) .05    B) .5    C) 5.0    D) 50
Answer: A

B. Choose the letter.
2. Sky?
A. blue B. red
C. green D. white

B. Piliin ang titik.
3. Sea?
A. red
B. blue
Answer Key
1. A
2. A
3. B`,
    `What is 0.5 × 0.1? [*.05][.5][5.0][50]
Sky? [*blue][red][green][white]
Sea? [red][*blue]
? B. Choose the letter.
? B. Piliin ang titik.`,
  ],
  [
    'empty lines around choices, and rows that cannot be told apart',
    'multiple-choice',
    `1. Who said "Honor first"? - A. Bonifacio

A. Luna
B. Rizal
C. Silang
Answer: A

D. Enumeration
2. When was Caesar killed?

A) 44 B.C.

B) 44 A.D.

C) 100 A.D.
Answer: A
3. Sky?
A) red\tD) pink
B) blue\tE) gray
Answer: A`,
    `Who said "Honor first"? - A. Bonifacio [*Luna][Rizal][Silang]
When was Caesar killed? [*44 B.C.][44 A.D.][100 A.D.]
? D. Enumeration
? D) pink`,
  ],
  [
    'choices in two columns, and a key in columns',
    'multiple-choice',
    `1.	What is 3.5 + 2.5?
	a. 5.0		c. 6.5
	b. 6.0		d. 7.0
2.	What is the area of a square of 4 cm?
	a. 8 cm²		c. 12 cm²
	b. 16 cm²		d. 20 cm²
3.	Which is prime?
	a. 4		c. 9
	b. 6		d. 7
ANSWER KEY
1. b	3. d
2. b`,
    `What is 3.5 + 2.5? [5.0][*6.0][6.5][7.0]
What is the area of a square of 4 cm? [8 cm²][*16 cm²][12 cm²][20 cm²]
Which is prime? [4][6][9][*7]`,
  ],
  [
    'choices behind their questions, and asterisks',
    'multiple-choice',
    `1) 2 + 2 = a) 3 b) 4* c) 5
2) Who met A. Mabini?
(a) nobody
* (b) Rizal
© Luna
3) Sky? A. red C. blue *
B. pink D. gray
4) Sea? a. red  * b. blue  c. pink`,
    `2 + 2 = [3][*4][5]
Who met A. Mabini? [nobody][*Rizal][Luna]
Sky? [red][pink][*blue][gray]
? Q: Sea?`,
  ],
  [
    'a quiz from a chat, with answers below its questions',
    'multiple-choice',
    `Here are 2 questions about weather:

**1. Which wind turns around an eye?**
- A) Typhoon
- B) Breeze

**Answer:** A

**2. What measures temperature?**
A) Ruler
B) Thermometer

**Answer:** Thermometer`,
    `Which wind turns around an eye? [*Typhoon][Breeze]
What measures temperature? [Ruler][*Thermometer]`,
  ],
  [
    'ticks behind the right choices, and answers behind their sentences',
    'multiple-choice',
    `1. Hot?
A) ice ❌
B) fire ✅
2. Cold?
a. ice ✔️  b. fire
3. Wet?
a. sand  ✓ b. rain
4. The Moon is a star. Write True or False. Answer: False
a. True
b. False
6. Ana: Kumusta? Sagot: Mabuti. Alin ang magalang?
a. +
b. *
c. opo ✓
5. How many? Answer: ____ kg`,
    `Hot? [ice][*fire]
The Moon is a star. Write True or False. [True][*False]
Ana: Kumusta? Sagot: Mabuti. Alin ang magalang? [+][*][*opo]
? Q: Cold?
? Q: Wet?
? Q: How many? Answer: ____ kg`,
  ],
  [
    'a 3 typed as 13 stays where it stands',
    'identification',
    '1. One?\n2. Two?\n13. Three?\n4. Four?\nAnswer Key\n1. a\n2. b\n3. c\n4. d',
    'One? = A\nTwo? = B\nThree? = C\nFour? = D',
  ],
  [
    'a copied quiz of the generator, with statements among its questions',
    'multiple-choice',
    `Weather
Grade 5

1. (Multiple Choice) Which is wet?
   A. rain
   B. sand

2. (True or False) Ice is hot.


--- ANSWER KEY ---
1. A
2. False

Total Points: 2`,
    `Which is wet? [*rain][sand]
Ice is hot. [True][*False]`,
  ],
  [
    'a copied quiz of the generator on a page that shows only some of its types',
    'identification',
    '1. (Identification) The red planet\n2. (True or False) Ice is hot.\n--- ANSWER KEY ---\n1. Mars\n2. False',
    'The red planet = MARS\n(True or False) Ice is hot. = FALSE',
  ],
  [
    'statements get the choices True and False',
    'true-false',
    `II. True or False. Write T or F.
____1. The Sun is a star.
3. Plants breathe.
a. True
b. False
____2. Ice is a gas.
Answer Key: 1. T 2. F 3. True`,
    `The Sun is a star. [*True][False]
Ice is a gas. [True][*False]
Plants breathe. [*True][False]`,
  ],
  [
    'Tama o Mali',
    'true-false',
    `Panuto: Isulat ang Tama kung wasto ang pahayag, at Mali kung hindi.
1. Ang Maynila ay nasa Luzon.
2. Ang Cebu ay nasa Mindanao.
Susi sa Pagwawasto
1. Tama
2. Mali`,
    `Ang Maynila ay nasa Luzon. [*True][False]
Ang Cebu ay nasa Mindanao. [True][*False]`,
  ],
  ...(['true-false', 'multiple-choice'] as const).map((type): [string, PageType, string, string] => [
    'true or false as chats write it',
    type,
    '1. The Sun is a star.\na) True\nb) False\nAnswer: a) True\n2. Ice is hot.\na) True\nb) False\n**Answer:** b) False',
    'The Sun is a star. [*True][False]\nIce is hot. [True][*False]',
  ]),
  [
    'choices without letters below statements',
    'true-false',
    '1. The Sun is a star.\nTrue\nFalse\n2. Ice is hot.\nTrue\nFalse\nAnswer: False\nAnswer Key\n1. T\n2. F',
    'The Sun is a star. [*True][False]\nIce is hot. [True][*False]',
  ],
  [
    'statements that were cut out of a page of multiple choice',
    'true-false',
    `II. True or False
Q:3 + 4 = 7
ANSWER: T
Q: Ice is a gas.
ANSWER: Mali`,
    `3 + 4 = 7 [*True][False]
Ice is a gas. [True][*False]`,
  ],
  [
    'questions that were cut out of a page of true or false, and an answer as chats write it',
    'identification',
    `III. Identification
Q: The red planet
A) True
B) False
ANSWER: Mars
Q: The largest planet
✅ Correct Answer: Jupiter`,
    'The red planet = MARS\nThe largest planet = JUPITER',
  ],
  [
    'identification with a key, and lines to write on',
    'identification',
    `__________1. Siya ang Ama ng Katipunan.
2. Kailan ang kalayaan ng Pilipinas?
Answer: ____________
Susi sa Pagwawasto
1. Andres Bonifacio
2. June 12, 1898`,
    `Siya ang Ama ng Katipunan. = ANDRES BONIFACIO
Kailan ang kalayaan ng Pilipinas? = JUNE 12, 1898`,
  ],
  [
    'identification with answers below the questions',
    'identification',
    `Here is a quiz with an answer key:
1. The largest planet
Answer: Jupiter
2. The red planet
Tamang sagot: Mars`,
    `The largest planet = JUPITER
The red planet = MARS`,
  ],
  [
    'blanks to fill',
    'fill-blanks',
    `1. Our capital is ____.
2. ______ is our national flower.
Answer Key
1. Manila
2. Sampaguita`,
    `Our capital is _____. = Manila
______ is our national flower. = Sampaguita`,
  ],
  [
    'essays, whose points are still to be written',
    'essay',
    'Essay (10 points each)\n1. Why do we need forests?',
    '? ESSAY: Why do we need forests?',
  ],
  [
    'whatever else stands between questions stays there, and is named',
    'multiple-choice',
    `1. Hot?
a. ice
b. fire *
II. Read the story.
3.14 is the value of pi.
1896 was the year.
2. Which of these is
cold?
a. ice *
b. fire`,
    `Hot? [ice][*fire]
Which of these is [*ice][fire]
? II. Read the story.
? 3.14 is the value of pi.
? 1896 was the year.
? cold?`,
  ],
  [
    'an answer that names no choice stays too',
    'multiple-choice',
    '1. Hot?\na. ice\nb. fire\n2. Cold?\na. ice\nb. fire\nAnswer Key\n1. b\n2. e\nPrepared by: Ana Cruz',
    'Hot? [ice][*fire]\n? Q: Cold?\n? ANSWER: e\n? Prepared by: Ana Cruz',
  ],
  [
    'a key that lacks an answer stays whole',
    'identification',
    '1. Red planet?\n2. Largest planet?\nAnswer Key\n1. Mars',
    '? ID: Red planet?\n? Answer Key',
  ],
])('%s', (_, type, text, expected) => {
  // The comparison is of whole strings, so an extra question, a lost line or a named line too many
  // fails the row. Identification answers come out in capitals, while those for blanks keep their
  // case.
  expect(outcome(type, readPrintedTest(text, type))).toBe(expected);
});

// Numbers alone don't make questions: in matching they count the items of a column, in an
// enumeration they may count answers, as "1. neon" does below "1-2. Give two gases.", and below a
// "Q:" they belong to that question. A roman numeral with a lettered line is no question either.
test.each<[string, PageType, string]>([
  ['the numbers of items to match', 'matching', '1. Luzon\ta. Cebu\n2. Visayas\tb. Manila'],
  ['the numbers of an enumeration', 'enumeration', '1-2. Give two gases.\n1. neon\n2. argon'],
  ['a text in the format', 'multiple-choice', 'Q: Which are true?\n1. Ice is cold.\nA) 1 [correct]\nB) 2'],
  ['groups to match among questions', 'identification', 'MATCH: Islands\nLEFT:\n1. Luzon\nQ: Hot?'],
  ['a statement alone, which may replace another', 'true-false', 'Q: Ice is cold.'],
  ['a text without questions', 'multiple-choice', 'I. Direction\n  a. north'],
])('%s stay as they are', (_, type, text) => {
  // The same string must come back, blanks and line breaks included.
  expect(readPrintedTest(text, type)).toBe(text);
});

/**
 * One question has a mark and the other has none, so a key must both move a mark and add one. The
 * tests below count on exactly two questions: with another number, other keys would fit.
 */
const PAGE = 'Quiz 1\nQ: Hot?\nA) ice [correct]\nB) fire\n\nQ: Cold?\nA) ice\nB) fire';

test('a key that comes later marks the questions of its page, whatever was marked before', () => {
  // The choices stay on their one line, and the mark goes behind the chosen one, before the blanks
  // that part it from the next.
  expect(withAnswerKey('Q: Half?\nA) .5    B) 2', 'Answer Key\n1. A')).toBe(
    'Q: Half?\nA) .5 [correct]    B) 2',
  );
  // Without choices the answer becomes a line below its question. The brackets in "(2, 3)" and the
  // final point of "x = 5." are part of the answer.
  expect(withAnswerKey('ID: Where?\n\nID: What?', 'Answer Key\n1. (2, 3)\n2. x = 5.')).toBe(
    'ID: Where?\nANSWER: (2, 3)\n\nID: What?\nANSWER: x = 5.',
  );
  // Items 11 and 12 are the first and second question of this page, as happens when a test runs
  // over several pages. The old mark on "ice" is taken away as "fire" gets its own.
  expect(withAnswerKey(PAGE, 'Answer Key\n11. B\n12. A')).toBe(
    'Quiz 1\nQ: Hot?\nA) ice\nB) fire [correct]\n\nQ: Cold?\nA) ice [correct]\nB) fire',
  );
  // The old answer is replaced, not joined by a second one, and 1896 in a key on one line is an
  // answer, not an item number.
  expect(withAnswerKey('ID: Who?\nANSWER: Luna\n\nID: When?', 'Answer key: 1. Rizal 2. 1896')).toBe(
    'ID: Who?\nANSWER: Rizal\n\nID: When?\nANSWER: 1896',
  );
});

// What follows the number decides. "1. Hot?" with choices or an answer behind it is a test, while
// a letter or "Answer:" right after the number makes a key, even with the text of the choice, as
// in "1. a. Ana". The last row begins as a key and stays one although questions follow under a new
// heading.
test.each([
  ['1. Hot?\na. ice\nb. fire', true],
  ['1. Hot? a. ice b. fire', true],
  ['1. Red planet\nCorrect Answer: Mars', true],
  ['1. Ice is hot. Answer: False', true],
  ['1. Answer: a\n2. Answer: b', false],
  ['1. a. Ana\n2. b. Ben', false],
  ['1. a) True  2. b) False', false],
  ['1. b) 2. a) 3. c)', false],
  ['1. B) Manila – A) Cebu is a province.', false],
  ['1. b\n2. a\nII. Verbs\n1. She ____.\na. go\nb. goes *', false],
])('below the heading of a key, %j is a test: %j', (text, isTest) => {
  // The heading is taken off first, so the items alone must decide; the expected value is turned
  // round because the table says what is a test.
  expect(isAnswerKey(withoutKeyTitle(`Answer Key\n${text}`))).toBe(!isTest);
});

// The page has two questions, and these keys have one answer, three, two for the same item, and
// none. The third shows that the number of answers is not enough: the items must differ too.
test.each(['1. B', '1. B\n2. A\n3. A', '1. B\n1. A', ''])(
  'a key that lacks the two answers of its page stays below it: %j',
  answers => {
    // With no answers, trim removes the line break behind the heading, and the heading alone still
    // counts as a key.
    const key = `Answer Key\n${answers}`.trim();
    expect(isAnswerKey(key)).toBe(true);
    // Nothing is applied in part: the mark on "ice" stays although the first three keys give B for
    // item 1, and the key follows after an empty line.
    expect(withAnswerKey(PAGE, key)).toBe(`${PAGE}\n\n${key}`);
  },
);
