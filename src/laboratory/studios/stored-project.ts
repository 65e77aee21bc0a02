import { messageOf } from '../../domain/basics/errors';

/** What a studio says about its one stored project. A failure's own text follows `refused` and `failed`. */
interface Messages {
  saved: string;
  loaded: string;
  missing: string;
  invalid?: string;
  refused?: string;
  failed?: string;
}

/** Save and Load. They use the store directly, since `writeKey` and `readJson` swallow the reason. */
export function storedProject<Project>(
  key: string,
  check: (stored: unknown) => Project | null,
  say: Messages,
) {
  return {
    save(record: object): void {
      let message = say.saved;
      try {
        localStorage.setItem(key, JSON.stringify({ ...record, savedAt: new Date().toISOString() }));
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
        const text = localStorage.getItem(key);
        if (text) project = check(JSON.parse(text));
        problem = text ? say.invalid : say.missing;
      } catch (error) {
        problem = (say.failed ?? 'Could not load: ') + messageOf(error);
      }
      if (project) assign(project);
      alert(project ? say.loaded : problem);
    },
  };
}
