import { beforeEach, expect, test } from 'vitest';
import { page } from '../../../core/page';
import { find, until } from '../../../testing/screen';
import { lastAlert, signInTeacher } from '../../testing';
import { editorDialog } from '../editor-form';
import { builderPages } from './builder-pages';
import { populatePages, switchPage } from './page-builder';

const area = () => find('#quiz-questions-input-1');
const pages = () => builderPages().length;

/** Answers what stands in the text afterwards. What the page leaves to the browser, no test can paste. */
function paste(plain: string, html = '', into = area()): string {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', plain);
  clipboardData.setData('text/html', html);
  into.focus();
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
  ['1.\tx2\r\n2.\t𝑦=5', '<style>p{}</style><ol><li>x<sup>2</sup><li><img></ol>', '1.\tx²\n2.\t𝑦=5'],
  [
    'Who?\nRizal\nLuna\nWhy?',
    '<ol><li>Who?<ol type="a"><li>Rizal</li><li>Luna</li></ol></li><li>Why?</li></ol>',
    'Q: Who?\nA) Rizal\nB) Luna\n\nQ: Why?',
  ],
  [
    'Q: What does the underlined word mean? An arid land.\nA) dry B) wet',
    'Q: What does the underlined word mean? An <u>arid </u>land.<br>A) <u>dry</u> B) wet',
    'Q: What does the underlined word mean? An “arid” land.\nA) dry B) wet',
  ],
  [
    'Q: Underlined in “an arid land”?\nA) x2',
    'Q: Underlined in “an <u><span>arid</span> <span>land</span></u>”?<br>A) x<sup>2</sup>',
    'Q: Underlined in “an ‘arid land’”?\nA) x²',
  ],
  [
    'What does the boldfaced word mean?\n1. An arid land.\na. dry\nb. wet\n2. Drought came.\na. rain\nb. no rain',
    '<b>What does the boldfaced word mean?</b><p><b>1.</b> An <b>arid</b> land.<p>a. dry<p><b>b. wet</b><p>2. <b>Drought</b> came.<p>a. rain<p>b. no rain',
    'Q: What does the boldfaced word mean? An “arid” land.\nA) dry\nB) wet [correct]\n\nQ: What does the boldfaced word mean? “Drought” came.\nA) rain\nB) no rain',
  ],
  [
    'Q: Which is the italicized verb? Ana ran home.',
    'Q: Which is the italicized verb? Ana <span style="font-style: italic">ran</span> home.',
    'Q: Which is the italicized verb? Ana “ran” home.',
  ],
  [
    'Which?\na. a\nb. an\nAnswer: b',
    'Which?<ol type="a"><li>a</li><li>an</li></ol>Answer: b',
    'as the browser does',
  ],
  [
    '1. Hot?\na. ice\nb. fire\n2. Area?\na. 2 m  b. 3 m2\n3. Cold?\na. ice\nb. fire\n4. Dry?  a. ice  b. fire',
    `<b>1. Hot?</b><p>a. ice<p><span style='mso-list:Ignore'>b. </span><span style="color: red">fire</span><p>2. Area?<p>a. 2 m <b>b. 3 m<sup>2</sup></b>
     <p>3. Cold?<p><b>a. ice<p>b. fire</b><p>4. Dry? <b>a. ice b. fire</b>`,
    'Q: Hot?\nA) ice\nB) fire [correct]\n\nQ: Area?\nA) 2 m\nB) 3 m² [correct]\n\nQ: Cold?\nA) ice\nB) fire\n\nQ: Dry?\nA) ice\nB) fire',
  ],
  ['Q: 103', 'Q: other 10<sup>3</sup>', 'as the browser does'],
  ['Q: 103', '<b>Q: 103</b>', 'as the browser does'],
])('what only the HTML of %j tells is pasted too', (plain, html, expected) => {
  expect(paste(plain, html)).toBe(expected);
});

/** The lists of Google Docs: the one with the choices stands beside the questions, not in them. */
const DOCS = `<b style="font-weight:normal;" id="docs-internal-guid"><ol><li style="list-style-type:decimal"><p><span>Who?</span></p></li>
  <ol><li style="list-style-type:lower-alpha"><p><span>Rizal</span></p></li><li style="list-style-type:lower-alpha"><p><span
  style="font-weight:700">Luna</span></p></li></ol><li style="list-style-type:decimal"><p><span>Why?</span></p></li><ol><li
  style="list-style-type:lower-alpha"><p><span style="font-weight:700">duty</span></p></li><li style="list-style-type:lower-alpha"><p><span>fun</span></p></li></ol></ol></b>`;

test.each(['Who?\nRizal\nLuna\nWhy?\nduty\nfun', '1. Who?\na. Rizal\nb. Luna\n2. Why?\na. duty\nb. fun'])(
  'automatic lists of Google Docs, with the key in bold: %j',
  plain => {
    expect(paste(plain, DOCS)).toBe(
      'Q: Who?\nA) Rizal\nB) Luna [correct]\n\nQ: Why?\nA) duty [correct]\nB) fun',
    );
  },
);

test('Undo takes a paste back', () => {
  area().value = 'Q: ';
  area().setSelectionRange(3, 3);
  expect(paste('x2', 'x<sup>2</sup>')).toBe('Q: x²');
  document.execCommand('undo');
  expect(area().value).toBe('Q: ');
});

const printed = `Name: ____
I. Multiple Choice
1.\tWhat is 2 + 2?
a. 3\tb. 4
2.\tWhat is 3 + 3?
a. 6\tb. 7
II. Identification
3. Who wrote Noli Me Tangere?
Answer key: 1. B 2. A 3. Rizal
`;

