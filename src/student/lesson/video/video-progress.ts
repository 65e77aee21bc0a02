import { formatTime } from '../../../domain/basics/clock';
import { updateElementText } from '../../../ui/elements';

/** The share of a video that has been watched, in the bar and in words. */
export function showVideoProgress(seconds: number, duration: number): void {
  const bar = document.getElementById('video-progress-fill');
  if (bar && duration > 0) bar.style.width = `${(seconds / duration) * 100}%`;
  updateElementText('video-time', `${formatTime(seconds)} / ${formatTime(duration)}`);
}
