/*
 * Draws small pictures as SVG shapes that callers place where and as large as they like. Each
 * drawing is a function from one color to art on a shared grid, so nothing is drawn until a caller
 * hands the function to `icon`, which passes the color, scales the grid and moves it into place.
 * Plain symbols come from two small factories, one for lines and one for filled outlines. The
 * others list their shapes from back to front, because later SVG shapes cover earlier ones.
 * Details take a tint or shade of the given color or a fixed palette color, and some drawings nest
 * others through `icon`.
 */
import {
  AMBER,
  BACKDROP,
  BLUE,
  EMERALD,
  GOLD,
  GREY,
  PINK,
  SILVER,
  SLATE,
  STEEL,
  shade,
  tint,
  WHITE,
} from './palette';
import { type Art, at, circle, line, path, rect, ring, turned } from './shapes';

/** Drawn about the origin, 24 units across. Paths rather than emoji, which differ from phone to phone. */
export type Icon = (color: string) => Art;

/**
 * The scale is size / 24, so size 12 halves the drawing, stroke widths included: a 2.4 line comes
 * out 1.2 units wide. Scales multiply when one icon is nested in another.
 */
export const icon = (draw: Icon, x: number, y: number, size: number, color = WHITE): Art =>
  at(x, y, size / 24, draw(color));

/**
 * Returns a function, so the color can wait until the icon is drawn. Both factories are called
 * while the module loads, so they must stand above the constants built with them.
 */
const stroked =
  (outline: string, width = 2.4): Icon =>
  color =>
    line(outline, color, width);

/**
 * The stroke has the fill's color and is centered on the outline, so it adds about 1 unit along
 * every edge. Leave room for that when changing an outline.
 */
const solid =
  (outline: string): Icon =>
  color =>
    path(outline, color, { stroke: color, strokeWidth: 2 });

export const playIcon = solid('M-6-9 10 0-6 9z');
export const stopIcon = solid('M-7-7H7V7H-7z');
export const dotIcon: Icon = color => circle(0, 0, 8, color);
export const checkIcon = stroked('M-8 1l5 6 11-13', 4);
export const crossIcon = stroked('M-7-7 7 7M7-7-7 7', 4);
export const arrowIcon = stroked('M-9 0H9M2-7 9 0 2 7', 3);
export const exportIcon = stroked('M0 4V-10M-5-5 0-10 5-5M-10 3v7h20V3');
export const transitionIcon = solid('M-10-8-1 0-10 8zM10-8 1 0 10 8z');
export const splitIcon = stroked('M-11-6h6V6h-6M11-6H5V6h6M0-11V11');
export const trashIcon = stroked('M-9-6H9M-3-10h6M-7-6l1 16H6L7-6M-2-1v6M2-1v6', 2);
export const starIcon = solid('M0-11 3.2-3.9 11-3 5.2 2.2 6.8 10 0 6-6.8 10-5.2 2.2-11-3-3.2-3.9z');
export const heartIcon = solid('M0 9C-18-3-7-15 0-5 7-15 18-3 0 9z');
export const branchIcon = stroked('M0 11V3L-8-8M0 3 8-8M-9-2v-7h7M9-2v-7H2');
export const clockIcon: Icon = color => [
  ring(0, 1, 9.5, color, 2.2),
  line('M0-4v5l4 3M-3-11.5h6', color, 2.2),
];
/**
 * The level parts measure 3, 6, 6, 6 and 3 units, which together fill the grid's 24.
 */
export const squareWaveIcon = stroked('M-12 7h3V-7h6V7h6V-7h6V7h3', 2);
export const triangleWaveIcon = stroked('M-12 0l3-7 6 14 6-14 6 14 3-7', 2);
export const sawtoothWaveIcon = stroked('M-12 7l8-14V7l8-14V7l8-14V7', 2);
/**
 * The crest reaches 8 units, half the height of its control point at 16. The `t` command mirrors
 * that point, so the second half dips below the line and completes one wave.
 */
export const sineWaveIcon = stroked('M-12 0q6-16 12 0t12 0', 2);
/**
 * Twelve relative steps, each 2 units wide, lead from -12 to 12. Changing the height of one step
 * shifts all the points after it.
 */
export const noiseIcon = stroked('M-12 1l2-5 2 10 2-14 2 11 2-5 2 10 2-15 2 9 2-6 2 10 2-8 2 2', 1.5);

export const scissorsIcon: Icon = color => [
  line('M-4 4 7-11M4 4-7-11', color, 2.4),
  [-6, 6].map(x => ring(x, 7, 3.5, color)),
];

/**
 * The knobs take their height from the index: 0, 1 and 2 give -7, 0 and 7, the heights of the
 * three lines. The list holds only their places along the lines.
 */
export const slidersIcon: Icon = color => [
  line('M-11-7h22M-11 0h22M-11 7h22', color, 1.6),
  [4, -5, 2].map((x, index) => circle(x, index * 7 - 7, 3, color)),
];

