import { type CopiedQuestion, readCopiedQuiz } from '../../../domain/question-format/copied-quiz';
import { PAGE_TYPE_NAMES, type PageType, type Question } from '../../../domain/question-format/question';
import { QUESTION_TYPES } from '../../../domain/question-format/question-types';
import { showToastNotification } from '../../../ui/messages';
import { builderPages, questionArea, typeOf } from './builder-pages';

function counted(questions: CopiedQuestion[]): string {
  const names = questions.map(({ type, kind }) => (type ? PAGE_TYPE_NAMES[type] : kind));
  return [...new Set(names)]
    .map(name => `${names.filter(other => other === name).length} ${name}`)
    .join(', ');
}

const hasPage = (type: PageType) =>
  builderPages().some(page => typeOf(page) === type && questionArea(page).value.trim());

/** A quiz copied from the quiz generator is pasted as this page writes its questions. A page has one type only. */
export function pasteQuiz(event: ClipboardEvent, type: PageType): void {
  const quiz = readCopiedQuiz(event.clipboardData?.getData('text/plain') ?? '');
  if (!quiz) return;
  event.preventDefault();
  const own = quiz.filter(question => question.type === type);
  const written = QUESTION_TYPES[type].write(own as Question[]);
  // The copied text names no points. The browser's undo knows only about text that is inserted this way.
  if (own.length) document.execCommand('insertText', false, written.replace(/^(POINTS:).*$/gm, '$1'));
  const others = counted(
    quiz.filter(question => question.type && question.type !== type && !hasPage(question.type)),
  );
  const unread = counted(quiz.filter(question => !question.type));
  const left = [
    others && `Still missing: ${others}. Choose that type on another page and paste the quiz there too.`,
    unread && `To be written by hand: ${unread}.`,
  ];
  const message = left.filter(Boolean).join(' ');
  // Also takes the place of what the last paste had missed.
  showToastNotification(
    message || 'The whole quiz has been pasted.',
    message ? 'info' : 'success',
    undefined,
    message ? 12_000 : 4000,
  );
}
