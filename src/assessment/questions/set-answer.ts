import { page } from '../../core/page';
import { saveQuickly } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { answerKey, hasAnswer, lock } from '../../domain/attempts/attempt';
import { showToastNotification } from '../../ui/messages';
import { noteChange } from '../attempt/save-state';
import { afterPaint } from '../screen';
import { isQuestionLocked } from './locks';
import { ignoreSecondPress } from './paging';

const ANSWER_FIRST = '⚠️ Please enter or select your answer first before clicking "Set Answer".';

/** What the card holds, for an answer that no event told of: a phone's autofill, for instance. */
function answerInCard(globalIndex: number): string {
  const key = answerKey(globalIndex);
  const fields = (selector: string) =>
    Array.from(
      document.querySelectorAll<HTMLInputElement>(`#quiz-questions ${selector}`),
      field => field.value,
    );
  const [chosen] = fields(`[type="radio"][name="${key}"]:checked`);
  if (chosen) return chosen;
  const [typed = ''] = fields(`[name="${key}"]:not([type="radio"])`);
  return (
    typed.trim() ||
    fields(`[name^="${key}-pair-"]`)
      .map(text => text.trim())
      .join('|')
  );
}

/**
 * After a set answer the next open question of the page is at hand, else the way on. Submit comes into view only:
 * with the focus, a second Enter would hand everything in.
 */
function moveOn(globalIndex: number): void {
  const cards = [...document.querySelectorAll<HTMLElement>('#quiz-questions .question-card')];
  const indexes = cards.map(card => Number(card.id.replace('question-card-', '')));
  const open = indexes.filter(index => !isQuestionLocked(index));
  const next = open.find(index => index > globalIndex) ?? open[0];
  const card = cards[indexes.indexOf(next)];
  const wayOn = document.querySelector<HTMLElement>('#next-page-btn:not([hidden])');
  const place = card?.querySelector<HTMLElement>('input[type="text"]') ?? card ?? wayOn;
  if (place) {
    place.focus();
    return;
  }
  const submit = document.getElementById('submit-quiz-btn');
  cards[indexes.indexOf(globalIndex)]?.focus({ preventScroll: true });
  submit?.scrollIntoView({ block: 'nearest' });
  ignoreSecondPress(submit);
}

export function setFinalAnswer(globalIndex: number): void {
  const session = currentSession;
  const key = answerKey(globalIndex);
  session.currentAnswers ??= {};
  if (!String(session.currentAnswers[key] ?? '').trim()) {
    const found = answerInCard(globalIndex);
    if (hasAnswer(found)) session.currentAnswers[key] = found;
  }
  if (!hasAnswer(session.currentAnswers[key])) {
    showToastNotification(ANSWER_FIRST, 'warning');
    return;
  }
  session.lockedAnswers = lock(session.lockedAnswers, globalIndex);
  noteChange();
  page.loadQuizPage(session.currentQuizPage || 1);
  ignoreSecondPress(document.querySelector(`#question-card-${globalIndex} .change-answer`));
  moveOn(globalIndex);
  afterPaint(() => {
    saveQuickly({ atOnce: true });
    showToastNotification(`✅ Question ${globalIndex + 1} answer locked as final!`, 'success');
  });
}
