/*
 * Walks through the generators of lesson exemplars, weekly plans and lesson plans in a real
 * browser, from the files a teacher hands in to the Word, text and print output. The tests share
 * one school, and each opens its own page or device there. Source files are built in memory by the
 * small helpers, and downloads are unpacked again with JSZip to look at what is inside. Faults are
 * planned on the school or patched into the page just before the step that should meet them, so
 * their place in a test matters.
 */
import { Document, Packer, Paragraph } from 'docx';
import { jsPDF } from 'jspdf';
import JSZip from 'jszip';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { screenProblems } from './problems';
import { agree, downloadBy, openSchool } from './school';
import { choose, signIn } from './teacher';

const school = openSchool();

/**
 * Unless a caller names a type, the file claims to be plain bytes, so the page has just its name
 * and content to tell a PDF from a Word file.
 */
const file = (name: string, buffer: Buffer, mimeType = 'application/octet-stream') => ({
  name,
  mimeType,
  buffer,
});
const pdf = (text: string) => Buffer.from(new jsPDF().text(text, 10, 10).output('arraybuffer'));
const word = (text: string) =>
  Packer.toBuffer(new Document({ sections: [{ children: [new Paragraph(text)] }] }));

/**
 * Without these permissions the browser may refuse the page's Copy button, or the readText by
 * which clipboard checks it.
 */
const open = (name: string) =>
  school.open(name, 'computer', { permissions: ['clipboard-read', 'clipboard-write'] });

const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

/**
 * Expects a page at the exemplar form. The wait at the end proves something new only where no
 * exemplar is shown yet; with one on the page it returns at once.
 */
async function generateExemplar(page: Page): Promise<void> {
  await page.getByLabel('Grade Level').selectOption('Grade 8');
  await page.getByLabel('Learning Area / Subject').selectOption('Araling Panlipunan');
  await page.getByLabel('Content / Topic').fill('Pista ng Santo Niño');
  await page.getByRole('button', { name: 'Generate Lesson Exemplar' }).click();
  await page.locator('.exemplar-container').waitFor();
}

