/** The outbox's kind for a student's ticked laboratory steps. */
export const UNSENT_LAB_PROGRESS = 'lab-progress';
