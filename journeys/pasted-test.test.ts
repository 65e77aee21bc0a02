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

const HTML = `<html xmlns:o="urn:schemas-microsoft-com:office:office"><head><style><!-- p.MsoNormal {margin:0in;} --></style></head><body><!--StartFragment-->
${line('Name: __________')}${line('<b>I. Multiple Choice.</b> Encircle the letter of the correct answer.')}
${numbered(1, 'What is 10<sup>3</sup>?')}${line('a. 30 b. 103 c. 1,000')}
${numbered(2, 'Which unit measures area?')}${line('a. m b. m<sup>2</sup> c. m<sup>3</sup>')}
${line('<b>II. True or False</b>')}${numbered(1, 'H<sub>2</sub>O is water.')}
${line('<b>III. Identification</b>')}${numbered(4, 'How dense is aluminium?')}
${line('<b>IV. Read the text, and write the tool.</b>')}${line('Ana filled a cup with water and put it on a scale.')}
${numbered(5, 'What measures its mass?')}<!--EndFragment--></body></html>`;

const TEXT = `Name: __________
I. Multiple Choice. Encircle the letter of the correct answer.
1.\tWhat is 103?
a. 30 b. 103 c. 1,000
2.\tWhich unit measures area?
a. m b. m2 c. m3
II. True or False
1.\tH2O is water.
III. Identification
4.\tHow dense is aluminium?
IV. Read the text, and write the tool.
Ana filled a cup with water and put it on a scale.
5.\tWhat measures its mass?
`;

const ANSWERS: Record<string, string> = {
  'What is 10³?': '1,000',
  'Which unit measures area?': 'm²',
  'H₂O is water.': 'True',
  'How dense is aluminium?': '2.7 g/cm3',
  'Read the text, and write the tool. Ana filled a cup with water and put it on a scale. What measures its mass?':
    'scale',
};

async function pasteFromWord(page: Page, html: string, text: string): Promise<void> {
  await page.evaluate(
    ([html, text]) => {
      const fill = (event: ClipboardEvent) => {
        event.clipboardData!.setData('text/html', html);
        event.clipboardData!.setData('text/plain', text);
        event.preventDefault();
      };
      document.addEventListener('copy', fill, { once: true });
      document.execCommand('copy');
    },
    [html, text],
  );
  await page.getByRole('textbox', { name: /Questions$/ }).press('Control+V');
}

test('a test pasted from Word, and its key afterwards, reach a student as they were meant', async () => {
  const teacher = await openDashboard(school, 'computer');
  const said = agree(teacher);
  await choose(teacher, 'Lessons');
  await teacher.getByRole('button', { name: 'Create Lesson' }).click();
  const editor = teacher.getByRole('dialog', { name: 'Create New Lesson' });
  await editor.getByLabel('Lesson Title').fill('Measures');
  await editor.getByLabel('Subject').fill('Science');
  await editor.getByLabel('Unique Lesson Code').fill('PASTED');
  await editor.getByLabel('Start Date & Time').fill('2020-01-01T08:00');
  await editor.getByLabel('End Date & Time').fill('2090-01-01T08:00');
  await pasteFromWord(teacher, HTML, TEXT);
  // Many teachers keep the key in another file. Its parts begin with 1 again, as those of the test do.
  await pasteFromWord(teacher, '', 'Answer key: 1. C 2. B 1. True');
  await editor.getByText('3 questions understood').waitFor();
  await editor.getByRole('button', { name: 'Page 2', exact: true }).click();
  await pasteFromWord(teacher, line('Key: 4. 2.7 g/cm<sup>3</sup> 5. scale'), 'Key: 4. 2.7 g/cm3 5. scale');
  await editor.getByText('Ready to publish').waitFor();
  await editor.getByRole('button', { name: 'Publish Lesson' }).click();
  await teacher.getByText('CODE: PASTED').waitFor();
  expect(said.filter(text => /[❌⚠]/u.test(text))).toEqual([]);

  const student = await school.open('student-portal', 'phone');
  agree(student);
  await enterLesson(student, 'PASTED', school.platform.signIns!.student.username);
  await startAssessment(student);
  await answerQuestions(student, question => ANSWERS[question]);
  await student.getByRole('button', { name: 'Submit Assessment' }).click();
  await student.getByText('5 out of 5 correct').waitFor();
});
