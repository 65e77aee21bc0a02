/*
 * Runs the shared key object against a small page and the real dialogs, from the call that opens
 * one to the stored key and the callbacks. The dialogs load by dynamic import, so each test awaits
 * `opened()` before it touches one. Storage and page are reset before each test, while the
 * modules, and what they remember, stay loaded from one test to the next.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fillStorage } from '../../testing/device';
import { showScreen, until } from '../../testing/screen';
import { initializeModalOverlayHandler, listenForDialogKeys } from '../../ui/dialogs/dialog';
import { byId } from '../../ui/elements';
import { SharedApiKey as keys } from '.';

const opened = () => until(() => document.querySelector<HTMLElement>('.modal.active'));
const isOpen = () => Boolean(document.querySelector('.modal.active'));

/**
 * Goes through the form's own submit, so trimming and the check for a blank key are tested too.
 */
function submit(fieldId: string, text: string): void {
  byId<HTMLInputElement>(fieldId).value = text;
  byId<HTMLInputElement>(fieldId).form!.querySelector('button')!.click();
}

listenForDialogKeys();

beforeEach(() => {
  localStorage.clear();
  // The field and the radios stand in for a tool's page, which the dialogs keep in step with the
  // choice.
  showScreen(`<div id="modal-overlay"></div><input id="apiKey" />
    <input type="radio" name="ai-provider" value="gemini" checked />
    <input type="radio" name="ai-provider" value="workers-ai" id="workers-radio" />`);
  initializeModalOverlayHandler();
});
afterEach(() => vi.restoreAllMocks());

// Columns: the engine stored, the press, what the callback records, whether the Workers radio ends
// up checked, and the page's key field. The third item of a record is the key read back from
// storage inside the callback, which shows that storing came first.
it.each([
  ['workers', () => byId<HTMLInputElement>('quota-btn-use-workers').click(), ['workers'], true, ''],
  ['groq', () => submit('quota-new-groq-key', ' gsk_1 '), ['groq', 'gsk_1', 'gsk_1'], false, ''],
  [
    'google-user',
    () => submit('quota-new-gemini-key', ' AIza1 '),
    ['gemini', 'AIza1', 'AIza1'],
    false,
    'AIza1',
  ],
])('the way on to %s is stored and told before the retry', async (engine, choose, told, isWorkers, field) => {
  const calls: unknown[] = [];
  const replaced = vi.fn();
  keys.handleQuotaExceeded({ onRetry: replaced });
  // Comes before the first call's code has loaded and takes over, as `openWhenLoaded` lets only
  // the latest opening through.
  keys.handleQuotaExceeded({
    toolName: '<b>Slides</b>',
    onUseWorkers: () => calls.push(['workers']),
    onUseGroq: key => calls.push(['groq', key, keys.getGroqKey()]),
    onKeyUpdated: key => calls.push(['gemini', key, keys.get()]),
    onRetry: () => calls.push(['retry', keys.getProvider(), isOpen()]),
  });
  // The tool's name appears with its tags as plain text, so it was escaped.
  expect((await opened()).textContent).toContain('reached on <b>Slides</b>');
  choose();
  // The second record comes from the retry, 200 ms after the choice. Its `false` means that the
  // dialog had closed by then.
  await until(() => calls.length === 2);
  expect(calls).toEqual([told, ['retry', engine, false]]);
  expect([byId<HTMLInputElement>('workers-radio').checked, byId<HTMLInputElement>('apiKey').value]).toEqual([
    isWorkers,
    field,
  ]);
  expect(replaced).not.toHaveBeenCalled();
});

// Columns: provider, failure, the engine named in the title, the number of Workers buttons, and
// the Gemini field's content. The second row names Workers AI because of "neurons" in the message,
// yet its field stays empty because the provider is 'gemini'.
it.each([
  ['workers', new Error('Quota exceeded'), 'Workers AI', 0, 'AIzaMine'],
  // Our server goes on with Workers AI once Gemini is used up.
  ['gemini', new Error('You have used up your daily free allocation of 10,000 neurons'), 'Workers AI', 0, ''],
  ['groq', 'Rate limit reached', 'Groq', 1, 'AIzaMine'],
  ['google-default', undefined, 'Google Gemini', 1, ''],
])(
  'with %s and "%s", the dialog names %s and leads to no used-up engine',
  async (provider, failure, name, ways, key) => {
    keys.set('AIzaMine');
    keys.handleQuotaExceeded({ provider, failure });
    const dialog = await opened();
    expect(dialog.querySelector('h2')!.textContent).toBe(`${name} Quota Limit Reached`);
    expect(dialog.querySelectorAll('#quota-btn-use-workers')).toHaveLength(ways);
    expect(byId<HTMLInputElement>('quota-new-gemini-key').value).toBe(key);
  },
);

