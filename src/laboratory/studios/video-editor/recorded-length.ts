import { Timers } from '../timers';

/** A recording that names no length reports an infinite one. */
export const lengthOf = ({ duration }: HTMLMediaElement): number =>
  Number.isFinite(duration) ? duration : 0;

/** Reads no more than the metadata until it is wound or played. On iPhones no video does otherwise. */
export const mutedVideo = (): HTMLVideoElement =>
  Object.assign(document.createElement('video'), { muted: true, playsInline: true, preload: 'metadata' });

/** The longest that a video, or the recorder, may keep the student waiting. */
export const MEDIA_LIMIT_MS = 10_000;

export function timersUntil(signal: AbortSignal): Timers {
  const timers = new Timers();
  signal.addEventListener('abort', () => timers.stop());
  return timers;
}

/** Waits for an event of a video. False when the video fails or stalls, or the export ends first. */
export function waitForEvent(video: HTMLVideoElement, type: string, signal: AbortSignal): Promise<boolean> {
  return new Promise(resolve => {
    video.addEventListener(type, () => resolve(true), { signal });
    video.addEventListener('error', () => resolve(false), { signal });
    signal.addEventListener('abort', () => resolve(false));
    timersUntil(signal).after(MEDIA_LIMIT_MS, () => resolve(false));
  });
}

/** The length of a recording as a player finds it; 0 when it can't be read. */
export async function recordedLength(file: Blob, signal = new AbortController().signal): Promise<number> {
  const video = mutedVideo();
  video.src = URL.createObjectURL(file);
  try {
    if (!(await waitForEvent(video, 'loadedmetadata', signal))) return 0;
    if (!lengthOf(video)) {
      // Some recorders write no length; a player learns it at the end of the file.
      video.currentTime = Number.MAX_SAFE_INTEGER;
      await waitForEvent(video, 'seeked', signal);
    }
    return lengthOf(video);
  } finally {
    URL.revokeObjectURL(video.src);
    video.removeAttribute('src');
    video.load();
  }
}
