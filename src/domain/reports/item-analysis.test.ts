/*
 * Checks how stored results become item statistics, from the size of the outer groups up to a
 * class that took shuffled question sets, and that the backup report agrees. The first tests write
 * results in a short notation and compare item numbers, counts and labels. The later ones fill in
 * answer sheets instead: `studentPages` gives the pages of a set, `gradeAttempt` marks them, and
 * the analysis has to lead the answers back to their places in the lesson as written.
 */
import { describe, expect, test } from 'vitest';
import { studentPages } from '../attempts/question-sets';
import { questionItems, readLesson } from '../lessons/lesson';
import type { Question } from '../question-format/question';
import { gradeAttempt } from '../results/grading';
import type { Result } from '../results/result-types';
import { analyzeItems, isAnswerCorrect, placesOfSet, upperAndLower } from './item-analysis';
import { buildItemAnalysis } from './retention-backup';

/**
 * Six places: One is 1, the essay 2, the matching entries 3 to 5 and Six 6. The matching entries
 * share one text, so they form one item, which takes the number of its last entry, 5.
 */
const lesson = readLesson({
  id: 7,
  title: 'Cells',
  classroom_code: 'SCI10',
  question_pages: [
    { type: 'multiple-choice', questions: [{ question: 'One' }] },
    { type: 'essay', questions: [{ question: 'Essay' }] },
    { type: 'matching', questions: [{ question: 'Match' }, { question: 'Match' }, { question: 'Match' }] },
    { type: 'multiple-choice', questions: [{ question: 'Six' }] },
  ],
});

/** "One+ Six-": the first right, the second wrong. */
const result = (studentLrn: string, score: number, answers: string): Result =>
  ({
    lessonId: 7,
    studentLrn,
    studentName: `Student ${studentLrn}`,
    score,
    correct: score,
    total: answers.split(' ').length,
    status: 'completed',
    answers: answers.split(' ').map(answer => ({
      question: answer.slice(0, -1),
      correct: 'key',
      isCorrect: answer.endsWith('+'),
      type: answer.startsWith('Essay') ? 'essay' : 'multiple-choice',
    })),
  }) as unknown as Result;

// The size is 27 % rounded up: 4 responses give 1.08, so 2, and 100 give exactly 27.
test.each([
  [1, 1],
  [3, 1],
  [4, 2],
  [7, 2],
  [8, 3],
  [100, 27],
  [101, 28],
])('of %j responses the outer groups take %j', (count, size) => {
  // The negated index is the score, so item 0 is the strongest and the last item the weakest.
  const groups = upperAndLower([...Array(count).keys()], index => -index);
  expect([groups.size, groups.upper[0], groups.lower.at(-1)]).toEqual([size, 0, count - 1]);
});

// The kinds of evidence have an order: a stored mark beats the letters, and the letters beat the
// texts. That is why "0" with equal letters is wrong, and so are unequal letters with equal texts.
// An empty answer or "No answer" isn't right even when the key says the same.
test.each([
  [{ isCorrect: 'TRUE' }, true],
  [{ isCorrect: 1 }, true],
  [{ isCorrect: '0', selectedLetter: 'A', correctLetter: 'A' }, false],
  [{ selectedLetter: ' a', correctLetter: 'A' }, true],
  [{ selectedLetter: 'B', correctLetter: 'A', selected: 'x', correct: 'x' }, false],
  [{ studentAnswer: 'x ', correctAnswer: 'X' }, true],
  [{ selected: 'No answer', correct: 'No answer' }, false],
  [{ selected: '', correct: '' }, false],
])('%j', (answer, isCorrect) => {
  expect(isAnswerCorrect(answer)).toBe(isCorrect);
});

