/*
 * Drives the certificate tool in a real browser, from typing and dragging to the export and the
 * return to a dropped page. Before each test the markup is shown anew and the tool started on it;
 * the test then acts through keys, clicks or the `cm…` actions and compares the `certificates`
 * state with the form and the canvas. Dialogs are replaced for the whole file: confirm agrees
 * unless a test makes it refuse once. Work that finishes later is awaited with `until`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page as browser, userEvent } from 'vitest/browser';
import { listenForActions } from '../../core/actions';
import { confirmTime } from '../../core/platform-time';
import { dropHiddenPage } from '../../testing/device';
import { showScreen, until } from '../../testing/screen';
import '../../ui/styles/index.css';
import { byId, fieldValue } from '../../ui/elements';
import { startCertificates } from '.';
import './certificates.css';
import { canvasElement } from './canvas/floating';
import markup from './certificates.html?markup';
import { cmExportDOCX, cmExportPDF } from './export/load';
import { cmRedo, cmUndo } from './history';
import { cmAddLogoSlot, cmHandleLogoFile, cmUploadLogo } from './logos';
import { cmAddPage, cmDeletePage, cmSetSize, cmSetTemplate, cmSwitchPage } from './page-actions';
import { certificates, currentPage } from './state';

const alerts = vi.spyOn(window, 'alert').mockImplementation(() => {});
/**
 * Agreement is the default, so a test of a refusal uses mockReturnValueOnce(false), which wears
 * off after one question.
 */
const confirms = vi.spyOn(window, 'confirm').mockReturnValue(true);
// Keeps a click by code on a file input from opening the browser's file dialog, which no test
// could close.
vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {});
// Called once for the file, while the markup is replaced before each test.
listenForActions();

/**
 * Looks the element up at each call, because a layout replaces it; a stored one would go stale.
 */
const shown = (key: string) => canvasElement(key)!;
const column = (field: 'name' | 'school' | 'desc') => certificates.pages.map(page => page[field]);
/**
 * Without `exact`, a name such as Delete would also match longer button names that contain it.
 */
const press = (name: string) => browser.getByRole('button', { name, exact: true }).click();

async function retype(key: string, keys: string): Promise<void> {
  shown(key).focus();
  // Selecting all first makes typed keys replace the old text. `{ArrowRight}` merely drops the
  // selection, which gives an edit without a change.
  await userEvent.keyboard(`{Control>}a{/Control}${keys}`);
  shown(key).blur();
}

function chooseLogo(slot: number, content: string): Promise<void> {
  cmUploadLogo(slot);
  const files = [new File([content], 'logo.svg', { type: 'image/svg+xml' })];
  // The handler gets an object with nothing but target.files. Its promise is returned, so a test
  // can act while the file is still being read.
  return cmHandleLogoFile({ target: { files } } as unknown as Event);
}

beforeEach(async () => {
  // A fixed window keeps the layout, and the pixels compared below, the same on every run.
  await browser.viewport(1280, 900);
  showScreen(markup);
  startCertificates();
});

// Some tests compare the whole list of alerts, so calls must not carry over.
afterEach(() => alerts.mockClear());

test('pages copy all but the name, stop at 100, and deleting an earlier one shows the next', async () => {
  await userEvent.fill(byId('cm-name'), 'Ana');
  await userEvent.fill(byId('cm-school'), '<b>Rizal</b>');
  // One page is there already: 99 calls fill the hundred, and the last one brings the single
  // alert.
  for (let added = 0; added < 100; added++) cmAddPage();
  expect(alerts.mock.calls).toEqual([['Maximum 100 pages allowed.']]);
  expect([shown('school').textContent, shown('name').textContent]).toEqual(['<B>RIZAL</B>', 'Student Name']);

  const third = certificates.pages[2];
  cmSwitchPage(1);
  // Page 2 is open when page 1 goes. All later pages move down by one, so the third now stands at
  // the open index 1.
  cmDeletePage(0);
  expect(currentPage()).toBe(third);
  for (let step = 0; step < 60; step++) cmUndo();
  // 51 pages are what 50 undone steps leave: one brings the deleted page back, which makes 100
  // again, and 49 each take an added page away. The other ten calls change nothing.
  expect(byId('cm-counter').textContent).toBe('2 of 51');
});

