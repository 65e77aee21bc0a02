/*
 * Drives the weekly plan screen as a teacher would: fields are filled, files chosen and plans
 * generated against prepared replies, then the page, the recorded requests and the Word file are
 * checked. The screen keeps its data in the shared `state` object, so `beforeEach` resets that
 * before it builds the page anew. Many tests turn on `window.confirm`, which says yes unless a
 * test answers otherwise. Rows are addressed by their position in `matrixRows`, so a row added or
 * moved there shifts the numbers used here.
 */
import { jsPDF } from 'jspdf';
import JSZip from 'jszip';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TEACHER_KEYS } from '../../core/device/teacher-keys';
import { pdfPages } from '../../core/files/file-text';
import { PageUpdatedError } from '../../core/retry-import';
import type { Row } from '../../domain/basics/wire';
import { readWeeklyPlan } from '../../domain/documents/weekly-plan';
import { chooseFiles, dropHiddenPage, hidePage } from '../../testing/device';
import { enter, planReply, shownText, watchRequests } from '../../testing/generators';
import { showScreen, until } from '../../testing/screen';
import quotaDialog from '../../ui/dialogs/quota-dialog.html?markup';
import { byId } from '../../ui/elements';
import { buildImageBasedDocx } from '../exemplar/word/packages';
import { startWeeklyPlan } from '.';
import { clearFile } from './attachments';
import { exportToWord } from './export';
import { handleGenerate } from './generate';
import { matrixRows } from './rows';
import markup from './sivra-lesson-plan.html?markup';
import { formData, state } from './state';
import { weeklyWordFile } from './word-file';

// With `spy: true` the real readers still run, so the tests read real PDFs, while a single test
// can make `pdfPages` fail.
vi.mock(import('../../core/files/file-text'), { spy: true });

const ENDPOINT = 'sivra-weekly-generate';
const useWorkers = () => document.querySelector<HTMLElement>('[value="workers-ai"]')!.click();
/**
 * Takes the row number counted from 1 and drops the first cell, the label. `row(3)[0]` is thus the
 * learning area, and `row(11)` holds the five cells of the objectives.
 */
const row = (number: number) =>
  [...byId('matrix-body').children[number - 1].children].slice(1) as HTMLElement[];

let requests: Row[];

// The order matters: `startWeeklyPlan` needs the markup in place, and must find a `state` without
// the plan or files of the test before.
beforeEach(() => {
  Object.assign(state, {
    file: null,
    refImages: [],
    generatedData: null,
    madeFrom: null,
    isUnsaved: false,
    isSample: false,
    status: 'idle',
  });
  showScreen(markup + quotaDialog);
  startWeeklyPlan();
  requests = watchRequests();
  vi.spyOn(window, 'confirm').mockReturnValue(true);
});
afterEach(() => vi.restoreAllMocks());

// The three cases are no source at all, a .doc with its extension in capitals, and a PDF with one
// blank page, which is read without an error but has no text.
it.each([
  [undefined, 'Please upload a file, attach reference images, or provide a Learning Competency.'],
  [new File(['x'], 'old.DOC'), 'Workers AI cannot read this .doc file.'],
  [new File([new jsPDF().output('blob')], 'scan.pdf'), "Workers AI can't read this scanned file."],
])('sends nothing when there is nothing to plan from (%#)', async (file, message) => {
  useWorkers();
  if (file) chooseFiles('#document-input', file);
  await handleGenerate();
  expect(shownText('error-box')).toContain(message);
  // An empty list of requests shows that the refusal came before anything was sent, and the
  // visible idle panel that the screen did not stay in its generating state.
  expect([requests, byId('idle-panel').hidden]).toEqual([[], false]);
});

