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
 * Phones drop hidden pages without asking, and iPhones and iPads leave any page so. Answers the work that this page held
 * when that happened. Where the browser can ask, a page that is left begins anew.
 */
export function keepWhileHidden<Work>(key: string, work: () => Work | false): Work | null {
  const place = placeOf(key);
  const kept = readKeptWork<Work>(key);
  let mayAsk = false;
  let isLeaving = false;
  /**
   * Where this page's work is kept; a browser's first sign-in moves the place. Else what is kept is what a teacher had here
   * who has logged out in another tab, and it waits for her.
   */
  let keptAt = kept ? place : '';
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
  // The logout has loaded this page anew for nobody. Its teacher's work is there once she comes back, and the browser asks
  // what becomes of a guest's.
  const bringBack = () => {
    const isAnothers = placeOf(key) !== place || !work();
    if (document.hidden || keptAt || !isAnothers || !readKeptWork(key)) return;
    // An iPhone doesn't ask, and would put the guest's over hers. Whoever stays is asked once.
    mayAsk = true;
    removeEventListener('focus', onFocus);
    location.reload();
  };
  // The shell listens later, and sees only then who has signed in meanwhile.
  const onFocus = () => setTimeout(bringBack);
  addEventListener('focus', onFocus);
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