// One long journey in which each step works on what the last one left: the edited objectives are
// looked for after the renewal, and again after the reload.
test('an exemplar is made from files, edited, renewed, copied, printed, exported and found again', async () => {
  const page = await open('lesson-exemplar');
  const archive = new JSZip().file('notes.txt', 'Each barangay honors its own patron.');
  await page
    .locator('#notes-file-input')
    .setInputFiles([
      file('guide.pdf', pdf('The festival is held every January.')),
      file('module.docx', await word('Ang pista ay bahagi ng kulturang Pilipino.')),
      file('pack.zip', await archive.generateAsync({ type: 'nodebuffer' })),
      file('parade.png', await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 40 } }), 'image/png'),
    ]);
  await page.getByText('Image (read visually)').waitFor();
  // Three of the four files give text: the PDF, the Word file and the archive with its one note.
  // The picture has the label awaited above.
  await expect.poll(() => page.getByText('Ready for AI reading').count()).toBe(3);
  await page.getByLabel('Learning Competency (MELC)').fill('Naipaliliwanag ang kahalagahan ng pista.');
  await page.getByRole('button', { name: 'Preview Unpacked Targets' }).click();
  // The preview fills this field from the competency typed before, so the check looks for words of
  // that sentence.
  await expect.poll(() => page.locator('#content-standard').inputValue()).toContain('kahalagahan ng pista');
  await generateExemplar(page);
  const paper = page.locator('.exemplar-container');
  // This sentence stands only in the PDF, so finding it shows that the file's text went through
  // the generator into the exemplar.
  expect(await paper.innerText()).toContain('The festival is held every January.');

  await page.getByRole('button', { name: 'Edit Content' }).click();
  await page
    .getByRole('textbox', { name: 'Learning Objectives' })
    .fill('Mailarawan ang pista\nMaipagmalaki ito');
  await page.getByRole('button', { name: 'Regen Sec. III' }).click();
  // The renewed section has to be there before the objectives are read; otherwise the check could
  // pass on the list as it was before the renewal.
  await paper.getByText('STAND UP FOR THE FACTS').waitFor();
  expect(await paper.locator('ol li').allInnerTexts()).toEqual(['Mailarawan ang pista', 'Maipagmalaki ito']);
  expect(await screenProblems(page)).toEqual([]);

  await page.getByRole('button', { name: 'Copy' }).click();
  await page.getByRole('button', { name: 'Copied!' }).waitFor();
  expect(await clipboard(page)).toContain('Pista ng Santo Niño');

  await page.emulateMedia({ media: 'print' });
  // innerText leaves out what isn't displayed, so equal texts mean that print shows the paper and
  // none of the form, bars or buttons around it.
  expect(await page.innerText('body')).toBe(await paper.innerText());
  // Back to the screen's styles, or the buttons needed next would stay hidden.
  await page.emulateMedia({ media: 'screen' });

  const { name, bytes } = await downloadBy(page, 'Word (.docx)');
  expect(name).toBe('DepEd_MATATAG_Exemplar_Araling_Panlipunan_Grade8_Quarter_1.docx');
  const pictures = await Promise.all(
    (await JSZip.loadAsync(bytes)).file(/\.png$/).map(part => part.async('nodebuffer')),
  );
  expect(pictures.length).toBeGreaterThan(5);
  // A PNG has its width at byte 16 and its height at byte 20. 1588 by 2246 is an A4 page at 96
  // dpi, about 794 by 1123, drawn at double size. The last picture is left out and may differ in
  // size.
  for (const png of pictures.slice(0, -1)) {
    expect([png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([1588, 2246]);
  }
  // A stretch drawn at the wrong offset repeats a page or leaves it white.
  expect(new Set(pictures.map(png => png.length)).size).toBe(pictures.length);

  // The reload drops what the page held in memory, so Load has to bring back both the edited text
  // and the form's choices from what was saved.
  await page.reload();
  await page.getByRole('button', { name: 'Load' }).first().click();
  await paper.getByText('Maipagmalaki ito').waitFor();
  expect(await page.getByLabel('Learning Area / Subject').inputValue()).toBe('Araling Panlipunan');
});

// Each step takes away or replaces the control that has the focus, then names the element that
// must have it next. Otherwise someone on a keyboard or screen reader would be thrown back to the
// top of the page.
test('on a phone the focus outlives the controls that go away, and a long topic wraps', async () => {
  const page = await (await school.newDevice('phone')).newPage();
  agree(page);
  await page.goto(`${school.platform.url}/lesson-exemplar`, { waitUntil: 'networkidle' });
  // press focuses the button before it sends Enter, so the focus really is on the control that is
  // about to go.
  const press = (name: string) => page.getByRole('button', { name }).first().press('Enter');
  const focusIsOn = (id: string) => page.locator(`#${id}:focus`).waitFor();
  await page.getByLabel('Grade Level').selectOption('Grade 8');
  // 96 letters without a space, so the topic has no place to wrap unless the styles break the
  // word.
  await page.getByLabel('Content / Topic').fill('Pinakanakapagpapabagabag'.repeat(4));
  await page.locator('#notes-file-input').setInputFiles(file('notes.txt', Buffer.from('Notes')));
  await press('Remove file');
  await focusIsOn('notes-file-input');

  // The first request gets HTML where the page expects data; the form must survive that and give
  // the focus back to its button.
  await school.planFault({ method: 'POST', path: '/api/lesson-exemplar-generate', as: 'html' });
  await press('Generate Lesson Exemplar');
  await page.getByText('please try again').waitFor();
  await focusIsOn('generate-btn');

  // This answer comes a second late, which leaves time for the focus to get lost while the page
  // waits.
  await school.planFault({ method: 'POST', path: '/api/lesson-exemplar-generate', delay: 1000 });
  await press('Generate Lesson Exemplar');
  await page.locator('#gen-subject-topic').waitFor();
  // scrollWidth grows with whatever sticks out; 360 is the width of the phone's screen, so nothing
  // does.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(360);
  await focusIsOn('exemplar-title');
  await press('Load');
  await focusIsOn('exemplar-title');
  await press('Delete');
  await focusIsOn('saved-exemplars-title');
  await page.context().close();
});

