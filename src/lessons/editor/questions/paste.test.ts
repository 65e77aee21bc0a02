/*
 * Checks in a real browser what a paste into the question areas of the lesson editor leaves there.
 * `paste` sends a made-up event with plain text and HTML; the page either cancels it and inserts
 * its own version by command, or leaves it alone, which the helper reports as 'as the browser
 * does'. Each test starts from a newly opened lesson dialog and mostly uses the multiple-choice
 * area of page 1. Many tests then run the browser's own Undo and Redo, so the number and order of
 * the commands are part of what is checked.
 */
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { page } from '../../../core/page';
import { find, type, until } from '../../../testing/screen';
import { signInTeacher } from '../../testing';
import { editorDialog } from '../editor-form';

const area = () => find('#quiz-questions-input-1');

/** Answers what stands in the text afterwards. What the page leaves to the browser, no test can paste. */
function paste(plain: string, html = '', into = area()): string {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', plain);
  clipboardData.setData('text/html', html);
  // The page inserts with `execCommand`, which works on the focused field, at its cursor or
  // selection.
  into.focus();
  // `dispatchEvent` answers false once a handler has called `preventDefault`, so true means that
  // the page did not take the paste over.
  const isLeft = into.dispatchEvent(
    new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
  );
  return isLeft ? 'as the browser does' : into.value;
}

beforeEach(async () => {
  await signInTeacher();
  page.showAddLessonModal();
  await until(() => editorDialog().classList.contains('active'));
});

// Each row holds the plain text, the HTML and the result. HTML with other words than the plain
// text is ignored, as in 'Q: other 10<sup>3</sup>', and so is HTML that adds nothing. Numbers of a
// list come from its markup: `<li value=4>` in a list of type `a` becomes 'd.'.
test.each([
  [
    'Q: 103 cm2',
    '<p>Q: 10<sup>3</sup>\ncm<span style="font-size:9pt; vertical-align: super">2</span></p>',
    'Q: 10³ cm²',
  ],
  [
    'Q:\tH2O, 1st, xa+b',
    'Q: H<sub>2</sub>O, 1<sup>st</sup>, x<sup><i>a</i>+b</sup>',
    'Q:\tH₂O, 1st, x^(a+b)',
  ],
  [
    'Q: What?\r\na. a2\r\nb. 𝑦',
    'Q: What?<ol type="a"><li>a<sup>2</sup><li><img></ol>',
    'Q: What?\na. a²\nb. 𝑦',
  ],
  ['Q: 103', 'Q: other 10<sup>3</sup>', 'as the browser does'],
  ['Q: 103', '<b>Q: 103</b>', 'as the browser does'],
  [
    'What do the underlined words mean?\nThe big boy runs home.\na. walks b. hurries. c. goes d. "is"\nWho ran?',
    `<p>What do the underlined words mean?<br>The <u>big <span>boy</span></u> <u>ru</u><b><u>ns</u></b> home.<br>
      a. walks b. <u>hurries</u>. <u>c. goes</u> d. "<u>is</u>"<p><u>Who ran?</u>`,
    'What do the underlined words mean?\nThe “big boy” “runs” home.\na. walks b. hurries. c. goes d. "is"\nWho ran?',
  ],
  [
    'Q: Which is the underlined digit in 456?',
    'Q: Which is the underlined digit in 4<span style="text-decoration: underline">5</span>6?',
    'Q: Which is the underlined digit in 4“5”6?',
  ],
  [
    '1. Hot?\na) ice\nfire',
    '<ol><li>1. Hot?<ol style="list-style-type: lower-alpha; list-style-position: inside"><li>a) ice<li>fire</ol></ol>',
    'Q: Hot?\nA) ice\nB) fire',
  ],
  ['Jupiter', '<ol type="a"><li>Jupiter</li></ol>', 'as the browser does'],
  ['Salungguhitan ang pandiwa.', 'Salungguhitan ang <u>pandiwa</u>.', 'as the browser does'],
  [
    'Which is 22?\nfour\ntwo\nWhich is odd?\nfour\n\nfive\nBye',
    `<ol start=3><li>Which is 2<sup>2</sup>?<ol style="list-style: inside upper-alpha"><li>four<li>two</ol>
      <li>Which is odd?<ol type=a><li>four<li value=4><p>five</p></ol></ol><ul><li>Bye</ul>`,
    'Q: Which is 2²?\nA) four\nB) two\nQ: Which is odd?\na. four\n\nd. five\nBye',
  ],
  // A line to write on, but not in front of a number, nor between words that are underlined too
  [
    'Q: It is (     ).\t\n     1. Hot\nRed is      ',
    '<p>Q: It is (<u>\n    </u>).\t</p>\n<p><u>     </u>1. Hot</p>\n<p>Red is <u>     </u></p>',
    'Q: It is (_____).\t\n     1. Hot\nRed is _____',
  ],
  [
    'Column A\tColumn B\nThe big boy saw \t legs.',
    '<u>Column A</u><u>\t</u><u>Column B</u><br>The <u>big</u><u> </u><u>boy </u>saw <u>\t</u> legs.',
    'Column A\tColumn B\nThe big boy saw _____ legs.',
  ],
  [
    'Q: A \t has eight legs.',
    `Q: A <u><span style='mso-tab-count:1'>\xa0\xa0\xa0\xa0 </span></u> has eight legs.`,
    'Q: A _____ has eight legs.',
  ],
])('%j is pasted with what only its HTML shows', (plain, html, expected) => {
  expect(paste(plain, html)).toBe(expected);
});

