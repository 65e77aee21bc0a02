import { html, nothing, render } from 'lit-html';
import { page } from '../../../core/page';
import { currentSession } from '../../../core/session/session';

const PLAYER_TIMEOUT_MS = 12_000;

/** Says that a video can't be had, and that the lesson goes on without it. */
export function showVideoTrouble(): void {
  const place = document.getElementById('video-trouble');
  if (!place) return;
  const again = () => page.loadVideoCarousel(currentSession.currentVideoIndex);
  render(
    html`<p>This video can't be reached right now. You can go on without it.</p>
      <button class="btn" type="button" @click=${again}>Try the video again</button>`,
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
