/*
 * Measures the presentation generator: the kilobytes until it can be used, the export of a deck of
 * 25 pictured slides, and the work of typing in that deck. The deck is made by the page's own
 * functions from answers that are faked on its routes. Order matters: bytes are read while the
 * network is still watched, the deck is made and exported at full speed, and the processor is
 * slowed again for the typing.
 */
import type { Page } from 'playwright-core';
import { sampleDeck } from '../../../src/testing/sample-deck.ts';
import { median, slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';
import { measureExport } from '../memory.ts';

const SLIDES = 25;

/** 1024 × 768 pixels of noise: about a megabyte, like a detailed picture from the image service. */
const noise = (page: Page): Promise<string> =>
  page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1024, height: 768 });
    const pixels = new ImageData(1024, 768);
    // Every fourth byte is a pixel's opacity and is kept at 255, since JPEG has no transparency
    // and would mix the noise with black. The other three are random, which leaves little to
    // compress.
    for (let at = 0; at < pixels.data.length; at++)
      pixels.data[at] = at % 4 === 3 ? 255 : Math.random() * 256;
    canvas.getContext('2d')!.putImageData(pixels, 0, 0);
    return canvas.toDataURL('image/jpeg', 0.97);
  });

async function makeDeck(page: Page): Promise<void> {
  const deck = sampleDeck();
  const pictured = deck.slides.filter(slide => !slide.answer);
  // Goes round the slides that are not answers until there are 25. With 6 of them, position 24
  // would take the first again, as 24 % 6 is 0.
  const slides = Array.from({ length: SLIDES }, (_, position) => pictured[position % pictured.length]);
  await page.route('**/api/ppt-generate', route =>
    route.fulfill({ json: { success: true, presentation: { ...deck, slides } } }),
  );
  // Draws new noise for each request, so that no two slides share a picture.
  await page.route('**/api/ppt-image', async route =>
    route.fulfill({ json: { success: true, imageBase64: await noise(page) } }),
  );
  await page.fill('#ppt-manual-text', deck.topic);
  await page.selectOption('#ppt-session-select', 'Session 1');
  await page.check('#ppt-image-provider-workers');
  // Runs as a string because these functions are globals of the page. Each starts when the one
  // before has finished, and Playwright waits for the last.
  await page.evaluate(
    'pptGeneratePresentation().then(pptGenerateAllImages).then(pptUpdateSavedPresentation)',
  );
  await page.getByText(`${SLIDES} images`).first().waitFor();
}

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  const { page, devtools, receivedKb, busyMs } = await slowPage(browser, { serviceWorkers: 'block' });
  const slowDown = (rate: number) => devtools.send('Emulation.setCPUThrottlingRate', { rate });
  await page.goto(`${platform.url}/ppt-generator`);
  await page.waitForSelector('.ppt-template-card');
  // Must be read before Network.disable, after which no more loading events arrive and the count
  // stands still.
  const kilobytes = receivedKb();

  await slowDown(1);
  await devtools.send('Network.disable');
  await makeDeck(page);
  const write = () => page.evaluate('pptGeneratePPTX()');
  const { seconds, megabytes } = await measureExport(browser, page, write);

  await page.click('#ppt-edit-mode-btn');
  await page.getByLabel('Point 1 of slide 12').click();
  // Work behind a progress bar that still shows would be counted with the first keys.
  await page.locator('#ppt-progress-bar-container').waitFor({ state: 'hidden' });
  await slowDown(4);
  const keys: number[] = [];
  for (const key of 'tubigatulanulap') {
    // The 80 ms let work that follows the key fall into its own measurement. Waiting adds nothing
    // by itself, because busyMs counts the main thread's tasks and not the clock.
    keys.push(await busyMs(() => page.keyboard.press(key).then(() => page.waitForTimeout(80))));
  }
  // Starts right after the last key, so the save that the typing has set off falls within these
  // two seconds.
  const save = await busyMs(() => page.waitForTimeout(2000));

  return [
    ['kB until ppt-generator can be used', kilobytes, 101, 60],
    ['ms for one key typed in a deck of 25 slides with 25 pictures', median(keys), 55, 10],
    ['ms, in 25 steps, for the first auto-save to hand the pictures to its worker', save],
    ['seconds to write that deck as PPTX', seconds, 4, 2],
    ["MB that this export adds to the page's memory", megabytes, 500, 250],
  ];
}
