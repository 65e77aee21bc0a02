/*
 * Tests the assistant in a real browser page, from typed text to the request sent, the bubble
 * drawn and what is stored. One assistant is set up for the whole run; before each test its
 * storage, keys, memories and chat are reset, so the tests share the object but not a
 * conversation. The network is replaced by service, which hands out prepared replies and records
 * each request. Most tests send through the input field, then compare requests, history and field
 * content.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { page as browser } from 'vitest/browser';
import { setGeminiKey } from '../core/device/ai-keys';
import { KEYS } from '../core/device/storage-keys';
import { TEACHER_KEYS } from '../core/device/teacher-keys';
import { publish } from '../core/page';
import { fillStorage } from '../testing/device';
import { showScreen, until } from '../testing/screen';
import { field } from '../ui/elements';
import { OvranaAI } from '.';
import type { ChatOperations } from './chat';
import { SharedApiKey } from './keys';

/**
 * The chat's operations are not in the type of OvranaAI itself, so the tests add them here.
 */
const ai = OvranaAI as typeof OvranaAI & ChatOperations;
const lastBubble = () => [...document.querySelectorAll('.ovrana-ai-msg-bot')].at(-1)!;
/**
 * Replies are functions because the body of a Response can be read only once; each request needs a
 * new one.
 */
const QUOTA = () => Response.json({ error: 'Quota exceeded' }, { status: 429 });
const REFUSED_KEY = () => Response.json({ error: 'API key not valid.' }, { status: 400 });
const ANSWER = () => Response.json({ response: 'Done' });

/** The service answers with these in turn. The list fills with what it is asked. */
function service(...replies: (() => Response | Promise<Response>)[]) {
  // The caller gets this same array and can wait on its length while requests are still coming in.
  const asked: Record<string, unknown>[] = [];
  vi.spyOn(window, 'fetch').mockImplementation(async (url, options) => {
    asked.push({ url, ...JSON.parse(options!.body as string) });
    // Once the prepared replies are used up, each further request gets the plain "Done".
    return (replies.shift() ?? ANSWER)();
  });
  return asked;
}

/**
 * The promise is handed back without waiting, so a test can act while the reply is still on its
 * way.
 */
function send(text: string): Promise<void> {
  field('ovrana-ai-input').value = text;
  return ai.sendMessage();
}

async function submitKey(fieldId: string, key: string): Promise<void> {
  // The dialog opens some time after the failed reply, so its field has to be waited for.
  await until(() => field(fieldId)?.checkVisibility());
  field(fieldId).value = key;
  // Unlike submit(), requestSubmit() fires the submit event that the dialog's handler needs.
  field(fieldId).form!.requestSubmit();
}

function activate(screen: string): void {
  // The page has a single .page element; giving it another id stands for moving to another screen,
  // which the assistant notices only when syncVisibility runs.
  document.querySelector('.page')!.id = screen;
  ai.syncVisibility();
}

beforeAll(() => {
  showScreen('<div id="teacher-dashboard-page" class="page active"></div><input id="lesson-title-input" />');
  ai.init();
});

// The order matters: storage is emptied first, then the teacher's screen is set, because the
// assistant opens only where it is offered. Clearing the chat comes last and leaves one message in
// the history, which the counts below rely on.
beforeEach(async () => {
  localStorage.clear();
  sessionStorage.clear();
  activate('teacher-dashboard-page');
  await ai.open();
  Object.assign(ai, { currentProvider: 'google-default', customApiKey: '', groqApiKey: '', memories: [] });
  ai.clearChat();
  // Many tests provoke failures on purpose; their logged errors would only clutter the output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  SharedApiKey.closeGuideModal();
});

const TEACHER = { [KEYS.teacherSession]: '{"id":1}' };

