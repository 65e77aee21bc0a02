/*
 * Drives the presentation generator in a real browser, from the lesson plan through saving,
 * pictures and export to the slideshow. The markup is put into the page once; before each test the
 * generator is reset, the saved decks are deleted, and a fake fetch gets fresh default replies.
 * That fetch looks its answer up in `server` by endpoint and notes the request in `asked`, so a
 * test fails, delays or alters a reply by replacing one entry. Results are read from the page,
 * from IndexedDB or from the shared state. Page and module state live on between tests, so
 * whatever the common setup does not reset, a test has to undo itself.
 */
import JSZip from 'jszip';
import { afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { requestResult } from '../core/device/indexed-db';
import { openPendingPictures } from './saved/deck-database';
import '../ui/styles/index.css';
import '../assistant/keys';
import '.';
import { listenForActions } from '../core/actions';
import { openRecordsOf } from '../core/device/owners';
import { KEYS } from '../core/device/storage-keys';
import { TEACHER_KEYS } from '../core/device/teacher-keys';
import { page } from '../core/page';
import type { Row } from '../domain/basics/wire';
import { fillStorage } from '../testing/device';
import { sampleDeck } from '../testing/sample-deck';
import { showScreen, until } from '../testing/screen';
import { loadGoogleDefaultRequests } from './engines/meters';
import { setTextProvider } from './engines/providers';
import generator from './generator.html?markup&page=index';
import { processFile } from './intake/read-document';
import { getSavedPresentations, idbDelete, idbGet, idbPut, migrateToIndexedDB } from './saved/deck-store';
import slideshow from './slideshow/slideshow.html?markup';
import { state } from './state';

/**
 * A picture as a data URL. Stored pictures are compared with it, character for character.
 */
const PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

type Reply = Response | object;
/** What each endpoint answers in the running test, and what it was asked. */
let server: Record<string, (body: Row) => Reply | Promise<Reply>>;
/**
 * Bodies in the order of asking. An endpoint that has not been asked has no entry, which is what
 * lets `until` wait for the first request.
 */
let asked: Record<string, Row[]>;

/** Holds an endpoint's replies back until the function that it answers is called. */
function hold(endpoint: string): (reply: Reply) => void {
  // The promise runs its callback at once, so the function is set before it is returned. The
  // exclamation mark tells the compiler so.
  let release!: (reply: Reply) => void;
  const reply = new Promise<Reply>(done => {
    release = done;
  });
  // Requests made during the hold share one promise. A plain object is made into a new Response
  // for each of them, so one release can answer several; a ready Response has a body that can be
  // read once.
  server[endpoint] = () => reply;
  return release;
}

/**
 * Without an error text the body is an empty object, because JSON leaves out undefined values.
 */
const failure = (status: number, error?: string) => () => Response.json({ error }, { status });
const element = <Kind extends HTMLElement = HTMLInputElement>(id: string) =>
  document.getElementById(id) as Kind;
const message = () => element('ppt-error-text').textContent;
const cards = () => [...document.querySelectorAll<HTMLElement>('.ppt-slide-card')];
const titles = () => cards().map(card => card.querySelector('h4')?.textContent);
/**
 * Positions of the cards that show a visual; flatMap drops the empty lists of the others.
 */
const pictured = () =>
  cards().flatMap((card, position) => (card.querySelector('[alt="Slide visual"]') ? position : []));
/**
 * Relies on the list beginning with the deck changed last, and fails when there is no saved deck.
 */
const newestRecord = async () => (await idbGet((await getSavedPresentations())[0].id))!;
/**
 * dispatchEvent returns false once a listener has prevented the default, which is how a page makes
 * the browser ask before it is left.
 */
const asksBeforeLeaving = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));

/**
 * Settles when the generation is over. A test that holds a reply back keeps the promise and awaits
 * it after the release.
 */
async function generate(): Promise<void> {
  page.pptLoadLessonPlanForPPT({ text: 'A planet of water' });
  await page.pptGeneratePresentation();
}

/** Lets the pauses between tries pass at once, and lists them in seconds. */
function skipPauses(): number[] {
  const pauses: number[] = [];
  // Kept from before the spy is set; the replacement would otherwise call itself without end.
  const wait = setTimeout;
  vi.spyOn(window, 'setTimeout').mockImplementation(((then: () => void, ms = 0, ...args: unknown[]) => {
    // Timers from 1.5 to 40 seconds count as pauses. Shorter and longer ones keep their time, so
    // polling and long time limits work as usual.
    const isPause = ms >= 1500 && ms <= 40_000;
    if (isPause) pauses.push(ms / 1000);
    return wait(then, isPause ? 0 : ms, ...args);
  }) as never);
  return pauses;
}

beforeAll(() => {
  // Cleared once for the whole run and not before each test, so a test that leaves something in
  // localStorage has to remove it.
  localStorage.clear();
  showScreen(`<div id="ppt-generator-app">${generator}</div>${slideshow}<div id="modal-overlay"></div>`);
  listenForActions();
  page.pptOpenGenerator();
});