test('Undo takes a paste back', () => {
  area().value = 'Q: ';
  // Position 3 is right behind 'Q: ', where the text joins the line.
  area().setSelectionRange(3, 3);
  expect(paste('x2', 'x<sup>2</sup>')).toBe('Q: x²');
  document.execCommand('undo');
  expect(area().value).toBe('Q: ');
});

test('Undo takes back pasted lines apart from what was typed before and after them', async () => {
  area().focus();
  await userEvent.keyboard('Q: Hot?');
  // The choices get a blank line above them because 'Q: Hot?' is a finished line and 'A)' begins
  // one.
  const pasted = paste('A) ice\nB) fire\n');
  expect(pasted).toBe('Q: Hot?\n\nA) ice\nB) fire\n');
  await userEvent.keyboard('C');
  // Takes back the 'C' alone. The paste ends in a line break at the end of the text, so it goes in
  // by `insertText`, which Chromium would join with the typing around it if the selection were not
  // set before and after.
  document.execCommand('undo');
  expect(area().value).toBe(pasted);
  document.execCommand('undo');
  expect(area().value).toBe('Q: Hot?');
});

test('lines that a phone keyboard types at once are a paste', async () => {
  area().focus();
  // Single letters come as `insertText` too, but without a line break, and must stay plain typing.
  await userEvent.keyboard('Hot?');
  expect(area().value).toBe('Hot?');
  area().select();
  const typed = new InputEvent('beforeinput', {
    inputType: 'insertText',
    data: '1. Hot?\na. ice\nb. fire *',
    bubbles: true,
    cancelable: true,
  });
  // False, because the page turns the input into a paste event, and when that is taken over it
  // cancels the input as well. The selected 'Hot?' is replaced.
  expect(area().dispatchEvent(typed)).toBe(false);
  expect(area().value).toBe('Q: Hot?\nA) ice\nB) fire [correct]');
});

test('an answer key that is moved within its box stays as it is, and the next one from elsewhere is read', () => {
  area().value = 'Q: Hot?\nA) ice\nB) fire\n';
  // Sends the same drop both times, so only the drag events before it can make the difference.
  const isLeftToBrowser = () =>
    area().dispatchEvent(
      new InputEvent('beforeinput', {
        inputType: 'insertFromDrop',
        data: 'Answer Key\n1. b',
        bubbles: true,
        cancelable: true,
      }),
    );
  area().focus();
  // Marks the area as the source of the drag, and a drop on the same area is then a move and no
  // paste.
  area().dispatchEvent(new DragEvent('dragstart', { bubbles: true }));
  expect([isLeftToBrowser(), area().value]).toEqual([true, 'Q: Hot?\nA) ice\nB) fire\n']);
  // The end of the drag clears the source. The same drop now counts as one from elsewhere, and '1.
  // b' marks the second choice.
  area().dispatchEvent(new DragEvent('dragend', { bubbles: true }));
  expect([isLeftToBrowser(), area().value]).toEqual([false, 'Q: Hot?\nA) ice\nB) fire [correct]\n']);
});

