import { expect, test } from 'vitest';
import type { PageType } from '../question';
import { readPage } from '../question-types';
import { readPrintedTest } from './printed-test';

/** Each question with its choices in brackets, the right one with a star, or its typed answer; then what is named. */
const understood = (text: string, pageType: PageType = 'multiple-choice') =>
  [...readPrintedTest(text, pageType)].flatMap(([type, written]) => {
    const { questions, problems } = readPage(type, written);
    return [
      ...questions.map(({ question, options, correctAnswer, answer }) => {
        const choices = options?.map((option, i) => `[${i === correctAnswer ? '*' : ''}${option}]`).join('');
        return `${question} ${choices ?? `${type}: ${answer}`}`;
      }),
      ...problems.map(({ question, text: line }) => `? ${question} ${line}`),
    ];
  });

const SCHOOL = 'San Isidro Elementary School\nName: ______\tDate: ______\n';

test.each([
  [
    'one choice a line, automatic numbers, a list of answers in columns',
    `${SCHOOL}I. Multiple Choice\nDirections: Choose the letter of the correct answer.\n1.\tWho wrote it?\na.\tRizal\nb.\tLuna\n2.\tWhen?\na.\t1887\nb.\t1896\n\nAnswer Key\n1. A\t2. B`,
    ['Who wrote it? [*Rizal][Luna]', 'When? [1887][*1896]'],
  ],
  [
    'several choices on a line, with "Sagot" below',
    '1) Ano ang 5 + 7?\n(a) 10 (b) 12 (c) 3.5\nSagot: b\n2) Ano ang 12?\n(a) lima (b) labindalawa\nSagot: labindalawa',
    ['Ano ang 5 + 7? [10][*12][3.5]', 'Ano ang 12? [lima][*labindalawa]'],
  ],
  [
    'columns that read down, and an asterisk',
    '1. What is even?\nA. 3\tC. 5\n*B. 4\tD. 7\n2. And odd?   A. 2   B. 3*',
    ['What is even? [3][*4][5][7]', 'And odd? [2][*3]'],
  ],
  [
    'choices of two lines',
    '1. Where was he?\na. In\nCalamba.\nb. In\nManila.\nAnswer: b',
    ['Where was he? [In Calamba.][*In Manila.]'],
  ],
  [
    'lines that are cut as a PDF has them',
    'Choose the letter of the correct\nanswer.\n1. Which is cold\nand wet?\nA. ice B. sand C. fire D.\nstone\nSagot: A',
    ['Which is cold and wet? [*ice][sand][fire][stone]'],
  ],
  [
    'a choice that names the next letter',
    '1. Which heals?\nA. Vitamin B. complex\nB. Vitamin C\nAns. A',
    ['Which heals? [*Vitamin B. complex][Vitamin C]'],
  ],
  [
    'years, decimals and a sentence of two lines',
    '1. Rizal was born in\n1861. Where?\na. Calamba [correct]\nb. Cebu\n2. How much is\n3.5 + 2. 5?\na. 6. [correct]\nb. 7.',
    ['Rizal was born in 1861. Where? [*Calamba][Cebu]', 'How much is 3.5 + 2. 5? [*6.][7.]'],
  ],
  [
    'numbered statements within a question',
    '1. Which is true?\nI. Cats fly.\nII. Dogs bark.\na. I\nb. II\nAnswer: b\n2. First?\n1) eat\n2) cook\na. 1\nb. 2\nAnswer: b\n3. Look at the sum.\n25\nIdentify the last digit.\na. 2\nb. 5 *\n4. A. Cats fly.\nB. Dogs bark.\nWhich is true?\na. A\nb. B *',
    [
      'Which is true? I. Cats fly. II. Dogs bark. [I][*II]',
      'First? 1) eat 2) cook [1][*2]',
      'Look at the sum. 25 Identify the last digit. [2][*5]',
      'A. Cats fly. B. Dogs bark. Which is true? [A][*B]',
    ],
  ],
  [
    'the answer on the line in front, and as chats write it',
    '__B__1. The capital is\na. Cebu\nb. Manila\n**2. The bird is**\n- A) maya\n- B) agila\n\n**Answer: B**',
    ['The capital is [Cebu][*Manila]', 'The bird is [maya][*agila]'],
  ],
  [
    'parts that each begin with 1, and so does their key',
    'A. Multiple Choice\n1. Hot?\na. ice\nb. fire\nB. Tama o Mali. Isulat ang T o M.\n1. Malamig ang apoy.\n2. Mainit ito.\nPrepared by: Ana\nSusi sa Pagwawasto\nA. 1. b\nB. 1. M 2. T',
    ['Hot? [ice][*fire]', 'Malamig ang apoy. [Tama][*Mali]', 'Mainit ito. [*Tama][Mali]'],
  ],
  [
    'parts with letters, what is for teachers, and their names',
    'A. Choose the correct answer.\n1. Ice is\na. hot b. cold c. red d. blue\nExplanation: It is frozen.\nB. Write the plural.\n2. leaf\na. leafs\nb. leaves\n- END -\nPrepared by:\nAna Cruz\nTeacher III\n\nAnswer Key (English 4)\nb, b',
    ['Ice is [hot][*cold][red][blue]', 'Write the plural. leaf [leafs][*leaves]'],
  ],
  [
    'numbered directions, and answers behind a question or its choices',
    'Directions:\n1. Read well.\n2. Do not cheat.\n1. What is 2 + 2?\na. 3 b. 4 c. 5  Answer: b\n2. What comes after a? a. c b. d c. b (Sagot: c)\n3. Who wrote it? Answer: Rizal',
    ['What is 2 + 2? [3][*4][5]', 'What comes after a? [c][d][*b]', 'Who wrote it? identification: RIZAL'],
  ],
  [
    'questions that are only choices, and a letter that is no answer',
    'II. Which sentence is right?\n1. a. She go.\nb. She goes.\nIII. Hanay A at B\n2. Luzon\nSusi: 1. b 2. c',
    ['Which sentence is right? [She go.][*She goes.]', '? 2 Q: Hanay A at B: Luzon'],
  ],
  [
    'identification has a page of its own',
    '1. Hot?\na. ice\nb. fire\nII. Identification\n2. It falls from clouds.\n3. Frozen water is _____.\nAnswer key: 1. B 2. Rain 3. ice',
    [
      'Hot? [ice][*fire]',
      'It falls from clouds. identification: RAIN',
      'Frozen water is _____. identification: ICE',
    ],
  ],
  [
    'a text to read stands in each of its questions, and so does what is asked of all',
    'Directions: Solve for x.\n1. 2x = 4\na. 2 [correct]\nb. 4\nFor items 2-3, read the story.\nAna ran. Ben sat.\n2. Who ran?\na. Ana [correct]\nb. Ben\n3. Who sat?\na. Ana\nb. Ben [correct]\n4. 3x = 3\na. 1 [correct]\nb. 3',
    [
      'Solve for x. 2x = 4 [*2][4]',
      'Solve for x. Read the story. Ana ran. Ben sat. Who ran? [*Ana][Ben]',
      'Solve for x. Read the story. Ana ran. Ben sat. Who sat? [Ana][*Ben]',
      'Solve for x. 3x = 3 [*1][3]',
    ],
  ],
  [
    'what is asked stands in short answers too',
    'I. Give the meaning of each idiom.\n1. break the ice\nAnswer: start talking\nII. Identify the planet.\n2. It is red.\nAnswer: Mars',
    [
      'Give the meaning of each idiom. break the ice identification: START TALKING',
      'Identify the planet. It is red. identification: MARS',
    ],
  ],
  [
    'rules for the day, and a saying at the end',
    'General Directions: Use a black pen only. Do not write on this test paper.\nI. Lagyan ng tsek (/) kung tama at ekis (X) kung mali.\n1. Mainit ang apoy.\n\n____\n2. Malamig ito.\n\n“Honesty pays.”\nII. Multiple Choice\n3. Ice is\na. hot\nb. cold\n\n“Do your best.”\nSusi: 1. / 2. X 3. b',
    [
      'Mainit ang apoy. [*Tama][Mali]',
      'Malamig ito. [Tama][*Mali]',
      'Ice is [hot][*cold]',
      '? 3 “Honesty pays.”',
    ],
  ],
  [
    'parts below questions without choices',
    '1. Who?\nII. Map\n2. Where? *\nIII. Pagkakakilanlan\n3. Pulang planeta\nENUMERASYON\n4-5. Kulay\nSusi: 1. b 2. c 3. Mars',
    ['? 1 Q: Who?', '? 2 Q: Map: Where? *', 'Pulang planeta identification: MARS', '? 2 ID: Kulay'],
  ],
  [
    'a part with a letter below three choices on a line',
    '1. Hot?\na. ice b. fire c. fog\nB. Isulat ang T kung tama at M kung mali.\n2. Malamig ang apoy.\nSusi: 1. b 2. M',
    ['Hot? [ice][*fire][fog]', 'Malamig ang apoy. [Tama][*Mali]'],
  ],
  [
    'parts with letters, one of them below statements',
    'A. Tama o Mali\n1. Mainit ang apoy.\n2. Malamig ito.\nB. Tukuyin ang inilalarawan.\n1. Pulang planeta\nSusi\nA. 1. Tama 2. Mali\nB. 1. Mars',
    ['Mainit ang apoy. [*Tama][Mali]', 'Malamig ito. [Tama][*Mali]', 'Pulang planeta identification: MARS'],
  ],
  [
    'numbers without a blank behind them',
    '1.5 + 3 = ?\na. 7\nb. 8\n2.12 - 4.5\n3.5 = ?\na. 4\nb. 8\nTrue or False\n3.25 is odd.\n4.1.5 is a decimal.\nKey: 1. b 2. a 3. T 4. T',
    [
      '5 + 3 = ? [7][*8]',
      '12 - 4.5 3.5 = ? [*4][8]',
      '25 is odd. [*True][False]',
      '1.5 is a decimal. [*True][False]',
    ],
  ],
  [
    'initials behind the letter and its tab',
    '1.\tWho?\na.\tA. Cruz\nb.\tG. del Pilar\nc.\tB. Franklin\nAnswer: b',
    ['Who? [A. Cruz][*G. del Pilar][B. Franklin]'],
  ],
  [
    'initials within names, one below the other, in columns and on a line',
    '1. Who?\nA. Corazon C. Aquino\nB. Jose D. Laurel\nC. Juan Luna\nD. Marcelo H. del Pilar\n2. Who?\nA. Corazon C. Aquino\tC. Juan Luna\nB. Ana B. Reyes\tD. Ferdinand E. Marcos\n3. Who?\na. Corazon C. Aquino b. Ana C. Reyes c. si G. del Pilar\nKey: 1. A 2. C 3. b',
    [
      'Who? [*Corazon C. Aquino][Jose D. Laurel][Juan Luna][Marcelo H. del Pilar]',
      'Who? [Corazon C. Aquino][Ana B. Reyes][*Juan Luna][Ferdinand E. Marcos]',
      'Who? [Corazon C. Aquino][*Ana C. Reyes][si G. del Pilar]',
    ],
  ],
  [
    'choices in the middle of their sentence',
    '1. The boys (a. is   b. are) noisy.\n2. Ana ___ home. (a. go b. goes)\n3. Ben ___ (a. eat, b. eats) rice.\nKey: 1. b 2. b 3. b',
    ['The boys ____ noisy. [is][*are]', 'Ana ___ home. [go][*goes]', 'Ben ____ rice. [eat][*eats]'],
  ],
  [
    'an answer without its question is named',
    '1. Hot?\na. ice\nb. fire\nAnswer key: 1. b 2. a',
    ['Hot? [ice][*fire]', '? 1 Answer key: 2. a'],
  ],
  [
    'a title and a part with the next letter are no choice',
    '1. Hot?\na. ice\nb. fire\nBonus\nC. Write the plural.\n2. leaf\na. leafs\nb. leaves\nSusi: 1. b 2. b',
    ['Hot? [ice][*fire]', 'Write the plural. leaf [leafs][*leaves]', '? 2 Bonus'],
  ],
  [
    'titles in capitals, ticks and crosses, and a part that is one question',
    'I. Identify the tempo.\n1. Very slow\nHEALTH\nII. Check (/) if it is correct and (X) if not.\n2. Share your toothbrush.\nIII. Answer this: Why do we rest?\nKey: 1. Largo 2. X',
    [
      'Identify the tempo. Very slow identification: LARGO',
      'Share your toothbrush. [True][*False]',
      '? 1 HEALTH',
      '? 1 III. Answer this: Why do we rest?',
    ],
  ],
  [
    'a quiz as the generator copies it',
    'Quiz\n\n1. (Multiple Choice) Hot?\n   A. ice\n   B. fire\n\n2. (True or False) Ice is hot.\n   True\n   False\n\n--- ANSWER KEY ---\n1. B\n2. False\n\nTotal Points: 2',
    ['Hot? [ice][*fire]', 'Ice is hot. [True][*False]'],
  ],
  [
    'what has no key, a fifth choice and a loose line are named',
    '1. Hot?\na. ice\nb. fire\n2. Cold?\na. ice *\nb. b\nc. c\nd. d\ne. e\nBonus part\n3. Wet?\na. ice\nb. rain *',
    ['Cold? [*ice][b][c][d]', 'Bonus part: Wet? [ice][*rain]', '? 1 Q: Hot?', '? 2 E) e'],
  ],
])('%s', (_, text, questions) => {
  expect(understood(text)).toEqual(questions);
});

