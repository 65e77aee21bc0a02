/*
 * Holds the drawing and everything that changes it: tools, frames, playback, and saving or
 * loading. A frame is a grid of color strings, read as `frame[y][x]`, with an empty string for an
 * empty cell. Most changes go through `update`, which redraws the page and both canvases; a brush
 * stroke alters the frame in place and repaints one cell. Changes to the drawing also mark the
 * stored project as edited, which must be kept up in new handlers.
 */
import { STUDIO_KEYS } from '../../../core/device/studio-keys';
import { download } from '../../../core/files/download';
import { lookUp, snap } from '../../../domain/studios/checks';
import {
  _pxCreateBlankFrame,
  _pxFloodFill,
  copyFrame,
  DEFAULT_FPS,
  FPS,
  GRID_SIZE,
  readPixelProject,
} from '../../../domain/studios/pixel-art';
import { _pxTemplates, templateFrame } from '../../../domain/studios/pixel-templates';
import { StudioScreen } from '../screen';
import { storedProject } from '../stored-project';
import { Timers } from '../timers';

/**
 * `currentFrame` must always point at an existing frame, as painting reads it unchecked. Change it
 * together with `frames`.
 */
export const _pxState = {
  selectedColor: '#ef7d57',
  tool: 'brush',
  frames: [_pxCreateBlankFrame()],
  currentFrame: 0,
  fps: DEFAULT_FPS,
  isPlaying: false,
  template: '',
  /** the cell that the keyboard paints */
  cursor: { x: 7, y: 7 },
};
export const screen = new StudioScreen();
const timers = new Timers();
const stored = storedProject(STUDIO_KEYS.pixelProject, {
  record: () => ({ frames: _pxState.frames, fps: _pxState.fps }),
  check: readPixelProject,
  assign({ frames, fps }) {
    // Both go in one call: someone on the fifth frame may load a project that has just one.
    update({ frames, currentFrame: 0 });
    _pxSetFps(fps);
  },
  saved: 'Pixel art project saved!',
  loaded: 'Pixel art project loaded!',
  missing: 'No saved pixel art found.',
});
export const { bringBackEdits } = stored;
export const markEdited = (): void => stored.setEdited(true);

const currentFrame = () => _pxState.frames[_pxState.currentFrame];

type Cell = { x: number; y: number };

function paint(selector: string, hasOutlines: boolean, only?: Cell): void {
  const ctx = screen.find<HTMLCanvasElement>(selector)?.getContext('2d');
  if (!ctx) return;
  // The same code serves both sizes: for a grid of 16, a cell is 20 pixels wide on the canvas of
  // 320 and 8 on that of 128.
  const side = ctx.canvas.width / GRID_SIZE;
  ctx.save();
  if (only) {
    ctx.beginPath();
    ctx.rect(only.x * side, only.y * side, side, side);
    // Keeps the repaint inside the one cell. Without it, the see-through outlines of the
    // neighbours would be laid over themselves and grow brighter with each stroke.
    ctx.clip();
  }
  ctx.clearRect(0, 0, ctx.canvas.width, ctx.canvas.height);
  ctx.strokeStyle = 'rgba(255,255,255,0.08)';
  currentFrame().forEach((row, y) => {
    row.forEach((color, x) => {
      // The outlines of its neighbours reach into a cell.
      if (only && (Math.abs(x - only.x) > 1 || Math.abs(y - only.y) > 1)) return;
      if (color) {
        ctx.fillStyle = color;
        ctx.fillRect(x * side, y * side, side, side);
      }
      if (hasOutlines) ctx.strokeRect(x * side, y * side, side, side);
    });
  });
  ctx.restore();
}

const _pxDrawGrid = (only?: Cell) => paint('#px-canvas', true, only);
const _pxUpdatePreview = (only?: Cell) => paint('#px-preview', false, only);

/** Draws the current frame on both canvases, or only the one cell that a stroke has changed. */
export function paintCanvases(only?: Cell): void {
  _pxDrawGrid(only);
  _pxUpdatePreview(only);
}

export function update(changes: Partial<typeof _pxState>): void {
  Object.assign(_pxState, changes);
  screen.draw();
  paintCanvases();
}

/**
 * `x` and `y` must lie within the grid; the callers see to that.
 */
