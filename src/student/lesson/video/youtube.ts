/*
 * Plays a YouTube video in the lesson page and notices when it has been watched.
 * `loadYouTubeVideo` clears the place, starts the waiting time and creates the player at once or,
 * if the script isn't there yet, from the global callback that the script calls. The ready event
 * ends the waiting and starts a poll every second; the poll or the player's own end event
 * completes the video. Player and timer live in `currentSession`, which may have moved on before a
 * callback comes.
 */
import { saveSession } from '../../../core/session/save-session';
import { currentSession, stopSessionTimers } from '../../../core/session/session';
import { MEDIA_HOSTS, youTubeVideoId } from '../../../domain/links';
import { findById, updateElementText } from '../../../ui/elements';
import { showTakeAssessmentButtonBelowVideo } from '../next-step';
import { showMobileRotateNotice } from './rotation';
import { showVideoProgress } from './video-progress';
import { showVideoTrouble, stopWaitingForPlayer, waitForPlayer } from './video-trouble';

/** What the lesson page uses of the video service's player. */
export interface YouTubePlayer {
  destroy(): void;
  getCurrentTime?(): number;
  getDuration(): number;
  seekTo(seconds: number): void;
  playVideo(): void;
}

interface PlayerOptions {
  videoId: string;
  playerVars: Record<string, string | number>;
  events: { onReady: (event: unknown) => void; onStateChange: (event: { data: number }) => void };
}

declare global {
  interface Window {
    YT?: { Player?: new (placeholderId: string, options: PlayerOptions) => YouTubePlayer };
    onYouTubeIframeAPIReady?: () => void;
  }
}

const PLAYER_SCRIPT = `https://www.${MEDIA_HOSTS.youTube}/iframe_api`;
const ENDED = 0;
/**
 * A video of 100 seconds counts as watched from second 98, so a poll once a second doesn't miss
 * the end.
 */
const LAST_SECONDS = 2;

/** The player's script and the player itself can arrive long after Start, and would play unseen. */
function isVideoWanted(): boolean {
  const { lesson, assessmentStarted, showingResults } = currentSession;
  return Boolean(lesson) && !assessmentStarted && !showingResults;
}

function fetchPlayerScript(): void {
  // A script that is still on its way serves the newest video too, since the callback has been
  // replaced by then. A failed one removes its tag, or this check would block another try.
  if (document.querySelector(`script[src="${PLAYER_SCRIPT}"]`)) return;
  const script = document.createElement('script');
  script.src = PLAYER_SCRIPT;
  script.onerror = () => {
    script.remove();
    // The callback doubles as a sign that a video still waits for the script.
    if (window.onYouTubeIframeAPIReady) showVideoTrouble();
  };
  document.head.append(script);
}

export function loadYouTubeVideo(videoId: string): void {
  const container = findById('youtube-player-container');
  if (!findById('lesson-video') || !container || !videoId) {
    console.error('❌ There is no place for the video, or no video');
    return;
  }
  findById('lesson-video')?.toggleAttribute('hidden', true);
  findById('video-container')?.toggleAttribute('hidden', true);
  findById('video-container')?.replaceChildren();
  container.hidden = false;

  waitForPlayer();
  const id = youTubeVideoId(videoId);
  if (window.YT?.Player) initYouTubePlayer(id);
  else {
    // Kept to compare by identity: after a change of session, the late script must not put this
    // video into the next one.
    const session = currentSession;
    window.onYouTubeIframeAPIReady = () => {
      if (session === currentSession && isVideoWanted()) initYouTubePlayer(id);
    };
    fetchPlayerScript();
  }
  showMobileRotateNotice();
}

export function initYouTubePlayer(videoId: string): void {
  const { Player } = window.YT ?? {};
  const container = findById('youtube-player-container');
  if (!Player || !container) return;
  // The player puts its frame in place of this element, so each player needs a new one.
  const placeholder = document.createElement('div');
  placeholder.id = 'youtube-player';
  container.replaceChildren(placeholder);
  currentSession.youtubePlayer = new Player('youtube-player', {
    videoId,
    playerVars: {
      autoplay: 1,
      controls: 1,
      disablekb: 0,
      fs: 1,
      modestbranding: 1,
      rel: 0,
      playsinline: 1,
      origin: location.origin,
    },
    events: { onReady: onYouTubePlayerReady, onStateChange: onYouTubePlayerStateChange },
  });
}

export function onYouTubePlayerReady(_event?: unknown): void {
  stopWaitingForPlayer();
  if (!isVideoWanted()) {
    currentSession.youtubePlayer?.destroy();
    currentSession.youtubePlayer = null;
    return;
  }
  updateElementText('lesson-status', 'Watching Video...');
  findById('youtube-player-container')?.toggleAttribute('hidden', false);
  setupYouTubeVideoPlayer();
}

export function onYouTubePlayerStateChange({ data }: { data: number }): void {
  // Stopped for the questions, a player may report its end too.
  if (data === ENDED && isVideoWanted()) onVideoComplete();
}

/** Follows the player that is on screen now; it reports its progress only when asked. */
export function setupYouTubeVideoPlayer(): void {
  // Without this, a second call would leave two polls running, and only the newer could be
  // stopped.
  stopSessionTimers('videoCheckInterval');
  const player = currentSession.youtubePlayer as YouTubePlayer | null;
  currentSession.videoCheckInterval = setInterval(() => {
    if (!player?.getCurrentTime) return;
    const seconds = player.getCurrentTime();
    const duration = player.getDuration();
    showVideoProgress(seconds, duration);
    // The length can be 0 before it is known. Without the first check, 0 >= 0 - 2 would complete
    // the video at once.
    if (duration > 0 && seconds >= duration - LAST_SECONDS) {
      stopSessionTimers('videoCheckInterval');
      onVideoComplete();
    }
  }, 1000);
}

/**
 * Can run twice for one video: the poll calls it near the end, and the end event follows. Each
 * step therefore has to bear repeating.
 */
export function onVideoComplete(): void {
  updateElementText('lesson-status', 'Video Complete!');
  currentSession.videoCompleted = true;
  saveSession();
  showTakeAssessmentButtonBelowVideo();
}
