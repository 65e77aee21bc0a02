/*
 * Builds the larger props of the scenes from basic shapes: scenery, people, film gear and a lamp.
 * Most are drawn in units of their own about a local origin, then moved and scaled by `at`; the
 * framed ones work from a box instead. The landscape combines several of the others inside a
 * cropped picture. Where a prop can move, the caller's class names go on groups inside the placed
 * one, so an animation can't undo the placing.
 */
import { svg } from 'lit-html';
import { AMBER, BACKDROP, BLACK, GOLD, GREY, RED, SILVER, SLATE, STEEL, shade, tint, WHITE } from './palette';
import {
  type Art,
  at,
  type Box,
  circle,
  columns,
  faded,
  inset,
  line,
  moving,
  path,
  rect,
  rects,
  turned,
} from './shapes';

/** A cropped picture. `draw` works in units of 90 to the height, with x = 0 in the middle. */
export function picture(box: Box, fill: string, draw: (halfWidth: number) => Art): Art {
  const [x, y, width, height] = box;
  // Gives the inner view the proportions of the box, so nothing is stretched. A box of 168 x 70
  // gives 108, hence a view 216 wide and 90 high. The height must not be 0.
  const half = (width / height) * 45;
  // The inner svg cuts off what `draw` puts outside the box. The border comes last, so that it
  // lies over the cut edges.
  return [
    rect(box, fill, 2),
    svg`<svg x=${x} y=${y} width=${width} height=${height} viewBox="${-half} 0 ${2 * half} 90">${draw(half)}</svg>`,
    rect(box, 'none', 2, { stroke: STEEL, strokeWidth: 1.5 }),
  ];
}

/**
 * The point lies 5 units above the flat base, before scaling.
 */
export const cloud = (x: number, y: number, scale: number, opacity = 0.3): Art =>
  at(
    x,
    y,
    scale,
    path('M-14 5a5 5 0 0 1 1-10 8 8 0 0 1 15-3 6 6 0 0 1 9 4 4.5 4.5 0 0 1 2 9z', WHITE, { opacity }),
  );

/**
 * The point is the foot of the trunk. The crown sits 42 units higher, so about 38 at scale 0.9.
 * Trunk and leaves share one color and read as a silhouette.
 */
export const palm = (x: number, y: number, scale: number, color = BLACK): Art =>
  at(
    x,
    y,
    scale,
    path('M-2 0Q-2-24 4-42h2Q2-22 3 0z', color),
    path(
      'M5-42q-13-9-22 5 11-7 22-5-14 1-15 15 5-11 15-15 10 4 13 15 1-14-13-15 11-2 21 4-8-13-21-4 5-8 14-10-13-3-14 10-3-13-16-10 11 2 16 10z',
      color,
    ),
  );

/** A nipa hut on stilts, standing on the given point. */
export const hut = (x: number, y: number, scale: number, wall = BLACK, roof = BLACK): Art =>
  at(
    x,
    y,
    scale,
    line('M-10 0v-7M0 0v-7M10 0v-7M13-7l6 7', wall, 1.8),
    rect([-13, -20, 26, 14], wall),
    path('M-19-18-7-33H7l12 15z', roof),
    rect([-8, -16, 7, 6], GOLD),
    rect([3, -16, 6, 10], shade(wall, 0.5)),
  );

/**
 * The footage of all topics. Its shapes are translucent, so it takes the mood of any sky.
 * `emptySky` is for where people stand before it: a sun or a cloud behind a head looks like a hat.
 */
export const landscape = (box: Box, sky: string, { emptySky = false } = {}): Art =>
  picture(box, sky, half => [
    emptySky
      ? undefined
      : [
          circle(half * 0.55, 26, 16, WHITE, { opacity: 0.15 }),
          circle(half * 0.55, 26, 10, WHITE, { opacity: 0.8 }),
          cloud(-half * 0.08, 16, 0.8),
          cloud(half * 0.82, 14, 0.6),
        ],
    at(-half * 0.3, 0, 1, path('M-150 90Q-34 74-4 26h8Q34 74 150 90z', BLACK, { opacity: 0.28 })),
    path(`M${-half} 68q${half / 2}-8 ${half} 4t${half}-8V90H${-half}z`, BLACK, { opacity: 0.3 }),
    faded(
      0.75,
      path(`M${-half} 80q${half}-2 ${half * 1.2} 2t${half * 0.8}-3V90H${-half}z`, BLACK),
      palm(-half * 0.8, 82, 0.9),
      palm(half * 0.84, 83, 0.75),
      hut(half * 0.55, 84, 0.75),
    ),
  ]);

interface Figure {
  /**
   * Also colors the ear pads of the headset.
   */
  shirt?: string;
  skin?: string;
  hair?: string;
  longHair?: boolean;
  headset?: boolean;
  /**
   * Class names for the head's group, which holds the hair and the headset too, so they move
   * along. Long hair is outside it and stays still.
   */
  headMotion?: string;
  bodyMotion?: string;
}

