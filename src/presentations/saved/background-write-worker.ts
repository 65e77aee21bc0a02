import { committed, openStore } from './deck-database';
import type { SavedPresentation } from './deck-store';

/** A picture to hold, or a record to write that has a held picture's key in the place of each picture. */
export type WriteRequest = { key: string; picture: string } | { record: SavedPresentation };

let held = new Map<string, string>();

async function write(record: SavedPresentation): Promise<void> {
  const keys = [record.slideImages, record.slideBackgrounds].flatMap(map => Object.values(map ?? {}));
  held = new Map(keys.map(key => [key, held.get(key)!]));
  const withPictures = (map: Record<number, string> = {}) =>
    Object.fromEntries(Object.entries(map).map(([position, key]) => [position, held.get(key)]));
  const store = await openStore('readwrite');
  store.put({
    ...record,
    slideImages: withPictures(record.slideImages),
    slideBackgrounds: withPictures(record.slideBackgrounds),
  });
  await committed(store);
}

self.onmessage = ({ data }: MessageEvent<WriteRequest>) => {
  if ('key' in data) held.set(data.key, data.picture);
  else
    write(data.record).then(
      () => self.postMessage(true),
      () => self.postMessage(false),
    );
};