beforeEach(async () => {
  // Many tests provoke failures that are logged, and these would fill the test output.
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  asked = {};
  // By default everything succeeds and the quality check is skipped, so an export leaves the deck
  // as it is unless a test gives another reply.
  server = {
    'ppt-generate': () => ({ success: true, presentation: sampleDeck() }),
    'ppt-research': () => ({ success: true }),
    'ppt-quality-check': () => ({ success: true, qualityCheckSkipped: true }),
    'ppt-image': () => ({ success: true, imageBase64: PICTURE }),
  };
  vi.spyOn(window, 'fetch').mockImplementation(async (address, request) => {
    // Takes the name out of the address: /api/ppt-image gives ppt-image, and
    // /image-service/prompt/... gives image-service.
    const endpoint = String(address).replace(/^\/(?:api\/)?([^/]+).*/, '$1');
    // A request without a body is noted by its address instead, as the one to the image service
    // is.
    const body = request?.body ? JSON.parse(request.body as string) : { address };
    // Noted before the reply is awaited, so a test can see a request that is still being held
    // back.
    asked[endpoint] = [...(asked[endpoint] ?? []), body];
    const reply = await server[endpoint](body);
    return reply instanceof Response ? reply : Response.json(reply);
  });
  // Has to stand before the reset below, which may ask about an unsaved deck of the test before.
  vi.spyOn(window, 'confirm').mockReturnValue(true);
  page.pptReset();
  page.pptOpenGenerator();
  setTextProvider('workers');
  element('ppt-image-provider-workers').click();
  // Deleted after the reset, because the reset still writes a pending edit and would put its deck
  // back.
  for (const { id } of await getSavedPresentations()) await idbDelete(id);
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe('input', () => {
  it('takes pasted text at once, and keeps the last good document when another cannot be read', async () => {
    await userEvent.fill(element('ppt-manual-text'), 'Fractions');
    await userEvent.selectOptions(element('ppt-session-select'), 'Session 3');
    expect(element('ppt-generate-btn').disabled).toBe(false);

    // The ending is in capitals and the name has a second dot; the file is read as text all the
    // same.
    await processFile(new File(['Verbs'], 'lesson.plan.MD'));
    for (const [file, said] of [
      [new File([' \n'], 'empty.txt'), 'The uploaded plain text file is empty.'],
      [new File(['Nouns'], 'damaged.docx'), 'File parse error.'],
      [new File(['Nouns'], 'old.doc'), 'Save it as .docx first.'],
      [new File(['Nouns'], 'README'), 'Unsupported format.'],
    ] as const) {
      // Each bad file brings its own message and leaves the document that was read before it in
      // place.
      await processFile(file);
      expect(message()).toContain(said);
      expect(element('ppt-file-name').textContent).toBe('lesson.plan.MD');
      expect(element('ppt-file-info').hidden, 'while the typed text is what counts').toBe(true);
    }
    // Once the typed text is put away, the file counts again, so the request below carries its
    // text and not the typed one.
    page.pptToggleManual();
    expect(element('ppt-file-info').hidden).toBe(false);
    await page.pptGeneratePresentation();
    expect(asked['ppt-generate']).toMatchObject([
      { text: 'Verbs', session: 'Session 3', subject: 'English/Reading' },
    ]);
  });

  it('keeps a plan typed for the next deck while a saved one is open, also the same plan for another session', async () => {
    const input = () => [element('ppt-manual-text').value, element('ppt-session-select').value];
    await generate();
    const { id } = await newestRecord();
    // Phones make the field as tall as a long plan.
    element('ppt-manual-text').style.height = '3000px';
    // The plan of the first deck has been used, so the reset empties the text and the session and
    // takes back the height of the field.
    page.pptReset();
    expect([...input(), element('ppt-manual-text').style.height]).toEqual(['', '', '']);
    // The same words as the plan of the saved deck, on purpose: only the session makes it a new
    // plan.
    await userEvent.fill(element('ppt-manual-text'), 'A planet of water');
    await userEvent.selectOptions(element('ppt-session-select'), 'Session 2');
    // Opening and leaving a saved deck must not touch the plan that waits in the form.
    await page.pptEditSavedPresentation(id);
    page.pptReset();
    expect(input()).toEqual(['A planet of water', 'Session 2']);
    await page.pptGeneratePresentation();
    // By now the plan has become a deck, so this reset clears it.
    page.pptReset();
    expect(input()).toEqual(['', '']);
  });

  // Each row holds a title, the server's reply and a part of the expected message. The rejected
  // promise is what fetch gives without a connection; the other replies do arrive, but with an
  // error status or without a usable deck.
  it.each([
    ['a time-out', failure(524), 'The AI took too long to respond'],
    ['a page of HTML', () => new Response('<html>', { status: 502 }), 'API error: 502'],
    ['a reply of null', () => Response.json(null), 'Invalid response from Workers AI'],
    [
      'a deck without slides',
      () => ({ success: true, presentation: { slides: 'x' } }),
      'did not contain any slides',
    ],
    ['a lost line', () => Promise.reject(new TypeError('Failed to fetch')), 'Check your internet'],
    ['the daily limit', failure(500, 'Error 4006'), 'daily free neurons have been used up'],
  ])('%s ends in words, over the same input', async (_, reply, said) => {
    server['ppt-generate'] = reply;
    await generate();
    expect(message()).toContain(said);
    // The input form is in view again with nothing lost, so the teacher can try once more.
    expect(element('ppt-manual-text').checkVisibility()).toBe(true);
  });

  it('names the slides that the AI left empty, and saves the deck all the same', async () => {
    // The first slide has its points under `content` and counts as filled. The second has none,
    // the third an empty text. The last has none either, yet the message names only 2 and 3.
    const slides = [
      { title: 'Rain', content: ['It falls.'] },
      { title: 'Fog' },
      { title: 'Snow', contentPoints: '' },
      { title: 'Maraming salamat!' },
    ];
    server['ppt-generate'] = () => ({ success: true, presentation: { slides } });
    await generate();
    expect(message()).toBe('The AI left these slides empty: 2, 3.');
    expect((await newestRecord()).presentationData!.slides).toHaveLength(4);
  });

  it('asks before a running generation is left', async () => {
    // Not awaited, so that the question is tested while the request is still under way.
    const running = generate();
    expect(asksBeforeLeaving()).toBe(true);
    await running;
    expect(asksBeforeLeaving()).toBe(false);
  });

  it.each([
    ['quota-new-groq-key', 'gsk_1', { provider: 'groq', apiKey: undefined }],
    ['quota-new-gemini-key', 'AIza1', { provider: 'google-user', apiKey: 'AIza1' }],
  ])('after a quota failure, %s retries with its engine', async (field, key, engine) => {
    // Set aside before the failure takes its place, so that the retry after the new key succeeds.
    const working = server['ppt-generate'];
    server['ppt-generate'] = failure(429, 'Quota exceeded');
    await generate();
    server['ppt-generate'] = working;
    await until(() => element(field)?.checkVisibility());
    // The notice stays for two seconds, and on a busy machine `type` can take longer than that to return.
    const saved = until(() => message() === 'Presentation saved.', 25_000);
    await userEvent.type(element(field), `${key}{Enter}`);
    await saved;
    // The second request is the retry. For Groq the apiKey is undefined, because that key travels
    // in a field of its own.
    const { provider, apiKey } = asked['ppt-generate'][1];
    expect({ provider, apiKey }).toEqual(engine);
    // No radio button stands for Groq.
    expect(element('ppt-groq-note').hidden).toBe(provider !== 'groq');
  });
});

describe('meters', () => {
  const today = '2026-03-07';
  // Without fake timers this sets only the clock of Date, so the generator's own waits still run.
  beforeEach(() => void vi.setSystemTime(today));
  afterEach(() => void vi.useRealTimers());
  const meter = () => ['text', 'msg'].map(part => element(`ppt-google-default-usage-${part}`).textContent);

  // The storage is filled before the meter is loaded, since the meter does not look there by
  // itself. The engine is then switched, so that the next generation is charged to this meter.
  function startWith(count: string, day = today): void {
    localStorage.setItem(TEACHER_KEYS.pptGoogleRequests, count);
    localStorage.setItem(TEACHER_KEYS.pptGoogleRequestsDate, day);
    loadGoogleDefaultRequests();
    setTextProvider('google-default');
  }

  // The rows sit on the edges: the last count without a warning and the first with one, a reading
  // that rounds to 100% before the limit, a full meter, a count of another day, and a count that
  // is no number.
  it.each([
    ['1191', today, '1,192 / 1,500 (79%)', /^$/],
    ['1192', today, '1,193 / 1,500 (80%)', /almost used up/],
    ['1492', today, '1,493 / 1,500 (100%)', /almost used up/],
    ['1500', today, '1,500 / 1,500 (100%)', /limit reached/],
    ['1500', '2020-01-01', '1 / 1,500 (0%)', /^$/],
    ['damaged', today, '1 / 1,500 (0%)', /^$/],
  ])('%s requests of %s and one more read %s', async (count, day, reading, advice) => {
    startWith(count, day);
    await generate();
    // The 14 cards show that the deck is made even with a full meter.
    expect([cards().length, ...meter()]).toEqual([14, reading, expect.stringMatching(advice)]);
  });

  it('begin anew in a page that has been open since yesterday', async () => {
    startWith('1500');
    // Only the stored day is changed, without a new load, so the page still holds 1500 in memory
    // when it counts the next request.
    localStorage.setItem(TEACHER_KEYS.pptGoogleRequestsDate, '2020-01-01');
    await generate();
    expect(meter()).toEqual(['1 / 1,500 (0%)', '']);
  });

  it("counts a picture drawn on the system's key, and is filled by that key's limit", async () => {
    startWith('0');
    await generate();
    // Workers AI is the chosen engine, but the reply names google-default as the one that drew.
    // The charge follows the reply: one for the deck and one for the picture make 2.
    server['ppt-image'] = () => ({ success: true, imageBase64: PICTURE, provider: 'google-default' });
    await page.pptGenerateSlideVisual(0);
    expect(localStorage.getItem(TEACHER_KEYS.pptGoogleRequests)).toBe('2');

    // The service's own refusal fills the meter from 2 to 1500, whatever has been counted before.
    server['ppt-generate'] = failure(500, 'Resource exhausted');
    await generate();
    expect(message()).toContain('System default Google API key limit reached.');
    expect(meter()[0]).toBe('1,500 / 1,500 (100%)');
  });
});

it('an ad holds back only Workers AI, and then draws the slide that was pressed', async () => {
  await generate();
  // Stands for the ad service. It notes the callback that it is given and does not call it, so the
  // test decides when the ad is over.
  const show = vi.fn();
  vi.stubGlobal('adsterraInterstitial', { show });
  // This slide has an engine other than Workers AI, so it is drawn at once and the ad is not
  // shown.
  page.pptSetSlideImageProvider(5, 'google-user');
  page.pptGenerateSlideVisualWithAd(5);
  await until(() => pictured().length);

  // Two more letters than the label has room for, so it is cut after 38 and given three dots. The
  // label counts slides from 1, while slideIndex counts from 0.
  page.pptHandleEditSlideTitle(0, 'x'.repeat(40));
  page.pptGenerateSlideVisualWithAd(0);
  const label = `Visual Graphic — Slide 1: ${'x'.repeat(38)}...`;
  expect(show.mock.calls).toEqual([[expect.any(Function), { slideIndex: 0, kind: 'visual', label }]]);
  // The single request is that of slide 5; the first slide still waits for the end of its ad.
  expect(asked['ppt-image']).toHaveLength(1);
  // Moved before the ad ends. The picture has to follow the slide to position 1 and not go to
  // whichever slide is at 0 by then.
  page.pptMoveSlide(0, 'down');
  await show.mock.calls[0][0]();
  expect(pictured()).toEqual([1, 5]);
});

describe('late replies', () => {
  it("research doesn't undo what another tab has saved meanwhile", async () => {
    const release = hold('ppt-research');
    const generation = generate();
    await until(() => asked['ppt-research']);
    const record = await newestRecord();
    record.presentationData!.slides[0].title = 'From the other tab';
    // The higher updatedAt makes this the later write, as if another tab had saved after this page
    // did.
    await idbPut({ ...record, updatedAt: record.updatedAt! + 1 });
    release({ success: true });
    await generation;
    expect((await newestRecord()).presentationData!.slides[0].title).toBe('From the other tab');
  });

  it('a deck is saved before its research, which reaches its record while another deck is open', async () => {
    await idbPut({
      id: 'other',
      presentationData: { topic: 'Other', slides: [{ title: 'Mine' }] } as never,
    });
    const release = hold('ppt-research');
    const generation = generate();
    // The research is still held back here, so the count of 2 below shows that the deck was saved
    // before it.
    await until(() => asked['ppt-research']);
    await page.pptEditSavedPresentation('other');
    expect([titles(), (await getSavedPresentations()).length]).toEqual([['Mine'], 2]);
    // The field `typed` has to stay out of what the server is sent.
    expect(asked['ppt-research'][0].slides[0]).not.toHaveProperty('typed');

    // The research text is a number, the first address in each list is a script and must not
    // become a link or a picture, and the remaining image cannot be loaded.
    const found = {
      webResearch: 42,
      imageLinks: ['javascript:alert(1)', 'https://gone.invalid/a.png'],
      researchSources: ['javascript:alert(1)', 'https://a.example/'],
    };
    // Three entries, but one research block is expected: a slide number given as text places
    // nothing, and N/A counts as no research.
    release({
      success: true,
      researchedSlides: [
        { slideNumber: 3, ...found },
        { slideNumber: '4', ...found },
        { slideNumber: 5, webResearch: 'N/A' },
      ],
    });
    await generation;
    expect(titles()).toEqual(['Mine']);
    await page.pptEditSavedPresentation((await newestRecord()).id);
    const [research, ...others] = document.querySelectorAll('.ppt-research');
    expect([research.querySelector('.ppt-research-text')!.textContent, others]).toEqual(['42', []]);
    // When the last of its pictures fails to load, the picture box is hidden and leaves no empty
    // frame.
    research.querySelector('img')!.dispatchEvent(new Event('error'));
    expect(research.querySelector<HTMLElement>('.ppt-images')!.hidden).toBe(true);
    const links = [...research.querySelectorAll('.ppt-sources a, img')];
    expect(links.map(link => link.getAttribute('href') ?? link.getAttribute('src'))).toEqual([
      'https://gone.invalid/a.png',
      'https://a.example/',
    ]);
  });

  it('the file is of the deck asked for, with its fixes and the edits made meanwhile', async () => {
    await generate();
    // The spy lets the call through and keeps the Blob, which is the finished file. The click is
    // replaced so that no download starts.
    const saved = vi.spyOn(URL, 'createObjectURL');
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
    const release = hold('ppt-quality-check');
    const exported = page.pptGeneratePPTX();
    await until(() => asked['ppt-quality-check']);
    expect(message()).toBe('AI quality check: Sending to Gemini for review...');
    // The title is edited and the deck is closed while the check is pending, and both must leave
    // the export unharmed.
    page.pptHandleEditSlideTitle(0, 'Edited');
    page.pptReset();
    // The check changes the title and the points of one slide. The edited title has to win, and
    // the points have to be taken over.
    const [first, ...others] = sampleDeck().slides;
    const fixed = { ...first, title: 'Fixed', contentPoints: ['Fixed point'] };
    release({ success: true, presentation: { slides: [fixed, ...others] } });
    await exported;
    const file = await JSZip.loadAsync(saved.mock.calls[0][0] as Blob);
    // The first slide of the deck is in slide2.xml of the file. The s flag lets the pattern reach
    // across line breaks.
    expect(await file.file('ppt/slides/slide2.xml')!.async('string')).toMatch(/>Edited<.*>Fixed point</s);
  });

  it('the corrections of the check are saved, also when another deck is open by then', async () => {
    await generate();
    const { id } = await newestRecord();
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
    const slides = sampleDeck().slides.map(slide => ({ ...slide, answer: 'Corrected' }));
    const fixed = { success: true, presentation: { slides } };
    // Reads the stored record and not the open deck, which is closed by the time the reply comes.
    const answer = async () => (await idbGet(id))!.presentationData!.slides[0].answer;
    let release = hold('ppt-quality-check');
    let exported = page.pptGeneratePPTX();
    await until(() => asked['ppt-quality-check']);
    page.pptReset();
    release(fixed);
    await exported;
    // The export does not wait for this write, so the test has to.
    await until(async () => (await answer()) === 'Corrected');

    await page.pptEditSavedPresentation(id);
    // An edit makes a checked deck count as unchecked, hence the second request. The deck is then
    // deleted while that is pending, and a late save must not bring it back.
    page.pptHandleEditSlideTitle(1, 'Edited');
    release = hold('ppt-quality-check');
    exported = page.pptGeneratePPTX();
    await until(() => asked['ppt-quality-check'].length === 2);
    await page.pptDeleteSavedPresentation(id);
    release({ success: true, presentation: { slides: [{ answer: 'Too late' }] } });
    await exported;
    expect(await getSavedPresentations()).toEqual([]);
  });

  it("the check leaves a teacher's correction alone, also after a reload, and reads an unchanged deck once", async () => {
    await generate();
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
    page.pptHandleEditSlideAnswer(13, 'C. Runoff');
    page.pptHandleEditSlidePoints(2, 0, 'Mine');
    // Saved, closed and opened again, so that the knowledge of what the teacher wrote has to come
    // from the stored record.
    await page.pptUpdateSavedPresentation();
    const { id } = await newestRecord();
    page.pptReset();
    await page.pptEditSavedPresentation(id);

    const wrong = {
      contentPoints: ['Theirs'],
      answer: 'A. Evaporation',
      rationale: 'Theirs',
      title: 'Theirs',
    };
    // Sends the same wrong values for every slide, so what survives is what the merge has
    // protected.
    server['ppt-quality-check'] = ({ presentation }) => ({
      success: true,
      presentation: { slides: presentation.slides.map((slide: Row) => ({ ...slide, ...wrong })) },
      fixesApplied: ['Corrected the answers'],
    });
    await page.pptGeneratePPTX();
    const slides = () => state.deck!.presentationData.slides;
    // The answer was corrected by hand, and its choices are kept with it, although they were not
    // edited themselves.
    expect(slides()[13]).toMatchObject({
      answer: 'C. Runoff',
      contentPoints: ['A. Evaporation', 'B. Condensation', 'C. Runoff'],
    });
    // Only the edited point is looked at here. The first slide was not touched by hand and takes
    // the reply.
    expect(slides()[2].contentPoints[0]).toBe('Mine');
    expect(slides()[0].contentPoints).toEqual(['Theirs']);

    // The corrections are written after the export has gone on, so the reopened deck would lack
    // them without this wait.
    await until(async () => (await newestRecord()).presentationData!.slides[0].title === 'Theirs');
    page.pptReset();
    await page.pptEditSavedPresentation(id);
    await page.pptGeneratePPTX();
    expect(asked['ppt-quality-check']).toHaveLength(1);
    // After the edit the deck is checked again, but the new title is the teacher's and stays.
    page.pptHandleEditSlideTitle(0, 'Ours');
    await page.pptGeneratePPTX();
    expect([asked['ppt-quality-check'].length, slides()[0].title]).toEqual([2, 'Ours']);
  });

  it('a check that changed no slide counts, and is not asked again', async () => {
    // Put straight into the database and not made by generate. The title from the check is not
    // taken over for it, while the generated deck further down does take it.
    const slides = [{ title: 'Mine', contentPoints: ['Rain'] }];
    await idbPut({ id: 'old', presentationData: { topic: 'Old', slides } as never });
    await page.pptEditSavedPresentation('old');
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {});
    server['ppt-quality-check'] = ({ presentation }) => {
      const [first, ...others] = presentation.slides;
      const fixed = { slides: [{ ...first, title: 'Theirs' }, ...others] };
      // Two fixes are claimed although no slide will change, so changedSlides has to come from the
      // merge and not from this list.
      return { success: true, presentation: fixed, fixesApplied: ['A title', 'A point'] };
    };
    await page.pptGeneratePPTX();
    expect([titles(), state.qualityCheckResult]).toMatchObject([['Mine'], { changedSlides: 0 }]);
    await page.pptGeneratePPTX();
    // The export above already had its check, and a result of no changes must not cause a second
    // request.
    expect(asked['ppt-quality-check']).toHaveLength(1);

    await generate();
    await page.pptGeneratePPTX();
    expect([titles()[0], state.qualityCheckResult]).toMatchObject(['Theirs', { changedSlides: 1 }]);
  });

  it('a picture follows its slide, and goes with it', async () => {
    await generate();
    const release = hold('ppt-image');
    // Both requests are under way before the slides move, so the positions 0 and 3 are out of date
    // when the replies come.
    const drawings = [0, 3].map(position => page.pptGenerateSlideVisual(position));
    // The picture for the deleted slide has nowhere to go. The other follows its slide to position
    // 1, and the duplicate then takes a copy of it to position 2.
    page.pptDeleteSlide(3);
    page.pptMoveSlide(0, 'down');
    release({ success: true, imageBase64: PICTURE });
    await Promise.all(drawings);
    page.pptDuplicateSlide(1);
    // An edit of the copy must not reach the original, which would happen if both shared one list
    // of points.
    page.pptHandleEditSlidePoints(2, 0, 'Only the copy');
    expect(pictured()).toEqual([1, 2]);

    await page.pptUpdateSavedPresentation();
    const { slideImages, presentationData } = await newestRecord();
    // Pictures are stored by position from 0, while slideNumber counts from 1 and is renewed after
    // the changes.
    expect(slideImages).toEqual({ 1: PICTURE, 2: PICTURE });
    expect(
      presentationData!.slides.slice(1, 3).map(slide => [slide.slideNumber, slide.contentPoints[0]]),
    ).toEqual([
      [2, '1. Name the stages'],
      [3, 'Only the copy'],
    ]);
  });

  it('a point goes with its own row, so that a second press meets another button', async () => {
    const slides = [{ title: 'Rain', contentPoints: ['One', 'Two', 'Three'] }];
    server['ppt-generate'] = () => ({ success: true, presentation: { slides } });
    await generate();
    page.pptSetViewMode('edit');
    const buttons = () => [...cards()[0].querySelectorAll<HTMLElement>('[title="Remove point"]')];
    // The elements themselves are kept, because the test is about which button belongs to which
    // point.
    const [first, second, third] = buttons();
    await userEvent.click(first);
    // The first button is gone and the others are the same elements. Had the rows been reused, a
    // quick second press would hit a button that now stands for another point.
    expect(buttons()).toEqual([second, third]);
    expect(document.activeElement).toBe(second);
    await userEvent.click(third);
    // After the last row there is no next button, so the focus goes to the one that adds a point.
    expect(document.activeElement!.textContent).toContain('Add bullet point');
    expect(state.deck!.presentationData.slides[0].contentPoints).toEqual(['Two']);
  });

  it('a picture that arrives leaves the caret in the field being typed in', async () => {
    await generate();
    page.pptSetViewMode('edit');
    const field = cards()[0].querySelector('input')!;
    await userEvent.fill(field, 'Ulan');
    // Puts the caret before the last letter. A redraw that writes the value again would move it to
    // the end, and the hyphen typed afterwards would land there.
    await userEvent.keyboard('{ArrowLeft}');
    await page.pptGenerateSlideBackground(0);
    await userEvent.keyboard('-');
    expect([field.value, field.isConnected]).toEqual(['Ula-n', true]);
  });
});

// The caption names the engine that the reply reports, also when another was asked. Without a
// report it names the one that was asked.
it.each([
  ['google-user', 'Gemini'],
  ['google-default', 'AI'],
  [undefined, 'Workers AI'],
])('a picture that Workers AI was asked for and %s has drawn names %s', async (provider, name) => {
  await generate();
  server['ppt-image'] = () => ({ success: true, imageBase64: PICTURE, provider });
  page.pptSetSlideImageProvider(0, 'workers');
  await page.pptGenerateSlideVisual(0);
  expect(cards()[0].querySelector('figcaption')!.textContent).toContain(`${name} · Generated live`);
});

describe('pictures that fail', () => {
  it('a failed redraw keeps the picture, after five tries', async () => {
    await generate();
    await page.pptGenerateSlideVisual(0);
    const pauses = skipPauses();
    // The reply claims success but brings an address elsewhere instead of picture data, which
    // counts as a failed try.
    server['ppt-image'] = () => ({ success: true, imageBase64: 'https://elsewhere.example/a.png' });
    await page.pptGenerateSlideVisual(0);
    // Five tries have four pauses between them, each twice as long as the one before.
    expect([pauses, pictured()]).toEqual([[2, 4, 8, 16], [0]]);
    expect(message()).toContain('The earlier one was kept.');
  });

  it('a busy image service is given more time, and a background gives up at the daily limit', async () => {
    await generate();
    const pauses = skipPauses();
    server['image-service'] = () => new Response('busy', { status: 429 });
    // The name lacks its last letter, and the request still has to reach the free image service.
    page.pptSetSlideImageProvider(0, 'pollination');
    await page.pptGenerateSlideVisual(0);
    // A busy service doubles its pauses too, but from 5 seconds instead of 2.
    expect(pauses).toEqual([5, 10, 20, 40]);
    expect(asked['image-service'][0].address).toMatch(
      /^\/image-service\/prompt\/.+\?width=1024&height=768&nologo=true&seed=\d+&referrer=[^&]+&enhance=true&negative_prompt=/,
    );

    server['ppt-image'] = failure(500, '4006');
    await page.pptGenerateSlideBackground(1);
    // A daily limit does not pass with waiting, so there is a single try.
    expect(asked['ppt-image']).toHaveLength(1);
    expect(message()).toContain('Switch image AI or try again later.');
  });

  it('the free image service draws one picture at a time, and its outage is not called the teacher’s', async () => {
    await generate();
    skipPauses();
    // One Response for one request. This is enough because the other drawings have to wait until
    // the first is done.
    const answer = hold('image-service');
    for (const position of [0, 1, 2]) page.pptSetSlideImageProvider(position, 'pollinations');
    const drawings = [0, 1, 2].map(position => page.pptGenerateSlideVisual(position));
    await until(() => asked['image-service']);
    // Gives a second request the time to appear. Fifty milliseconds are below the range that
    // skipPauses cuts to nothing, so the wait is real.
    await new Promise(done => setTimeout(done, 50));
    expect(asked['image-service']).toHaveLength(1);
    // This slide is still waiting for its turn, so it should cost no request.
    page.pptDeleteSlide(1);
    // Set before the first answer is released, so that the next drawing in the queue already meets
    // the outage.
    server['image-service'] = () => {
      throw new TypeError('Failed to fetch');
    };
    answer(new Response('picture', { headers: { 'Content-Type': 'image/png' } }));
    await Promise.all(drawings);
    expect(pictured()).toEqual([0]);
    // Five tries for the third slide, and none for the deleted one.
    expect(asked['image-service']).toHaveLength(6);
    expect(message()).toContain('could not be generated. Try again, or choose another image AI.');
  });

  it('a plan whose key was refused goes out with the one that is corrected in the guide', async () => {
    const working = server['ppt-generate'];
    server['ppt-generate'] = failure(400, 'API key not valid');
    setTextProvider('google-user');
    await generate();
    const field = await until(() => document.querySelector<HTMLInputElement>('.modal.active input'));
    // Setting the value by script fires no input event, so the key can reach the page only through
    // the submitted form.
    field.value = 'AIzaCorrected';
    field.form!.requestSubmit();
    await until(() => !document.querySelector('.modal.active'));
    expect(message()).not.toContain('not valid');
    server['ppt-generate'] = working;
    await generate();
    // The last request is the one made after the correction.
    expect(asked['ppt-generate'].at(-1)!.apiKey).toBe('AIzaCorrected');
  });

  it('a picture that was refused for its key says so, and the key can be corrected there', async () => {
    await generate();
    // Cuts short whatever pauses the failed tries bring.
    skipPauses();
    const working = server['ppt-image'];
    server['ppt-image'] = failure(401, 'API key not valid');
    page.pptSetSlideImageProvider(0, 'google-user');
    await page.pptGenerateSlideVisual(0);
    expect(message()).toBe(
      'The visual of slide 1 could not be generated. Check your API key, or choose another AI engine.',
    );
    const field = await until(() => document.querySelector<HTMLInputElement>('.modal.active input'));
    field.value = 'AIzaCorrected';
    field.form!.requestSubmit();
    await until(() => !document.querySelector('.modal.active'));
    server['ppt-image'] = working;
    await page.pptGenerateSlideVisual(0);
    expect(asked['ppt-image'].at(-1)!.apiKey).toBe('AIzaCorrected');
  });

  it('a run over all slides asks once with a refused key for each, and then leads to its field', async () => {
    await generate();
    // Set directly in the state, past the radio button and its storage.
    state.imageProvider = 'google-user';
    server['ppt-image'] = failure(401, 'API key not valid');
    await page.pptGenerateAllImages();
    state.imageProvider = 'pollinations';
    // One request for each of 13 pictures in a deck of 14 slides: a refused key is not tried again
    // for the same slide.
    expect(asked['ppt-image']).toHaveLength(13);
    await until(() => document.querySelector('.modal.active'));
    // Closed by hand, because the setup of the next test does not close this guide.
    page.SharedApiKey!.closeGuideModal();
  });

  it('a run over all slides says how many failed', async () => {
    await generate();
    skipPauses();
    // Fails for one slide, known by its title. Of 13 drawings 12 are left, and the message counts
    // the one that failed.
    server['ppt-image'] = ({ slideContext }) => ({
      success: slideContext.title !== 'Remember',
      imageBase64: PICTURE,
    });
    await page.pptGenerateAllImages();
    expect([message(), pictured().length]).toEqual(['1 of 13 images could not be generated.', 12]);
  });
});

describe('saving', () => {
  it('the confirmation goes without moving the buttons, where Reset would take the place of Download', async () => {
    // The scroll offset is added, so that a page which scrolls meanwhile does not look like a
    // panel that moves.
    const top = () => element('ppt-result-panel').getBoundingClientRect().top + scrollY;
    await generate();
    const [said, before] = [message(), top()];
    await until(() => !message());
    expect([said, top()]).toEqual(['Presentation saved.', before]);
  });

  it("keeps a deck's colours when a later page takes its template for the teacher's choice", async () => {
    const themePalette = { bgColor: '#F0FDFA', recommendedTemplate: 'galaxy' };
    server['ppt-generate'] = () => ({ success: true, presentation: { ...sampleDeck(), themePalette } });
    await generate();
    const colors = cards()[0].style.cssText;
    expect(colors).toContain('#F0FDFA');
    page.pptReset();
    // Puts the page into the state that it has after the teacher has picked a template.
    state.userSelectedTemplate = true;
    // Undone also when the test fails, since the setup before each test leaves this flag as it is.
    onTestFinished(() => {
      state.userSelectedTemplate = false;
    });
    await page.pptEditSavedPresentation((await newestRecord()).id);
    expect(cards()[0].style.cssText).toBe(colors);
  });

  // A deck that names its writers keeps them, and one with an empty field is given the name of the
  // signed-in teacher.
  it.each([
    ['', 'Ana Cruz'],
    ['Jose Reyes', 'Jose Reyes'],
  ])('a deck by "%s" is by %s where she is signed in', async (originalWriters, author) => {
    // Signs out and goes back to the records without an owner, also after a failure, so that later
    // tests do not read the decks of this teacher.
    onTestFinished(() => {
      for (const key of [KEYS.teacherSession, KEYS.firstTeacher]) localStorage.removeItem(key);
      openRecordsOf('');
    });
    localStorage.setItem(KEYS.teacherSession, JSON.stringify({ email: 'cora@school.ph', name: 'Ana Cruz' }));
    openRecordsOf('cora@school.ph');
    server['ppt-generate'] = () => ({ success: true, presentation: { ...sampleDeck(), originalWriters } });
    await generate();
    expect(element('ppt-authors').textContent).toBe(author);
  });

  it('writes the last edit before Reset, and says when the storage refuses one', async () => {
    await generate();
    const { createdAt } = await newestRecord();
    // Throws what a browser throws when the storage is full. The refused edit has to be reported
    // without a press on Save.
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    page.pptHandleEditSlideTitle(0, 'Refused');
    await until(() => message()?.includes('could not be saved'));
    put.mockRestore();

    page.pptHandleEditSlideTitle(0, 'Last words');
    // Follows the edit at once, before an auto-save can run, so the title can be stored only if
    // the reset writes it. createdAt shows that the record was updated and not made anew.
    page.pptReset();
    const record = await newestRecord();
    expect([record.presentationData!.slides[0].title, record.createdAt]).toEqual(['Last words', createdAt]);
  });

  it('asks before a deck that the storage refused makes room for another', async () => {
    await generate();
    const [{ id }] = await getSavedPresentations();
    page.pptReset();
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    // This deck exists only in memory, because its first write is refused.
    await generate();
    // The answer is now No. Reset, a new plan and the opening of a saved deck each have to ask,
    // which makes three questions, and the deck has to stay open.
    const asks = vi.mocked(window.confirm).mockReturnValue(false);
    const deck = state.deck;
    page.pptReset();
    page.pptLoadLessonPlanForPPT({ text: 'Another plan' });
    await page.pptEditSavedPresentation(id);
    expect([asks.mock.calls.length, state.deck === deck]).toEqual([3, true]);
    put.mockRestore();
    // Once the deck is stored, the reset asks nothing more, so the count remains at 3.
    await page.pptUpdateSavedPresentation();
    page.pptReset();
    expect([asks.mock.calls.length, state.deck]).toEqual([3, null]);
  });

  it('a deck with pictures is auto-saved off the page, and a closing page does not wait for that', async () => {
    await generate();
    await page.pptGenerateSlideVisual(0);
    // The spy lets writes through and sees those made by the page itself. Writes made in the
    // worker do not pass it.
    const put = vi.spyOn(IDBObjectStore.prototype, 'put');
    await until(async () => (await newestRecord()).slideImages![0]);
    page.pptMoveSlide(0, 'down');
    await until(async () => (await newestRecord()).slideImages![1]);
    // The picture has moved with its slide to position 1, and the page has made no write of its
    // own.
    expect([(await newestRecord()).slideImages, put.mock.calls]).toEqual([{ 1: PICTURE }, []]);

    // From here on the worker receives nothing, so the edit handed to it is lost unless the
    // closing page writes it itself.
    const neverWritten = vi.spyOn(Worker.prototype, 'postMessage').mockImplementation(() => {});
    page.pptHandleEditSlideTitle(0, 'Last words');
    await until(() => neverWritten.mock.calls.length);
    // The record is read directly afterwards without `until`, because a page that is going away
    // has no time for later tries.
    dispatchEvent(new Event('pagehide'));
    expect((await newestRecord()).presentationData!.slides[0].title).toBe('Last words');
  });

  it('the worker writes to the decks of whoever the page shows, on a computer that teachers share', async () => {
    onTestFinished(() => {
      localStorage.removeItem(KEYS.firstTeacher);
      openRecordsOf('');
    });
    // The first teacher of this computer is not the one whose records are opened next. A worker
    // that went by the stored name would write into the wrong decks.
    localStorage.setItem(KEYS.firstTeacher, 'ana@school.ph');
    openRecordsOf('ben@school.ph');
    await generate();
    await page.pptGenerateSlideVisual(0);
    await until(async () => (await newestRecord()).slideImages![0]);
    openRecordsOf('ana@school.ph');
    expect(await getSavedPresentations()).toEqual([]);
  });

  it('edits whose write never arrived come back, with each picture on its own slide', async () => {
    await generate();
    // The mark after the # tells the pictures apart, which would otherwise be the same data on
    // every slide.
    const draw = (position: number, mark: string) => {
      server['ppt-image'] = () => ({ success: true, imageBase64: `${PICTURE}#${mark}` });
      return page.pptGenerateSlideVisual(position);
    };
    await draw(0, 'moved');
    await draw(3, 'stored');
    await page.pptUpdateSavedPresentation();

    // The worker stays silent from here on, so the picture drawn next does not reach the deck's
    // record that way.
    vi.spyOn(Worker.prototype, 'postMessage').mockImplementation(() => {});
    await draw(2, 'new');
    // From now on the page's own writes fail as well, as they can while a page is closing.
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('The page is closing', 'AbortError');
    });
    page.pptHandleEditSlideTitle(0, 'Last words');
    page.pptMoveSlide(0, 'down');
    // The edits so far can be brought back at the next opening, so there is no need to ask.
    expect(asksBeforeLeaving()).toBe(false);
    await draw(0, 'refused');
    await draw(3, 'refused too');
    put.mockClear();
    // The last two pictures were drawn while writes were being refused, so they would be lost, and
    // the page has to ask.
    expect(asksBeforeLeaving()).toBe(true);
    await until(() => put.mock.calls.length);
    page.pptReset();
    put.mockRestore();

    await page.pptEditSavedPresentation((await newestRecord()).id);
    const marks = cards().map(card => card.querySelector('img')?.src.split('#')[1]);
    // The moved slide has its picture at position 1 and the unsaved one is at 2. The refused
    // pictures are gone: position 0 has none, and position 3 shows the one stored before.
    expect([titles()[1], marks.slice(0, 4)]).toEqual(['Last words', [undefined, 'moved', 'new', 'stored']]);
    await page.pptUpdateSavedPresentation();
    // After a good save neither the pending edits nor the pending pictures may stay behind, or
    // they would be brought back again later.
    expect(localStorage.getItem(TEACHER_KEYS.pptPendingWrites)).toBeNull();
    await until(async () => !(await requestResult((await openPendingPictures('readonly')).count())));
  });

  it('a worker that never answers does not hold the auto-save up for good', async () => {
    await generate();
    vi.spyOn(Worker.prototype, 'postMessage').mockImplementation(() => {});
    // Cuts the wait for the worker's answer as well, so the write without it comes at once.
    skipPauses();
    await page.pptGenerateSlideVisual(0);
    await until(async () => (await newestRecord()).slideImages![0]);
  });

  it('a deck that another tab changes goes on as a copy, with the edits made here', async () => {
    await generate();
    const [{ id }] = await getSavedPresentations();
    page.pptHandleEditSlideTitle(0, 'Mine');
    // The record as another tab would have saved it, with a later time than this page's own save.
    const theirs = { ...(await idbGet(id))!, updatedAt: Date.now() + 1 };
    const write = { key: TEACHER_KEYS.pptPendingWrites, newValue: JSON.stringify([theirs]) };
    // A browser sends this event only to the other tabs of a site, so the test dispatches it by
    // hand.
    dispatchEvent(new StorageEvent('storage', write));
    expect(message()).toContain('changed in another tab');
    await until(async () => (await getSavedPresentations()).length === 2);
    const copy = (await getSavedPresentations()).find(saved => saved.id !== id)!;
    const first = async (saved: string) => (await idbGet(saved))!.presentationData!.slides[0].title;
    // The edit is in the copy under a new id, and the record under the old id has not received it.
    expect([await first(copy.id), await first(id)]).toEqual(['Mine', expect.not.stringContaining('Mine')]);
  });

  it('another tab is not overwritten either while the storage is too full for its announcement', async () => {
    await generate();
    const theirs = await newestRecord();
    theirs.presentationData!.slides[0].title = 'Theirs';
    // Written without a storage event, so this page has to find the foreign change in the record
    // itself when it saves.
    await idbPut({ ...theirs, savedBy: 'another tab', updatedAt: theirs.updatedAt! + 1 });
    fillStorage();
    page.pptHandleEditSlideTitle(0, 'Mine');
    await until(async () => (await getSavedPresentations()).length === 2);
    const copy = (await getSavedPresentations()).find(({ id }) => id !== theirs.id)!;
    const first = async (id: string) => (await idbGet(id))!.presentationData!.slides[0].title;
    expect([await first(copy.id), await first(theirs.id)]).toEqual(['Mine', 'Theirs']);
    expect(message()).toContain('changed in another tab');
  });

  it('asks before a deck, or a slide with something on it, is deleted', async () => {
    await generate();
    const asks = vi.mocked(window.confirm).mockReturnValue(false);
    // Finds a button by its title or by its visible text, since some buttons show only an icon.
    const press = (place: Element, name: string) =>
      [...place.querySelectorAll('button')]
        .find(button => [button.title, button.textContent!.trim()].includes(name))!
        .click();
    press(cards()[0], 'Delete slide');
    // The new slide is empty, so it is deleted without a question. That leaves 14 cards and the
    // one question about the full slide, which was answered with No.
    page.pptAddNewSlide();
    press(cards()[14], 'Delete slide');
    expect([cards().length, asks.mock.calls.length]).toEqual([14, 1]);

    page.pptSwitchTab('saved');
    await until(() => element('ppt-saved-list').querySelector('li'));
    press(element('ppt-saved-list'), 'Delete');
    // The question names the deck, so that a press on the wrong row can be noticed.
    expect(asks.mock.lastCall![0]).toContain('The Water Cycle');
    expect(await getSavedPresentations()).toHaveLength(1);
    asks.mockReturnValue(true);
    press(element('ppt-saved-list'), 'Delete');
    await until(async () => !(await getSavedPresentations()).length);
  });

  it("a deleted deck doesn't come back until it is edited again", async () => {
    await generate();
    page.pptHandleEditSlideTitle(0, 'Pending');
    // An edit is still waiting to be written at this moment. The pagehide below would write it if
    // the deletion had not dropped it.
    await page.pptDeleteSavedPresentation((await newestRecord()).id);
    dispatchEvent(new Event('pagehide'));
    expect(await getSavedPresentations()).toEqual([]);
    // A new change by the teacher means that the deck is wanted after all, so it is stored again,
    // with 14 slides and the new one.
    page.pptAddNewSlide();
    dispatchEvent(new Event('pagehide'));
    expect((await newestRecord()).presentationData!.slides).toHaveLength(15);
  });

  it("a picture that was on its way doesn't bring a deleted deck back", async () => {
    await generate();
    const release = hold('ppt-image');
    const drawn = page.pptGenerateSlideVisual(0);
    await page.pptDeleteSavedPresentation((await newestRecord()).id);
    // Requested before the deletion, so it is shown on the open page but does not count as a new
    // edit.
    release({ success: true, imageBase64: PICTURE });
    await drawn;
    dispatchEvent(new Event('pagehide'));
    expect([pictured(), await getSavedPresentations()]).toEqual([[0], []]);

    // Requested after the deletion, so the deck is saved again, together with the picture that
    // came late.
    await page.pptGenerateSlideVisual(1);
    dispatchEvent(new Event('pagehide'));
    expect(Object.keys((await newestRecord()).slideImages!)).toEqual(['0', '1']);
  });

  it('moves missing and newer decks out of the fallback list, and only these', async () => {
    for (const id of ['newer', 'older']) await idbPut({ id, name: 'database', updatedAt: 5 });
    // The names tell where a record came from. Against the database's time of 5, the list has 9
    // for one deck and 2 for another, and a third deck that the database lacks.
    const list = Object.entries({ missing: 1, newer: 9, older: 2 }).map(([id, updatedAt]) => ({
      id,
      updatedAt,
      name: 'list',
    }));
    localStorage.setItem(TEACHER_KEYS.pptPresentations, JSON.stringify(list));
    await migrateToIndexedDB();
    expect((await getSavedPresentations()).map(({ id, name }) => `${id} ${name}`)).toEqual([
      'newer list',
      'older database',
      'missing list',
    ]);
    // The list keeps the deck that was not moved, because the database has a newer one under its
    // id.
    expect(JSON.parse(localStorage.getItem(TEACHER_KEYS.pptPresentations)!)).toMatchObject([{ id: 'older' }]);
  });

  it('without the indexed store, a deck is kept in the fallback list', async () => {
    // The kind of error matters: this one says that the store does not exist, so the list in
    // localStorage takes its place.
    vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(() => {
      throw new DOMException('no such store', 'NotFoundError');
    });
    await generate();
    page.pptSwitchTab('saved');
    await until(() => element('ppt-saved-list').textContent!.includes('The Water Cycle'));
    expect(JSON.parse(localStorage.getItem(TEACHER_KEYS.pptPresentations)!)).toHaveLength(1);
    // Removed by hand, so that a later test does not find this deck in the list.
    localStorage.removeItem(TEACHER_KEYS.pptPresentations);
  });

  it('on a page that is cut off from the store, no deck looks deleted, and edits reach it at the next start', async () => {
    await generate();
    const { id } = await newestRecord();
    // Here the store does exist and the connection is lost, so the page must not conclude that
    // there are no decks.
    const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(() => {
      throw new DOMException('The database connection is closing.', 'InvalidStateError');
    });
    state.deck!.presentationData.slides[0].title = 'Edited meanwhile';
    await page.pptUpdateSavedPresentation();
    page.pptSwitchTab('saved');
    await until(() => document.body.textContent!.includes('Reload this page to see them.'));
    expect(element('ppt-saved-list').textContent).not.toContain('No saved presentations');
    // Tried while the store is out of reach. The deck has to be there still when the connection is
    // back.
    await page.pptDeleteSavedPresentation(id);

    transaction.mockRestore();
    // Stands for the next start, which carries the edit kept outside the database into the stored
    // record.
    await migrateToIndexedDB();
    expect((await idbGet(id))!.presentationData!.slides[0].title).toBe('Edited meanwhile');
  });
});

