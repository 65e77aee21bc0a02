import { currentSession } from '../core/session/session';

/** Asked before anything of an attempt is sent, so it must be at hand wherever an attempt can run. */
export const isDemoSession = (): boolean => String(currentSession.lesson?.id) === 'DEMO_LESSON_001';

/** Stands in for saving: a demo's result is shown and forgotten. */
export function saveDemoResults(results: unknown): { success: true; isDemoResult: true; message: string } {
  console.log('🎓 Demo result', results);
  return {
    success: true,
    isDemoResult: true,
    message: 'Demo Assessment Completed - Results not saved',
  };
}