it('the quota dialog stays for a blank key, the backdrop and Escape; Cancel stores and keeps nothing', async () => {
  const alerted = vi.spyOn(window, 'alert').mockImplementation(() => {});
  keys.handleQuotaExceeded();
  const dialog = await opened();
  expect(dialog.textContent).toContain('reached on this tool');
  submit('quota-new-groq-key', '  ');
  byId<HTMLInputElement>('modal-overlay').click();
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  // The one alert came from the blank key; the backdrop and Escape neither closed the dialog nor
  // raised another.
  expect([isOpen(), alerted.mock.calls]).toEqual([true, [['Please paste a valid Groq API key.']]]);

  byId<HTMLInputElement>('quota-new-gemini-key').value = 'half a key';
  dialog.querySelector<HTMLElement>('.modal-footer button')!.click();
  expect([isOpen(), localStorage.length]).toEqual([false, 0]);
  keys.handleQuotaExceeded();
  await opened();
  // The 'half a key' typed before Cancel is gone, as each call draws new fields.
  expect(byId<HTMLInputElement>('quota-new-gemini-key').value).toBe('');
});

it('the guide says "saved" only when the browser kept the key, and tells its latest caller', async () => {
  keys.set('AIzaOld');
  const [first, latest] = [vi.fn(), vi.fn()];
  keys.openGuideModal(first);
  const guide = await opened();
  const notices = () =>
    [...guide.querySelectorAll('[role="status"] > :not([hidden])')].map(line => line.textContent.trim());
  expect(byId<HTMLInputElement>('modal-gemini-key-input').value).toBe('AIzaOld');
  keys.closeGuideModal();
  keys.openGuideModal(latest);
  await opened();

  const full = fillStorage();
  submit('modal-gemini-key-input', 'AIzaNew');
  expect(notices()).toEqual([expect.stringContaining('This browser did not keep the key.')]);

  full.mockRestore();
  submit('modal-gemini-key-input', ' AIzaNew ');
  expect(notices()).toEqual(['Key saved and active for all tools!']);
  // Save was pressed twice, but the latest callback ran once: the try with full storage told
  // nobody.
  expect([keys.get(), first.mock.calls, latest.mock.calls]).toEqual(['AIzaNew', [], [['AIzaNew']]]);
  await until(() => !isOpen());
});

it('a refused key can be corrected in the guide, which no longer calls it active', async () => {
  keys.openGuideModal();
  await opened();
  submit('modal-gemini-key-input', 'AIzaTypo');
  // A save closes the guide after 1.2 seconds. Reopening sooner would let that timer close the
  // second opening.
  await until(() => !isOpen());
  keys.openGuideModal(undefined, true);
  const guide = await opened();
  const shown = [...guide.querySelectorAll('[role="status"] > :not([hidden])')].map(line => line.textContent);
  expect(shown).toEqual([expect.stringContaining('The key was refused.')]);
  // All 8 characters of 'AIzaTypo' are selected, ready to be overwritten.
  expect([document.activeElement, getSelection()!.toString().length]).toEqual([
    byId('modal-gemini-key-input'),
    8,
  ]);
});

it('a refused key leaves the guide once another tool has a good one', async () => {
  const notices = () =>
    [...document.querySelectorAll('.modal [role="status"] > :not([hidden])')].map(line => line.textContent);
  keys.set('AIzaTypo');
  keys.openGuideModal(undefined, true);
  await opened();
  keys.closeGuideModal();
  // The guide's listener swaps the refused key for this one although the dialog is closed.
  keys.set('AIzaGood');
  keys.openGuideModal();
  await opened();
  expect([byId<HTMLInputElement>('modal-gemini-key-input').value, notices()]).toEqual(['AIzaGood', []]);

  // The platform's own key was refused.
  keys.closeGuideModal();
  keys.set('');
  keys.openGuideModal(undefined, true);
  await opened();
  // With no key stored there is nothing for the teacher to correct, so the guide opens without a
  // refusal.
  expect(notices()).toEqual([]);
});

it('a refused Groq key has its field in the other dialog, which speaks of no quota', async () => {
  keys.handleQuotaExceeded({ provider: 'groq', failure: new Error('Invalid API Key') });
  const dialog = await opened();
  expect(dialog.querySelector('.modal-header')!.textContent).toMatch(
    /Groq Key Refused\s+Your Groq key was refused on/,
  );
  // The sentence about used-up requests gives way to one that fits a refused key.
  expect(dialog.textContent).not.toContain('used up');
});