it('the slideshow follows keys and swipes within the deck, and hides the answer until it is asked for', async () => {
  const release = vi.fn(async () => {});
  // Replaced because the test has to count how often the screen lock is requested and released.
  vi.spyOn(navigator.wakeLock, 'request').mockResolvedValue({ release } as unknown as WakeLockSentinel);
  await generate();
  page.initPresentationTools();
  page.pptStartPresentation();
  const counter = () => element('ppt-slide-counter').textContent;
  // The left arrow changes nothing on the first slide; the space and PageDown then lead to slide
  // 3.
  await userEvent.keyboard('{ArrowLeft} {PageDown}');
  expect(counter()).toBe('Slide 3 of 14');
  await userEvent.keyboard('{ArrowRight}{PageUp}');
  expect(counter()).toBe('Slide 3 of 14');
  const target = document.querySelector('.ppt-show-content')!;
  // Starts at the point 200, 200 with the given number of fingers, ends the given distance away,
  // and returns the counter after it.
  const swipe = (x: number, y = 0, fingers = 1) => {
    const touches = Array.from({ length: fingers }, () => ({ clientX: 200, clientY: 200, target }));
    page.pptHandleTouchStart({ touches } as never);
    page.pptHandleTouchEnd({ changedTouches: [{ clientX: 200 + x, clientY: 200 + y }] } as never);
    return counter();
  };
  // Sixty pixels are too few. The next two fail for other reasons: one goes further down than
  // sideways, and one uses two fingers.
  expect(swipe(-60)).toBe('Slide 3 of 14');
  expect(swipe(-80, -300)).toBe('Slide 3 of 14');
  expect(swipe(-200, 0, 2)).toBe('Slide 3 of 14');
  // One pixel more than the refused swipe, and more sideways than downwards.
  expect(swipe(-61, 40)).toBe('Slide 4 of 14');
  // dispatchEvent returns false because the slideshow prevents the default, so F5 does not reload
  // the page during a lesson, and the slide stays.
  const play = new KeyboardEvent('keydown', { key: 'F5', bubbles: true, cancelable: true });
  expect([document.body.dispatchEvent(play), counter()]).toEqual([false, 'Slide 4 of 14']);

  const isAnswerShown = () => document.querySelector('.ppt-answer > div')!.checkVisibility();
  // Far beyond the end, so it stops at slide 14, the one with an answer.
  page.pptSetSlide(99);
  await userEvent.click(document.querySelector('.ppt-answer button')!);
  // The arriving background redraws the slide, which must not hide an answer that the class is
  // reading.
  await page.pptGenerateSlideBackground(13);
  expect(isAnswerShown()).toBe(true);
  // Leaving the slide and coming back hides the answer again.
  await userEvent.keyboard('{ArrowLeft}{ArrowRight}');
  expect(isAnswerShown()).toBe(false);

  // The class looks at one slide for longer than a screen stays on by itself.
  expect([vi.mocked(navigator.wakeLock.request).mock.calls.length, release.mock.calls.length]).toEqual([
    1, 0,
  ]);
  await userEvent.keyboard('{Escape}');
  await until(() => release.mock.calls.length);
  // After the end the page scrolls again, and the generator behind the slideshow can be used
  // again.
  expect([
    element('ppt-slideshow-modal').hidden,
    document.body.style.overflow,
    element('ppt-generator-app').inert,
  ]).toEqual([true, '', false]);
});

