import { legibleOn, SCREEN_CONTRAST } from '../domain/presentations/colors';
import type { DesignTemplate } from '../domain/presentations/templates';

/** Colours for a template's `.style=`: `primaryDark` becomes `--ppt-primary-dark`. */
export const colorVariables = (colors: Record<string, string>): string =>
  Object.entries(colors)
    .map(([role, color]) => `--ppt-${role.replace(/[A-Z]/g, '-$&').toLowerCase()}: #${color};`)
    .join(' ');

/** A slide's colours on the screen. Over a background picture its text lies on a backing of `surface`. */
export function slideColors({ colors }: DesignTemplate, hasBackground: boolean): string {
  const { primary, primaryDark, bg, surface, text, muted, white } = colors;
  const ground = hasBackground ? surface : bg;
  return colorVariables({
    primary,
    primaryDark,
    bg,
    surface,
    ground,
    onPrimary: legibleOn(primary, white, SCREEN_CONTRAST),
    text: legibleOn(ground, text, SCREEN_CONTRAST),
    // The backing lets some of the picture through, which the softer colour can't afford.
    muted: legibleOn(ground, hasBackground ? text : muted, SCREEN_CONTRAST),
  });
}
