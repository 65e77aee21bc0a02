import { searchText } from '../basics/text';

const partsOf = (name: string): string[] =>
  searchText(name)
    .split(/[^\p{L}\d]+/u)
    .filter(Boolean);

export function haveWordInCommon(one: string, other: string): boolean {
  const words = partsOf(other);
  return partsOf(one).some(word => word.length > 1 && words.includes(word));
}

/** "PEÑA, ANA" and "Ana Pena" are one name. */
export const nameKey = (name: string): string => partsOf(name).sort().join(' ');

/** "Dela Cruz, Juan" and "Juan Miguel R. dela Cruz" may be one learner; "Cruz, Ana" and "Cruz, Ben" are two. */
export function isSameLearner(one: string, other: string): boolean {
  const [short, long] = [one, other]
    .map(name => partsOf(name).filter(part => part.length > 1))
    .sort((a, b) => a.length - b.length);
  return nameKey(one) === nameKey(other) || (short.length > 0 && short.every(part => long.includes(part)));
}
