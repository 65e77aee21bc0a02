/*
 * Works through the classroom tools as a teacher would and judges them by what comes out:
 * downloaded files are opened and read, prints are made as PDFs, and layouts are measured in the
 * page. `sheetsOf` gives the sizes and texts of a PDF for exports and for what `printed` makes,
 * while `colorAt` looks into a picture, where there is no text to read. Other tests take away the
 * connection, the site's files or the page itself and check that the typed text or the clock
 * survives. `open` answers dialogs at once, so tests that watch the dialogs set up their page
 * themselves.
 */
import { inflateSync } from 'node:zlib';
import JSZip from 'jszip';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { moveFingers } from './fingers';
import { screenProblems } from './problems';
import { agree, downloadBy, openSchool } from './school';

const school = openSchool({ empty: true });

async function open(tool: string, kind: 'phone' | 'computer'): Promise<Page> {
  const page = await school.open(tool, kind);
  agree(page);
  return page;
}

/**
 * The name has to match in full, as a click fails when more than one button fits.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** The size in points and the text of each sheet of a PDF. */
async function sheetsOf(bytes: Buffer) {
  // pdf.js wants a plain `Uint8Array` and may take over its memory. A copy is passed because
  // `colorAt` reads the same bytes afterwards.
  const pdf = await getDocument({ data: new Uint8Array(bytes) }).promise;
  return Promise.all(
    Array.from({ length: pdf.numPages }, async (_, index) => {
      // The pages of a PDF are counted from 1, the array from 0.
      const sheet = await pdf.getPage(index + 1);
      const { items } = await sheet.getTextContent();
      const text = items.map(item => ('str' in item ? item.str : '')).join(' ');
      // `view` holds left, bottom, right and top. As the sheets begin at 0, the last two are width
      // and height: [0, 0, 792, 612] gives [792, 612].
      return { size: sheet.view.slice(2).map(Math.round), text: text.replace(/\s+/g, ' ') };
    }),
  );
}

/**
 * The size that the page's own print styles ask for wins over the default paper, so the measured
 * size is the tool's.
 */
const printed = async (page: Page) => sheetsOf(await page.pdf({ preferCSSPageSize: true }));

/** The colour at a point of the first picture in a PDF, whose rows are differences from the row above. */
function colorAt(pdf: Buffer, x: number, y: number): number[] {
  // Latin-1 turns each byte into one character, so a position in the text is also a position in
  // the bytes. The match ends right before the first byte of the compressed picture.
  const image = /\/Width (\d+)[\s\S]*?\/Length (\d+)[\s\S]*?stream\n/.exec(pdf.toString('latin1'))!;
  const start = image.index + image[0].length;
  const rows = inflateSync(pdf.subarray(start, start + Number(image[2])));
  return [1, 2, 3].map(channel => {
    let value = 0;
    // A row has one leading byte and then three for each pixel. In a picture 2 pixels wide a row
    // takes 7 bytes, and the pixel at x = 1 lies at 4, 5 and 6. Adding up the differences from the
    // top row down gives the colour, modulo 256 because bytes wrap: 255 and then 2 make 1.
    for (let row = 0; row <= y; row++) value += rows[row * (1 + 3 * Number(image[1])) + 3 * x + channel];
    return value % 256;
  });
}

