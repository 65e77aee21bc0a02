import { type Browser, type BrowserContextOptions, chromium } from 'playwright-core';
import { chromium as installed } from '../chromium.ts';

/** A cheap phone on a weak line: 150 ms, 1.6 Mbit/s down, 750 kbit/s up, a processor slowed four times. */
const LINE = { offline: false, latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 750e3 / 8 };
export const SLOWER = 4;

export const launch = (): Promise<Browser> => chromium.launch({ executablePath: installed() });

export async function slowPage(browser: Browser, options: BrowserContextOptions = {}) {
  const context = await browser.newContext({ viewport: { width: 360, height: 740 }, ...options });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Network.enable');
  await devtools.send('Network.emulateNetworkConditions', LINE);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  await devtools.send('Performance.enable');

  let bytes = 0;
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
  });
  const taskTime = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  return {
    page,
    devtools,
    /** kilobytes that came over the wire so far, headers included */
    receivedKb: () => bytes / 1000,
    /** how long the main thread is busy with the work, in ms */
    async busyMs(work: () => Promise<unknown>) {
      const before = await taskTime();
      await work();
      return (await taskTime()) - before;
    },
  };
}

export type SlowPage = Awaited<ReturnType<typeof slowPage>>;

export const median = (values: number[]): number => values.sort((a, b) => a - b)[values.length >> 1];
