import { isMap } from './basics/wire';

/** What stands under these names needs none in front of it. */
const PLAIN =
  /^(text|content|description|details|caption|definition|kahulugan|event|pangyayari|quote|statement|pahayag|pangungusap|points?|items?|questions?|prompt|instruction|objectives?|activity|activities|gawain|task|options|choices|chart|reference|citation)$/i;
/** "content" and "points" in a rubric need their names. */
const SCORE = /^\d+ ?(?:%|points?|pts?\.?|puntos)?$/i;
const HEADING =
  /^(title|name|term|label|word|salita|concept|konsepto|salik|heading|topic|stage|step|year|taon)$/i;
const POSITION = /^(session|day|step|number|no|id|slideNumber)$/i;

export const isPosition = ([name, value]: [string, unknown]) =>
  POSITION.test(name) && /^\D{0,12}\d+\D?$/.test(String(value));

/** A chart's labels and values say something only in pairs, "1 km: 15", and a table's cells in their row. */
function withPairs(record: Record<string, unknown>): Record<string, unknown> {
  const { headers, columns = headers, rows, labels, values, data = values, type, ...others } = record;
  if (Array.isArray(columns) && Array.isArray(rows)) return { ...others, text: [columns, ...rows] };
  if (!Array.isArray(labels) || !Array.isArray(data)) return record;
  return { ...others, text: labels.map((label, at) => `${label}: ${data[at]}`) };
}

/** "learnerNotes" and "learner_notes" read "Learner notes". */
export function labelOf(name: string): string {
  const words = name.replace(/_/g, ' ').replace(/(\p{Ll})(?=\p{Lu})/gu, '$1 ');
  const label = words.replace(/ \p{Lu}(?=\p{Ll})/gu, initial => initial.toLowerCase());
  return label.charAt(0).toUpperCase() + label.slice(1);
}

/** An answer "C" means the third choice of a list. "a - b" beside "a + b" has no letter yet. */
export function lettered(choices: unknown): unknown {
  const isLettered = (choice: unknown) => /^\W*[A-H]\s*[.):-]/i.test(String(choice));
  return Array.isArray(choices) && choices.length > 1 && !choices.some(isMap) && !choices.every(isLettered)
    ? choices.map((choice, at) => `${String.fromCharCode(65 + at)}) ${choice}`)
    : choices;
}

/** A column of questions needs the numbers that stood in their records. */
function listed(items: unknown[], read: (item: unknown) => string): string {
  const texts = items.map(read);
  if (items.length < 2 || !items.every(item => isMap(item) && item.question)) return texts.join('\n');
  return texts.map((text, at) => (/^\s*\d+[.)]\s/.test(text) ? text : `${at + 1}. ${text}`)).join('\n\n');
}

/** A record's field: alone where it says enough, or else behind its name, "Theme: Rain" or "A) Rain". */
function fieldText(name: string, text: string, isOnlyField: boolean): string {
  const needsName = !PLAIN.test(name) || (SCORE.test(text) && !isOnlyField);
  if (HEADING.test(name) || !needsName) return text;
  if (/^[A-H]$/i.test(name)) return `${name.toUpperCase()}) ${text}`;
  const label = labelOf(name);
  const isInText = text.toLowerCase().startsWith(label.toLowerCase());
  // "Group: Group 1"
  if (isInText && /^(:| ?\d)/.test(text.slice(label.length))) return text;
  return `${label}:${text.includes('\n') ? '\n' : ' '}${text}`;
}

const DEEPEST = 20;

/**
 * Any JSON value as lines for people. Models put a record where a text was asked for, and nobody can hand out
 * `{"question":"Why?"}`.
 */
export function readableText(value: unknown, depth = 0): string {
  if (value === null || value === undefined || depth > DEEPEST) return '';
  const read = (inner: unknown) => readableText(inner, depth + 1);
  if (Array.isArray(value))
    return listed(value, item => (Array.isArray(item) ? item.map(read).join(' | ') : read(item)));
  // Not `String(record)`: that throws when the reply has a member named "toString".
  if (!isMap(value)) return String(value);
  const entries = Object.entries(withPairs(value)).filter(entry => !isPosition(entry));
  const lines = entries.flatMap(([name, inner]) => {
    const text = read(/^(options|choices)$/i.test(name) ? lettered(inner) : inner);
    return text.trim() ? fieldText(name, text, entries.length === 1) : [];
  });
  const [heading, rest = ''] = lines;
  const isHeading = lines.length > 1 && HEADING.test(entries[0][0]);
  // "Step 1: Step 1: Heat the water"
  if (isHeading && rest.startsWith(`${heading}:`)) return lines.slice(1).join('\n');
  const isOnOneLine = isHeading && lines.length === 2 && !/\n|^[^:]{1,30}: /.test(rest);
  return lines.join(isOnOneLine ? ': ' : '\n');
}
