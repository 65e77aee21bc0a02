import type { ResultSummary } from './result-summary';
import type { Result } from './result-types';

/**
 * One attempt as the results export and the lesson backup write it, and as the importer reads it back. The export also has
 * its `progress`.
 */
export function resultFileEntry(
  result: Result,
  { set, count, total }: ResultSummary,
  progress?: { assessmentStarted: boolean; currentPage?: number; startTime: Result['startTime'] },
) {
  return {
    id: result.id,
    lessonId: result.lessonId,
    lessonTitle: result.lessonTitle || '',
    classroomCode: result.lessonCode || '',
    studentLrn: result.studentLrn,
    studentName: result.studentName,
    score: count,
    correct: count,
    total,
    answers: result.answers ?? [],
    date: result.date,
    submittedAt: result.date,
    timeTaken: result.timeTaken || null,
    status: result.status,
    ...progress,
    violationReport: result.violationReport || null,
    quizTimer: result.quizTimer ?? null,
    // What the dashboard has ended gives way to the student's own result, also once it has been imported.
    submissionMode: result.submissionMode,
    // An attempt under way is graded by the order of its set.
    assignedSet: set === 'SET 1' ? undefined : set,
  };
}
