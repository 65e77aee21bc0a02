import { apiClient } from '../../core/api/client';
import { storage } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import { storedGrading } from '../../domain/results/result';
import { isCompleted } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { whenIdle } from '../../ui/when-idle';
import { summaryOf } from './summaries';

const repaired = new Set<Result['id']>();

/** A row that the platform holds without a score, though its answers earned one, is set right: once a page. */
function repairScore(result: Result): void {
  const { answers, count, total } = summaryOf(result);
  const { hasScore, isGraded } = storedGrading(result);
  if (!(count > 0) || (hasScore && isGraded) || repaired.has(result.id)) return;
  repaired.add(result.id);
  Object.assign(result, { answers, score: count, total });
  if (!result.id) return;
  // Another device may be scoring an essay among graded answers this very moment.
  const mended = isGraded ? {} : { answers: JSON.stringify(answers) };
  apiClient
    .updateResult(result.id, { score: count, total_questions: total, ...mended })
    .catch(error => console.warn('⚠️ A score could not be set right', messageOf(error)));
}

const STEP_MS = 8;
let lookedAt: Result[] | undefined;

/**
 * Goes through the results while the page is idle: their answers are read and summed by the time that somebody
 * opens them.
 */
export function repairScoresWhenIdle(): void {
  const { results } = storage;
  if (lookedAt === results) return;
  lookedAt = results;
  let next = 0;
  function step(): void {
    const end = performance.now() + STEP_MS;
    while (next < results.length && performance.now() < end) {
      const result = results[next++];
      if (isCompleted(result)) repairScore(result);
    }
    if (next < results.length && lookedAt === results) whenIdle(step);
  }
  whenIdle(step);
}
