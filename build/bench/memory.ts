import { execFile } from 'node:child_process';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import type { Browser, Page } from 'playwright-core';

/**
 * Presses what makes a file. Answers the file, the seconds until it is there, and the MB that making it adds to the
 * browser's processes at its peak. Canvases and blobs lie outside the script's heap, so this asks the operating system.
 */
export async function measureExport(browser: Browser, page: Page, press: () => Promise<unknown>) {
  const devtools = await browser.newBrowserCDPSession();
  const { processInfo } = await devtools.send('SystemInfo.getProcessInfo');
  const ids = processInfo.map(({ id }) => id).join(',');
  const resident = async () => {
    const { stdout } = await promisify(execFile)('ps', ['-o', 'rss=', '-p', ids]);
    return stdout.split('\n').reduce((sum, kilobytes) => sum + Number(kilobytes), 0) / 1024;
  };
  const before = await resident();
  let peak = before;
  let seconds = 0;
  const start = performance.now();
  const making = Promise.all([page.waitForEvent('download', { timeout: 120_000 }), press()]).finally(() => {
    seconds = (performance.now() - start) / 1000;
  });
  const sample = async () => {
    while (!seconds) {
      peak = Math.max(peak, await resident());
      await wait(50);
    }
  };
  const [[file]] = await Promise.all([making, sample()]);
  return { file, seconds, megabytes: peak - before };
}
