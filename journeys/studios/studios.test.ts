import { readFile } from 'node:fs/promises';
import type { Download, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { SimulationId } from '../../src/domain/laboratory/content';
import { screenProblems } from '../problems';
import { openSchool } from '../school';
import {
  answerDialogs,
  enterLaboratory,
  goToStep,
  openStudio,
  SIMULATE_STEP,
  sampleFiles,
  studioButton,
} from './visit';

const school = openSchool();

/** What a student presses to set each studio going. */
const STARTS: [SimulationId, ...buttons: string[]][] = [
  ['capcut', 'Add picture.png to the timeline', 'Play'],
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

declare const running: () => { timers: number; sounds: number; isPlaying: boolean };

/** Runs in the page before its scripts, and gives it `running`. */
function watchWhatRuns(): void {
  const timers = new Set<unknown>();
  const contexts: AudioContext[] = [];
  // The page has timers and sounds of its own; a studio's begin with a press in it.
  const isStudioPress = () => (window.event?.target as Element | undefined)?.closest?.('.studio');
  const { setInterval, clearInterval, AudioContext } = window;
  Object.assign(window, {
    setInterval(tick: () => void, ms: number) {
      const timer = setInterval(tick, ms);
      if (isStudioPress()) timers.add(timer);
      return timer;
    },
    clearInterval(timer: number) {
      timers.delete(timer);
      clearInterval(timer);
    },
    AudioContext: new Proxy(AudioContext, {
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
  await page.evaluate(() => scrollTo({ top: 0, behavior: 'instant' }));
  return screenProblems(page);
}

async function enter(kind: 'phone' | 'computer'): Promise<Page> {
  const page = await (await school.newDevice(kind, { hasTouch: kind === 'phone' })).newPage();
  await page.addInitScript(`(${watchWhatRuns})()`);
  const { labCode, username } = school.platform.signIns!.student;
  await enterLaboratory(page, school.platform.url, labCode, username);
  return page;
}

test('on a phone each studio starts, can be read, and falls silent when it is left by step or by tab', async () => {
  const page = await enter('phone');
  page.on('console', message => message.type() === 'error' && school.problems.push(message.text()));
  const whatRuns = () => page.evaluate(() => running());
  const atRest = { timers: 0, sounds: 0, isPlaying: false };
  const [picture] = await sampleFiles(page);

  for (const [simulation, ...buttons] of STARTS) {
    await openStudio(page, simulation);
    if (simulation === 'capcut') await page.setInputFiles('#cc-file-input', picture);
    for (const way of ['step', 'tab']) {
      if (simulation === 'karaoke-studio') await page.selectOption('#karaoke-song-select', 'bahaykubo');
      for (const name of buttons)
        await studioButton(page, way === 'tab' && name === 'Record' ? 'Re-record' : name).tap();
      if (/karaoke|chiptune|sfx/.test(simulation))
        await expect.poll(async () => (await whatRuns()).sounds).toBe(1);
      if (/podcast|live|karaoke|chiptune|pixel/.test(simulation))
        expect((await whatRuns()).timers).not.toBe(0);
      if (way === 'step') {
        expect(await problemsFromTop(page), simulation).toEqual([]);
        await goToStep(page, SIMULATE_STEP - 1);
      } else await page.tap('#tab-portal-lesson');
      await expect
        .poll(whatRuns, { message: `${simulation}, left by ${way}`, timeout: 3000 })
        .toEqual(atRest);
      await (way === 'step' ? goToStep(page, SIMULATE_STEP) : page.tap('#tab-portal-mapeh'));
      await page.locator('.studio').waitFor();
    }
  }
}, 240_000);

/** The size and length of a film, and the colour of its middle at some times; a negative time counts from its end. */
function readFilm(page: Page, bytes: Buffer, times: number[]) {
  return page.evaluate(
    async ([bytes, times]) => {
      const video = document.createElement('video');
      const reaches = (type: string) =>
        new Promise(done => video.addEventListener(type, done, { once: true }));
      video.src = URL.createObjectURL(new Blob([new Uint8Array(bytes)]));
      await reaches('loadeddata');
      const ctx = new OffscreenCanvas(1, 1).getContext('2d')!;
      const colors: string[] = [];
      for (const time of times) {
        video.currentTime = time < 0 ? video.duration + time : time;
        await reaches('seeked');
        ctx.drawImage(video, -640, -250);
        const [red, green, blue] = ctx.getImageData(0, 0, 1, 1).data;
        colors.push(
          red > 200 ? 'red' : green > 150 ? 'green' : blue > 35 ? 'slate' : red < 90 ? 'black' : 'fading',
        );
      }
      return { size: [video.videoWidth, video.videoHeight], length: video.duration, colors };
    },
    [[...bytes], times],
  );
}

// An export records in real time: on an overloaded machine it drops frames, or rightly fails.
test('a student edits and exports a film, and after a reload is told why the clips are black', {
  retry: 2,
}, async () => {
  const page = await enter('computer');
  const { answers, said } = answerDialogs(page);
  await openStudio(page, 'capcut');
  await page.setInputFiles('#cc-file-input', await sampleFiles(page));
  await studioButton(page, 'Add film.webm to the timeline').click();
  await page.locator('#cc-seek').click();
  await studioButton(page, 'Split').click();
  await studioButton(page, 'Add picture.png to the timeline').click();
  answers.push('Pista!', '#ffff00', '90', '2', '2');
  for (const name of ['Text', 'Transition', 'Filter']) await studioButton(page, name).click();
  await page.locator('.cc-clip-body').last().dragTo(page.locator('.cc-clip').first());

  const handle = (await page.locator('.cc-trim-right').first().boundingBox())!;
  await page.mouse.move(handle.x + 12, handle.y + 20);
  await page.mouse.down();
  await page.mouse.move(handle.x - 250, handle.y + 20);
  await page.mouse.up();
  const stored = () => page.evaluate(() => JSON.parse(localStorage['capcut-sim-project']).clips);
  const clips: { type: string; duration: number }[] = await stored();
  expect(clips.map(({ type }) => type)).toEqual(['image', 'video', 'video']);
  expect(clips[0].duration).toBeLessThan(4);

  const downloads: Download[] = [];
  page.on('download', download => downloads.push(download));
  await studioButton(page, 'Export').click();
  await expect.poll(() => said.length, { timeout: 60_000 }).toBe(1);
  expect(said[0]).toBe('Export complete! Video downloaded as My Video Project.webm');
  await expect.poll(() => downloads.length).toBe(1);
  const [download] = downloads;
  const film = await readFilm(page, await readFile(await download.path()), [
    0.001,
    1,
    clips[0].duration + 1.5,
    -0.01,
  ]);
  expect(film).toMatchObject({ size: [1280, 720], colors: ['black', 'red', 'green', 'slate'] });
  const length = clips.reduce((sum, { duration }) => sum + duration, 0);
  expect(Math.abs(film.length - length - 0.3)).toBeLessThan(0.7);

  await page.reload();
  await page.click('#tab-portal-mapeh');
  await page.locator('.mlab-step').waitFor();
  await openStudio(page, 'capcut');
  expect(await page.innerText('.cc-notice')).toMatch(/^Files are not kept after a reload/);
  expect(await page.locator('.cc-gone').count()).toBe(5);
  await studioButton(page, 'Save').click();
  expect(await stored()).toEqual(clips);
  expect(await problemsFromTop(page)).toEqual([]);
});

test('fifty visits leave no elements and no listeners behind', async () => {
  const page = await enter('computer');
  const devtools = await page.context().newCDPSession(page);
  const countAfterVisits = async (rounds: number) => {
    for (let round = 0; round < rounds; round++) {
      for (const [simulation] of STARTS) await openStudio(page, simulation);
    }
    await devtools.send('HeapProfiler.collectGarbage');
    return devtools.send('Memory.getDOMCounters');
  };
  const counts = [await countAfterVisits(2), await countAfterVisits(5), await countAfterVisits(5)];
  // A leak grows in both stretches. The page's own late scripts add their share in only one.
  const growth = (of: 'nodes' | 'jsEventListeners') =>
    Math.min(counts[1][of] - counts[0][of], counts[2][of] - counts[1][of]);
  expect(growth('nodes')).toBeLessThan(50);
  expect(growth('jsEventListeners')).toBeLessThan(5);
});
