import { searchText } from '../basics/text';

const wordsOf = (text: string): string[] => searchText(text).match(/[\p{L}\p{N}']+/gu) ?? [];

/** One letter too many, missing or wrong, or two swapped. In a number or a short word, that makes another: "100", "II". */
function isTypo(word: string, other: string): boolean {
  if (/\d/.test(word + other)) return false;
  const at = [...`${word} `].findIndex((letter, position) => letter !== other[position]);
  const [rest, otherRest] = [word.slice(at), other.slice(at)];
  if (rest.slice(2) === otherRest.slice(2) && rest[0] === otherRest[1] && rest[1] === otherRest[0])
    return true;
  const isOneLetter =
    rest.slice(1) === otherRest.slice(1) || rest.slice(1) === otherRest || rest === otherRest.slice(1);
  return isOneLetter && Math.max(word.length, other.length) > 3;
}

/**
 * Whether a topic or a competency is still the same, but for typos that were mended. The next week's may differ in a single
 * word ("similar" and "dissimilar fractions", "mitosis" and "meiosis"), so a whole word is never taken for one.
 */
export function isSameButForTypos(text: string, other: string): boolean {
  const [words, otherWords] = [wordsOf(text), wordsOf(other)];
  return (
    words.length === otherWords.length &&
    words.every((word, position) => word === otherWords[position] || isTypo(word, otherWords[position]))
  );
}

/** Whether a text has something before or behind the whole of another one, as a competency its code. */
export function holdsWholeText(text: string, other: string): boolean {
  const [words, otherWords] = [text, other].map(each => ` ${wordsOf(each).join(' ')} `);
  return words.includes(otherWords);
}