test('a text edited on the canvas reaches its field; an unedited one leaves placeholders out', async () => {
  // Focus and blur without a change must not store the placeholder shown on the canvas as the
  // school's name.
  await retype('school', '{ArrowRight}');
  // Enter becomes a space in the name, while the description below keeps its line breaks, the
  // empty line included.
  await retype('name', 'Ana{Enter}Cruz');
  await retype('type', 'Best in Math');
  await retype('desc', 'One{Enter}{Enter}Two');
  expect(currentPage().desc).toBe('One\n\nTwo');
  cmSetTemplate('royal');
  expect(currentPage()).toMatchObject({ school: '', name: 'Ana Cruz', type: 'Best in Math' });
  expect([fieldValue('cm-name'), fieldValue('cm-type')]).toEqual(['Ana Cruz', 'Best in Math']);
});

test('an edited date is taken in the ISO form, and the old one returns for anything else', async () => {
  await retype('date', '2027-03-31');
  // This is refused, so the date typed just before has to stay in both places: ISO in the field,
  // written out on the canvas.
  await retype('date', 'tomorrow');
  expect([fieldValue('cm-date'), shown('date').textContent]).toEqual(['2027-03-31', 'March 31, 2027']);
  expect(document.querySelector('.toast')?.textContent).toContain('The date was not changed');
});

test('a change is applied to all pages, and undone and redone by keys, emptied texts included', async () => {
  cmAddPage();
  await userEvent.clear(byId('cm-desc'));
  await press('Apply to All Pages');
  await userEvent.fill(byId('cm-school'), 'Rizal');
  await press('Apply to All Pages');
  expect(column('school')).toEqual(['Rizal', 'Rizal']);
  await userEvent.keyboard('{Control>}z{/Control}');
  // A single Ctrl+Z takes Rizal from both pages, also from the one where it was typed. The
  // descriptions stay empty, since emptying them was an earlier step.
  expect([...column('school'), ...column('desc')]).toEqual(['', '', '', '']);
  await userEvent.keyboard('{Control>}y{/Control}');
  expect(column('school')).toEqual(['Rizal', 'Rizal']);
});

test('all changed fields are applied, but the name and what was answered with "Keep Here"', async () => {
  for (let added = 0; added < 2; added++) cmAddPage();
  cmSwitchPage(0);
  await retype('desc', 'First place');
  // This answer settles the description for page 2 as well: Second place, typed there later, is
  // neither named in the offer nor applied.
  await press('Keep Here');
  await retype('school', 'RIZAL HIGH');
  await retype('name', 'Ana');
  cmSwitchPage(1);
  await retype('desc', 'Second place');
  await retype('sig1', 'Bea Cruz');
  await until(() => byId('cm-apply-text').textContent.includes('Signatory 1'));
  // The latest change leads. The school name typed on page 1 is still open after the switch, and
  // follows it.
  expect(byId('cm-apply-text').textContent).toBe('✏️ Signatory 1 changed · also School Name');
  await press('Apply to All Pages');
  expect(certificates.pages.map(({ school, sig1, name }) => [school, sig1, name])).toEqual([
    ['RIZAL HIGH', 'Bea Cruz', 'Ana'],
    ['RIZAL HIGH', 'Bea Cruz', ''],
    ['RIZAL HIGH', 'Bea Cruz', ''],
  ]);
  expect(column('desc').slice(0, 2)).toEqual(['First place', 'Second place']);
  // Page 2 is open but the school was typed on page 1, so this holds only if applying also renews
  // the canvas and the form.
  expect([shown('school').textContent, fieldValue('cm-school')]).toEqual(['RIZAL HIGH', 'RIZAL HIGH']);
});

