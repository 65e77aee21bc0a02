/*
 * Draws the decoration of a certificate as inline SVG: a wreath, and ornaments for the corners of
 * the paper. Each is built from one half or one corner that transforms mirror into place, so a
 * change to a shared part shows in all its copies. The outer `svg` sets fill and stroke for
 * everything inside, and the parts merely switch off the one they don't want.
 */
import { html, nothing, svg, type TemplateResult } from 'lit-html';
import type { TemplateStyle } from '../../domain/tools/certificate-templates';

const LEAF = 'M0 0C6-7 17-7 27 0C17 7 6 7 0 0';

/**
 * The left half of the wreath. Eight pairs of leaves follow the branch upwards in steps of 16.5
 * degrees, from 18 to 133.5, while their scale falls from 1 to 0.755.
 */
const branch = svg`
  <path d="M12 76C-30 72-70 46-70 0A70 70 0 0 1-43-55" fill="none" stroke-width="1.6" stroke-linecap="round" />
  <path d=${LEAF} stroke="none" transform="rotate(142) translate(0 70) scale(-.85)" />
  ${Array.from({ length: 8 }, (_, i) =>
    [-34, 36].map(
      tilt => svg`<path d=${LEAF} stroke="none" opacity=${tilt < 0 ? 1 : 0.72}
        transform="rotate(${18 + i * 16.5}) translate(0 71) rotate(${180 + tilt}) scale(${1 - i * 0.035})" />`,
    ),
  )}`;

/** A laurel wreath around a star. */
export const wreath = (color: string): TemplateResult =>
  html`<svg viewBox="-95 -95 190 190" fill=${color} stroke=${color} aria-hidden="true">
    ${branch}
    <g transform="scale(-1 1)">${branch}</g>
    <circle r="40" fill="none" stroke-width="1" />
    <circle r="36" stroke="none" opacity=".14" />
    <path d="M0-25 6-8.5 23.8-7.7 9.8 3.2 14.7 20.2 0 10.3-14.7 20.2-9.8 3.2-23.8-7.7-6-8.5Z" stroke="none" />
  </svg>`;

/** Runs along the top edge; mirrored on the diagonal, it runs down the side. */
const scroll = svg`
  <path d="M24 24H150M36 36C44 24 58 27 68 32S90 40 96 34C100 29 92 26 90 31" fill="none" stroke-linecap="round" />
  <path d=${LEAF} stroke="none" transform="translate(100 31) scale(.62 .5)" />
  <circle cx="157" cy="24" r="1.8" stroke="none" />`;

const CORNERS = {
  scrolls: svg`${scroll}<g transform="matrix(0 1 1 0 0 0)">${scroll}</g>
    <path d="M31 25 37 31 31 37 25 31Z" stroke="none" />`,
  arcs: svg`<circle r="96" stroke="none" opacity=".16" /><circle r="58" stroke="none" opacity=".22" />
    <circle r="112" fill="none" opacity=".55" /><circle r="122" fill="none" opacity=".25" />`,
};

/** The ornaments of the corners, as one drawing of the paper's size. */
export function corners(look: TemplateStyle, color: string, width: number, height: number) {
  if (!look.corners) return nothing;
  // Ornaments have their drawn size on paper whose shorter side is 740. A side of 555 scales them
  // to 0.75, and from 851 upwards they stay at 1.15.
  const size = Math.min(1.15, Math.min(width, height) / 740);
  // Corners as fractions of width and height. The order matters: 'arcs' takes the first two, top
  // left and bottom right. A 1 also flips that axis below, so the drawing points into the paper.
  const all = [
    [0, 0],
    [1, 1],
    [1, 0],
    [0, 1],
  ];
  return html`<svg viewBox="0 0 ${width} ${height}" fill=${color} stroke=${color} aria-hidden="true">
    ${(look.corners === 'arcs' ? all.slice(0, 2) : all).map(
      ([
        x,
        y,
      ]) => svg`<g transform="translate(${x * width} ${y * height}) scale(${x ? -size : size} ${y ? -size : size})">
        ${CORNERS[look.corners!]}
      </g>`,
    )}
  </svg>`;
}