test('certificates are edited, exported in their own sizes, and printed one to a sheet', async () => {
  const page = await open('certificate-maker', 'computer');
  await press(page, 'Letter LS');
  await page.fill('#cm-name', 'Niño <Cruz>');
  // The wait for the file dialog begins before the press that opens it, or the event could be
  // missed.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Logo 1')]);
  const logo =
    '<svg xmlns="http://www.w3.org/2000/svg" width="80" height="80"><path d="M0 0h80v80H0z" fill="red"/></svg>';
  await chooser.setFiles({ name: 'logo.svg', mimeType: 'image/svg+xml', buffer: Buffer.from(logo) });
  await page.waitForSelector('[data-key="logo_0"]');
  await press(page, 'Add Page');
  // The size is changed after the new page was added, so the first certificate has to stay Letter
  // while the second becomes A5.
  await press(page, 'A5');
  await page.click('[data-key="name"]');
  expect(await screenProblems(page)).toEqual([]);
  // Typing replaces the name on the certificate itself and not in the form. The first page must
  // keep its own name, which the check of the Word file shows.
  await page.keyboard.press('Control+a');
  await page.keyboard.type('Ana Reyes');

  const pdf = await downloadBy(page, 'Export PDF');
  expect(pdf.name).toBe('certificates-2-pages.pdf');
  // A5 measures about 419.5 by 595.3 points, so the export and the print further down may round to
  // different neighbours.
  expect((await sheetsOf(pdf.bytes)).map(({ size }) => size.join('×'))).toEqual(['792×612', '419×596']);
  // The points are counted in pixels of the picture, which is why x can exceed the sheet's 792
  // points below.
  expect(colorAt(pdf.bytes, 250, 170), 'the logo').toEqual([255, 0, 0]);
  expect(colorAt(pdf.bytes, 1000, 22), 'the frame').toEqual([0xb8, 0x86, 0x0b]);

  const word = await JSZip.loadAsync((await downloadBy(page, 'Export DOCX')).bytes);
  // The order matters as much as the texts: first name, page break, second name. The angle
  // brackets must arrive escaped, or Word could not read the document.
  expect(await word.file('word/document.xml')!.async('text')).toMatch(
    /🏆.*Niño &lt;Cruz&gt;.*pageBreakBefore.*Ana Reyes/,
  );
  // One sheet is expected although there are two certificates: the print holds the one that is
  // being edited.
  expect(await printed(page)).toEqual([{ size: [420, 595], text: expect.stringContaining('Ana Reyes') }]);
});

test('a finger that scrolls over a certificate moves no text, unless it was tapped before', async () => {
  const page = await school.open('certificate-maker', 'phone', { hasTouch: true, isMobile: true });
  const text = page.getByLabel('Description on the certificate');
  const swipeDown = async () => {
    // `offsetTop` changes when the text is moved on the certificate, and `scrollY` when the page
    // scrolls, so the pair tells the two apart.
    const place = () => text.evaluate(element => [(element as HTMLElement).offsetTop, scrollY]);
    await text.evaluate(element => element.scrollIntoView({ block: 'center' }));
    const [top, scroll] = await place();
    const { x, y } = (await text.boundingBox())!;
    // The finger lands 5 pixels inside the text and goes down by 90. The poll then waits until
    // either value has changed, as scrolling may follow the finger late.
    await moveFingers(page, [
      [x + 50, y + 5],
      [x + 50, y + 95],
    ]);
    await expect.poll(place).not.toEqual([top, scroll]);
    const after = await place();
    return [after[0] !== top && 'moved', after[1] !== scroll && 'scrolled'].filter(Boolean);
  };
  expect(await swipeDown()).toEqual(['scrolled']);
  await text.tap();
  expect(await swipeDown()).toEqual(['moved']);
});

test('the first download without a connection says that it needs one', async () => {
  const page = await (await school.newDevice('computer')).newPage();
  const said = agree(page);
  // The page is fully loaded before the line is cut, so what is missing is what the export fetches
  // at its first use.
  await page.goto(`${school.platform.url}/certificate-maker`, { waitUntil: 'networkidle' });
  await page.context().setOffline(true);
  await press(page, 'Export PDF');
  await expect.poll(() => said.join()).toContain('needs an internet connection');
  await page.context().setOffline(false);
  // The same button has to work once the line is back, so the failed fetch must not be remembered
  // as final.
  expect((await downloadBy(page, 'Export PDF')).name).toBe('certificates-1-pages.pdf');
});

test('what only the page holds can still be saved after a new release has replaced its files', async () => {
  for (const [path, field, text, writer, button] of [
    ['certificate-maker', '#cm-name', 'Ana Reyes', /html2canvas-pro/, 'Export PDF'],
    ['sivra-lesson-plan', '#f-competency', 'Add fractions.', /word-file/, 'Word (.docx)'],
  ] as const) {
    const page = await open(path, 'computer');
    let lastFetch = 0;
    page.on('requestfinished', () => {
      lastFetch = Date.now();
    });
    // The wait is set up before the typing, because the typing is what makes the page fetch its
    // file writer ahead of time.
    const fetched = page.waitForResponse(response => writer.test(response.url()));
    await page.fill(field, text);
    if (path === 'sivra-lesson-plan') await press(page, 'Generate Lesson Exemplar');
    await fetched;
    lastFetch = Date.now();
    // The writer may bring further files with it. Two seconds in which no request finished are
    // taken to mean that all have arrived, and only then are the files made to vanish.
    await expect.poll(() => Date.now() - lastFetch, { timeout: 20_000 }).toBeGreaterThan(2000);
    await page.route('**/assets/*', route => route.fulfill({ status: 404 }));
    await downloadBy(page, button);
  }
});