// Columns: screen, stored values, whether the feature is locked, whether the assistant is offered.
// On the landing page a teacher's session is enough, unless a logout is noted or a student's
// session is stored beside it.
it.each([
  ['landing-page', TEACHER, false, true],
  ['landing-page', { ...TEACHER, [KEYS.loggedOut]: 'true' }, false, false],
  ['student-lesson-page', TEACHER, false, false],
  [
    'landing-page',
    { ...TEACHER, [KEYS.session]: '{"currentSession":{"student":{"lrn":"1"}}}' },
    false,
    false,
  ],
  ['teacher-dashboard-page', TEACHER, true, false],
])('on %s with %o, locked: %s, it is offered: %s', async (screen, stored, isLocked, isOffered) => {
  Object.assign(localStorage, stored);
  // The stub has to stand before activate, since visibility is worked out there.
  vi.stubGlobal('AppSettings', { isFeatureLocked: () => isLocked });
  activate(screen);
  expect(field('ovrana-ai-widget').checkVisibility()).toBe(isOffered);
  await ai.open();
  // Calling open() where the assistant is not offered must leave it closed.
  expect([field('ovrana-ai-fab').checkVisibility(), ai.isOpen]).toEqual([isOffered, isOffered]);
});

it('sends the last 10 turns, stores the last 25, and lets one message wait at a time', async () => {
  const asked = service();
  for (let count = 1; count < 15; count++) await send(`Question ${count}`);
  // Left waiting on purpose: "Too early" is sent while this reply is pending, so it must stay in
  // the field and cause no request. That makes 14 + 1 = 15 requests.
  const answered = send(' Salamat po ');
  await send('Too early');
  await answered;
  expect([asked.length, field('ovrana-ai-input').value]).toEqual([15, 'Too early']);
  expect(asked.at(-1)).toMatchObject({ message: 'Salamat po', language: 'Filipino', apiKey: null });
  // The history now holds 1 + 15 × 2 = 31 messages. The request went out before the last reply
  // came, so its 10 turns end with the message just sent: slice(-11, -1) leaves out that reply.
  expect(asked.at(-1)!.history).toEqual(ai.history.slice(-11, -1));
  expect(JSON.parse(localStorage[TEACHER_KEYS.assistantHistory])).toEqual(ai.history.slice(-25));
});

// In turn: an error page, a page where JSON was expected, a broken connection, a response that is
// no text, and an error that repeats the key, which must be hidden in the bubble.
it.each([
  [() => new Response('<html>', { status: 502 }), 'AI: Server error (502)'],
  [() => new Response('<html>'), "AI: The server's reply could not be read."],
  [() => Promise.reject(new TypeError('Failed to fetch')), 'AI: Failed to fetch'],
  [() => Response.json({ response: [] }), 'No response received.'],
  [() => Response.json({ error: 'AIzaSecretKey is wrong' }, { status: 400 }), 'AI: [key hidden] is wrong'],
])('a bad reply ends in words (%#)', async (reply, words) => {
  setGeminiKey('AIzaSecretKey');
  ai.customApiKey = 'AIzaSecretKey';
  service(reply);
  await send('Hello');
  expect(lastBubble().textContent).toContain(words);
  expect([ai.isTyping, document.querySelector('.ovrana-ai-indicator')]).toEqual([false, null]);
  // After a failure the text is back in the field, ready to be sent again.
  expect(field('ovrana-ai-input').value).toBe('Hello');
});

it('asks before its button clears a conversation', async () => {
  service();
  const button = document.querySelector<HTMLElement>('[title="Clear Chat"]')!;
  const asks = vi.spyOn(window, 'confirm').mockReturnValue(false);
  button.click();
  // With nothing but the opening message there is nothing to lose, so no question is asked.
  expect(asks).not.toHaveBeenCalled();
  await send('Write a letter to the parents');
  button.click();
  expect(ai.history.at(-1)!.content).toBe('Done');
  asks.mockReturnValue(true);
  button.click();
  // Two questions for three clicks: the first click asked none, the second was declined and the
  // third accepted.
  expect([ai.history.length, asks.mock.calls.length]).toEqual([1, 2]);
});

it('brings no answer into a conversation that was cleared meanwhile', async () => {
  // Both a good reply and an error may come late. Neither may add a bubble, and the error may not
  // put the forgotten text back into the field.
  for (const reply of [ANSWER, QUOTA]) {
    let release!: (reply: Response) => void;
    // release is set when fetch is called, so the request must go out before sendMessage first
    // waits; otherwise there would be nothing to release below.
    service(() => new Promise(done => (release = done)), QUOTA);
    const answered = send('Forget this');
    ai.clearChat();
    release(reply());
    await answered;
    expect([ai.history.length, ai.isTyping, field('ovrana-ai-input').value]).toEqual([1, false, '']);
  }
});

