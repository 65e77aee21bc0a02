/*
 * Reads and writes sentences with a blank and the answer below them. The answer line is left to
 * the helpers of the identification page, so both pages accept the same answer syntax; only the
 * checks of the blank are made here.
 */
import { readAnswer, writeAnswers } from './identification';
import { COPY_THIS, type PageFormat } from './page-format';
import { readBlocks } from './reading';

const BLANK = '_____';

const read = (text: string) =>
  readBlocks(text, 'FILL:', (question, lines, report) => {
    // This comes before the check of the blank, so a question that lacks both gets both reports.
    const answer = readAnswer('FILL:', lines, report);
    if (!question.includes(BLANK)) {
      report(`Show the blank in this sentence with five underscores: "${BLANK}".`);
      return [];
    }
    // Two blanks need other text between them: "_____ and _____" is reported, "__________" is not.
    // The question is kept either way.
    if (/_{5}.*[^_\s].*_{5}/.test(question)) {
      report(
        'Students have one box for all blanks of this sentence. Leave one blank, or make two questions.',
      );
    }
    // The answer keeps its case here, unlike on the identification page.
    return answer ? [{ type: 'fill-blanks', question, answer }] : [];
  });

const example = `FILL: The largest ocean on Earth is the _____ Ocean.
ANSWER: Pacific

FILL: The national hero of the Philippines is Jose _____.
ANSWER: Rizal

FILL: Plants make their own food with the help of _____.
ANSWER: sunlight`;

export const fillBlanks: PageFormat = {
  heading: 'Fill in the Blanks Questions',
  input: 'fill-blanks-questions-input',
  keyword: 'FILL:',
  sample: example.replace(/^ANSWER:.*$/gm, line => line.toUpperCase()),
  placeholder: COPY_THIS + example,
  rules: [
    { text: '"FILL:" starts each question' },
    { text: 'Five underscores "_____" mark the blank' },
    { text: '"ANSWER:" gives the correct answer' },
    { text: 'Answers are compared without regard to case' },
    { text: 'Blank lines between questions are optional' },
  ],
  read,
  write: questions => writeAnswers('FILL:', questions),
};