test('a printed test becomes the format, and Undo brings back what was pasted', async () => {
  const text = paste(printed);
  expect(text).toContain('Q: What is 2 + 2?\nA) 3\nB) 4 [correct]\n\nQ: What is 3');
  await until(() => find('.question-check').textContent?.includes('2 questions understood'));
  expect(page.collectLessonFormData()!.questionPages).toMatchObject([
    { type: 'multiple-choice' },
    { type: 'identification', questionsText: 'ID: Who wrote Noli Me Tangere?\nANSWER: Rizal' },
  ]);
  document.execCommand('undo');
  expect(area().value).toBe(printed);
  expect(pages()).toBe(1);
  document.execCommand('redo');
  expect([area().value, pages()]).toEqual([text, 2]);
  document.execCommand('undo');
  document.execCommand('undo');
  expect(area().value).toBe('');
  paste(printed);
  expect(pages()).toBe(2);
});

test('a corrected test replaces the whole of the last one, and Undo brings that back', () => {
  const first = paste(printed);
  area().select();
  const corrected = paste(printed.replace('Who wrote', 'Who finished'));
  const others = () =>
    builderPages()
      .slice(1)
      .map(one => one.querySelector<HTMLTextAreaElement>('textarea[id^=ident]')!.value);
  expect(others()).toEqual(['ID: Who finished Noli Me Tangere?\nANSWER: Rizal']);
  document.execCommand('undo');
  expect(pages()).toBe(1);
  document.execCommand('undo');
  expect([area().value, others()]).toEqual([first, ['ID: Who wrote Noli Me Tangere?\nANSWER: Rizal']]);
  document.execCommand('redo');
  document.execCommand('redo');
  expect([area().value, others()]).toEqual([corrected, ['ID: Who finished Noli Me Tangere?\nANSWER: Rizal']]);

  builderPages()[1].querySelector<HTMLTextAreaElement>('textarea[id^=ident]')!.value += '\nmine';
  area().select();
  paste(printed);
  expect(others()).toHaveLength(2);
});

test('a corrected test also replaces a page that has got its key since', () => {
  const test = 'I. Choose.\n1. Hot?\na. ice\nb. fire\nII. Identification\n1. Red planet?\n2. Largest planet?';
  paste(test);
  switchPage(2);
  const identification = find('#identification-questions-input-2');
  expect(paste('Answer key: 1. Mars 2. Venus', '', identification)).toContain('ANSWER: Venus');
  switchPage(1);
  area().select();
  paste(`${test}\nAnswer key: 1. b 1. Mars 2. Jupiter`);
  expect(pages()).toBe(2);
});

test('a test that is pasted again says where its questions stand already', () => {
  const earlier = lastAlert();
  paste(printed);
  expect(lastAlert()).toBe(earlier);
  // A lesson that is opened again doesn't know which pages came from one test.
  populatePages(page.collectLessonFormData()!.questionPages, false);
  area().select();
  paste(printed.replace('2 + 2', '1 + 3'));
  expect(lastAlert()).toContain('twice: Page 2 had them already');
});

test('a key that is pasted later marks the questions that are there', async () => {
  paste('1. Hot?\na. ice\nb. fire\n2. Ice is cold.\na. True\nb. False');
  await until(() => find('.question-check').textContent?.includes('paste it into this page too'));
  const unmarked = area().value;
  expect(paste('Answer key: 1. b 2. T 3. c')).toBe(unmarked);
  expect(lastAlert()).toContain('"3. c" fits no question of this page');
  expect(lastAlert()).toContain('each of the 2 questions of this page.');
  expect(paste('Answer key\n1. b\n2. T')).toBe(
    'Q: Hot?\nA) ice\nB) fire [correct]\n\nQ: Ice is cold.\nA) True [correct]\nB) False',
  );
  document.execCommand('undo');
  expect(area().value).toBe(unmarked);
});

test('nobody is told to paste a key for enumerations, which take none', async () => {
  paste('Enumeration\n1-2. Give two gases.\n3-4. Give two metals.');
  const enumerations = find('#enumeration-questions-input-1');
  const check = () => find('#enumeration-tab-1 .question-check').textContent;
  await until(() => check()?.includes('Write the answers below this line'));
  expect(check()).not.toContain('answer key');
  paste('Answer key: 1. neon 2. argon 3. iron 4. gold', '', enumerations);
  expect(lastAlert()).toContain('or write the answers below their questions.');
});

test('where a pasted test has items to match, the editor tells which page they need', async () => {
  paste(
    '1. Hot?\na. ice\nb. fire *\nII. Match Column A with Column B.\n2. Luzon\ta. Cebu\n3. Visayas\tb. Manila',
  );
  await until(() => find('.question-check').textContent?.includes('choose “Matching Type”'));
});

test('a test of another type chooses its type', () => {
  paste('1. Who?\nSagot: Rizal');
  const own = find('#identification-questions-input-1');
  expect([find('#assessment-type-1').value, own.value]).toEqual([
    'identification',
    'ID: Who?\nANSWER: Rizal',
  ]);
});

test('the second half of a test goes below the first, but a text within a question stays as it is', () => {
  expect(paste('1. Hot?\na. ice\nb. fire *\n')).toBe('Q: Hot?\nA) ice\nB) fire [correct]\n');
  expect(paste('2. Cold?\na. ice *\nb. fire')).toContain('[correct]\nQ: Cold?\nA) ice [correct]\nB) fire');
  expect(paste('3. Dry?\na. sand *\nb. sea')).toContain('B) fire\n\nQ: Dry?\nA) sand [correct]');
  area().setSelectionRange(4, 4);
  expect(paste('1. Wet?\na. rain *\nb. fire')).toBe('as the browser does');
});
