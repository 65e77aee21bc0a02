/*
 * Draws nine color grading illustrations as SVG art, each built on demand by an exported function
 * that takes no arguments. Coordinates are absolute and mostly arranged around x 200; kit helpers
 * turn boxes, colors and words into shapes, and later shapes in a list paint over earlier ones.
 * Two local helpers carry the theme: one paints a sky that drifts in hue, the other puts the same
 * figure and label on whatever scenery it is given. Motion names travel with the shapes, so
 * renaming one means checking the stylesheet imported beside the kit. The scenes share only
 * constants, so they depend on no call order.
 */
import {
  AMBER,
  type Art,
  appWindow,
  arrowIcon,
  BACKDROP,
  BLUE,
  type Box,
  bulbWithBubbles,
  button,
  CYAN,
  caption,
  checkIcon,
  circle,
  columns,
  EMERALD,
  emblem,
  exportIcon,
  frame,
  GREY,
  gradient,
  heading,
  type Icon,
  icon,
  label,
  landscape,
  line,
  listRow,
  middle,
  moving,
  nth,
  numberedSteps,
  ORANGE,
  PANEL,
  PINK,
  paletteIcon,
  panel,
  path,
  person,
  quizBoard,
  RED,
  rect,
  rows,
  rubricCard,
  SILVER,
  STEEL,
  slider,
  smallPrint,
  sunIcon,
  TEAL,
  text,
  track,
  turned,
  VIOLET,
  viewfinder,
  WHITE,
  well,
} from './kit';
import './av-color-grading.css';

/**
 * Grading changes the figure's colors and not its shape: both palettes keep `longHair`, so the two
 * shots read as one person. GRADED names no shirt, which leaves that color to `person`.
 */
const UNGRADED = { shirt: '#64748b', skin: GREY, hair: PANEL, longHair: true };
const GRADED = { skin: '#fcd34d', hair: '#451a03', longHair: true };

/**
 * Six ring segments, each covering 60° between radius 12 and radius 6, are turned by 0° to 300°
 * and so close the circle exactly. A seventh color would land on 360° and cover the first. The
 * icon takes no color argument, so a color chosen by the caller cannot tint the wheel.
 */
const wheelIcon: Icon = () => [
  [RED, AMBER, EMERALD, CYAN, VIOLET, PINK].map((color, index) =>
    turned(index * 60, path('M0-12a12 12 0 0 1 10.4 6L5.2-3A6 6 0 0 0 0-6z', color)),
  ),
  circle(0, 0, 2.2, WHITE),
];

/** The skies' colors with their hue turned by 30°. */
const HUE_SHIFTED = { [STEEL]: '#53516c', [AMBER]: '#9dba00', [VIOLET]: '#c329c5' };

/** A landscape whose sky drifts in hue: `motion` fades it into its shifted copy and back. */
const driftingLandscape = (box: Box, id: string, sky: (keyof typeof HUE_SHIFTED)[], motion: string) => [
  gradient(id, sky),
  gradient(
    `${id}Shifted`,
    sky.map(color => HUE_SHIFTED[color]),
  ),
  rect(box, `url(#${id}Shifted)`, 2),
  rect(box, `url(#${id})`, 2, { motion }),
  landscape(box, 'none'),
];

/** The same shot before or after grading. The figure and the label stay as they are while `scenery` moves. */
function shot(box: Box, name: string, scenery: (box: Box, sky: string) => Art = landscape): Art {
  // The figure scales with the box while the label keeps its 62 by 17 size. For [9, 44, 178, 88]
  // the person goes to x 98, y 131.25 with size 63.36. Scenery comes first in the list because it
  // would otherwise cover both.
  const [x, y, width, height] = box;
  // Only the exact text 'BEFORE' selects the dull version. 'AFTER' and 'GRADED' both give the
  // amber sky, the warm figure and the violet label, and so would a misspelled 'Before'.
  const graded = name !== 'BEFORE';
  return [
    scenery(box, graded ? AMBER : STEEL),
    person(x + width / 2, y + height - 0.75, height * 0.72, graded ? GRADED : UNGRADED),
    button([x + 5, y + 5, 62, 17], name, graded ? VIOLET : PANEL),
  ];
}