const HEADING =
  'Republic of the Philippines\nSan Isidro High School\nSecond Quarter\nName: ____  Score: ____\n';

test.each([
  [
    'Identify the tense of the verb in each sentence. Write your answer on the line.\n1. She sings well.\nSagot: present',
    ['Identify the tense of the verb in each sentence. She sings well. identification: PRESENT'],
  ],
  [
    'Encircle the letter of the correct answer. Basahing mabuti ang bawat tanong at piliin ang tamang sagot.\n1. Hot?\na. ice\nb. fire *',
    ['Hot? [ice][*fire]'],
  ],
  [
    'Ben has a red boat. He sails at dawn.\n\nDay | Fish\nMonday\t4\nTuesday\t7\n1. Who sails?\nSagot: Ben\nII. Add.\n2. 3 + 4\nSagot: 7',
    [
      'Ben has a red boat. He sails at dawn. Day | Fish / Monday | 4 / Tuesday | 7: Who sails? identification: BEN',
      'Add. 3 + 4 identification: 7',
    ],
  ],
  [
    'I. Name the figure of speech.\nA. Simile\nB. Metaphor\n1. Time flies.\nSagot: metaphor',
    ['Name the figure of speech. A. Simile / B. Metaphor: Time flies. identification: METAPHOR'],
  ],
  [
    'I. Read the story.\nAna ran.\nA. Find the verb.\n1. She ran.\nSagot: ran\nB. Write True or False.\n2. Ana sat.\nSagot: False\nII. Give the plural.\n3. ox\nSagot: oxen',
    [
      'Read the story. Ana ran. Find the verb. She ran. identification: RAN',
      'Give the plural. ox identification: OXEN',
      'Read the story. Ana ran. Ana sat. [True][*False]',
    ],
  ],
  [
    'For numbers 1 and 2, order from least to greatest.\n1. 3, 1\nSagot: 1, 3\n2. 5, 4\nSagot: 4, 5\n3. Who?\nSagot: Ben',
    [
      'Order from least to greatest. 3, 1 identification: 1, 3',
      'Order from least to greatest. 5, 4 identification: 4, 5',
      'Who? identification: BEN',
    ],
  ],
  [
    'I. Draw the solar system.\nII. Give the color.\n1. sky\nSagot: blue',
    ['Give the color. sky identification: BLUE', '? 1 Draw the solar system.'],
  ],
])('what stands above questions belongs to them, unless it says how to answer: %s', (text, questions) => {
  expect(understood(HEADING + text)).toEqual(questions);
});

