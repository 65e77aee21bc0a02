import { currentSession } from '../core/session/session';

/** Asked before anything of an attempt is sent, so it must be at hand wherever an attempt can run. */
export const isDemoSession = (): boolean => String(currentSession.lesson?.id) === 'DEMO_LESSON_001';