it('adds to and clears only its own part of what another tab has stored too', async () => {
  service();
  await send('My name is Ana');
  const other = { role: 'user', content: 'From the other tab' };
  const school = { type: 'school', value: 'Rizal High', timestamp: 1 };
  const stored = (key: string) => JSON.parse(localStorage[key]);
  // Written straight to storage, as another tab would do it; the assistant's own copy in memory
  // knows nothing of these entries.
  localStorage[TEACHER_KEYS.assistantHistory] = JSON.stringify([
    ...stored(TEACHER_KEYS.assistantHistory),
    other,
  ]);
  localStorage[TEACHER_KEYS.assistantMemories] = JSON.stringify([
    ...stored(TEACHER_KEYS.assistantMemories),
    school,
  ]);
  await send('I teach Science');
  expect(stored(TEACHER_KEYS.assistantHistory).slice(-3)).toEqual([
    other,
    { role: 'user', content: 'I teach Science' },
    { role: 'assistant', content: 'Done' },
  ]);
  // Index 0 is the name learnt first. It goes from storage, while the other tab's school stays.
  ai.deleteMemory(0);
  expect(stored(TEACHER_KEYS.assistantMemories).map(({ value }: typeof school) => value)).toEqual([
    'Rizal High',
    'Science',
  ]);
  ai.clearChat();
  // Clearing takes away this tab's messages, keeps the other's, and puts the new opening message
  // behind it.
  expect(stored(TEACHER_KEYS.assistantHistory)).toEqual([other, ...ai.history]);
});

it('puts what it learnt while the storage was full over what another tab has stored since', async () => {
  service();
  await send('My name is Ana');
  // From here writes to storage fail, so the school learnt next is held in memory only.
  const full = fillStorage();
  await send('I teach at Rizal High');
  full.mockRestore();
  const others = ['teacher_name: Ana Reyes', 'subject: Science'].map(fact => {
    const [type, value] = fact.split(': ');
    return { type, value, timestamp: 1 };
  });
  localStorage[TEACHER_KEYS.assistantMemories] = JSON.stringify(others);
  await send('In my class, grade 7');
  // "Ana" had been saved before, so the other tab's later "Ana Reyes" stands. The school had not,
  // so it is added now along with the grade.
  expect(
    JSON.parse(localStorage[TEACHER_KEYS.assistantMemories]).map(({ value }: { value: string }) => value),
  ).toEqual(['Ana Reyes', 'Science', 'Rizal High', 'Grade 7']);
});

it('tries the production server only when that is another one', async () => {
  // The first call uses two replies: the quota error here, then the answer from production. The
  // second call gets the last error and must reject; another try would have received the default
  // "Done".
  const asked = service(QUOTA, ANSWER, QUOTA);
  expect(await ai.callAPI('Hello', 'https://production.example/')).toBe('Done');
  await expect(ai.callAPI('Hello', location.origin)).rejects.toThrow('Quota exceeded');
  // The trailing slash of the production address must not end up doubled in the path.
  expect(asked.map(({ url }) => url)).toEqual(
    ['', 'https://production.example', ''].map(origin => `${origin}/api/ai-assistant-chat`),
  );
});

it('retries with the chosen key, keeps what was typed meanwhile, and follows the shared entry from then on', async () => {
  const asked = service(QUOTA);
  await send('Hello');
  // Typed while the key dialog is open: the retry must send "Hello" again and leave this text
  // alone.
  field('ovrana-ai-input').value = 'My next question';
  await submitKey('quota-new-gemini-key', 'AIzaFirst');
  // The length shows that the retry went out, isTyping that its reply has been dealt with.
  await until(() => asked.length === 2 && !ai.isTyping);
  expect(field('ovrana-ai-input').value).toBe('My next question');
  setGeminiKey('AIzaSecond');
  await send('Again');
  setGeminiKey('');
  await send('Once more');
  // The key chosen in the dialog also becomes the shared entry. Changing that entry changes the
  // next request, and emptying it leads back to the default provider without a key.
  expect(asked.slice(1)).toMatchObject([
    { message: 'Hello', provider: 'google-custom', apiKey: 'AIzaFirst' },
    { provider: 'google-custom', apiKey: 'AIzaSecond' },
    { provider: 'google-default', apiKey: null },
  ]);
  // No Gemini key may be readable in localStorage.
  expect(JSON.stringify(localStorage)).not.toContain('AIza');
});

