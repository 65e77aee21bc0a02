/*
 * Stamps addresses with content hashes, empties the browser's caches and notes which release the
 * device last ran. `CacheBuster` offers these steps one by one, while `noteRelease` clears up in
 * one go when the stored version differs. The two keep separate records, under `KEYS.release` and
 * `KEYS.appVersion`.
 */
import { readKey, removeKey, writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { APP_RELEASE, APP_VERSION } from '../../core/settings';
import { generateHash } from '../../domain/basics/seeded-random';
import { PAGE_CACHE } from '../../domain/offline';
import { Logger } from './logger';

async function dropCaches(isOld: (name: string) => boolean): Promise<void> {
  // Browsers offer `caches` only in a secure context; elsewhere there is nothing to drop.
  if (!('caches' in window)) return;
  const names = await caches.keys();
  await Promise.all(names.filter(isOld).map(name => caches.delete(name)));
}

export const CacheBuster = {
  version: APP_RELEASE,

  generateHash,

  async generateFileHash(path: string): Promise<string> {
    try {
      return generateHash(await (await fetch(path)).text());
    } catch (error) {
      Logger.error('Failed to generate file hash:', error);
      // Where the request fails, the release takes the place of the hash, so that the caller still
      // gets a stamp.
      return CacheBuster.version;
    }
  },

  /** Stamps the page's own scripts and styles with what they hold. */
  async updateCacheBusting(): Promise<void> {
    const files: [selector: string, attribute: string][] = [
      ['script[src]', 'src'],
      ['link[rel="stylesheet"]', 'href'],
    ];
    for (const [selector, attribute] of files) {
      for (const element of document.querySelectorAll(selector)) {
        const address = element.getAttribute(attribute);
        if (!address || address.includes('http') || address.includes('//')) continue;
        const hash = await CacheBuster.generateFileHash(address);
        // With a hash of 12, `app.css` becomes `app.css?v=12`, and `app.css?x=1` becomes
        // `app.css?x=1&v=12`.
        element.setAttribute(attribute, `${address}${address.includes('?') ? '&' : '?'}v=${hash}`);
      }
    }
    Logger.info('Cache busting updated with content hashes');
  },

  checkVersion(): void {
    const last = readKey('localStorage', KEYS.release);
    // The change is only logged, and no cache is dropped here. A first visit has no stored release
    // and logs nothing.
    if (last && last !== CacheBuster.version) {
      const note = '— cache busted via URL params, no reload needed';
      Logger.info('Version updated from', last, 'to', CacheBuster.version, note);
    }
    writeKey('localStorage', KEYS.release, CacheBuster.version);
  },

  async clearCaches(): Promise<void> {
    try {
      await dropCaches(() => true);
      Logger.info('All caches cleared');
    } catch (error) {
      Logger.error('Failed to clear caches:', error);
    }
  },
};

/** A new release leaves nothing of the old ones on the device. */
export function noteRelease(): void {
  // A device without a stored version goes on as well, since nothing stored differs from any
  // version.
  if (readKey('localStorage', KEYS.appVersion) === APP_VERSION) return;
  writeKey('localStorage', KEYS.appVersion, APP_VERSION);
  removeKey('localStorage', KEYS.cachedData);
  // `PAGE_CACHE` is spared here, unlike in `clearCaches`, which drops every cache.
  dropCaches(name => name !== PAGE_CACHE).catch(error => Logger.warn('Old caches stay', error));
}
