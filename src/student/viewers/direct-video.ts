/*
 * Plays a lesson video held as a plain file and reports its progress and its end to the page.
 * Loading checks the address, hides the other players, then installs the time handler; replaying
 * rewinds the YouTube player if the session holds one, and this element otherwise. The handlers
 * are properties of the one `lesson-video` element, so a new load replaces the old ones instead of
 * adding to them.
 */
import { page } from '../../core/page';
import { currentSession } from '../../core/session/session';
import { safeAddress } from '../../domain/links';
import { findById, updateElementText } from '../../ui/elements';
import { showVideoProgress } from '../lesson/video/video-progress';
import type { YouTubePlayer } from '../lesson/video/youtube';

const LAST_SECONDS = 1;

const ownVideo = () => findById<HTMLVideoElement>('lesson-video');

/** Plays a video file in the page's own player. */
export function loadDirectVideo(videoUrl: string): void {
  findById('video-container')?.toggleAttribute('hidden', true);
  findById('video-container')?.replaceChildren();
  const video = ownVideo();
  const address = safeAddress(videoUrl);
  if (!video || !address) {
    console.error('❌ There is no place for the video, or no video');
    return;
  }
  findById('youtube-player-container')?.toggleAttribute('hidden', true);
  video.hidden = false;
  video.src = address;
  video.oncontextmenu = event => event.preventDefault();
  setupVideoPlayer();
}

export function setupVideoPlayer(): void {
  const video = ownVideo();
  if (!video) return;
  let done = false;
  video.ontimeupdate = () => {
    const { currentTime, duration } = video;
    showVideoProgress(currentTime, duration);
    // With a duration of 120 the end counts from 119. While the duration is still NaN the
    // comparison is false, so the negated form returns; a plain `<` would let NaN through and
    // complete the video at once.
    if (done || !(currentTime >= duration - LAST_SECONDS)) return;
    done = true;
    page.onVideoComplete();
  };
}

export function watchVideoAgain(): void {
  findById('video-complete-section')?.toggleAttribute('hidden', true);
  findById('video-section')?.toggleAttribute('hidden', false);
  updateElementText('lesson-status', 'Watching Video...');

  const player = currentSession.youtubePlayer as YouTubePlayer | null;
  const video = ownVideo();
  if (player) {
    player.seekTo(0);
    player.playVideo();
  } else if (video?.src) {
    video.currentTime = 0;
    video.play().catch(error => console.warn('⚠️ The video did not start', error));
  }
}