it.each([
  ['google-custom', 'modal-gemini-key-input', () => ai.sendMessage()],
  // Its dialog retries by itself.
  ['groq', 'quota-new-groq-key', () => {}],
] as const)('a refused key of %s can be corrected at once', async (provider, fieldId, sendAgain) => {
  const asked = service(REFUSED_KEY);
  setGeminiKey('typo');
  Object.assign(ai, { currentProvider: provider, customApiKey: 'typo' });
  await send('Hello');
  await submitKey(fieldId, 'corrected');
  // The dialog has to be gone before the message is sent again. For google-custom the test sends
  // what is back in the field; for groq sendAgain does nothing.
  await until(() => !document.querySelector('.modal.active'));
  await sendAgain();
  await until(() => asked.length === 2 && !ai.isTyping);
  expect(asked[1]).toMatchObject({ message: 'Hello', provider });
  // Which of the two fields carries the key depends on the provider, so either may hold it.
  expect([asked[1].apiKey, asked[1].groqApiKey]).toContain('corrected');
});

it('blames no key of the teacher when the platform’s own is refused', async () => {
  const openGuide = vi.spyOn(SharedApiKey, 'openGuideModal');
  // The default provider is in use here, so the refusal is not about the key set on the next line.
  // The guide for entering a key must stay closed.
  service(REFUSED_KEY);
  setGeminiKey('of the other tools');
  await send('Hello');
  expect([openGuide.mock.calls, lastBubble().textContent]).toEqual([
    [],
    expect.stringMatching(/API key not valid\.\s*Please try again\./),
  ]);
});

it('retries with the chosen key also when the browser did not keep it', async () => {
  const asked = service(QUOTA);
  // With storage full the key from the dialog cannot be saved, so the retry has to take it from
  // memory.
  fillStorage();
  await send('Hello');
  await submitKey('quota-new-groq-key', 'gsk_unstored');
  await until(() => asked.length === 2 && !ai.isTyping);
  expect(asked[1]).toMatchObject({ provider: 'groq', groqApiKey: 'gsk_unstored' });
});

it('draws a hostile reply as text, and its buttons do only what they are for', async () => {
  const showDashboardSection = vi.fn();
  // The first call reports no opened dialog, the second does. The quiz button may fill in the
  // title only in the second case.
  const showAddLessonModal = vi.fn().mockReturnValueOnce(undefined).mockReturnValueOnce(true);
  publish({ showDashboardSection, showAddLessonModal });
  const alerted = vi.spyOn(window, 'alert').mockImplementation(() => {});
  // "constructor" is a name that plain objects inherit, so a bare lookup of the target would find
  // something. That button must do nothing.
  ai.addMessage(
    'assistant',
    `<img src=x onerror=alert(1)> [a](https://evil.example) [[ACTION:NAVIGATE|target=constructor|label=<a href=x>]]
    [[ACTION:NAVIGATE|target=monitoring|label=Watch]] [[ACTION:INSERT_QUIZ|count=3|topic=');"<i>]]`,
  );
  expect(lastBubble().querySelector('img, a, i')).toBeNull();
  const buttons = [...lastBubble().querySelectorAll<HTMLElement>('.ai-action-btn')];
  for (const button of buttons) button.click();
  // Gives handlers that go on after the click a turn before checking that nothing more happened.
  await new Promise(done => setTimeout(done));
  expect(showDashboardSection.mock.calls).toEqual([['in-progress']]);
  expect([field('lesson-title-input').value, alerted.mock.calls]).toEqual(['', []]);
  buttons[2].click();
  await until(() => alerted.mock.calls.length);
  // The topic arrives in the field character for character, quotes and brackets included.
  expect(field('lesson-title-input').value).toBe(`');"<i> Assessment`);
});

