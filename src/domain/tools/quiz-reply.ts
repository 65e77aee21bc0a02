/*
 * Turns a model's reply into plain quiz items, whatever shape the JSON came in. The JSON is first
 * cut out of the surrounding text and parsed, and its strings lose their markup during parsing.
 * Only then are the items read, because recognizing an answer such as "B" needs plain text.
 * Nothing is kept between calls, and a reply without usable questions ends in an error worded for
 * the teacher.
 */
import { isMap, type Row, rowsIn } from '../basics/wire';
import { withoutLatex } from '../formulas';
import { tagRemover } from '../html-tags';
import { jsonIn } from '../json-reply';
import { withoutMarkdown, withoutTableMarks } from '../markdown';
import { lettered } from '../readable-text';
import { addedTexts, onOneLine, PLACES, placeFields, questionOf } from '../reply-fields';
import { withSets } from './matching-sets';

function readItem(sent: Row, index: number) {
  const { number, type, points, bloomLevel, ...item } = withSets(sent);
  const { question, choices, answer, solution, reason } = questionOf(item);
  // Two choices such as True and False stay unlettered unless the answer is itself a letter.
  // Points that are missing, unreadable, zero or negative count as 1, while 0.5 stays.
  return {
    number: onOneLine(number) || String(index + 1),
    type: onOneLine(type),
    question,
    options: /^[A-H]$/.test(answer) || choices.length > 2 ? (lettered(choices) as string[]) : choices,
    answer,
    explanation: [solution, reason].filter(Boolean).join('\n'),
    points: Math.max(Number.parseFloat(points), 0) || 1,
  };
}

export type QuizItem = ReturnType<typeof readItem>;

function parseReply(json: string, prompt: string) {
  const withoutTags = tagRemover(prompt, json);
  const toPlainText = (text: string) => withoutTableMarks(withoutMarkdown(withoutTags(withoutLatex(text))));
  try {
    // The reviver changes string values but not keys, so field names arrive as the model wrote
    // them.
    return JSON.parse(json, (_, value) => (typeof value === 'string' ? toPlainText(value) : value));
  } catch {
    // Fifty items can outrun the model's limit, and the parser's words tell a teacher nothing.
    throw new Error('The reply was cut off or is no quiz. Please try again, or ask for fewer items.');
  }
}

/** Reads the model's text. Throws when it is no quiz, or one without questions. */
export function parseQuiz(text: string, prompt = '') {
  const sent = parseReply(jsonIn(text), prompt);
  const reply = isMap(sent?.quiz) ? sent.quiz : sent;
  const { title, questions: items, ...others }: Row = isMap(reply) ? reply : { questions: reply };
  const { answer: key, unplaced } = placeFields(others, PLACES);
  // A separate key is matched by position. An item's own answer wins, because the item is spread
  // last.
  const answers = key instanceof Object ? Object.values(key) : [];
  // A passage stands above the first question.
  const questions = rowsIn(items).map((item, at) =>
    readItem({ answer: answers[at], ...(at ? {} : addedTexts(unplaced)), ...item }, at),
  );
  if (!questions.some(({ question, options }) => question || options.length))
    throw new Error('The reply holds no questions. Please try again.');
  return { title: onOneLine(title), questions };
}

export type GeneratedQuiz = ReturnType<typeof parseQuiz>;
