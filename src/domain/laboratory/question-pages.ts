import { groupBy } from '../basics/group-by';
import { choiceLines } from '../question-format/multiple-choice';
import type { PageType, Question } from '../question-format/question';
import { pageTypeOf, QUESTION_TYPES, readPage } from '../question-format/question-types';
import { joinQuestions } from '../question-format/reading';
import { groupOf, isRightOption, type LabAssessmentQuestion, sameAnswer } from './assessment';

/** Questions of one type, in the text format of lessons. */
export interface BuilderPage {
  type: PageType;
  text: string;
}

const TRUE_FALSE = ['True', 'False'];
/** The first choice stands for True, unless it says otherwise: "Mali" before "Tama". */
const SAYS_FALSE = /^(f|false|not?|wrong|incorrect|bluff|mali|hindi|di)\b/i;

/** A parsed question with its key as text, worth 1 point. */
function normalizeParsedQuestion(parsed: Question): LabAssessmentQuestion {
  const { type, question, correctAnswer, options = [] } = parsed;
  const position = Number(correctAnswer);
  if (type === 'true-false' && options.length === 2) {
    const answer = TRUE_FALSE[SAYS_FALSE.test(options[0]) ? 1 - position : position] ?? '';
    return { type, question, options: TRUE_FALSE, answer, points: 1 };
  }
  if (options.length) {
    return { type: 'multiple-choice', question, options, answer: options[position] ?? '', points: 1 };
  }
  const answer = parsed.answer ?? parsed.allValidAnswers?.join(', ') ?? String(correctAnswer ?? '');
  return { ...parsed, answer, points: 1 };
}

/** The questions of all pages, and in words for the teacher every line that was not understood. */
export function _collectBuilderQuestions(pages: BuilderPage[]): {
  questions: LabAssessmentQuestion[];
  problems: string[];
} {
  const readings = pages.map(({ type, text }) => readPage(type, text));
  return {
    questions: readings.flatMap(({ questions }) => questions.map(normalizeParsedQuestion)),
    problems: readings.flatMap(({ problems }, index) =>
      problems
        .filter(({ isMinor }) => !isMinor)
        .map(({ line, text, expected }) => `Page ${index + 1}, line ${line} ("${text}"): ${expected}`),
    ),
  };
}

/** A key that meets no option, or two, is written as it is: the parser then names the question. */
function linesOf({ type, question, options = [...'ABCD'], answer }: LabAssessmentQuestion): string[] {
  if (type !== 'true-false')
    return choiceLines(question, options, option => isRightOption(option, { options, answer }));
  const isTrue = sameAnswer(answer, 'true');
  return choiceLines(question, TRUE_FALSE, option => (option === 'True') === isTrue);
}

/** The form editor may have removed any item of a group, so a group is written from the items that are left. */
function questionsToText(type: PageType, questions: LabAssessmentQuestion[]): string {
  const { write } = QUESTION_TYPES[type];
  switch (type) {
    case 'multiple-choice':
    case 'true-false':
      return joinQuestions(questions, linesOf);
    case 'matching':
      return write(
        questions.map((item, pairIndex) => ({
          ...item,
          pairIndex,
          allLeftItems: undefined,
          allAnswers: undefined,
        })),
      );
    case 'enumeration':
      return write([...groupBy(questions, groupOf).values()].map(([item]) => ({ ...item, itemIndex: 0 })));
    default:
      return write(questions);
  }
}

/** One page a type, in the order of first occurrence; each matching group has its own. */
export function _loadBuilderPagesFromQuestions(questions: LabAssessmentQuestion[]): BuilderPage[] {
  const groups = groupBy(questions, question =>
    question.type === 'matching-item' ? groupOf(question) : pageTypeOf(question.type),
  );
  return [...groups.values()].map(group => {
    const type = pageTypeOf(group[0].type);
    return { type, text: questionsToText(type, group) };
  });
}