test('where the keyboard takes half of a phone with large text, the bars leave the field in view', async () => {
  const device = await school.newDevice('phone', { viewport: { width: 360, height: 320 } });
  const page = await device.newPage();
  const browser = await device.newCDPSession(page);
  // The usual standard size is 16, so 21 makes text about a third larger. It is set over the
  // browser's own protocol because a page can't change this preference.
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 21 } });
  for (const [path, name] of [
    ['lesson-exemplar', 'Content / Topic'],
    ['sivra-lesson-plan', 'Learning Area / Subject'],
  ]) {
    await page.goto(`${school.platform.url}/${path}`);
    // The banner need not come up on the second path, once the choice is made. Its absence costs
    // up to five seconds and isn't an error.
    await page
      .getByRole('button', { name: 'Essential Only' })
      .click({ timeout: 5000 })
      .catch(() => {});
    const field = page.getByLabel(name);
    await field.focus();
    // Asks which element lies on top at the field's middle: for a field from 20 to 340 across and
    // 100 to 140 down, that is the point (180, 120). A bar over the field would be returned in its
    // place, and a point outside the screen gives null.
    const isInView = () =>
      field.evaluate(element => {
        const { left, right, top, bottom } = element.getBoundingClientRect();
        return document.elementFromPoint((left + right) / 2, (top + bottom) / 2) === element;
      });
    // The page first waits for the keyboard, then scrolls.
    await page.waitForTimeout(1000);
    expect(await isInView(), path).toBe(true);
  }
});

test('after Back, the form has the learning area that was chosen', async () => {
  const page = await open('lesson-exemplar');
  const area = page.getByLabel('Learning Area / Subject');
  // Leaves for another page of the same site and returns through the history, so the form is built
  // or restored anew and not merely left alone.
  const comeBack = async () => {
    await page.goto(`${school.platform.url}/privacy`);
    await page.goBack();
  };
  await page.getByLabel('Grade Level').selectOption('Grade 11');
  await area.selectOption('Physical Science');
  await comeBack();
  // Polled, since the choice may be put back a little after goBack has returned.
  await expect.poll(() => area.inputValue()).toBe('Physical Science');
  await area.selectOption('Other / Custom Subject');
  await page.getByLabel('Custom learning area').fill('Robotics');
  await comeBack();
  await expect.poll(() => area.inputValue()).toBe('Other / Custom Subject');
  expect(await page.getByLabel('Custom learning area').inputValue()).toBe('Robotics');
});

test('when the browser gives only empty canvases, the Word file carries the markup', async () => {
  const page = await open('lesson-exemplar');
  await generateExemplar(page);
  await page.getByRole('button', { name: 'Edit Content' }).click();
  // Whatever is drawn, reading a canvas now gives one transparent pixel. The patch comes after the
  // exemplar is made and before the export, and lasts until the page is left.
  await page.evaluate(() => {
    CanvasRenderingContext2D.prototype.getImageData = () => new ImageData(1, 1);
  });
  const parts = await JSZip.loadAsync((await downloadBy(page, 'Word (.docx)')).bytes);
  const markup = await parts.file('word/exemplar.html')!.async('string');
  expect(markup).toContain('Pista ng Santo Niño');
  expect(markup).toContain('src="data:image/png');
  // Edit mode was switched on above for this check: neither its editable attributes nor the
  // markers that lit leaves in its templates may get into the file.
  expect(markup).not.toMatch(/editable|lit\$/);
  expect(await page.innerText('#status-indicator')).toContain('opens in Microsoft Word only');
  // A second container would be a copy that the export made for itself and left on the page.
  expect(await page.locator('.exemplar-container').count()).toBe(1);
});