it('says that the reader of a document could not be loaded, and leaves the earlier plan on the screen', async () => {
  enter('f-competency', 'Add fractions');
  await handleGenerate();
  // Without the competency the document is the sole source left, so its failure has to end in a
  // refusal and not in a plan with a notice.
  enter('f-competency', '');
  useWorkers();
  chooseFiles('#document-input', new File([new jsPDF().text('Fractions', 9, 9).output('blob')], 'guide.pdf'));
  // Fails one call only. The expected message ends in this error's own words, which covers the
  // branch of `unreadBecause` that quotes an error.
  vi.mocked(pdfPages).mockRejectedValueOnce(new PageUpdatedError());
  await handleGenerate();
  const message = 'No text could be read from "guide.pdf". This page was updated. Reload it to go on.';
  // The same message appears with its sign in the status line and without it in the error box,
  // because `refusal` has the sign removed.
  expect([shownText('error-box'), shownText('extract-status')]).toEqual([message, `⚠️ ${message}`]);
  expect(shownText('matrix-body')).toContain('Add fractions');
});

it('keeps six images of up to 1.8 MB, and sends them to Gemini only', async () => {
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  const image = (size: number) => new File([new Uint8Array(size)], 'a.png', { type: 'image/png' });
  // The first image is one byte over the limit and refused by name. The other eight are within it,
  // so six are kept and the second alert appears.
  chooseFiles('#images-input', image(1_800_001), image(1_800_000), ...Array(7).fill(image(1)));
  // The plan waits for the images, and needs nothing else.
  await handleGenerate();
  expect(alert.mock.calls.flat()).toEqual([
    expect.stringContaining('a.png is over 1.8 MB'),
    'Maximum of 6 reference images.',
  ]);
  useWorkers();
  await handleGenerate();
  // The first request went out with the engine selected at the start, the second after the switch
  // to Workers AI, which gets an empty list though the images stay attached.
  expect(requests.map(({ images }) => images.length)).toEqual([6, 0]);
  expect(shownText('images-workers-note')).toContain('Your 6 attached images');
});

// Four ways a reply can fail despite its `success: true`: no data, an error beside empty data,
// empty data alone, and an error inside the data.
it.each([
  [{ success: true }, 'Request failed (200)'],
  [{ success: true, data: {}, error: 'Busy' }, 'Busy'],
  [{ success: true, data: {} }, 'The reply has no text for any session'],
  [{ success: true, data: { error: 'Busy' } }, 'Busy'],
])(
  'after %j the marked template replaces an earlier plan only if the teacher agrees',
  async (reply, message) => {
    const confirm = vi.mocked(window.confirm);
    enter('f-competency', 'Add fractions');
    await handleGenerate();
    const earlier = byId('matrix-body').innerText;
    // Two questions are answered in turn: yes to planning over a plan that is in no file yet, then
    // no to putting the template in its place.
    confirm.mockReturnValueOnce(true).mockReturnValueOnce(false);
    await planReply(ENDPOINT, reply);
    await handleGenerate();
    expect(byId('matrix-body').innerText).toBe(earlier);

    confirm.mockReturnValue(true);
    await planReply(ENDPOINT, reply);
    await handleGenerate();
    expect(shownText('error-box')).toBe(`API Note: ${message}. Loaded structured preview template instead.`);
    expect(shownText('plan-notice')).toContain('sample template');
    // Row 2 is the lesson name, here that of the template, which proves that the earlier plan was
    // replaced.
    expect(row(2)[0].innerText).toBe('Comprehensive Guide to the Subject');
  },
);

it('names a used-up quota as such', async () => {
  enter('f-competency', 'Add fractions');
  await planReply(ENDPOINT, { error: 'You exceeded your current quota' }, 429);
  await handleGenerate();
  expect(shownText('plan-notice')).toContain('The quota of this AI engine is used up');
});

it('asks before it makes a plan over one that is in no Word file', async () => {
  enter('f-competency', 'Add fractions');
  await handleGenerate();
  // Counted after the first plan, so that the comparison below shows that the refused attempt sent
  // nothing.
  const sent = requests.length;
  vi.mocked(window.confirm).mockReturnValue(false);
  await handleGenerate();
  expect(requests.length).toBe(sent);
});

it('keeps the steps on lines of their own in a word processor, which drops the styles of a copy', async () => {
  enter('f-competency', 'Add fractions');
  await handleGenerate();
  const [steps] = row(15);
  // Under `normal` a newline character in the text is shown as a space. The four steps stay apart
  // only if the markup itself breaks the lines, and this is what a paste without styles relies on.
  steps.style.whiteSpace = 'normal';
  expect(steps.innerText.split('\n').map(line => line[0])).toEqual(['1', '2', '3', '4']);
});

