import { formatTime } from '../../../domain/basics/clock';

/** The share of a video that has been watched, in the bar and in words. */
export function showVideoProgress(seconds: number, duration: number): void {
  const bar = document.getElementById('video-progress-fill');
  if (bar && duration > 0) bar.style.width = `${(seconds / duration) * 100}%`;
  const time = document.getElementById('video-time');
  if (time) time.textContent = `${formatTime(seconds)} / ${formatTime(duration)}`;
}
