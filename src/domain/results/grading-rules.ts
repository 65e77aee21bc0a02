import { withoutInvisible } from '../basics/invisible';
import { isMap } from '../basics/wire';
import type { Question, QuestionType } from '../question-format/question';
import { NO_ANSWER } from './result-row';
import type { GradedAnswer } from './result-types';

const LETTERS = 'ABCD';

type Grade = Pick<GradedAnswer, 'selected' | 'correct' | 'isCorrect'> & Partial<GradedAnswer>;

/**
 * Grades the answer as it is stored; an empty text stands for none. A result can become an attempt again, so
 * `answersOfResult` must find the stored answer in `selected`. `counted` is that of `gradeQuestion`.
 */
type Rule = (question: Question, answer: string, counted: Set<string>) => Grade;

const toText = (value: unknown): string => String(value ?? '');

/** Phones and word processors write their own quotes, dashes, blanks and accents; no student is wrong for that. */
export const withPlainSigns = (text: string): string =>
  withoutInvisible(text)
    .normalize('NFC')
    // "10²" is typed as "10^2", "cm³" also as "cm3".
    .replace(/[²³¹⁰-ⁿ]+/g, power => `^${power.normalize('NFKC')}`)
    .replace(/(\p{L})\^(?=\d)/gu, '$1')
    .replace(/[‘’′`´]/g, "'")
    .replace(/[“”″]/g, '"')
    .replace(/×/g, 'x')
    .replace(/[‐-―−]/g, '-')
    .replace(/…/g, '...')
    .replace(/[º˚]/g, '°')
    // "1/2" typed in a word processor becomes ½.
    .replace(/[¼-¾⅐-⅞]/g, fraction => ` ${fraction.normalize('NFKC').replace('⁄', '/')}`)
    // The 2 of H2O is often set low, and equations have letters of their own.
    .replace(/[₀-ₜᵢᵣℎ\u{1d400}-\u{1d7ff}]/gu, sign => sign.normalize('NFKC'))
    .replace(/\s+/g, ' ');

/** A typed answer and its key are the same if these are. Quotes around the whole of it, as of a title, don't count. */
export const comparable = (value: unknown): string =>
  withPlainSigns(toText(value))
    .trim()
    .replace(/^"([^"]+)"$/, '$1')
    .toUpperCase();

/** Phones turn two blanks at the end of an answer into a full stop and a blank. */
const possibleSpellings = (answer: string): string[] => [answer, answer.replace(/\.\s$/, '')];

const firstList = (...values: unknown[]): unknown[] | undefined => values.find(Array.isArray);
const listedItems = (text: string): string[] => text.split(/[\r\n,;]+/);

/** "the sun", "-Sun" and "SUN" are the same item of an enumeration; "-5" and "-x" are not "5" and "x". */
export const normalizeEnumAnswer = (answer: unknown): string =>
  comparable(answer)
    .replace(/^- ?(?=[A-ZÑ]{2})/, '')
    .replace(/^(THE|AN|A)\s+/, '');

const normalized = (answers: unknown[]): string[] => answers.map(normalizeEnumAnswer).filter(Boolean);

/** Keys of choices come as a position, a letter, a truth value or the option's own text. */
function keyedPosition(key: unknown, options: string[]): number {
  const positionOf = (word: string) => options.findIndex(option => option.trim().toLowerCase() === word);
  const readKey = (): unknown => {
    if (typeof key === 'boolean') return key ? 0 : 1;
    if (typeof key !== 'string') return key;
    const word = key.trim().toLowerCase();
    if (word === 'true' || word === 't') return Math.max(0, positionOf('true'));
    if (word === 'false' || word === 'f') return positionOf('false') < 0 ? 1 : positionOf('false');
    if (/^[a-d]$/.test(word)) return word.charCodeAt(0) - 97;
    return /^\d+$/.test(word) ? Number(word) : positionOf(word);
  };
  const position = readKey();
  return typeof position === 'number' && position in options ? position : Number.NaN;
}

/** What a student chooses from. A stored true-or-false question can lack one of the two, or both. */
export function choicesOf({ type, options }: Pick<Question, 'type' | 'options'>): string[] {
  const written = (firstList(options) ?? []).map(toText);
  if (type !== 'true-false') return written.length ? written : ['Option A', 'Option B'];
  if (written.length > 1) return written;
  // The key can be a position, so the one that is there stays the first.
  return /false/i.test(written[0]) ? ['False', 'True'] : ['True', 'False'];
}

const choice: Rule = (question, answer) => {
  const options = choicesOf(question);
  const key = question.correctAnswer ?? question.answer;
  const keyed = keyedPosition(key, options);
  const chosen = Number.parseInt(answer, 10);
  return {
    selected: options[chosen] ?? NO_ANSWER,
    selectedLetter: LETTERS[chosen] ?? '-',
    correct: options[keyed] ?? (typeof key === 'string' ? key : ''),
    correctLetter: LETTERS[keyed] ?? '-',
    isCorrect: chosen === keyed,
  };
};

const typedKey = ({ answer, correctAnswer }: Partial<Question>) => toText(answer ?? correctAnswer).trim();

/**
 * Where numbers on both sides of a "/" are two answers. In 1/2, 7/1,000 and 12/25/1941 they are one, and so in 4/4. Older
 * iPhones know no pattern that looks back.
 */
const BETWEEN_NUMBERS = new RegExp(
  `(${[
    // 3.14/3.1416, 7,641/7,107 and 7:00/7 AM
    String.raw`\d(?:\.\d+|,\d{3}|:\d\d)|\d(?=/\d+\.\d)|\d{4}(?=/\d+,\d{3})`,
    // 4, 8, 12/4,8,12 and 1/2/50%
    String.raw`, \d+(?=/\d+,\d\d?(?!\d))|/\d+(?=/\d+%)`,
    // 20/20 cm, but also "4/4 time"
    String.raw`(?:^|\D)(\d+)(?=/\2\s?[\p{L}°%])`,
    // ₱150/150, x=5/5 and RA 9262/9262
    String.raw`[^\s\d/|]\s?(\d+)(?=/\3(?![/,.:]?\d))`,
  ].join('|')})/(?=\\d)`,
  'gu',
);

/**
 * All that is right for a typed answer. "/" and "|" separate alternatives, but 1/2 is one number. The key "60 km/h | 60 kph"
 * takes "60 km/h" and "60 kph", and also "60 km" and "h".
 */
export function acceptedAnswers(question: Partial<Question>): string[] {
  const key = typedKey(question);
  const alternatives = [key, key.replace(BETWEEN_NUMBERS, '$1 | ')].flatMap(text => [
    ...text.split(/\s[/|]\s/),
    ...(text.match(/(?:\d\/(?=\d)|[^/|])+/g) ?? []),
  ]);
  const accepted = firstList(question.acceptableAnswers, question.answers) ?? [key, ...alternatives];
  return [...new Set(accepted.map(answer => toText(answer).trim()))].filter(Boolean);
}

const typedAnswer: Rule = (question, answer) => {
  const given = possibleSpellings(answer).map(comparable);
  return {
    selected: answer ? answer.trim() : NO_ANSWER,
    correct: typedKey(question),
    isCorrect: acceptedAnswers(question)
      .map(comparable)
      .some(key => key && given.includes(key)),
  };
};

function matchingKey({ answers, pairs }: Question): string[] {
  if (Array.isArray(answers)) return answers.map(comparable);
  if (isMap(answers)) {
    const numbers = Object.keys(answers).sort((a, b) => Number(a) - Number(b));
    return numbers.map(number => comparable(answers[number]));
  }
  return (firstList(pairs) ?? []).map(pair => {
    const { answer, match, right } = isMap(pair) ? pair : {};
    return comparable(answer ?? match ?? right);
  });
}

const matching: Rule = (question, answer) => {
  const given = answer ? answer.split('|').map(comparable) : [];
  const key = matchingKey(question);
  return {
    selected: given.join(', ') || NO_ANSWER,
    correct: key.join(', '),
    // A blank answer must not meet a blank place in the key.
    isCorrect:
      key.length > 0 &&
      given.length === key.length &&
      key.every((letter, i) => letter && letter === given[i]),
  };
};

const matchingItem: Rule = (question, answer) => {
  const selected = comparable(answer);
  const correct = comparable(question.correctAnswer ?? question.answer);
  return {
    selected: answer ? selected : NO_ANSWER,
    correct,
    isCorrect: selected !== '' && selected === correct,
  };
};

const enumerationItem: Rule = (question, answer, counted) => {
  const { allValidAnswers, correctAnswers, answers } = question;
  const single = question.correctAnswer ?? question.answer;
  const valid = normalized(firstList(allValidAnswers, correctAnswers, answers) ?? [single]);
  const given = normalized(possibleSpellings(answer)).find(item => valid.includes(item));
  // The prime factors of 12 are 2, 2 and 3. Behind the answers that are asked for, a key has other spellings.
  const asked = normalized(firstList(correctAnswers) ?? valid).filter(item => item === given);
  const point = Array.from({ length: asked.length || 1 }, (_, time) =>
    JSON.stringify([question.question, valid, given, time]),
  ).find(each => given && !counted.has(each));
  const isRepeated = given !== undefined && !point;
  if (point) counted.add(point);
  return {
    selected: answer ? answer.trim() : NO_ANSWER,
    correct: firstList(correctAnswers)?.join(', ') ?? toText(single),
    isCorrect: Boolean(point),
    ...(isRepeated && { isRepeated }),
  };
};

/** The answers of a question that holds a whole list. Its key may be a text, with line breaks, commas or semicolons. */
export function enumeratedAnswers({ answers, correctAnswers, answer, correctAnswer }: Question): unknown[] {
  const written = [answers, answer, correctAnswer].find(key => typeof key === 'string');
  return firstList(answers, correctAnswers) ?? (written ? listedItems(written as string) : []);
}

const enumeration: Rule = (question, answer) => {
  const expected = enumeratedAnswers(question);
  const given = normalized(listedItems(answer));
  const key = normalized(expected);
  return {
    selected: answer ? answer.trim() : NO_ANSWER,
    correct: expected.join(', '),
    isCorrect: key.length > 0 && key.every(item => given.includes(item)),
  };
};

const essay: Rule = (question, answer) => ({
  selected: answer ? answer.trim() : NO_ANSWER,
  correct: 'Teacher Manual Evaluation',
  isCorrect: false,
  points: Number(question.points) || 10,
  essayPending: true,
});

const rules: Record<QuestionType, Rule> = {
  'multiple-choice': choice,
  'true-false': choice,
  identification: typedAnswer,
  'fill-blanks': typedAnswer,
  matching,
  'matching-item': matchingItem,
  'enumeration-item': enumerationItem,
  enumeration,
  essay,
};

const unknownType: Rule = () => ({ selected: NO_ANSWER, correct: '', isCorrect: false });

/** `counted` collects the right answers of all enumerations in an attempt: each counts in one box only. */
export function gradeQuestion(
  question: Question,
  answer: unknown,
  counted: Set<string> = new Set(),
): GradedAnswer {
  const rule = Object.hasOwn(rules, question.type) ? rules[question.type] : unknownType;
  return {
    question: toText(question.question),
    selectedLetter: '',
    correctLetter: '',
    type: question.type,
    essayPending: false,
    ...rule(question, toText(answer), counted),
  };
}
