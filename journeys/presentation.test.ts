/*
 * Takes lesson plans through the presentation generator, from typed text, PDF or Word to an
 * edited, shown, printed and downloaded deck. Some tests enter by the teacher's dashboard and
 * others open the generator's own page without signing in. Downloads are unpacked and read as
 * files, so the checks cover what PowerPoint would receive and not just the screen. The later
 * tests break or delay something on purpose, such as a script, a reload or the closing of a page,
 * and check that the work is still there.
 */
import { randomBytes } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Document, Packer, Paragraph, Table, TableCell, TableRow } from 'docx';
import { jsPDF } from 'jspdf';
import JSZip from 'jszip';
import { chromium, type Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { chromium as installed } from '../build/chromium';
import { screenProblems, watchForProblems } from './problems';
import { downloadBy, openSchool } from './school';
import { choose, openDashboard, signIn } from './teacher';

const school = openSchool();

/**
 * The tests rely on this wording: the first line returns in the name of the download,
 * "Evaporation" as a slide title, and the last sentence in the slides made from files.
 */
const PLAN = [
  'The Water Cycle',
  'Objectives',
  '1. Name the stages of the water cycle.',
  'Evaporation',
  'The sun heats rivers and seas. Water rises as vapour.',
  'Condensation',
  'Vapour cools high in the air. Droplets gather into clouds.',
];

/**
 * The name must match in full, and the first match is taken because the same button can appear on
 * several slides.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();

async function windowOf(page: Page, button: string): Promise<Page> {
  // The wait for the popup starts together with the press; begun afterwards, it could miss a
  // window that opens at once.
  const [opened] = await Promise.all([page.waitForEvent('popup'), press(page, button)]);
  return opened;
}

async function downloadedSlides(
  page: Page,
  button: string,
): Promise<{ name: string; text: string; media: number }> {
  const { name, bytes } = await downloadBy(page, button);
  const file = await JSZip.loadAsync(bytes);
  // A .pptx is a ZIP archive with one XML part for each slide. The end of the pattern leaves out
  // the .rels files beside them. The text returned is raw XML, so a phrase is found only if it
  // stands unbroken in it.
  const slides = await Promise.all(file.file(/slides\/slide\d+\.xml$/).map(part => part.async('string')));
  return { name, text: slides.join(), media: file.file(/media\/./).length };
}

async function openTools(kind: 'phone' | 'computer'): Promise<Page> {
  const page = await openDashboard(school, kind);
  await choose(page, 'Tools');
  return page;
}

test('a teacher turns a plan into a deck, edits, presents, prints and downloads it, and finds it again', async () => {
  const page = await openTools('phone');
  await page.getByRole('link', { name: 'Lesson Plan to PPT' }).click();
  await page.getByLabel('Direct Lesson Text').fill(PLAN.join('\n'));
  await page.getByLabel('Choose Lesson Session').selectOption('Session 2');
  await page.getByRole('radio', { name: 'Galaxy Night' }).click();
  await press(page, 'Generate Presentation');
  await page.getByText('Presentation saved.').waitFor();

  await press(page, 'Render Visual Concept Image');
  await page.getByAltText('Slide visual').waitFor();
  await page.getByLabel('Image AI:').first().selectOption('workers');
  await press(page, 'Render Background Image');
  await page.getByText('Workers AI · Background').waitFor();
  // Moves the first slide, with its picture, to second place, which is why one press of Space in
  // the slideshow must bring that picture up.
  await press(page, 'Move down');
  await expect.poll(() => page.innerText('#ppt-quality-score')).toContain('1 images');
  expect(await screenProblems(page)).toEqual([]);
  await press(page, 'Customizer Editor');
  expect(await screenProblems(page)).toEqual([]);

  await press(page, 'Present');
  await page.keyboard.press('Space');
  await page.locator('#ppt-slideshow-stage').getByAltText('Slide visual').waitFor();
  expect(await screenProblems(page)).toEqual([]);
  await page.keyboard.press('Escape');

  const presenter = await windowOf(page, 'Presenter View');
  await press(presenter, 'Next →');
  await presenter.getByRole('heading', { name: 'Evaporation' }).waitFor();
  // Accepts 00:01 to 00:59 but not 00:00, so the timer has to be running.
  await expect.poll(() => presenter.getByRole('timer').innerText()).toMatch(/^00:(?!00)/);
  // Nothing in that window has an address, so this empties it.
  await presenter.reload();
  // The press fills the window that is already open, so no popup is awaited. The presenter must
  // come back to the slide reached before, not to the first.
  await press(page, 'Presenter View');
  await presenter.getByRole('heading', { name: 'Evaporation' }).waitFor();

  // Each row names a button, a text that its printout must show and one that it must not contain;
  // a worksheet, for example, may not give away an answer.
  for (const [button, shown, hidden] of [
    ['Handouts', 'Teacher Notes:', 'Answer Key:'],
    ['Worksheet', 'Question 1 - Activity', 'Answer'],
    ['Teacher Script', 'Slide 4: Evaporation', 'Teacher Notes:'],
  ]) {
    const printout = await windowOf(page, button);
    await printout.getByText(shown).first().waitFor();
    expect(await printout.innerText('body')).not.toContain(hidden);
    // The computed style shows that the printout's stylesheet took effect and not just that its
    // text arrived.
    expect(await printout.locator('header').evaluate(header => getComputedStyle(header).textAlign)).toBe(
      'center',
    );
    await printout.close();
  }

  // The page goes before the auto-save is due.
  await page.getByLabel('Title of slide 1', { exact: true }).fill('Saan galing ang ulan?');
  await page.reload();
  await press(page, 'Saved');
  await page.getByText('Galaxy Night', { exact: false }).last().waitFor();
  const { name, text, media } = await downloadedSlides(page, 'Download');
  // The name comes from the plan and the chosen session, and the new title of slide 1 does not
  // change it. The two media files match the two pictures made above, the concept image and the
  // background.
  expect([name, media]).toEqual(['the_water_cycle_session_2_SIVRA.pptx', 2]);
  expect(text).toContain('Saan galing ang ulan?');
});

test('a PDF and a Word file become decks about the subject that their tables name', async () => {
  const page = await (await school.newDevice('computer')).newPage();
  await page.goto(`${school.platform.url}/ppt-generator`, { waitUntil: 'networkidle' });
  const cells = ['Learning Area', 'MAPEH'].map(text => new TableCell({ children: [new Paragraph(text)] }));
  const head = new Table({ rows: [new TableRow({ children: cells })] });
  const word = new Document({ sections: [{ children: [head, ...PLAN.map(line => new Paragraph(line))] }] });
  // A PDF has no table cells, just words at positions: "Learning Area" and "MAPEH" share the
  // height 10 at 10 and 60 across, and have to be read as a pair.
  const pdf = new jsPDF().text('Learning Area', 10, 10).text('MAPEH', 60, 10).text(PLAN, 10, 20);
  const files = {
    'plan.pdf': Buffer.from(pdf.output('arraybuffer')),
    'Plan.DOCX': await Packer.toBuffer(word),
  };
  for (const [name, buffer] of Object.entries(files)) {
    await page.setInputFiles('#ppt-file-input', { name, buffer, mimeType: 'application/octet-stream' });
    await page.getByText(name).waitFor();
    await page.getByLabel('Choose Lesson Session').selectOption('Session 1');
    await press(page, 'Generate Presentation');
    await page.locator('#ppt-slides-grid').getByText('Droplets gather into clouds.').first().waitFor();
    expect(await page.innerText('#ppt-subject-badge')).toBe('MAPEH');
    // Clears the deck, so the second file can't pass on slides left by the first.
    await press(page, 'Reset');
  }
});

test('a check that only remarks on the slides is asked once, and its remarks are listed', async () => {
  const page = await (await school.newDevice('phone')).newPage();
  let checks = 0;
  // Answers in place of the server: the slides go back just as they came, along with a remark
  // listed as a fix. The page must therefore compare the slides and not take the list as proof of
  // a change.
  await page.route('**/api/ppt-quality-check', route => {
    checks++;
    const { presentation } = route.request().postDataJSON();
    const fixesApplied = ['Slide 2 has much text.'];
    return route.fulfill({ json: { success: true, presentation, fixesApplied, usedProvider: 'google' } });
  });
  await page.goto(`${school.platform.url}/ppt-generator`, { waitUntil: 'networkidle' });
  await page.getByLabel('Direct Lesson Text').fill(PLAN.join('\n'));
  await page.getByLabel('Choose Lesson Session').selectOption('Session 1');
  await press(page, 'Generate Presentation');
  await page.getByText('Presentation saved.').waitFor();
  await downloadedSlides(page, 'Download PowerPoint (.pptx)');
  await page.locator('.ppt-message').getByText('Done!').waitFor();
  expect(await page.innerText('#ppt-quality-check-info')).toMatch(
    /^✓ Gemini checked the slides and changed none of them\. Its remarks:\s+Slide 2 has much text\./,
  );
  expect(await screenProblems(page)).toEqual([]);
  await downloadedSlides(page, 'Download PowerPoint (.pptx)');
  // The second download had the same slides, so it must not have asked again.
  expect(checks).toBe(1);
});

