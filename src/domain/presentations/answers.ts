import { isMap, type Row } from '../basics/wire';
import { readableText } from '../readable-text';
import { isNothing, isQuestion, PLACES, questionOf } from '../reply-fields';
import { withSets } from '../tools/matching-sets';
import { ANSWER_KEY, isWorksheetSlide, type Slide } from './deck';
import { isChoice, isNumbered, numberOf, tableRows } from './points';

/** Models put a question's answer and its reason beside it, where slides and worksheets would show them to the class. */

/** The labels of both in a text. */
const ANSWER = String.raw`(?:(?:correct|right|expected|possible|sample|suggested|tamang|wastong|mga) )*(?:answers?|ans\.?|sagot)(?: key)?|${ANSWER_KEY}|(?:the )?correct answer is|(?:ang )?tamang sagot ay`;
const REASON = PLACES.reason.source;

/** `{"type": "true_false"}` */
const TRUE_OR_FALSE = /^(?:true|tama).{0,4}(?:false|mali)$/i;

/** The question's lines as a model would write them in a text: its answer and reason come last, with their labels. */
function questionText(record: Row): string {
  const { question, reason, ...others } = questionOf(withSets(record));
  // What explains an open question is its answer.
  const isOpen = !others.answer && !others.solution && !others.choices.length;
  // Nothing else tells pupils to judge a statement.
  const task = Object.values(record).find(value => TRUE_OR_FALSE.test(String(value)));
  const asked = task && !others.choices.length ? `${question} (${String(task).replace('_', '/')})` : question;
  return readableText({ question: asked, ...others, [isOpen ? 'answer' : 'rationale']: reason });
}

/** The same value with a text for each record that is a question. Of several, each has its number. */
export function withQuestionTexts(value: unknown): unknown {
  if (isQuestion(value)) return questionText(value);
  if (isMap(value))
    return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, withQuestionTexts(inner)]));
  if (!Array.isArray(value)) return value;
  const questions = value.filter(isQuestion);
  return value.map(item => {
    const text = withQuestionTexts(item);
    if (!isQuestion(item) || questions.length < 2 || isNumbered(String(text))) return text;
    const own = Object.keys(item).find(
      name => /number|^(?:item|no|id|bilang)$/i.test(name) && Number(item[name]),
    );
    return `${own ? item[own] : questions.indexOf(item) + 1}. ${text}`;
  });
}

/** What follows it on its slide are all answers. */
const KEY_HEADING = new RegExp(String.raw`^\W*(?:${ANSWER})\W*$`, 'i');

type Cut = (line: string) => [rest: string, found: string];

/**
 * What stands after a label on a line of its own, in brackets or after a sentence. "Choose the correct answer: A or B" has
 * none, and "Sagot: ____" is for the pupils.
 */
function cutAt(label: string): Cut {
  const labelled = new RegExp(
    String.raw`^(|.*?(?:[.?!)_"”]\s+|[([]\s*|\s[–—→-]+\s*|\s[A-H][.)]\s[^:]*\s))[^\p{L}\p{N}([_]*(?:${label})(?:\s*[:=]|(?<= is| ay)\s)\s*(?!_)(?=.*[\p{L}\p{N}\p{Sm}]|[–-]$)(.+)$`,
    'iu',
  );
  return line => {
    const [, before, text] = labelled.exec(line) ?? [];
    if (!text) return [line, ''];
    const rest = before.replace(/[\s([–—→-]+$/, '');
    const found = /[([]\s*$/.test(before) ? text.replace(/[)\]]\s*$/, '') : text;
    return [/^\s*(?:\d*|[A-H])[.)]?$/i.test(rest) ? '' : rest, found.trim()];
  };
}

/** "✅ B. Condensation", "B. Condensation (correct)" */
const MARK =
  /^\W*[✅✔✓☑]\uFE0F?\s*|\s*(?:\(?[✅✔✓☑]\uFE0F?\)?|[(←–—-]+\s*(?:correct|tama|(?:correct |tamang )?(?:answer|sagot))\)?)\s*$/iu;

const cutMark: Cut = line => {
  const rest = line.replace(MARK, '');
  return rest !== line && isChoice(rest) ? [rest, rest.replace(/\W/g, '')[0]] : [line, ''];
};

/** Pupils fill in a table's column of answers. */
function cutColumn([header = '']: string[]): Cut {
  const at = tableRows([header])[0]?.findIndex(cell => KEY_HEADING.test(cell)) ?? -1;
  return line => {
    const [cells = []] = tableRows([line]);
    const found = cells[at] ?? '';
    if (cells.length < 2 || line === header || !/[\p{L}\p{N}]/u.test(found)) return [line, ''];
    return [cells.map((cell, column) => (column === at ? '____' : cell)).join(' | '), found];
  };
}

const wordsIn = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+|\p{Sm}/gu) ?? [];
const isIn = (whole: string, text: string) => wordsIn(text).every(word => wordsIn(whole).includes(word));

const VERDICT = 'true|false|tama|mali|fact|bluff|opinion';
const IS_VERDICT = new RegExp(`^(?:${VERDICT})$`, 'i');
/** "Umulan nang malakas. (SANHI)", "Ang buwan ay bituin – MALI" */
const ENDING = new RegExp(String.raw`^(.*\S)\s*(?:[([]([^()[\]]+)[)\]]|\s[–—→-]+\s(${VERDICT}))\W*$`, 'i');
/** How hard a question is, what it scores and how it is to be done, a sentence, or what to choose from. */
const REMARK =
  /^(?:\d+ ?(?:p(?:oin)?ts?|puntos|min)|remember|understand|apply|applic|analy|evaluat|creat|knowledge|comprehen|synthe|[hl]ots|easy|average|difficult|pag-?(?:alala|unawa|lalapat|susuri|tataya|likha)|madali|mahirap|level|antas|by |think|pair|share|group|individual|hint|see|explain|give|choose|write|tingnan|ipaliwanag|magbigay|isulat)|[.?!]$|\p{L}{2}(?: ?\/ ?| or | o )\p{L}{2}|^[^\p{L}\p{N}\p{Sm}]*$/iu;

