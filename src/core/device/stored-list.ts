import { rowsIn } from '../../domain/basics/wire';
import { readJson, writeKey } from './browser-storage';
import { placeOf } from './places';
import { TEACHER_KEYS } from './teacher-keys';

/** The records saved under a key. Anything but a JSON list counts as empty, and the next write replaces it. */
export function readStoredList<Entry>(key: string): Entry[] {
  return rowsIn(readJson('localStorage', key)) as Entry[];
}

/** Answers whether the list is stored; after a refusal the earlier list is still there. */
export function writeStoredList(key: string, list: unknown[]): boolean {
  try {
    return writeKey('localStorage', key, JSON.stringify(list));
  } catch {
    // A reply can be nested too deeply to be written out again.
    return false;
  }
}

/**
 * Safari, and whatever else runs on an iPhone, deletes what a page has stored after seven days of use without a visit.
 * It spares what stands on the home screen.
 */
const isSafariTab = () =>
  /^(?!.*Chrome).*(Safari|iPhone)/.test(navigator.userAgent) &&
  !matchMedia('(display-mode: standalone)').matches;

/** What tools say of records that will not stay in this browser; else empty. */
export function howLongKept(): string {
  if (placeOf(TEACHER_KEYS.exemplars).includes('@guest-'))
    return 'Kept until you close this tab, unless you log in';
  return isSafariTab() ? 'Kept for 7 days after each visit' : '';
}

/** What a tool says when it has saved something. */
export const savedMessage = (text: string): string => (howLongKept() ? `${text} ${howLongKept()}.` : text);