test.each([
  [
    'a part below short answers begins anew, and so does its key',
    'I. Give the opposite.\n1. big\n2. hot\nPart II\nGive the plural.\n1. box\n2. fox\nKey\n1. small\n2. cold\n1. boxes\n2. foxes',
    [
      'Give the opposite. big identification: SMALL',
      'Give the opposite. hot identification: COLD',
      'Give the plural. box identification: BOXES',
      'Give the plural. fox identification: FOXES',
    ],
  ],
  [
    'a key that lacks an answer takes none from the next part',
    '1. big\n2. hot\nTest II\n1. box\n2. fox\nKey\n1. small\n1. boxes\n2. foxes',
    ['big identification: SMALL', 'box identification: BOXES', 'fox identification: FOXES', '? 2 ID: hot'],
  ],
  [
    'two columns with one blank between them',
    '1. Saan?\nA. Ospital C. Palengke\nB. Paaralan D. Parke\nSagot: C',
    ['Saan? [Ospital][Paaralan][*Palengke][Parke]'],
  ],
  [
    'two questions on a line',
    'Give the plural.\n1. box ____ 3. ox ____\n2. bus ____ 4. man ____\nKey: 1. boxes 2. buses 3. oxen 4. men',
    [
      'box ____ identification: BOXES',
      'bus ____ identification: BUSES',
      'ox ____ identification: OXEN',
      'man ____ identification: MEN',
    ].map(line => `Give the plural. ${line}`),
  ],
  [
    'choices on two lines above a part with a letter',
    'A. Choose.\n1. Where?\nA. Cebu B. Davao\nC. Iloilo D. Manila\nB. Write the plural.\n2. ox\nC. Choose.\n3. Where? A. Cebu B. Davao C. Iloilo D. Manila\nD. Find the sum.\n4. 3 + 4\nKey: 1. D 2. oxen 3. C 4. 7',
    [
      'Where? [Cebu][Davao][Iloilo][*Manila]',
      'Where? [Cebu][Davao][*Iloilo][Manila]',
      'Write the plural. ox identification: OXEN',
      'Find the sum. 3 + 4 identification: 7',
    ],
  ],
  [
    'choices behind the question, and a part with a letter below them',
    '1. 2 + 2 = a. 4 b.2 c.8\nB. Find the product.\n2. 3 x 4 = a.7 b.12\nKey: 1. a 2. b',
    ['2 + 2 = [*4][2][8]', 'Find the product. 3 x 4 = [7][*12]'],
  ],
  [
    'an answer that is only spoken of',
    '1. Choose the correct answer. Ana ____ to school.\na. go\nb. goes *',
    ['Choose the correct answer. Ana ____ to school. [go][*goes]'],
  ],
  [
    'a letter that the directions say to write',
    'I. Write A if it lives on land, B if in water.\n1. dog\n2. shark\nII. Match column A with column B.\n3. cat\ta. meow\nKey: 1. A 2. b 3. a',
    [
      'Write A if it lives on land, B if in water. dog identification: A',
      'Write A if it lives on land, B if in water. shark identification: B',
      '? 1 Q: Match column A with column B. cat\ta. meow',
    ],
  ],
  [
    'a key with other words than true and false is written, by directions that say how',
    'Write TRUE if the statement is true. If it is false, change the last word.\n1. Ice is hot.\n2. Fire is hot.\nKey: 1. cold 2. TRUE',
    [
      'Write TRUE if the statement is true. If it is false, change the last word. Ice is hot. identification: COLD',
      'Write TRUE if the statement is true. If it is false, change the last word. Fire is hot. identification: TRUE',
    ],
  ],
  [
    'an answer behind its statement, but not True and False as choices',
    'True or False\n1. Ice is hot. FALSE\n2. Fire is hot (True)\n3. Ice is wet.\na. True\nb. False',
    ['Ice is hot. [True][*False]', 'Fire is hot [*True][False]', '? 3 Q: Ice is wet.'],
  ],
  [
    'a part of true and false that has only its heading',
    'TRUE OR FALSE\n1. Ice is hot.\n2. Fire is hot.\nKey: 1. F 2. T',
    ['Ice is hot. [True][*False]', 'Fire is hot. [*True][False]'],
  ],
  [
    'true and false on two lines',
    'Write T if it is true.\nWrite F if it is false.\n1. Ice is hot.\n2. Fire is hot.\nKey: 1. F 2. T',
    ['Ice is hot. [True][*False]', 'Fire is hot. [*True][False]'].map(
      line => `Write T if it is true. Write F if it is false. ${line}`,
    ),
  ],
  [
    'other directions end true and false, but not the text above them',
    'Ben has a boat. He sails at dawn.\n1. Who sails?\nWrite True or False.\n2. Ben sails.\nAnswer the question in a sentence.\n3. When?\nKey: 1. Ben 2. True 3. at dawn',
    [
      'Ben has a boat. He sails at dawn. Who sails? identification: BEN',
      'Ben has a boat. He sails at dawn. When? identification: AT DAWN',
      'Ben has a boat. He sails at dawn. Ben sails. [*True][False]',
    ],
  ],
  [
    'a situation is for the next questions only',
    'I. Give your advice.\nSituation A: Ana is late.\n1. What now?\nSituation B: Ben is ill.\n2. And now?\nKey: 1. run 2. rest',
    [
      'Give your advice. Situation A: Ana is late. What now? identification: RUN',
      'Give your advice. Situation B: Ben is ill. And now? identification: REST',
    ],
  ],
  [
    'directions that nothing parts from the question above them stand in both',
    '1. half\n2. third\nSimplify each expression.\n3. 3x + 2x\nKey: 1. kalahati 2. katlo 3. 5x',
    [
      'half identification: KALAHATI',
      'third Simplify each expression. identification: KATLO',
      'Simplify each expression. 3x + 2x identification: 5X',
    ],
  ],
  [
    'pictures for choices',
    '1. Alin ang bahay?\nA.\t\tC.\nB.\t\tD.\n2. Hot?\na. ice\nb. fire\nKey: 1. A 2. b',
    ['Hot? [ice][*fire]', '? 1 Q: Alin ang bahay?'],
  ],
  [
    'headings, boxes and tables of chats',
    '### Question 1\n**Which is hot?**\n- A) Venus\n- B) Pluto\n\n### Question 2\nIce is cold.\n- ☐ True\n- ☐ False\n\n## Answer Key\n| Question | Answer |\n|---|---|\n| 1 | A |\n| 2 | True |',
    ['Which is hot? [*Venus][Pluto]', 'Ice is cold. [*True][False]'],
  ],
])('%s', (_, text, questions) => {
  expect(understood(text)).toEqual(questions);
});

