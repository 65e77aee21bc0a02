/*
 * Drives the lab's studios in a browser, as a student with a phone or a computer would, and checks
 * that they start, stop, export, keep edits and leave nothing behind. Each test takes its page
 * from `newPage`, which plants a count of timers and sounds ahead of the page's own scripts, and
 * goes into a studio through `visit`. `STARTS` gives the first test its presses and the last one
 * its list of studios. The tests share one school, while each begins on a device of its own.
 */
import { readFile } from 'node:fs/promises';
import type { Download, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { SimulationId } from '../../src/domain/laboratory/content';
import { moveFingers } from '../fingers';
import { screenProblems } from '../problems';
import { openSchool } from '../school';
import {
  answerDialogs,
  enterTopic,
  goToStep,
  openStudio,
  SIMULATE_STEP,
  sampleFiles,
  studioButton,
} from './visit';

const school = openSchool();

/** What a student presses to set each studio going. */
const STARTS: [SimulationId, ...buttons: string[]][] = [
  // Half a minute of clips, so that playback can't end by itself while the test waits for it to be stopped.
  ['capcut', ...Array<string>(6).fill('Add picture.png to the timeline'), 'Play'],
  ['news-studio', 'Show Lower-Third', 'Load Script', 'Start Teleprompter'],
  ['podcast-studio', 'Record'],
  ['stop-motion', 'Capture Frame', 'Move right', 'Capture Frame', 'Play'],
  ['live-stream', 'Main Scene', 'Start Stream'],
  ['color-grading', 'Vintage', 'Hold to Compare (Before)'],
  ['karaoke-studio', 'Play / Pause', 'Sync Line'],
  ['chiptune-composer', 'Play'],
  ['sfx-studio', 'Save Current Sound', 'Test Sound'],
  ['pixel-art-studio', '+ Frame', 'Play'],
  ['visual-novel-maker', 'Start Story'],
];

/**
 * Exists only inside the page, so it can be called only from a function that `page.evaluate` sends
 * there.
 */
declare const running: () => { timers: number; sounds: number; isPlaying: boolean };

/** Runs in the page before its scripts, and gives it `running`. */
function watchWhatRuns(): void {
  // An id leaves the set when it is cleared, so the size is the number of intervals still going.
  // Timeouts and animation frames are not counted.
  const timers = new Set<unknown>();
  // Contexts stay in the list for good and are judged by their state, so a suspended or closed one
  // no longer counts as a sound.
  const contexts: AudioContext[] = [];
  // The page has timers and sounds of its own; a studio's begin with a press in it.
  const isStudioPress = () => (window.event?.target as Element | undefined)?.closest?.('.studio');
  // The originals must be held before they are replaced. A shorthand method does not bind its own
  // name, so the calls inside the new functions reach these constants and not themselves.
  const { setInterval, clearInterval, AudioContext } = window;
  Object.assign(window, {
    setInterval(tick: () => void, ms: number) {
      const timer = setInterval(tick, ms);
      // `window.event` is set only while an event is being handled, so an interval that another
      // timer starts later is not counted.
      if (isStudioPress()) timers.add(timer);
      return timer;
    },
    clearInterval(timer: number) {
      timers.delete(timer);
      clearInterval(timer);
    },
    AudioContext: new Proxy(AudioContext, {
      // Only `new` is caught. The rest, such as `prototype`, passes through the proxy, so
      // `instanceof` still holds for the page.
      construct() {
        const context = new AudioContext();
        if (isStudioPress()) contexts.push(context);
        return context;
      },
    }),
    running: () => ({
      timers: timers.size,
      sounds: contexts.filter(({ state }) => state === 'running').length,
      isPlaying: Boolean(
        (window as { MAPEH_LAB_SIM?: { sim: { isPlaying: boolean } } }).MAPEH_LAB_SIM?.sim.isPlaying,
      ),
    }),
  });
}

/** A button that has scrolled half under the top bar would count as too small. */
async function problemsFromTop(page: Page): Promise<string[]> {
  // An instant scroll is over when the call returns, even if the page's styles ask for a smooth
  // one, so nothing is measured on the move.
  await page.evaluate(() => scrollTo({ top: 0, behavior: 'instant' }));
  return screenProblems(page);
}

async function newPage(kind: 'phone' | 'computer'): Promise<Page> {
  // Playwright refuses `tap` on a device without touch, so tests on a computer have to click.
  const page = await (await school.newDevice(kind, { hasTouch: kind === 'phone' })).newPage();
  // The function travels as text and therefore can't use anything from this module. It runs again
  // after each reload, which sets the counts back to zero.
  await page.addInitScript(`(${watchWhatRuns})()`);
  return page;
}

/**
 * From the second visit on, the topic changes without a reload, so the counts of `running` carry
 * over from one studio to the next.
 */
async function visit(page: Page, simulation: SimulationId): Promise<void> {
  await enterTopic(page, school.platform, simulation);
  await openStudio(page);
}

test('on a phone each studio starts, can be read, and falls silent when it is left by step or by tab', async () => {
  const page = await newPage('phone');
  page.on('console', message => message.type() === 'error' && school.problems.push(message.text()));
  const whatRuns = () => page.evaluate(() => running());
  const atRest = { timers: 0, sounds: 0, isPlaying: false };
  // A script would come back faster than any finger, and the next press would count as the second of a double one.
  const tapStep = (index: number) => page.locator('.mlab-step-item').nth(index).tap();
  // The picture is drawn on the blank page, before the first visit; it needs nothing from the
  // platform.
  const [picture] = await sampleFiles(page);

  for (const [simulation, ...buttons] of STARTS) {
    await visit(page, simulation);
    // Given once for both rounds: the second relies on the picture still being there when the
    // student returns.
    if (simulation === 'capcut') await page.setInputFiles('#cc-file-input', picture);
    // The second round goes on in the studio that the first one left, not in a fresh one. That is
    // why Record is then called Re-record.
    for (const way of ['step', 'tab']) {
      if (simulation === 'karaoke-studio') await page.selectOption('#karaoke-song-select', 'bahaykubo');
      for (const name of buttons)
        await studioButton(page, way === 'tab' && name === 'Record' ? 'Re-record' : name).tap();
      // Polled, because a context starts running a little after the press. These checks also show
      // that the studio did start; without them, one that never did would pass the check for
      // silence.
      if (/karaoke|chiptune|sfx/.test(simulation))
        await expect.poll(async () => (await whatRuns()).sounds).toBe(1);
      if (/podcast|live|karaoke|chiptune|pixel/.test(simulation))
        expect((await whatRuns()).timers).not.toBe(0);
      if (way === 'step') {
        expect(await problemsFromTop(page), simulation).toEqual([]);
        // Items are counted from zero: with the studio at index 4, this taps index 3, the step
        // before it.
        await tapStep(SIMULATE_STEP - 1);
      } else await page.tap('#tab-portal-lesson');
      await expect.poll(whatRuns, { message: `${simulation}, left by ${way}` }).toEqual(atRest);
      await (way === 'step' ? tapStep(SIMULATE_STEP) : page.tap('#tab-portal-mapeh'));
      await page.locator('.studio').waitFor();
    }
  }
}, 240_000);

/** The size and length of a film, and the colours that its middle takes on, from the first frame to the last. */
function readFilm(page: Page, bytes: Buffer) {
  // The page serves only as a decoder, and the bytes cross into it as base64 text.
  return page.evaluate(async base64 => {
    const video = document.createElement('video');
    const reaches = (type: string) => new Promise(done => video.addEventListener(type, done, { once: true }));
    video.src = URL.createObjectURL(new Blob([Uint8Array.from(atob(base64), byte => byte.charCodeAt(0))]));
    await reaches('loadeddata');
    const ctx = new OffscreenCanvas(1, 1).getContext('2d')!;
    const colors: string[] = [];
    // The bound lies one step past the end, so that the last frame is seen too. A film of 4 s is
    // read at 0, 0.75 and so on up to 4.5, which the browser cuts back to 4.
    for (let time = 0; time < video.duration + 0.75; time += 0.75) {
      video.currentTime = time;
      await reaches('seeked');
      // The shift puts the film's point 640, 250 on the only pixel of the canvas: the middle from
      // left to right, a little above it in height.
      ctx.drawImage(video, -640, -250);
      const [red, green, blue] = ctx.getImageData(0, 0, 1, 1).data;
      // Wide ranges allow for what encoding does to a colour, and the first that fits wins: 15,
      // 23, 42 is neither red nor green, and its blue makes it slate.
      const color = red > 90 ? 'red' : green > 150 ? 'green' : blue > 35 ? 'slate' : 'black';
      if (color !== colors.at(-1)) colors.push(color);
    }
    return { size: [video.videoWidth, video.videoHeight], length: video.duration, colors };
  }, bytes.toString('base64'));
}

/** Watches the page until its export ends, and answers the longest time without a frame, in seconds. */
function exportAndTimeStalls(page: Page): Promise<number> {
  return studioButton(page, 'Export').evaluate(async (button: HTMLButtonElement) => {
    let longest = 0;
    let last = performance.now();
    // The click must disable the button before it returns, or the loop below would end at once
    // with a stall of zero.
    button.click();
    while (button.disabled) {
      await new Promise(requestAnimationFrame);
      longest = Math.max(longest, performance.now() - last);
      last = performance.now();
    }
    return longest / 1000;
  });
}

test('a student edits and exports a film, and after a reload gives its clips their files back', async () => {
  const page = await newPage('computer');
  const { answers, said } = answerDialogs(page);
  await visit(page, 'capcut');
  const files = await sampleFiles(page);
  // The film goes in alone and then again with the picture, which makes three entries, two of them
  // named film.webm. Hence `last()` further down.
  await page.setInputFiles('#cc-file-input', files[1]);
  await page.locator('.cc-media-item').waitFor();
  await page.setInputFiles('#cc-file-input', files);
  await page.locator('.cc-media-item').nth(2).waitFor();
  await page.getByRole('button', { name: 'Add film.webm to the timeline' }).last().click();
  // Playwright clicks the middle of an element, so the split falls inside the film and leaves two
  // pieces of it.
  await page.locator('#cc-seek').click();
  await studioButton(page, 'Split').click();
  await studioButton(page, 'Add picture.png to the timeline').click();
  // Prompts take these from the front, so they must be queued before the presses and in the order
  // of the questions: five answers for three buttons.
  answers.push('Pista!', '#ffff00', '90', '2', '2');
  for (const name of ['Text', 'Transition', 'Filter']) await studioButton(page, name).click();
  await page.locator('.cc-clip-body').last().dragTo(page.locator('.cc-clip').first());

  // Measured only after the picture was dragged to the front, since that moves the clips. The drag
  // then goes 132 px to the left, from 12 right of the handle's edge to 120 left of it.
  const handle = (await page.locator('.cc-trim-right').first().boundingBox())!;
  await page.mouse.move(handle.x + 12, handle.y + 20);
  await page.mouse.down();
  await page.mouse.move(handle.x - 120, handle.y + 20);
  await page.mouse.up();
  const stored = () => page.evaluate(() => JSON.parse(localStorage['capcut-sim-project']).clips);
  const clips: { type: string; duration: number }[] = await stored();
  expect(clips.map(({ type }) => type)).toEqual(['image', 'video', 'video']);
  // Six pictures fill half a minute, so an untrimmed one lasts 5 s. Less than 4.5 shows that the
  // trim took hold.
  expect(clips[0].duration).toBeLessThan(4.5);

  const downloads: Download[] = [];
  page.on('download', download => downloads.push(download));
  const stall = await exportAndTimeStalls(page);
  await expect.poll(() => said).toEqual(['Export complete! Video downloaded as My Video Project.webm']);
  await expect.poll(() => downloads.length).toBe(1);
  // The recording runs in real time, and a busy machine leaves gaps in it. So the shots are judged by their
  // order, not by their times, the end card of 0.3 s may be lost, and the length be off by as much as the page stood still.
  const length = clips.reduce((sum, { duration }) => sum + duration, 0);
  const film = await readFilm(page, await readFile(await downloads[0].path()));
  expect(film.size).toEqual([1280, 720]);
  // Neighbours are not merged again once slate is out, so green, slate, green would leave two
  // greens and fail.
  expect(film.colors.filter(color => color !== 'slate')).toEqual(['black', 'red', 'green']);
  // Without a stall the film may last from the clips' length to 0.6 s more. A stall of 0.2 s
  // widens the margin on each side from 0.3 to 0.7 s.
  expect(Math.abs(film.length - length - 0.3)).toBeLessThan(0.3 + 2 * stall);

  await page.reload();
  await page.click('#tab-portal-mapeh');
  await page.locator('.mlab-step').waitFor();
  await openStudio(page);
  expect(await page.innerText('.cc-notice')).toMatch(/^Files are not kept after a reload/);
  // Three entries in the media list and three clips on the timeline.
  expect(await page.locator('.cc-gone').count()).toBe(6);
  // Saving while the files are missing must write the same clips, neither dropped nor shortened.
  await studioButton(page, 'Save').click();
  expect(await stored()).toEqual(clips);
  expect(await problemsFromTop(page)).toEqual([]);
  // The same bytes under a new name count as another file, so the clips still wait for theirs.
  await page.setInputFiles('#cc-file-input', { ...files[0], name: 'today.png' });
  await expect.poll(() => page.locator('.cc-media-item b').first().innerText()).toBe('today.png');
  await page.setInputFiles('#cc-file-input', files);
  await expect.poll(() => page.locator('.cc-clip.cc-gone').count()).toBe(0);
  // The three old entries and today.png: files that come back under their old names fill the old
  // entries and add none.
  expect(await page.locator('.cc-media-item').count()).toBe(4);
});

test('edits that are not saved outlast a page that the phone drops, and one closed with all apps', async () => {
  let page = await newPage('phone');
  answerDialogs(page);
  const edits: [SimulationId, part: string, edit: () => Promise<unknown>][] = [
    ['pixel-art-studio', '#px-frame-list button', () => studioButton(page, '+ Frame').tap()],
    ['visual-novel-maker', '#vn-scene-list button', () => studioButton(page, '+ New Scene').tap()],
    ['chiptune-composer', '.mlab-chip-cell.active', () => studioButton(page, 'A4, step 2').tap()],
    ['stop-motion', '.mlab-sm-tile', () => studioButton(page, 'Capture Frame').tap()],
    [
      'karaoke-studio',
      '.mlab-karaoke-tl-bar',
      async () => {
        await page.selectOption('#karaoke-song-select', 'magtanim');
        await page.fill('#karaoke-lyrics-input', 'Isa');
      },
    ],
  ];
  for (const [simulation, part, edit] of edits) {
    await visit(page, simulation);
    const atFirst = await page.locator(part).count();
    await edit();
    const mine = await page.locator(part).count();
    // Had the edit changed nothing, the comparisons after the reload would prove nothing.
    expect(mine).not.toBe(atFirst);
    const expectMine = () =>
      expect.poll(() => page.locator(part).count(), { message: simulation }).toBe(mine);
    // A reload keeps the tab's session storage, while closing the page below loses it, so the edit
    // must survive both. Here the studio has to come back without a press.
    await page.reload();
    await page.locator('.studio').waitFor();
    await expectMine();
    // Local storage belongs to the context, so a new page in it is the same phone with its apps
    // closed.
    const device = page.context();
    await page.close();
    page = await device.newPage();
    // The listener hangs on one page, so the new one needs its own.
    answerDialogs(page);
    await page.goto(`${school.platform.url}/student-portal`);
    await page.click('#tab-portal-mapeh');
    await page.getByRole('button', { name: 'Continue' }).click();
    await page.locator('.mlab-step').waitFor();
    await openStudio(page);
    await expectMine();
  }
});

test('a scroll that begins on a slider leaves it as it was', async () => {
  const page = await newPage('phone');
  await visit(page, 'sfx-studio');
  const slider = page.getByLabel('Start Pitch');
  await slider.evaluate(element => element.scrollIntoView({ block: 'center', behavior: 'instant' }));
  const before = await slider.inputValue();
  const { x, y, width, height } = (await slider.boundingBox())!;
  // A press at nine tenths of the width would move the slider, unless it stood there already.
  const start: [number, number] = [x + width * 0.9, y + height / 2];
  await moveFingers(page, [start, [start[0], start[1] - 150]]);
  // The page must really have scrolled, or an unchanged value would say nothing.
  await expect.poll(async () => (await slider.boundingBox())!.y).toBeLessThan(y);
  expect([await slider.inputValue(), await page.locator('#sfx-start-pitch-val').innerText()]).toEqual([
    before,
    `${before} Hz`,
  ]);
});

test('who presses Back, but stays with an unsaved drawing, goes on with it', async () => {
  const page = await newPage('phone');
  await visit(page, 'pixel-art-studio');
  await studioButton(page, '+ Frame').tap();
  // The wait begins before the tap, because the dialog holds the page, and the tap with it, until
  // it is answered.
  const staying = page.waitForEvent('dialog').then(dialog => dialog.dismiss());
  await page.getByRole('button', { name: 'Back', exact: true }).tap();
  await staying;
  await studioButton(page, '+ Frame').tap();
  // One frame at first and one from each press. A drawing begun afresh would have only two.
  await expect.poll(() => page.locator('#px-frame-list button').count()).toBe(3);
});

test('fifty visits leave no elements and no listeners behind', async () => {
  const page = await newPage('computer');
  const devtools = await page.context().newCDPSession(page);
  const visitAll = async (rounds: number) => {
    for (let round = 0; round < rounds; round++)
      for (const [simulation] of STARTS) await visit(page, simulation);
    // Both counts are taken on the same step, with the last studio left, so that its own elements
    // don't weigh in.
    await goToStep(page, SIMULATE_STEP - 1);
    await page.locator('.mlab-step-anim svg').waitFor();
  };
  const count = async () => {
    // Elements already dropped but not yet collected would otherwise be counted.
    await devtools.send('HeapProfiler.collectGarbage');
    return devtools.send('Memory.getDOMCounters');
  };
  // The page's own late scripts have come by the end of the first rounds.
  await visitAll(2);
  await page.waitForLoadState('networkidle');
  const before = await count();
  // Five rounds of eleven studios are 55 visits, so a single element or listener left by each
  // would already pass the limits of 50 and 5.
  await visitAll(5);
  // What a request or a frame still holds goes with a later collection; a leak never does.
  await expect.poll(async () => (await count()).nodes - before.nodes).toBeLessThan(50);
  await expect.poll(async () => (await count()).jsEventListeners - before.jsEventListeners).toBeLessThan(5);
}, 240_000);
