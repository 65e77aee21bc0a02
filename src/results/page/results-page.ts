/*
 * Shows the last screen of an attempt: the score, whether the teacher has the answers, and the
 * review or a notice that it is still locked. `showResults` ends the attempt, records the result
 * in the session, grades it through `settle` and renders it. If the lesson seems to have ended or
 * the time is unconfirmed, `openReviewOfEndedLesson` asks the platform in the background and calls
 * `showResults` again with the answer. The two share `currentSession`, whose `lessonExpired`
 * decides whether answers are shown.
 */
import lock from 'icon:lock';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { page } from '../../core/page';
import { confirmedTime, confirmTime, isLessonExpired } from '../../core/platform-time';
import { lessonOnPlatform } from '../../core/session/renew-lesson';
import { saveSession } from '../../core/session/save-session';
import { currentSession } from '../../core/session/session';
import { stopAttempt } from '../../core/session/stop-session';
import { storage } from '../../core/store';
import { formatDay, lessonEnd } from '../../domain/basics/dates';
import type { Lesson } from '../../domain/lessons/lesson';
import { matchingPairs } from '../../domain/results/matching-pairs';
import { lessonOf, type ResultSummary, summarizeResult } from '../../domain/results/result-summary';
import type { Result } from '../../domain/results/result-types';
import { hideLoading } from '../../ui/waiting/busy';
import { answerReview } from './answer-review';
import { showSaveNotice } from './save-notice';
import { renewShownResult } from './shown-result';

const HIDDEN_WITH_RESULTS = [
  '#sticky-timer',
  '#video-section',
  '#video-complete-section',
  '#materials-section',
  '#assessment-section',
  '.lesson-header',
  '#student-name-display',
  '#navbar-logout-btn',
];

/** From the results there is no way back to the materials, nor to a second start. */
const STARTERS = '[id*="take-assessment"]';

/** Ends whatever ran for the attempt and takes its screen away. */
export function leaveAssessment(): void {
  // The fields below are cleared after this, so from here on the answers exist in the result and
  // no longer in the session. A caller has to build its result first.
  stopAttempt();
  page.antiCheat?.clearViolationsOnCompletion();
  currentSession.assessmentStarted = false;
  currentSession.quizStartTime = null;
  currentSession.isSubmitting = false;
  currentSession.currentAnswers = {};
  const screen = document.getElementById('student-lesson-page');
  // `join()` makes one selector list of the array. Without the lesson page in the document the
  // loop has nothing to do.
  for (const element of screen?.querySelectorAll(HIDDEN_WITH_RESULTS.join()) ?? [])
    element.toggleAttribute('hidden', true);
  // Removed and not just hidden, so that no later code can show a start button again. The list is
  // static, which makes removal during the loop harmless.
  for (const element of screen?.querySelectorAll(STARTERS) ?? []) element.remove();
  document.body.classList.remove('in-assessment');
  // It covers the questions of an attempt; the results show the connection state themselves.
  document.querySelector<HTMLDialogElement>('#connection-lost-overlay')?.close();
}

/**
 * Both limits belong to the better colour: 75 is `ok`, 50 is `warn` and 49 is `danger`.
 */
const scoreColor = (percent: number) => (percent >= 75 ? 'ok' : percent >= 50 ? 'warn' : 'danger');

/**
 * `pathLength` sets the length of the circle to 100, so a dash of 33 draws exactly 33% of it
 * whatever the radius.
 */
const ring = (percent: number) => html`
  <div class="score-circle" .style=${`color: var(--${scoreColor(percent)})`}>
    <svg viewBox="0 0 100 100" aria-hidden="true">
      <circle cx="50" cy="50" r="45" />
      <circle class="score-part" cx="50" cy="50" r="45" pathLength="100" stroke-dasharray="${percent} 100" />
    </svg>
    <strong id="score-percentage">${percent}%</strong>
  </div>
`;

const essayNote = html`
  <div class="notice info">
    <strong>Essay Pending Review</strong>
    <p>
      This score <strong>may change</strong> after your teacher reviews your essay answer(s). Please check back
      later for your final score.
    </p>
  </div>
`;

function lockedNotice(lesson: Lesson | null): TemplateResult {
  // Stays empty without a lesson or an end date; the page then shows "N/A" and leaves out the note
  // about logging in again.
  const endDate = lesson && lessonEnd(lesson);
  const end = endDate && formatDay(endDate);
  return html`
    <div class="card stack review-locked">
      <h2>${lock} Answer Review Locked</h2>
      <p>Your detailed answer review will be available after the lesson expires.</p>
      <dl>
        <dt>Lesson End Date:</dt>
        <dd>${end || 'N/A'}</dd>
        <dt>Status:</dt>
        <dd>Active</dd>
      </dl>
      ${
        end
          ? html`<p class="soft">📌 <strong>Note:</strong> Log in again after ${end} to view your complete results with answers.</p>`
          : nothing
      }
    </div>
  `;
}

const reportButton = html`
  <button class="btn btn-quiet" type="button" title="Report a Problem" data-action="openBugReportModal">
    Report a Problem
  </button>
`;

/** Also after a sign-in on another device: the platform has the report. */
function endedByMonitor({ violationReport }: Partial<Result>): TemplateResult | typeof nothing {
  if (!violationReport?.maxViolationsReached) return nothing;
  return html`<p>Submitted automatically after ${violationReport.totalViolations} violations.</p>`;
}

/**
 * The element `cloud-save-warning` is rendered empty and filled afterwards by `showSaveNotice`.
 * The button for reporting a problem appears only if the section has a `data-report` attribute.
 */