test('a test that is dragged over from another window is a paste, too', () => {
  const dataTransfer = new DataTransfer();
  dataTransfer.setData('text/html', '<ol><li>Half of 10<sup>2</sup>?<br>a. 50 *<br>b. 5</li></ol>');
  area().focus();
  // The drop has to come first: its HTML is kept for the `beforeinput` event that follows, which
  // carries only plain text. That is how '102' becomes '10²'.
  area().dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }));
  const data = 'Half of 102?\na. 50 *\nb. 5';
  const dropped = { inputType: 'insertFromDrop', data, bubbles: true, cancelable: true };
  expect(area().dispatchEvent(new InputEvent('beforeinput', dropped))).toBe(false);
  expect(area().value).toBe('Q: Half of 10²?\nA) 50 [correct]\nB) 5');
});

const printed = `I. Multiple Choice (2 points each)
1.\tWhat is 2 + 2?
a. 3\tb. 4
2.\tWhat is 3 + 3?
a. 6\tb. 7
`;
/**
 * What `printed` becomes: the section heading stays, numbers turn into 'Q:', and choices that
 * shared a line get one each. Nothing is marked, as there is no key.
 */
const written = `I. Multiple Choice (2 points each)
Q: What is 2 + 2?
A) 3
B) 4
Q: What is 3 + 3?
A) 6
B) 7`;

test('a printed test becomes the format, and Undo brings back what was pasted', () => {
  expect(paste(printed)).toBe(written);
  // The page inserts the trimmed original first and then replaces it, which makes two steps. One
  // Undo shows the original, and two lead back to the empty area.
  document.execCommand('undo');
  expect(area().value).toBe(printed.trim());
  document.execCommand('redo');
  expect(area().value).toBe(written);
  document.execCommand('undo');
  document.execCommand('undo');
  expect(area().value).toBe('');
});

test('a key that is pasted later marks the questions, and one that does not fit stays in view', async () => {
  paste(printed);
  await until(() => find('.question-check').textContent?.includes('If you have an answer key'));
  // One answer for two questions doesn't fit, so the key is left below the text and nothing is
  // marked.
  expect(paste('Answer Key\n1. b')).toBe(`${written}\n\nAnswer Key\n1. b\n`);
  document.execCommand('undo');
  // `replace` changes the first match only, and the first '4' and the first '6' are the right
  // choices 'B) 4' and 'A) 6'.
  const marked = written.replace('4', '4 [correct]').replace('6', '6 [correct]');
  expect(paste('Answer Key\n1. b\n2. a')).toBe(`${marked}\n`);
  await until(() => find('.question-check').textContent?.includes('2 questions understood'));
  // The next quiz comes below the last question.
  expect(paste('1. Hot?\na. ice\nb. fire *')).toBe(`${marked}\nQ: Hot?\nA) ice\nB) fire [correct]`);
  // Two steps for the quiz, the original and its format, and one for the key. The line break that
  // was put in ahead of the key can remain, hence `trim`.
  for (let steps = 0; steps < 3; steps += 1) document.execCommand('undo');
  expect(area().value.trim()).toBe(written);
  // Undo of a typed word leaves the cursor where it was.
  document.execCommand('redo');
  // After a key the page moves the cursor to the end only if Undo has selected the replaced
  // stretch. Nothing is selected here, so the cursor must stay at 2.
  area().setSelectionRange(2, 2);
  document.execCommand('insertText', false, 'x');
  document.execCommand('undo');
  expect(area().selectionStart).toBe(2);
});