test('when no library can be fetched, each page says so, and the exemplar still leaves as a .doc', async () => {
  const [exemplar, weekly] = await Promise.all([open('lesson-exemplar'), open('sivra-lesson-plan')]);
  const said = agree(weekly);
  await generateExemplar(exemplar);
  // Scripts are blocked only now, when both pages have loaded and the exemplar exists, so what
  // fails is just what gets fetched later: the libraries for Word and PDF.
  for (const page of [exemplar, weekly]) await page.route('**/assets/*.js', route => route.abort());
  await weekly.getByRole('textbox', { name: 'Competency / Source' }).fill('Add fractions.');
  await weekly.getByRole('button', { name: 'Generate Lesson Exemplar' }).click();

  await weekly.getByRole('button', { name: 'Word (.docx)' }).click();
  await exemplar.locator('#notes-file-input').setInputFiles(file('guide.pdf', pdf('Text')));
  const { name, bytes } = await downloadBy(exemplar, 'Word (.docx)');
  expect(name).toMatch(/\.doc$/);
  // The file opens with a byte order mark, which tells Word that the text is UTF-8 and keeps the ñ
  // whole. The s flag lets the dot run across line ends.
  expect(bytes.toString()).toMatch(/^\uFEFF<html.*Santo Niño/s);
  await exemplar.getByText('PDF parser is loading. Please retry in a few moments.').waitFor();
  expect(said).toEqual([
    'Export failed: Failed to load docx library. Check your internet connection or adblocker.',
  ]);
});

test('a weekly plan is made from a document and exported; a failure gives the marked template', async () => {
  const page = await open('sivra-lesson-plan');
  const said = agree(page);
  await page.getByLabel('Learning Area / Subject').fill('Science');
  await page.getByLabel('Grade & Section').fill('10 - Osmeña');
  await page
    .locator('#document-input')
    .setInputFiles(file('guide.pdf', pdf('Describe how plate boundaries form.')));
  await page.getByRole('button', { name: 'Generate Lesson Exemplar' }).click();
  await page.locator('#matrix-body').getByText('plate boundaries').first().waitFor();
  // The child selector counts the plan's own rows and not those of a table within a cell. The Word
  // file must have the same 23.
  expect(await page.locator('#matrix-body > tr').count()).toBe(23);
  expect(await screenProblems(page)).toEqual([]);

  const { name, bytes } = await downloadBy(page, 'Word (.docx)');
  expect(name).toBe('Lesson_Plan_Science_Grade10 - Osmeña.docx');
  const xml = await (await JSZip.loadAsync(bytes)).file('word/document.xml')!.async('string');
  expect(xml).toContain('w:orient="landscape"');
  expect(xml).toContain('10 - Osmeña');
  // What stands before the first row is no row, so slice(1) drops it.
  const rows = xml.split('<w:tr>').slice(1);
  expect(rows).toHaveLength(23);
  // keepNext holds a paragraph on the page of the one after it. For each row that has it, the
  // pattern takes the first text made of capitals and spaces, which is the banner's title.
  expect(
    rows.filter(row => row.includes('keepNext')).map(row => />([A-Z ]+)</.exec(row)![1]),
    'banners that no page ends with',
  ).toEqual(['INTENTIONS', 'LEARNING EXPERIENCE', 'ASSESSMENT', 'WAYS FORWARD']);

  // The plan made above is still there, so this second run also has to ask before replacing it;
  // the last check wants that one question and no other message.
  await school.planFault({ method: 'POST', path: '/api/sivra-weekly-generate', as: 'html' });
  await page.getByRole('button', { name: 'Generate Lesson Exemplar' }).click();
  await page
    .getByText('API Note: Request failed (502). Loaded structured preview template instead.')
    .waitFor();
  expect(await page.innerText('#matrix-body')).toContain(
    'Sample template, not generated from your materials.',
  );
  expect(said).toEqual([expect.stringContaining('in the place of the earlier plan?')]);
});

