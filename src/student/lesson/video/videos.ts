import previous from 'icon:chevron-left';
import next from 'icon:chevron-right';
import { html, render } from 'lit-html';
import { saveSession } from '../../../core/session/save-session';
import { currentSession, isAssessmentInProgress, stopSessionTimers } from '../../../core/session/session';
import { safeAddress, toDrivePreviewUrl } from '../../../domain/links';
import { block } from '../../../ui/block';
import { byId, findById, updateElementText } from '../../../ui/elements';
import { showTakeAssessmentButtonBelowVideo } from '../next-step';
import { showVideoTrouble, stopWaitingForPlayer } from './video-trouble';
import { loadYouTubeVideo } from './youtube';

/** Drive tells nothing of what is watched, so a minute on screen counts as the whole video. */
const WATCHED_AFTER_MS = 60_000;

function removePlayer(): void {
  stopWaitingForPlayer();
  findById('video-container')?.replaceChildren();
  findById('video-container')?.toggleAttribute('hidden', true);
  // On a slow line the player's script comes when another video is on the screen.
  window.onYouTubeIframeAPIReady = undefined;
  if (!currentSession.youtubePlayer) return;
  stopSessionTimers('videoCheckInterval');
  try {
    currentSession.youtubePlayer.destroy();
  } catch (error) {
    console.warn('⚠️ The video player could not be removed', error);
  }
  currentSession.youtubePlayer = null;
}

/** What the page tells of the last video doesn't hold for the next. */
function forgetProgress(): void {
  updateElementText('lesson-status', 'Watching Video...');
  updateElementText('video-time', '0:00 / 0:00');
  findById('video-progress-fill')?.style.removeProperty('width');
}

export function loadVideoCarousel(index: number): void {
  const videos = currentSession.videos ?? [];
  const video = videos[index];
  // The code for videos may have come after Start.
  if (!video || currentSession.assessmentStarted) return;
  currentSession.currentVideoIndex = index;
  removePlayer();
  forgetProgress();
  const { source = 'youtube', url } = video;
  if (source === 'youtube' && url) loadYouTubeVideo(url);
  else if (source === 'googledrive') loadGoogleDriveVideo(String(video.embedUrl || url));
  else showVideoTrouble();
  updateCarouselControls(index, videos.length);
}

export function updateCarouselControls(currentIndex: number, totalVideos: number): void {
  const bar = findById('video-carousel-controls');
  if (totalVideos <= 1) {
    bar?.remove();
    return;
  }
  const number = currentIndex + 1;
  const title = currentSession.videos?.[currentIndex]?.title || `Video ${number}`;
  // Not `disabled`: the button that led to the last video would lose the focus.
  const controls = html`<button class="btn" type="button" aria-label="Previous" aria-disabled=${currentIndex === 0} @click=${previousVideo}>
      ${previous} <span>Previous</span>
    </button>
    <p role="status"><strong>${title}</strong><span class="hint">Video ${number} of ${totalVideos}</span></p>
    <button class="btn" type="button" aria-label="Next" aria-disabled=${number === totalVideos} @click=${nextVideo}>
      <span>Next</span> ${next}
    </button>`;
  if (bar) render(controls, bar);
  else {
    const player = findById('youtube-player-container') ?? findById('lesson-video');
    player?.after(block('video-carousel-controls', 'video-carousel', controls));
  }
}

export const previousVideo = (): void => loadVideoCarousel(currentSession.currentVideoIndex - 1);
export const nextVideo = (): void => loadVideoCarousel(currentSession.currentVideoIndex + 1);

function countAsWatchedLater(): void {
  const session = currentSession;
  setTimeout(() => {
    const hasLeftLesson = session !== currentSession || isAssessmentInProgress() || session.showingResults;
    if (hasLeftLesson || session.videoCompleted) return;
    session.videoCompleted = true;
    saveSession();
    showTakeAssessmentButtonBelowVideo();
  }, WATCHED_AFTER_MS);
}

/** Shows a video that another service plays in a frame of its own. */
export function loadGoogleDriveVideo(embedUrl: string): void {
  const container = byId('video-container');
  findById('lesson-video')?.toggleAttribute('hidden', true);
  findById('youtube-player-container')?.toggleAttribute('hidden', true);
  // Drive's other pages refuse to stand in a frame.
  const address = toDrivePreviewUrl(embedUrl) ?? safeAddress(embedUrl);
  container.replaceChildren();
  container.hidden = !address;
  if (!address || !navigator.onLine) showVideoTrouble();
  if (!address) return;

  const frame = document.createElement('iframe');
  frame.title = 'Lesson video';
  frame.allow = 'autoplay; fullscreen; picture-in-picture';
  frame.allowFullscreen = true;
  frame.src = address;
  container.append(frame);
  countAsWatchedLater();
}

export const loadOneDriveVideo = (embedUrl: string): void => loadGoogleDriveVideo(embedUrl);