test('the heading of a key above a marked test is its title', () => {
  const marked = 'Rizal School\nKEY TO CORRECTION\n1. Hot?\na. ice\nb. fire *\n2. Cold?\na. ice *\nb. fire';
  const read = 'Rizal School\n\nQ: Hot?\nA) ice\nB) fire [correct]\nQ: Cold?\nA) ice [correct]\nB) fire';
  expect(paste(marked)).toBe(read);
  // The same test again is put below the first after a blank line; its title doesn't turn it into
  // a key.
  expect(paste(marked)).toBe(`${read}\n\n${read}`);
  area().value = written;
  // Here answers follow the heading directly, so it is no title, and it stays along with them
  // although a marked test comes after.
  expect(paste('Answer Key\n1. b\n2. a\nII. Verbs\n1. She ____.\na. go\nb. goes *')).toContain(
    'Answer Key\n1. b',
  );
});

test('answers below a typed heading are a key, and questions below one that was left over are none', () => {
  // Setting `value` moves the cursor to the end, so the paste lands right below the heading.
  const below = (text: string, into = area()) => {
    into.value = `${into.value.trim()}\n\nAnswer Key\n`;
    return paste(text, '', into).trim();
  };
  paste(printed);
  // A question with choices is no answer. It is put into the format, and the heading stays above
  // it.
  expect(below('3. Which is odd?\na. 4\nb. 5')).toContain('Answer Key\nQ: Which is odd?\nA) 4\nB) 5');
  area().value = written;
  const marked = written.replace('4', '4 [correct]').replace('6', '6 [correct]');
  expect(below('1. b\n2. a')).toBe(marked);
  // Each line begins like an answer, '1. a', but holds two choices, so both are read as questions.
  expect(below('1. a. mans   b. men\n2. a. childs   b. children')).toContain('A) childs\nB) children');
  area().value = marked;
  // Many keys bring their own heading along.
  expect(below('ANSWER KEY\n1. b\n2. a')).toBe(marked);

  // On this type the answers are words and not letters, so numbered lines could be either answers
  // or questions.
  type('#assessment-type-1', 'identification');
  const opposites = find('#identification-questions-input-1');
  paste('1. hot\n2. big', '', opposites);
  const answered = 'ID: hot\nANSWER: cold\nID: big\nANSWER: very small';
  expect(below('1. cold\n2. very small', opposites)).toBe(answered);
  // Every question has its answer by now, so the same kind of list below a heading is read as new
  // questions.
  expect(below('3. up\n4. old', opposites)).toBe(`${answered}\n\nAnswer Key\nID: up\nID: old`);
});

test('Undo takes back a key below a heading that was pasted with the test', async () => {
  const withHeading = paste(`${printed}\nAnswer Key`);
  const marked = written.replace('4', '4 [correct]').replace('6', '6 [correct]');
  // The heading from the first paste is used up together with the key; Undo has to bring it back.
  expect(paste('1. b\n2. a').trim()).toBe(marked);
  document.execCommand('undo');
  expect(area().value.trim()).toBe(withHeading);
  // The wrong key was taken back, and nothing is selected that the right one would replace.
  expect(paste('1. a\n2. b').trim()).toBe(
    written.replace('3\n', '3 [correct]\n').replace('7', '7 [correct]'),
  );
  await userEvent.keyboard('II. Grammar');
  expect(area().value).toMatch(/\nII\. Grammar$/);
  // The typed heading counts as a finished line, so the pasted sentence starts a new one after a
  // blank line.
  expect(paste('Write the letter')).toMatch(/\n\nWrite the letter$/);
  // The cursor must stand directly behind the pasted text, so that typing continues its last word.
  await userEvent.keyboard('s');
  expect(area().value).toMatch(/letters$/);
  area().click();
  expect(paste(' Be quick.')).toBe('as the browser does');
  expect(paste('Q: Hot?')).toMatch(/\n\nQ: Hot\?$/);
  area().value = 'Q: Dry?';
  area().setSelectionRange(0, 0);
  // At the very start nothing is put above. The three line breaks at the end shrink to the one
  // blank line that parts two questions.
  expect(paste('Q: Hot?\n\n\n')).toBe('Q: Hot?\n\nQ: Dry?');
  // The heading alone leaves room for answers that are typed.
  area().value = written;
  expect(paste('Answer Key\n')).toBe(`${written}\n\nAnswer Key\n`);
});

/**
 * Ends without a line break in a choice that could be complete or go on, so the pasted text has to
 * decide.
 */