it('Back on a phone ends the slideshow, and leaves the page open', async () => {
  // Set before the slideshow starts, so that it starts as it would on such a phone.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android 12');
  await generate();
  page.pptStartPresentation();
  // A desktop browser takes Escape for the same request. What the key itself does here is kept out of the way.
  addEventListener('keydown', event => event.stopPropagation(), { capture: true, once: true });
  await userEvent.keyboard('{Escape}');
  expect(element('ppt-slideshow-modal').hidden).toBe(true);
});

it('a table shows all its columns on a phone, on its card and projected; a wider one is scrolled', async () => {
  const row = 'When | Photosynthesis | Mitochondrion';
  // Nine long words in a row, which are more than the width can hold.
  const wide = Array(9).fill('Photosynthesis').join(' | ');
  const slides = [row, wide].map(text => ({ contentType: 'table', contentPoints: [text, text] }));
  server['ppt-generate'] = () => ({ success: true, presentation: { slides } });
  await generate();
  page.pptStartPresentation();
  const projected = () => element('ppt-slideshow-stage').querySelector('.ppt-table')!;
  const tables = [cards()[0].querySelector('.ppt-table')!, projected()];
  // A difference of 0 means that nothing of the table is cut off or has to be scrolled.
  expect(tables.map(table => table.scrollWidth - table.clientWidth)).toEqual([0, 0]);

  page.pptSetSlide(1);
  // A swipe of 200 pixels to the right would go back one slide. It begins on the wide table, where
  // it scrolls the table, so the slide stays.
  page.pptHandleTouchStart({ touches: [{ clientX: 100, clientY: 0, target: projected() }] } as never);
  page.pptHandleTouchEnd({ changedTouches: [{ clientX: 300, clientY: 0 }] } as never);
  expect(state.currentSlideIndex).toBe(1);
  // Ended by hand, so that the slideshow does not cover the page in the next test.
  page.pptStopPresentation();
});

