import { openStore, putDeck } from './deck-database';
import { mapPictures, picturesIn, type SavedPresentation } from './saved-record';

/** `replaced`: another tab has written the record since it was opened. */
export type WriteResult = 'stored' | 'replaced' | 'failed';

/** A picture to hold, or a record to write that has a held picture's key in the place of each picture. */
export type WriteRequest =
  { key: string; picture: string } | { record: SavedPresentation; openedAt: number; database: string };

let held = new Map<string, string>();

async function write(record: SavedPresentation, openedAt: number, database: string): Promise<boolean> {
  held = new Map(picturesIn(record).map(key => [key, held.get(key)!]));
  const store = await openStore('readwrite', database);
  const withPictures = mapPictures(record, key => held.get(key)!);
  return putDeck(store, withPictures, openedAt);
}

self.onmessage = ({ data }: MessageEvent<WriteRequest>) => {
  if ('key' in data) held.set(data.key, data.picture);
  else
    write(data.record, data.openedAt, data.database).then(
      isStored => self.postMessage(isStored ? 'stored' : 'replaced'),
      () => self.postMessage('failed'),
    );
};
