const TO_DO = `read write choose select pick encircle circle shade blacken tick check put place copy study analyze identify solve
  complete fill answer give listen understand use basahin unawain piliin pumili isulat bilugan lagyan gumamit itiman suriin tukuyin ibigay punan kopyahin gamitin
  markahan kumpletuhin pakinggan sagutin`;
/** Words that say how to answer; "_" is a blank. A sentence with any other word is part of what is asked. */
const HOW_TO_ANSWER = `${TO_DO} a o an the of to in on at for by from with and or if it is are be that this these there all any each every
  only one no you your their its will please then before after below above here what which as down among used based given provided
  general direction instruction part test section item question questionnaire statement sentence letter choice option
  blank space line sheet paper page pen ballpen pencil point pt best (?:the|is|are|if|your)_correct true right separate
  following follow carefully properly well silently very chosen cheat avoid erasure do_not small_letter capital_letter
  (?:before|beside)_(?:the|each)_number is_being_\\p{L}+ multiple_choice binary_choice identification enumeration matching_type essay
  short_answer vocabulary reading_comprehension problem good_luck god_?bless end nothing_follow
  ang ng mga sa at na ay nang mo iyo inyo kung ito nito bawat isa lahat ayon para upang naman lamang lang huwag may mula bago
  nasa loob ibaba itaas pangkalahatan panuto direksi?yon tagubilin bahagi pagsusulit gawain aytem tanong katanungan pangungusap
  pahayag titik letra sagot kasagutan pagsagot sagutan pagpipilian patlang puwang linya papel kahon punto tama wasto
  tumpak angkop malaki mabuti maigi mahusay sumusunod tinutukoy inilalarawan (?:sa_bawat|bago_ang|ng_bawat)_bilang tsek ekis
  maramihang_pagpili identipikasyon enumerasyon pagkilala pagkakakilanlan pagtatapat sanaysay talasalitaan wakas`;
/** These do so only where both answers are named: "Write False if it is not", but "Choose the one that is not". */
const OF_TRUTHS = 'not false wrong incorrect otherwise word hindi mali salita \\p{L}';

const only = (words: string) => {
  const word = words.split(/\s+/).join('|').replaceAll('_', '\\s*');
  return new RegExp(`^(?:\\P{L}*(?:pinaka)?(?:${word})(?:n?g|e?s)?(?!\\p{L}))*\\P{L}*$`, 'iu');
};
const HOW = only(HOW_TO_ANSWER);
const HOW_OF_TRUTHS = only(`${HOW_TO_ANSWER} ${OF_TRUTHS}`);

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
const truthsIn = (line: string) => TRUTHS.find(([pattern]) => pattern.test(line))?.[1];

/** Not the point of "A. Simile" */
const SENTENCE_END = /(?<=[.!?:]["”’)]*)(?<!(?:^|[\s(])\p{L}[.)]+)\s+/u;
/** What a line says beside how to answer. A number by itself is the page's. */
const withoutHowTo = (line: string): string => {
  const how = truthsIn(line) ? HOW_OF_TRUTHS : HOW;
  const said = line
    .split(SENTENCE_END)
    .filter(sentence => !/\p{L}/u.test(sentence) || sentence.includes('?') || !how.test(sentence));
  return said.some(sentence => /\p{L}|\d\D+\d/u.test(sentence)) ? said.join(' ') : '';
};

/** "II.", "III -" or "I-Find", but not "X-ray" */
const ROMAN = /^(?:[IVX]+(?:\s?[.:)]|\s?[–-]\s)|I[IVX]*[–-](?=\p{Lu}))[\s.:)–-]*/u;
const NAMED_PART = /^(?:test|part|section|bahagi|pagsusulit|gawain)\s+(?:[IVX]+|[A-H]|\d)\b[\s.:)–-]*/i;
const DIRECTIONS =
  /^(?:(?:general|pangkalahatang|mga)\s)?(?:directions?|instructions?|panuto|direksi?yon|tagubilin)\b[\s.:–-]*/i;
const LETTER = /^[A-H][.)]+\s*(?=\S)/;

const isNumbered = (line: string): boolean => ROMAN.test(line) || NAMED_PART.test(line);
export const beginsPart = (line: string): boolean => isNumbered(line) || DIRECTIONS.test(line);
/** "II. Panuto: Piliin …" from "Piliin" on */
const withoutMarks = (line: string): string =>
  [ROMAN, NAMED_PART, DIRECTIONS, ROMAN].reduce((text, mark) => text.replace(mark, ''), line);

/** "For items 5-7" or "Para sa bilang 5 at 6" */
const RANGE =
  /(?:\b(?:for|para sa)\s+)?\b(?:items?|numbers?|nos?\.?|questions?|bilang|blg\.?|aytem)\s*(\d+)\s*(?:[-–&]|to|and|hanggang|at)\s*(\d+)\s*[.,:;)]*\s*/i;

/** "Name: ____" */
const FORM_LINE = /:\s*_{3}/;
/** "MUSIC & ARTS", but not "GIVE THE PLURAL" */
const isTitle = (line: string): boolean =>
  !/[\p{Ll}\t,:?]|\.$/u.test(line) &&
  !beginsPart(line) &&
  !(line.match(/\p{L}{2,}/gu) ?? []).some(word => HOW.test(word));

