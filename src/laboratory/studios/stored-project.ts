import { readJson, readKey, writeKeyOrThrow } from '../../core/device/browser-storage';
import { placeOf } from '../../core/device/places';
import { messageOf } from '../../domain/basics/errors';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { dropUnsaved, keepUnsaved, readUnsaved } from '../unsaved-copy';

/** What a student makes in a studio. `assign` runs only for a project that has passed the check as a whole. */
interface Work<Project> {
  record(): object;
  check(stored: unknown): Project | null;
  assign(project: Project): void;
}

/** With Save and Load, and what they say. An error's own text follows `refused` and `failed`. */
interface SavedWork<Project> extends Work<Project> {
  saved: string;
  loaded: string;
  missing: string;
  invalid?: string;
  refused?: string;
  failed?: string;
}

/** Where the projects stand whose edits Save has not stored yet. A reload or the bottom bar would cost them. */
const edited = new Set<string>();
const keys = new Set<string>();
// Those of whoever was here before are kept on the device.
askBeforeLeaving(() => [...keys].some(key => edited.has(placeOf(key))));

const REPLACED =
  'This replaces the project that was saved here before. Go on? "Cancel" keeps it, and Load opens it.';
const UNSAVED = 'What you made here is not saved, and will be lost. Go on?';

/** Work that only the page holds. */
export function unsavedWork<Project>(key: string, { record, check, assign }: Work<Project>) {
  keys.add(key);
  const setEdited = (isEdited: boolean) => {
    if (isEdited) edited.add(placeOf(key));
    else if (edited.delete(placeOf(key))) dropUnsaved(key);
  };
  let mountedPlace = '';
  const keepEdits = () => {
    if (mountedPlace === placeOf(key) && edited.has(mountedPlace)) keepUnsaved(key, record());
  };
  document.addEventListener('visibilitychange', () => document.hidden && keepEdits());
  // Once she has left the laboratory, the page shows the next student's work, or nobody's.
  document.addEventListener('studio-left', keepEdits);
  /** Before a template, another project or a slip of the thumb takes work that nothing else holds. */
  const mayReplace = (question = UNSAVED) => !edited.has(placeOf(key)) || confirm(question);
  return {
    /** True for each edit; false where a preset or template replaces them all. */
    setEdited,
    isEdited: () => edited.has(placeOf(key)),
    mayReplace,

    /**
     * For each mount. While a student looks at another app, the phone may drop the page without asking, or somebody
     * may close all apps, and the tab's storage with them: her edits are there when the studio is opened anew.
     */
    bringBackEdits(): void {
      mountedPlace = placeOf(key);
      const draft = edited.has(mountedPlace) ? null : readUnsaved(key);
      if (!draft) return;
      try {
        const project = check(draft);
        if (!project) return;
        assign(project);
        setEdited(true);
      } catch (error) {
        console.warn('⚠️ The edits could not be brought back:', error);
      }
    },
  };
}

/** Save and Load. */
export function storedProject<Project>(key: string, work: SavedWork<Project>) {
  /** When the project was saved that the work here goes on from, by its place. None other is replaced unasked. */
  const origins = new Map<string, string | undefined>();
  const followOrigin = (saved: { savedAt?: string }) => origins.set(placeOf(key), saved.savedAt);
  const savedAt = () => origins.get(placeOf(key));
  const isAnotherStored = () => {
    const stored = readJson<{ savedAt?: string }>('localStorage', key);
    return stored !== null && (!savedAt() || stored.savedAt !== savedAt());
  };
  const unsaved = unsavedWork(key, {
    record: () => ({ ...work.record(), savedAt: savedAt() }),
    check(draft) {
      const project = work.check(draft);
      if (project) followOrigin(draft as object);
      return project;
    },
    assign: work.assign,
  });
  /** Puts a preset, a template or what was `saved` in place of the work, if the student agrees. */
  const open = (project: Project, saved = {}) => {
    if (!unsaved.mayReplace()) return false;
    work.assign(project);
    followOrigin(saved);
    unsaved.setEdited(false);
    return true;
  };
  return {
    ...unsaved,
    open,

    /** For another song or an empty page: Save then asks before it replaces the project that was there before. */
    beginAnother: () => origins.delete(placeOf(key)),

    save(): void {
      if (isAnotherStored() && !confirm(REPLACED)) return;
      const project = { ...work.record(), savedAt: new Date().toISOString() };
      const text = JSON.stringify(project);
      let message = work.saved;
      try {
        writeKeyOrThrow('localStorage', key, text);
        unsaved.setEdited(false);
      } catch (error) {
        message = (work.refused ?? 'Could not save: ') + messageOf(error);
      }
      // Where site data is blocked, the page holds the text although the write fails.
      if (readKey('localStorage', key) === text) followOrigin(project);
      alert(message);
    },

    load() {
      try {
        const text = readKey('localStorage', key);
        if (!text) return alert(work.missing);
        const stored = JSON.parse(text);
        const project = work.check(stored);
        if (!project) return alert(work.invalid);
        if (open(project, stored)) alert(work.loaded);
      } catch (error) {
        alert((work.failed ?? 'Could not load: ') + messageOf(error));
      }
    },
  };
}