it('refuses a document that is too large without reading it', async () => {
  const read = vi.spyOn(FileReader.prototype, 'readAsDataURL');
  // One byte over `MAX_BYTES`. The spy on `readAsDataURL` shows that the size is checked before
  // the file is encoded.
  chooseFiles('#document-input', new File([new Uint8Array(9_750_001)], 'big.pdf'));
  await handleGenerate();
  expect(shownText('error-box')).toContain('API Note: File is too large.');
  expect(read).not.toHaveBeenCalled();
});

it('says of a colleague’s exemplar that its Word file holds pictures', async () => {
  // A valid Word package whose page is a picture: the reader finishes without an error and finds
  // no text. That leads to another reason than the damaged file in the next test.
  const file = await buildImageBasedDocx([{ png: new Blob(['png']), width: 1588, height: 2246 }]);
  useWorkers();
  chooseFiles('#document-input', new File([file], 'exemplar.docx'));
  await handleGenerate();
  expect(shownText('error-box')).toContain('"exemplar.docx". It is empty or holds only pictures');
});

// The same bytes take two paths. As .docx they make the reader throw, which gives the general
// reason; as .doc they are never parsed, and the advice comes from the extension.
it.each([
  ['guide.docx', ' It may be empty, damaged or locked with a password.'],
  ['old.doc', ' Save it as .docx first.'],
])('names %s, which gave no text, beside the plan and the warning of the server', async (name, advice) => {
  chooseFiles('#document-input', new File(['damaged'], name));
  await planReply(ENDPOINT, { success: true, data: { flow: ['Read'] }, warning: 'Check it' });
  await handleGenerate();
  // The notices are joined in a fixed order: the document, the gaps, the server's warning. The
  // reply fills just the first session of the flow, hence the gap for sessions 2 to 5.
  expect(shownText('plan-notice').split(/\s⚠️ /)).toEqual([
    `⚠️ No text could be read from "${name}".${advice}`,
    expect.stringMatching(
      /^The AI left these parts empty: Name of Lesson; .*; Flow \(sessions 2, 3, 4, 5\); /,
    ),
    'Check it',
  ]);
});

it('says what a plan lacks, and puts it in the place of the earlier one only if the teacher agrees', async () => {
  enter('f-competency', 'Add fractions');
  await handleGenerate();
  expect(shownText('plan-notice')).not.toContain('left these parts empty');
  const earlier = state.generatedData!;
  // The competency is in the form.
  const partial = { ...earlier, flow: earlier.flow.slice(0, 4), learnerContext: '', competency: '' };
  const gaps = 'The AI left these parts empty: Learner Context; Flow (session 5).';
  // Yes lets the request go out over the unsaved plan, no keeps that plan once the gaps of the new
  // one are known. The later attempt falls back on the yes set in `beforeEach`.
  vi.mocked(window.confirm).mockReturnValueOnce(true).mockReturnValueOnce(false);
  await planReply(ENDPOINT, { success: true, data: partial });
  await handleGenerate();
  expect(window.confirm).toHaveBeenLastCalledWith(expect.stringContaining(gaps));
  expect([state.generatedData, shownText('plan-notice')]).toEqual([
    earlier,
    `⚠️ ${gaps} This is the earlier plan.`,
  ]);
  await planReply(ENDPOINT, { success: true, data: partial });
  await handleGenerate();
  expect([state.generatedData!.flow[4], shownText('plan-notice')]).toEqual(['', `⚠️ ${gaps}`]);
  expect(shownText('matrix-body')).toContain('Add fractions');

  // One empty cell is named, and is no reason to ask.
  vi.mocked(window.confirm).mockClear();
  // Counts the plan as saved, so the question about an unsaved plan cannot come up. An empty list
  // of calls then means that a gap in part of a row asks nothing.
  state.isUnsaved = false;
  await planReply(ENDPOINT, { success: true, data: { ...earlier, flow: earlier.flow.slice(0, 4) } });
  await handleGenerate();
  expect([shownText('plan-notice'), vi.mocked(window.confirm).mock.calls]).toEqual([
    '⚠️ The AI left these parts empty: Flow (session 5).',
    [],
  ]);
});

