/*
 * Drives the quiz screen through its real markup: the tests fill fields, drop files, call the
 * exported actions and read what the page shows. `fetch` is watched but not replaced here, and
 * `planFault` sets up a particular reply where a test needs one. The quiz module keeps its state
 * between tests, so `beforeEach` has to reset it.
 */
import { jsPDF } from 'jspdf';
import { beforeEach, expect, test, vi } from 'vitest';
import { getGeminiKey, setGeminiKey } from '../../core/device/ai-keys';
import { dropHiddenPage, hidePage, transferOf } from '../../testing/device';
import { planFault } from '../../testing/platform';
import { showScreen } from '../../testing/screen';
import { byId } from '../../ui/elements';
import { qgGenerate, qgReset, qgSaveKey, startQuiz } from './quiz';
import markup from './quiz.html?markup';

/**
 * The standing "yes" lets `qgReset` discard the quiz of the test before. `clearAllMocks` empties
 * the lists of calls but keeps this answer.
 */
const confirms = vi.spyOn(window, 'confirm').mockReturnValue(true);
const alerts = vi.spyOn(window, 'alert').mockImplementation(() => {});
const requests = vi.spyOn(window, 'fetch');
/**
 * Filters by path, so that other requests of the page do not count as questions to the service.
 */
const sentToService = () => requests.mock.calls.filter(([address]) => String(address).includes('/v1beta/'));
const error = () => byId('qg-error').textContent;
const hasResult = () => byId('qg-result').classList.contains('active');

function fill(values: Record<string, string>): void {
  // Names come without the `qg-` prefix. No input event is fired; that is enough because `quiz.ts`
  // reads these fields at the moment it needs them.
  for (const [name, value] of Object.entries(values)) byId<HTMLInputElement>(`qg-${name}`).value = value;
}

function attach(...files: File[]): void {
  const dataTransfer = transferOf(...files);
  // A drop event takes the files through the page's own listener, including its checks of size and
  // kind.
  byId('qg-upload-zone').dispatchEvent(new DragEvent('drop', { dataTransfer }));
}

/**
 * An empty `text` gives a valid PDF without any words, which stands in for a scanned page.
 */
const pdf = (name: string, text: string) => new File([new jsPDF().text(text, 10, 10).output('blob')], name);
const FORM = { 'api-key': 'a&b', subject: 'Science', grade: 'Grade 5' };

// The order matters: the stored key is emptied before `startQuiz` copies it into the field, the
// markup must exist before `startQuiz` looks up its elements, and `qgReset` then drops the quiz
// and files left in the modules.
beforeEach(() => {
  vi.clearAllMocks();
  setGeminiKey('');
  showScreen(markup);
  startQuiz();
  qgReset();
});

test('asks for what is missing in order, then uses a typed key without storing it', async () => {
  // Each round expects one message and then fills in just what it asked for, so the next round
  // gets one check further. After the last round the form is complete.
  for (const [message, answer] of [
    ['Please paste your Gemini API key first.', { 'api-key': 'a&b' }],
    ['Please select a subject.', { subject: 'Science' }],
    ['Please select a grade level.', { grade: 'Grade 5' }],
    ['Please enter a topic or attach source files.', { topic: '<b>Plants</b>' }],
  ] as const) {
    await qgGenerate();
    expect(error()).toBe(message);
    fill(answer);
  }
  await qgGenerate();
  // The empty last value shows that generating with a typed key does not store it.
  expect([error(), hasResult(), getGeminiKey()]).toEqual(['', true, '']);
  // One refusal is enough to show that the result stays; later calls get the standing "yes" again.
  confirms.mockReturnValueOnce(false);
  qgReset();
  expect(hasResult()).toBe(true);
  // A server's log keeps addresses.
  expect(sentToService()).toEqual([
    [
      expect.stringMatching(/\/v1beta\/models\/gemini-flash-latest:generateContent$/),
      expect.objectContaining({ headers: expect.objectContaining({ 'x-goog-api-key': 'a&b' }) }),
    ],
  ]);
  expect(document.querySelector('.qg-item h3')?.textContent).toBe('Multiple Choice — Item 1 (1 pt)');
  expect(document.querySelector('.qg-question')?.textContent).toContain('<b>Plants</b>');
});

