import type { TemplateStyle } from '../../../domain/tools/certificate-templates';

/** Ornaments are pictures, not inline drawings: the export would copy the styles of every leaf for every page. */
const asPicture = (width: number, height: number, color: string, shapes: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}"
      fill="${color}" stroke="${color}">${shapes}</svg>`,
  )}`;

const leaf = (transform: string, opacity = 1) =>
  `<path d="M0 0C6-7 17-7 27 0C17 7 6 7 0 0" stroke="none" opacity="${opacity}" transform="${transform}"/>`;

function leafPair(position: number): string {
  const turned = (angle: number) =>
    `rotate(${18 + position * 16.5}) translate(0 71) rotate(${angle}) scale(${1 - position * 0.035})`;
  return leaf(turned(146)) + leaf(turned(216), 0.72);
}

const BRANCH = `
  <path d="M12 76C-30 72-70 46-70 0A70 70 0 0 1-43-55" fill="none" stroke-width="1.6" stroke-linecap="round"/>
  ${leaf('rotate(142) translate(0 70) scale(-.85)')}
  ${Array.from({ length: 8 }, (_, position) => leafPair(position)).join('')}`;

const WREATH = `${BRANCH}<g transform="scale(-1 1)">${BRANCH}</g>
  <circle r="40" fill="none"/>
  <circle r="36" stroke="none" opacity=".14"/>
  <path d="M0-25 6-8.5 23.8-7.7 9.8 3.2 14.7 20.2 0 10.3-14.7 20.2-9.8 3.2-23.8-7.7-6-8.5Z" stroke="none"/>`;

/** A laurel wreath around a star. */
export const wreath = (color: string): string =>
  asPicture(190, 190, color, `<g transform="translate(95 95)">${WREATH}</g>`);

/** Runs along the top edge; mirrored on the diagonal, it runs down the side. */
const SCROLL = `
  <path d="M24 24H150M36 36C44 24 58 27 68 32S90 40 96 34C100 29 92 26 90 31" fill="none" stroke-linecap="round"/>
  ${leaf('translate(100 31) scale(.62 .5)')}
  <circle cx="157" cy="24" r="1.8" stroke="none"/>`;

const CORNERS = {
  scrolls: `${SCROLL}<g transform="matrix(0 1 1 0 0 0)">${SCROLL}</g><path d="M31 25 37 31 31 37 25 31Z" stroke="none"/>`,
  arcs: `<circle r="96" stroke="none" opacity=".16"/><circle r="58" stroke="none" opacity=".22"/>
    <circle r="112" fill="none" opacity=".55"/><circle r="122" fill="none" opacity=".25"/>`,
};

/** The ornaments of the corners, as one picture of the paper's size. Arcs take two opposite corners. */
export function corners(
  kind: TemplateStyle['corners'],
  color: string,
  width: number,
  height: number,
): string {
  const size = Math.min(1.15, Math.min(width, height) / 740);
  const corner = (x: number, y: number) =>
    `<g transform="translate(${x} ${y}) scale(${x ? -size : size} ${y ? -size : size})">${kind ? CORNERS[kind] : ''}</g>`;
  const others = kind === 'scrolls' ? corner(width, 0) + corner(0, height) : '';
  return asPicture(width, height, color, corner(0, 0) + corner(width, height) + others);
}