it('names a document that is gone from the disk', async () => {
  vi.spyOn(FileReader.prototype, 'readAsDataURL').mockImplementation(() => {
    throw new DOMException('The file could not be read', 'NotReadableError');
  });
  chooseFiles('#document-input', new File(['x'], 'moved.pdf'));
  await handleGenerate();
  expect([shownText('error-box'), shownText('extract-status')]).toEqual([
    expect.stringContaining('"moved.pdf"'),
    '',
  ]);
});

it('says that only the beginning of a long document is read', async () => {
  // 400 lines of 39 characters make 15,600, more than the 14,000 that are kept. The page is made
  // 3,000 mm tall so that the lines fit on it.
  const lines = Array.from({ length: 400 }, () => 'Plants grow in the sun and in the rain.');
  const pdf = new jsPDF({ format: [210, 3000] }).text(lines, 9, 9).output('blob');
  chooseFiles('#document-input', new File([pdf], 'long.pdf'));
  await handleGenerate();
  expect(shownText('plan-notice')).toContain('Only the beginning of the text in "long.pdf" was read.');
});

it('shows a name that is typed after the plan was made, as the Word file has it', async () => {
  enter('f-competency', 'Add fractions.');
  await handleGenerate();
  // Competency and document are unchanged, so `planDetails` returns the form as it stands, with a
  // name that was missing when the plan was requested.
  enter('f-preparedBy', 'Ana Reyes');
  expect(row(4)[0].innerText).toBe('Ana Reyes');
});

it('a plan keeps its details once the form is about the next lesson', async () => {
  enter('f-subject', 'Science');
  enter('f-competency', 'Describe plants.');
  await handleGenerate();
  enter('f-subject', 'Mathematics');
  enter('f-gradeSection', '5 - Luna');
  enter('f-competency', 'Add fractions.');
  // The new plan is declined, so the Science plan stays on the screen while the form is already
  // about Mathematics. The row and the file name must both follow the plan.
  vi.mocked(window.confirm).mockReturnValue(false);
  await handleGenerate();
  // Stops the real download. The link that was clicked is then found as the `this` of the call, in
  // `mock.contexts`.
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
  await exportToWord();
  const { download } = saved.mock.contexts[0] as HTMLAnchorElement;
  expect([row(3)[0].innerText, download]).toEqual(['Science', expect.stringContaining('Plan_Science_')]);
  expect(shownText('done-panel')).toContain('The form is about another lesson');

  vi.mocked(window.confirm).mockReturnValue(true);
  await handleGenerate();
  expect([row(3)[0].innerText, row(5)[0].innerText]).toEqual(['Mathematics', '5 - Luna']);
  expect(shownText('done-panel')).not.toContain('another lesson');
});

it('keeps what was corrected when a typo is mended or the document removed, and for the next lesson', async () => {
  const heading = () => shownText('matrix-body').split('\n')[0];
  enter('f-termWeek', 'Week 3');
  // The misspelling is deliberate: mending it later must count as the same competency.
  enter('f-competency', 'Desribe plants.');
  chooseFiles('#document-input', new File([new jsPDF().text('Plants', 9, 9).output('blob')], 'plants.pdf'));
  await handleGenerate();
  enter('f-termWeek', 'Week 4');
  // With no file attached `planDetails` still sees the same source, so removing the document does
  // not turn the form into the next lesson's.
  byId('document-remove').click();
  expect(heading()).toContain('Week 4');
  enter('f-competency', 'Describe plants.');
  expect([heading(), row(10)[0].innerText]).toEqual([expect.stringContaining('Week 4'), 'Describe plants.']);
  enter('f-termWeek', 'Week 5');
  enter('f-competency', 'Describe animals.');
  // Mending the competency stored Week 4 with the plan. Week 5 was typed alone and not stored, so
  // the heading falls back on Week 4 and not on the Week 3 the plan was made with.
  expect(heading()).toContain('Week 4');
});

