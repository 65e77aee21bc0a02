/*
 * Draws one button for each question of the running attempt, marked as set, open or closed.
 * renderQuestionPalette reads the shared session, works out the first question without a set
 * answer and hands that index to item for each button. Before the start, or while results show,
 * the list is empty, which hides the container and clears the grid. Nothing here writes to the
 * session: a click goes through page.goToQuizQuestion.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { firstUnsetIndex, isLocked, lessonQuestions, type QuestionRef } from '../../domain/attempts/attempt';

function item({ globalIndex: index, pageNumber }: QuestionRef, firstUnset: number): TemplateResult {
  const n = index + 1;
  const isSet = isLocked(currentSession.lockedAnswers, index);
  // Set and open are separate: with firstUnset at 1 and a lock on index 2, button 2 is styled as
  // set and stays clickable, yet also gets palette-closed.
  const isOpen = index <= firstUnset;
  // A missing or zero page number counts as page 1.
  const isShown = pageNumber === (currentSession.currentQuizPage || 1);
  const [state, title, label] = isSet
    ? [
        'palette-answered palette-locked-final ok',
        `Question ${n}: Answer Set & Locked (Click to review / change with lifeline)`,
        `Question ${n} - Answer Locked`,
      ]
    : isOpen
      ? [
          'palette-unanswered palette-current-unlocked danger',
          `Question ${n}: Current Question (Needs answer)`,
          `Question ${n} - Available`,
        ]
      : [
          'palette-locked',
          `Question ${n}: Locked (Answer previous questions first)`,
          `Question ${n} - Locked`,
        ];
  return html`<button
    id="palette-btn-${index}"
    class="quiz-palette-item ${state} ${isOpen ? '' : 'palette-closed'} ${isShown ? 'palette-current' : ''}"
    type="button"
    title=${title}
    aria-label=${label}
    aria-current=${isShown ? 'true' : nothing}
    ?disabled=${!isSet && !isOpen}
    @click=${() => page.goToQuizQuestion(pageNumber, index)}
  >
    ${n}
  </button>`;
}

/** Its marks follow the locks and the shown page, not what is typed. */
export function renderQuestionPalette(): void {
  const grid = document.getElementById('quiz-palette-grid');
  const container = document.getElementById('quiz-palette-container');
  if (!grid || !container) return;
  const { lesson, assessmentStarted, showingResults, lockedAnswers } = currentSession;
  const questions = lesson && assessmentStarted && !showingResults ? lessonQuestions(lesson) : [];
  container.hidden = !questions.length;
  const firstUnset = firstUnsetIndex(lockedAnswers, questions.length);
  render(
    questions.map(question => item(question, firstUnset)),
    grid,
  );
}