it('reads one reply at a time and is silent once closed', () => {
  const spoken: SpeechSynthesisUtterance[] = [];
  vi.spyOn(speechSynthesis, 'speak').mockImplementation(utterance => void spoken.push(utterance));
  const cancel = vi.spyOn(speechSynthesis, 'cancel');
  ai.addMessage('assistant', 'Second');
  const [first, second] = document.querySelectorAll<HTMLElement>('.ai-msg-tts-btn');
  // The second click moves the reading to the other bubble; the third, on the bubble being read,
  // must not start it over.
  for (const button of [first, second, second]) button.click();
  // The end of the first utterance comes late and must not take the mark off the second button.
  spoken[0].dispatchEvent(new Event('end'));
  expect([spoken.length, spoken[1].text, document.querySelector('.speaking')]).toEqual([2, 'Second', second]);
  ai.close();
  expect([cancel.mock.calls.length, document.querySelector('.speaking')]).toEqual([2, null]);
});

it('adds what is dictated to what was typed, and brings no sent message back', async () => {
  service();
  const recogniser = ai.speechRecognition!;
  vi.spyOn(recogniser, 'start').mockImplementation(() => {});
  // Results are a list of phrases, each a list of alternatives, hence the double array.
  const say = (transcript: string) => recogniser.onresult!({ results: [[{ transcript }]] });
  field('ovrana-ai-input').value = 'Gawa ka';
  // Each round is a recording of its own, closed by onend, and adds its words after a space to
  // what the field already holds.
  for (const words of ['ng quiz', 'sa Science']) {
    field('ovrana-ai-mic').click();
    say(words);
    recogniser.onend!();
  }
  expect(field('ovrana-ai-input').value).toBe('Gawa ka ng quiz sa Science');
  field('ovrana-ai-mic').click();
  await ai.sendMessage();
  // This result comes in after the message was sent and must not refill the emptied field.
  say('bukas');
  expect(field('ovrana-ai-input').value).toBe('');

  field('ovrana-ai-input').value = 'Half a question';
  await ai.runPrompt('A suggested prompt');
  // The last entry is the reply, so the prompt is the one before it. The half-written question is
  // untouched.
  expect([ai.history.at(-2)!.content, field('ovrana-ai-input').value]).toEqual([
    'A suggested prompt',
    'Half a question',
  ]);
  // The input field outlives the test, so it is emptied by hand.
  field('ovrana-ai-input').value = '';
});

it('takes dictation in the language last written, and says so where the browser has no speech', () => {
  const recogniser = ai.speechRecognition!;
  vi.spyOn(recogniser, 'start').mockImplementation(() => {});
  const stop = vi.spyOn(recogniser, 'stop');
  ai.setLanguage('Filipino');
  field('ovrana-ai-mic').click();
  // Two phrases of one recording are joined as they are; the space comes from the second.
  recogniser.onresult!({ results: [[{ transcript: 'Gawa ka' }], [{ transcript: ' ng quiz' }]] });
  expect([recogniser.lang, field('ovrana-ai-input').value, ai.isRecording]).toEqual([
    'fil-PH',
    'Gawa ka ng quiz',
    true,
  ]);
  ai.close();
  expect([stop.mock.calls.length, document.querySelector('.recording')]).toEqual([1, null]);

  const alerted = vi.spyOn(window, 'alert').mockImplementation(() => {});
  // A browser that has the speech interface but no voice: speaking ends in an error, which gives
  // the first of the three alerts.
  vi.spyOn(speechSynthesis, 'getVoices').mockReturnValue([]);
  vi.spyOn(speechSynthesis, 'speak').mockImplementation(
    utterance => void utterance.dispatchEvent(new Event('error')),
  );
  lastBubble().querySelector('button')!.click();
  // beforeEach does not bring the recogniser back, so tests that need dictation have to come
  // before this one.
  ai.speechRecognition = null;
  vi.stubGlobal('speechSynthesis', undefined);
  field('ovrana-ai-mic').click();
  lastBubble().querySelector('button')!.click();
  expect(alerted.mock.calls.flat()).toEqual([
    'Audio reader is not supported in this browser.',
    'Voice input is not supported in this browser. Try Chrome, Safari, or Edge.',
    'Audio reader is not supported in this browser.',
  ]);
});

it('its button covers no text on a laptop zoomed in to 400 %', async () => {
  // A window of 1280 by 720 at 400 % leaves 320 by 180. There the button must stand in the flow of
  // the page, not float above it.
  await browser.viewport(320, 180);
  expect(getComputedStyle(document.getElementById('ovrana-ai-fab')!).position).toBe('static');
});