it('follows the form while the competency still holds all that the plan is about', async () => {
  enter('f-gradeSection', '7 - Rizal');
  enter('f-competency', 'Adds similar fractions');
  await handleGenerate();
  // The longer competency contains the whole of the earlier one, with subject and week unchanged,
  // so the new section counts as a correction of this plan.
  enter('f-competency', 'M4NS-IIg-83: Adds similar fractions and mixed numbers.');
  enter('f-gradeSection', '7 - Mabini');
  expect(row(5)[0].innerText).toBe('7 - Mabini');
  enter('f-competency', 'Adds dissimilar fractions');
  // "Dissimilar" is another competency and no typo, so the plan shows the section it was made with
  // again.
  expect(row(5)[0].innerText).toBe('7 - Rizal');
});

it('asks whether a document of the last subject is meant for the next one too', async () => {
  enter('f-subject', 'Science');
  chooseFiles('#document-input', new File([new jsPDF().text('Plants', 9, 9).output('blob')], 'science.pdf'));
  await handleGenerate();
  // Once the plan is in a file the question about losing it falls away, and the question about the
  // document is the single one asked.
  await exportToWord();
  const asked = vi.mocked(window.confirm).mockClear().mockReturnValue(false);
  enter('f-subject', 'Mathematics');
  enter('f-competency', 'Add fractions.');
  await handleGenerate();
  expect(asked.mock.calls).toEqual([[expect.stringContaining('attached from Science: science.pdf.')]]);
  // The no takes the document out of the second request, while the request itself is still sent.
  expect(requests.map(({ file }) => file?.text)).toEqual([expect.stringContaining('Plants'), undefined]);
});

it('leaves the document attached where no new plan is wanted, and asks only where one can be made', async () => {
  enter('f-subject', 'Science');
  chooseFiles('#document-input', new File([new jsPDF().text('Plants', 9, 9).output('blob')], 'science.pdf'));
  await handleGenerate();
  const asked = vi.mocked(window.confirm).mockClear().mockReturnValue(false);
  enter('f-subject', 'Mathematics');
  // The plan was not exported this time. One no ends the attempt, and the document has to remain
  // attached for the plan that is kept.
  await handleGenerate();
  expect([asked.mock.calls.length, shownText('document-name')]).toEqual([1, 'science.pdf']);
  clearFile();
  await handleGenerate();
  // Without document and competency there is nothing to plan from. The count stays at 1 because
  // the refusal comes before any question.
  expect([asked.mock.calls.length, shownText('error-box')]).toEqual([
    1,
    expect.stringContaining('Please upload'),
  ]);
});

it('asks before a competency is left that no plan is about, or a plan that is in no file yet', async () => {
  // `dispatchEvent` returns false when a listener called `preventDefault` on a cancelable event,
  // which is how a page asks the browser to confirm leaving.
  const isAsked = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(isAsked()).toBe(false);
  enter('f-competency', 'Add fractoins');
  expect(isAsked()).toBe(true);
  // Not awaited at first, so that the question is also seen while the plan is being made.
  const running = handleGenerate();
  await until(isAsked);
  await running;
  expect(isAsked()).toBe(true);
  // A mended typo is no new competency for `isTyped`, so the export alone decides that nothing is
  // left to lose.
  enter('f-competency', 'Add fractions');
  await exportToWord();
  expect(isAsked()).toBe(false);
});

it('brings back the plan that a phone has dropped with its page, until it is in a file', async () => {
  enter('f-competency', 'Add fractions');
  enter('f-preparedBy', 'Rodel Lumibao');
  const drop = hidePage();
  await handleGenerate();
  const plan = shownText('matrix-body');
  // Imitates a page loaded anew: memory is emptied and the markup rebuilt, so a plan that appears
  // must have been kept outside `state`.
  const openAnew = (dropPage = dropHiddenPage) => {
    dropPage();
    Object.assign(state, { generatedData: null, madeFrom: null, isUnsaved: false, status: 'idle' });
    showScreen(markup + quotaDialog);
    startWeeklyPlan();
  };
  // The second round drops a page whose plan was itself brought back, which shows that restoring
  // does not use up the kept copy.
  for (const dropPage of [drop, dropHiddenPage]) {
    openAnew(dropPage);
    expect([shownText('matrix-body'), byId('done-panel').hidden]).toEqual([plan, false]);
  }
  await exportToWord();
  openAnew();
  expect(byId('done-panel').hidden).toBe(true);
});

