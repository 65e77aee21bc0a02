import './not-you.css';
import { html } from 'lit-html';
import { delay } from '../../core/delay';
import { page } from '../../core/page';
import { isOtherLessonAsked, nameLessonInAddress } from '../../core/session/lesson-in-address';
import { readOwnRows } from '../../core/session/own-rows';
import { canAnswer, currentSession, sessionLife, timeLeft } from '../../core/session/session';
import { noteSignOut, STUDENT } from '../../core/session/signed-out';
import { withTimeout } from '../../core/with-timeout';
import { hideDialog, showDialog } from '../../ui/dialogs/dialog';
import { drawDialog } from '../../ui/dialogs/draw-dialog';
import { field, findById } from '../../ui/elements';
import { showToastNotification } from '../../ui/messages';
import { hideLoading, showLoading } from '../../ui/waiting/busy';
import { antiCheat } from '../anti-cheat/monitor';
import { deviceSync, forgetAttempt } from './device-sync';
import { saveAssessmentProgress } from './heartbeat';

const ID = 'not-you-modal';
const SENDING_MS = 15_000;

/** Sends the attempt with a note for the teacher. A row with that note has all that the device had. */
async function isAllSent(): Promise<boolean> {
  // A heartbeat under way may have been put together before the last answer.
  while (currentSession.isSavingProgress) await sessionLife.during(delay(100));
  const { timestamp } = antiCheat.note(
    'Not you?',
    'The test was left open on this device, for its owner to go on with',
  );
  await saveAssessmentProgress();
  const rows = (await readOwnRows()) ?? [];
  return rows.some(({ violationReport }) =>
    violationReport?.violationLog.some(entry => entry.timestamp === timestamp),
  );
}

async function leave(): Promise<void> {
  hideDialog(findById(ID));
  const lesson = currentSession.lesson!;
  // Only the username was wrong, unless the link of another lesson was opened.
  if (!isOtherLessonAsked(lesson)) field('classroom-code').defaultValue = lesson.code;
  antiCheat.dropUncounted();
  showLoading('Sending the answers...');
  const isSent =
    canAnswer() && (await sessionLife.during(withTimeout(SENDING_MS, isAllSent()).catch(() => false)));
  hideLoading();
  // The time may have run out meanwhile, or the test been handed in on another device.
  if (!canAnswer()) return page.showStudentLogin();
  // Where the owner is at work on another device, nothing is sent from here.
  if (!isSent && !deviceSync.conflictCounter) {
    showToastNotification(
      'Not all answers could be sent, so this test stays open. Try again once there is a connection.',
      'warning',
    );
    return;
  }
  forgetAttempt(!isSent);
  noteSignOut(STUDENT);
  page.showPage('student-login-page');
  showToastNotification('The test is left to its owner. You can sign in now.', 'success');
}

function ask(title: string, text: string): void {
  const cancel = () => {
    hideDialog(findById(ID));
    nameLessonInAddress(currentSession.lesson!);
  };
  const content = html`
    <div class="modal-body stack">
      <h2 id="${ID}-title">${title}</h2>
      <p>${text}</p>
    </div>
    <div class="modal-footer">
      <button class="btn" type="button" data-close @click=${cancel}>Cancel</button>
      <button class="btn btn-primary" type="button" @click=${leave}>Leave it</button>
    </div>
  `;
  showDialog(drawDialog(ID, content, 'close'));
}

function askWhoIsThere(): void {
  const { name, lrn } = currentSession.student!;
  const owner = name || lrn;
  ask(
    `Leave this test to ${owner}?`,
    `The answers are sent, and the time goes on. ${owner} can go on with it by signing in again.`,
  );
}

/** After the bell, the next lesson's link opens the unfinished test instead. */
async function askForOtherLesson(): Promise<void> {
  // The teacher may have given more time, which only the platform knows as yet.
  while (canAnswer() && !timeLeft()) await sessionLife.during(delay(500));
  const lesson = currentSession.lesson!;
  if (!canAnswer() || !isOtherLessonAsked(lesson)) return;
  ask(
    `Leave “${lesson.title}” for now?`,
    'You opened the link of another lesson, but this test isn’t finished. If you leave it, its answers are sent and its time goes on. You can go on with it by signing in again.',
  );
}

/**
 * Offers the way out beside each place of the name, until somebody answers or the session ends. Who opened another lesson's
 * link is asked at once.
 */
export function offerNotYou(): void {
  void askForOtherLesson();
  const buttons = ['student-name-display', 'attempt-student'].map(id => {
    const button = document.createElement('button');
    button.type = 'button';
    button.className = 'btn btn-quiet not-you';
    button.textContent = 'Not you?';
    button.onclick = askWhoIsThere;
    findById(id)?.after(button);
    return button;
  });
  sessionLife.signal.addEventListener('abort', () => {
    hideDialog(findById(ID));
    for (const button of buttons) button.remove();
  });
  const hide = () => {
    // Its place stays, or a long name would move the questions under the thumb.
    for (const { style } of buttons) style.visibility = 'hidden';
  };
  for (const event of ['input', 'change']) findById('quiz-questions')?.addEventListener(event, hide);
}
