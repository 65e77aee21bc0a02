import { readJson, removeKey, writeKey } from './browser-storage';
import { teacherOfTab } from './owners';
import { readStoredList, writeStoredList } from './stored-list';

/**
 * To save memory, a phone ends the whole browser, and Android empties the tabs' storage when it starts again. So a touch
 * device also stores what its signed-in teacher had in a hidden page. The page finds its copy by a name in the tab's
 * history, which comes back with the tab; another tab has another name.
 */
interface Copy {
  page: string;
  keptAt: number;
  work: unknown;
}

/** Nobody comes back to a tab that was closed, and certificates with their logos would soon fill the device. */
const KEPT_MS = 7 * 86_400_000;
const MOST_COPIES = 3;

const isFresh = ({ keptAt }: Copy) => Date.now() - keptAt < KEPT_MS;

let pageName = '';

function nameOfPage(): string {
  if (!pageName) {
    pageName = history.state?.pageName ?? Math.random().toString(36).slice(2);
    history.replaceState({ ...history.state, pageName }, '');
  }
  return pageName;
}

const isTouchDevice = () => navigator.maxTouchPoints > 0;

function readCopyOnPhone(key: string): unknown {
  if (!isTouchDevice()) return null;
  const name = nameOfPage();
  return readStoredList<Copy>(key).find(copy => copy.page === name && isFresh(copy))?.work;
}

/** Without any work, the copy goes. */
export function keepCopyOnPhone(key: string, work: unknown): void {
  if (!isTouchDevice() || !teacherOfTab()) return;
  const page = nameOfPage();
  const copies = readStoredList<Copy>(key);
  const others = copies.filter(copy => copy.page !== page && isFresh(copy));
  if (work) writeStoredList(key, [...others, { page, keptAt: Date.now(), work }].slice(-MOST_COPIES));
  else if (others.length < copies.length) writeStoredList(key, others);
}

/**
 * What this page, or the one before it in the tab, held when it was last hidden or left. To be called before there is
 * anything to keep: what the phone has noted of a tab's history may be older than its last moment.
 */
export const readKeptWork = <Work>(key: string): Work | null =>
  (readJson('sessionStorage', key) ?? readCopyOnPhone(key) ?? null) as Work | null;

/** Browsers call a page hidden, too, while they leave one that was in view. */
let isLeft = false;
addEventListener('pagehide', () => {
  isLeft = !document.hidden;
});
addEventListener('pageshow', () => {
  isLeft = false;
});

/** Without any work, what was kept goes. Answers whether it is as asked. */
export function keepWork(key: string, work: unknown): boolean {
  // A page that is left while in view is opened anew under another name, and finds the tab's copy.
  keepCopyOnPhone(key, document.hidden && !isLeft && work);
  if (work) return writeKey('sessionStorage', key, JSON.stringify(work));
  removeKey('sessionStorage', key);
  return true;
}
