import { readJson, removeKey, writeKey } from '../../core/device/browser-storage';
import { rowsIn } from '../../domain/basics/wire';
import { type Id, sameId } from '../../domain/laboratory/records';
import { signedInTeacher } from '../state';

interface Editor {
  labCodeId: Id;
}

/**
 * While a teacher copies questions from another app, the phone may drop the page without asking. The returned function
 * takes what she had typed for these lab codes out of the tab's storage.
 */
export function outlastPage<Kept extends Editor>(
  key: string,
  unsaved: () => Kept[],
): (codes: Id[]) => Kept[] {
  const stored = () => rowsIn(readJson('sessionStorage', key)) as unknown as Kept[];
  const store = (editors: Kept[]) =>
    editors.length
      ? writeKey('sessionStorage', key, JSON.stringify(editors))
      : removeKey('sessionStorage', key);
  const take = (codes: Id[]): Kept[] => {
    const all = stored();
    const isWanted = ({ labCodeId }: Editor) => codes.some(id => sameId(id, labCodeId));
    store(all.filter(editor => !isWanted(editor)));
    return all.filter(isWanted);
  };
  let kept: Id[] = [];
  document.addEventListener('visibilitychange', () => {
    if (!signedInTeacher()) return;
    // The page has lived on, and knows better.
    take(kept);
    const editors = document.hidden ? unsaved() : [];
    kept = editors.map(({ labCodeId }) => labCodeId);
    take(kept);
    store([...stored(), ...editors]);
  });
  return take;
}