test('correcting one text on all pages replaces no other one', async () => {
  for (let added = 0; added < 2; added++) cmAddPage();
  // Typed on page 3, and left unanswered when page 2 is opened.
  await userEvent.fill(byId('cm-desc'), 'WITH HIGH HONORS');
  cmSwitchPage(1);
  await userEvent.fill(byId('cm-label'), 'AWARDED TO');
  await userEvent.fill(byId('cm-school'), 'Rizal High School');
  await press('Apply to All Pages');
  // Just the school reaches all pages. The label typed on page 2 and the description of page 3
  // stay where they are.
  expect(column('school')).toEqual(Array(3).fill('Rizal High School'));
  expect(column('desc')).toEqual([
    expect.stringMatching(/^For dem/),
    expect.stringMatching(/^For dem/),
    'WITH HIGH HONORS',
  ]);
  // What this page has yet to give is asked about by itself, and nothing of the page that was left.
  await until(() => byId('cm-apply-text').textContent === '✏️ Presentation Label changed');
  await press('Keep Here');
  expect(certificates.pages.map(({ label }) => label === 'AWARDED TO')).toEqual([false, true, false]);
});

test('a correction for one kind of award replaces the other one only if the teacher agrees', async () => {
  // Filled before the pages are added, so that all three begin with the same wording and page 3
  // alone departs from it.
  await userEvent.fill(byId('cm-desc'), 'WITH HONOR');
  for (let added = 0; added < 2; added++) cmAddPage();
  await userEvent.fill(byId('cm-desc'), 'WITH HIGH HONORS');
  cmSwitchPage(0);
  await retype('desc', 'WITH HONORS');
  confirms.mockReturnValueOnce(false);
  await press('Apply to All Pages');
  expect(confirms).toHaveBeenLastCalledWith(expect.stringContaining('different on page 3 before.'));
  // Page 2 still had the old wording and is corrected despite the refusal; that concerned page 3,
  // whose text differed.
  expect(column('desc')).toEqual(['WITH HONORS', 'WITH HONORS', 'WITH HIGH HONORS']);
  await userEvent.fill(byId('cm-desc'), 'Second quarter');
  await press('Apply to All Pages');
  // The same question is now answered by the default, which agrees, so page 3 is replaced too.
  expect(column('desc')).toEqual(Array(3).fill('Second quarter'));
});

test('a text that was typed back is offered to no other page', async () => {
  cmAddPage();
  await userEvent.fill(byId('cm-school'), 'Mabini');
  await press('Keep Here');
  await userEvent.fill(byId('cm-school'), 'Mabini High');
  await until(() => byId('cm-apply').checkVisibility());
  // Mabini was already answered with Keep Here, so typing it again leaves nothing to offer and the
  // widget goes away.
  await userEvent.fill(byId('cm-school'), 'Mabini');
  await until(() => !byId('cm-apply').checkVisibility());
});

test('template, paper and logos are offered to all pages', async () => {
  for (let added = 0; added < 2; added++) cmAddPage();
  cmSetTemplate('ocean');
  await press('Apply to All Pages');
  cmSetSize('a4-landscape');
  await press('Apply to All Pages');
  await chooseLogo(2, '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>');
  // Pages start with three slots; the fourth has index 3 and is called Logo 4 in the offer.
  cmAddLogoSlot();
  await chooseLogo(3, '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>');
  await until(() => byId('cm-apply-text').textContent === '✏️ Logo 4 changed · also Logo 3');
  await press('Apply to All Pages');
  // The number of slots has to travel with the logos, or the other pages would have no place for
  // the fourth.
  for (const { template, size, logos, maxLogoSlots } of certificates.pages)
    expect([template, size, logos.map(Boolean), maxLogoSlots]).toEqual([
      'ocean',
      'a4-landscape',
      [false, false, true, true],
      4,
    ]);
});

