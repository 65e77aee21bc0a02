import { delay } from '../core/delay';
import { isStorageBlocked } from '../core/device/browser-storage';
import { isStoredPage } from '../core/device/stored-page';
import { watchAttempt } from './attempt';

const CONNECTED = 'Connected to Cloudflare D1 Database & Supabase Authentication';

const ASK_AGAIN_MS = 5000;

/** A server that was only slow is there all the same, and no event of the browser tells so. */
async function pagesServerAnswers(): Promise<void> {
  for (;;) {
    const signal = AbortSignal.timeout(2 * ASK_AGAIN_MS);
    // Requests of this kind go past the service worker.
    const reply = await fetch(location.pathname, { method: 'HEAD', cache: 'no-store', signal }).catch(
      () => null,
    );
    if (reply?.ok) return;
    await delay(ASK_AGAIN_MS);
  }
}

/** `ownText`: what a generator's page says of its work, which is never synced. */
export function initCloudSyncPill(ownText?: () => string): void {
  const host = document.querySelector('.navbar') ?? document.querySelector('header');
  if (!host || document.getElementById('ovr-cloud-sync-pill')) return;
  // The page warns of that itself.
  if (ownText && isStorageBlocked()) return;
  const pill = document.createElement('span');
  const label = pill.appendChild(document.createElement('span'));
  pill.id = 'ovr-cloud-sync-pill';
  pill.setAttribute('role', 'status');

  const show = (state: 'synced' | 'live' | 'offline', text: string) => {
    pill.className = `cloud-sync-pill no-print ${state}`;
    pill.title = state === 'offline' || ownText ? '' : CONNECTED;
    label.textContent = (state !== 'offline' && ownText?.()) || text;
  };
  const showOffline = () => show('offline', 'Offline Cache Mode');
  const showLive = () => show('live', 'D1 & Supabase Live');
  if (navigator.onLine && !isStoredPage()) show('synced', 'D1 & Supabase Synced');
  else {
    showOffline();
    if (navigator.onLine) void pagesServerAnswers().then(() => navigator.onLine && showLive());
  }
  addEventListener('online', showLive);
  addEventListener('offline', showOffline);
  // Her sign-in in another tab changes how long a teacher's work is kept.
  if (ownText)
    addEventListener('storage', () => {
      if (!pill.classList.contains('offline')) label.textContent = ownText();
    });

  watchAttempt(isOnScreen => pill.toggleAttribute('hidden', isOnScreen));
  // Before the last button of the bar, which stays in the corner.
  host.insertBefore(pill, host.querySelector(':scope > .btn:last-child'));
}
