/*
 * Pastes test papers into the lesson editor the way teachers do, from Word, from a website and as
 * plain text, and checks what the editor makes of them. The samples at the top are the input, and
 * ANSWERS holds what a student should then see and choose. Text travels over the browser's real
 * clipboard: the paste helpers fill it and press Control+V, and cut leaves a piece on it for the
 * caller to paste elsewhere. The first test splits one paper over several pages, and the second
 * publishes a lesson and takes it as a student.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { agree, openSchool } from './school';
import { answerQuestions, enterLesson, startAssessment } from './student';
import { choose, openDashboard } from './teacher';

const school = openSchool();

/** A numbered line as Word puts it on the clipboard. */
const numbered = (number: number, html: string) =>
  `<p class=MsoListParagraph style='text-indent:-.25in;mso-list:l0 level1 lfo1'><![if !supportLists]><span
  style='mso-list:Ignore'>${number}.<span style='font:7.0pt "Times New Roman"'>&nbsp;&nbsp; </span></span><![endif]>${html}<o:p></o:p></p>`;
const line = (html: string) => `<p class=MsoNormal>${html}<o:p></o:p></p>`;

/**
 * Question 1 has its choices on one line and question 2 has them on separate lines. The
 * superscripts carry meaning: without them 10³ reads as 103, which is also one of the wrong
 * choices.
 */
const CHOICES_HTML = `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><style><!-- p.MsoNormal {margin:0in;} --></style></head><body><!--StartFragment-->
${line('Name: __________')}${line('<b>I. Multiple Choice (2 points each)</b>')}${line('Directions: Encircle the letter of the correct answer.')}
${numbered(1, 'What is 10<sup>3</sup>?')}${line('a. 30 b. 103 c. 1,000')}
${numbered(2, 'Which unit measures area?')}${line('a. m')}${line('b. m<sup>2</sup>')}${line('c. m<sup>3</sup>')}<!--EndFragment--></body></html>`;

/**
 * The plain text that accompanies the HTML on the clipboard. It has lost the superscripts, so a
 * lesson that shows 10³ must have been read from the HTML.
 */
const CHOICES = `Name: __________
I. Multiple Choice (2 points each)
Directions: Encircle the letter of the correct answer.
1.\tWhat is 103?
a. 30 b. 103 c. 1,000
2.\tWhich unit measures area?
a. m
b. m2
c. m3
`;

/**
 * The key stands on a single line and in Filipino; the student is expected to find True and False.
 */
const STATEMENTS = `II. Tama o Mali
____1. Ang tubig ay H₂O.
____2. Ang yelo ay mainit.
Susi sa Pagwawasto: 1. Tama 2. Mali
`;

/**
 * The numbers start again in each part, so "1." in the key means b, T or Jupiter depending on the
 * numeral above it.
 */
const WHOLE_TEST = `Science 5
I. Multiple Choice
1. Which is a solid?
a. air
b. rock
2. Which gives light?
a. the Sun
b. a stone

II. True or False
1. The Sun is a star.
2. Ice is a gas.

III. Identification
1. The largest planet
2. The red planet

Answer Key
I.
1. b
2. a
II.
1. T
2. F
III.
1. Jupiter
2. Mars`;

/**
 * Here the answer follows its question directly, with no key at the end.
 */
const IDENTIFICATION = `III. Identification
1. How dense is aluminium?
Answer: 2.7 g/cm3
`;

/**
 * The right choice is marked by a tick, and the question makes sense only while the underlining
 * can be seen. ANSWERS expects the underlined word in quotation marks.
 */
const QUIZ_SITE = `<p>Which part of speech is the underlined word?</p>
  <ol><li>The boy <u>runs</u>.<ol type="a"><li>noun</li><li>verb ✅</li></ol></li></ol>`;

/**
 * Keyed by the question exactly as the student's page shows it, so a superscript or quotation mark
 * lost on the way leaves the lookup undefined.
 */
const ANSWERS: Record<string, string> = {
  'What is 10³?': '1,000',
  'Which unit measures area?': 'm²',
  'Ang tubig ay H₂O.': 'True',
  'Ang yelo ay mainit.': 'False',
  'How dense is aluminium?': '2.7 g/cm3',
  'The boy “runs”.': 'verb',
};

async function pasteFromWord(page: Page, html: string, text: string): Promise<void> {
  await page.evaluate(
    ([html, text]) => {
      // A copy handler can put both flavours on the clipboard. preventDefault makes the browser
      // write these data instead of the current selection.
      const fill = (event: ClipboardEvent) => {
        event.clipboardData!.setData('text/html', html);
        event.clipboardData!.setData('text/plain', text);
        event.preventDefault();
      };
      // Taken off after one event, so a later copy in the same page is left alone.
      document.addEventListener('copy', fill, { once: true });
      document.execCommand('copy');
    },
    [html, text],
  );
  // A role query passes over hidden elements, so this finds the box of the page that is open in
  // the editor.
  await page.getByRole('textbox', { name: /Questions$/ }).press('Control+V');
}

/**
 * The HTML is what the browser itself puts on the clipboard for a selection, not a string written
 * by the test. The clipboard outlives the tab, which can therefore be closed before pasting.
 */
async function pasteFromWebsite(page: Page, html: string): Promise<void> {
  const site = await page.context().newPage();
  await site.setContent(html);
  await site.keyboard.press('Control+A');
  await site.keyboard.press('Control+C');
  await site.close();
  await page.getByRole('textbox', { name: /Questions$/ }).press('Control+V');
}

