import { comparable, withPlainSigns } from '../results/grading-rules';
import { ITEM_MARK } from './list-marks';
import type { Line, Report } from './reading';

/** Signs that a key holds more than the answer: notes and further answers, which no student types. */
const MORE_THAN_AN_ANSWER = [
  // "Newton (N)", but not "iron (II) oxide"
  /\p{L}{2}\s[([](?![IV]+\) )/iu,
  // "3/4 (fraction)" and "1896 [1 pt]", but not "2 (x + 1)"
  /\S\s[([](?=\d+[)\]]|\d*\s?\p{L}{2})(?![IV]+\) )/iu,
  // "storm or typhoon" and "bagyo at iba pa", but not "Type O positive"
  /\S\s(?:(?:or|OR|o)\s|at iba pa|etc\b)/,
  // "Gomez, Burgos"
  /\p{L},\s*\p{L}/u,
  // "bagyo; storm" and "Tempo: the speed"
  /\p{L}{2}\s*(?:;|:\s)/u,
  // "Rizal - a hero"
  /\p{L}{2}\s+[-–—=]\s\p{L}/u,
  // "Sagot: Rizal"
  /^(?:ans(?:wer)?|sagot)\s*[:.]/i,
];

/** What marks, numbers or encloses an answer, with what stays of it. */
const ANSWER_MARKS: [RegExp, string][] = [
  // "- Rizal" and "1. Rizal"
  [new RegExp(`${ITEM_MARK.source}\\s*(?=\\S{2})`, 'u'), ''],
  // "*Rizal", "= Rizal" and "B) Rizal"
  [/^(?:[*_`~«|:]+|[=>+]\s|\(?[a-d]\.?\)\s)\s*(?=\S{2})/i, ''],
  // "Rizal_", "Rizal ✓" and "Rizal;"
  [/(?<=[\p{L}\d)\]]{2})\s*[*✓✔✅☑_`~»?;:,|\\]+$/u, ''],
  // "Rizal!", but not "5!"
  [/(?<=\p{L}{2})!$/u, ''],
  // "'Rizal'"
  [/^['‘](.+)['’]$/, '$1'],
  // "(Rizal)", but not the point "(2, 3)"
  [/^[([]([^()[\],+-]+)[)\]]$/, '$1'],
];
const withoutAnswerMarks = (key: string): string =>
  ANSWER_MARKS.reduce((text, [mark, rest]) => text.replace(mark, rest), key);

/** "Rizal." and "50%.", but not "Jr." and "U.S.A." */
const FULL_STOP = /(?:[\p{L}\d]{3}|[\d%)])\.$/u;

/** What phones have on no key of their own, and what students type for it. */
const TYPED_SIGNS: Record<string, string> = { '≤': '<=', '≥': '>=', '₱': '' };

/** The same answer without what few students type. */
const simplified = (answer: string): string =>
  withPlainSigns(answer)
    .replace(/^"([^"]+)"$/, '$1')
    .replace(/[≤≥₱]/g, sign => TYPED_SIGNS[sign])
    .normalize('NFD')
    // "José", but not the stroke of "≠"
    .replace(/(?<=\p{L})[\u0300-\u036f]+/gu, '')
    // "A. Mabini"
    .replace(/^[A-Z]\. (?=[A-Z]\w)/, '')
    // "1,000"
    .replace(/(\d),(?=\d{3}(?!\d))/g, '$1')
    // "June 12, 1898"
    .replace(/(\d), ?(?=\d{4}$)/, '$1 ')
    // "5 eggs" and "5 KILOS"
    .replace(/^([\d.]+) (?:\p{Ll}{3,}|\p{Lu}{3,})$/u, '$1')
    .trim();

const UNIT = '(?:[ckm]?[mgl]|°c)(?![a-z])';
/** "5 cm" and "25 %" */
const BLANK_BEFORE_UNIT = new RegExp(`(\\d) (?=${UNIT}|[%°NJVW]$)`, 'gi');
/** "5cm" */
const NO_BLANK_BEFORE_UNIT = new RegExp(`^([\\d.,]+)(?=${UNIT}$)`, 'i');

/** "5 cm", "x = 5" and "(2, 3)" without their blanks; "5cm" and "x=5" with some. */
function withOtherBlanks(answer: string): string {
  const close = answer
    .replace(BLANK_BEFORE_UNIT, '$1')
    // "x = 5" and "(2, 3)"
    .replace(/ ([-+=÷<>]=?) |(?<=\d,) (?=[-\d])/g, '$1');
  if (close !== answer) return close;
  return (
    answer
      .replace(NO_BLANK_BEFORE_UNIT, '$1 ')
      // "x=5"
      .replace(/([\w)])([+=÷<>]=?)(?=[\w(])/g, '$1 $2 ')
  );
}

/** How a page's format takes further answers. */
interface Advice {
  /** for a line that holds more than one answer */
  moreThanAnAnswer: string;
  /** how to accept another spelling too */
  acceptToo(spelling: string): string;
}

/**
 * Blanks, accents and punctuation count in typed answers, so a teacher should know which right ones her key refuses.
 * `keys` are the answers on this line, `accepted` all of the question.
 */
export function checkTypedKeys(
  line: Line,
  keys: string[],
  accepted: string[],
  advice: Advice,
  report: Report,
): void {
  if (keys.some(key => FULL_STOP.test(key))) {
    report('Students must type the period at its end too. Remove it if it is no part of the answer.', line);
  }
  if (keys.some(key => MORE_THAN_AN_ANSWER.some(pattern => pattern.test(key))))
    report(advice.moreThanAnAnswer, line);
  for (const key of keys) {
    const answer = withoutAnswerMarks(key);
    const spelling = withOtherBlanks(simplified(answer));
    // Who asks for "Ñ" or "₱" means that sign.
    if (answer.length === 1 || accepted.map(comparable).includes(comparable(spelling))) continue;
    report(`Students who type "${spelling}" get no point. ${advice.acceptToo(spelling)}`, line, {
      isMinor: answer === key,
    });
  }
}
