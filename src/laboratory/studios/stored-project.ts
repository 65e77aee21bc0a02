import { placeOf } from '../../core/device/places';
import { messageOf } from '../../domain/basics/errors';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { StoredText } from './stored-text';

/** What a studio says about its one stored project. A failure's own text follows `refused` and `failed`. */
interface Messages {
  saved: string;
  loaded: string;
  missing: string;
  invalid?: string;
  refused?: string;
  failed?: string;
}

/** Where the projects stand whose edits Save has not stored yet. A reload or the bottom bar would cost them. */
const edited = new Set<string>();
askBeforeLeaving(() => edited.size > 0);

const REPLACED =
  'Another project is saved already, from an earlier visit or another tab. Replace it by what you see here? "Cancel" keeps it, and Load opens it.';
const UNSAVED = 'What you made here is not saved, and will be lost. Go on?';

/** Save and Load. */
export function storedProject<Project>(
  key: string,
  check: (stored: unknown) => Project | null,
  say: Messages,
) {
  const store = new StoredText(key);
  const setEdited = (isEdited: boolean) => {
    if (isEdited) edited.add(placeOf(key));
    else edited.delete(placeOf(key));
  };
  /** Before a template, another project or a slip of the thumb takes work that nothing else holds. */
  const mayReplace = (question = UNSAVED) => !edited.has(placeOf(key)) || confirm(question);
  return {
    /** True for each edit; false where a preset or template replaces them all. */
    setEdited,
    isEdited: () => edited.has(placeOf(key)),
    mayReplace,

    save(record: object): void {
      if (store.isUnseen() && !confirm(REPLACED)) return;
      let message = say.saved;
      try {
        store.write(JSON.stringify({ ...record, savedAt: new Date().toISOString() }));
        setEdited(false);
      } catch (error) {
        message = (say.refused ?? 'Could not save: ') + messageOf(error);
      }
      alert(message);
    },

    /** `assign` runs only for a project that has passed the check as a whole. */
    load(assign: (project: Project) => void): void {
      let project: Project | null = null;
      let problem: string | undefined;
      try {
        const text = store.read();
        if (text) project = check(JSON.parse(text));
        problem = text ? say.invalid : say.missing;
      } catch (error) {
        problem = (say.failed ?? 'Could not load: ') + messageOf(error);
      }
      if (project) {
        if (!mayReplace()) return;
        assign(project);
        setEdited(false);
      }
      alert(project ? say.loaded : problem);
    },
  };
}
