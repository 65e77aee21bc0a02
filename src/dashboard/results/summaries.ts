import { storage } from '../../core/store';
import { assignedSetOf, isCompleted } from '../../domain/results/result-row';
import { lessonOf, type ResultSummary, summarizeResult } from '../../domain/results/result-summary';
import type { GradedList, Result } from '../../domain/results/result-types';

const summaries = new WeakMap<object, ResultSummary>();

/** What the dashboard says of a result. Each graded list is summed once, however often its row is read. */
export function summaryOf(result: Result): ResultSummary {
  const { answers } = result;
  const set = assignedSetOf(result);
  const earlier = summaries.get(answers as GradedList);
  if (earlier) return earlier.set === set ? earlier : { ...earlier, set };
  const summary = summarizeResult(result, lessonOf(result, storage.lessons));
  // Without graded answers, the summary comes from the result's stored numbers. These can change under the same answers.
  if (Array.isArray(answers) && summary.answers.length) summaries.set(answers, summary);
  return summary;
}

/** Files hold scores without the badge that the dashboard shows beside them. */
export function unscoredEssays(results: Result[]): string {
  const { length } = results.filter(result => isCompleted(result) && summaryOf(result).essayPending);
  return length
    ? `\n\n⚠️ ${length} result(s) have essays without a score. These count as 0 until you score them.`
    : '';
}