export function _pxApplyTool(x: number, y: number): void {
  const frame = currentFrame();
  const color = _pxState.tool === 'eraser' ? '' : _pxState.selectedColor;
  // Most moves of a stroke stay inside a cell that is painted already.
  if (frame[y][x] === color) return;
  const isFill = _pxState.tool === 'fill';
  if (isFill) _pxFloodFill(frame, x, y, color);
  else frame[y][x] = color;
  stored.setEdited(true);
  // A fill can reach any cell, so it repaints the whole frame.
  paintCanvases(isFill ? undefined : { x, y });
}

/** There is no undo. A blank frame, or one that has a copy, costs nothing. */
function mayDropFrame(): boolean {
  const dropped = currentFrame();
  // As text, two frames are equal when their cells are. The identity check keeps the frame from
  // counting as its own copy.
  const hasCopy = _pxState.frames.some(frame => frame !== dropped && String(frame) === String(dropped));
  return (
    hasCopy ||
    !dropped.flat().some(Boolean) ||
    stored.mayReplace('This drawing is not saved, and will be lost. Go on?')
  );
}

/**
 * Copies the current frame, also for `_pxAddFrame`. With three frames and the first one current,
 * Copy inserts at index 1 and Add at index 3.
 */
function insertCopyAt(index: number): void {
  stored.setEdited(true);
  _pxState.frames.splice(index, 0, copyFrame(currentFrame()));
  update({ currentFrame: index });
}

function _pxStop(): void {
  timers.stop();
  update({ isPlaying: false });
}

function _pxPlay(): void {
  // Ends a running playback first, so that two timers never compete.
  _pxStop();
  if (_pxState.frames.length < 2) return;
  update({ isPlaying: true });
  let next = 0;
  timers.every(1000 / _pxState.fps, () => {
    // Frames can be deleted during playback: if `next` is 2 and two frames remain, it starts again
    // at 0.
    const shown = next < _pxState.frames.length ? next : 0;
    update({ currentFrame: shown });
    next = (shown + 1) % _pxState.frames.length;
  });
}

function _pxSetFps(value: string | number): void {
  update({ fps: snap(Number(value) || 0, FPS) });
  // The running timer keeps its old interval, so playback restarts, from the first frame.
  if (_pxState.isPlaying) _pxPlay();
}

export const handlers = {
  _pxSetTool: (tool: string): void => update({ tool }),
  _pxSelectColor: (_swatch: unknown, color: string): void => update({ selectedColor: color }),
  _pxAddFrame: (): void => insertCopyAt(_pxState.frames.length),
  _pxCopyFrame: (): void => insertCopyAt(_pxState.currentFrame + 1),
  _pxDeleteFrame(): void {
    // Here `currentFrame` is the index and hides the function of that name.
    const { frames, currentFrame } = _pxState;
    if (frames.length < 2 || !mayDropFrame()) return;
    frames.splice(currentFrame, 1);
    stored.setEdited(true);
    // Deleting the last of three frames moves from index 2 to 1; elsewhere the index stays and the
    // following frame moves into it.
    update({ currentFrame: Math.min(currentFrame, frames.length - 1) });
  },
  _pxSelectFrame(index: number): void {
    if (_pxState.frames[index]) update({ currentFrame: index });
  },
  _pxSetFps,
  _pxPlay,
  _pxStop,
  _pxClearFrame(): void {
    if (!mayDropFrame()) return;
    _pxState.frames[_pxState.currentFrame] = _pxCreateBlankFrame();
    stored.setEdited(true);
    if (_pxState.frames.length === 1) stored.beginAnother();
    paintCanvases();
  },
  _pxLoadTemplate(key: string): void {
    const template = lookUp(_pxTemplates, key);
    const isOpened = !template || stored.open({ frames: [templateFrame(template.rows)], fps: _pxState.fps });
    // If opening is refused, the empty update still redraws the page with the former template
    // choice.
    update(isOpened ? { template: key } : {});
  },
  _pxSaveProject: stored.save,
  _pxLoadProject: stored.load,
  _pxExportPng(): void {
    screen.find<HTMLCanvasElement>('#px-canvas')?.toBlob(png => {
      // `toBlob` answers later, and with null if no image could be made.
      if (png) download(png, 'pixel-art.png', png.type);
    });
  },
};
