import { keepCopyOnPhone, keepWork, readKeptWork } from './copy-on-phone';
import { isTeacherGone } from './owners';
import { placeOf } from './places';
import { removeText } from './stores';

const keepers: (() => void)[] = [];

/** For what has come into the page since it was hidden, such as a reply that took its time. */
export const keepAgain = (): void => {
  for (const keep of keepers) keep();
};

/**
 * A logout in another tab has loaded this page anew for nobody. Once its teacher has signed in again there and comes back,
 * `restore` gives her what she had here.
 */
export function restoreAfterSignIn(key: string, restore: () => void): void {
  const place = placeOf(key);
  let hasLooked = false;
  const look = () => {
    if (hasLooked || document.hidden || placeOf(key) === place) return;
    // What is kept from now on is this page's own.
    hasLooked = true;
    if (readKeptWork(key)) restore();
  };
  // The shell listens later, and sees only then who has signed in meanwhile.
  const onReturn = () => setTimeout(look);
  // Chromium often sends the focus while the page still counts as hidden.
  addEventListener('focus', onReturn);
  document.addEventListener('visibilitychange', onReturn);
}

/**
 * Phones drop hidden pages without asking, and iPhones and iPads leave any page so. Answers the work that this page held
 * when that happened. Where the browser can ask, a page that is left begins anew.
 */
export function keepWhileHidden<Work>(key: string, work: () => Work | false): Work | null {
  const kept = readKeptWork<Work>(key);
  let mayAsk = false;
  let isLeaving = false;
  /**
   * Where this page's work is kept; a browser's first sign-in moves the place. Else what is kept is what a teacher had here
   * who has logged out in another tab, and it waits for her.
   */
  let keptAt = kept ? placeOf(key) : '';
  const keep = (isGoing = document.hidden) => {
    if (isLeaving) return;
    const held = (isGoing || isTeacherGone()) && work();
    if (held) keepWork(key, held);
    else if (keptAt) {
      removeText('sessionStorage', keptAt);
      keepCopyOnPhone(key, null);
    }
    keptAt = held ? placeOf(key) : '';
  };
  keepers.push(() => keep());
  if (!document.hidden) keep();
  document.addEventListener('visibilitychange', () => keep());
  restoreAfterSignIn(key, () => {
    // The browser asks what becomes of a guest's. An iPhone doesn't, and would put the guest's over hers.
    mayAsk = true;
    location.reload();
  });
  addEventListener('beforeunload', ({ isTrusted }) => {
    // The sign-out sends one too, in any browser. And none asks before somebody has touched the page.
    mayAsk ||= isTrusted && navigator.userActivation.hasBeenActive;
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
