import { tryToStore } from './stores';

/**
 * Names something for as long as the tab is open. Android empties the tab's store when it ends the browser, but not the
 * tab's history: from there the head script puts the name back.
 */
export function nameInTab(key: string, name: string): string {
  tryToStore('sessionStorage', key, name);
  // A worker has no history.
  globalThis.history?.replaceState({ ...history.state, [key]: name }, '');
  return name;
}