export const noteIcon: Icon = color => [
  path('M-5 7V-8l15-3V4H8V-5l-11 2V7z', color),
  circle(-7, 7, 4, color),
  circle(6, 4, 4, color),
];

export const eyeIcon: Icon = color => [line('M-11 0Q0-14 11 0 0 14-11 0z', color), circle(0, 0, 3.5, color)];

export const speakerIcon: Icon = color => [
  path('M-11-4h5l7-6v20l-7-6h-5z', color),
  line('M4.5-4q3 4 0 8M8-8q6 8 0 16', color),
];

export const personIcon: Icon = color => [
  circle(0, -5, 5.5, tint(color)),
  path('M-10 11c0-12 20-12 20 0z', color),
];

/**
 * The figure behind is smaller, darker and drawn first, so the front one overlaps it.
 */
export const peopleIcon: Icon = color => [
  icon(personIcon, 7, -1, 18, shade(color, 0.2)),
  icon(personIcon, -5, 1, 21, color),
];

export const speechIcon: Icon = color => [
  path('M-8-10H8q4 0 4 4v8q0 4-4 4H0l-6 5V6h-2q-4 0-4-4v-8q0-4 4-4z', color),
  line('M-7-4.5H7M-7 .5h9', shade(color, 0.7), 1.8),
];

export const bookIcon: Icon = color => [
  path('M-13-6h26V10H2L0 11l-2-1h-11z', color),
  path('M0-7q-5-4-11-2V7q6-2 11 2 5-4 11-2V-9Q5-11 0-7z', WHITE),
  line('M0-7V9M-8-4.5l5 1M-8-1l5 1M-8 2.5l5 1M8-4.5l-5 1M8-1 3 0M8 2.5l-5 1', GREY, 0.9),
];

export const videoCameraIcon: Icon = color => [
  [-7, 2].map(x => [circle(x, -6.5, 4.5, SILVER), circle(x, -6.5, 1.5, SLATE)]),
  path('M5 3l7-4v11L5 6z', SILVER),
  rect([-12, -2, 18, 13], color, 2.5),
  rect([-9, 1, 8, 4], shade(color, 0.6), 1),
  circle(2.5, 7.5, 1.1, WHITE),
];

export const cameraIcon: Icon = color => [
  path('M-6-5l2-5h8l2 5z', shade(color, 0.25)),
  rect([-12, -6.5, 24, 17], color, 3),
  circle(0, 2, 5.5, BACKDROP, { stroke: WHITE, strokeWidth: 1.6 }),
  circle(-1.5, 0.5, 1.4, SILVER),
  rect([7, -4, 3, 2], WHITE, 0.6),
];

/**
 * The camera comes after the legs and is scaled by 15 / 24, which puts its lower edge at about
 * 0.6, just over the point where the legs meet.
 */
export const tripodIcon: Icon = color => [
  line('M0 0v12M0 2-7 12M0 2l7 10', SILVER, 1.4),
  icon(cameraIcon, 0, -6, 15, color),
];

export const handMicIcon: Icon = color =>
  turned(
    30,
    path('M-3.5-2h7L2 13h-4z', color),
    circle(0, -7, 6, SILVER),
    line('M-4-9.5h8M-5-6.5H5M-2-11.5v8M2-11.5v8', STEEL, 0.6),
    rect([-4.5, -3, 9, 2.5], WHITE, 1),
    rect([-0.8, 2, 1.6, 4], shade(color, 0.6), 0.8),
  );

export const studioMicIcon: Icon = color => [
  line('M-7-3v1a7 7 0 0 0 14 0v-1M0 5v6M-5 11.3H5', GREY, 1.4),
  rect([-4.5, -12, 9, 14.5], color, 4.5),
  line('M-4-8h2.5M-4-6h2.5M4-8H1.5M4-6H1.5', shade(color, 0.55), 0.8),
  rect([-4.5, -4, 9, 1.4], SILVER),
  line('M-2.2-9.7q.8-1.1 2.2-1.1', tint(color, 0.7), 0.7),
];

/**
 * The numbers are left edges, so they don't mirror each other: cups 6 wide at -12 and 6 cover -12
 * to -6 and 6 to 12.
 */
export const headphonesIcon: Icon = color => [
  line('M-9.5 3v-3a9.5 10 0 0 1 19 0v3', SILVER, 2.2),
  [-12, 6].map(x => rect([x, 0, 6, 11], color, 2.6)),
  [-7, 4.5].map(x => rect([x, -0.5, 2.5, 12], tint(color), 1.2)),
];

/**
 * The striped arm is drawn from its hinge, and `at` moves that hinge to the board's left corner.
 * Since `turned` rotates about the local origin, the arm swings up from there by 14 degrees,
 * lifting its far end about 5 units. Without `at` it would turn about the middle of the icon.
 */
