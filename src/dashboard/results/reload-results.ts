import { apiClient } from '../../core/api/client';
import { storeAllResults, storeLessons, storeResultsOfLesson } from '../../core/class-data/store-lists';
import { changeCount } from '../../core/store';
import { whileBusy } from '../../ui/waiting/while-busy';

/** Fails where the list could not be read: that would look like "no results". */
async function read<List>(list: () => Promise<List>): Promise<List> {
  const changes = changeCount();
  const reply = await list();
  // What was deleted here while a long list was on its way would come back with it.
  return changeCount() === changes ? reply : read(list);
}

/** Brings all results up to date, or fails. */
export const reloadResults = async (): Promise<void> =>
  storeAllResults(await read(() => apiClient.getResults()));

/** The same for one lesson: enough, and much sooner there, where only one result matters. */
export async function reloadResultsOfLesson(lessonId: string): Promise<void> {
  if (lessonId) storeResultsOfLesson(lessonId, await read(() => apiClient.getResults(undefined, lessonId)));
  else await reloadResults();
}

const OLDER =
  '⚠️ The newest results could not be read, so the file will hold those that this page has. Please export again when the connection is back.';

/** Before a file is written. Its grades go into class records, and the polls leave much for later. */
export const reloadBeforeExport = (): Promise<void> =>
  whileBusy('Reading your results…', reloadResults()).catch(() => alert(OLDER));

export async function reloadLessons(): Promise<void> {
  storeLessons(await read(() => apiClient.getLessons()));
}
