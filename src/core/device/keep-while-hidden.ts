import { readJson, removeKey, writeKey } from './browser-storage';
import { keepCopyOnPhone, readCopyOnPhone } from './copy-on-phone';
import { isTeacherGone } from './owners';

/**
 * Phones drop hidden pages without asking, and iPhones and iPads leave any page so. Answers the work that this page held
 * when that happened. Where the browser can ask, a page that is left begins anew.
 */
export function keepWhileHidden<Work>(key: string, work: () => Work | false): Work | null {
  const readKept = () => (readJson('sessionStorage', key) ?? readCopyOnPhone(key) ?? null) as Work | null;
  const kept = readKept();
  let mayAsk = false;
  let isLeaving = false;
  /** Else it is what a teacher had here who has logged out in another tab, and it waits for her. */
  let isOfThisPage = kept !== null;
  const keep = (isGoing = document.hidden) => {
    if (isLeaving) return;
    const held = (isGoing || isTeacherGone()) && work();
    if (held) {
      writeKey('sessionStorage', key, JSON.stringify(held));
      // One that is left while in view is opened anew under another name, and finds the tab's copy.
      if (document.hidden) keepCopyOnPhone(key, held);
    } else if (isOfThisPage) {
      removeKey('sessionStorage', key);
      keepCopyOnPhone(key);
    }
    isOfThisPage = Boolean(held);
  };
  if (!document.hidden) keep();
  document.addEventListener('visibilitychange', () => keep());
  // The logout has loaded this page anew for nobody. Its teacher's work is there once she comes back.
  const bringBack = () => {
    if (!document.hidden && !isOfThisPage && !work() && readKept()) location.reload();
  };
  // The shell listens later, and sees only then who has signed in meanwhile.
  addEventListener('focus', () => setTimeout(bringBack));
  addEventListener('beforeunload', ({ isTrusted }) => {
    // The sign-out sends one too, in any browser.
    mayAsk ||= isTrusted;
  });
  addEventListener('pagehide', () => {
    // The logout also ends a page that is in view, in a window beside the other one.
    if (!mayAsk || isTeacherGone()) keep(true);
    isLeaving = true;
  });
  addEventListener('pageshow', () => {
    isLeaving = false;
    keep();
  });
  return kept;
}
