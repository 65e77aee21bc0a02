/*
 * Runs the landing page's widgets: a pill that times a request to the API, a set of options with a
 * short confirmation, tabs and a menu drawer. `startLanding` attaches them to markup that must
 * already be in the document, and they share no variables. The probe goes on by itself after a
 * failure until one succeeds. A typed lesson code is stored and then carried to the portal in its
 * address.
 */
import { delay } from '../../core/delay';
import { writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { API_BASE_URL } from '../../core/settings';
import { withTimeout } from '../../core/with-timeout';
import { byId } from '../../ui/elements';

const PROBE_LIMIT_MS = 15_000;
const ASK_AGAIN_MS = 5000;
const RECORDED_MS = 1500;

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];

async function initLiveEdgePing(): Promise<void> {
  const pill = byId('ovr-live-edge-ping');
  const start = performance.now();
  try {
    // Past the browser's cache and without a body, so the time measured is that of a real round
    // trip.
    const probe = fetch(`${API_BASE_URL}/settings`, { method: 'HEAD', cache: 'no-store' });
    const { status } = await withTimeout(PROBE_LIMIT_MS, probe);
    // Any answer of the API counts, also a refusal. From 500 up, it comes from a server before the API.
    if (status >= 500) throw new Error('This is not the API');
    const ms = Math.round(performance.now() - start);
    pill.textContent = `● D1 Online (${ms}ms • Edge)`;
    pill.classList.replace('danger', 'ok');
    byId('ovr-hud-latency').textContent = `${ms} ms (Cloudflare Edge)`;
  } catch {
    pill.textContent = '● Offline';
    pill.classList.replace('ok', 'danger');
    // An API that was only slow is there all the same, and no event of the browser tells so.
    const isBack = new Promise(done => addEventListener('online', done, { once: true }));
    // Whichever comes first starts the next probe, so the wait after a failure is five seconds at
    // most. A success schedules nothing more.
    void Promise.race([isBack, delay(ASK_AGAIN_MS)]).then(initLiveEdgePing);
  }
}

function initSimulatorOptions(): void {
  const options = all('.ovr-sim-opt');
  const showStatus = (state: string) => {
    for (const text of all('#ovr-sim-status > *')) text.hidden = text.dataset.state !== state;
  };
  for (const option of options) {
    // The arrow keys click a radio button too.
    option.querySelector('input')!.addEventListener('click', () => {
      for (const other of options) other.classList.toggle('selected', other === option);
      showStatus('recorded');
      setTimeout(showStatus, RECORDED_MS, 'watching');
    });
  }
}

function initModalityTabs(): void {
  const tabs = all('.ovr-tab-btn');
  const choose = (chosen: HTMLElement) => {
    for (const tab of tabs) {
      tab.classList.toggle('active', tab === chosen);
      tab.setAttribute('aria-selected', String(tab === chosen));
      byId(`tab-panel-${tab.dataset.tab}`).classList.toggle('active', tab === chosen);
    }
  };
  tabs.forEach((tab, index) => {
    tab.addEventListener('click', () => choose(tab));
    tab.addEventListener('keydown', ({ key }) => {
      if (key !== 'ArrowLeft' && key !== 'ArrowRight') return;
      // Wraps at both ends. With three tabs, right from index 2 gives 3 % 3 = 0, and left from
      // index 0 gives -1, which `at` reads as the last.
      const next = tabs.at((index + (key === 'ArrowLeft' ? -1 : 1)) % tabs.length)!;
      next.focus();
      choose(next);
    });
  });
}

function initMobileNav(): void {
  const drawer = byId('mobileNavDrawer');
  const setOpen = (isOpen: boolean) => {
    // Without this, Escape with the drawer closed would clear a scroll lock that something else
    // has set on the body.
    if (drawer.classList.contains('active') === isOpen) return;
    drawer.classList.toggle('active', isOpen);
    byId('mobileMenuOverlay').classList.toggle('active', isOpen);
    document.body.style.overflow = isOpen ? 'hidden' : '';
  };
  byId('mobileMenuToggle').addEventListener('click', () => setOpen(true));
  for (const closer of all('#mobileNavClose, #mobileMenuOverlay, .mobile-nav-link')) {
    closer.addEventListener('click', () => setOpen(false));
  }
  document.addEventListener('keydown', ({ key }) => key === 'Escape' && setOpen(false));
}

export function startLanding(): void {
  void initLiveEdgePing();
  initSimulatorOptions();
  initModalityTabs();
  initMobileNav();
}

/** Takes the typed code to the portal, whose sign-in checks it. */
export function joinLesson(): void {
  const field = byId('ovr-quick-code-input') as HTMLInputElement;
  const code = field.value.trim().toUpperCase();
  // A field of spaces counts as empty too, since the code is trimmed first.
  if (!code) {
    field.focus();
    return;
  }
  writeKey('localStorage', KEYS.lastLessonCode, code);
  // Encoded, so that a typed "a&b" arrives whole as "A%26B" and doesn't start another parameter.
  location.assign(`./student-portal?page=student-portal&code=${encodeURIComponent(code)}`);
}

export function showHomeScreenInstructions(): void {
  alert(
    'On an iPhone or iPad, open this page in Safari, tap the Share button, then choose "Add to Home Screen".\n\nOn an Android phone, open it in Chrome, tap the menu (⋮), then choose "Add to Home screen" or "Install app".',
  );
}