/**
 * What stands behind a question or a blank is its answer, and so is what repeats over the list, or stands in its title or
 * directions. The m of "Length (m)" is a unit. A key that says something else shows that the list has no answers.
 */
function cutEnding(title: string, lines: string[], key: string): Cut {
  const endOf = (line: string) => {
    const [, rest = line, inBrackets = '', text = inBrackets] = ENDING.exec(line) ?? [];
    return REMARK.test(text) ? [line, ''] : [rest, text];
  };
  const endings = lines.map(line => endOf(line)[1].toLowerCase()).filter(Boolean);
  const isRepeated = new Set(endings).size < endings.length;
  const directions = [title, ...lines.filter(line => !endOf(line)[1])].join(' ');
  const areNamed = endings.every(text => text.length > 2 && isIn(directions, text));
  return line => {
    const [rest, text] = endOf(line);
    const isSentence = /[.!"”]$/.test(rest);
    const isVerdict = IS_VERDICT.test(text) || (isSentence && /^[tfm]$/i.test(text));
    const isOfList = areNamed || (isSentence && (isRepeated || isIn(directions, text)));
    const isAnswer = (/\?\W*$|__/.test(rest) || isOfList) && (!key || isIn(key, text));
    return isVerdict || isAnswer ? [rest, text] : [line, ''];
  };
}

/** A question or its choices. What gives a reason elsewhere is content: "Claim: …", "Evidence: …", "Reasoning: …". */
const ASKS = /[?=]|__|^\W*(?:(?:\d+|[A-H])[.)][^:]+$|problem.*\d)/iu;

const withoutLabel = (text: string, label: string) =>
  text.replace(new RegExp(String.raw`^\s*(?:(?:${label})\s*[:=]\s*)`, 'i'), '');

/** A slide's own field with what was found among its points. Often one of them repeats the other. */
function joined(own: string, found: string, separator: string): string {
  if (isIn(own, found.replace(/^\d+\. /, ''))) return own;
  const parts = isIn(found, own) ? [found] : [own, found];
  return parts.join(separator).replace(/(?<=\p{L}{3})\.(?=; )/gu, '');
}

/** Such a slide also shows questions before their answers. */
const ASKS_CLASS = /review|balik-? ?aral|drill|true or false|tama o mali/i;

/** Moves answers and reasons from a slide's points into its own fields, which bring their own labels. */
export function takeAnswers(slide: Slide): Slide {
  const { contentPoints, title } = slide;
  const [answer, rationale] = [slide.answer, slide.rationale].map(text => (isNothing(text) ? '' : text));
  const isForPupils = isWorksheetSlide({ ...slide, answer }) || ASKS_CLASS.test(`${slide.part} ${title}`);
  const asks = (line: string) => isForPupils && ASKS.test(line);
  const hasQ = isForPupils && contentPoints.some(point => /^\W*Q ?\d*[:.]/i.test(point));
  const label = hasQ ? String.raw`${ANSWER}|A ?\d*` : ANSWER;
  const keyAt = contentPoints.findIndex(point => KEY_HEADING.test(point));
  const last =
    keyAt > 0 && (isForPupils || slide.contentType !== 'twoColumn') ? contentPoints.slice(keyAt + 1) : [];
  // Below "Answer:", blanks and further questions are for pupils.
  const key = /__|[?:]\s*$/m.test(last.join('\n')) ? [] : last;
  const questions = key.length ? contentPoints.slice(0, keyAt) : contentPoints;
  const [reasons, answers]: string[][] = [[], []];
  const cuts: [found: string[], cut: Cut, isAfterQuestion?: boolean][] = [
    [answers, cutMark],
    [reasons, cutAt(REASON), true],
    [answers, cutAt(label)],
  ];
  const items = questions.filter(isNumbered);
  if (isForPupils) {
    cuts.push([answers, cutAt('solution|solusyon'), true], [answers, cutColumn(questions)]);
    const lines = questions.flatMap(point => point.split('\n'));
    cuts.push([answers, cutEnding(title, lines, [answer, ...key].join(' ').trim())]);
  }

  // Among several questions, an answer tells the number of its own.
  let number = '';
  let isAsked = false;
  const points = questions.flatMap(point => {
    const lines = point.split('\n').flatMap(line => {
      if (items[1] && isNumbered(line)) number = `${numberOf(line)}. `;
      let left = line;
      for (const [found, cut, isAfterQuestion] of cuts) {
        const [rest, text] = cut(left);
        if (!text || (isAfterQuestion && (text.endsWith('?') || !(isAsked || asks(rest))))) continue;
        const isWholeKey = isNumbered(text) || /^1 ?[-–] ?[A-Z]\b/i.test(text);
        found.push(isWholeKey ? text : number + text);
        left = rest;
      }
      isAsked = left !== line || asks(line);
      return left || !line ? left : [];
    });
    return lines.length ? lines.join('\n') : [];
  });

  answers.push(...key);
  const real = answers.every(text => isNothing(text.replace(/^\d+\. /, ''))) ? [] : answers;
  const allAnswers = joined(withoutLabel(answer, label), [...new Set(real)].join('; '), '; ');
  if (!allAnswers && !answers.length) return { ...slide, answer, rationale };
  const reason = joined(withoutLabel(rationale, REASON), reasons.join('\n'), '\n');
  return { ...slide, contentPoints: points, answer: allAnswers, rationale: reason };
}