/**
 * Both shots measure 178 by 88 and leave a gap from x 187 to 213, so the arrow at 200, 88 sits in
 * its exact center. The violet outline shares the second shot's moving group, which keeps the two
 * together, and follows the shot so that the picture does not hide it.
 */
export const learn = () =>
  frame(
    heading('COLOR GRADING BASICS', VIOLET),
    caption('Before vs After', 32),
    moving('svg-cg-before', shot([9, 44, 178, 88], 'BEFORE')),
    icon(arrowIcon, 200, 88, 14, SILVER),
    moving(
      'svg-cg-after',
      shot([213, 44, 178, 88], 'AFTER'),
      rect([213, 44, 178, 88], 'none', 3, { stroke: VIOLET, strokeWidth: 2.5 }),
    ),
    caption('Warm colors: red, orange and yellow'),
  );

/**
 * The id 'cgGrad' also yields 'cgGradShifted'. Ids count for the whole page, so each drifting
 * scene uses its own (cgGrad, cgPrac, cgFinal); a shared id would let one scene's sky pick up
 * another's gradient. Sky colors must be keys of HUE_SHIFTED, or there is no shifted copy to fade
 * into.
 */
export const see = () =>
  frame(
    panel([8, 8, 384, 127]),
    driftingLandscape([16, 16, 368, 86], 'cgGrad', [STEEL, AMBER, VIOLET], 'svg-cg-see-grad'),
    label(200, 113, 'Color transformation'),
    track(16, 126, 368, 0.5, VIOLET, 'svg-cg-see-prog'),
    caption('Watch color grading demo'),
  );

const WHEELS = [
  ['Shadows', AMBER],
  ['Midtones', EMERALD],
  ['Highlights', RED],
];

export const follow = () =>
  frame(
    numberedSteps('svg-cg-step', [
      ['Import footage', 'Load video', VIOLET],
      ['Correct exposure', 'Brightness', '#6d28d9'],
      ['Adjust color', 'Temperature', '#5b21b6'],
      ['Add LUT', 'Look style', '#a78bfa'],
    ]),
    appWindow('COLOR WHEELS', VIOLET, [156, 8, 236, 144]),
    WHEELS.map(([name, color], index) => {
      // Centers fall at 200, 274 and 348. With a radius of 26 and half the 4-wide stroke, each
      // wheel reaches 28 from its center, which leaves 18 between neighbors.
      const x = 200 + index * 74;
      // The crosshair spans 38 units, the diameter of the inner disc. The white dot follows it in
      // the list to stay visible and has its own motion name, so it can travel inside a wheel that
      // is itself moving.
      return moving(
        nth('svg-cg-wheel', index),
        circle(x, 61, 26, BACKDROP, { stroke: color, strokeWidth: 4 }),
        circle(x, 61, 19, color, { opacity: 0.28 }),
        line(`M${x - 19} 61h38M${x} 42v38`, color, 0.6),
        circle(x, 61, 3.5, WHITE, { motion: nth('svg-cg-dot', index) }),
        text(x, 99, name, SILVER),
      );
    }),
    well([164, 110, 220, 34]),
    text(274, 121, 'LUT: Cinematic Teal-Orange'),
    track(174, 135, 200, 0.65, VIOLET, 'svg-cg-lut-prog'),
  );

export const interact = () =>
  quizBoard({
    series: 'svg-cg-q',
    footer: 'Test your color grading knowledge',
    pairs: [
      { question: 'What is a LUT?', symbol: wheelIcon, answer: 'Color preset file' },
      { question: 'Warm tone color?', symbol: sunIcon, answer: 'Orange' },
    ],
  });

/**
 * Each shot receives a callback that wraps only the landscape in motion, which leaves figure and
 * label still. The slider columns have zero y and height because only x and width are read from
 * them. Values, captions and names are matched by index: the first slider gets 0.65, 'Temp' and
 * the knob name ending in sl1-dot, counted from one.
 */