test('says "saved" only when the key is', () => {
  fill({ 'api-key': ' key ' });
  // Storage fails for one write only, so the first save reports the loss and the second succeeds.
  // The stored key is "key", without the spaces typed around it.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  qgSaveKey();
  qgSaveKey();
  expect(alerts.mock.calls.flat()).toEqual([expect.stringContaining('did not keep'), 'API key saved!']);
  expect(getGeminiKey()).toBe('key');
});

test('takes files of up to 10 MB and of known kinds', () => {
  const sized = (name: string, bytes: number) => new File([new Uint8Array(bytes)], name);
  // The limit is inclusive: 10 × 1024 × 1024 = 10,485,760 bytes pass and one byte more does not.
  // The upper-case ending is accepted, and 524,288 / 1024 gives the "512.0KB" below.
  attach(sized('a.PDF', 10_485_760), sized('b.pdf', 10_485_761), sized('c.txt', 1), sized('d.doc', 524_288));
  expect(alerts.mock.calls.flat()).toEqual([
    'b.pdf exceeds 10MB limit.',
    'c.txt is not a supported file type.',
  ]);
  expect(byId('qg-upload-files').textContent.trim().split(/\s+/)).toEqual([
    'a.PDF',
    '10.0MB',
    'd.doc',
    '512.0KB',
  ]);
});

test('names the files that gave nothing, and asks only when there is something to ask about', async () => {
  fill(FORM);
  // Three files that yield no text for three different reasons. With no topic and 3 of 3 unread
  // there is nothing to ask about, so no request goes out.
  attach(new File(['?'], 'old.doc'), new File(['?'], 'torn.png', { type: 'image/png' }), pdf('scan.pdf', ''));
  await qgGenerate();
  expect([error(), sentToService()]).toEqual([
    'Could not read: old.doc (save it as .docx first), torn.png, scan.pdf. Attach pictures of the pages, or enter a topic.',
    [],
  ]);

  // The fourth file joins the three that are still attached. The prompt then counts 4 - 3 = 1
  // file, while the parts still carry a note about `old.doc`.
  attach(pdf('notes.pdf', 'Green leaves hold chlorophyll.'));
  await qgGenerate();
  expect([error(), hasResult()]).toEqual([
    'Could not read: old.doc (save it as .docx first), torn.png, scan.pdf.',
    true,
  ]);
  expect(JSON.parse(sentToService()[0][1]!.body as string).contents[0].parts).toEqual([
    { text: expect.stringContaining('ATTACHMENTS PROVIDED (1 file(s)): ') },
    { text: expect.stringContaining('[Could not extract DOCX text: old.doc]') },
    { text: '\n\n--- CONTENT FROM notes.pdf ---\nGreen leaves hold chlorophyll.\n--- END OF notes.pdf ---' },
  ]);
});

