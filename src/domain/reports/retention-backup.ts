import type { Lesson } from '../lessons/lesson';
import { flatLessonFile } from '../lessons/lesson-file';
import { resultFileEntry } from '../results/result-file';
import { summarizeResult } from '../results/result-summary';
import type { Result } from '../results/result-types';
import { buildItemAnalysis } from './retention-analysis';

function buildLessonBackup(lesson: Lesson) {
  const { description, ...content } = flatLessonFile(lesson);
  return { id: lesson.id, ...content, createdAt: lesson.createdAt || null };
}

const buildResultBackup = (result: Result, lesson: Lesson) =>
  resultFileEntry(result, summarizeResult(result, lesson));

/** One lesson in the file that its teacher is offered before it goes. Both importers read it back. */
export const retentionEntry = (lesson: Lesson, results: readonly Result[], exportedAt: string) => ({
  lesson: buildLessonBackup(lesson),
  results: results.map(result => buildResultBackup(result, lesson)),
  itemAnalysis: buildItemAnalysis(lesson, results, exportedAt),
  resultCount: results.length,
});