const TASK = new RegExp(`^(?:${TO_DO.split(/\s+/).join('|')})(?:n?g)?\\b`, 'i');
/** Whether a line below a question without choices is about the questions that follow. */
export const isAboutQuestions = (line: string): boolean =>
  TASK.test(line) || isTitle(line) || !withoutHowTo(line);

/** Unlike "Republic of the Philippines", a sentence has more small words than capital ones. */
function isSentence(line: string): boolean {
  const [, ...words] = line.match(/\p{L}{2,}/gu) ?? [];
  const small = words.filter(word => /^\p{Ll}/u.test(word) && !HOW.test(word));
  return small.length > words.filter(word => /^\p{Lu}/u.test(word)).length;
}

const SIGNED =
  /^\W*(?:(?:prepared|checked|noted|reviewed|approved|submitted)\b.{0,20}\bby\b|inihanda|iwinasto|sinuri ni)/i;
/** What a teacher should hear of among lines that belong to no question. Below "Prepared by" stand names. */
export function leftOver(lines: string[]): string[] {
  const signed = lines.findIndex(line => SIGNED.test(line));
  return (signed < 0 ? lines : lines.slice(0, signed)).filter(
    line => withoutHowTo(line) && !FORM_LINE.test(line),
  );
}

/** What stands above a question and belongs to it. */
export interface Section {
  /** lines above the whole test, its part, a lettered part within that, and what came last */
  texts: string[][];
  /** the number of the last question for which that came */
  last: number;
  /** all that says more than how to answer */
  task: string;
  /** the answers of all its questions, the one for what is true first */
  truths?: [string, string];
  hasBlanks: boolean;
}

/** in characters */
const SHORTEST_STORY = 200;

/**
 * Reads the lines between two questions, or above the first one. A new part begins anew, other text comes to what is there.
 * `others` belong to no question.
 */
export function readSection(
  above: string[],
  number: number,
  current?: Section,
): { section: Section; others: string[] } {
  const isOver = current && current.last < number;
  if (current && !isOver && !above.some(Boolean)) return { section: current, others: [] };
  const filled = above.filter(line => line && !FORM_LINE.test(line));
  // "A. Simile" and "B. Metaphor" are a list.
  const lettered = filled.filter(line => LETTER.test(line) && !/\s[B-H][.)]/.test(line));
  const isLettered = (line: string) => lettered.length === 1 && line === lettered[0];
  const isMark = (line: string) => beginsPart(line) || isLettered(line);
  const start = current ? 0 : filled.findIndex(line => isMark(line) || isSentence(line));
  const before = current?.texts.slice(0, isOver ? 3 : 4) ?? [];
  const texts: string[][] = [[], [], [], []];
  const others: string[] = [];
  let [level, top, last] = [
    current ? 3 : 0,
    current ? 3 : 0,
    isOver ? Infinity : (current?.last ?? Infinity),
  ];
  for (const [at, line] of filled.entries()) {
    // "General directions" are for the day.
    if (
      start < 0 ||
      at < start ||
      (/^(?:general|pangkalahatan)/i.test(line) && filled.slice(at + 1).some(isMark))
    )
      continue;
    if (isMark(line) && !(DIRECTIONS.test(line) && level % 3)) {
      const isNested = isLettered(line) && (level === 1 || /^A/.test(line) || before[2]?.length);
      level = isNested ? 2 : 1;
      top = Math.min(top, level);
      others.push(...texts.slice(level).flatMap(ended => ended.splice(0)));
    }
    const [range = '', from, to] = RANGE.exec(line) ?? [];
    const isRange = Number(from) === number;
    if (isRange) [level, last] = [3, Number(to)];
    const text = withoutMarks(isLettered(line) ? line.replace(LETTER, '') : line);
    const said = isRange ? text.replace(range, '').replace(/^./, first => first.toUpperCase()) : text;
    (isTitle(line) ? others : texts[level]).push(said);
  }
  // Above the directions, a school can have its motto, but also a story for all parts.
  if (!level) texts[3] = texts[0].splice(0);
  else if (texts[0].map(withoutHowTo).join().length < SHORTEST_STORY) others.push(...texts[0].splice(0));

  const isNew = top < 3 || texts[3].some(line => withoutHowTo(line) || truthsIn(line));
  const own = texts.map((lines, at) => (at < top || !isNew ? (before[at] ?? []) : lines));
  const lines = own.flat();
  const asked = lines.map(withoutHowTo).filter(Boolean);
  const task = asked.reduce(
    (text, line) => text + (/[\p{L}\d]$/u.test(text) ? ' / ' : text && ' ') + line,
    '',
  );
  const section = {
    texts: own,
    last,
    task: task.replace(/\s*\t\s*/g, ' | '),
    truths: lines.map(truthsIn).findLast(Boolean),
    hasBlanks: lines.some(line => /\b(?:fill[ -]in|punan)/i.test(line)),
  };
  return { section, others: leftOver(others) };
}
