import { page } from '../page';
import { currentSession, stopSessionTimers } from './session';

/** Stops what runs beside an attempt's questions: timers, monitor and device lease. */
export function stopAttempt(): void {
  stopSessionTimers();
  page.antiCheat?.deactivate();
  page.deviceSync?.stop();
  page.closeLifelineModal?.();
}

/** Stops everything that runs for a student on this page, and forgets what it shows. */
export function stopSession(): void {
  stopAttempt();
  page.antiCheat?.clearViolations();
  try {
    currentSession.youtubePlayer?.destroy();
  } catch (error) {
    console.warn('⚠️ The video player could not be removed', error);
  }
  currentSession.youtubePlayer = null;
  // A video of another service plays on in its frame until the frame is gone.
  document.getElementById('video-container')?.replaceChildren();
  // Nobody else's submission may find these answers on the screen.
  document.getElementById('assessment-section')?.toggleAttribute('hidden', true);
}
