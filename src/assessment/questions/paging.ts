/*
 * Moves the student between the pages of the quiz and keeps the navigation buttons in step. Going
 * back is free, but going on requires the answers of the shown page to be set, and a jump to a
 * question requires all answers before it. The moves share turnTo, which records the page number
 * in the session, has the page drawn and saves afterwards.
 */
import { page } from '../../core/page';
import { saveQuickly } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { firstUnsetIndex, isLocked, lessonQuestions, type QuestionRef } from '../../domain/attempts/attempt';
import { findById, updateElementText } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { afterPaint } from '../../ui/when-idle';
import { isQuestionUnlockedForStudent } from './locks';

const shownPage = () => currentSession.currentQuizPage || 1;

/** The page's first question takes the focus: keyboard and screen reader go on from there. */
function startReading(behavior: ScrollBehavior): void {
  const card = document.querySelector<HTMLElement>('#quiz-questions .question-card');
  card?.scrollIntoView({ behavior, block: 'start' });
  // The line above has already started the scrolling; a focus that scrolled too would cut a smooth
  // one short.
  card?.focus({ preventScroll: true });
}

function turnTo(pageNumber: number): void {
  currentSession.currentQuizPage = pageNumber;
  page.loadQuizPage(pageNumber);
  // Saving waits for the paint, so the new page appears without being held up by it.
  afterPaint(saveQuickly);
}

export function previousQuizPage(): void {
  if (shownPage() <= 1) return;
  turnTo(shownPage() - 1);
  startReading('auto');
}

/** The first question of the shown page whose answer is not set. */
function unsetOnPage(): QuestionRef | undefined {
  const { lesson, lockedAnswers } = currentSession;
  return lessonQuestions(lesson).find(
    ({ pageNumber, globalIndex }) => pageNumber === shownPage() && !isLocked(lockedAnswers, globalIndex),
  );
}

export function nextQuizPage(): void {
  const unset = unsetOnPage();
  if (unset) {
    const n = unset.globalIndex + 1;
    showToastNotification(
      `🔒 Please set your answer for Question ${n} before proceeding to the next page.`,
      'warning',
    );
    return;
  }
  if (shownPage() >= (currentSession.totalQuizPages || 1)) return;
  turnTo(shownPage() + 1);
  startReading('auto');
}

export function goToQuizQuestion(pageNumber: number, globalIndex: number): void {
  // With questions 1 and 2 set, a jump to index 5 finds index 2 as the first unset one and asks
  // for Question 3.
  if (!isQuestionUnlockedForStudent(globalIndex)) {
    const n = firstUnsetIndex(currentSession.lockedAnswers, globalIndex) + 1;
    showToastNotification(`🔒 Please set your answer for Question ${n} first before proceeding.`, 'warning');
    return;
  }
  // A jump within the shown page doesn't draw it again.
  if (pageNumber !== shownPage()) turnTo(pageNumber);
  setTimeout(() => startReading('smooth'), 50);
}

/** Shows Next, or Submit on the last page. Neither stands out before all answers of the page are set. */
export function updateQuizNavigation(): void {
  const current = shownPage();
  const total = currentSession.totalQuizPages || 1;
  updateElementText('current-page-num', current);
  updateElementText('total-pages-num', total);
  findById('prev-page-btn')?.toggleAttribute('hidden', current === 1);
  // A quiz of one page is first and last at once, so both Previous and Next are hidden and Submit
  // is shown.
  findById('next-page-btn')?.toggleAttribute('hidden', current === total);
  const submit = findById('submit-quiz-btn');
  submit?.toggleAttribute('hidden', current !== total);
  // This changes the look alone. Next can still be pressed, and nextQuizPage does the refusing.
  const isDone = !unsetOnPage();
  for (const id of ['next-page-btn', 'submit-quiz-btn'])
    findById(id)?.classList.toggle('btn-primary', isDone);
}