export const simulate = () =>
  frame(
    appWindow('COLOR GRADING STUDIO', VIOLET),
    shot([16, 32, 180, 66], 'BEFORE', (box, sky) => moving('svg-cg-sim-before', landscape(box, sky))),
    shot([204, 32, 180, 66], 'AFTER', (box, sky) => moving('svg-cg-sim-after', landscape(box, sky))),
    well([16, 104, 368, 42]),
    label(200, 112, 'SLIDERS', SILVER),
    columns([28, 0, 344, 0], 4, 18).map(([x, , width], index) =>
      moving(
        nth('svg-cg-sim-sl', index),
        slider(
          x,
          125,
          width,
          [0.65, 0.35, 0.55, 0.45][index],
          VIOLET,
          `svg-cg-knob svg-cg-sl${index + 1}-dot`,
        ),
        smallPrint(x + width / 2, 138, ['Temp', 'Tint', 'Sat', 'Con'][index]),
      ),
    ),
  );

/**
 * Landscape and viewfinder must receive the same box to stay aligned. The temperature slider runs
 * from 96 to 224, so the blue dot at 85 and the amber dot at 235 are each 11 units from its ends.
 */
export const practice = () =>
  frame(
    emblem(wheelIcon, 36, 60, 28, VIOLET),
    emblem(sunIcon, 364, 60, 28, AMBER),
    panel([72, 8, 256, 106]),
    driftingLandscape([78, 14, 244, 80], 'cgPrac', [STEEL, AMBER], 'svg-cg-prac-grad'),
    viewfinder([78, 14, 244, 80]),
    caption('Adjusting colors...', 104, SILVER),
    panel([72, 120, 176, 32]),
    smallPrint(160, 129, 'Temperature'),
    circle(85, 142, 4, BLUE),
    slider(96, 142, 128, 0.55, VIOLET, 'svg-cg-prac-dot1'),
    circle(235, 142, 4, AMBER),
    button([256, 120, 72, 32], 'Apply', VIOLET, { symbol: checkIcon, motion: 'svg-cg-prac-apply' }),
  );

/**
 * Each entry holds a name, then the shadow color, then the highlight color. The list is read by
 * row index, so its length has to match the four rows requested in `create`.
 */
const LOOKS = [
  ['Cinematic Teal-Orange', TEAL, ORANGE],
  ['Vintage Film', '#a8896c', '#e7d3a8'],
  ['Moody Blue', '#1e40af', '#60a5fa'],
  ['Warm Sunset', PINK, AMBER],
];

/**
 * The callback ignores the sky that `shot` offers and supplies its own. Naming AMBER twice gives a
 * gradient with equal ends, hence a flat sky whose only change is the fade to its shifted copy.
 */
export const create = () =>
  frame(
    appWindow('FINAL EXPORT', VIOLET),
    shot([16, 33, 180, 85], 'GRADED', box =>
      driftingLandscape(box, 'cgFinal', [AMBER, AMBER], 'svg-cg-cre-final'),
    ),
    well([204, 32, 180, 87]),
    label(294, 41, 'LUT PRESETS', SILVER),
    rows([209, 49, 170, 66], 4, 2).map((box, index) => {
      const [name, shadows, highlights] = LOOKS[index];
      const [, y] = middle(box);
      // Index 0 is falsy, so the first preset alone gets a motion name and the violet fill,
      // marking it as the chosen one. Reordering LOOKS therefore changes which look appears
      // selected.
      return moving(
        index ? undefined : 'svg-cg-cre-lut1',
        listRow(box, name, index ? undefined : VIOLET),
        circle(220, y, 4.5, shadows),
        circle(226, y, 4.5, highlights),
      );
    }),
    button([100, 125, 200, 21], 'Export Graded Video', VIOLET, {
      symbol: exportIcon,
      motion: 'svg-cg-cre-export',
    }),
  );

export const assess = () =>
  rubricCard({
    title: 'COLOR GRADE RUBRIC',
    color: VIOLET,
    symbol: wheelIcon,
    series: 'svg-cg-rub',
    scores: [
      ['Exposure', 14],
      ['Color Balance', 16],
      ['LUT Choice', 15],
      ['Consistency', 11],
    ],
    outOf: 80,
  });

export const reflect = () =>
  bulbWithBubbles({
    color: VIOLET,
    prefix: 'svg-cg',
    thoughts: [
      [wheelIcon, 'Hardest', 'part?'],
      [paletteIcon, 'Favorite', 'look?'],
    ],
    footer: 'Reflect on your color grading experience',
  });
