import { delay } from '../../core/delay';
import { whenIdle } from '../../ui/when-idle';
import { showUpdateToast } from '../dock/update-notice';

const FIRST_CHECK_MS = 10_000;
const LONGEST_PAUSE_MS = 120_000;

/**
 * Whether this page is older than the one that the new release's worker has just stored. The two are of the same release
 * where the page was opened right after it.
 */
async function runsOldRelease(page: string): Promise<boolean> {
  const storedHtml = await (await caches.match(page))?.text();
  const entry = document.querySelector('head script[src]')?.getAttribute('src');
  return Boolean(entry && storedHtml && !storedHtml.includes(entry));
}

function announceUpdate(worker: ServiceWorker | null, page: string): void {
  worker?.addEventListener('statechange', async () => {
    // The very first worker is no update.
    if (worker.state !== 'installed' || !navigator.serviceWorker.controller) return;
    if (!(await runsOldRelease(page))) return;
    console.log('✨ [Ovrana 2.0] New update available - caching assets');
    showUpdateToast();
  });
}

async function register(page: string): Promise<ServiceWorkerRegistration | undefined> {
  try {
    const registration = await navigator.serviceWorker.register('./sw.js');
    console.log(`⚡ [Ovrana 2.0] Service Worker registered successfully (scope: ${registration.scope})`);
    registration.addEventListener('updatefound', () => announceUpdate(registration.installing, page));
    return registration;
  } catch (error) {
    console.warn('⚠️ [Ovrana 2.0] Service Worker registration skipped:', error);
  }
}

async function keepPage(page: string): Promise<void> {
  if (!(await register(page))) return;
  const { waiting, active } = await navigator.serviceWorker.ready;
  // A message would wake the old worker, and Chromium then leaves the new one waiting for minutes.
  (waiting ?? active)?.postMessage({ type: 'KEEP_PAGE', page });
}

/** A weak connection drops requests without ever going offline, so no event says when to try again. */
async function retryUntilStored(page: string): Promise<void> {
  for (let pause = FIRST_CHECK_MS; ; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
    await delay(pause);
    if (await caches.match(page)) return;
    // The worker of an older build can't store this build's page.
    void (await navigator.serviceWorker.getRegistration())?.update().catch(() => {});
    void keepPage(page);
  }
}

/** Has the service worker store this page and all that it needs, once the page has nothing else to do. */
export function keepPageOffline(page: string): void {
  const isSecure = location.protocol === 'https:' || location.hostname === 'localhost';
  if (!import.meta.env.PROD || !isSecure || !('serviceWorker' in navigator)) return;
  const keep = () => void keepPage(page);
  const start = () =>
    whenIdle(() => {
      keep();
      addEventListener('online', keep);
      navigator.serviceWorker.addEventListener('controllerchange', keep);
      // A browser that refuses storage has nothing to retry.
      retryUntilStored(page).catch(() => {});
    });
  if (document.readyState === 'complete') start();
  else addEventListener('load', start, { once: true });
}