/** What a question without choices shows of the directions above it. */
const shownOf = (directions: string) =>
  understood(`I. ${directions}\n1. Luzon\nSagot: wala`)[0].replace(/ ?Luzon identification: WALA$/, '');

test.each([
  'Read each question carefully. Encircle the letter of the best answer.',
  'Write the letter of your answer on the space provided before each number.',
  'Multiple Choice. Directions: Underline the correct answer.',
  'Basahing mabuti ang bawat tanong at piliin ang titik ng tamang sagot.',
  'Isulat ang sagot sa patlang bago ang bilang.',
])('says only how to answer: %s', directions => {
  expect(shownOf(directions)).toBe('');
});

test.each([
  'Solve for x.',
  'Write <, > or =.',
  'Write each number in words.',
  'Fill in the blank with is or are.',
  'Write a, an or the before the blank.',
  'Choose the one that is not correct.',
  'Write a question for each answer.',
  'Identify the part of the sentence.',
  'Isulat ang ng o nang sa patlang.',
  'Isulat ang tamang direksyon.',
  'Tukuyin kung ito ay pahayag o tanong.',
])('says what to answer, though in common words: %s', directions => {
  expect(shownOf(directions)).toBe(directions);
});

test.each([
  ['1 b\n2\tc', ['B', 'C']],
  ['1a, 2b', ['A', 'B']],
  ['1-3: b c a', ['B', 'C', 'A']],
  ['1. (b) 2. c. three', ['B', 'C']],
])('a key can be written as %j', (key, letters) => {
  const test = letters.map((_, at) => `${at + 1}. Which?\na. one\nb. two\nc. three`).join('\n');
  const right = understood(`${test}\nAnswer key\n${key}`).map(question =>
    question.split('[').findIndex(one => one[0] === '*'),
  );
  expect(right.map(at => ' ABC'[at])).toEqual(letters);
});

