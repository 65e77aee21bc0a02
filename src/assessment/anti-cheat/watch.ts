import type { VIOLATION_TYPES } from './violation-types';

/** What a watcher needs of the monitor. It listens until the signal ends it. */
export interface Watch {
  signal: AbortSignal;
  record(type: keyof typeof VIOLATION_TYPES, details: string): void;
  /** the page is being left or reloaded: what hides now is no violation */
  isReloading(): boolean;
}

/** Switches of tab and window count only while the page stays and no "Connection Lost" hides the questions. */
export const countsAbsences = (watch: Watch): boolean =>
  !watch.signal.aborted && !watch.isReloading() && !document.querySelector('#connection-lost-overlay[open]');
