import { html, nothing, render, type TemplateResult } from 'lit-html';
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { firstUnsetIndex, isLocked, lessonQuestions, type QuestionRef } from '../../domain/attempts/attempt';

function item({ globalIndex: index, pageNumber }: QuestionRef, firstUnset: number): TemplateResult {
  const n = index + 1;
  const set = isLocked(currentSession.lockedAnswers, index);
  const open = index <= firstUnset;
  const shown = pageNumber === (currentSession.currentQuizPage || 1);
  const [state, title, label] = set
    ? [
        'palette-answered palette-locked-final ok',
        `Question ${n}: Answer Set & Locked (Click to review / change with lifeline)`,
        `Question ${n} - Answer Locked`,
      ]
    : open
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
    class="quiz-palette-item ${state} ${open ? '' : 'palette-closed'} ${shown ? 'palette-current' : ''}"
    type="button"
    title=${title}
    aria-label=${label}
    aria-current=${shown ? 'true' : nothing}
    ?disabled=${!set && !open}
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
