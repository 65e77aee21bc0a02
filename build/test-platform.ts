import { type Platform, startPlatform } from '../platform/start.ts';

let platform: Platform;

/** The tests of screens talk to the real platform, under the address of their own page. */
export async function setup(): Promise<void> {
  const port = Number(process.env.OVRANA_TEST_PORT);
  platform = await startPlatform({ port, empty: true, test: true, pages: 'none' });
}

export const teardown = (): Promise<void> => platform.close();
