/** Positions and sizes are inches from the page's top left corner; type sizes and spacing are points. */
export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export const box = (x: number, y: number, w: number, h: number): Box => ({ x, y, w, h });

export const PAGE = box(0, 0, 13.333, 7.5);
export const POINTS_PER_INCH = 72;

export const percent = (share: number): number => (PAGE.w * share) / 100;

export const inset = ({ x, y, w, h }: Box, sides: number, ends: number): Box =>
  box(x + sides, y + ends, w - 2 * sides, h - 2 * ends);

export const endAbove = (area: Box, bottom: number): Box => ({
  ...area,
  h: Math.min(area.h, bottom - area.y),
});

export const endBefore = (area: Box, right: number): Box => ({
  ...area,
  w: Math.min(area.w, right - area.x),
});

export const coversCentre = (shape: Box, { x, y, w, h }: Box): boolean =>
  Math.abs(shape.x + shape.w / 2 - (x + w / 2)) < shape.w / 2 &&
  Math.abs(shape.y + shape.h / 2 - (y + h / 2)) < shape.h / 2;

/** The page in coarse cells, row by row: a picture under text is known by one colour for each. */
export const GRID = { columns: 16, rows: 9 };

/** The positions of the cells that `area` touches. */
export function cellsUnder({ x, y, w, h }: Box): number[] {
  const touched = (start: number, size: number, page: number, count: number) =>
    [...Array(count).keys()].filter(
      at => ((at + 1) * page) / count > start && (at * page) / count < start + size,
    );
  const columns = touched(x, w, PAGE.w, GRID.columns);
  return touched(y, h, PAGE.h, GRID.rows).flatMap(row => columns.map(column => row * GRID.columns + column));
}

/** The largest box of these proportions (width to height) in the middle of `area`. */
export function contain(area: Box, ratio: number): Box {
  const w = Math.min(area.w, area.h * ratio);
  return inset(area, (area.w - w) / 2, (area.h - w / ratio) / 2);
}