test("a generator's bar calls its work saved only where it is", async () => {
  const weekly = await open('sivra-lesson-plan');
  await weekly.getByText('Download to keep').waitFor();
  const exemplar = await open('lesson-exemplar');
  agree(exemplar);
  const saved = exemplar.getByText('Saved in this browser');
  await saved.waitFor();
  // Playwright calls the result of a string if it is a function. The closing null keeps it from
  // calling the new setItem, which would throw here and not when the page saves.
  await exemplar.evaluate("Storage.prototype.setItem = () => { throw new Error('Full'); }; null");
  await generateExemplar(exemplar);
  await exemplar.getByText('Could not save. Browser storage may be full.').waitFor();
  expect(await saved.isVisible()).toBe(false);
});

test('a lesson plan is generated, edited, saved, copied, downloaded, printed and handed on', async () => {
  const page = await open('teacher-dashboard');
  const { email, password } = school.platform.signIns!.teacher;
  await signIn(page, email, password!);
  await choose(page, 'Tools');
  await page.locator('#ppt-tools-menu').waitFor();
  // The page is left to finish its loading before the key is set and the plans are opened.
  await page.waitForLoadState('networkidle');
  await page.evaluate("SharedApiKey.set('AIza-journey')");
  await page.getByRole('button', { name: 'Open Lesson Plans' }).click();
  const tab = page.locator('#lp-generator-app');
  await tab.getByRole('heading', { name: 'SIVRA Lesson Plan' }).waitFor();
  expect(await page.evaluate('scrollY'), 'the form opens at its head').toBe(0);
  const press = (name: string) => tab.getByRole('button', { name, exact: true }).first().click();
  await tab.getByLabel('Subject', { exact: true }).selectOption('Science');
  await tab.getByLabel('Topic').fill('Water Cycle: Grade 5');
  await press('Generate SIVRA Lesson Plan');
  await press('Edit');
  await tab.getByRole('textbox').fill('Magmasid ng ulap sa Parañaque.');
  // Two saves in this order: the one inside the body closes the part being edited, the next keeps
  // the whole plan. While the first is open, press('Save') could hit the wrong button.
  await tab.locator('.lp-body').getByRole('button', { name: 'Save' }).click();
  await press('Save');
  await tab.getByText('Lesson plan updated.').waitFor();
  expect(await screenProblems(page)).toEqual([]);

  await press('Copy');
  await tab.getByText('Copied to clipboard!').waitFor();
  const { name, bytes } = await downloadBy(page, 'Download');
  // The colon and the space after it each become an underscore, hence the two in a row.
  expect(name).toBe('Water_Cycle__Grade_5_SIVRA_LessonPlan.txt');
  expect(bytes.toString()).toContain('Parañaque');
  expect(await clipboard(page)).toBe(bytes.toString());

  // The wait for the new window is set up together with the press, so a window that opens at once
  // isn't missed.
  const [sheet] = await Promise.all([page.waitForEvent('popup'), press('Print')]);
  await sheet.getByText('Preview Focus').waitFor();
  expect(await sheet.locator('button').count()).toBe(0);
  // The name of its PDF
  expect(await sheet.title()).toBe('Water Cycle: Grade 5 - SIVRA Lesson Plan');
  // A border of 2px shows that the plan's styles came along into the new window, and not just its
  // text.
  expect(await sheet.locator('.lp-part-focus').evaluate(part => getComputedStyle(part).borderTopWidth)).toBe(
    '2px',
  );
  await sheet.close();

  await press('Convert to PPT');
  await tab.waitFor({ state: 'hidden' });
  // What the slide generator receives must equal the downloaded text, with the edit made above in
  // it.
  await expect
    .poll(() => page.locator('#ppt-generator-app textarea').first().inputValue())
    .toBe(bytes.toString());
});