it('the focus goes along from view to view, and stays on a button while its picture is drawn', async () => {
  const focused = () => document.activeElement!.textContent!.trim();
  // Uses a real key on the focused control, because a click by script would not show where the
  // focus goes.
  const press = async (control: HTMLElement) => {
    control.focus();
    await userEvent.keyboard('{Enter}');
  };
  // Keeps the generation running long enough to look at the focus in the progress view.
  const answer = hold('ppt-generate');
  page.pptLoadLessonPlanForPPT({ text: 'A planet of water' });
  await press(element('ppt-generate-btn'));
  expect(focused()).toBe('Compiling Lesson Elements');
  answer(failure(500)());
  // After the failure the focus is back on the button that was pressed, ready for another try.
  await until(() => focused() === 'Generate Presentation');

  server['ppt-generate'] = () => ({ success: true, presentation: sampleDeck() });
  await generate();
  const draw = hold('ppt-image');
  await press(cards()[0].querySelector('.ppt-picture button')!);
  draw({ success: true, imageBase64: PICTURE });
  // The button has a new label once there is a picture, and it still has the focus.
  await until(() => focused() === 'Regenerate AI Graphic');
  await press(document.querySelector('[data-action="pptReset"]')!);
  expect(focused()).toBe('Browse Document');
});

