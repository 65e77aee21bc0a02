const LEAST = String.raw`min(?:imum)?(?: of)?|at least|\bnot? (?:less|fewer) than`;
const LIMIT = String.raw`\bnot? (?:be |to )?(?:more than|longer than|over)|exceed\w*|max(?:imum)?(?: of)?|at most|up to|within|under|(?:less|fewer) than|word limit|limit (?:\w+ ){1,3}to|hihigit sa`;
/** "100–150 words", but not "in 1898 – 150 words" */
const RANGE = String.raw`\b(\d{2,3})[\s,]*(?:[-–—]|to|(?:and|but)?\s*(?:${LIMIT})|and)\s*\d+`;
const WORD_COUNT = new RegExp(
  String.raw`(?:(${LEAST})|(${LIMIT}))?[\s:.(]*(?:${RANGE}|(\d+))\s*words?(\s(?:only|max|at most|or (?:less|fewer)))?`,
  'gi',
);

/** The word count that an essay question asks for, such as "(Minimum 150 words)". A limit is none; of a range, the first counts. */
export function minimumWords(question: string): number | null {
  const counts = [...question.matchAll(WORD_COUNT)];
  const found =
    counts.find(([, least]) => least) ??
    counts.find(([, , limit, first, , limitBehind]) => first || !(limit || limitBehind));
  return found ? Number(found[3] ?? found[4]) : null;
}
