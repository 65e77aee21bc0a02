import { changeResult } from '../../core/class-data/change-result';
import { storage } from '../../core/store';
import { messageOf } from '../../domain/basics/errors';
import { storedGrading } from '../../domain/results/result';
import { isCompleted } from '../../domain/results/result-row';
import type { Result } from '../../domain/results/result-types';
import { whenIdle } from '../../ui/when-idle';
import { summaryOf } from './summaries';

const repaired = new Set<Result['id']>();

/** What the platform lacks of a result whose answers have earned a score. */
function missingIn(result: Result | undefined) {
  if (!result || !isCompleted(result)) return;
  const { answers, count, total } = summaryOf(result);
  const { hasScore, isGraded } = storedGrading(result);
  if (!(count > 0) || (hasScore && isGraded)) return;
  // Graded answers are not written again: another device may be scoring an essay among them right now.
  return { score: count, total_questions: total, ...(!isGraded && { answers: JSON.stringify(answers) }) };
}

/** Tries it once for each result: some platforms reply with success, and store nothing. */
async function repairScore(result: Result): Promise<void> {
  if (repaired.has(result.id) || !missingIn(result)) return;
  repaired.add(result.id);
  await changeResult(result.id, missingIn).catch(error =>
    console.warn('⚠️ A score could not be set right', messageOf(error)),
  );
}

const STEP_MS = 8;
let lastResults: Result[] | undefined;

/**
 * Goes through the results while the page is idle: their answers are read and summed by the time that somebody
 * opens them.
 */
export function repairScoresWhenIdle(): void {
  const { results } = storage;
  if (lastResults === results) return;
  lastResults = results;
  let next = 0;
  async function step(): Promise<void> {
    const end = performance.now() + STEP_MS;
    while (next < results.length && performance.now() < end) await repairScore(results[next++]);
    if (next < results.length && lastResults === results) whenIdle(step);
  }
  whenIdle(step);
}
