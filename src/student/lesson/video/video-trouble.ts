import { html, nothing, render } from 'lit-html';
import { page } from '../../../core/page';
import { currentSession } from '../../../core/session/session';
import { updateElementText } from '../../../ui/elements';

const PLAYER_TIMEOUT_MS = 12_000;

/** YouTube's script fetches a second one only once. On a weak line that may fail alone, and both must come anew. */
function tryAgain(): void {
  if (!window.YT?.Player) {
    document.querySelector('script[src$="/iframe_api"]')?.remove();
    window.YT = undefined;
  }
  page.loadVideoCarousel(currentSession.currentVideoIndex);
}

/** Says that a video can't be had, and that the lesson goes on without it. */
export function showVideoTrouble(): void {
  const place = document.getElementById('video-trouble');
  // The player may give up long after Start.
  if (!place || currentSession.assessmentStarted) return;
  updateElementText('lesson-status', 'Ready for Assessment');
  render(
    html`<p>This video can't be reached right now. You can go on without it.</p>
      <button class="btn" type="button" @click=${tryAgain}>Try the video again</button>`,
    place,
  );
  place.hidden = false;
  document.getElementById('youtube-player-container')?.toggleAttribute('hidden', true);
}

let playerTimer: ReturnType<typeof setTimeout> | undefined;

/** The student is told when no player comes. */
export function waitForPlayer(): void {
  stopWaitingForPlayer();
  playerTimer = setTimeout(showVideoTrouble, PLAYER_TIMEOUT_MS);
}

/** The player is there, or isn't wanted any more. */
export function stopWaitingForPlayer(): void {
  clearTimeout(playerTimer);
  const place = document.getElementById('video-trouble');
  if (!place || place.hidden) return;
  place.hidden = true;
  render(nothing, place);
}
