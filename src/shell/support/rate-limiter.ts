/*
 * Counts requests in two sliding windows, a minute and a second, and refuses one that would go
 * beyond either. `isAllowed` both asks and counts, so call it once for each request; `fetch` does
 * so itself. Only requests that pass through here are counted.
 */
import { Logger } from './logger';

/**
 * A time exactly `ms` old is already out: a request at 0 no longer counts at 1000 in a window of
 * 1000.
 */
const within = (times: number[], ms: number) => times.filter(time => time > Date.now() - ms);

const config = { maxRequests: 100, windowMs: 60_000, burstLimit: 10, burstWindowMs: 1000 };

/** Refuses requests beyond a number in a minute and in a second. */
export const RateLimiter = {
  config,
  requests: [] as number[],
  burstRequests: [] as number[],

  init(changes: Partial<typeof config> = {}): void {
    // Changed in place, because the functions here and `RateLimiter.config` share this object.
    Object.assign(config, changes);
    setInterval(RateLimiter.cleanup, config.windowMs);
    Logger.info('RateLimiter initialized', config);
  },

  /** Answers whether one more request may go, and counts it when it may. */
  isAllowed(): boolean {
    RateLimiter.cleanup();
    if (RateLimiter.burstRequests.length >= config.burstLimit) {
      Logger.warn('Burst limit exceeded');
      return false;
    }
    if (RateLimiter.requests.length >= config.maxRequests) {
      Logger.warn('Rate limit exceeded');
      return false;
    }
    RateLimiter.requests.push(Date.now());
    RateLimiter.burstRequests.push(Date.now());
    return true;
  },

  cleanup(): void {
    RateLimiter.requests = within(RateLimiter.requests, config.windowMs);
    RateLimiter.burstRequests = within(RateLimiter.burstRequests, config.burstWindowMs);
  },

  getRemaining(): number {
    RateLimiter.cleanup();
    return config.maxRequests - RateLimiter.requests.length;
  },

  getResetTime: (): number =>
    RateLimiter.requests.length ? Math.min(...RateLimiter.requests) + config.windowMs : 0,

  reset(): void {
    RateLimiter.requests = [];
    RateLimiter.burstRequests = [];
    Logger.info('RateLimiter reset');
  },

  async fetch(url: string, options: RequestInit = {}): Promise<Response> {
    if (!RateLimiter.isAllowed()) {
      // The wait lasts until the oldest counted request leaves the long window: sent at 1,000,000
      // and asked at once, (1,060,000 - 1,000,000) / 1000 gives 60.
      const seconds = Math.ceil(Math.max(0, RateLimiter.getResetTime() - Date.now()) / 1000);
      throw new Error(`Rate limit exceeded. Please wait ${seconds} seconds before trying again.`);
    }
    try {
      return await fetch(url, options);
    } catch (error) {
      Logger.error('Fetch error:', error);
      throw error;
    }
  },
};
