import { isMap, type Row } from '../basics/wire';
import { choicesIn, itemText, LETTERS, onOneLine, PLACES } from '../reply-fields';

/** "1. Heart", "(b) Lungs" */
const areNumbered = (texts: string[]) => texts.every(text => /^\W?(?:\d+|[A-Z])[.)]\s/i.test(text));

/** The first set has numbers and the second letters, as the key names them. */
const withNumbers = (texts: string[]) =>
  areNumbered(texts) ? texts : texts.map((text, at) => `${at + 1}. ${text}`);
const withLetters = (texts: string[]) =>
  areNumbered(texts) ? texts : texts.map((text, at) => `${LETTERS[at]}. ${text}`);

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

/** The fields of an item, those within a field among them if that holds the sets. */
function fieldsOf([name, value]: [string, unknown]): [string, unknown][] {
  const inner = isMap(value) ? Object.values(value) : [];
  // `{"title": "Organs", "items": ["Heart", "Lungs"]}`
  if (typeof inner[0] === 'string' && Array.isArray(inner[1])) return [[inner[0], inner[1]]];
  return inner[0] && inner.every(Array.isArray) ? Object.entries(value as Row) : [[name, value]];
}

/** Two sets of a model's pairs. The second is sorted by the alphabet, or its order would be the answer. */
function setsOf(pairs: string[][]): Row {
  const setA = withNumbers(pairs.map(([text]) => text));
  const matches = pairs.map(([, match]) => match);
  if (areNumbered(matches)) return { setA, setB: matches };
  const setB = [...new Set(matches)].sort((one, other) => one.localeCompare(other));
  const answer = matches.map((match, at) => `${at + 1}-${LETTERS[setB.indexOf(match)]}`);
  return { setA, setB: withLetters(setB), answer };
}

/** A matching item with its two sets as lists. Pairs would tell pupils what belongs together. */
export function withSets(item: Row): Row {
  if (!/match|tapat|tugma/i.test(item.type || item.question)) return item;
  const fields = Object.entries(item).flatMap(fieldsOf);
  const [first, second] = fields.filter(isSet);
  if (second) {
    const textsIn = ([, value]: [string, unknown]) => choicesIn(value).map(itemText);
    const lists = { [first[0]]: withNumbers(textsIn(first)), [second[0]]: withLetters(textsIn(second)) };
    return { ...Object.fromEntries(fields), ...lists };
  }
  const [name, pairs] = fields.find(([, value]) => pairsIn(value).length) ?? [];
  return name ? { ...item, [name]: '', ...setsOf(pairsIn(pairs)) } : item;
}