/**
 * Entries of types that a model may return in place of strings, and a form feed and a null
 * character, which XML 1.0 does not allow.
 */
const ODD_PLAN = {
  objectives: ['Session 2: Compare <b>', 5, ['one', 'two'], { a: 1 }, null],
  formativeAssessment: ['1. Why?\n2.5 kg of rice\nA) This\nB) That'],
  competency: 'Page\fbreak\u0000',
};

it('prints short rows whole, and goes on with a long one where the page has room', async () => {
  // Each question takes 5 lines and 4 blank lines stand between them: 29 in all, above the 16 that
  // `isShort` allows. The one word in row 14 counts as 1.
  const questions = Array(5).fill('1. What is it?\nA) One\nB) Two\nC) Three\nD) Four').join('\n\n');
  await planReply(ENDPOINT, {
    success: true,
    data: { preLesson: ['Ask'], formativeAssessment: [questions] },
  });
  enter('f-competency', 'Add fractions');
  await handleGenerate();
  const isKeptWhole = (number: number) =>
    byId('matrix-body').children[number - 1].matches('.matrix-row-short');
  expect([isKeptWhole(14), isKeptWhole(19)]).toEqual([true, false]);
});

it('draws odd entries as text, beside the quota dialog', async () => {
  enter('f-competency', 'Add fractions');
  await planReply(ENDPOINT, { success: true, data: ODD_PLAN, gemini_quota_hit: true });
  await handleGenerate();
  // Cells hold a heading such as "SESSION 1", which is cut off first. A list becomes lines, an
  // object its key as a letter with its value, and null a dash.
  expect(row(11).map(({ innerText }) => innerText.replace(/^SESSION \d/, ''))).toEqual([
    'Session 2: Compare <b>',
    '5',
    'one\ntwo',
    'A) 1',
    '—',
  ]);
  // The bold marks are the question number and the option letters. "2.5 kg of rice" also begins
  // with a digit and a full stop, but must not be taken for question 2.
  expect([...row(19)[0].querySelectorAll('strong')].map(({ innerText }) => innerText)).toEqual([
    '1.',
    'A)',
    'B)',
  ]);
  expect(byId('ovr-quota-modal').classList).toContain('active');
});

it('writes odd entries into a well-formed Word file', async () => {
  const file = await JSZip.loadAsync(await weeklyWordFile(matrixRows(readWeeklyPlan(ODD_PLAN), formData())));
  const xml = new DOMParser().parseFromString(
    await file.file('word/document.xml')!.async('string'),
    'text/xml',
  );
  // `DOMParser` does not throw on malformed XML but returns a document with a `parsererror`
  // element, so its absence is the proof.
  expect(xml.querySelector('parsererror')).toBeNull();
  // Index 10 is the eleventh row, the objectives. The pattern skips the label cell and session 2,
  // leaving sessions 1 and 3.
  const [, first, , third] = xml.querySelectorAll('tr')[10].querySelectorAll('tc');
  expect(first.textContent).toBe('SESSION 1Session 2: Compare <b>');
  // Session 3 held the list of two entries, which need one explicit break between them.
  expect(third.querySelectorAll('br')).toHaveLength(1);
});

it('an emptied key field leaves no copy that could bring the key back', () => {
  // The spaces around the key check that it is trimmed before it is stored.
  enter('api-key-input', ' key ');
  expect(localStorage.getItem(TEACHER_KEYS.geminiKey)).toBe('key');
  enter('api-key-input', '');
  // The emptied field is stored as an empty string, not removed, while the second entry must not
  // exist at all.
  expect([
    localStorage.getItem(TEACHER_KEYS.geminiKey),
    localStorage.getItem(TEACHER_KEYS.pptGeminiKey),
  ]).toEqual(['', null]);
});
