import { KEY_SIGN } from './choices';

/** The two answers of such a part, the one for what is true first. */
const TRUTHS: [RegExp, [string, string]][] = [
  [/\btrue\b.*\bfalse\b/i, ['True', 'False']],
  [/\btama\b.*\b(?:mali|di[- ]tama)\b/i, ['Tama', 'Mali']],
  [/\bfact\b.*\bbluff\b/i, ['Fact', 'Bluff']],
  [/\bfact\b.*\bopinion\b/i, ['Fact', 'Opinion']],
  [/\bkatotohanan\b.*\bopinyon\b/i, ['Katotohanan', 'Opinyon']],
  [/\btsek\b.*\bekis\b/i, ['Tama', 'Mali']],
  [/\([/✓✔]\).*\(x\)/i, ['True', 'False']],
];

const IDENTIFICATION = /\b(?:identif|pagkilala|pagkakakilanlan|tukuyin)/i;
const FILL_BLANKS = /\b(?:fill[ -]in|punan)/i;

const PART = String.raw`(?:(?:test|part|set|bahagi|pagsusulit|gawain|section)\s*)?(?:\b(?:[IVX]+|[A-H]|\d)\b)?\s*[.:)–-]*[\s${KEY_SIGN}]*`;
const KINDS =
  'multiple[ -]?choice|maramihang pagpili|true or false|modified true|tama o mali|identification|pagkilala|pagkakakilanlan|enumeration|enumerasyon|pag-?iisa-?isa|matching|pagtatapat|fill[ -]in|essay|sanaysay|problem solving|vocabulary|reading comprehension|pag-unawa|talasalitaan|subukin|tayahin|pagsasanay';
const DIRECTIONS = '(?:general )?(?:directions?|instructions?)|(?:mga )?(?:panuto|direksi?yon|tagubilin)';
const HEADING = new RegExp(`^${PART}(?:${KINDS}|(?:${DIRECTIONS})\\b)`, 'i');
const NUMBERED_PART = /^(?:(?:test|part|bahagi|section)\s+(?:[IVX]+|[A-H]|\d)\b)/i;
const ROMAN_PART = /^[IVX]+(?:[.:)]|\s?[–-]\s)/;
const LETTERED_PART = /^[A-H][.)]\s/;
const DIRECTIVE =
  /^(?:choose|read|write|encircle|identify|solve|give|underline|complete|fill|arrange|tell|piliin|basahin|isulat|bilugan|tukuyin|sagutin|ibigay|salungguhitan|punan|kumpletuhin|lutasin)\b/i;

/** Wishes, and what is for teachers */
const ASIDE =
  /^\W*(?:good ?luck|god bless|end\W*$|end of|nothing follows|wakas|page \d|explanation|rationale|paliwanag)/i;
const PAGE_NUMBER = /^\W*\d+\W*$/;
const SIGNED =
  /^\W*(?:(?:prepared|checked|noted|reviewed|approved|submitted)\b.{0,20}\bby\b|inihanda|iwinasto|sinuri ni)/i;

const isHeading = (line: string): boolean =>
  [HEADING, NUMBERED_PART, ROMAN_PART].some(pattern => pattern.test(line));

/** Statements within a question begin with I, so it has no "IV." without one. */
const isLaterPart = (line: string, question: string): boolean =>
  /^(?:II+|I?V|VI+)[.:)]/.test(line) && !/\bI[.:)]/.test(question);

/**
 * Whether a line belongs to no question. The statements and steps of one can be numbered or begin like directions too,
 * so these end it only once it is whole.
 */
export const endsQuestion = (line: string, isWhole: boolean, question = ''): boolean =>
  !/^\p{Ll}/u.test(line) &&
  ([HEADING, ASIDE, SIGNED].some(pattern => pattern.test(line)) ||
    isLaterPart(line, question) ||
    (isWhole && (isHeading(line) || DIRECTIVE.test(line) || PAGE_NUMBER.test(line))));

/** "For items 5-7" or "Para sa bilang 5 at 6" */
const RANGE =
  /^.*?\b(?:items?|numbers?|nos?\.?|questions?|bilang|blg\.?|aytem)\s*(\d+)\s*(?:[-–&]|to|and|hanggang|at)\s*(\d+)\s*[.,:;)]*\s*/i;
