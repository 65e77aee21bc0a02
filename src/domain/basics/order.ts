/** "Grade 10" before "Grade 2", capitals before small letters. */
export const byCharacters = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);

/** As people look names up. */
export const byAlphabet = new Intl.Collator().compare;

/** As people look names up, and "Grade 2" before "Grade 10". */
export const byNumbers = new Intl.Collator(undefined, { numeric: true }).compare;
