import { choiceLetter } from './choices';
import { beginsPart, isAboutQuestions, sizeOfHeading } from './directions';
import { ANSWER, ITEM } from './items';

/** How PDFs, Word and chats write what the reader knows in one form, each with that form */
const FORMS: [RegExp, string][] = [
  [/^#{2,}\s+/gm, ''],
  [/^(?:question|item|tanong)\s*(?:no\.?|#)?\s*(\d{1,3})(?:\s*[.:)]\s*|$)/gim, '$1. '],
  [/^(\d+\. )\((?:multiple choice|true or false|identification)\) /gim, '$1'],
  // "The boys (a. is  b. are) noisy."
  [/\((a\s?[.)].*?)[,/]?\s+(b\s?[.)].*)\)\W*$/gim, '$1 $2'],
  [/\s*_*\s*\((a\s?[.)].*?)[,/]?\s+(b\s?[.)].*)\)(.*)/gi, ' ____$3 $1 $2'],
  [/^(?:[-•·]\s+)?(?:[☐□]|\[ ?\])\s*|^[-•·]\s+(?=\(?[a-h][.)])/gim, ''],
  // Circles to shade, or the answer, in front of a number
  [/^(?:[oO○◯]\s?){3,5}(?=[\s_]*\d)/gm, ''],
  [/^([A-D])[ _]+(?=\d{1,3}[.)])/gm, '__$1__ '],
  // "A. 1:00 B. 2:30C. 3:00", "6. nurse ___11. garden"
  [/(?<=(?:^|\s)\(?[A-Ca-c][.)].*(?:\d|(?<!Ph|\P{Ll})(?=\p{Lu})))(?=[B-Db-d][.)]\s)/gmu, ' '],
  [/^(.*\p{L}.*?)\s*(?=_{2,}\d{1,3}[.)])/gmu, '$1\n'],
];
