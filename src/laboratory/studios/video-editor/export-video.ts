import { download } from '../../../core/files/download';
import { messageOf } from '../../../domain/basics/errors';
import { fileName } from '../../../domain/basics/text';
import { showToastNotification } from '../../../ui/messages';
import { currentVideo, paintFrame } from './compositor';
import { onSeek, pauseTimeline, runTimeline, stopSim } from './playback';
import { MEDIA_LIMIT_MS, recordedLength, timersUntil, waitForEvent } from './recorded-length';
import { screen, sim } from './state';

/** No audio codec is named: Firefox would wait for the missing sound for ever, and record nothing. */
const FORMATS = ['video/webm;codecs=vp9', 'video/webm;codecs=vp8', 'video/webm', 'video/mp4'];
const FPS = 30;
const END_HOLD_MS = 300;
/** Stopping a recorder drops the frames that its encoder has not reached yet. */
const ENCODER_CATCH_UP_MS = 1500;

/** Aborted when the export ends in any way, which removes its listeners and timers. */
let running: AbortController | undefined;

/** Plays the timeline from the playhead into a recorder, and holds the end card for 0.3 s. */
function record(canvas: HTMLCanvasElement, signal: AbortSignal): Promise<Blob> {
  return new Promise((resolve, reject) => {
    const stream = canvas.captureStream(FPS);
    signal.addEventListener('abort', () => {
      pauseTimeline();
      // A recorder stops with its tracks.
      for (const track of stream.getTracks()) track.stop();
      reject(signal.reason);
    });
    const mimeType = FORMATS.find(format => MediaRecorder.isTypeSupported(format)) ?? 'video/webm';
    const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: 5_000_000 });
    const pieces: Blob[] = [];
    recorder.ondataavailable = ({ data }) => pieces.push(data);
    recorder.onstop = () => resolve(new Blob(pieces, { type: mimeType.split(';')[0] }));
    recorder.onerror = event => reject((event as ErrorEvent).error ?? new Error('The recorder failed.'));

    const hold = timersUntil(signal);
    let isComplete = false;
    const holdEndCard = () => {
      // The stream has a frame only where the canvas was drawn.
      hold.every(1000 / FPS, paintFrame);
      hold.after(END_HOLD_MS, () => {
        isComplete = true;
        hold.stop();
        recorder.pause();
        hold.after(ENCODER_CATCH_UP_MS, () => recorder.stop());
        hold.after(MEDIA_LIMIT_MS, () => reject(new Error('The recorder does not answer.')));
      });
    };

    // A hidden page draws no frames, so the recording waits for it.
    const followVisibility = () => {
      if (isComplete || recorder.state === 'inactive') return;
      if (document.hidden) {
        recorder.pause();
        hold.stop();
        pauseTimeline();
      } else {
        recorder.resume();
        runTimeline(holdEndCard);
      }
    };
    document.addEventListener('visibilitychange', followVisibility, { signal });
    recorder.start();
    // The film's time begins when its first frame is captured, after this task. The playhead must not start sooner.
    paintFrame();
    hold.after(1000 / FPS, followVisibility);
  });
}

async function makeFile(signal: AbortSignal): Promise<Blob> {
  if (!sim.canvas?.isConnected) throw new Error('Canvas not found');
  const first = currentVideo();
  if (first?.video.seeking) await waitForEvent(first.video, 'seeked', signal);
  signal.throwIfAborted();
  const file = await record(sim.canvas, signal);
  // A busy recorder drops frames, even all of them, and reports no error.
  const length = await recordedLength(file, signal);
  signal.throwIfAborted();
  if (!length) throw new Error('The recording cannot be played. Close other apps and try again.');
  if (length < sim.duration - 1)
    throw new Error('The recording is too short. Close other apps and try again.');
  return file;
}

function endExport(): void {
  running?.abort();
  running = undefined;
  sim.isExporting = false;
  screen.draw();
}

export async function exportVideo(): Promise<void> {
  if (running) return;
  if (!sim.duration) return alert(sim.clips.length ? 'Timeline is empty' : 'Add clips before exporting');
  stopSim();
  onSeek(0);
  running = new AbortController();
  const { signal } = running;
  sim.isExporting = true;
  screen.draw();
  let message: string;
  try {
    const file = await makeFile(signal);
    const name = `${fileName(sim.projectName) || 'export'}.${file.type.split('/')[1]}`;
    download(file, name, file.type);
    message = `Export complete! Video downloaded as ${name}`;
  } catch (error) {
    if (signal.aborted) return;
    console.error('❌ Export failed:', error);
    message = `Export failed: ${messageOf(error)}`;
  }
  endExport();
  alert(message);
}

export function cancelExport(): void {
  if (!running) return;
  endExport();
  showToastNotification('Export canceled.');
}
