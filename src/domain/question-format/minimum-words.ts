const LEAST = String.raw`min(?:imum)?(?: of)?|at least|\bnot? (?:less|fewer) than`;
const LIMIT = String.raw`\bnot? (?:be |to )?(?:more|longer) than|exceed\w*|max(?:imum)?(?: of)?|at most|up to|within|under|(?:less|fewer) than`;
/** "at least 50 words", "100–150 words", "not more than 100 words" and "100 words or less" */
const WORD_COUNT = new RegExp(
  String.raw`(?:(${LEAST})|(${LIMIT}))?[\s:(]*(\d+)(\s*(?:[-–—]|to|(?:and|but)?\s*(?:${LIMIT})|and)\s*\d+)?\s*words?(\s(?:only|max|or (?:less|fewer)))?`,
  'gi',
);

/** The word count that an essay question asks for, such as "(Minimum 150 words)". A limit is none; of a range, the first counts. */
export function minimumWords(question: string): number | null {
  const counts = [...question.matchAll(WORD_COUNT)];
  const found =
    counts.find(([, least]) => least) ??
    counts.find(([, , limit, , range, limitBehind]) => range || !(limit || limitBehind));
  return found ? Number(found[3]) : null;
}