describe('the analysis of a lesson', () => {
  // Student 2 answers in another order and partly in lower case, which must not make new items.
  // "New" isn't in the lesson and gets 7, the first number behind its six places. Student 5 has no
  // answers: counted among the 5 students, but without a response to any item.
  const results = [
    result('1', 5, 'One+ Essay- Match+ Match+ Match+ Six+'),
    result('2', 1, 'six- Match+ Match- Match- Essay- one-'),
    result('3', 0, 'Six- One+'),
    result('4', 0, 'New-'),
    { ...result('5', 0, 'One-'), answers: [] },
  ];
  // The blanks around the number must not keep the roster from finding student 1.
  const students = [{ lrn: ' 1 ', name: 'Ana', gradeLevel: 'Grade 7', section: 'A' }];
  const analysis = analyzeItems(results, lesson, students);

  test('has one item for each question, numbered as the lesson is written', () => {
    const rows = analysis.items.map(item => [
      item.itemNumber,
      item.question,
      item.correctCount,
      item.totalResponses,
    ]);
    expect(rows).toEqual([
      [1, 'One', 2, 3],
      [5, 'Match', 4, 6],
      [6, 'Six', 1, 3],
      [7, 'New', 0, 1],
    ]);
    expect(analysis).toMatchObject({ totalStudents: 5, totalItems: 4 });
    // The name comes from the result, which goes before the roster's "Ana". Grade and section come
    // from the roster.
    const ana = { studentLrn: '1', studentName: 'Student 1', gradeLevel: 'Grade 7', section: 'A', score: 5 };
    expect(analysis.items[0].responses[0]).toEqual({ ...ana, isCorrect: true });
  });

  test('names students by the roster, and says so when they have left it', () => {
    expect(analysis.studentDetails[0]).toMatchObject({
      lrn: '1',
      gradeLevel: 'Grade 7',
      section: 'A',
      total: 6,
    });
    expect(analysis.studentDetails[1]).toMatchObject({
      lrn: '2',
      gradeLevel: 'No Grade',
      section: 'No Section',
    });
  });

  // Several rows sit right on a limit. 8 of 10 is 0.8, not yet "Very Easy", and 26 of 100 is just
  // "Average". With 17 of 18 right the groups have 5 students each, 5 and 4 of them right: (25 -
  // 20) / 25 is exactly 0.2, "Fair", where 1 - 0.8 in floating point would fall short of it. A
  // single student is both groups at once, so the index is 0 and the item needs remedial work.
  test.each([
    // answers from the strongest student to the weakest
    [`${'+'.repeat(8)}--`, 'Average', 'Excellent', false],
    ['+'.repeat(26) + '-'.repeat(74), 'Average', 'Excellent', true],
    ['+'.repeat(25) + '-'.repeat(75), 'Difficult', 'Excellent', true],
    [`${'+'.repeat(16)}--`, 'Very Easy', 'Excellent', false],
    [`${'+'.repeat(31)}---`, 'Very Easy', 'Good', false],
    [`${'+'.repeat(17)}-`, 'Very Easy', 'Fair', false],
    ['---+++++++', 'Average', 'Poor', true],
    ['+', 'Very Easy', 'Poor', true],
  ])('calls %s %s and %s', (marks, difficultyLevel, discriminationLevel, needsRemedial) => {
    const answered = [...marks].map((mark, i) => {
      // Scores fall in steps of two, so the one point for "One" can't change the ranking.
      const others = 2 * (marks.length - i);
      return result(`${i}`, others, `One${mark}${' Six+'.repeat(others)}`);
    });
    // Items are sorted by number, so the first is "One". The repeated "Six" answers just make up
    // the score.
    const [item] = analyzeItems(answered, lesson, []).items;
    expect(item).toMatchObject({ difficultyLevel, discriminationLevel, needsRemedial });
  });
});

// Of 74 students the outer groups take 20 each.
test.each([
  [8, 'Very Good'],
  [4, 'Good'],
  [3, 'Fair'],
  [2, 'Fair'],
  [1, 'Poor'],
])('a backup calls a lead of %i in 20 %s', (lead, discriminationLabel) => {
  // The right answers all belong to the highest scores, so the index is `lead` / 20. A lead of 4
  // gives 0.2, which a backup calls "Good" and the analysis "Fair".
  const results = Array.from({ length: 74 }, (_, i) => result(`${i}`, 74 - i, i < lead ? 'One+' : 'One-'));
  expect(buildItemAnalysis(lesson, results, '').items[0]).toMatchObject({ discriminationLabel });
});

test('a block of pairs stays one item when its wording was changed', () => {
  const taken = (student: string, match: string) => {
    // Written in lesson order; `placesOfSet` then puts the marks in the order in which SET 1 asks
    // them.
    const marks = ['One+', 'Essay+', `${match}+`, `${match}+`, `${match}-`, 'Six-'];
    const asked = placesOfSet(lesson, 'SET 1').map(place => marks[place]);
    return result(student, 3, asked.join(' '));
  };
  // The lesson doesn't know "Pair", but the other questions still stand where they were, so the
  // position tells the item: 2 of 3 pairs right for two students, 4 of 6.
  const { items } = analyzeItems([taken('a', 'Pair'), taken('b', 'Match')], lesson, []);
  expect(items.map(item => [item.itemNumber, item.correctCount, item.totalResponses])).toEqual([
    [1, 2, 2],
    [5, 4, 6],
    [6, 0, 2],
  ]);
});

