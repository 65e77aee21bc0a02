/** The two answers of such a part, the one for what is true first. */
const TRUTHS: [RegExp, [string, string]][] = [
  [/\btrue\b.*\bfalse\b/i, ['True', 'False']],
  [/\btama\b.*\b(?:mali|di[- ]tama)\b/i, ['Tama', 'Mali']],
  [/\bfact\b.*\bbluff\b/i, ['Fact', 'Bluff']],
  [/\bfact\b.*\bopinion\b/i, ['Fact', 'Opinion']],
  [/\bkatotohanan\b.*\bopinyon\b/i, ['Katotohanan', 'Opinyon']],
];

const IDENTIFICATION = /\b(?:identif|pagkilala|tukuyin)/i;
const FILL_BLANKS = /\b(?:fill[ -]in|punan)/i;

const PART = String.raw`(?:(?:test|part|set|bahagi|pagsusulit|gawain|section)\s*)?(?:\b(?:[IVX]+|[A-H]|\d)\b)?\s*[.:)–-]*\s*`;
const KINDS =
  'multiple[ -]?choice|maramihang pagpili|true or false|modified true|tama o mali|identif|pagkilala|enumera|pag-?iisa-?isa|matching|pagtatapat|fill[ -]in|essay|sanaysay|problem solving|vocabulary|reading comprehension|pag-unawa|talasalitaan';
const DIRECTIONS = '(?:general )?(?:directions?|instructions?)|(?:mga )?(?:panuto|direksi?yon|tagubilin)';
const HEADING = new RegExp(`^${PART}(?:${KINDS}|(?:${DIRECTIONS})\\b)`, 'i');
const NUMBERED_PART = /^(?:(?:test|part|bahagi|section)\s+(?:[IVX]+|[A-H]|\d)\b|[IVX]+[.:)–-])/i;

const FOOTER =
  /^\W*(?:prepared|checked|noted|reviewed|approved|inihanda|iwinasto|good ?luck|god bless|end of|wakas|page \d|-?\s*\d+\s*-?$)/i;

/** Statements of one question are numbered I, II and III too, so that alone makes a heading only between questions. */
const isHeading = (line: string, isBetween: boolean): boolean =>
  HEADING.test(line) || (isBetween && NUMBERED_PART.test(line));

export const endsQuestion = (line: string, isWhole: boolean): boolean =>
  isHeading(line, isWhole) || FOOTER.test(line);

/** "For items 5-7" or "Para sa bilang 5 at 6" */
const RANGE =
  /^.*?\b(?:items?|numbers?|nos?\.?|questions?|bilang|blg\.?|aytem)\s*(\d+)\s*(?:[-–&]|to|and|hanggang|at)\s*(\d+)\s*[.,:;)]*\s*/i;
const SOURCE =
  /\b(?:read|refer|study|based on|basahin|suriin|batay|pag-aralan|unawain)\b.*\b(?:passage|selection|story|poem|paragraph|text|dialog(?:ue)?|situation|seleksi?yon|talata|kuwento|kwento|tula|teksto|sanaysay|usapan|sitwasyon)\b/i;

const GENERAL =
  /\b(?:letters?|titik|letra|answers?|sagot|carefully|mabuti|maigi|each|bawat|following|sumusunod|sheet|papel|erasures?|points?|puntos|encircle|bilugan|choice|panuto)\b/i;
const PARTICULAR =
  /\b(?:mean|opposite|synonym|antonym|underlin|kahulugan|kasingkahulugan|kasalungat|salungguhit|may salungguhit)/i;

/** What the lines above a question say about it and those that follow. */
export interface Section {
  /** the answers of all its questions, the one for what is true first */
  truths?: [string, string];
  /** students write the answers of its questions */
  typed?: 'identification' | 'fill-blanks';
  /** what its questions ask, where they don't say so themselves */
  task: string;
  /** a text to read, and the numbers of its questions if they are told */
  passage: string;
  range?: [number, number];
}

const NO_SECTION: Section = { task: '', passage: '' };

/** Reads what stands between two questions, or above the first. `others` may be anything. */
export function readSection(lines: string[], before = NO_SECTION): { section: Section; others: string[] } {
  const filled = lines.filter(line => line && !FOOTER.test(line));
  const headings = filled.filter(line => isHeading(line, true));
  const section = headings.length ? readHeadings(headings.join(' ')) : before;
  const lead = filled.findIndex(line => RANGE.test(line) || SOURCE.test(line));
  const texts = filled.slice(lead + 1).filter(line => !headings.includes(line));
  const [, from, to] = RANGE.exec(filled[lead] ?? '') ?? [];
  const passage = texts.join(' ') || (from && filled[lead].replace(RANGE, ''));
  if (lead < 0 || !passage) return { section, others: filled.filter(line => !headings.includes(line)) };
  return {
    section: { ...section, passage, range: from ? [Number(from), Number(to)] : undefined },
    others: filled.slice(0, lead).filter(line => !headings.includes(line)),
  };
}

function readHeadings(text: string): Section {
  const truths = TRUTHS.find(([pattern]) => pattern.test(text))?.[1];
  const sentences = text.replace(HEADING, '').match(/[^.!?:]+[.!?:]?/g) ?? [];
  const task = sentences
    .filter(sentence => /\S\s+\S+\s+\S/.test(sentence))
    .filter(sentence => PARTICULAR.test(sentence) || !(GENERAL.test(sentence) || SOURCE.test(sentence)))
    .join('')
    .trim();
  const typed = IDENTIFICATION.test(text)
    ? 'identification'
    : FILL_BLANKS.test(text)
      ? 'fill-blanks'
      : undefined;
  return { truths, typed, task: truths ? '' : task, passage: '' };
}