it("a slide's answer, its reason and the notes can be corrected in the editor", async () => {
  await generate();
  page.pptSetViewMode('edit');
  const fields = [...cards()[13].querySelectorAll<HTMLLabelElement>('label.field')];
  expect(fields.map(label => label.textContent!.trim())).toEqual(['Answer', 'Rationale', 'Speaker notes']);
  // label.control is the field that the label belongs to, so the order checked above also decides
  // which text goes where.
  for (const [index, text] of ['C. Runoff', 'It flows.', 'Say it'].entries())
    await userEvent.fill(fields[index].control!, text);
  const last = async () => (await newestRecord()).presentationData!.slides[13];
  // Waits for the field that was typed last; the two before it are then in the same record.
  await until(async () => (await last()).speakerNotes === 'Say it');
  expect(await last()).toMatchObject({ answer: 'C. Runoff', rationale: 'It flows.' });
});

it('the editor shows long points whole, also where boxes do not grow by themselves', async () => {
  // Takes the browser's own growing of text boxes away, and the spy below makes the page believe
  // that it is not supported. The editor then has to set the heights itself.
  const fixed = document.createElement('style');
  fixed.textContent = 'textarea { field-sizing: fixed !important; }';
  document.body.append(fixed);
  vi.spyOn(CSS, 'supports').mockReturnValue(false);
  await generate();
  page.pptSetViewMode('edit');
  const point = () => cards()[0].querySelector('textarea')!;
  // A box shows its text whole when its content is no taller than its visible height.
  const isWhole = () => point().scrollHeight <= point().clientHeight;
  await userEvent.fill(point(), 'Water rises as vapour.\n'.repeat(9));
  expect(isWhole(), 'while it is typed').toBe(true);
  // Leaving and opening the editor shows that the height is also set when nothing is being typed.
  page.pptSetViewMode('view');
  page.pptSetViewMode('edit');
  expect(isWhole(), 'when the editor opens').toBe(true);
  // Growing alone is not enough: nine lines become one, and the box has to shrink to less than
  // half.
  const tall = point().clientHeight;
  await userEvent.fill(point(), 'Water rises.');
  expect(point().clientHeight, 'once it is shorter').toBeLessThan(tall / 2);
  fixed.remove();
});

it('a blocked print window is said in words', async () => {
  await generate();
  // window.open returns null when the browser blocks the popup.
  vi.spyOn(window, 'open').mockReturnValue(null);
  await page.pptExportWorksheet();
  expect(message()).toBe('Please allow popups to export the worksheet.');
});