test('a plan that was typed outlives a reload, and the sign-in for which its page was left', async () => {
  const dashboard = await openDashboard(school, 'phone');
  await dashboard.getByRole('button', { name: 'Logout' }).click();
  await dashboard.locator('#landing-page.active').waitFor();
  // A tab that has had no session
  const page = await dashboard.context().newPage();
  const open = () => page.goto(`${school.platform.url}/ppt-generator`, { waitUntil: 'networkidle' });
  const plan = page.getByLabel('Direct Lesson Text');
  await open();
  await plan.fill('My plan');
  await page.getByLabel('Choose Lesson Session').selectOption('Session 3');
  await page.reload({ waitUntil: 'networkidle' });
  expect(await plan.inputValue()).toBe('My plan');

  const { email, password } = school.platform.signIns!.teacher;
  await page.goto(`${school.platform.url}/teacher-dashboard`);
  await signIn(page, email, password!);
  await page.locator('#teacher-dashboard-page.active').waitFor();
  await open();
  expect(await plan.inputValue()).toBe('My plan');
  await press(page, 'Generate Presentation');
  await page.getByText('Presentation saved.').waitFor();
  await page.reload({ waitUntil: 'networkidle' });
  // Once the deck is saved the draft has done its work, and a reload must not bring it back.
  expect(await plan.inputValue()).toBe('');
});