const CHECK_KEY = 'Please check your API key and try again.';
// Each row pairs a faulty reply with the text expected after "Generation failed: ". The advice
// depends on more than the status: three rows with status 400 blame the key, or would, but the one
// about payload size asks for fewer files. The row that quotes "AQ.mine-too" repeats the key typed
// in the form, to show that it is masked in the message.
test.each([
  [
    { status: 429, json: { error: { message: 'Quota exceeded.' } } },
    'Quota exceeded. The free requests of your API key are used up for now: please try again later.',
  ],
  [{ status: 400, json: { error: {} } }, `API Error. ${CHECK_KEY}`],
  [
    { status: 400, json: { error: { message: 'Key AQ.mine-too expired' } } },
    `Key [key hidden] expired. ${CHECK_KEY}`,
  ],
  [
    { status: 503, json: { error: { message: 'The model is overloaded.' } } },
    'The model is overloaded. Please try again in a minute.',
  ],
  [
    { status: 400, json: { error: { message: 'Request payload size exceeds the limit: 20971520 bytes.' } } },
    'Request payload size exceeds the limit: 20971520 bytes. Please attach fewer files, or ask for fewer items.',
  ],
  [
    { status: 504, json: { error: { message: 'Deadline expired.' } } },
    'Deadline expired. Please attach fewer files, or ask for fewer items.',
  ],
  [
    { as: 'html', status: 413 },
    'The AI service gave no readable answer (status 413). Please attach fewer files, or ask for fewer items.',
  ],
  [
    { status: 404, json: { error: { message: 'models/gemini-flash-latest is not found' } } },
    'The AI service doesn\'t offer the model "gemini-flash-latest". Your API key is not the cause: please tell whoever runs this site.',
  ],
  [
    { as: 'html', status: 502 },
    'The AI service gave no readable answer (status 502). Please try again in a minute.',
  ],
  [
    { status: 200, json: { candidates: [] } },
    'The AI service sent back no quiz. Please try again, ask for fewer items, or word the topic differently.',
  ],
])('after %j the form is back with its files', async (fault, reason) => {
  fill({ ...FORM, 'api-key': 'AQ.mine-too', topic: 'Plants' });
  attach(new File(['?'], 'old.doc'));
  await planFault({ method: 'POST', path: '/v1beta/', ...fault });
  await qgGenerate();
  expect(error()).toBe(`Generation failed: ${reason}`);
  // The form is visible, no result is active, and the attached file is still listed, so the
  // teacher can try again without attaching it anew.
  expect([byId('qg-form-card').hidden, hasResult(), byId('qg-upload-files').children.length]).toEqual([
    false,
    false,
    1,
  ]);
});

test('a key of the kind that the service has withdrawn is to be replaced', async () => {
  // The next test uses a key with the same beginning and succeeds, so the advice to replace it
  // comes with the refusal, not with the prefix alone.
  fill({ ...FORM, 'api-key': 'AIza-mine', topic: 'Plants' });
  const json = { error: { message: 'Request had invalid authentication credentials.' } };
  await planFault({ method: 'POST', path: '/v1beta/', status: 401, json });
  await qgGenerate();
  expect(error()).toContain('no longer work: please create a new one.');
});

test('reads a quiz that comes in several parts', async () => {
  fill({ ...FORM, 'api-key': 'AIza-mine', topic: 'Plants' });
  // The JSON is cut in the middle of a string, so neither part can be parsed alone; the texts have
  // to be joined first.
  const parts = ['{"questions":[{"question":"What ', 'is a leaf?"}]}'].map(text => ({ text }));
  const json = { candidates: [{ content: { parts } }] };
  await planFault({ method: 'POST', path: '/v1beta/', status: 200, json });
  await qgGenerate();
  expect(byId('qg-questions').textContent).toContain('What is a leaf?');
});

// `begin` returns the function that later drops the page. In the first case nothing is hidden
// until the quiz has arrived; in the second `hidePage` runs at once, so the request finishes on a
// hidden page.
test.each([
  ['before', () => dropHiddenPage],
  ['while', hidePage],
])('a quiz that arrives %s its teacher looks away outlasts a phone that drops the page', async (_, begin) => {
  fill({ ...FORM, topic: 'Plants' });
  const drop = begin();
  await qgGenerate();
  const shown = byId('qg-result').innerText;
  drop();
  // Fresh markup and a second `startQuiz` play the reloaded page. The markup starts without a
  // quiz, so the equal text must come from what was kept.
  showScreen(markup);
  startQuiz();
  expect([byId('qg-result').innerText, hasResult()]).toEqual([shown, true]);
});
