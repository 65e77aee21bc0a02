import { apiClient } from '../../core/api/client';
import { storeAllResults } from '../../core/class-data/store-lists';
import { storage } from '../../core/store';

/** Brings the results up to date, or fails: a list that could not be read looks like "no results". */
export async function reloadResults(): Promise<void> {
  const teacherId = storage.currentTeacher?.id;
  const reply = await apiClient.getResults();
  if (storage.currentTeacher?.id !== teacherId) throw new Error('Another teacher has signed in.');
  storeAllResults(reply);
}