test('a reader or the writer that cannot be fetched is said in words, and the next press gets it', async () => {
  const device = await school.newDevice('computer');
  const word = new Document({ sections: [{ children: [new Paragraph('Rain')] }] });
  // Returns a function of the page, so the same act can be done twice: first while the scripts
  // can't be fetched, then when they can.
  const upload = (name: string, buffer: Buffer) => (page: Page) =>
    page.setInputFiles('#ppt-file-input', { name, buffer, mimeType: 'application/octet-stream' });
  const cases = [
    {
      act: upload('plan.pdf', Buffer.from(new jsPDF().text('Rain', 10, 10).output('arraybuffer'))),
      failure: 'PDF parser engine is compiling.',
      success: 'plan.pdf',
    },
    {
      act: upload('plan.docx', await Packer.toBuffer(word)),
      failure: 'Word file reader is loading.',
      success: 'plan.docx',
    },
    {
      act: (page: Page) => press(page, 'Download PowerPoint (.pptx)'),
      failure: 'PowerPoint template writer is still loading.',
      success: 'Done!',
      needsDeck: true,
    },
  ];
  // Side by side: each is retried for a quarter of a minute.
  await Promise.all(
    cases.map(async ({ act, failure, success, needsDeck }) => {
      const page = await device.newPage();
      await page.goto(`${school.platform.url}/ppt-generator`, { waitUntil: 'networkidle' });
      if (needsDeck) {
        await page.waitForFunction(() => 'pptGeneratePresentation' in window);
        // The comma makes the promise of the second call the value of the expression, so evaluate
        // waits until the deck exists.
        await page.evaluate("pptLoadLessonPlanForPPT({ text: 'Rain' }), pptGeneratePresentation()");
      }
      // Set after the page has loaded, so it hits just the scripts fetched on demand. The route
      // belongs to this tab and leaves the other cases alone.
      await page.route('**/assets/**', route => route.abort());
      await act(page);
      await page.getByText(failure).waitFor({ timeout: 60_000 });
      await page.unrouteAll();
      // The same act on the same page, without a reload: a failed fetch must not be remembered as
      // final.
      await act(page);
      await page.getByText(success).waitFor();
    }),
  );
});

