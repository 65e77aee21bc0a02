import { page } from '../page';
import { currentSession, stopSessionTimers } from './session';

/** Stops everything that runs for a student on this page: timers, video, monitor and device lease. */
export function stopSession(): void {
  stopSessionTimers();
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
  page.closeLifelineModal?.();

  const { antiCheat, deviceSync } = page;
  if (antiCheat?.isActive) antiCheat.deactivate();
  antiCheat?.clearViolations();
  if (deviceSync?.isActive) deviceSync.stop();
}
