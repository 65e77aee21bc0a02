/*
 * Equips a page with the shell pieces that its name calls for. The lists of names below decide who
 * gets which piece, and `startShell` goes through them in turn: a forwarding page stops after the
 * consent, while the others go on to the palette key, the click sounds, the guard against leaving
 * and the offline copy. The install banner is imported only on a device that may need it.
 */
import { readKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { howLongKept } from '../core/device/stored-list';
import { page, publish, publishLater } from '../core/page';
import { retryImport } from '../core/retry-import';
import { copyInLightColors } from '../ui/copy-in-light-colors';
import { preventAccidentalLeave } from './accidental-leave';
import { isAttemptOnScreen } from './attempt';
import { followTeacher, renewForNextTeacher } from './coming-back';
import { initMobileBottomNav } from './dock/bottom-nav';
import { initCookieConsent } from './dock/cookie-consent';
import { initGeneratorMobileTabs } from './mobile/generator-tabs';
import { initTouchAids } from './mobile/touch';
import { keepPageOffline } from './offline/register';
import { KeyboardShortcuts } from './shortcuts/keyboard-shortcuts';
import { initClickSounds } from './sounds';
import { initCloudSyncPill } from './sync-pill';

const MAIN_PAGES = ['index', 'student-portal', 'teacher-dashboard'];
const GENERATORS = ['lesson-exemplar', 'ppt-generator'];
/**
 * A function, so that `howLongKept` is asked when the note is wanted, not when the module loads.
 */
const savedNote = () => howLongKept() || 'Saved in this browser';
const WORK_NOTES: Record<string, () => string> = {
  'lesson-exemplar': savedNote,
  'ppt-generator': savedNote,
  'sivra-lesson-plan': () => 'Download to keep',
};
const LEGAL_PAGES = ['privacy', 'terms'];
const FORWARDING_PAGES = ['assessment', 'results'];

const WITH_TOUCH_AIDS = [...MAIN_PAGES, ...GENERATORS, ...LEGAL_PAGES, 'admin'];
const WITH_CONSENT = [...WITH_TOUCH_AIDS, ...FORWARDING_PAGES];
const WITH_PILL = [...MAIN_PAGES, ...GENERATORS, ...LEGAL_PAGES, 'sivra-lesson-plan'];

/** A failure leaves the page without a piece that it can do without. */
const loadQuietly = <T>(load: () => Promise<T>) => retryImport(load, { silent: true }).catch(() => undefined);

async function initIosPwaBanner(): Promise<void> {
  const isInstalled = 'standalone' in navigator && navigator.standalone === true;
  // The banner needs an iPhone, iPad or iPod by its user agent, and a page not already opened from
  // the home screen, where `standalone` is true.
  if (!/iphone|ipad|ipod/i.test(navigator.userAgent) || isInstalled) return;
  if (readKey('localStorage', KEYS.installBannerDismissed) === 'true') return;
  // A failed import gives undefined, and the banner is left out.
  (await loadQuietly(() => import('./dock/install-banner')))?.showInstallBanner();
}

function offerCommandPalette(): void {
  publishLater(
    () => import('./palette'),
    ['executeCommand', 'ovrOpenCommandPalette', 'toggleCommandPalette'],
  );
  const onKey = (event: KeyboardEvent) => {
    // Autofill sends key events without a key.
    if (!(event.ctrlKey || event.metaKey) || event.key?.toLowerCase() !== 'k') return;
    // Swallowed in an attempt too: the browser's own Ctrl+K takes the focus, which costs a violation.
    event.preventDefault();
    // Key repeat is ignored, or a held key would open and close the palette in turn.
    if (!event.repeat && !isAttemptOnScreen()) page.toggleCommandPalette();
  };
  // In the capture phase the window hears the key before a shell dialog stops it, so Ctrl+K also
  // closes the palette from within.
  addEventListener('keydown', onKey, { capture: true });
}

/** Puts on a page the pieces that go with its name. The page is stored for offline use after `networkIdle`. */
export function startShell(pageName: string, networkIdle: Promise<unknown> = Promise.resolve()): void {
  const isForwarding = FORWARDING_PAGES.includes(pageName);
  if (!isForwarding) initMobileBottomNav(pageName);
  if (WITH_CONSENT.includes(pageName)) initCookieConsent();
  // Consent is all that a forwarding page gets: `assessment` and `results` have neither the bottom
  // navigation nor the palette.
  if (isForwarding) return;

  if (!MAIN_PAGES.includes(pageName)) {
    renewForNextTeacher();
    followTeacher();
  }
  // Pages without an entry in `WORK_NOTES`, such as `index`, pass undefined for the note.
  if (WITH_PILL.includes(pageName)) initCloudSyncPill(WORK_NOTES[pageName]);
  if (WITH_TOUCH_AIDS.includes(pageName)) initTouchAids();
  if (GENERATORS.includes(pageName)) initGeneratorMobileTabs();
  if (MAIN_PAGES.includes(pageName)) {
    publish({ KeyboardShortcuts });
    KeyboardShortcuts.init();
  }
  preventAccidentalLeave();
  copyInLightColors();
  void initIosPwaBanner();
  offerCommandPalette();
  initClickSounds();
  void networkIdle.then(() => keepPageOffline(pageName));
  console.log('🚀 [Ovrana Online 2.0] Advanced UI Engine initialized.');
}