test('numbers within a typed answer are no numbers of items', () => {
  const answers = ['about 5 g', 'a 12-hour clock', '3.14', 'June 12, 1898'];
  const list = answers.map((answer, at) => `${at + 1}. ${answer}`).join(' ');
  expect(understood(`1. How?\n2. What?\n3. Which?\n4. When?\nAnswers: ${list}`).slice(0, 4)).toEqual([
    'How? identification: ABOUT 5 G',
    'What? identification: A 12-HOUR CLOCK',
    'Which? identification: 3.14',
    'When? identification: JUNE 12, 1898',
  ]);
});

test('sentences with a blank are such questions on their page', () => {
  expect(understood('1. Ice is ___ water.\nAnswer: frozen', 'fill-blanks')).toEqual([
    'Ice is _____ water. fill-blanks: frozen',
  ]);
});

test.each([
  'Bring a pen.\nGood luck!',
  '1. 3 x 4?\nAnswer: ____',
  '1. Give three colors.\n2. Explain rain.',
  '',
  '12. 5',
])('is no test: %j', text => {
  expect(readPrintedTest(text, 'multiple-choice').size).toBe(0);
});

test('essays and matching items without a key stay as they were pasted on a page of their own', () => {
  for (const type of ['essay', 'matching'] as const) {
    expect(readPrintedTest('I. Explain in three sentences.\n1. Why does it rain?', type).size).toBe(0);
  }
});