function card(result: Partial<Result>, summary: ResultSummary, review: TemplateResult, section: HTMLElement) {
  const { count, total, percent, essayPending } = summary;
  const lessonAndStudent = [result.lessonTitle, result.studentName].filter(Boolean).join('\n');
  return html`
    <div class="card stack centred results-card">
      <h1 id="results-title" tabindex="-1">Assessment Complete!</h1>
      ${lessonAndStudent ? html`<p class="soft results-whose">${lessonAndStudent}</p>` : nothing}
      <div id="cloud-save-warning" class="no-print" role="status"></div>
      ${ring(percent)} ${essayPending ? essayNote : nothing}
      <p id="score-text">
        ${count} out of ${total} correct${essayPending ? ' (essay pending review)' : ''}
      </p>
      ${endedByMonitor(result)}
      <div class="row no-print results-actions">
        <button class="btn btn-primary" type="button" data-action="studentLogout">Logout</button>
        ${'report' in section.dataset ? reportButton : nothing}
      </div>
    </div>
    <div id="results-details" class="stack">${review}</div>
  `;
}

/** Grades what the result holds and keeps in it what is shown, so that a later save sends the same. */
function settle(result: Result, lesson: Lesson | undefined): ResultSummary {
  const summary = summarizeResult(result, lesson);
  // The number is fixed here, before the review puts essays first. These are new objects, so the
  // summary that is returned must carry them too: the matching pairs and the review have to work
  // on the same ones.
  const answers = summary.answers.map((answer, index) => ({ ...answer, _originalIndex: index }));
  const { count, total } = summary;
  // Changes the caller's object, which is also the session's `completedResult`. Answers that came
  // as a JSON string are a list from here on, and a second call has to arrive at the same score.
  Object.assign(result, { answers, score: count, total });
  return { ...summary, answers };
}

const ASK_AGAIN_MS = 3000;

/**
 * After a reload nothing has told the time yet, and the review may be open by now. But the teacher may have given others
 * more time since this page has read the lesson: they must not get the answers from here. So it waits for the platform.
 */
async function openReviewOfEndedLesson(result: Result | null): Promise<void> {
  await confirmTime();
  // Held across the waits below, since the student may log out or another result may be shown
  // before the platform replies.
  const session = currentSession;
  const { lesson } = session;
  // False as soon as the session was replaced, another result is shown or the review was opened by
  // another call; a late reply then changes nothing.
  const isWaiting = () =>
    session === currentSession && session.completedResult === result && !session.lessonExpired;
  if (!lesson || !isWaiting() || !isLessonExpired(lesson)) return;
  // A failed request becomes null, which is kept apart from the reply 'deleted': the first leads
  // to another try, the second is an answer.
  const lessonNow = await lessonOnPlatform(lesson).catch(() => null);
  if (!isWaiting()) return;
  if (lessonNow === null) {
    // The review stays locked in the meantime. The next round starts from the beginning and checks
    // again whether this result is still shown.
    setTimeout(openReviewOfEndedLesson, ASK_AGAIN_MS, result);
    return;
  }
  // For a deleted lesson the end date that the device knows stays in force.
  if (lessonNow && lessonNow !== 'deleted') lesson.endDate = lessonNow.endDate;
  // If the teacher has moved the end, the second argument is false and the page is drawn again,
  // still locked but with the new date. Otherwise it is true and the review opens.
  showResults(result, isLessonExpired(lesson));
}

/** The last screen of an attempt. The student stays on it until logging out. */
export function showResults(result: Result | null, showAnswers = false): void {
  hideLoading();
  leaveAssessment();
  const { lesson } = currentSession;
  // Once open, the review stays open for this session: a later call with the default `false`
  // cannot lock it again.
  currentSession.lessonExpired ||= showAnswers;
  const isOpen = currentSession.lessonExpired;
  // Not awaited, so the score appears at once with the review locked. An unconfirmed time is
  // reason enough to ask, because the lesson may have ended without the device knowing.
  if (!isOpen && (isLessonExpired(lesson) || !confirmedTime())) void openReviewOfEndedLesson(result);
  currentSession.showingResults = true;
  currentSession.completedResult = result;
  if (!confirmedTime()) void renewShownResult();
  // Comes after the fields above are set, so that the stored session already says that results are
  // shown.
  saveSession();

  const section = document.getElementById('results-section');
  // The session has been brought up to date by now, even if there is no section to draw in.
  if (!section) return;
  const validResult = result && typeof result === 'object' ? result : null;
  // The lesson of the session comes first, then one found among the stored lessons. Without a
  // readable result an empty one is summarized, which gives 0 out of 0.
  const summary = validResult
    ? settle(validResult, lesson ?? lessonOf(validResult, storage.lessons))
    : summarizeResult({} as Result);
  // A function, so the pairs are worked out only when the review is open.
  const pairs = () => matchingPairs((validResult ?? {}) as Result, summary.answers, lesson ?? undefined);
  const review = isOpen ? answerReview(summary.answers, pairs()) : lockedNotice(lesson);
  render(card(validResult ?? {}, summary, review, section), section);
  // Must follow `render`, which creates the element that the notice is written to.
  showSaveNotice();
  section.hidden = false;
  // Moves the focus to the new heading without a jump, as the scrolling is done by the lines
  // below.
  document.getElementById('results-title')?.focus({ preventScroll: true });
  window.scrollTo({ top: 0, behavior: 'smooth' });
  setTimeout(() => section.scrollIntoView({ behavior: 'smooth' }), 50);
}
