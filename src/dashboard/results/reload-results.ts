import { apiClient } from '../../core/api/client';
import { storeAllResults, storeLessons, storeResultsOfLesson } from '../../core/class-data/store-lists';
import { changeCount } from '../../core/store';
import { whileBusy } from '../../ui/waiting/while-busy';

/** Reads a list that nobody has changed meanwhile. Throws if it can't: the caller must not go on as if there were no results. */
async function readUnchanged<List>(list: () => Promise<List>): Promise<List> {
  const changes = changeCount();
  const reply = await list();
  // What was deleted here while a long list was on its way would come back with it.
  return changeCount() === changes ? reply : readUnchanged(list);
}

/** Brings all results up to date, or fails. */
export const reloadResults = async (): Promise<void> =>
  storeAllResults(await readUnchanged(() => apiClient.getResults()));

/** Brings the results of one lesson up to date, which is much quicker. */
export async function reloadResultsOfLesson(lessonId: string): Promise<void> {
  if (lessonId)
    storeResultsOfLesson(lessonId, await readUnchanged(() => apiClient.getResults(undefined, lessonId)));
  else await reloadResults();
}

const OLDER =
  '⚠️ The newest results could not be read, so the file will hold those that this page has. Please export again when the connection is back.';

/** Called before a file is written. Polls read some lessons rarely, and the grades go into class records. */
export const reloadBeforeExport = (): Promise<void> =>
  whileBusy('Reading your results…', reloadResults()).catch(() => alert(OLDER));

export async function reloadLessons(): Promise<void> {
  storeLessons(await readUnchanged(() => apiClient.getLessons()));
}
