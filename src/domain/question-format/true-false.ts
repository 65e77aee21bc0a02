import { multipleChoice } from './multiple-choice';
import type { PageFormat } from './page-format';
import type { Question } from './question';
import type { Reading } from './reading';

const LABELS = ['True', 'False'];

/** "true" or "false", whichever an option says first. */
const truthOf = (option: string) => /true|false/i.exec(option)?.[0].toLowerCase();

/** Students always see True first, so the mark moves along when the teacher wrote False first. */
function toTrueFalse(question: Question): Question {
  const truths = (question.options ?? []).map(truthOf);
  // "Not true" beside "True" stays as written: the word alone doesn't tell them apart.
  const isClear = truths.length === 2 && truths.every(Boolean) && truths[0] !== truths[1];
  if (!isClear) return { ...question, type: 'true-false' };
  const isTurned = truths[0] === 'false' && truths[1] === 'true';
  const correctAnswer = isTurned ? 1 - Number(question.correctAnswer) : question.correctAnswer;
  return { ...question, type: 'true-false', options: [...LABELS], correctAnswer };
}

function read(text: string): Reading {
  const { questions, problems } = multipleChoice.read(text);
  return { questions: questions.map(toTrueFalse), problems };
}

/** Written in the text area of multiple choice, whose rules hold here too. */
export const trueFalse: PageFormat = {
  ...multipleChoice,
  heading: 'True or False Questions',
  sample: `Q: Water boils at 100 degrees Celsius at sea level.
A) True [correct]
B) False

Q: The Sun moves around the Earth.
A) True
B) False [correct]`,
  read,
  write: questions =>
    multipleChoice.write(
      questions.map(question => (question.options?.length ? question : { ...question, options: LABELS })),
    ),
};
