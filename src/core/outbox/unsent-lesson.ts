/** The outbox's kind for a teacher's lesson. */
export const UNSENT_LESSON = 'lesson';
