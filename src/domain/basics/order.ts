/** "Grade 10" before "Grade 2", capitals before small letters. */
export const byCharacters = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0);

// Made when they are needed: the first collator of a visit costs a slow phone a tenth of a second.
let alphabet: Intl.Collator | undefined;
let numbers: Intl.Collator | undefined;

/** As people look names up. */
export function byAlphabet(a: string, b: string): number {
  alphabet ??= new Intl.Collator();
  return alphabet.compare(a, b);
}

/** As people look names up, and "Grade 2" before "Grade 10". */
export function byNumbers(a: string, b: string): number {
  numbers ??= new Intl.Collator(undefined, { numeric: true });
  return numbers.compare(a, b);
}
