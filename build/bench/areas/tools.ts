import { execFileSync } from 'node:child_process';
import type { Browser, Page } from 'playwright-core';
import { slowPage } from '../browser.ts';
import type { Bench, Figure } from '../figure.ts';

/** Each tool's page, and an action that is there once the tool can be used. */
const TOOLS = {
  'certificate-maker': 'cmAddPage',
  'class-timer': 'ctStart',
  'group-generator': 'ggGenerate',
  'rubric-maker': 'rmGenerate',
  'quiz-generator': 'qgGenerate',
};

async function kilobytesUntilUsable(browser: Browser, address: string, action: string): Promise<number> {
  const { page, received } = await slowPage(browser, { serviceWorkers: 'block' });
  await page.route(/\.woff2?$/, request => request.abort());
  await page.goto(address);
  await page.waitForFunction(`'${action}' in window`);
  const kilobytes = received();
  await page.context().close();
  return kilobytes;
}

/** Forty certificates with two logos of half a megabyte each. */
async function makeClassSet(page: Page): Promise<void> {
  const noise = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 380, height: 380 });
    const pixels = new ImageData(380, 380);
    for (let at = 0; at < pixels.data.length; at++) pixels.data[at] = Math.random() * 256;
    canvas.getContext('2d')!.putImageData(pixels, 0, 0);
    return canvas.toDataURL().split(',')[1];
  });
  for (const slot of [0, 1]) {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.click(`[data-action="cmUploadLogo"][data-arg="${slot}"]`),
    ]);
    await chooser.setFiles({ name: 'logo.png', mimeType: 'image/png', buffer: Buffer.from(noise, 'base64') });
    await page.waitForSelector(`[data-key="logo_${slot}"]`);
  }
  for (let number = 1; number <= 40; number++) {
    if (number > 1) await page.click('[data-action="cmAddPage"]');
    await page.fill('#cm-name', `Student Number ${number}`);
  }
}

/** Answers a function that reads the resident memory of the browser's page processes, in MB. */
async function memoryGauge(browser: Browser): Promise<() => number> {
  const { processInfo } = await (await browser.newBrowserCDPSession()).send('SystemInfo.getProcessInfo');
  const ids = processInfo.filter(({ type }) => type === 'renderer').map(({ id }) => id);
  return () =>
    execFileSync('ps', ['-o', 'rss=', '-p', ids.join()], { encoding: 'utf8' })
      .split('\n')
      .reduce((sum, kilobytes) => sum + Number(kilobytes) / 1000, 0);
}

async function measureExport(browser: Browser, url: string): Promise<Figure[]> {
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, serviceWorkers: 'block' });
  await page.goto(`${url}/certificate-maker`);
  await makeClassSet(page);

  const memory = await memoryGauge(browser);
  const before = memory();
  let peak = before;
  const watch = setInterval(() => {
    peak = Math.max(peak, memory());
  }, 200);
  const start = performance.now();
  try {
    await Promise.all([page.waitForEvent('download', { timeout: 120_000 }), page.click('#cm-export-pdf')]);
  } finally {
    clearInterval(watch);
  }
  return [
    {
      name: 'seconds for 40 certificates as PDF',
      value: (performance.now() - start) / 1000,
      must: 30,
      aim: 12,
    },
    { name: "MB that this export adds to the page's memory", value: peak - before, must: 500, aim: 250 },
  ];
}

export async function measure({ browser, platform }: Bench): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const [tool, action] of Object.entries(TOOLS)) {
    const value = await kilobytesUntilUsable(browser, `${platform.url}/${tool}`, action);
    figures.push({ name: `kB until ${tool} can be used`, value, must: 50, aim: 30 });
  }
  return [...figures, ...(await measureExport(browser, platform.url))];
}
