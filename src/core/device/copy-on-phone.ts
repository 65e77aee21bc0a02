import { readJson, readKey, removeKey, writeKey } from './browser-storage';
import { teacherOfTab } from './owners';
import { KEYS } from './storage-keys';
import { readStoredList, writeStoredList } from './stored-list';
import { nameInTab } from './tab-names';

/**
 * To save memory, a phone ends the whole browser, and Android empties the tabs' storage when it starts again. So a touch
 * device has a second copy of the unsaved work that a signed-in teacher's tab holds.
 */
interface Copy {
  tab: string;
  keptAt: number;
  work: unknown;
}

/** Nobody comes back to a tab that was closed, and certificates with their logos would soon fill the device. */
const KEPT_MS = 7 * 86_400_000;
const MOST_COPIES = 3;

const isFresh = ({ keptAt }: Copy) => Date.now() - keptAt < KEPT_MS;

const nameOfTab = () =>
  readKey('sessionStorage', KEYS.tab) ?? nameInTab(KEYS.tab, Math.random().toString(36).slice(2));

const isTouchDevice = () => navigator.maxTouchPoints > 0;

function readCopyOnPhone(key: string): unknown {
  if (!isTouchDevice()) return null;
  const name = nameOfTab();
  return readStoredList<Copy>(key).find(copy => copy.tab === name && isFresh(copy))?.work;
}

/** Without any work, the copy goes. */
export function keepCopyOnPhone(key: string, work: unknown): void {
  if (!isTouchDevice() || !teacherOfTab()) return;
  const tab = nameOfTab();
  const copies = readStoredList<Copy>(key);
  const others = copies.filter(copy => copy.tab !== tab && isFresh(copy));
  if (work) writeStoredList(key, [...others, { tab, keptAt: Date.now(), work }].slice(-MOST_COPIES));
  else if (others.length < copies.length) writeStoredList(key, others);
}

/**
 * The unsaved work that the tab holds. To be called before there is anything to keep: what the phone has noted of a tab's
 * history may be older than its last moment.
 */
export const readKeptWork = <Work>(key: string): Work | null =>
  (readJson('sessionStorage', key) ?? readCopyOnPhone(key) ?? null) as Work | null;

/** Without any work, what was kept goes. Answers whether it is as asked. */
export function keepWork(key: string, work: unknown): boolean {
  keepCopyOnPhone(key, work);
  if (work) return writeKey('sessionStorage', key, JSON.stringify(work));
  removeKey('sessionStorage', key);
  return true;
}
