/*
 * Draws the pictures of a lesson on video editing, one function for each scene. The functions take
 * no input and put together shapes from the kit, most of them inside `frame`, the others through a
 * ready-made card or board. Shapes are painted in the order given, so a later one covers an
 * earlier one. TERMS and clips are shared between scenes. Gradient ids count for the whole page,
 * so each scene that has a gradient uses an id of its own.
 */
import {
  AMBER,
  type Art,
  appWindow,
  arrowIcon,
  at,
  BACKDROP,
  BLACK,
  type Box,
  bulbWithBubbles,
  button,
  CORAL,
  CYAN,
  caption,
  circle,
  clapperIcon,
  columns,
  EMERALD,
  emblem,
  exportIcon,
  filmStrip,
  frame,
  GOLD,
  GREY,
  gradient,
  type Icon,
  INSIDE,
  icon,
  inkOn,
  label,
  landscape,
  line,
  middle,
  noteIcon,
  PINK,
  panel,
  path,
  playIcon,
  quizBoard,
  rect,
  roundButton,
  rows,
  rubricCard,
  SILVER,
  SLATE,
  STEEL,
  scissorsIcon,
  shade,
  slider,
  smallPrint,
  splitIcon,
  starIcon,
  TEAL,
  tint,
  track,
  transitionIcon,
  turned,
  VIOLET,
  WHITE,
  well,
} from './kit';

/**
 * The order and the number matter: learn takes one entry for each of its four rows, and simulate
 * colours its four tiles by the same index. With fewer entries both would read past the end.
 */
const TERMS: [string, Icon, string][] = [
  ['Trim', scissorsIcon, VIOLET],
  ['Split', splitIcon, CYAN],
  ['Transition', transitionIcon, PINK],
  ['Export', exportIcon, EMERALD],
];

/**
 * The number of skies decides the number of frames. The frames lie 4 inside the strip at the sides
 * and 9 at top and bottom: a box of [16, 16, 104, 52] leaves [20, 25, 96, 34] to be divided among
 * them.
 */
function clips(box: Box, skies: string[]): Art {
  const [x, y, width, height] = box;
  const frames = columns([x + 4, y + 9, width - 8, height - 18], skies.length, 4);
  return [filmStrip(box), frames.map((still, index) => landscape(still, skies[index]))];
}

/**
 * The lines from the book all start at (140, 80), and the circle drawn last covers the point where
 * they meet.
 */
export const learn = () =>
  frame(
    rows([244, 10, 144, 140], 4).map((box, index) => {
      // Only the height of the middle is taken from the box. Symbol and word have a fixed x, so
      // they line up down the four rows.
      const [term, symbol, color] = TERMS[index];
      const [, y] = middle(box);
      return [
        line(`M140 80 244 ${y}`, GREY, 1),
        rect(box, color, 7),
        icon(symbol, 266, y, 18, inkOn(color)),
        label(326, y, term, inkOn(color), 13),
      ];
    }),
    rect([20, 20, 118, 130], shade(VIOLET, 0.45), 7),
    rect([26, 134, 110, 12], SILVER, 3),
    line('M32 141.5h102', GREY, 0.7),
    path('M108 136h12v16l-6-4-6 4z', PINK),
    rect([20, 10, 120, 127], VIOLET, 6),
    path('M26 10h8v127H20V16q0-6 6-6z', shade(VIOLET, 0.3)),
    icon(clapperIcon, 87, 52, 54, GOLD),
    label(87, 97, 'VIDEO', WHITE, 17),
    label(87, 118, 'EDITING', WHITE, 17),
    circle(140, 80, 3, SILVER),
  );

/**
 * The share of 0.4 stands both in the track and in the x of the knob, 16 + 368 * 0.4 = 163.2; the
 * two must change together.
 */
export const see = () =>
  frame(
    gradient('vidGrad', [VIOLET, PINK, CYAN]),
    panel(INSIDE),
    landscape([16, 16, 368, 104], 'url(#vidGrad)'),
    circle(200, 68, 22, BLACK, { opacity: 0.5 }),
    icon(playIcon, 200, 68, 22),
    track(16, 130, 368, 0.4, VIOLET),
    circle(16 + 368 * 0.4, 130, 5, WHITE),
    smallPrint(16, 142, '0:05', 'start'),
    smallPrint(384, 142, '2:30', 'end'),
  );

/**
 * The strip appears whole at the left and cut beside it: the halves end at 192 and begin at 208,
 * which leaves a gap of 16 around the dashed line at 200.
 */
export const follow = () =>
  frame(
    clips([16, 16, 104, 52], [VIOLET, PINK]),
    clips([148, 16, 44, 52], [VIOLET]),
    clips([208, 16, 44, 52], [PINK]),
    line('M200 12v26', AMBER, 1.2, { dash: '3 3' }),
    icon(scissorsIcon, 200, 56, 30, AMBER),
    line('M332 62v7M318 70h28', GREY, 3),
    landscape([290, 14, 84, 49], PINK),
    roundButton(332, 38, 11, WHITE, playIcon, PINK),
    line('M132 102h44M264 102h44', GREY, 1.5, { dash: '4 6' }),
    [PINK, AMBER, EMERALD].map((color, index) => {
      // Gives 68, 200 and 332. The short bar after a circle starts 27 from its middle, outside the
      // radius of 21, and is left out after the last one.
      const x = 68 + index * 132;
      return [
        index < 2 ? rect([x + 27, 99, 30, 6], color, 3) : undefined,
        circle(x, 102, 21, color, { stroke: BACKDROP, strokeWidth: 4 }),
        label(x, 102, String(index + 1), inkOn(color), 18),
      ];
    }),
    caption('Follow the steps in order', 143),
  );

