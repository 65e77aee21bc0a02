import { isMap, type Row } from '../basics/wire';
import { choicesIn, itemText, LETTERS, onOneLine, PLACES } from '../reply-fields';

const isMarked = (texts: string[]) => texts.every(text => /^\W?(?:\d+|[A-Z])[.)]\s/i.test(text));

/** The first set has numbers, the second letters, as the key names them. */
const marked = (texts: string[], set: number) =>
  isMarked(texts) ? texts : texts.map((text, at) => `${set ? LETTERS[at] : at + 1}. ${text}`);

/** `[{"item": "Heart", "match": "Pumps blood"}, …]` or `{"Heart": "Pumps blood", …}`, but no key such as `{"1": "B"}`. */
function pairsIn(value: unknown): string[][] {
  const records = Array.isArray(value) ? value.filter(isMap).map(Object.values) : [];
  const pairs = (isMap(value) ? Object.entries(value) : records).map(pair => pair.slice(-2).map(onOneLine));
  return pairs[1] && pairs.every(([left, right]) => /\D/.test(left) && !/^[A-Z]?$/i.test(right)) ? pairs : [];
}

/** `["Heart", "Lungs"]` or `{"1": "Heart", "2": "Lungs"}` */
const isSet = ([name, value]: [string, unknown]) => {
  const keys = Object.keys(value instanceof Object && !PLACES.answer.test(name) ? value : {});
  return keys[1] && keys.every(key => /^(?:\d+|\w)$/.test(key));
};

/** A matching item with its two sets as lists. Pairs would tell pupils what belongs together. */
export function withSets(item: Row): Row {
  if (!/match|tapat|tugma/i.test(item.type || item.question)) return item;
  const fields = Object.entries(item).flatMap(([name, value]): [string, unknown][] => {
    const inner = isMap(value) ? Object.values(value) : [];
    // `{"title": "Organs", "items": ["Heart", "Lungs"]}`
    if (typeof inner[0] === 'string' && Array.isArray(inner[1])) return [[inner[0], inner[1]]];
    return inner[0] && inner.every(Array.isArray) ? Object.entries(value) : [[name, value]];
  });
  const sets = fields.filter(isSet).slice(0, 2);
  const lists = sets.map(([name, value], set) => [name, marked(choicesIn(value).map(itemText), set)]);
  if (lists[1]) return Object.fromEntries([...fields, ...lists]);
  const [name, value] = fields.find(field => pairsIn(field[1])[0]) ?? [];
  if (!name) return item;
  const [texts, matches] = [0, 1].map(side => pairsIn(value).map(pair => pair[side]));
  const setA = marked(texts, 0);
  if (isMarked(matches)) return { ...item, [name]: '', setA, setB: matches };
  const setB = [...new Set(matches)].sort((one, other) => one.localeCompare(other));
  const answer = matches.map((match, at) => `${at + 1}-${LETTERS[setB.indexOf(match)]}`);
  return { ...item, [name]: '', setA, setB: marked(setB, 1), answer };
}
