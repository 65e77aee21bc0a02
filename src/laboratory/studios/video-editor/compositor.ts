import { type ClipText, clipAt, type EditorClip, filterChain } from '../../../domain/studios/clips';
import { filterPixels } from '../../../domain/studios/filter-pixels';
import { drawContained, getMediaEl } from './media-files';
import { lengthOf } from './recorded-length';
import { HEIGHT, sim, WIDTH } from './state';

/** A video is moved only when it is further off than this: a seek costs many frames. */
const SYNC_TOLERANCE_S = 0.3;
const TRANSITION_S = 0.5;

type Context = CanvasRenderingContext2D;
/** `left` falls from 1 to 0 while the transition runs. */
type Effect = (ctx: Context, left: number) => void;

function cover(ctx: Context, color: string): void {
  ctx.fillStyle = color;
  ctx.fillRect(0, 0, WIDTH, HEIGHT);
}

/** Transitions that place the picture, before it is drawn. */
const ENTRANCES = new Map<string, Effect>([
  ['slide-left', (ctx, left) => ctx.translate(left * WIDTH, 0)],
  ['slide-right', (ctx, left) => ctx.translate(-left * WIDTH, 0)],
  [
    'zoom-out',
    (ctx, left) => {
      const more = 0.3 * left;
      ctx.transform(1 + more, 0, 0, 1 + more, (-more * WIDTH) / 2, (-more * HEIGHT) / 2);
    },
  ],
]);

/** Transitions that cover the picture. */
const VEILS = new Map<string, Effect>([
  ['fade', (ctx, left) => cover(ctx, `rgba(0,0,0,${left})`)],
  ['dissolve', (ctx, left) => cover(ctx, `rgba(255,255,255,${left * 0.5})`)],
  ['zoom-in', (ctx, left) => cover(ctx, `rgba(0,0,0,${left * 0.3})`)],
  ['wipe', (ctx, left) => ctx.fillRect((1 - left) * WIDTH, 0, WIDTH, HEIGHT)],
]);

const TEXT_WIDTH = WIDTH - 80;

// A canvas ignores a font or colour that it can't read, so each follows one that it can.
function drawText(ctx: Context, { content, fontSize, font, color, x, y }: ClipText): void {
  const [left, top] = [(x / 100) * WIDTH, (y / 100) * HEIGHT];
  const chooseSize = (size: number) => {
    ctx.font = `bold ${size}px sans-serif`;
    ctx.font = `bold ${size}px ${font}, sans-serif`;
  };
  chooseSize(fontSize);
  // A text has one line. A long title would lose both its ends in the film.
  const { width } = ctx.measureText(content);
  if (width > TEXT_WIDTH) chooseSize((fontSize * TEXT_WIDTH) / width);
  ctx.fillStyle = 'rgba(0,0,0,0.6)';
  ctx.fillText(content, left + 3, top + 3);
  ctx.fillStyle = '#ffffff';
  ctx.fillStyle = color;
  ctx.fillText(content, left, top);
}

/** Safari's canvas has no `filter`. */
function filterDrawn(ctx: Context, { filter, filterValues }: EditorClip): void {
  if (filter === 'none' || 'filter' in CanvasRenderingContext2D.prototype) return;
  const picture = ctx.getImageData(0, 0, ctx.canvas.width, ctx.canvas.height);
  filterPixels(picture.data, filterValues);
  ctx.putImageData(picture, 0, 0);
}

function drawClipToCanvas(clip: EditorClip, localTime: number, ctx: Context): void {
  const element = getMediaEl(clip.mediaId);
  if (!element) return;
  const left = 1 - localTime / TRANSITION_S;
  const transition = left > 0 ? clip.transition : 'none';
  ctx.save();
  try {
    ENTRANCES.get(transition)?.(ctx, left);
    ctx.filter = filterChain(clip);
    if (!(element instanceof HTMLAudioElement)) drawContained(ctx, element, { width: WIDTH, height: HEIGHT });
    filterDrawn(ctx, clip);
  } catch {
    // A picture that can't be decoded leaves this frame black.
  }
  ctx.restore();
  VEILS.get(transition)?.(ctx, left);
  if (clip.text?.content) drawText(ctx, clip.text);
}

/**
 * Without a graphics chip, filtering the full picture takes longer than a frame lasts. So the small preview
 * plays a filtered clip at half size; a still frame, fullscreen and the export always have the full one.
 */
function setResolution(ctx: Context, clip: EditorClip | undefined): void {
  const scale = clip && clip.filter !== 'none' && sim.isPlaying && !sim.isFullscreen ? 0.5 : 1;
  if (ctx.canvas.width === WIDTH * scale) return;
  Object.assign(ctx.canvas, { width: WIDTH * scale, height: HEIGHT * scale });
  ctx.scale(scale, scale);
}

/** Firefox draws nothing of a video that seeks, which it does at each cut and wherever it falls behind. */
function hasNoPictureYet({ mediaId }: EditorClip): boolean {
  const video = getMediaEl(mediaId);
  return (
    video instanceof HTMLVideoElement &&
    video.seeking &&
    video.readyState < HTMLMediaElement.HAVE_CURRENT_DATA
  );
}

/** Draws the frame at the playhead from the pictures that the media have now. */
export function paintFrame(): void {
  const { ctx, clips, playhead } = sim;
  if (!ctx) return;
  const shown = clipAt(clips, playhead);
  // The last frame stays meanwhile, or the film would flash black.
  if (shown && hasNoPictureYet(shown.clip)) return;
  setResolution(ctx, shown?.clip);
  cover(ctx, '#000');
  Object.assign(ctx, { textAlign: 'center', textBaseline: 'middle' });
  if (shown) drawClipToCanvas(shown.clip, shown.localTime, ctx);
  else if (clips.length) {
    cover(ctx, '#1e293b');
    Object.assign(ctx, { fillStyle: '#64748b', font: '24px Arial, sans-serif' });
    ctx.fillText('End', WIDTH / 2, HEIGHT / 2);
  }
}

/** A clip's video, and the time in it that belongs to a moment of the clip. */
export interface VideoPosition {
  video: HTMLVideoElement;
  time: number;
}

function videoOf(clip: EditorClip, localTime: number): VideoPosition | null {
  const video = getMediaEl(clip.mediaId);
  if (!(video instanceof HTMLVideoElement)) return null;
  return { video, time: Math.min(clip.trimIn + localTime, lengthOf(video) || Infinity) };
}

export function currentVideo(): VideoPosition | null {
  const shown = clipAt(sim.clips, sim.playhead);
  return shown && videoOf(shown.clip, shown.localTime);
}

function syncVideo({ video, time }: VideoPosition): void {
  // While the timeline runs, a seek that outlasts the tolerance would be replaced for ever and show nothing.
  if (video.seeking && sim.animFrame !== null) return;
  if (Math.abs(video.currentTime - time) > SYNC_TOLERANCE_S) video.currentTime = time;
}

/** Winds the next clip's video to its start; otherwise the cut would flash whatever it showed last. */
export function cueNextVideo(): void {
  const shown = clipAt(sim.clips, sim.playhead)?.clip;
  const next = shown && sim.clips[sim.clips.indexOf(shown) + 1];
  const position = next && next.mediaId !== shown.mediaId && videoOf(next, 0);
  if (position) syncVideo(position);
}

/** Draws the frame at the playhead, and asks its video for the right picture. */
export function drawFrame(): void {
  // First the picture that is there: a video that has begun to seek may have none.
  paintFrame();
  const current = currentVideo();
  if (current) syncVideo(current);
}
