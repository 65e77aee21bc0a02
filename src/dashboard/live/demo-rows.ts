/*
 * Clears away the results of one fixed student number shortly after they were shown. The set of
 * scheduled ids keeps repeated drawings from deleting a row twice.
 */
import { apiClient } from '../../core/api/client';
import { removeRecords, storage } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import type { Result } from '../../domain/results/result-types';

const DEMO_LRN = 'DEMO102';
const SHOWN_MS = 2000;

const scheduled = new Set<Result['id']>();

async function remove(id: Result['id']): Promise<void> {
  try {
    await apiClient.deleteResult(id);
    // Reached only once the platform has deleted the row, so a failure leaves it in the store.
    removeRecords('results', result => result.id === id);
  } catch (error) {
    console.warn('⚠️ A demonstration row could not be removed', messageOf(error));
  }
  // Released after a failure too, so that the next call can try again.
  scheduled.delete(id);
}

/** Deletes what the demonstration student has left on the platform, 2 s after a table has shown it. */
export function removeDemoRows(isShown: (result: Result) => boolean): void {
  for (const result of storage.results) {
    if (result.studentLrn !== DEMO_LRN || !isShown(result) || scheduled.has(result.id)) continue;
    scheduled.add(result.id);
    setTimeout(() => void remove(result.id), SHOWN_MS);
  }
}
