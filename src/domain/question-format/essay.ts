/*
 * Reads blocks of an "ESSAY:" question and a "POINTS:" line into essay questions, and writes such
 * questions back in the same form.
 */
import { COPY_THIS, type PageFormat } from './page-format';
import { joinQuestions, oneLine, readBlocks } from './reading';

const read = (text: string) =>
  readBlocks(text, 'ESSAY:', (question, [line, extra], report) => {
    // A missing line or one such as "POINTS: 10 pts" does not match, and `Number(undefined)` is
    // NaN.
    const points = Number(/^POINTS:\s*(\d+)$/i.exec(line?.text ?? '')?.[1]);
    // Put this way round, the test stops NaN as well as 0; `points <= 0` would let NaN through.
    if (!(points > 0)) {
      report('Write the points on the line below the question, as a number alone: "POINTS: 10".', line);
      return [];
    }
    // Only the first surplus line is reported, and the question is kept.
    if (extra) {
      report('This line is not read. Begin each question with "ESSAY:", and write all of it there.', extra);
    }
    return [{ type: 'essay', question, points }];
  });

const sample = `ESSAY: Explain why it is important to protect our forests. (Minimum 100 words)
POINTS: 10

ESSAY: Describe how technology has changed the way students learn. (Minimum 150 words)
POINTS: 15

ESSAY: Discuss the causes and effects of climate change in your community. (Minimum 200 words)
POINTS: 20`;

export const essay: PageFormat = {
  heading: 'Essay Questions',
  input: 'essay-questions-input',
  keyword: 'ESSAY:',
  sample,
  placeholder: COPY_THIS + sample,
  rules: [
    { text: '"ESSAY:" starts each question' },
    { text: 'Write the word count in parentheses, such as "(Minimum 100 words)"' },
    { text: '"POINTS:" gives the maximum points of the essay' },
    { text: 'Essays are graded by hand by the teacher' },
    { text: 'Blank lines between questions are optional' },
  ],
  read,
  // Missing or zero points become 10, because `read` refuses "POINTS: 0".
  write: questions =>
    joinQuestions(questions, ({ question, points }) => [
      `ESSAY: ${oneLine(question)}`,
      `POINTS: ${points || 10}`,
    ]),
};
