import { countAsked } from '../enumeration';
import type { PageType } from '../question';
import { QUESTION_TYPES } from '../question-types';
import { inParts, splitAnswerKey } from './answer-key';
import { type Choice, choiceLetter, KEY_SIGN, readChoice } from './choices';
import { beginsPart, taskOf, truthsNamedBy } from './directions';
import { type Item, readItems } from './items';
import { typedLines } from './typed-lines';

/** How keys say of a statement that it is true, or isn't */
const VERDICTS = [/^(?:[t✓✔/☺]|true|tama|correct|wasto)$/, /^(?:[fmx☹]|false|mali|wrong|incorrect|di\W.+)$/];

/** The right choice. An answer can also name its text ("Manila", "B. Manila") or of two the first letter. */
function rightChoice(answer: string, choices: Choice[]): Choice | undefined {
  const said = answer.replace(/[\s.]+$/, '').toLowerCase();
  const named = (name?: string) => choices.find(({ text }) => text.toLowerCase() === name);
  const [, letter, rest] = /^\W*([a-h])(?:\W+((?!.* b[.)]).*)|$)/.exec(said) ?? [];
  const byLetter = choices.find(choice => choice.letter === letter?.toUpperCase());
  // Not where "A. Manila" is choice B, nor by "A city in Luzon" or "a. 38 b. 40": that key would be a guess.
  const meant = named(rest && said) ?? named(rest) ?? (/^a [a-z]/.test(said) ? undefined : byLetter);
  const right = (meant === byLetter && byLetter) || named(said);
  if (right || !said || choices.length !== 2) return right;
  const byInitial = choices.find(({ text }) => text.toLowerCase().startsWith(said));
  return byInitial ?? choices.find(({ text }, at) => truthsNamedBy(text)[0] && VERDICTS[at].test(said));
}

/** A letter alone does, but not where students write it: "A if …", "a or an", "c_t", Roman numbers, or a long list. */
const namesChoice = (answer: string, task: string): boolean =>
  /^\W*[a-h]\W*$/i.test(answer) &&
  !/(?<!hanay) [A-H]\W+(?:if|for|when|kung)\b|Roman|\/ [Ee]\. |\ba(?:,| or) an\b|\p{L}_+\p{L}/u.test(task);

/** One question in the format of the page type that it fits, with all that students need to read for it. */
function write({ question, count, answer, choices, section }: Item, pageType: PageType): [PageType, string] {
  // "A. Simile  B. Metaphor" can stand once, above all questions of a part.
  const lettered = section.texts.map(({ line }) => line).filter(choiceLetter);
  const list = choices[0] ? [] : lettered.slice(lettered.findLastIndex(line => choiceLetter(line) === 'A'));
  const isShared = list[1] && !list[4];
  const task = taskOf({ texts: section.texts.filter(({ line }) => !isShared || !list.includes(line)) });
  const text = [task, question].filter(Boolean).join(/[\p{L}\d]$/u.test(task) ? ': ' : ' ');
  const own = isShared ? list : choices[0] ? choices : (section.truths ?? truthsNamedBy(answer));
  const lines = own.map(readChoice).map(({ letter, text }) => `${letter}) ${text}`);
  if (lines[0]) return ['multiple-choice', [`Q: ${text}`, ...lines.sort()].join('\n')];
  const isTyped = (/[^_]/.test(question) || count > 1) && !namesChoice(answer, text);
  // "solid, liquid, and gas", or what a key lists by numbers. "June 12, 1898" is one answer.
  const answers = answer.split(answer.includes('\n') ? '\n' : /[,;\s]\s*(?:and|at)\s+|[,;]\s+(?=\p{L})/u);
  const size = answer ? answers.length : countAsked(question);
  if (size > 1 && [count, answer && countAsked(question)].includes(size))
    return ['enumeration', `ENUM: ${text}\nANSWERS:\n- ${answers.join('\n- ')}`];
  const isFill = /_{2,}/.test(text) && /fill|punan/i.test(pageType + section.texts.map(one => one.line));
  const hasOwnType = isTyped && (answer || (pageType === 'multiple-choice' && !section.hasChoices));
  const type = hasOwnType ? (isFill ? 'fill-blanks' : 'identification') : pageType;
  return [type, `${QUESTION_TYPES[type].keyword} ${text.replace(/_{2,}/g, blank => blank.padEnd(5, '_'))}`];
}

