import { withoutInvisible } from '../basics/invisible';
import { createSeededPRNG, hashStringSeed } from '../basics/seeded-random';

export const isLrn = (username: string): boolean => /^\d{12}$/.test(username);

/**
 * An LRN as its student types it. Lists write its twelve digits in groups, with an apostrophe that keeps it a text, or as
 * a decimal number. Student numbers such as "2026-0001" keep their hyphens, and other usernames stay as they are.
 */
export function tidyUsername(username: string): string {
  const text = withoutInvisible(username).trim();
  const number = text.replace(/^['‘’`]|\.0+$|\s/g, '').replace(/[‐-―]/g, '-');
  if (/^\d+$|^\d{1,3}(,\d{3})+$/.test(number)) return number.replaceAll(',', '');
  // A phone puts a full stop behind, and a chat quotes around it.
  const digits = number.replace(/[^\p{L}\p{N}]/gu, '');
  if (isLrn(digits)) return digits;
  return /^[\d-]+$/.test(number) ? number : text;
}

/**
 * Students copy these endings from a board, where O and 0, I and 1 look alike. They end in a letter: of digits and a
 * hyphen alone, the next import would make another LRN. And they have another one before that, unlike the numbers of
 * some schools.
 */
function ending(seed: string): string {
  const text = createSeededPRNG(hashStringSeed(seed))().toString(36).slice(2, 6).toUpperCase();
  return /^[^01IO]{4}$/.test(text) && /[A-Z].*[A-Z]$/.test(text) ? text : ending(`${seed}.`);
}

/**
 * A username belongs to one teacher's student. Where another teacher has the number, the import adds an ending that
 * follows from the teacher's id: the lesson names it too, so the student signs in with her LRN everywhere.
 */
export const teachersUsername = (number: string, teacherId: unknown, tries = 0): string =>
  `${number}-${ending([teacherId, number, tries].join())}`;

/**
 * Whom a student may mean who types this in a teacher's lesson. Only an LRN is one learner's everywhere: two schools both
 * have a "2026-0001".
 */
export const usernamesAt = (teacherId: unknown, typed: string): string[] =>
  isLrn(typed) ? [typed, teachersUsername(typed, teacherId)] : [typed];
