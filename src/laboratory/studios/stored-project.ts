import { readJson, readKey, writeKeyOrThrow } from '../../core/device/browser-storage';
import { placeOf } from '../../core/device/places';
import { messageOf } from '../../domain/basics/errors';
import { askBeforeLeaving } from '../../ui/ask-before-leaving';
import { dropUnsaved, keepUnsaved, readUnsaved } from '../unsaved-copy';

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
  'This replaces the project that was saved here before. Go on? "Cancel" keeps it, and Load opens it.';
const UNSAVED = 'What you made here is not saved, and will be lost. Go on?';

/** Work that only the page holds. */
export function unsavedWork<Project>(key: string, check: (stored: unknown) => Project | null) {
  const setEdited = (isEdited: boolean) => {
    if (isEdited) edited.add(placeOf(key));
    else if (edited.delete(placeOf(key))) dropUnsaved(key);
  };
  let mounted: { place: string; record(): object } | undefined;
  const keepEdits = () => {
    if (mounted?.place === placeOf(key) && edited.has(mounted.place)) keepUnsaved(key, mounted.record());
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
    outlastPage(record: () => object, assign: (project: Project) => void): void {
      mounted = { place: placeOf(key), record };
      const draft = edited.has(mounted.place) ? null : readUnsaved(key);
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
export function storedProject<Project>(
  key: string,
  check: (stored: unknown) => Project | null,
  say: Messages,
) {
  /** When the project was saved that the work here goes on from, by its place. None other is replaced unasked. */
  const origins = new Map<string, string | undefined>();
  const followOrigin = (saved: unknown) => origins.set(placeOf(key), (saved as { savedAt?: string }).savedAt);
  const savedAt = () => origins.get(placeOf(key));
  const isAnotherStored = () => {
    const stored = readJson<{ savedAt?: string }>('localStorage', key);
    return stored !== null && (!savedAt() || stored.savedAt !== savedAt());
  };
  const unsaved = unsavedWork(key, draft => {
    const project = check(draft);
    if (project) followOrigin(draft);
    return project;
  });
  return {
    ...unsaved,

    outlastPage: (record: () => object, assign: (project: Project) => void): void =>
      unsaved.outlastPage(() => ({ ...record(), savedAt: savedAt() }), assign),

    /** For a preset, a template or an empty page: Save then asks before it replaces the project that was there before. */
    beginAnother: () => origins.delete(placeOf(key)),

    save(record: object): void {
      if (isAnotherStored() && !confirm(REPLACED)) return;
      const project = { ...record, savedAt: new Date().toISOString() };
      const text = JSON.stringify(project);
      let message = say.saved;
      try {
        writeKeyOrThrow('localStorage', key, text);
        unsaved.setEdited(false);
      } catch (error) {
        message = (say.refused ?? 'Could not save: ') + messageOf(error);
      }
      // Where site data is blocked, the page holds the text although the write fails.
      if (readKey('localStorage', key) === text) followOrigin(project);
      alert(message);
    },

    /** `assign` runs only for a project that has passed the check as a whole. */
    load(assign: (project: Project) => void): void {
      let stored: unknown;
      let project: Project | null = null;
      let problem: string | undefined;
      try {
        const text = readKey('localStorage', key);
        stored = JSON.parse(text || 'null');
        if (text) project = check(stored);
        problem = text ? say.invalid : say.missing;
      } catch (error) {
        problem = (say.failed ?? 'Could not load: ') + messageOf(error);
      }
      if (project) {
        if (!unsaved.mayReplace()) return;
        assign(project);
        followOrigin(stored);
        unsaved.setEdited(false);
      }
      alert(project ? say.loaded : problem);
    },
  };
}