test('what was typed is there after Back, also on the canvas, where the browser did not keep the page', async () => {
  const page = await open('certificate-maker', 'phone');
  await page.fill('#cm-school', 'Rizal High');
  await page.selectOption('#cm-type', 'Academic Award');
  await page.goto(`${school.platform.url}/privacy`);
  await page.goBack();
  // The text is looked for on the certificate, so filling the form again is not enough: the canvas
  // has to be drawn from it as well.
  await page.getByLabel('School Name on the certificate').getByText('RIZAL HIGH').waitFor();
  await page.getByLabel('Certificate Type on the certificate').getByText('Academic Award').waitFor();
});

/** iPhones and iPads ask nobody before they leave a page. */
async function newIphone() {
  const device = await school.newDevice('phone');
  // Being registered before the page's own scripts, this listener runs first and keeps the later
  // ones from asking. The page must therefore have saved the text by other means.
  await device.addInitScript(() =>
    addEventListener('beforeunload', event => event.stopImmediatePropagation(), true),
  );
  return device;
}

test('no typed text is lost to a reload without a question, and none where nobody is asked', async () => {
  const iphone = await newIphone();
  for (const [path, field] of [
    ['group-generator', '#gg-names'],
    ['quiz-generator', '#qg-topic'],
    ['sivra-lesson-plan', '#f-competency'],
    ['lesson-exemplar', '#topic'],
  ]) {
    // Opened without `agree`, as the handler below has to note each dialog and accept it itself.
    // An unanswered one would hold up the reload.
    const page = await school.open(path, 'phone');
    const questions: string[] = [];
    page.on('dialog', dialog => {
      questions.push(dialog.type());
      void dialog.accept();
    });
    await page.locator('#ovr-dock').waitFor({ state: 'attached' });
    // Browsers ask before leaving only if the page has been used. Without this click, the empty
    // list below would prove nothing about an untouched form.
    await page.click('h1');
    await page.reload();
    await page.locator('#ovr-dock').waitFor({ state: 'attached' });
    expect(questions, `${path}, untouched`).toEqual([]);
    await page.fill(field, 'Plants, Animals');
    await page.reload();
    expect(questions, path).toEqual(['beforeunload']);

    const unasked = await iphone.newPage();
    await unasked.goto(`${school.platform.url}/${path}`, { waitUntil: 'networkidle' });
    await unasked.fill(field, 'Plants, Animals');
    // Leaving for another page and loading the tool afresh drops all its variables, so the text
    // must come from storage.
    await unasked.goto(`${school.platform.url}/privacy`);
    await unasked.goto(`${school.platform.url}/${path}`, { waitUntil: 'networkidle' });
    expect(await unasked.inputValue(field), path).toBe('Plants, Animals');
  }
});

test('a running clock outlasts a slip onto Back on an iPhone, which asks nobody, but not where the teacher agreed', async () => {
  for (const isIphone of [true, false]) {
    const device = await (isIphone ? newIphone() : school.newDevice('phone'));
    const page = await device.newPage();
    agree(page);
    await page.goto(`${school.platform.url}/class-timer`);
    await press(page, 'Start');
    await page.goto(`${school.platform.url}/privacy`);
    await page.goto(`${school.platform.url}/class-timer`, { waitUntil: 'networkidle' });
    // Where the question was put and accepted, the teacher chose to leave and the clock starts
    // anew. Where nobody was asked, it has to be still counting.
    const status = isIphone ? 'Counting down...' : 'Set time and press Start';
    expect(await page.textContent('#ct-status')).toBe(status);
  }
});

test('the timer is right after the computer has slept', async () => {
  const page = await open('class-timer', 'phone');
  // From here on the page's time is the test's, so this must come before the clock is started.
  await page.clock.install();
  await press(page, '45 min');
  await press(page, 'Start');
  // A jump fires a due timer at most once, as after sleep. A clock that counted its ticks would
  // still have most of the 45 minutes left, while one that looks at the time finds them over.
  await page.clock.fastForward('01:00:00');
  await expect.poll(() => page.textContent('#ct-status')).toBe("⏰ Time's up!");
});

