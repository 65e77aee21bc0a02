import { damaged, type Range, readColor, readList, readMap, readNumber, snap } from './checks';

export const GRID_SIZE = 16;
export const FPS: Range = { min: 1, max: 12 };
export const DEFAULT_FPS = 4;

/** Rows from the top, cells from the left: a colour, or the empty text where the sprite is transparent. */
export type PixelFrame = string[][];

/** The colours, each with the name that a screen reader says. */
export const PALETTE = {
  '#000000': 'Black',
  '#1a1c2c': 'Navy',
  '#5d275d': 'Plum',
  '#b13e53': 'Crimson',
  '#ef7d57': 'Orange',
  '#ffcd75': 'Pale gold',
  '#a7f070': 'Light green',
  '#38b764': 'Green',
  '#257179': 'Teal',
  '#29366f': 'Dark blue',
  '#3b5dc9': 'Royal blue',
  '#41a6f6': 'Sky blue',
  '#73eff7': 'Cyan',
  '#f4f4f4': 'Off-white',
  '#94b0c2': 'Light gray-blue',
  '#566c86': 'Slate',
  '#333c57': 'Dark slate',
};

export const _pxCreateBlankFrame = (): PixelFrame =>
  Array.from({ length: GRID_SIZE }, () => Array(GRID_SIZE).fill(''));

export const copyFrame = (frame: PixelFrame): PixelFrame => frame.map(row => [...row]);

/** Colours the cell, and all cells of its colour that are joined to it by an edge. */
export function _pxFloodFill(frame: PixelFrame, x: number, y: number, color: string): void {
  const old = frame[y][x];
  const spread = (x: number, y: number) => {
    if (frame[y]?.[x] !== old) return;
    frame[y][x] = color;
    spread(x + 1, y);
    spread(x - 1, y);
    spread(x, y + 1);
    spread(x, y - 1);
  };
  if (old !== color) spread(x, y);
}

function readFrame(value: unknown): PixelFrame {
  const frame = readList(value, 'frame', row => readList(row, 'frame', readColor));
  if ([frame, ...frame].some(({ length }) => length !== GRID_SIZE)) throw damaged('frame');
  return frame;
}

export function readPixelProject(value: unknown): { frames: PixelFrame[]; fps: number } {
  const project = readMap(value, 'project');
  const frames = readList(project.frames, 'list of frames', readFrame);
  return {
    frames: frames.length ? frames : [_pxCreateBlankFrame()],
    fps: snap(readNumber(project.fps, 'frame rate', 0) || DEFAULT_FPS, FPS),
  };
}