/** Cuts out what stands between two texts, or from the first to the end. */
async function cut(page: Page, from: string, to?: string): Promise<void> {
  const box = page.getByRole('textbox', { name: /Questions$/ });
  const text = await box.inputValue();
  // indexOf takes the first occurrence, so the character after a numeral matters: "II. " finds the
  // heading of the part, while "II.\n" finds the same numeral in the answer key.
  const ends = [text.indexOf(from), to ? text.indexOf(to) : text.length];
  await box.evaluate(
    (area, [start, end]) => (area as HTMLTextAreaElement).setSelectionRange(start, end),
    ends,
  );
  await box.press('Control+X');
}

test('a whole test of several parts becomes a lesson by what the page says', async () => {
  const teacher = await openDashboard(school, 'computer');
  await choose(teacher, 'Lessons');
  await teacher.getByRole('button', { name: 'Create Lesson' }).click();
  const editor = teacher.getByRole('dialog', { name: 'Create New Lesson' });
  const box = editor.getByRole('textbox', { name: /Questions$/ });
  const open = (page: string) => editor.getByRole('button', { name: page, exact: true }).click();
  // The other pages are only hidden.
  const says = (text: string) => editor.getByText(text).filter({ visible: true }).waitFor();
  await pasteFromWord(teacher, '', WHOLE_TEST);
  // Each round takes one part and its piece of the key out of Page 1. In the second round nothing
  // stands between part III and the key any more, so the cut ends at "Answer".
  for (const { type, questions, answers, page } of [
    { type: 'True or False', questions: ['II. ', 'III. '], answers: ['II.\n', 'III.\n'], page: 'Page 2' },
    { type: 'Identification', questions: ['III. ', 'Answer'], answers: ['III.\n'], page: 'Page 3' },
  ]) {
    await says('Questions of another type need a page of their own');
    await cut(teacher, questions[0], questions[1]);
    await open('Add Page');
    await editor.getByRole('combobox', { name: 'Select Assessment Type' }).selectOption(type);
    await box.press('Control+V');
    await says('If you have an answer key');
    await open('Page 1');
    await cut(teacher, answers[0], answers[1]);
    await open(page);
    await box.press('Control+End');
    // The piece cut from the key brings its numeral and its lines but not this heading, so the
    // heading is typed first.
    await teacher.keyboard.type('\nAnswer Key\n');
    await box.press('Control+V');
    await says('2 questions understood');
    // The next round cuts from the box that is visible, which must be that of Page 1 again.
    await open('Page 1');
  }
  // What remains is the key of part I, with 1. b and 2. a. It is pasted back into the page it came
  // from, which must now hold questions of one type.
  await cut(teacher, 'Answer Key');
  await box.press('Control+V');
  await says('2 questions understood');
  await editor.getByText('Questions of another type').waitFor({ state: 'detached' });
});

test('the parts of a test, pasted from Word and a website into pages of their types, reach a student as they were meant', async () => {
  const teacher = await openDashboard(school, 'computer');
  const said = agree(teacher);
  await choose(teacher, 'Lessons');
  await teacher.getByRole('button', { name: 'Create Lesson' }).click();
  const editor = teacher.getByRole('dialog', { name: 'Create New Lesson' });
  await editor.getByLabel('Lesson Title').fill('Measures');
  await editor.getByLabel('Subject').fill('Science');
  await editor.getByLabel('Unique Lesson Code').fill('PASTED');
  // A start long past and an end far ahead keep the lesson open whenever the test runs.
  await editor.getByLabel('Start Date & Time').fill('2020-01-01T08:00');
  await editor.getByLabel('End Date & Time').fill('2090-01-01T08:00');
  await pasteFromWord(teacher, CHOICES_HTML, CHOICES);
  // Many teachers keep the key in another file.
  await pasteFromWord(teacher, '', 'Answer Key\n1. C\n2. B');
  await editor.getByText('2 questions understood').waitFor();
  for (const [type, text] of [
    ['True or False', STATEMENTS],
    ['Identification', IDENTIFICATION],
  ]) {
    await editor.getByRole('button', { name: 'Add Page' }).click();
    await editor.getByRole('combobox', { name: 'Select Assessment Type' }).selectOption(type);
    await pasteFromWord(teacher, '', text);
  }
  await editor.getByRole('button', { name: 'Add Page' }).click();
  await pasteFromWebsite(teacher, QUIZ_SITE);
  await editor.getByText('“Which part of speech is the underlined word?”').waitFor();
  await editor.getByText('Ready to publish').waitFor();
  await editor.getByRole('button', { name: 'Publish Lesson' }).click();
  await teacher.getByText('CODE: PASTED').waitFor();
  // The messages shown to the teacher were collected from the start, and none may carry a sign of
  // failure or warning.
  expect(said.filter(text => /[❌⚠]/u.test(text))).toEqual([]);

  const student = await school.open('student-portal', 'phone');
  agree(student);
  await enterLesson(student, 'PASTED', school.platform.signIns!.student.username);
  await startAssessment(student);
  await answerQuestions(student, question => ANSWERS[question]);
  await student.getByRole('button', { name: 'Submit Assessment' }).click();
  // Two choices, two statements, one identification and one website question make six.
  await student.getByText('6 out of 6 correct').waitFor();
});
