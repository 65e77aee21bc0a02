import { committed, openStore } from './deck-database';
import { mapPictures, picturesIn, type SavedPresentation } from './saved-record';

/** A picture to hold, or a record to write that has a held picture's key in the place of each picture. */
export type WriteRequest = { key: string; picture: string } | { record: SavedPresentation };

let held = new Map<string, string>();

async function write(record: SavedPresentation): Promise<void> {
  held = new Map(picturesIn(record).map(key => [key, held.get(key)!]));
  const store = await openStore('readwrite');
  store.put(mapPictures(record, key => held.get(key)!));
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