test('on a phone that lies on its side, a started clock stands whole between the bars', async () => {
  const page = await open('class-timer', 'phone');
  await page.setViewportSize({ width: 740, height: 360 });
  await page.locator('.mobile-bottom-nav').waitFor();
  await press(page, 'Start');
  // The parts come in the order of the document, not of the selector, so the names on the left
  // hold as long as the clock stands between the two bars.
  const [bar, clock, dock] = await page
    .locator('.page-bar, .ct-display, #ovr-dock')
    .evaluateAll(parts => parts.map(part => part.getBoundingClientRect()));
  expect(clock.top).toBeGreaterThanOrEqual(bar.bottom);
  expect(clock.bottom).toBeLessThanOrEqual(dock.top);
});

test('a seat plan for a large class prints on one sheet and exports every name', async () => {
  const page = await open('group-generator', 'phone');
  const names = Array.from({ length: 56 }, (_, i) => `Maria Concepcion D. Peñaflor-Santos ${i}`);
  await page.fill('#gg-names', names.join(', '));
  await press(page, 'Seat Plan');
  // 7 rows of 8 make 56 seats, exactly as many as there are names, so no seat stays free and no
  // name is left over.
  await page.selectOption('#gg-rows', '7');
  await page.selectOption('#gg-cols', '8');
  await press(page, 'Generate');
  expect(await screenProblems(page)).toEqual([]);
  const [header, ...lines] = String((await downloadBy(page, 'Export CSV')).bytes)
    .trimEnd()
    .split('\n');
  // Without the mark, Excel shows Peñaflor as PeÃ±aflor.
  expect(header).toBe('\uFEFFRow,Col,Student');
  // Both lists are sorted, so it does not matter who sits where. Splitting at commas works because
  // these names contain none.
  expect(lines.map(line => line.split(',')[2]).sort()).toEqual(names.sort());
  expect(await printed(page)).toEqual([
    { size: [842, 595], text: expect.stringMatching(/^Seat Plan — 56 of 56/) },
  ]);
});

test("a seat plan fills a projector's screen with names that the last row can read", async () => {
  const page = await open('group-generator', 'computer');
  await page.setViewportSize({ width: 1920, height: 1080 });
  const names = Array.from({ length: 48 }, (_, i) => `CONCEPCION, JUAN ${i}`);
  // One name to a line, since each has a comma of its own that must not cut it in two.
  await page.fill('#gg-names', names.join('\n'));
  await press(page, 'Seat Plan');
  await page.selectOption('#gg-rows', '6');
  await page.selectOption('#gg-cols', '8');
  await press(page, 'Generate');
  // The smallest letters decide, because long names may be set smaller than others.
  const { bottom, sizes } = await page.locator('.gg-seats').evaluate(seats => ({
    bottom: seats.getBoundingClientRect().bottom,
    sizes: [...seats.querySelectorAll('td')].map(seat => Number.parseFloat(getComputedStyle(seat).fontSize)),
  }));
  expect([bottom <= 1080, Math.min(...sizes) >= 20]).toEqual([true, true]);
  // An old projector has 1024 pixels, and the browser's scroll bar takes 17 of them.
  await page.setViewportSize({ width: 1007, height: 650 });
  // What a box holds beyond its visible width would have to be scrolled to, so 0 means that all
  // columns are in view.
  const hidden = await page.locator('.gg-room').evaluate(room => room.scrollWidth - room.clientWidth);
  expect(hidden).toBe(0);
});

test("on a teacher's computer a seat plan hides no part of a long name behind its seat's number", async () => {
  const page = await open('group-generator', 'computer');
  const names = Array.from({ length: 48 }, (_, i) => `PEÑAFLOR-VILLANUEVA, Precious Angel Grace ${i}`);
  await page.fill('#gg-names', names.join('\n'));
  await press(page, 'Seat Plan');
  await page.selectOption('#gg-rows', '6');
  await page.selectOption('#gg-cols', '8');
  await press(page, 'Generate');
  const isCovered = await page.locator('.gg-seats td').evaluateAll(seats =>
    seats.some(seat => {
      const range = document.createRange();
      // The range encloses the text alone, where the cell's own box would also take in its
      // padding. An overlap of up to 2 pixels with the number is allowed: if the number ends at
      // 20, text may begin at 18 but not at 17.
      range.selectNode(seat.lastChild!);
      return range.getBoundingClientRect().top < seat.firstElementChild!.getBoundingClientRect().bottom - 2;
    }),
  );
  expect(isCovered).toBe(false);
});