test('the dashboard fetches its own copy for a plan that is handed over, and keeps the deck behind the cards', async () => {
  const page = await openTools('computer');
  await page.waitForLoadState('networkidle');
  expect(await page.locator('#ppt-input-panel').count()).toBe(0);
  // JSON.stringify turns the plan into a valid literal within the script, with its line breaks
  // escaped.
  await page.evaluate(`pptLoadLessonPlanForPPT(${JSON.stringify({ text: PLAN.join('\n') })})`);
  await press(page, 'Generate Presentation');
  await page.getByText('Presentation saved.').waitFor();
  expect(await screenProblems(page)).toEqual([]);
  expect((await downloadedSlides(page, 'Download PowerPoint (.pptx)')).text).toContain('Evaporation');
  await page.getByText('Done!').waitFor();

  await choose(page, 'Tools');
  await page.getByRole('heading', { name: 'Teacher Tools' }).waitFor();
  // Opens the generator again without generating anything, so the heading can come only from the
  // deck made before.
  await page.evaluate('pptOpenGenerator()');
  await page.getByRole('heading', { name: 'The Water Cycle' }).waitFor();
});

test('a picture that has been shown outlives a page that is closed at once', async () => {
  // A device with a disk: in a context of the shared browser, a page takes along what it has just handed to the database.
  const profile = mkdtempSync(join(tmpdir(), 'ovrana-'));
  const device = await chromium.launchPersistentContext(profile, { executablePath: installed() });
  // Runs after a failed test too. The browser has to close first, and the retries allow for files
  // that it lets go of a little late.
  onTestFinished(async () => {
    await device.close();
    rmSync(profile, { recursive: true, force: true, maxRetries: 5, retryDelay: 200 });
  });
  // This device was launched here and not by the school, so its problems have to be reported to
  // the school's list by hand.
  watchForProblems(device, school.problems);
  // Large enough for the deck's own write to be cut off.
  const padding = () => randomBytes(1_000_000);
  await device.route('**/image-service/**', async route => {
    const response = await route.fetch();
    // Image decoders ignore bytes after the end of a picture, so it still shows. Being random, the
    // bytes also make each picture different.
    await route.fulfill({ response, body: Buffer.concat([await response.body(), padding()]) });
  });
  const open = async () => {
    const page = await device.newPage();
    await page.goto(`${school.platform.url}/ppt-generator`, { waitUntil: 'networkidle' });
    return page;
  };
  // Compares the last 40 characters of the address instead of more than a million. The random
  // padding stands at the end of the picture, so they differ from one picture to the next.
  const ending = (page: Page) =>
    page
      .getByAltText('Slide visual')
      .first()
      .evaluate((picture: HTMLImageElement) => picture.src.slice(-40));

  const page = await open();
  // The 24 copies give 25 slides the padded picture, about 25 MB to write. The deck is saved with
  // that first picture, and then slide 1 gets a new one just before the page closes. If the last
  // change were lost, the next page would show the earlier picture, whose ending differs.
  await page.evaluate(`(async () => {
    pptLoadLessonPlanForPPT(${JSON.stringify({ text: PLAN.join('\n') })});
    await pptGeneratePresentation();
    await pptGenerateSlideVisual(0);
    for (let copy = 0; copy < 24; copy++) pptDuplicateSlide(0);
    await pptUpdateSavedPresentation();
    await pptGenerateSlideVisual(0);
  })()`);
  const shown = await ending(page);
  await page.close();

  const next = await open();
  await press(next, 'Saved');
  await press(next, 'Edit');
  expect(await ending(next)).toBe(shown);
});