test('Ctrl+Z in a text takes back a word, on the form and on the canvas', async () => {
  await userEvent.click(byId('cm-school'));
  // Two presses take back School and High, one word each.
  await userEvent.keyboard('Rizal High School{Control>}zz{/Control}');
  expect([currentPage().school, shown('school').textContent]).toEqual(['Rizal', 'RIZAL']);
  // Four undos in all, then four redos, for three words: a press too many either way must not
  // disturb the text.
  await userEvent.keyboard('{Control>}zzyyyy{/Control}');
  expect(currentPage().school).toBe('Rizal High School');
  shown('name').focus();
  // Here the undo takes back Cruz alone. The school from the form must survive it, although both
  // texts share one history.
  await userEvent.keyboard('{Control>}a{/Control}Ana Cruz{Control>}z{/Control}');
  shown('name').blur();
  expect(currentPage()).toMatchObject({ school: 'Rizal High School', name: 'Ana' });
});

test('the very first edit on the canvas can be undone', async () => {
  await retype('desc', '{Delete}');
  cmUndo();
  // The second undo for a single deletion checks that the default wording also withstands one
  // press too many.
  cmUndo();
  expect(shown('desc').textContent).toMatch(/^For demonstrating/);
});

test('Undo in the middle of typing on the canvas leaves the typing to Redo', async () => {
  cmSetTemplate('ocean');
  shown('name').focus();
  // No blur follows, so the edit is still open when Undo comes. One undo takes back both the
  // typing and the template, and one redo returns both.
  await userEvent.keyboard('{Control>}a{/Control}Ana');
  cmUndo();
  expect(currentPage()).toMatchObject({ template: 'classic', name: '' });
  cmRedo();
  expect(currentPage()).toMatchObject({ template: 'ocean', name: 'Ana' });
});

test('styles go with a page into the next one; Delete empties a text and Undo brings it back', async () => {
  await userEvent.click(shown('date'));
  await press('Bold (Ctrl+B)');
  await userEvent.fill(byId('cm-font-size'), '300');
  // A size below zero is refused, so 300 remains the stored value.
  await userEvent.fill(byId('cm-font-size'), '-1');
  await userEvent.selectOptions(byId('cm-font-family'), 'Times New Roman');
  cmAddPage();
  const { fontWeight, fontSize, fontFamily } = getComputedStyle(shown('date'));
  // The size stays 300px however little room there is, because fitTexts does not shrink a size
  // that was chosen.
  expect([fontWeight, fontSize, fontFamily]).toEqual(['700', '300px', '"Times New Roman", serif']);

  await userEvent.click(shown('desc'));
  await press('Delete');
  expect(shown('desc').textContent).toBe('');
  cmUndo();
  expect(shown('desc').textContent).toMatch(/^For demonstrating/);
});

test('a dragged text stops at the edge, until the next layout', async () => {
  const pointer = (type: string, clientX: number) =>
    shown('sig1').dispatchEvent(new PointerEvent(type, { clientX, isPrimary: true, bubbles: true }));
  pointer('pointerdown', 0);
  // 2000 lies outside the window of 1280 pixels, so the text would leave the paper if nothing
  // stopped it.
  for (const x of [4, 2000]) pointer('pointermove', x);
  pointer('pointerup', 2000);
  expect([shown('sig1').style.left, byId<HTMLButtonElement>('cm-undo').disabled]).toEqual(['666px', false]);
  await press('Rebuild Canvas');
  // A rebuild puts the text back where the layout has it: the dragged place does not outlast it.
  expect(shown('sig1').style.left).toBe('210.6px');
});