const SOURCE =
  /\b(?:read|refer|study|based on|basahin|suriin|batay|pag-aralan|unawain)\b.*\b(?:passage|selection|story|poem|paragraph|text|dialog(?:ue)?|situation|seleksi?yon|talata|kuwento|kwento|tula|teksto|sanaysay|usapan|sitwasyon)\b/i;

const GENERAL =
  /\b(?:letters?|titik|letra|answers?|sagot|carefully|mabuti|maigi|each|bawat|following|sumusunod|questions|tanong|sheet|paper|questionnaire|papel|(?:ball)?pen|erasures?|points?|puntos|encircle|bilugan|choice|panuto)\b/i;
/** Without these, no question can be answered. */
export const PARTICULAR =
  /\b(?:mean|opposite|synonym|antonym|underlin|kahulugan|kasingkahulugan|kasalungat|salungguhit|may salungguhit)/i;

/** What the lines above a question say about it and those that follow. */
export interface Section {
  /** the answers of all its questions, the one for what is true first */
  truths?: [string, string];
  /** students write the answers of its questions */
  typed?: 'identification' | 'fill-blanks';
  directions: string;
  /** what of them its questions need, where these ask nothing themselves */
  task: string;
  /** a text to read, and the numbers of its questions if they are told */
  passage: string;
  range?: [number, number];
}

const NO_SECTION: Section = { directions: '', task: '', passage: '' };

/** The sentences that say more than how to answer. */
const taskIn = (text: string): string =>
  (text.match(/[^.!?:]+[.!?:]?/g) ?? [])
    .filter(sentence => /\S\s+\S+\s+\S/.test(sentence))
    .filter(sentence => PARTICULAR.test(sentence) || !(GENERAL.test(sentence) || SOURCE.test(sentence)))
    .join('')
    .trim();

/** Reads what stands between two questions, or above the first. `others` may be anything. */
export function readSection(lines: string[], before = NO_SECTION): { section: Section; others: string[] } {
  const signed = lines.findIndex(line => SIGNED.test(line));
  // Below "Prepared by" stand names.
  const own = signed < 0 ? lines : lines.slice(0, signed);
  const filled = own.filter(line => line && !ASIDE.test(line) && !PAGE_NUMBER.test(line));
  const lead = filled.findIndex(line => RANGE.test(line) || SOURCE.test(line));
  const below = lead < 0 ? [] : filled.slice(lead + 1).filter(line => !isHeading(line));
  const headings = filled.filter(
    line =>
      !below.includes(line) &&
      (isHeading(line) ||
        [LETTERED_PART, DIRECTIVE, ...TRUTHS.map(([named]) => named)].some(one => one.test(line))),
  );
  const section = headings.length ? readHeadings(headings.join(' ')) : before;
  const [, from, to] = RANGE.exec(filled[lead] ?? '') ?? [];
  const passage = below.join(' ') || (from && taskIn(filled[lead].replace(RANGE, '')));
  return {
    section: passage
      ? { ...section, passage, range: from ? [Number(from), Number(to)] : undefined }
      : section,
    others: filled.filter((line, at) => at !== lead && !below.includes(line) && !headings.includes(line)),
  };
}

const withoutTitle = (text: string): string =>
  text
    .replace(HEADING, '')
    .replace(/^(?:(?:test|part|bahagi|section)\s+)?(?:[IVX]+|[A-H]|\d)\s*[.:)–-]/i, '')
    .replace(/^[\W_]+/, '');

function readHeadings(text: string): Section {
  const truths = TRUTHS.find(([pattern]) => pattern.test(text))?.[1];
  const typed = IDENTIFICATION.test(text)
    ? 'identification'
    : FILL_BLANKS.test(text)
      ? 'fill-blanks'
      : undefined;
  // "II. Multiple Choice. Directions: …"
  const directions = withoutTitle(withoutTitle(text));
  return { truths, typed, directions, task: truths ? '' : taskIn(directions), passage: '' };
}
