import { storage } from '../../core/store';
import { isCompleted } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';

/** The result as it is held now: each reading of the lists may bring another record. */
export const resultOf = (id: Result['id']): Result | undefined =>
  storage.results.find(result => result.id === id);

export const completedResults = (): Result[] => storage.results.filter(isCompleted);
