import { page } from '../../core/page';
import { saveQuickly } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { answerKey, hasAnswer, lock, trimAnswer } from '../../domain/attempts/attempt';
import { findById } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { afterPaint } from '../../ui/when-idle';
import { noteChange } from '../attempt/save-state';
import { valuesIn } from './answers';
import { isQuestionLocked } from './locks';

const ANSWER_FIRST = '⚠️ Please enter or select your answer first before clicking "Set Answer".';

/**
 * After a set answer the next open question of the page is at hand, else the way on. Submit comes into view only:
 * with the focus, a second Enter would hand everything in.
 */
function moveOn(globalIndex: number): void {
  const cards = [...document.querySelectorAll<HTMLElement>('#quiz-questions .question-card')];
  const indexes = cards.map(card => Number(card.id.replace('question-card-', '')));
  const openIndexes = indexes.filter(index => !isQuestionLocked(index));
  const next = openIndexes.find(index => index > globalIndex) ?? openIndexes[0];
  const card = cards[indexes.indexOf(next)];
  const wayOn = document.querySelector<HTMLElement>('#next-page-btn:not([hidden])');
  const place = card?.querySelector<HTMLElement>('input[type="text"]') ?? card ?? wayOn;
  if (place) {
    place.focus();
    return;
  }
  cards[indexes.indexOf(globalIndex)]?.focus({ preventScroll: true });
  document.getElementById('submit-quiz-btn')?.scrollIntoView({ block: 'nearest' });
}

export function setFinalAnswer(globalIndex: number): void {
  const session = currentSession;
  const key = answerKey(globalIndex);
  session.currentAnswers ??= {};
  const card = document.getElementById(`question-card-${globalIndex}`);
  if (card && !hasAnswer(session.currentAnswers[key])) {
    // Not every answer comes with an event: a phone's autofill has none.
    const answer = valuesIn(card).map(trimAnswer).join('|');
    if (hasAnswer(answer)) session.currentAnswers[key] = answer;
  }
  if (!hasAnswer(session.currentAnswers[key])) {
    showToastNotification(ANSWER_FIRST, 'warning');
    return;
  }
  session.lockedAnswers = lock(session.lockedAnswers, globalIndex);
  noteChange();
  page.loadQuizPage(session.currentQuizPage || 1);
  moveOn(globalIndex);
  afterPaint(() => {
    saveQuickly({ atOnce: true });
    showToastNotification(`✅ Question ${globalIndex + 1} answer locked as final!`, 'success');
    // The monitor and "Not you?" wait for somebody who answers.
    findById('quiz-questions')?.dispatchEvent(new Event('change', { bubbles: true }));
  });
}
