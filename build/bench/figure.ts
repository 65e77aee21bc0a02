import type { Browser } from 'playwright-core';
import type { Platform } from '../../platform/start.ts';

export interface Figure {
  name: string;
  value: number;
  /** the limit that the design sets; none for a figure that is only there to compare with */
  must?: number;
  aim?: number;
}

/** What each file in `areas/` gets in its `measure`: a platform of its own with the sample class. */
export interface Bench {
  browser: Browser;
  platform: Platform;
}
