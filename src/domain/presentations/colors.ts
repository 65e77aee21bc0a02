import { contrastRatio } from '../basics/colors';

/** Contrast that large, projected text needs, and that small text on a screen needs. */
export const SLIDE_CONTRAST = 3;
export const SCREEN_CONTRAST = 4.5;

/** The wanted colour where it can be read, else black or white. On a ground of many colours the worst one counts. */
export function legibleOn(ground: string | string[], wanted: string, least = SLIDE_CONTRAST): string {
  const lowestContrast = (color: string) =>
    Math.min(...[ground].flat().map(one => contrastRatio(one, color)));
  if (lowestContrast(wanted) >= least) return wanted;
  return lowestContrast('000000') >= lowestContrast('FFFFFF') ? '000000' : 'FFFFFF';
}
