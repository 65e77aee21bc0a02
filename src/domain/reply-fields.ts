import { isMap, type Row, rowsIn } from './basics/wire';
import { readableText } from './readable-text';

/**
 * A model's record by our own names. Models rename the fields that they were asked for, and add others: each goes to the
 * first place whose pattern knows its name. What none knows is `unplaced`, in its order, and has to be shown as well.
 */
export function placeFields<Place extends string>(record: Row, places: Record<Place, RegExp>) {
  const placed: { [name in Place]?: unknown } = {};
  const unplaced: Row = {};
  for (const [name, value] of Object.entries(record)) {
    const place = (Object.keys(places) as Place[]).find(ours => places[ours].test(name));
    if (!place) unplaced[name] = value;
    else if (readableText(value).trim())
      placed[place] = placed[place] === undefined ? value : [placed[place], value].flat();
  }
  return { ...placed, unplaced };
}

/** What a model added for people to read. Its grade, subject or date is on the page already. */
export const addedTexts = (unplaced: Row): Row =>
  Object.fromEntries(
    Object.entries(unplaced).filter(([, value]) => /[.?!:]\W*$|\n/.test(readableText(value))),
  );

const ASKED = /^(?:q|stem|question(?:_?text)?|(?:ka)?tanong(?:an)?)$/i;

export const PLACES = {
  choices: /(?:options|choices|pagpipilian)$/i,
  reason: /rationale|explanation|reason(?:ing)?|justification|paliwanag|dahilan|feedback/i,
  index: /(?:answer|correct).*index$/i,
  answer:
    /^(?!in|.*(?:type|format|lines?|space|index)$).*(?:answer|sagot|correct)|^(?:ans|key|verdict|is_?true)$/i,
  solution: /^(?:solution|solusyon)$/i,
};

/** Only the question's number says something to pupils. An item is also what is asked: `{"item": "The sun is a star."}`. */
const BOOKKEEPING =
  /^\w*(?:(?:type|level|difficulty|skill|competency):|(?:number|points?|item|no|id|score|bilang|puntos): \S*\d\S*(?: p\w+\.?)?$)|^bloom/i;

export const isQuestionField = (name: string): boolean =>
  [/^problem$/i, ASKED, ...Object.values(PLACES)].some(names => names.test(name));

/** `{"correct": "their house", "incorrect": "there house"}` asks nothing, nor do the root and stem of a plant. */
const ASKS_NOTHING = new RegExp(`^(?:correct(?!.*index)|key$|stem$|solu)|${PLACES.reason.source}`, 'i');
export const isQuestion = (value: unknown): value is Row =>
  isMap(value) && Object.keys(value).some(name => isQuestionField(name) && !ASKS_NOTHING.test(name));

/** "Mr.", "5 cm." and "Jose Reyes Jr." are no sentences. */
const ABBREVIATION = /(?:^(?:\d\S* )?\S+|\b[JS]r)\.$/;
const hasOwnMark = (line: string) => /[.,;:?!]["”’)]*$/.test(line) && !ABBREVIATION.test(line);

/** Lines as one, with commas where they have no mark of their own. */
export const onOneLine = (value: unknown) => {
  const lines = readableText(value).split(/\s*\n\s*/);
  return lines.map((line, at) => (at ? (hasOwnMark(lines[at - 1]) ? ' ' : ', ') : '') + line).join('');
};

export const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ';

/** `{"text": "Condensation", "id": "B", "isCorrect": true}` reads "B. Condensation". */
export function itemText(item: unknown): string {
  if (!isMap(item)) return onOneLine(item);
  const { unplaced } = placeFields(item, { reason: PLACES.reason, isRight: /correct$/i });
  const texts = Object.values(unplaced).map(onOneLine);
  return texts.sort((one, other) => one.length - other.length).join('. ');
}

/** Choices also come as one text, or by their letters. */
export const choicesIn = (sent: unknown): unknown[] =>
  isMap(sent)
    ? Object.entries(sent).map(([letter, text]) => (isMap(text) ? { letter, ...text } : { letter, text }))
    : [typeof sent === 'string' ? sent.split('\n') : (sent ?? [])].flat();

/**
 * A question as a model wrote it: what is asked, with all that stands beside it (a situation, sets to match), the choices
 * with the letters that they brought along, and what pupils must not see.
 */
export function questionOf(sent: Row) {
  // In `{"q": "Why?", "a": "Rain"}`, "a" is the answer. Elsewhere it is the first choice.
  const record = sent.q && sent.a ? { ...sent, answer: sent.a, a: '' } : sent;
  const { choices, reason, index, answer, solution, unplaced } = placeFields(record, PLACES);
  const options = choicesIn(choices);
  // `{"text": "Rain", "isCorrect": true}`
  const isMarked = (option: unknown) => isMap(option) && Object.values(option).includes(true);
  const markedLetters = [...LETTERS].filter((_letter, at) => isMarked(options[at]));
  const answers = [answer ?? LETTERS[Number(index)] ?? markedLetters].map(onOneLine);
  const asked: Row = {};
  for (const [name, value] of Object.entries(unplaced)) {
    if (BOOKKEEPING.test(`${name}: ${onOneLine(value)}`)) continue;
    // Questions within a question have their answers in the key.
    const innerQuestions = rowsIn(value).some(isQuestion) ? rowsIn(value).map(questionOf) : [];
    answers.push(...innerQuestions.map((inner, at) => `${at + 1}. ${inner.answer}`));
    const texts = innerQuestions.map((inner, at) =>
      [`${at + 1}. ${inner.question}`, ...inner.choices].join('\n'),
    );
    asked[ASKED.test(name) ? 'question' : name] = texts.length ? texts : value;
  }
  return {
    question: readableText(asked),
    choices: options.map(itemText),
    answer: answers.filter(Boolean).join('; '),
    solution: onOneLine(solution),
    reason: onOneLine(reason),
  };
}
