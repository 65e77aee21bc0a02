/*
 * Puts a question before a logout during an attempt and turns the student's choice into a promise
 * of true or false. The buttons answer first and then close the overlay; any other closing answers
 * false through `onClosed`, so the caller is not left waiting. The remaining time is read once, as
 * the content is built, and does not count down on screen.
 */
import { html } from 'lit-html';
import { timeLeft } from '../../core/session/session';
import { NO_LIMIT } from '../../domain/attempts/attempt-clock';
import { formatTime } from '../../domain/basics/clock';
import { openOverlay } from './overlay';

function remaining(): string {
  const seconds = timeLeft();
  return seconds === NO_LIMIT ? 'No time limit' : formatTime(seconds);
}

/** Asks before a logout in the middle of an attempt. Answers whether to go. */
export function showLogoutConfirmation(): Promise<boolean> {
  return new Promise(answer => {
    openOverlay(
      'logout-confirmation',
      close => {
        const choose = (leave: boolean) => () => {
          // Must come before `close`, which runs `onClosed` and with it `answer(false)`. A promise
          // keeps its first answer: after true the later false is ignored, while in the reverse
          // order Proceed to Logout would count as Cancel.
          answer(leave);
          close();
        };
        return html`
        <div class="card stack">
          <h2>⚠️ Logout During Assessment?</h2>
          <div class="notice danger plain">
            <strong>You are currently taking an assessment!</strong>
            <p>If you logout now, your progress will be saved, but the timer will keep running.</p>
          </div>
          <div class="notice warn plain">
            <strong>Time Remaining:</strong> ${remaining()}
            <p>⏰ The timer will continue running even after you logout!</p>
          </div>
          <div>
            <strong>📝 What will be saved:</strong>
            <ul>
              <li>All your answers</li>
              <li>Current page number</li>
              <li>Assessment progress</li>
            </ul>
          </div>
          <div class="notice info plain">
            <strong>When you log back in:</strong>
            <p>
              You will continue from where you left off, but please log back in quickly to avoid running out of
              time!
            </p>
          </div>
          <div class="row apart">
            <button class="btn" type="button" @click=${choose(false)}>Cancel</button>
            <button class="btn btn-danger" type="button" @click=${choose(true)}>Proceed to Logout</button>
          </div>
        </div>
      `;
      },
      { label: 'Logout During Assessment?', onClosed: () => answer(false) },
    );
  });
}
