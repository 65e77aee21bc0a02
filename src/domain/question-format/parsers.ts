/*
 * Offers one parser for each of seven page types, all built alike: the text goes through the read
 * method of the format, and questionsOf takes the questions out of the result. Callers get a plain
 * list without the problems that reading found.
 */
import { enumeration } from './enumeration';
import { essay } from './essay';
import { fillBlanks } from './fill-blanks';
import { identification } from './identification';
import { matching } from './matching';
import { multipleChoice } from './multiple-choice';
import type { PageFormat } from './page-format';
import type { Question } from './question';
import { questionsOf } from './reading';
import { trueFalse } from './true-false';

/** Takes the format at its word; `readPage` also reads what word processors and chats make of it. */
const parserOf =
  ({ read }: PageFormat) =>
  (text: string): Question[] =>
    questionsOf(read(text));

/**
 * parserOf takes read off its object, so the read of a format must not depend on "this".
 */
export const parseQuestions = parserOf(multipleChoice);
export const parseTrueFalseQuestions = parserOf(trueFalse);
export const parseMatchingQuestions = parserOf(matching);
export const parseIdentificationQuestions = parserOf(identification);
export const parseFillBlanksQuestions = parserOf(fillBlanks);
export const parseEnumerationQuestions = parserOf(enumeration);
export const parseEssayQuestions = parserOf(essay);
