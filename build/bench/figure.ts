import type { Browser } from 'playwright-core';
import type { Platform } from '../../platform/start.ts';

/** `must` is the limit that the design sets; a figure that is only there to compare with has none. */
export type Figure = [name: string, value: number, must?: number, aim?: number];

/** What each file in `areas/` gets in its `measure`: a platform of its own with the sample class. */
export interface Bench {
  browser: Browser;
  platform: Platform;
}
