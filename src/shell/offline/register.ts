import { whenIdle } from '../../ui/when-idle';
import { showUpdateToast } from '../dock/update-notice';

function watchForUpdates(registration: ServiceWorkerRegistration): void {
  registration.addEventListener('updatefound', () => {
    const worker = registration.installing;
    worker?.addEventListener('statechange', () => {
      // The very first worker is no update.
      if (worker.state !== 'installed' || !navigator.serviceWorker.controller) return;
      console.log('✨ [Ovrana 2.0] New update available - caching assets');
      showUpdateToast();
    });
  });
}

async function keepPage(page: string): Promise<void> {
  const { active } = await navigator.serviceWorker.ready;
  active?.postMessage({ type: 'KEEP_PAGE', page });
}

async function register(page: string): Promise<void> {
  try {
    const registration = await navigator.serviceWorker.register('./sw.js');
    console.log(`⚡ [Ovrana 2.0] Service Worker registered successfully (scope: ${registration.scope})`);
    watchForUpdates(registration);
  } catch (error) {
    console.warn('⚠️ [Ovrana 2.0] Service Worker registration skipped:', error);
    addEventListener('online', () => register(page), { once: true });
  }
}

/** Has the service worker store this page and all that it needs, once the page has nothing else to do. */
export function keepPageOffline(page: string): void {
  const isSecure = location.protocol === 'https:' || location.hostname === 'localhost';
  if (!import.meta.env.PROD || !isSecure || !('serviceWorker' in navigator)) return;
  const keep = () => void keepPage(page);
  const start = () =>
    whenIdle(() => {
      void register(page).then(keep);
      addEventListener('online', keep);
      navigator.serviceWorker.addEventListener('controllerchange', keep);
    });
  if (document.readyState === 'complete') start();
  else addEventListener('load', start, { once: true });
}
