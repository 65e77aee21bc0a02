import { capitals, plain } from '../results/grading-rules';
import { MARK } from './list-marks';
import type { Line, Report } from './reading';

/** Notes and further answers in a key are compared like the rest of it, which no student types. */
const MORE_THAN_AN_ANSWER = [
  // "Newton (N)", "3/4 (fraction)", "1896 [1 pt]", but not "2 (x + 1)" or "iron (II) oxide"
  /(?:\p{L}{2}\s[([]|\S\s[([](?=\d+[)\]]|\d*\s?\p{L}{2}))(?![IV]+\) )/iu,
  // "storm or typhoon", "bagyo at iba pa"; but "Type O positive" is one answer
  /\S\s(?:(?:or|OR|o)\s|at iba pa|etc\b)/,
  // "Gomez, Burgos", "bagyo; storm", "Tempo: the speed", "Rizal - a hero"
  /\p{L},\s*\p{L}|\p{L}{2}\s*(?:;|:\s)|\p{L}{2}\s+[-–—=]\s\p{L}/u,
  /^(?:ans(?:wer)?|sagot)\s*[:.]/i,
];

/** What marks, numbers or encloses an answer: "- Rizal", "B) Rizal", "(Rizal)", "_Rizal_", "Rizal ✓". "(2, 3)" is a point. */
const WITHOUT_MARKS: [RegExp, string][] = [
  [new RegExp(`${MARK.source}\\s*(?=\\S{2})`, 'u'), ''],
  [/^(?:[*_`~«|:]+|[=>+]\s|\(?[a-d]\.?\)\s)\s*(?=\S{2})/i, ''],
  [/(?<=[\p{L}\d)\]]{2})\s*[*✓✔✅☑_`~»?;:,|\\]+$/u, ''],
  [/(?<=\p{L}{2})!$/u, ''],
  [/^['‘](.+)['’]$/, '$1'],
  [/^[([]([^()[\],+-]+)[)\]]$/, '$1'],
];
const bareAnswer = (key: string): string =>
  WITHOUT_MARKS.reduce((text, [mark, instead]) => text.replace(mark, instead), key);

/** Abbreviations such as "Jr." and "U.S.A." end with one. */
const FULL_STOP = /(?:[\p{L}\d]{3}|[\d%)])\.$/u;

/** What phones have on no key of their own, and what students type for it. */
const TYPED: Record<string, string> = { '×': 'x', '≤': '<=', '≥': '>=', '₱': '' };

/** The same answer without what few students type: "José", "A. Mabini", "m²", "1,000", "June 12, 1898", "5 eggs". */
const simplified = (answer: string): string =>
  plain(answer)
    .replace(/^"([^"]+)"$/, '$1')
    .replace(/[×≤≥₱]/g, sign => TYPED[sign])
    .normalize('NFD')
    // Not the stroke of "≠".
    .replace(/(?<=\p{L})[\u0300-\u036f]+/gu, '')
    .replace(/^[A-Z]\. (?=[A-Z]\w)/, '')
    .replace(/(\d),(?=\d{3}(?!\d))/g, '$1')
    .replace(/(\d), ?(?=\d{4}$)/, '$1 ')
    .replace(/^([\d.]+) (?:\p{Ll}{3,}|\p{Lu}{3,})$/u, '$1')
    .trim();

const UNIT = '(?:[ckm]?[mgl]|°c)(?![a-z])';
const BLANK_BEFORE_UNIT = new RegExp(`(\\d) (?=${UNIT}|[%°NJVW]$)`, 'gi');
const NO_BLANK_BEFORE_UNIT = new RegExp(`^([\\d.,]+)(?=${UNIT}$)`, 'i');

/** "5 cm", "x = 5" and "(2, 3)" without their blanks; "5cm" and "x=5" with some. */
function withOtherBlanks(answer: string): string {
  const close = answer.replace(BLANK_BEFORE_UNIT, '$1').replace(/ ([-+=÷<>]=?) |(?<=\d,) (?=[-\d])/g, '$1');
  if (close !== answer) return close;
  return answer.replace(NO_BLANK_BEFORE_UNIT, '$1 ').replace(/([\w)])([+=÷<>]=?)(?=[\w(])/g, '$1 $2 ');
}

/** How a page's format takes further answers. */
interface Advice {
  /** a line that holds more than one answer */
  tooMuch: string;
  /** another spelling to accept */
  also(spelling: string): string;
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
    report(
      'Students must type the full stop at its end too. Remove it if it is no part of the answer.',
      line,
    );
  }
  if (keys.some(key => MORE_THAN_AN_ANSWER.some(pattern => pattern.test(key)))) report(advice.tooMuch, line);
  for (const key of keys) {
    const answer = bareAnswer(key);
    const spelling = withOtherBlanks(simplified(answer));
    // Who asks for "Ñ" or "₱" means that sign.
    if (answer.length === 1 || accepted.map(capitals).includes(capitals(spelling))) continue;
    report(`Students who type "${spelling}" get no point. ${advice.also(spelling)}`, line, {
      isMinor: answer === key,
    });
  }
}