const UNFINISHED = 'Q: Who?\nA) Jose Rizal';

// The text goes on a line of its own if the last line looks finished and the text looks like a
// beginning. A mark such as 'a.' is enough even behind '=', and a sign that is itself a choice, as
// in 'B) –', doesn't hold the line open.
test.each([
  [UNFINISHED, 'B. Write the name of the part.\n'],
  [UNFINISHED, '\t(c) both'],
  [UNFINISHED, '•\t“Content”: 5 points'],
  [UNFINISHED, '**Part II: Grammar**'],
  ['ESSAY: Why?', '📝 Part II'],
  ['Q: Which sign?\nA) +\nB) –', '[For numbers 2 to 3]'],
  ['Q: 2 + 2 =', 'a. 4'],
  ['ID: The smallest planet is:', 'II. Stars and galaxies'],
  ['Q: Which ends a letter?\nA) Yours truly,', 'Vocabulary\nWrite the letter.'],
  ['Q: Plants make food in their:', 'a. leaves\nb. roots'],
  ['Q: Which blood type?\nA) B-\nB) AB+', 'Situation: Ana is ill.\n'],
  ['Q: Alin ang panlapi?\nA) mag-\nB) nag-', '“Ang kabataan ang pag-asa ng bayan.”\n'],
  ['Q: Which prefix?\nA) re-\nB) un-', '3-5. Read the poem below.\n'],
  // Lines in Word often begin with a stray blank.
  [UNFINISHED, ' Write the word.\n'],
  [UNFINISHED, ' II. Verbs'],
])('behind %j, %j begins a line', (before, text) => {
  area().value = before;
  // Blanks in front of the text are dropped, but a line break at its end stays.
  expect(paste(text)).toBe(`${before}\n\n${text.trimStart()}`);
  document.execCommand('undo');
  expect(area().value).toBe(before);
  document.execCommand('redo');
  expect(area().value).toBe(`${before}\n\n${text.trimStart()}`);
});

// Here the line goes on, either because it is open, as after 'ANSWER:' or '₱', or because the text
// can't begin one, such as '/Pepe'. 'a.m.' and '3.5x' only look like marks: behind the dot comes
// another letter with a dot, or a digit.
test.each([
  [UNFINISHED, '/Pepe'],
  [UNFINISHED, ' or Pepe'],
  [UNFINISHED, '[correct]'],
  [UNFINISHED, ' [correct]\n'],
  [UNFINISHED, ' or Pepe Rizal\n'],
  ['ID: When does the sun rise?\nANSWER: 6:00', 'a.m.'],
  ['Q: If f(x) =', '2x + 3, what is f(2)?'],
  ['ANSWERS:\n1-A\n2-', 'B\n'],
  [UNFINISHED, 'II'],
  ['Q: Who?\nA) Jose ', 'Rizal'],
  ['Q: Who?\nA)', 'Jose Rizal'],
  ['Q: How much?\nA) ₱', '1,750'],
  ['ID: Line?\nANSWER: y=', '2x + 5'],
  ['Q: Who said "', 'Honor first"?\n'],
  ['ID: Who?\nANSWER:', 'Jose Rizal'],
  // A cell that is copied from a sheet ends in a line break.
  ['ID: Who?\nANSWER:', 'Jose Rizal\n'],
  ['Q: How much?\nA) ₱', '1,750\n'],
  ['ID: Who?\nANSWER: Rizal/', 'Jose Rizal\n'],
  ['Q: Solve:', '2x + 5 = 15\n'],
  ['ENUM: Name 3 kinds of:', 'renewable energy\n'],
  ['ID: Line?\nANSWER: y=', '3.5x + 2\n'],
])('behind %j, %j stays in the line', (before, text) => {
  area().value = before;
  expect(paste(text)).toBe('as the browser does');
});