/** Head and shoulders, standing on the given point. */
export function person(x: number, y: number, height: number, figure: Figure = {}): Art {
  const {
    shirt = RED,
    skin = '#e0a878',
    hair = '#4a3b35',
    longHair,
    headset,
    headMotion,
    bodyMotion,
  } = figure;
  // The figure is drawn 56 units tall, so a height of 28 halves it. Long hair comes first to fall
  // behind the shoulders, and the head comes after the body to cover the top of the neck.
  return at(
    x,
    y,
    height / 56,
    longHair ? path('M-15-40c0-20 30-20 30 0l2 19h-34z', hair) : undefined,
    moving(
      bodyMotion,
      path('M-22 0v-9c0-10 9-15 22-15s22 5 22 15v9z', shirt),
      line('M-14-8v7.5M14-8v7.5', shade(shirt), 1),
      path('M-4-29h8v6l-4 6-4-6z', shade(skin, 0.15)),
      path('M-5-25 0-17l-5 2-4-8zM5-25 0-17l5 2 4-8z', WHITE),
    ),
    moving(
      headMotion,
      [-12.5, 12.5].map(side => circle(side, -38, 2.6, shade(skin, 0.1))),
      circle(0, -39, 12.5, skin),
      path('M-13-39c-4-21 30-21 26 0q-2-5-6-8-7 5-17 4z', hair),
      [-4.5, 4.5].map(side => circle(side, -38, 1.4, BACKDROP)),
      line('M-3.5-33q3.5 3.5 7 0', BACKDROP, 1.1),
      headset
        ? [
            line('M-14.5-39c-2-22 31-22 29 0', GREY, 1.8),
            line('M-14.5-35q0 6 6 6', STEEL, 1.1),
            circle(-8, -29, 1.8, SLATE),
            [-17, 12].map(side => rect([side, -43, 5, 10], shirt, 2.4)),
          ]
        : undefined,
    ),
  );
}

export function filmStrip(box: Box): Art {
  const [x, y, width, height] = box;
  // One hole for about every 9 units of width, 5 apart. A strip 98 wide has 90 units between its
  // margins and gets 11 holes of about 3.6 each. Each row becomes a single path.
  const holes = (top: number) => rects(columns([x + 4, top, width - 8, 3], Math.round(width / 9), 5), GREY);
  return [rect(box, BLACK, 3, { stroke: SLATE }), holes(y + 3), holes(y + height - 6)];
}

/** The corner marks of a camera's view. */
export function viewfinder(box: Box): Art {
  // The marks sit 5 units inside the box and each arm is 9 long, so in a box less than 28 units
  // wide or high the arms would overlap.
  const [x, y, width, height] = inset(box, 5);
  const [right, bottom] = [x + width, y + height];
  const corners = `M${x} ${y + 9}v-9h9M${right - 9} ${y}h9v9M${right} ${bottom - 9}v9h-9M${x + 9} ${bottom}h-9v-9`;
  return line(corners, WHITE, 1.4, { opacity: 0.85 });
}

/** A lamp on a stand, 110 units tall, that shines to the right or to the left. */
export const studioLight = (x: number, y: number, facing: 1 | -1): Art =>
  at(
    x,
    y,
    1,
    line('M0-84V0M0-20-15 0M0-20 15 0', GREY),
    rect([-3, -52, 6, 7], SILVER, 1.5),
    at(
      0,
      -88,
      1,
      turned(
        90 - facing * 75,
        path('M13-19 40-27v54L13 19z', GOLD, { opacity: 0.12 }),
        path('M-12-6 11-19v38L-12 6z', STEEL),
        rect([10, -20, 5, 40], tint(GOLD, 0.7), 2),
      ),
    ),
  );

/** About 100 units tall; the given point is the middle of the glass. */
export const bulb = (x: number, y: number, scale: number, glowMotion?: string): Art =>
  at(
    x,
    y,
    scale,
    circle(0, 0, 36, AMBER, { opacity: 0.12 }),
    [-120, -80, -40, 0, 40, 80, 120].map(angle => turned(angle, line('M0-39v-7', GOLD, 2.5))),
    moving(glowMotion, circle(0, 0, 27, AMBER), path('M-21 17q9 10 9 20h24q0-10 9-20z', AMBER)),
    line('M-19-5a20 20 0 0 1 13-14', WHITE, 3.5, { opacity: 0.65 }),
    line('M-4 36-9 6l4.5 5L0 5l4.5 6L9 6 4 36', tint(GOLD, 0.8), 1.6),
    rect([-6, 48, 12, 9], STEEL, 4),
    rect([-12, 36, 24, 17], GREY, 3),
    line('M-11 42h22M-11 47h22', STEEL, 1.5),
  );