test('long groups print under their heading, whole as long as a sheet holds them', async () => {
  const page = await open('group-generator', 'computer');
  await page.selectOption('#gg-count', '2');
  const sheetsFor = async (names: number) => {
    await page.fill('#gg-names', Array.from({ length: names }, (_, i) => `Ana ${i}`).join());
    await press(page, 'Generate');
    // Counts the names on each sheet. One without names gives undefined and so fails the checks
    // below, even if it bears a heading.
    return (await printed(page)).map(({ text }) => text.match(/Ana/g)?.length);
  };
  // Two groups of 33 fit on one sheet together. With 50 in each, two sheets are expected, and both
  // must hold names.
  expect(await sheetsFor(66)).toEqual([66]);
  expect(await sheetsFor(100)).toEqual([expect.any(Number), expect.any(Number)]);
});

test('a double click picks once, and long names leave the button for the next pick in view', async () => {
  const page = await open('group-generator', 'phone');
  const names = Array.from({ length: 6 }, (_, i) => `Maria Concepcion Magdalena Peñaflor-Santos ${i}`);
  await page.fill('#gg-names', names.join(', '));
  await press(page, 'Random Picker');
  const generate = page.getByRole('button', { name: 'Generate' });
  await generate.dblclick();
  // Both clicks together may take three of the six names. If the second counted as well, fewer
  // would remain.
  expect(await page.innerText('.gg-picks .hint')).toBe('3 remaining');
  // Asks what lies at the middle of the button. Outside the window that is nothing, and under
  // another element it is that element, so both count as out of view.
  const isInView = await generate.evaluate(button => {
    const { x, y, width, height } = button.getBoundingClientRect();
    return button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  expect(isInView).toBe(true);
});

test('a rubric prints its texts without its controls', async () => {
  const page = await open('rubric-maker', 'phone');
  await press(page, 'Build Rubric');
  await page.getByLabel('Organization: Good (3)').fill('Flows');
  expect(await screenProblems(page)).toEqual([]);
  const sheets = await printed(page);
  // The pattern is tied to the start, so nothing may be printed ahead of the title, and the single
  // entry means one sheet.
  expect(sheets.map(({ text }) => text)).toEqual([expect.stringMatching(/^Assessment Rubric.*Flows/)]);
  expect(sheets[0].text).not.toMatch(/Remove|Describe/);
  expect((await downloadBy(page, 'Export CSV')).name).toBe('Assessment Rubric.csv');
});

test('a quiz prints without its key, and the key alone in a window', async () => {
  const page = await open('quiz-generator', 'phone');
  await page.fill('#qg-api-key', 'any');
  await page.selectOption('#qg-subject', 'Science');
  await page.selectOption('#qg-grade', 'Grade 5');
  await page.fill('#qg-topic', 'Plants');
  await press(page, 'Generate Quiz');
  await page.waitForSelector('#qg-result.active');
  expect(await screenProblems(page)).toEqual([]);
  const texts = (await printed(page)).map(({ text }) => text);
  expect(texts[0]).toMatch(/^Quiz on Plants/);
  // All sheets are joined, as a key could also stand on a later one.
  expect(texts.join()).not.toContain('Answer Key');

  const [key] = await Promise.all([page.waitForEvent('popup'), press(page, 'Print Answer Key')]);
  // The text of the two cells is read without a space between them. The poll gives the new window
  // time to be filled.
  await expect.poll(() => key.textContent('.qg-total')).toBe('Total20');
  // A bold total shows that the styles have reached the new window and not just the text.
  expect(await key.locator('.qg-total').evaluate(row => getComputedStyle(row).fontWeight)).toBe('700');
});

test("a long name fills its certificate's box also on a device that asks for less motion", async () => {
  const page = await (await school.newDevice('computer', { reducedMotion: 'reduce' })).newPage();
  await page.goto(`${school.platform.url}/certificate-maker`, { waitUntil: 'networkidle' });
  await page.fill('#cm-name', 'Maria Concepcion Luzviminda Dimaculangan-Macapagal');
  const name = page.getByLabel('Recipient Name on the certificate');
  await name.click();
  // The click elsewhere takes the focus away and so ends the editing before the box is measured.
  await page.click('#cm-school');
  // `cut` is how far the text is taller than its box, with 1 pixel allowed for rounding. The lower
  // bound on the size keeps a name that was shrunk too far from passing as one that fits.
  const { size, cut } = await name.evaluate(box => ({
    size: Number.parseFloat(box.style.fontSize),
    cut: box.scrollHeight - box.clientHeight,
  }));
  expect([size > 20, cut <= 1]).toEqual([true, true]);
});