export const clapperIcon: Icon = color => [
  rect([-11, -2, 22, 13], color, 1.5),
  rect([-11, -2.5, 22, 4], WHITE),
  path('M-9-2.5h3l2 4h-3zM-2-2.5h3l2 4H0zM5-2.5h3l2 4H7z', SLATE),
  line('M-7 5H7M-7 8h8', shade(color, 0.65), 1.1),
  at(
    -11,
    -2.5,
    1,
    turned(-14, rect([0, -5, 22, 5], WHITE, 1), path('M4-5h3L5 0H2zM11-5h3l-2 5H9zM18-5h3l-2 5h-3z', SLATE)),
  ),
];

export const monitorIcon: Icon = color => [
  line('M0 6v4M-5 10.5H5', GREY),
  rect([-11.5, -10, 23, 16], color, 2, { stroke: SILVER, strokeWidth: 1.4 }),
  icon(playIcon, 0, -2, 9),
];

/**
 * The lines run right across, but the body covers them from -8 to 8, so only 3 units stick out on
 * each side as pins.
 */
export const processorIcon: Icon = color => [
  line('M-4-11v22M0-11v22M4-11v22M-11-4h22M-11 0h22M-11 4h22', SILVER, 1.4),
  rect([-8, -8, 16, 16], color, 2),
  rect([-4, -4, 8, 8], shade(color, 0.55), 1),
];

export const broadcastIcon: Icon = color => [
  line('M-5 11 0-3l5 14M-3 7h6', SILVER, 1.6),
  circle(0, -4, 2.6, color),
  line('M-5.5-8q-3 4 0 8M5.5-8q3 4 0 8M-9-11q-5 7 0 14M9-11q5 7 0 14', color, 1.7),
];

export const paletteIcon: Icon = color => [
  path('M0-11c15 0 15 15 6 14-5-1-2 8-7 8-14 0-15-22 1-22z', tint(color, 0.75)),
  circle(-6, 3, 2.2, BLUE),
  circle(-6, -3, 2.2, EMERALD),
  circle(-0.5, -6.5, 2.2, AMBER),
  circle(5.5, -3.5, 2.2, PINK),
];

/**
 * Each turn draws two opposite rays, so four angles are enough for eight.
 */
export const sunIcon: Icon = color => [
  circle(0, 0, 5.5, color),
  [0, 45, 90, 135].map(angle => turned(angle, line('M0-11v2.5M0 11V8.5', color))),
];

/**
 * Upright it is 28 units long, more than the grid. Turned by 40 degrees, its point lands near (-9,
 * 10.7), within the 24 units.
 */
export const pencilIcon: Icon = color =>
  turned(
    40,
    rect([-2.8, -14, 5.6, 6], '#f9a8d4', 1.5),
    rect([-2.8, -10, 5.6, 17], color),
    rect([0.8, -10, 2, 17], shade(color, 0.2)),
    rect([-2.8, -11, 5.6, 2], SILVER),
    path('M-2.8 7h5.6L0 14z', '#fde7c3'),
    path('M-1 11.5h2L0 14z', STEEL),
  );

export const brushIcon: Icon = color =>
  turned(
    40,
    path('M-1.2-14h2.4l1.3 16h-5z', color),
    rect([-2.5, 1, 5, 4], GREY),
    path('M-2.5 5h5Q6 11-1 14-4 9-2.5 5z', AMBER),
  );

export const gamepadIcon: Icon = color => [
  path('M-7-7H7c6 0 8 15 3 15-3 0-4-4-6-4h-8c-2 0-3 4-6 4-5 0-3-15 3-15z', color),
  line('M-9-1.5h5M-6.5-4v5', BACKDROP, 1.7),
  circle(5, 0, 1.5, BACKDROP),
  circle(8, -3, 1.5, WHITE),
];

/**
 * The drumhead comes after the body and the lacing to cover their upper edges. It takes two arcs,
 * because an arc that ends where it starts is not drawn.
 */
export const drumIcon: Icon = color => [
  path('M-10-1v9c2 4 18 4 20 0v-9z', color),
  line('M-9 2l4 7 5-6 5 6 4-7', tint(color, 0.7), 1),
  path('M-10-1a10 3.5 0 0 0 20 0 10 3.5 0 0 0-20 0z', WHITE),
  line('M-11-11-2-3M11-11 2-3', GOLD, 1.6),
];

/**
 * The given color reaches only the ribbons; the disc stays gold and the star white.
 */
export const medalIcon: Icon = color => [
  path('M-5 1-8 12l4-1.5L-1.5 13 1 3zM5 1l3 11-4-1.5L1.5 13-1 3z', color),
  circle(0, -4, 8, GOLD),
  circle(0, -4, 6, shade(AMBER, 0.12)),
  icon(starIcon, 0, -4, 8.5),
];
