import { keepWork, readKeptWork } from '../core/device/copy-on-phone';
import { rowsIn } from '../domain/basics/wire';
import { type Id, sameId } from '../domain/laboratory/records';
import { signedInTeacher } from './state';

interface Draft {
  labCodeId: Id;
}

/**
 * While a teacher copies questions from another app, or looks at a student's link, the phone may drop the page without
 * asking. The returned function takes what she had typed for these lab codes out of the tab's storage.
 */
export function keepDraftsWhileHidden<Kept extends Draft>(
  key: string,
  unsaved: () => Kept[],
): (codes: Id[]) => Kept[] {
  const stored = () => rowsIn(readKeptWork(key)) as unknown as Kept[];
  const store = (drafts: Kept[]) => keepWork(key, drafts.length > 0 && drafts);
  const take = (codes: Id[]): Kept[] => {
    const all = stored();
    const isWanted = ({ labCodeId }: Draft) => codes.some(id => sameId(id, labCodeId));
    store(all.filter(draft => !isWanted(draft)));
    return all.filter(isWanted);
  };
  let codesStoredHere: Id[] = [];
  document.addEventListener('visibilitychange', () => {
    if (!signedInTeacher()) return;
    const drafts = document.hidden ? unsaved() : [];
    const codes = drafts.map(({ labCodeId }) => labCodeId);
    // What this page stored when it was last hidden is out of date: the teacher has gone on in it since.
    take([...codesStoredHere, ...codes]);
    store([...stored(), ...drafts]);
    codesStoredHere = codes;
  });
  return take;
}
