/*
 * Passes the visitor's stored cookie choice on to `__ovrConsent`, or asks for one with a banner in
 * the dock. A click on one of its buttons stores the choice, passes it on and removes the banner,
 * so the next page finds the choice and does not ask.
 */
import { readJson, writeKey } from '../../core/device/browser-storage';
import { KEYS } from '../../core/device/storage-keys';
import { elementOf } from '../markup';
import markup from './cookie-consent.html?markup';
import { addToDock, removeFromDock } from './dock';

/** Raising it asks every visitor again. */
const CONSENT_VERSION = 'v2';

interface CookieConsent {
  accepted: boolean;
  version: string;
  timestamp: number;
}

function getConsent(): CookieConsent | null {
  const stored = readJson<CookieConsent>('localStorage', KEYS.cookieConsent);
  // A choice made under another version counts as none: with `v1` stored, the banner comes again.
  return stored?.version === CONSENT_VERSION ? stored : null;
}

function saveConsent(accepted: boolean): void {
  const consent: CookieConsent = { accepted, version: CONSENT_VERSION, timestamp: Date.now() };
  writeKey('localStorage', KEYS.cookieConsent, JSON.stringify(consent));
}

function createBanner(): void {
  const banner = elementOf(markup);
  for (const button of banner.querySelectorAll('button')) {
    button.addEventListener('click', () => {
      // A button with any other id refuses.
      const accepted = button.id === 'cookie-accept';
      saveConsent(accepted);
      window.__ovrConsent?.('update', accepted);
      removeFromDock(banner);
    });
  }
  addToDock(banner);
}

/** The head script has already told the analytics queue that everything is denied. */
export function initCookieConsent(): void {
  const consent = getConsent();
  // Storage may hold something other than a boolean, and only a real `true` may grant consent.
  if (consent) window.__ovrConsent?.('update', consent.accepted === true);
  else createBanner();
}