test.each(['a4-landscape', 'a5'] as const)('long texts on %s are set smaller rather than cut', async size => {
  cmSetSize(size);
  // Taken before the long texts, to be compared once the name is short again.
  const usual = shown('name').style.fontSize;
  await userEvent.fill(byId('cm-sig2'), 'MA. CONCEPCION VILLANUEVA-CRUZ, PhD');
  await userEvent.fill(byId('cm-desc'), 'For her exemplary conduct and dedicated service. '.repeat(7));
  await userEvent.fill(
    byId('cm-name'),
    'Ma. Concepcion Angelica Bernadette Villanueva-Dimaculangan '.repeat(2),
  );
  for (const key of ['sig2', 'desc', 'name']) {
    // fitTexts itself accepts one pixel of overflow, as rounded heights may differ; one more is
    // allowed here. The key names the failing text.
    expect(shown(key).scrollHeight - shown(key).clientHeight, key).toBeLessThanOrEqual(2);
  }
  const [name, title] = ['sig2', 'sig2t'].map(key => Number.parseFloat(shown(key).style.fontSize));
  // The title is usually 9px and may not outdo the name above it. On A5 the name shrinks below 9
  // and the title takes its size; on A4 landscape the name stays at 9 or more, so the title keeps
  // 9.
  expect([title, name < 9]).toEqual([Math.min(name, 9), size === 'a5']);
  await retype('name', 'Ana');
  // Each fitting starts from the layout's own size, so a short name grows back.
  expect(shown('name').style.fontSize).toBe(usual);
});

test('a double click selects a word', async () => {
  await userEvent.dblClick(shown('name'));
  // The click lands in the middle of the two words, so either will do; trim drops a space that
  // some systems select along.
  expect(['Student', 'Name']).toContain(String(getSelection()).trim());
});

test('Ctrl+B on the canvas is kept like the button', async () => {
  await retype('desc', '{Control>}b{/Control}');
  // The whole object is compared: one stored style for one field, and nothing else.
  expect(currentPage().customStyles).toEqual({ desc: { fontWeight: 'bold' } });
});

test('leaving still asks after a Word file, which holds neither templates nor logos', async () => {
  // Swallows the click on the download link once, so no file is saved.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementationOnce(() => {});
  cmSetTemplate('ocean');
  await cmExportDOCX();
  // dispatchEvent returns false when a listener calls preventDefault, which is how a page asks
  // before it is left.
  expect(dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false);
});

test('leaving asks first until the work is exported, and the export names pages with a cut text', async () => {
  const asks = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementationOnce(() => {});
  expect(asks()).toBe(false);
  cmSetSize('a5');
  cmAddPage();
  // 2800 characters stay too long for A5 even at 9px, the least size for a description.
  await userEvent.fill(byId('cm-desc'), 'Far too long. '.repeat(200));
  expect(asks()).toBe(true);
  await cmExportPDF();
  expect(asks()).toBe(false);
  // The warning counts pages from 1, so the second page, at index 1, is page 2.
  expect(document.querySelector('.banner')?.textContent).toContain('A text is cut off on page 2.');
});

test('a certificate without a name is named before the export', async () => {
  await userEvent.fill(byId('cm-name'), 'Ana');
  // A name of blanks counts as none: of Ana, a space and Bea, page 2 alone is reported.
  for (const name of [' ', 'Bea']) {
    cmAddPage();
    await userEvent.fill(byId('cm-name'), name);
  }
  confirms.mockReturnValueOnce(false);
  await cmExportPDF();
  expect(confirms).toHaveBeenLastCalledWith(
    'No recipient name on page 2: it will read "Student Name". Export anyway?',
  );
  // After the refusal the first nameless page is open, with the cursor in the field to fill.
  expect([byId('cm-counter').textContent, document.activeElement!.id]).toEqual(['2 of 3', 'cm-name']);
});

