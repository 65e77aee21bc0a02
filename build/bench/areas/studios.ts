/*
 * Takes three figures from the studios: the most kilobytes that opening one of them costs, the
 * main thread's work for one move of a drawing stroke, and the frame rate of video playback. Each
 * measurement enters a topic on a fresh page and then opens its studio. The first two use the
 * slowed phone page, the playback an ordinary one at full speed.
 */
import type { Browser, Page } from 'playwright-core';
import {
  answerDialogs,
  enterTopic,
  openStudio,
  sampleFiles,
  studioButton,
} from '../../../journeys/studios/visit.ts';
import type { SimulationId } from '../../../src/domain/laboratory/content.ts';
import { median, slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';

type Enter = (page: Page, simulation: SimulationId) => Promise<void>;

/** The others are smaller than each of these. */
const LARGE_STUDIOS: SimulationId[] = ['capcut', 'karaoke-studio', 'pixel-art-studio'];

async function heaviestStudio(browser: Browser, enter: Enter): Promise<number> {
  let heaviest = 0;
  for (const simulation of LARGE_STUDIOS) {
    const { page, receivedKb } = await slowPage(browser, { serviceWorkers: 'block' });
    await enter(page, simulation);
    // Lets the topic's own late requests finish, so that the difference holds what opening the
    // studio adds.
    await page.waitForTimeout(2000);
    const before = receivedKb();
    await openStudio(page);
    heaviest = Math.max(heaviest, receivedKb() - before);
    await page.context().close();
  }
  return heaviest;
}

/** Every move colours a new cell, so each of them draws. */
async function strokeMove(browser: Browser, enter: Enter): Promise<number> {
  const { page, busyMs } = await slowPage(browser, { serviceWorkers: 'block' });
  await enter(page, 'pixel-art-studio');
  await openStudio(page);
  const canvas = page.locator('#px-canvas');
  // Scrolling must come before the box is read, because the mouse works in coordinates of the
  // viewport.
  await canvas.evaluate(element => element.scrollIntoView({ block: 'center' }));
  const { x, y, width } = (await canvas.boundingBox())!;
  // Aims at the centre of a cell in a grid of 16 by 16. On a canvas 320 wide, column 0 lies 10
  // from the left edge and column 15 lies 310. Rows use the width too, which takes the canvas to
  // be square.
  const moveTo = (column: number, row: number) =>
    page.mouse.move(x + ((column + 0.5) * width) / 16, y + ((row + 0.5) * width) / 16);
  // The button goes down in the bottom row, which the loop leaves out, so no measured move meets a
  // cell that is already coloured.
  await moveTo(0, 15);
  await page.mouse.down();
  const rows: number[] = [];
  for (let row = 0; row < 15; row++) {
    // Sixteen moves are timed together and divided by 16, as one alone is short beside the cost of
    // measuring. The median is then taken over 15 rows.
    const time = await busyMs(async () => {
      for (let column = 0; column < 16; column++) await moveTo(column, row);
    });
    rows.push(time / 16);
  }
  await page.context().close();
  return median(rows);
}

async function playbackRate(browser: Browser, enter: Enter): Promise<number> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await enter(page, 'capcut');
  await openStudio(page);
  const [, film] = await sampleFiles(page);
  await page.setInputFiles('#cc-file-input', film);
  const { answers } = answerDialogs(page);
  for (let clip = 0; clip < 3; clip++) {
    // The answers are queued before the clicks, so they are ready when a dialog asks for them.
    // Each round adds the film, a text and a filter.
    answers.push('Maligayang Pista!', '#ffff00', '90', '4');
    for (const name of ['Add film.webm to the timeline', 'Text', 'Filter'])
      await studioButton(page, name).click();
  }
  await studioButton(page, 'Play').click();
  // Playback draws in every frame of the display.
  const frames = await page.evaluate(async () => {
    let count = 0;
    // Each turn waits for one animation frame, so over four seconds 240 turns mean 60 frames a
    // second. A main thread that is kept busy gets fewer.
    for (const end = performance.now() + 4000; performance.now() < end; count++)
      await new Promise(requestAnimationFrame);
    return count;
  });
  await page.close();
  return frames / 4;
}

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  // Binds the platform, so that the measurements need only a page and a simulation.
  const enter: Enter = (page, simulation) => enterTopic(page, platform, simulation);
  return [
    ['kB for the heaviest studio', await heaviestStudio(browser, enter), 30, 20],
    ['ms for one move of a stroke in the pixel studio', await strokeMove(browser, enter), 8, 3],
    [
      '* frames a second in the video editor’s playback, with text and a filter',
      await playbackRate(browser, enter),
      30,
      60,
    ],
  ];
}