// The letters are collected from the first student alone. The second adds three responses but must
// not repeat the key.
test('a block of pairs has the letters of all its pairs for a key', () => {
  const pairs = ['B', 'A', 'B'].map(correct => ({ question: 'Match', correct, type: 'matching-item' }));
  const taken = (student: string) => ({ ...result(student, 0, 'One+'), answers: pairs }) as unknown as Result;
  const [item] = analyzeItems([taken('a'), taken('b')], lesson, []).items;
  expect([item.correctAnswer, item.totalResponses]).toEqual(['B, A, B', 6]);
});

test('the pairs of one student don’t tell the strong from the weak', () => {
  // Splitting at "+" gives one more than the number of right answers, so "++-" scores 3 and "+--"
  // scores 2.
  const taken = (student: string, marks: string) =>
    result(student, marks.split('+').length, [...marks].map(mark => `Match${mark}`).join(' '));
  const dOf = (...results: Result[]) => analyzeItems(results, lesson, []).items[0].discriminationIndex;
  // Alone, the student is in both groups with all three pairs, so the groups are equal. Of two
  // students each group takes one: 2/3 - 1/3.
  expect(dOf(taken('a', '+--'))).toBe(0);
  expect(dOf(taken('a', '++-'), taken('b', '+--'))).toBeCloseTo(1 / 3);
});

test('a backup has the items of the analysis, under its own names', () => {
  // The fourth result has the highest score but is still in progress, so it must not count. The
  // others have 3 of 5 answers right, hence 60 %, not the mean of their percentages, which would
  // be 50.
  const results = [
    result('1', 2, 'One+ Six+'),
    result('2', 1, 'One+ Six-'),
    result('3', 0, 'One-'),
    { ...result('4', 9, 'One+'), status: 'in_progress' as const },
  ];
  expect(buildItemAnalysis(lesson, results, '')).toMatchObject({
    lessonTitle: 'Cells',
    totalStudents: 3,
    averageScore: 1,
    averageTotal: 1.67,
    averagePercentage: 60,
    items: [
      {
        itemNumber: 1,
        question: 'One',
        correctCount: 2,
        incorrectCount: 1,
        difficultyIndex: 0.667,
        difficultyLabel: 'Moderate',
        discriminationIndex: 1,
        discriminationLabel: 'Very Good',
      },
      {
        itemNumber: 6,
        question: 'Six',
        totalAnswered: 2,
        correctCount: 1,
        upperGroupCorrect: 1,
        lowerGroupCorrect: 0,
      },
    ],
  });
  // With no completed result there is nothing to divide by, and no averages are given.
  expect(buildItemAnalysis(lesson, results.slice(3), '')).toEqual({
    lessonTitle: 'Cells',
    totalStudents: 0,
    items: [],
  });
});

