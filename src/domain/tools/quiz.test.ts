/*
 * Feeds replies in the shapes that models produce to parseQuiz and compares the resulting items,
 * or the errors, with what a teacher should see. Two tests go further along the path: they pass
 * the parsed quiz to quizText, and one of them reads that text back as a printed test. The replies
 * are mostly built with JSON.stringify, except where broken JSON or single backslashes are the
 * point.
 */
import { expect, test } from 'vitest';
import { readPrintedTest } from '../question-format/printed-test';
import { quizText } from './quiz';
import { parseQuiz } from './quiz-reply';

test('a fenced reply with gaps is read; the total is the sum of its items', () => {
  // The gaps are deliberate: the second and third items have no number and take their position,
  // and the second has no points and counts as 1. The total is thus 2 + 1 + 0.5 = 3.5, not the 20
  // that the reply claims.
  const questions = [
    {
      number: 7,
      type: 'Multiple Choice',
      question: '**Which?**',
      options: ['A. x', 'B. y'],
      answer: 'A. x',
      points: '2',
    },
    { type: 'True or False', question: 'So?', answer: false },
    { answer: { 1: 'B', 2: 'A' }, points: 0.5 },
  ];
  const quiz = parseQuiz(`\`\`\`json\n${JSON.stringify({ questions, totalPoints: 20 })}\n\`\`\`\n`);
  expect(quizText(quiz, 'Grade 5')).toBe(
    'Generated Quiz\nGrade 5\n\n7. (Multiple Choice) Which?\n   A. x\n   B. y\n\n2. (True or False) So?\n\n3. \n\n' +
      '\n--- ANSWER KEY ---\n7. A. x\n2. false\n3. (1) B, (2) A\n\nTotal Points: 3.5',
  );
});

test('pasted into a lesson, numbers within an item open no question of their own', () => {
  // The choices 1 and 2 get letters because the answer B is a letter; the three planets get them
  // because there are more than two.
  const questions = [
    { question: 'Red?', options: ['Mars', 'Venus', 'Pluto'], answer: 'Mars' },
    { question: 'True?\n1. Ice is hot.\n2. Fire is.', options: ['1', '2'], answer: 'B' },
  ];
  const text = quizText(parseQuiz(JSON.stringify({ questions })), 'Grade 5');
  // The first block is dropped, so that the questions alone are compared. The inner "1." has
  // become "(1)" in quizText, which keeps it from being read as a new question.
  expect(readPrintedTest(text, 'multiple-choice').trim().split('\n\n').slice(1)).toEqual([
    'Q: Red?\nA) Mars [correct]\nB) Venus\nC) Pluto',
    'Q: True?\n(1) Ice is hot.\n(2) Fire is.\nA) 1\nB) 2 [correct]',
  ]);
});

test('HTML tags become plain text, unless the quiz is about them', () => {
  const reply = JSON.stringify({ questions: [{ question: 'Is <b>x<sup>2</sup></b> > 1?' }] });
  // The reply is the same both times, so the prompt alone decides whether tags are removed.
  const question = (prompt: string) => parseQuiz(reply, prompt).questions[0].question;
  expect([question('Topic: powers'), question('Topic: HTML')]).toEqual([
    'Is x² > 1?',
    'Is <b>x<sup>2</sup></b> > 1?',
  ]);
});

test('formulas are read, also where their backslashes are not doubled', () => {
  // String.raw leaves single backslashes in the question. JSON would read the start of \frac as a
  // form feed and that of \times as a tab, and would reject \sqrt. The answer has its backslash
  // doubled, as JSON requires.
  const reply = String.raw`{"questions":[{"question":"Is $\frac{1}{2} \times \sqrt{4} = 1$?","answer":"\\sqrt{4} = 2"}]}`;
  const [{ question, answer }] = parseQuiz(reply).questions;
  expect([question, answer]).toEqual(['Is 1/2 × √4 = 1?', '√4 = 2']);
});

// The first three fail to parse. The others are valid JSON, null included, and fail at the later
// check for a question or options.
test.each([
  ['', 'cut off'],
  ['Sorry, I cannot do that.', 'cut off'],
  ['{"questions":[{"question":"Wh', 'cut off'],
  ['null', 'no questions'],
  ['{"title":"x"}', 'no questions'],
  ['{"questions":[]}', 'no questions'],
  ['{"questions":[null,{}]}', 'no questions'],
])('%j is no quiz', (text, reason) => expect(() => parseQuiz(text)).toThrow(reason));

test.each([
  (json: string) => `\`\`\`JSON\r\n${json}\r\n\`\`\``,
  (json: string) =>
    `Here is your [Grade 5] "quiz":\n\n\`\`\`json\n${json}\n\`\`\`\n\n[Note: adjust {as needed}.]`,
  (json: string) => `Narito ang pagsusulit: ${json} Good luck!`,
])('the quiz is found among what a model writes around it', wrap => {
  // The question holds a brace, a bracket and backquotes of its own, so the end of the JSON can't
  // be found by looking for the first closing bracket.
  const question = 'What does `"{"` open]?';
  expect(parseQuiz(wrap(JSON.stringify({ questions: [{ question }] }))).questions[0].question).toContain(
    'open]?',
  );
});

