import type { Lesson } from '../lessons/lesson';
import { flatLessonFile } from '../lessons/lesson-file';
import { summarizeResult } from '../results/result-summary';
import type { Result } from '../results/result-types';
import { analyzeForRetention } from './retention-analysis';

function buildLessonBackup(lesson: Lesson) {
  const { description, ...content } = flatLessonFile(lesson);
  return { id: lesson.id, ...content, createdAt: lesson.createdAt || null };
}

function buildResultBackup(result: Result, lesson: Lesson) {
  const { set, count, total } = summarizeResult(result, lesson);
  return {
    id: result.id,
    lessonId: result.lessonId,
    lessonTitle: result.lessonTitle || '',
    classroomCode: result.lessonCode || result.classroomCode || result.classroom_code || '',
    studentLrn: result.studentLrn,
    studentName: result.studentName,
    score: count,
    correct: count,
    total,
    answers: result.answers ?? [],
    date: result.date,
    submittedAt: result.submitted_at || result.date,
    timeTaken: result.time_taken || result.timeTaken || null,
    status: result.status || 'completed',
    violationReport: result.violation_report || result.violationReport || null,
    quizTimer: result.quiz_timer ?? result.quizTimer ?? null,
    // An attempt under way is graded by the order of its set.
    assignedSet: set === 'SET 1' ? undefined : set,
  };
}

/** One lesson in the file that its teacher is offered before it goes. Both importers read it back. */
export const retentionEntry = (lesson: Lesson, results: readonly Result[]) => ({
  lesson: buildLessonBackup(lesson),
  results: results.map(result => buildResultBackup(result, lesson)),
  itemAnalysis: analyzeForRetention(lesson, results),
  resultCount: results.length,
});