describe('a lesson taken in several question sets', () => {
  const choice = (question: string): Partial<Question> => ({
    question,
    options: ['Yes', 'No'],
    correctAnswer: 0,
  });
  // The essay holds place 3, so Weight and Mass are items 4 and 5 though no essay shows up in the
  // analysis.
  const quiz = readLesson({
    id: 9,
    title: 'Forces',
    classroom_code: 'FORCE1',
    question_pages: [
      { type: 'multiple-choice', questions: [choice('Push'), choice('Pull')] },
      { type: 'essay', questions: [{ type: 'essay', question: 'Tell' }] },
      { type: 'multiple-choice', questions: [choice('Weight'), choice('Mass')] },
    ],
  });

  // Ten students: 27 % are three, so Dan, Eva and Fe are the weakest, Jo, Kim and Lea the strongest.
  const class10 = [
    // name, set, right answers to: Push Pull Weight Mass
    ['Ana', 'SET 3', '++--'],
    ['Ben', 'SET 7', '+-+-'],
    ['Cel', 'SET 12', '++--'],
    ['Dan', 'SET 2', '+---'],
    ['Eva', 'SET 16', '+---'],
    ['Fe', 'SET 5', '---+'],
    ['Jo', 'SET 1', '++++'],
    ['Kim', 'SET 2', '++++'],
    ['Lea', 'SET 9', '+++-'],
    ['Max', 'SET 20', '++-+'],
  ].map(([name, assigned_set, marks]) => {
    const pages = studentPages(quiz, assigned_set);
    const asked = questionItems({ questionPages: pages, questions: [] }).map(({ question }) => question);
    // Marks are looked up by text because each set has its own order. "Tell" isn't in the list, so
    // it counts as not right.
    const isRight = (question: string) => marks[['Push', 'Pull', 'Weight', 'Mass'].indexOf(question)] === '+';
    // Answers are keyed by position in the student's own set, and "0" picks the right option
    // "Yes".
    const given = Object.fromEntries(
      asked.map((question, i) => [`question-${i}`, isRight(question) ? '0' : '1']),
    );
    const { answers, correct } = gradeAttempt({ questionPages: pages, questions: [] }, given);
    const row = {
      lessonId: 9,
      studentLrn: name,
      studentName: name,
      assignedSet: assigned_set,
      score: correct,
      correct,
      total: 5,
    };
    // The answers of some attempts are stored as given, and graded when they are read.
    return { ...row, status: 'completed', answers: name === 'Max' ? given : answers } as unknown as Result;
  });

  test('agrees with the calculation by hand', () => {
    // Lea and Max both have 3 right. Equal scores keep their order, so Lea is in the upper group
    // and Max isn't.
    const { items, remedialItems } = analyzeItems(class10, quiz, []);
    const rows = items.map(item => [
      item.itemNumber,
      item.question,
      item.difficultyIndex,
      item.discriminationIndex,
    ]);
    expect(rows).toEqual([
      [1, 'Push', 9 / 10, (3 - 2) / 3],
      [2, 'Pull', 6 / 10, (3 - 0) / 3],
      [4, 'Weight', 4 / 10, (3 - 0) / 3],
      [5, 'Mass', 4 / 10, (2 - 1) / 3],
    ]);
    // Pull has exactly 0.6, which is not below the limit.
    expect(remedialItems.map(({ question }) => question)).toEqual(['Weight', 'Mass']);
  });

  const told = (lesson: typeof quiz | undefined, results = class10) =>
    analyzeItems(results, lesson, []).items.map(
      item => `${item.itemNumber} ${item.question} ${item.correctCount}/${item.totalResponses}`,
    );
  // The correct option stays the first one, so new options also change the text of the key, while
  // a new wording alone keeps it.
  const reworded = (wording: string, options = ['Yes', 'No']) => ({
    ...quiz,
    questionPages: quiz.questionPages!.map(page => ({
      ...page,
      questions: page.questions.map(item =>
        item.question === 'Weight' ? { ...item, question: wording, options } : item,
      ),
    })),
  });

  test('knows a question whose wording was changed since', () => {
    // The item shows the old wording since its text is taken from the first answer counted.
    const counts = ['1 Push 9/10', '2 Pull 6/10', '4 Weight 4/10', '5 Mass 4/10'];
    expect(told(reworded('What is weight?'))).toEqual(counts);
  });

  test('counts no answers for a question that has taken the place of theirs', () => {
    // The key is now "Heat" instead of "Yes", so the old answers belong to another question. They
    // go behind the five places, as number 6. Max is left out because his answers would be graded
    // against the new question.
    const counts = ['1 Push 8/9', '2 Pull 5/9', '5 Mass 3/9', '6 Weight 4/9'];
    const replaced = reworded('What melts ice?', ['Heat', 'Salt']);
    expect(told(replaced, class10.slice(0, 9))).toEqual(counts);
    const backup = buildItemAnalysis(replaced, class10.slice(0, 9), '').items;
    // Unlike the analysis, a backup lists the essay, with no right answers as long as nobody has
    // scored it.
    expect(
      backup.map(item => `${item.itemNumber} ${item.question} ${item.correctCount}/${item.totalAnswered}`),
    ).toEqual([...counts.slice(0, 2), '3 Tell 0/9', ...counts.slice(2)]);
  });

  test('mixes no questions when their lesson is gone or asks others', () => {
    const counts = ['Mass 4/10', 'Pull 6/10', 'Push 9/10', 'Weight 4/10'];
    // Without their lesson, items are numbered as they first turn up, so the numbers are cut off
    // before comparing.
    const questions = (items: string[]) => items.map(item => item.replace(/^\d+ /, '')).sort();
    // Another lesson that still shares the question "Mass", which is enough for it to be used for
    // numbering.
    const others = { ...quiz, id: 10, questionPages: reworded('Heat').questionPages.slice(2) };
    // Max's answers are stored as given: nothing tells what they answer once the lesson is gone.
    const graded = class10.slice(0, 9);
    const ofNine = ['Mass 3/9', 'Pull 5/9', 'Push 8/9', 'Weight 4/9'];
    expect(questions(told(undefined, graded))).toEqual(ofNine);
    expect(questions(told(others, graded))).toEqual(ofNine);
    expect(questions(told(quiz))).toEqual(counts);
    // No text in common, so this lesson is ignored and numbering starts at 1. Otherwise its one
    // question would push the items to 2 and beyond.
    const unrelated = {
      ...others,
      questionPages: others.questionPages.slice(0, 0),
      questions: [choice('Heat')],
    };
    expect(told(unrelated as typeof quiz, graded)[0]).toMatch(/^1 /);
  });

  test('is told by the same questions in a backup', () => {
    const { items } = buildItemAnalysis(quiz, class10, '');
    expect(items.map(item => `${item.question} ${item.correctCount}/${item.totalAnswered}`)).toEqual([
      'Push 9/10',
      'Pull 6/10',
      'Tell 0/10',
      'Weight 4/10',
      'Mass 4/10',
    ]);
  });
});