/** A test as it stands on paper, in the text format of the page types that it needs. Empty if the text is no such test. */
export function readPrintedTest(text: string, pageType: PageType): Map<PageType, string> {
  const { test, key } = splitAnswerKey(typedLines(text));
  const items = inParts(readItems(test));
  for (const item of items) {
    const { number, part, count, choices, section } = item;
    const own = key.filter(one => one.part === part && one.number >= number && one.number < number + count);
    const listed = key.splice(key.indexOf(own[0]), Math.min(own.length, count));
    // A test that is bold all over has no key in it.
    const [marked, another] = choices.map(readChoice).filter(({ isMarked }) => isMarked);
    item.answer ||= listed.map(({ answer }) => answer).join('\n') || (!another && marked?.letter) || '';
    // "Write TRUE, or change the underlined word", "YES if it is true": other answers tell that all are written.
    const isAsked = !choices[0] && section.texts.some(({ line, text }) => text || line.includes(item.answer));
    if (item.answer && isAsked && section.truths && !rightChoice(item.answer, section.truths.map(readChoice)))
      Object.assign(section, { truths: [], texts: section.texts.map(one => ({ ...one, text: one.line })) });
  }
  // An answer without its question tells that one was not recognised.
  const unused = key.map(({ number, answer }) => ` ${number}. ${answer}`).join('');
  if (unused) items.at(-1)?.others.push(`Answer key:${unused}`);
  const pages = new Map<PageType, string>();
  for (const item of items) {
    const [type, question] = write(item, pageType);
    const answered = (item.answer && withAnswer(item.answer, question)) || question;
    // Below an enumeration, each line would be an answer.
    const others = item.others.join('\n').replace(/^(?=.)/, type === 'enumeration' ? 'ENUM: ' : '');
    // Nothing would be said of lines above the first question of a page.
    const blocks = [pages.get(type), answered, others].filter(Boolean);
    pages.set(type, blocks.join('\n\n').replaceAll(KEY_SIGN, ''));
  }
  // Without choices and answers, directions tell short questions from other numbered lines.
  const sign = items.some(({ section }) => section.texts[0]) ? /^(?:A[)N]|ID:|FILL:)/m : /^A[)N]/m;
  return sign.test([...pages.values()].join('\n')) ? pages : new Map();
}

/** The letter of a choice, or what is said of statements */
const CHOSEN = /^\W*(?:[a-h](?:[.)]| [–-] ).*|[a-hmtx✓✔/]|true|false|tama|mali|fact|bluff|opinion)\W*$/i;
/** "II.", "Gawain 2", "B.", "ARTS" or "Multiple Choice" in front of answers that may be for other questions */
const LATER_PART =
  /^\D*\b(?:[IV]{2,}|[B-HV]|ARTS|P\.?E|PHYSICAL|HEALTH|\w+ [2-9])\b|(?<!\n)^I\b|^(?:multiple|marami)/im;

/** A question of a page with its answer. Empty if none of its choices is meant; one without any stays as it is. */
function withAnswer(answer: string, text = ''): string {
  const question = text.replace(/\nANSWER:.*|\s*\[correct\]$/gim, '');
  const right = rightChoice(answer, (question.match(/^[A-H]\.?\).*/gim) ?? []).map(readChoice));
  if (right) return question.replace(RegExp(`^${right.letter}\\.?\\).*`, 'im'), '$& [correct]');
  if (/^(?:ID|FILL):/i.test(question) && !namesChoice(answer, question))
    return question.replace(/$/m, () => `\nANSWER: ${answer}`);
  return /^Q:(?![\s\S]*^A\.?\))/im.test(question) ? question : '';
}

/** The questions of a page with the answers of a list that comes by itself. Empty if it is none, or `refuse` hears why. */
export function withAnswerKey(page: string, list: string, refuse?: (reason: string) => void): string {
  const [above, ...questions] = `\n${page}`.split(/^(?=(?:Q|ID|FILL|ENUM):)/im);
  const lines = typedLines(list);
  // Without a heading, letters among the answers tell it from further questions. A table can name its columns.
  const isList = lines.every(line => /^\w?\W*(?:\d|$)|\t.*(?:ans|sag)/i.test(line) || beginsPart(line));
  const { test, key } = splitAnswerKey(isList ? ['Answer key', ...lines] : lines);
  const chosen = key.filter(({ answer }) => CHOSEN.test(answer));
  if (!questions[0] || !key[0] || test.some(Boolean) || (isList && !chosen[0])) return '';
  // The page has no numbers. It takes all answers of its kind in their order, or else those for its next questions.
  const ofKind = /^(?:ID|FILL):/i.test(questions[0]) ? key.filter(one => !chosen.includes(one)) : chosen;
  const whole = [key, ofKind].find(answers => ofKind[0] && answers.length === questions.length);
  const isNext = (!isList || ofKind.length === key.length) && !LATER_PART.test(list);
  let place = whole ? 0 : questions.findIndex(text => isNext && !/\[correct\]|^ANSWER:/im.test(text));
  for (const { number, answer } of whole ?? key) {
    questions[place] = whole || number === place + 1 ? withAnswer(answer, questions[place]) : '';
    if (questions[place++]) continue;
    refuse?.(`"${number}. ${answer}" fits no question of this page, or more than one`);
    return '';
  }
  return (above + questions.join('')).slice(1);
}
