/** The violation with which an attempt is handed in. */
export const MAX_VIOLATIONS = 5;
