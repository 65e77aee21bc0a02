import { committed, openStore } from './deck-database';
import type { SavedPresentation } from './deck-store';

export interface WriteRequest {
  /** with a key of `pictures` in the place of each picture */
  record: SavedPresentation;
  /** null for a picture that the last request named too */
  pictures: Map<string, string | null>;
}

let held = new Map<string, string>();

const withPictures = (map: Record<number, string> = {}) =>
  Object.fromEntries(Object.entries(map).map(([position, key]) => [position, held.get(key)]));

self.onmessage = async ({ data: { record, pictures } }: MessageEvent<WriteRequest>) => {
  held = new Map([...pictures].map(([key, picture]) => [key, picture ?? held.get(key)!]));
  try {
    const store = await openStore('readwrite');
    store.put({
      ...record,
      slideImages: withPictures(record.slideImages),
      slideBackgrounds: withPictures(record.slideBackgrounds),
    });
    await committed(store);
    self.postMessage(true);
  } catch {
    self.postMessage(false);
  }
};
