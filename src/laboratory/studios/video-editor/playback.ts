import { clamp } from '../../../domain/basics/clamp';
import { cueNextVideo, currentVideo, drawFrame, type VideoPosition } from './compositor';
import { screen, sim } from './state';

/** A little under 1/30 s. Frames in between would not be recorded, and take the encoder's time. */
const EXPORT_FRAME_MS = 28;

/** The page's clock and the playhead at the last start or seek. Playback never waits for a video. */
let playStart = 0;
let playHeadStart = 0;
/** Both parts of a split share one video, which plays on across the cut. */
let runningVideo: HTMLVideoElement | undefined;

function setClock(): void {
  playStart = performance.now();
  playHeadStart = sim.playhead;
}

function playCurrentClipVideo(current: VideoPosition | null): void {
  if (runningVideo !== current?.video) runningVideo?.pause();
  runningVideo = current?.video;
  if (!current?.video.paused) return;
  const { video, time } = current;
  // A video that is shorter than its clip would start over.
  if (video.ended && time >= video.currentTime - 0.3) return;
  if (video.currentTime !== time) video.currentTime = time;
  // A refused start leaves a still picture, which every draw moves on.
  video.play().catch(() => {});
}

export function pauseTimeline(): void {
  if (sim.animFrame !== null) cancelAnimationFrame(sim.animFrame);
  sim.animFrame = null;
  playCurrentClipVideo(null);
}

/** Moves the playhead in real time from where it is, drawing every frame, up to the end. */
export function runTimeline(onEnd: () => void): void {
  pauseTimeline();
  setClock();
  let drawnAt = -Infinity;
  const loop = (now: number) => {
    sim.playhead = Math.min(playHeadStart + (now - playStart) / 1000, sim.duration);
    if (!sim.isExporting || now - drawnAt > EXPORT_FRAME_MS || sim.playhead === sim.duration) {
      drawnAt = now;
      drawFrame();
      playCurrentClipVideo(currentVideo());
      cueNextVideo();
      screen.draw();
    }
    sim.animFrame = sim.playhead < sim.duration ? requestAnimationFrame(() => loop(performance.now())) : null;
    if (sim.animFrame === null) onEnd();
  };
  loop(playStart);
}

export function stopSim(): void {
  if (!sim.isPlaying) return;
  pauseTimeline();
  sim.isPlaying = false;
  screen.draw();
  drawFrame();
}

export function playSim(): void {
  if (sim.isPlaying) stopSim();
  else if (sim.duration && !sim.isExporting) {
    if (sim.playhead >= sim.duration) sim.playhead = 0;
    sim.isPlaying = true;
    runTimeline(stopSim);
  }
}

export function onSeek(seconds: number): void {
  if (sim.isExporting) return;
  sim.playhead = clamp(seconds, 0, sim.duration);
  setClock();
  screen.draw();
  drawFrame();
}