test('a logo lands on the page that it was chosen for; a damaged one is refused in words', async () => {
  cmAddPage();
  // Not awaited yet: the switch to page 1 happens while the file is read, and the logo must still
  // land on page 2.
  const reading = chooseLogo(1, '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>');
  cmSwitchPage(0);
  await reading;
  await chooseLogo(0, 'no picture');
  expect(certificates.pages.map(({ logos }) => logos.map(Boolean))).toEqual([
    [false, false, false],
    [false, true, false],
  ]);
  expect(document.querySelector('.toast')?.textContent).toBe('Could not read: logo.svg.');
});

test('a logo without a size of its own is drawn whole, with its proportions and its transparency', async () => {
  await chooseLogo(
    0,
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 60"><path d="M200 30h100v30z"/></svg>',
  );
  const image = Object.assign(new Image(), { src: currentPage().logos[0]! });
  // Until the picture is decoded, its natural size and its pixels cannot be relied on.
  await image.decode();
  const { naturalWidth: width, naturalHeight: height } = image;
  // The viewBox of 300 by 60 is five times as wide as high, and so is 320 by 64.
  expect([image.src.slice(0, 14), width, height]).toEqual(['data:image/png', 320, 64]);
  const context = document.createElement('canvas').getContext('2d')!;
  context.drawImage(image, 0, 0);
  const opacityAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3];
  // Enlarged by 320/300, the point (290, 40) falls at about (272, 37.5) of the drawing, inside the
  // triangle, and is opaque; (5, 5) lies outside it and stays transparent.
  expect([opacityAt(5, 5), opacityAt(290, 40)]).toEqual([0, 255]);
});

test('the page rests during the export, and works again after a failure', async () => {
  cmAddPage();
  // Fails once, at the saving, after both pages were drawn.
  vi.spyOn(URL, 'createObjectURL').mockImplementationOnce(() => {
    throw new Error('No room');
  });
  const exporting = cmExportPDF();
  await until(() => byId('cm-progress-text').textContent);
  // Sent straight to the document, as inert parts take no real keys. If it were obeyed, the added
  // page would go and the counter below would not read 2 of 2.
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'z', ctrlKey: true }));
  expect(document.querySelector('main')!.inert).toBe(true);
  // Resolves in spite of the failure, which reaches the teacher as an alert.
  await exporting;
  expect(alerts.mock.calls).toEqual([['PDF export failed: No room']]);
  expect([byId('cm-counter').textContent, document.querySelector('main')!.inert]).toEqual(['2 of 2', false]);
});

test('keys alone style a text in the middle of the canvas, and move it and a logo', async () => {
  await chooseLogo(0, '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>');
  const { offsetTop: textTop, offsetLeft: textLeft } = shown('name');
  const logoLeft = shown('logo_0').offsetLeft;
  shown('name').focus();
  // Escape leads from the text to the toolbar, three Tabs and Enter press Italic, and Escape leads
  // back. The bare arrow moves just the caret; the two with Alt move the text by 5 pixels each.
  await userEvent.keyboard(
    '{Escape}{Tab}{Tab}{Tab}{Enter}{Escape}{ArrowDown}{Alt>}{ArrowDown}{ArrowDown}{/Alt}',
  );
  // “Ñ” by Alt+165, without Num Lock
  const key = { key: 'ArrowRight', altKey: true, location: KeyboardEvent.DOM_KEY_LOCATION_NUMPAD };
  // With Alt, arrows of the number pad may be typing a character code, so this one must not move
  // the text sideways.
  shown('name').dispatchEvent(new KeyboardEvent('keydown', { ...key, bubbles: true }));
  expect(currentPage().customStyles).toEqual({ name: { fontStyle: 'italic' } });
  shown('logo_0').focus();
  // A logo has no caret, so an arrow without Alt moves it.
  await userEvent.keyboard('{ArrowRight}');
  expect([shown('name').offsetTop, shown('name').offsetLeft]).toEqual([textTop + 10, textLeft]);
  expect(shown('logo_0').offsetLeft).toBe(logoLeft + 5);
});

