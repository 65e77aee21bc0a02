/*
 * Reads questions with one "ANSWER:" line below them and writes them back. `readAnswer` and
 * `writeAnswers` take the keyword as a parameter, because the fill-in-the-blanks page uses them
 * too. Whoever calls `readAnswer` must drop the question when it returns undefined; the reason has
 * been reported by then.
 */
import { acceptedAnswers } from '../results/grading-rules';
import { COPY_THIS, type PageFormat } from './page-format';
import type { Question } from './question';
import { joinQuestions, type Line, oneLine, type Report, readBlocks, singleBlanks } from './reading';
import { checkTypedKeys } from './typed-key';

const ADVICE = {
  moreThanAnAnswer:
    'Students must type all of this. Leave only the answer, and write other accepted ones after a "/".',
  acceptToo: (spelling: string) => `Write "/ ${spelling}" after it to accept that too.`,
};

/**
 * At least one character must follow the colon, so a bare "ANSWER:" counts as unanswered.
 */
const ANSWER = /^ANSWER:\s*(.+)$/i;

/** The answer on the line below a question, which begins with `keyword`. */
export function readAnswer(keyword: string, [line, ...more]: Line[], report: Report): string | undefined {
  const notRead = `This line is not read. Write it behind the question if it belongs there, begin a new one with "${keyword}", or delete it. Other accepted answers go after a "/".`;
  const answer = ANSWER.exec(line?.text ?? '')?.[1];
  // An answer further down is not used, but the report then names the line that stands in its way
  // instead of asking for an answer that is there.
  if (!answer && more.some(({ text }) => ANSWER.test(text))) {
    report(notRead, line);
  } else if (!answer) {
    report('Write the answer on the line below the question: "ANSWER: …".', line, { isUnanswered: true });
  } else {
    // The slash of "m/s²" or "(x+1)/2" separates answers too, but neither half is one to advise on.
    const keys = answer.split(/\s[/|]\s/).filter(key => acceptedAnswers({ answer: key }).length === 1);
    checkTypedKeys(line, keys, acceptedAnswers({ answer }), ADVICE, report);
  }
  // Without an answer, the report above is enough, and the further lines are passed over.
  for (const extra of answer ? more : []) report(notRead, extra);
  return answer && singleBlanks(answer);
}

export const writeAnswers = (keyword: string, questions: Question[]): string =>
  joinQuestions(questions, ({ question, answer, correctAnswer, acceptableAnswers, answers }) => {
    // The first of the two that is an array wins, even an empty one. That joins to an empty text,
    // so `||` below goes on to the single answer. ['CPU', 'PROCESSOR'] becomes "CPU / PROCESSOR".
    const alternatives = [acceptableAnswers, answers].find(Array.isArray);
    const accepted = alternatives?.join(' / ') || (answer ?? correctAnswer);
    return [`${keyword} ${oneLine(question)}`, `ANSWER: ${oneLine(accepted)}`];
  });

const read = (text: string) =>
  readBlocks(text, 'ID:', (question, lines, report) => {
    // Upper case is applied here and not in `readAnswer`, which would otherwise change fill-in
    // answers too.
    const answer = readAnswer('ID:', lines, report);
    return answer ? [{ type: 'identification', question, answer: answer.toUpperCase() }] : [];
  });

const sample = `ID: What is the capital city of France?
ANSWER: PARIS

ID: Who wrote the novel Noli Me Tangere?
ANSWER: JOSE RIZAL

ID: What does CPU stand for?
ANSWER: CENTRAL PROCESSING UNIT`;

export const identification: PageFormat = {
  heading: 'Identification Questions',
  input: 'identification-questions-input',
  keyword: 'ID:',
  sample,
  placeholder: COPY_THIS + sample,
  rules: [
    { text: '"ID:" starts each question' },
    { text: '"ANSWER:" gives the correct answer in UPPERCASE' },
    { text: 'All answers must be in UPPERCASE' },
    { text: 'Blank lines between questions are optional' },
    { text: 'Answers are compared without regard to case but shown in UPPERCASE' },
  ],
  read,
  write: questions => writeAnswers('ID:', questions),
};
