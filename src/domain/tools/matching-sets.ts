import { isMap, type Row } from '../basics/wire';
import { onOneLine, PLACES } from '../reply-fields';

const NUMBERS = Array.from({ length: 26 }, (_, at) => String(at + 1));
const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];

const isMarked = (texts: string[]) => texts.every(text => /^\W?(?:\d+|[A-Z])[.)]\s/.test(text));

const marked = (texts: string[], marks: string[]) =>
  isMarked(texts) ? texts : texts.map((text, at) => `${marks[at]}. ${text}`);

/** `{"id": "A", "text": "Pumps blood"}` in any order. */
const textOf = (item: unknown) =>
  (isMap(item) ? Object.values(item).map(onOneLine) : [onOneLine(item)])
    .sort((one, other) => one.length - other.length)
    .join('. ');

/** `[{"item": "Heart", "match": "Pumps blood"}, …]` or `{"Heart": "Pumps blood", …}`, but no key such as `{"1": "B"}`. */
function pairsIn(value: unknown): string[][] {
  const records = Array.isArray(value) ? value.filter(isMap).map(Object.values) : [];
  const pairs = (isMap(value) ? Object.entries(value) : records).map(pair => pair.slice(-2).map(onOneLine));
  const isPair = ([left, right = '']: string[], at: number) =>
    left !== NUMBERS[at] && !/^[A-Z]?$/i.test(right);
  return pairs[1] && pairs.every(isPair) ? pairs : [];
}

/** A matching item's two sets, numbered and lettered as its key names them. Pairs would tell pupils what belongs together. */
export function withSets(item: Row): Row {
  if (!/match|tapat|tugma/i.test(String(item.type || item.question))) return item;
  const isSets = (value: unknown) => isMap(value) && Object.values(value).every(Array.isArray);
  const fields = Object.entries(item).flatMap(([name, value]): [string, unknown][] =>
    isSets(value) ? Object.entries(value) : [[name, value]],
  );
  const lists = fields.filter(
    ([name, value]) => !PLACES.answer.test(name) && Array.isArray(value) && value[1],
  );
  if (lists[1]) {
    const sets = lists.slice(0, 2) as [string, unknown[]][];
    const texts = sets.map(([name, set], at) => [name, marked(set.map(textOf), at ? LETTERS : NUMBERS)]);
    return { ...Object.fromEntries(fields), ...Object.fromEntries(texts) };
  }
  const [name, value] = fields.find(field => pairsIn(field[1])[0]) ?? [];
  if (!name) return item;
  const [texts, matches] = [0, 1].map(side => pairsIn(value).map(pair => pair[side]));
  const setB = isMarked(matches)
    ? matches
    : [...new Set(matches)].sort((one, other) => one.localeCompare(other));
  const key = matches.map((match, at) => `${at + 1}-${LETTERS[setB.indexOf(match)]}`);
  const answer = isMarked(matches) ? item.answer : key;
  return { ...item, [name]: '', setA: marked(texts, NUMBERS), setB: marked(setB, LETTERS), answer };
}