describe('questions with one text', () => {
  const WHICH = 'Which statement is correct?';
  const choice = (question: string, right: string): Question => ({
    ...{ type: 'multiple-choice', question, options: ['Wrong', right], correctAnswer: 1 },
  });
  // A `pairIndex` of 0 starts a new block. The two blocks in `test8` therefore stay apart despite
  // their equal text, as items 5 and 7 behind three choices.
  const pairs = ['B', 'A'].map(
    (correctAnswer, pairIndex): Question => ({
      ...{
        type: 'matching-item',
        question: 'Match them.',
        leftItem: `${pairIndex}`,
        correctAnswer,
        pairIndex,
      },
    }),
  );
  const test8 = (...choices: Question[]) =>
    readLesson({
      ...{ id: 8, title: 'Sound', classroom_code: 'SOUND8' },
      question_pages: [
        { type: 'multiple-choice', questions: choices },
        { type: 'matching', questions: [...pairs, ...pairs] },
      ],
    });
  const choices = [
    choice(WHICH, 'Sound is a wave.'),
    choice('Other', 'Yes'),
    choice(WHICH, 'Light is fast.'),
  ];
  const asWritten = test8(...choices);
  // Everybody knows what sound is, and nobody that light is fast.
  const results = ['SET 1', 'SET 4', 'SET 7', 'SET 9'].map(assigned_set => {
    const pages = studentPages(asWritten, assigned_set);
    // "0" picks "Wrong" where light is the right answer, and "1" picks the right option elsewhere.
    // The pairs also get "1", which is none of their letters.
    const given = pages
      .flatMap(({ questions }) => questions)
      .map(({ options }, index) => [`question-${index}`, options?.includes('Light is fast.') ? '0' : '1']);
    const { answers } = gradeAttempt({ questionPages: pages, questions: [] }, Object.fromEntries(given));
    return { lessonId: 8, studentLrn: assigned_set, assignedSet: assigned_set, answers } as unknown as Result;
  });

  // With a mended key the places still fit, so position tells the equal texts apart. With a
  // question struck out, seven answers no longer fit six places and the keys decide: "Light is
  // fast." matches none and becomes item 7.
  test.each([
    ['as it was taken', asWritten, ['1 4/4', '2 4/4', '3 0/4', '5 0/8', '7 0/8']],
    [
      'with a key mended since',
      test8(choices[0], choices[1], { ...choices[2], correctAnswer: 0 }),
      ['1 4/4', '2 4/4', '3 0/4', '5 0/8', '7 0/8'],
    ],
    ['with one of them struck out since', test8(...choices.slice(0, 2)), ['1 4/4', '2 4/4', '7 0/4']],
  ])('are items of their own in a lesson %s', (_, lesson, items) => {
    const told = analyzeItems(results, lesson, []).items.map(
      item => `${item.itemNumber} ${item.correctCount}/${item.totalResponses}`,
    );
    // Compares just the items named, so the last case leaves open where the pairs go.
    expect(told).toEqual(expect.arrayContaining(items));
  });
});
