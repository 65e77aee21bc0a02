/*
 * Publishes the support tools on the shared page object, extends the page's type to match, and
 * starts those that need starting.
 */
import { publish } from '../../core/page';
import { createSeededPRNG, hashStringSeed, seededShuffle } from '../../domain/basics/seeded-random';
import { updateElementText } from '../../ui/elements';
import * as pageUpdates from '../../ui/page-updates';
import { CacheBuster, noteRelease } from './cache-buster';
import * as diagnostics from './diagnostics';
import { Logger, prefixConsole } from './logger';
import { RateLimiter } from './rate-limiter';
import { StateManager } from './state-manager';

/** What support staff and developers find on the page. No screen needs any of it. */
const tools = {
  ...diagnostics,
  ...pageUpdates,
  updateElementText,
  hashStringSeed,
  createSeededPRNG,
  seededShuffle,
  Logger,
  CacheBuster,
  RateLimiter,
  StateManager,
};

/**
 * Derived from the object, so a tool added above is typed on the page as well.
 */
type Tools = typeof tools;
declare module '../../core/page' {
  interface PageOperations extends Tools {}
}

// Goes first, so that in development what the calls below log already carries its level.
prefixConsole();
publish(tools);
noteRelease();
CacheBuster.checkVersion();
RateLimiter.init();
StateManager.init();