// With two choices and no answer, readItem adds no letters, so the expected ones have to survive
// from the input, be they part of the text or the keys of an object.
test.each([[['A. Root', 'B. Leaf']], [{ A: 'Root', B: 'Leaf' }], ['A. Root\nB. Leaf']])(
  'the choices %j are kept',
  options => {
    expect(parseQuiz(JSON.stringify({ questions: [{ options }] })).questions[0].options).toEqual([
      'A. Root',
      'B. Leaf',
    ]);
  },
);

test('choices get the letters that the key names, and a table shows as lines', () => {
  // This reply is a bare array, without an object around it. Its answer A calls for letters even
  // with two choices, while the answer True does not.
  const reply = [
    { question: 'Read:\n| x | y |\n|---|---|\n| 1 | 2 |', options: ['2x', 'x'], answer: 'A' },
    { options: ['True', 'False'], answer: 'True' },
  ];
  expect(parseQuiz(JSON.stringify(reply)).questions).toMatchObject([
    { question: 'Read:\nx | y\n1 | 2', options: ['A) 2x', 'B) x'] },
    { options: ['True', 'False'] },
  ]);
});

/**
 * Set B is not in the order of set A: Heart belongs to B and Lungs to A. The cases that arrive as
 * ready pairs must come out in this order too, or the lines side by side would give the answers
 * away.
 */
const ORGANS = 'Set A:\n1. Heart\n2. Lungs\nSet B:\nA. Breathe\nB. Pumps blood';
test.each([
  [{ setA: ['1. Heart', '2. Lungs'], setB: ['A. Breathe', 'B. Pumps blood'], answer: '1-B, 2-A' }],
  [{ sets: { setA: ['Heart', 'Lungs'], setB: ['Breathe', 'Pumps blood'] }, answer: ['1-B', '2-A'] }],
  [{ setA: { 1: 'Heart', 2: 'Lungs' }, setB: { A: 'Breathe', B: 'Pumps blood' }, answer: '1-B, 2-A' }],
  [
    {
      a: { title: 'Set A', items: ['Heart', 'Lungs'] },
      b: { title: 'Set B', items: ['Breathe', 'Pumps blood'] },
      answer: '1-B, 2-A',
    },
  ],
  [{ options: { setA: ['Heart', 'Lungs'], setB: ['Breathe', 'Pumps blood'] }, answer: '1-B, 2-A' }],
  [
    {
      setA: [
        { id: 1, text: 'Heart' },
        { id: 2, text: 'Lungs' },
      ],
      setB: [
        { id: 'A', text: 'Breathe' },
        { id: 'B', text: 'Pumps blood' },
      ],
      answer: '1-B, 2-A',
    },
  ],
  [
    {
      pairs: [
        { left: 'Heart', right: 'Pumps blood' },
        { left: 'Lungs', right: 'Breathe' },
      ],
      answer: 'See above',
    },
  ],
  [{ answer: { Heart: 'Pumps blood', Lungs: 'Breathe' } }],
  [
    {
      rows: [
        { a: '1. Heart', b: 'A. Breathe' },
        { a: '2. Lungs', b: 'B. Pumps blood' },
      ],
      answer: '1-B, 2-A',
    },
  ],
])('a matching item has its sets, and doesn’t pair them for the pupils: %j', sets => {
  const item = { type: 'Matching Type', question: 'Match them.', ...sets };
  expect(parseQuiz(JSON.stringify([item])).questions[0]).toMatchObject({
    question: `Match them.\n${ORGANS}`,
    answer: '1-B, 2-A',
  });
});

test('a problem has its situation, and its parts keep their answers for the key', () => {
  const table = { headers: ['Day', 'Rain'], rows: [['Mon', 5]] };
  // The first item has an answer of its own, which must win over the x in the answer key below.
  // The second has none at the top, so its answers are gathered from its parts and numbered like
  // them.
  const questions = [
    { situation: 'The water level: 5 m.', question: 'Is it safe?', table, answer: 'No', correction: '3 m' },
    {
      scenario: 'Nena sells eggs.',
      questions: [
        { question: 'How many?', answer: 6 },
        { question: 'To whom?', answer: 'Ben' },
      ],
    },
  ];
  // The passage belongs to the whole quiz but is expected in the first question only, and the
  // subject in none.
  const quiz = { quiz: { subject: 'Science', passage: 'It rained.', questions, answerKey: { 1: 'x' } } };
  expect(parseQuiz(JSON.stringify(quiz)).questions).toMatchObject([
    {
      question:
        'Passage: It rained.\nSituation: The water level: 5 m.\nIs it safe?\nTable:\nDay | Rain\nMon | 5',
      answer: 'No, 3 m',
    },
    { question: 'Scenario: Nena sells eggs.\n1. How many?\n2. To whom?', answer: '1. 6; 2. Ben' },
  ]);
});
