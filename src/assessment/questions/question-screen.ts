import { html, nothing, render, type TemplateResult } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { page } from '../../core/page';
import { saveSession } from '../../core/session/save-session';
import { currentSession, timeLeft } from '../../core/session/session';
import { clamp } from '../../domain/basics/clamp';
import { parseStartTimeMs } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import {
  getAssessmentTypeName,
  type Question,
  type QuestionPage,
} from '../../domain/question-format/question';
import { byId } from '../../ui/elements';
import { afterPaint } from '../../ui/when-idle';
import { startQuizTimerWithTime } from '../attempt/countdown';
import { prepareStudentQuestionPages } from '../attempt/question-sets';
import { noteChange, showSaveState } from '../attempt/save-state';
import { enterAssessmentMode } from '../screen';
import { addAnswerEventListeners } from './answers';
import { updateLifelineDisplay } from './lifelines';
import { updateQuizNavigation } from './paging';
import { renderQuestionPalette } from './palette';
import { rendererOf } from './renderers/by-type';
import { textId } from './renderers/parts';

/** What the items of one matching set or enumeration have in common. */
const groupOf = ({ type, question, allLeftItems, correctAnswers }: Question) =>
  JSON.stringify([type, question, allLeftItems, correctAnswers]);

function questionCards({ questions, type }: Pick<QuestionPage, 'questions' | 'type'>, firstIndex: number) {
  return questions.map((question, localIndex) => {
    const globalIndex = firstIndex + localIndex;
    const previous = questions[localIndex - 1];
    const startsGroup = !previous || groupOf(previous) !== groupOf(question);
    const content = rendererOf(question.type || type)(question, globalIndex, localIndex, startsGroup);
    return html`<div
      id="question-card-${globalIndex}"
      class="question-card card"
      role="group"
      aria-labelledby=${textId(globalIndex)}
      tabindex="-1"
    >
      ${content}
    </div>`;
  });
}

const NO_QUESTIONS = html`<div class="empty-state">
  <h3>No questions available</h3>
  <p>
    This assessment has no questions of the supported types (Multiple Choice, Identification, Fill in the Blank).
  </p>
</div>`;

function pageView(lesson: Lesson | null, pageNum: number): TemplateResult {
  const pages = lesson?.questionPages ?? [];
  const numbered = pages.findIndex(({ pageNumber }) => pageNumber === pageNum);
  const position = numbered < 0 ? pageNum - 1 : numbered;
  const shownPage = pages.length ? pages[position] : { type: undefined, questions: lesson?.questions ?? [] };
  if (!shownPage?.questions?.length) return NO_QUESTIONS;
  const firstIndex = pages
    .slice(0, position)
    .reduce((count, { questions }) => count + (questions?.length ?? 0), 0);
  return html`
    ${shownPage.type ? html`<p class="question-type">${getAssessmentTypeName(shownPage.type)}</p>` : nothing}
    ${questionCards(shownPage as QuestionPage, firstIndex)}
  `;
}

export function loadQuizPage(pageNum: number): void {
  enterAssessmentMode();
  const area = byId('quiz-questions');
  // Questions share their elements, which makes turning the page fast. A browser that translates them, or reads them
  // aloud, puts elements of its own around their texts, and then all is drawn anew.
  const isWrapped = area.querySelector('font, msreadoutspan');
  render(keyed(isWrapped && {}, pageView(currentSession.lesson, pageNum)), area);
  addAnswerEventListeners();
  updateQuizNavigation();
  showSaveState();
  afterPaint(renderQuestionPalette);
}

/** The page on which the student was, as far as the lesson still has it. */
export function loadSavedPage(lesson: Lesson): void {
  const session = currentSession;
  session.totalQuizPages = prepareStudentQuestionPages(lesson).length || 1;
  session.currentQuizPage = clamp(session.currentQuizPage || 1, 1, session.totalQuizPages);
  // Nobody knows yet how much of the attempt has arrived.
  noteChange();
  loadQuizPage(session.currentQuizPage);
  updateLifelineDisplay();
}

/** The clock runs from the attempt's own start, which a device with a slower clock may place in the future. */
function startCountdown(): void {
  const session = currentSession;
  const now = Date.now();
  const start = session.quizStartTime ? parseStartTimeMs(session.quizStartTime) : Number.POSITIVE_INFINITY;
  session.quizStartTime = Math.min(start, now);
  if (start > now) saveSession();
  const left = timeLeft();
  if (left) startQuizTimerWithTime(left);
  else setTimeout(() => page.autoSubmitQuiz(), 100);
}

/** Opens the questions of the attempt that the session holds. */
export function loadQuiz(): void {
  const session = currentSession;
  const { lesson } = session;
  if (!lesson) {
    page.showLanding();
    return;
  }
  session.lockedAnswers ??= {};
  loadSavedPage(lesson);
  startCountdown();
}
