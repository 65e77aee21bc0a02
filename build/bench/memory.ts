import { execFile } from 'node:child_process';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import type { Browser } from 'playwright-core';

/**
 * The MB that some work adds to the browser's processes at its peak. Canvases and blobs lie outside the script's
 * heap, so this asks the operating system.
 */
export async function peakMemory(browser: Browser, work: () => Promise<unknown>): Promise<number> {
  const devtools = await browser.newBrowserCDPSession();
  const { processInfo } = await devtools.send('SystemInfo.getProcessInfo');
  const ids = processInfo.map(({ id }) => id).join(',');
  const resident = async () => {
    const { stdout } = await promisify(execFile)('ps', ['-o', 'rss=', '-p', ids]);
    return stdout.split('\n').reduce((sum, kilobytes) => sum + Number(kilobytes), 0) / 1024;
  };
  const before = await resident();
  let peak = before;
  let isDone = false;
  const working = work().finally(() => {
    isDone = true;
  });
  const sample = async () => {
    while (!isDone) {
      peak = Math.max(peak, await resident());
      await wait(50);
    }
  };
  await Promise.all([working, sample()]);
  return peak - before;
}