test.each([1, 2, 3])('Undo and Redo of a later key work below %i tests that Enter parts', async tests => {
  for (let test = 0; test < tests; test += 1) {
    // Enter makes the break between two tests, so the page adds no blank line of its own. The
    // first test needs none.
    if (test) await userEvent.keyboard('{Enter}');
    paste('1. Capital?\na. Cebu\nb. Manila');
  }
  const unmarked = area().value;
  // The key gets as many lines as there are questions, or it would not fit. It counts on from 1 to
  // 3, although each pasted test began with '1.'.
  const marked = paste(`Answer Key\n${'1. b\n2. b\n3. b'.split('\n').slice(0, tests).join('\n')}`);
  expect(marked.trim()).toBe(unmarked.replaceAll('Manila', 'Manila [correct]'));
  document.execCommand('undo');
  expect(area().value.trim()).toBe(unmarked);
  document.execCommand('redo');
  expect(area().value).toBe(marked);
});

test.each([
  ['Answer Key\n1. b\n2. a\nAnswer Key\n1. b', 'A page takes one answer key.'],
  ['Answer Key\n1. b\n2. a\n1. Hot?\na. ice\nb. fire', 'Cut the questions out, without the answer key'],
  ['Q: Hot?\nA) ice\nB) fire\nKey to Correction\n1. b\n2. a', 'The answer key on this page marks nothing.'],
])('a key that marks nothing comes with advice: %j', async (text, advice) => {
  // Entered with `type` and not with `paste`, so that the key stands in the area just as written
  // when it is checked.
  type('#quiz-questions-input-1', text);
  await until(() => find('.question-check').textContent?.includes(advice));
});

test('a story behind the “Q:” of a question becomes part of its line, but neither questions nor choices do', () => {
  const pasteBehind = (text: string) => {
    // Position 3 is between 'Q: ' and 'Who ran?'. Only the first line is returned, because that is
    // where a story has to end up.
    area().value = 'Q: Who ran?\nA) Ana [correct]\nB) Ben';
    area().setSelectionRange(3, 3);
    return paste(text).split('\n')[0];
  };
  expect(pasteBehind('Ana ran.')).toBe('Q: Ana ran. Who ran?');
  // A single sign has neither a line break nor the end of a sentence, so it isn't taken for a
  // story.
  expect(pasteBehind('√')).toBe('as the browser does');
  expect(pasteBehind('The Race\n\nAna ran. Ben\nslept.\n')).toBe('Q: The Race Ana ran. Ben slept. Who ran?');
  for (const text of [
    'a. Eva\nb. Dan',
    'Who?\na. Eva   b. Dan\n',
    '1. Who slept?\n',
    'ID: Who slept?\nANSWER: Ben',
    '(1) Who slept?\n(2) Who ate?',
    'Who?\na. Eva\nWhere?\na. Here\n',
  ]) {
    // Only rules out that the text was joined to the old question; where it goes instead is left
    // open.
    expect(pasteBehind(text)).not.toMatch(/Q: .+ Who ran/);
  }
});

test('each page takes a test as its own type', () => {
  page.addNewPage();
  // Setting the value fires no `change` event, so the switch is called by hand.
  find('#assessment-type-2').value = 'identification';
  page.switchAssessmentType(2);
  const identification = find('#identification-questions-input-2');
  expect(paste('1. Who?\nAnswer: Rizal', '', identification)).toBe('ID: Who?\nANSWER: Rizal');
  find('#assessment-type-2').value = 'true-false';
  page.switchAssessmentType(2);
  // The same kind of box as for multiple choice. The type in the select makes the page add the
  // choices True and False.
  const truths = find('#quiz-questions-input-2');
  expect(paste('1. Ice is cold.', '', truths)).toBe('Q: Ice is cold.\nA) True\nB) False');
});

test('a test gets lines of its own above and below others, but not within one', () => {
  const test = '1. Hot?\na. ice\nb. fire *';
  const question = 'Q: Hot?\nA) ice\nB) fire [correct]';
  paste(test);
  expect(paste(test.replace('Hot', 'Warm'))).toBe(`${question}\n\n${question.replace('Hot', 'Warm')}`);
  area().value = 'Q: Dry?';
  area().setSelectionRange(0, 0);
  expect(paste(test)).toBe(`${question}\n\nQ: Dry?`);
  // Position 4 is inside 'Hot?' of the first question. With text on both sides in the line, the
  // test isn't put into the format.
  area().setSelectionRange(4, 4);
  expect(paste(test)).toBe('as the browser does');
});