// The last one: it sets this page's clock.
test('the date is that of Manila, also where the device has lost its clock', async () => {
  // 23:30 UTC on June 4 is 07:30 on June 5 in Manila, eight hours ahead: a date taken in UTC would
  // be a day behind.
  let platformTime = Date.parse('2026-06-04T23:30:00Z');
  const pages = vi.spyOn(window, 'fetch').mockImplementation(async () => {
    return new Response(null, { headers: { Date: new Date(platformTime).toUTCString() } });
  });
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.parse('2015-01-01T00:00:00Z'));
  // Started again, now that both the server's time and the device's wrong clock are in place.
  startCertificates();
  await until(() => shown('date').textContent === 'June 5, 2026');
  // True means that leaving does not ask: a date filled in by the tool is no work to lose.
  expect([fieldValue('cm-date'), dispatchEvent(new Event('beforeunload', { cancelable: true }))]).toEqual([
    '2026-06-05',
    true,
  ]);
  expect(fieldValue('cm-desc')).toContain('school year 2026-2027.');

  // The page is left open, and used the next morning.
  platformTime += 86_400_000;
  // The device's clock moves on by the same day, so it stays wrong by as much as before.
  clock.mockReturnValue(Date.parse('2015-01-02T00:00:00Z'));
  dispatchEvent(new Event('focus'));
  await until(() => shown('date').textContent === 'June 6, 2026');
  await userEvent.click(shown('date'));
  await press('Delete');
  dispatchEvent(new Event('focus'));
  // Waits for the time to be confirmed, so that a date wrongly put back would be there to see. One
  // that was emptied on purpose stays empty.
  await confirmTime();
  expect(fieldValue('cm-date')).toBe('');
  // Otherwise the tests below would run in 2015 and without a network.
  clock.mockRestore();
  pages.mockRestore();
});

test('a phone that drops the hidden page costs no certificate, and a reload begins anew', async () => {
  await userEvent.fill(byId('cm-name'), 'Ana');
  await userEvent.fill(byId('cm-date'), '2026-04-10');
  cmAddPage();
  await userEvent.fill(byId('cm-name'), 'Niña');
  const openAnew = () => {
    showScreen(markup);
    startCertificates();
  };
  dropHiddenPage();
  openAnew();
  // Both pages are back, and the second one is open again, as it was.
  expect([column('name'), fieldValue('cm-name')]).toEqual([['Ana', 'Niña'], 'Niña']);
  // Coming back to the page must not replace a typed date by today's.
  dispatchEvent(new Event('focus'));
  expect([fieldValue('cm-date'), dispatchEvent(new Event('beforeunload', { cancelable: true }))]).toEqual([
    '2026-04-10',
    false,
  ]);
  // No dropped page precedes this start, so it counts as a reload and finds nothing to restore.
  openAnew();
  expect(column('name')).toEqual(['']);
});

test('what was exported outlasts the look at its PDF, and leaving asks again only after a change', async () => {
  const asks = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementationOnce(() => {});
  const openAnew = () => {
    dropHiddenPage();
    showScreen(markup);
    startCertificates();
  };
  openAnew();
  // An untouched certificate is not worth storing, so nothing is kept for it.
  expect(sessionStorage.length).toBe(0);
  await userEvent.fill(byId('cm-name'), 'Ana');
  await cmExportPDF();
  // The second look shows that a restored page passes on the mark of being exported, and does not
  // use it up.
  for (const look of [1, 2]) {
    openAnew();
    expect([column('name'), asks()], `look ${look}`).toEqual([['Ana'], false]);
  }
  await userEvent.fill(byId('cm-name'), 'Bea');
  openAnew();
  // The new name is restored too, but it is in no exported file yet, so leaving asks again.
  expect([column('name'), asks()]).toEqual([['Bea'], true]);
});
