export type StoreName = 'localStorage' | 'sessionStorage';

/**
 * Stands in for the stores of a browser that blocks site data, until the page is left, and holds what a full one has
 * no room for.
 */
const inMemory = { localStorage: new Map<string, string>(), sessionStorage: new Map<string, string>() };

/** Null where site data is blocked. Naming the store is what throws then, so callers pass its name only. */
function openStore(name: StoreName): Storage | null {
  try {
    return window[name];
  } catch {
    return null;
  }
}

/** True where nothing that the page writes outlasts it. */
export const isStorageBlocked = (): boolean => !openStore('localStorage');

export function readText(name: StoreName, key: string): string | null {
  try {
    return openStore(name)?.getItem(key) ?? inMemory[name].get(key) ?? null;
  } catch {
    return null;
  }
}

/** Throws what the browser says where the text can't be stored. */
export function storeText(name: StoreName, key: string, text: string): void {
  const store = openStore(name);
  if (!store) {
    inMemory[name].set(key, text);
    throw new Error('This browser blocks site data. It is kept until you close the page.');
  }
  store.setItem(key, text);
  inMemory[name].delete(key);
}

/** Answers whether the text is stored: what is only in memory is not. */
export function tryToStore(name: StoreName, key: string, text: string): boolean {
  try {
    storeText(name, key, text);
    return true;
  } catch {
    return false;
  }
}

/** For a text that lies elsewhere on the device: this page reads it as if the full store had taken it. */
export function holdKey(key: string, text: string): void {
  inMemory.localStorage.set(key, text);
}

export function removeText(name: StoreName, key: string): void {
  inMemory[name].delete(key);
  try {
    openStore(name)?.removeItem(key);
  } catch {}
}

export function keysOf(name: StoreName): string[] {
  try {
    return [...new Set([...Object.keys(openStore(name) ?? {}), ...inMemory[name].keys()])];
  } catch {
    return [];
  }
}
