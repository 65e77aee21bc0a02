/*
 * Measures what each of five tools loads until it works, and then the export of forty certificates
 * as PDF. The loading is split in two: the files that the served markup names, and everything that
 * had arrived once the network was quiet. The export runs on an unslowed page, with logos of noise
 * so that the pictures stay large.
 */
import type { Browser, Page } from 'playwright-core';
import { slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';
import { measureExport } from '../memory.ts';

const TOOLS = ['certificate-maker', 'class-timer', 'group-generator', 'rubric-maker', 'quiz-generator'];

/** A tool works once the files named in its head have run. The shell is fetched after that. */
async function measureBytes(browser: Browser, url: string, tool: string): Promise<Figure[]> {
  const { page, receivedKb } = await slowPage(browser, { serviceWorkers: 'block' });
  // Fonts are refused, so neither figure includes them.
  await page.route(/\.woff2?$/, request => request.abort());
  const markup = await (await page.goto(`${url}/${tool}`, { waitUntil: 'networkidle' }))!.text();
  // Keeps the page itself and each resource whose path occurs in the markup. Files that scripts
  // ask for later are left out, unless the markup names them too. transferSize counts compressed
  // bytes with their headers.
  const bytes = await page.evaluate(
    head =>
      (performance.getEntries() as PerformanceResourceTiming[])
        .filter(
          ({ entryType, name }) =>
            entryType === 'navigation' || (entryType === 'resource' && head.includes(new URL(name).pathname)),
        )
        .reduce((sum, { transferSize }) => sum + transferSize, 0),
    markup,
  );
  const withShell = receivedKb();
  await page.context().close();
  return [
    [`kB until ${tool} can be used`, bytes / 1000, 54, 30],
    ['  with the shell that follows', withShell],
  ];
}

/** Forty certificates with two logos of half a megabyte each. */
async function makeClassSet(page: Page): Promise<void> {
  const noise = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 380, height: 380 });
    const pixels = new ImageData(380, 380);
    // PNG loses nothing and noise hardly shrinks, so the file stays near its raw size of 380 × 380
    // × 4 = 577,600 bytes.
    for (let at = 0; at < pixels.data.length; at++) pixels.data[at] = Math.random() * 256;
    canvas.getContext('2d')!.putImageData(pixels, 0, 0);
    // Only the part after the comma is base64; the data URL's prefix would spoil the decoding.
    return canvas.toDataURL().split(',')[1];
  });
  for (const slot of [0, 1]) {
    // Waiting must begin before the click, or the chooser could open unnoticed.
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.click(`[data-action="cmUploadLogo"][data-arg="${slot}"]`),
    ]);
    await chooser.setFiles({ name: 'logo.png', mimeType: 'image/png', buffer: Buffer.from(noise, 'base64') });
    // The first logo has to be in place before the second slot is clicked.
    await page.waitForSelector(`[data-key="logo_${slot}"]`);
  }
  for (let number = 1; number <= 40; number++) {
    // The first certificate is already there, so 39 pages are added for 40 names.
    if (number > 1) await page.click('[data-action="cmAddPage"]');
    await page.fill('#cm-name', `Student Number ${number}`);
  }
}

async function pdfExport(browser: Browser, url: string): Promise<Figure[]> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, serviceWorkers: 'block' });
  await page.goto(`${url}/certificate-maker`);
  await makeClassSet(page);

  const press = () => page.click('#cm-export-pdf');
  const { seconds, megabytes } = await measureExport(browser, page, press);
  return [
    ['seconds for 40 certificates as PDF', seconds, 30, 12],
    ["MB that this export adds to the page's memory", megabytes, 500, 250],
  ];
}

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  const figures: Figure[] = [];
  // One tool after another, since pages loading side by side would share the processor.
  for (const tool of TOOLS) figures.push(...(await measureBytes(browser, platform.url, tool)));
  return [...figures, ...(await pdfExport(browser, platform.url))];
}