/**
 * The answers are drawn around the point (0, 0), here from -54 to 54 across, so the board can
 * place them where it needs them.
 */
export const interact = () =>
  quizBoard({
    pairs: [
      { question: '?', symbol: scissorsIcon, answer: clips([-54, -21, 108, 42], [VIOLET, PINK, CYAN]) },
      {
        question: '?',
        symbol: transitionIcon,
        answer: [
          clips([-54, -21, 40, 42], [VIOLET]),
          line('M-8 0H8', CORAL, 1.5, { dash: '2 4' }),
          clips([14, -21, 40, 42], [CYAN]),
        ],
        wrong: true,
      },
    ],
  });

/**
 * The rows are split into columns and flattened, so the tiles are numbered left to right and then
 * down, and each takes the colour of the term with its number.
 */
export const simulate = () =>
  frame(
    gradient('simGrad', [VIOLET, PINK]),
    appWindow(''),
    [scissorsIcon, splitIcon, transitionIcon, noteIcon].map((tool, index) =>
      icon(tool, 172 + index * 24, 20, 12, GREY),
    ),
    well([16, 32, 96, 112]),
    rows([22, 38, 84, 100], 2, 6)
      .flatMap(row => columns(row, 2, 6))
      .map(([x, y, width], index) => [
        landscape([x, y, width, 34], TERMS[index][2]),
        line(`M${x + 2} ${y + 42}h24`, STEEL, 3),
      ]),
    landscape([120, 33, 176, 94], 'url(#simGrad)'),
    roundButton(208, 80, 16, WHITE, playIcon, VIOLET),
    track(120, 139, 176, 0.45, VIOLET),
    well([304, 32, 80, 112]),
    [0.7, 0.3, 0.55].map((part, index) => slider(313, 49 + index * 24, 62, part, VIOLET)),
    button([310, 116, 68, 22], 'Export', VIOLET, { symbol: exportIcon }),
  );

/**
 * The strips are drawn around (0, 0) so that they turn about their own middle; only then does `at`
 * move them to their place beside the phone.
 */
export const practice = () =>
  frame(
    gradient('phoneGrad', [VIOLET, CYAN]),
    at(76, 54, 1, turned(-7, clips([-60, -26, 120, 52], [PINK, VIOLET]))),
    at(324, 94, 1, turned(7, clips([-60, -26, 120, 52], [CYAN, EMERALD]))),
    emblem(scissorsIcon, 52, 112, 18, PINK),
    emblem(splitIcon, 104, 108, 18, CYAN),
    emblem(noteIcon, 296, 34, 18, AMBER),
    emblem(transitionIcon, 348, 38, 18, EMERALD),
    line('M161 34v9M161 48v9M239 42v16', GREY),
    rect([163, 9, 74, 125], BLACK, 12, { stroke: GREY, strokeWidth: 2 }),
    rect([190, 13, 20, 4], SLATE, 2),
    landscape([169, 22, 62, 46], 'url(#phoneGrad)'),
    track(169, 76, 62, 0.4, VIOLET),
    landscape([169, 84, 29, 18], PINK),
    landscape([202, 84, 29, 18], CYAN),
    roundButton(200, 116, 9, VIOLET, playIcon),
    line('M190 130h20', STEEL, 1.5),
    caption('Practice on your device'),
  );

/**
 * The filled part of the bar is 288 * 0.6 = 172.8 wide and has to agree with the label of 60%.
 */
export const create = () =>
  frame(
    appWindow('Export Video', WHITE, [40, 8, 320, 70]),
    rect([56, 36, 288, 14], SLATE, 7),
    rect([56, 36, 288 * 0.6, 14], EMERALD, 7),
    label(200, 64, '60%', WHITE, 12),
    clips([40, 92, 96, 42], [PINK, CYAN]),
    [158, 242].map(x => icon(arrowIcon, x, 113, 16, GREY)),
    path('M185 87h23l12 12v33q0 4-4 4h-31q-4 0-4-4V91q0-4 4-4z', VIOLET),
    path('M208 87l12 12h-9q-3 0-3-3z', tint(VIOLET)),
    icon(playIcon, 200, 115, 17),
    label(200, 146, 'video.mp4'),
    rect([265, 91, 94, 44], BLACK, 8, { stroke: GREY, strokeWidth: 2 }),
    landscape([275, 96, 76, 34], VIOLET),
    circle(270, 113, 1.5, STEEL),
  );

/**
 * The points add up to 18 + 20 + 12 + 15 = 65, within the 70 given as the most; the criteria have
 * no names.
 */
export const assess = () =>
  rubricCard({
    title: 'RUBRIC',
    color: VIOLET,
    symbol: clapperIcon,
    scores: [18, 20, 12, 15].map(points => ['', points]),
    outOf: 70,
  });

export const reflect = () =>
  bulbWithBubbles({
    color: TEAL,
    thoughts: [
      [starIcon, 'What', 'worked?'],
      [scissorsIcon, 'What to', 'improve?'],
    ],
  });
