/*
 * Draws nine pixel art pictures, one per exported function, from small character maps, sprites and
 * ruled squares. PIXELS turns the letters of a map into colours for cellGrid, and gridLines is
 * then laid over the same area with the same square size so that lines and cells coincide. The two
 * take their positions separately, so a moved drawing needs both calls changed. No state is kept
 * between pictures.
 */
import {
  AMBER,
  type Art,
  arrowIcon,
  BLACK,
  BLUE,
  type Box,
  brushIcon,
  button,
  CORAL,
  caption,
  cellGrid,
  coinSprite,
  columns,
  createPair,
  filmStrip,
  frame,
  GREEN,
  GREY,
  gameLevel,
  gamepadIcon,
  heading,
  heartSprite,
  heroSprite,
  type Icon,
  icon,
  label,
  lamp,
  line,
  middle,
  PANEL,
  paletteIcon,
  panel,
  pencilIcon,
  person,
  playIcon,
  quizCard,
  rect,
  rows,
  rubricRow,
  SILVER,
  SLATE,
  STEEL,
  shade,
  slimeSprite,
  sprite,
  stepColor,
  WHITE,
  walk,
} from './kit';

const PALE_GOLD = '#ffcd75';
/**
 * Derived from AMBER so that it follows a change of the base colour. It serves as the shadow
 * swatch and also rules the lines over amber cells.
 */
const SHADOW = shade(AMBER, 0.35);
/**
 * '.' has no colour here, unlike in the chiptune patterns, so empty cells of FACE are not given
 * one.
 */
const PIXELS = { '#': AMBER, k: BLACK, '+': PALE_GOLD };

const walkerSprite = sprite(`
  ....###...
  ....##k...
  ....###...
  .....#....
  ...####...
  ..-.###...
  .-..##.##.
  ....##....
  ...-###...
  ...-..#...
  ..--..#...
  .--...##..`);

/**
 * Two cells of 10 starting at -10 centre the icon on the origin. The map is built per call because
 * '#' takes the colour passed in.
 */
const pixelIcon: Icon = color => cellGrid(-10, -10, 10, ['#.', '.#'], { '#': color });

/** Rules the box into squares, as a pixel editor's canvas is. */
function gridLines([x, y, width, height]: Box, size: number, color = STEEL): Art {
  // One line more than there are squares, so both outer edges are drawn: a width of 96 at size 32
  // gives 4 lines. Array.from drops a fraction in the length, so a width that is not a multiple of
  // size leaves the far edge unruled.
  const across = Array.from(
    { length: width / size + 1 },
    (_, index) => `M${x + index * size} ${y}v${height}`,
  );
  // Every piece begins with an absolute M, which lets across and down be joined without separators
  // into a single path.
  const down = Array.from({ length: height / size + 1 }, (_, index) => `M${x} ${y + index * size}h${width}`);
  return line([...across, ...down].join(''), color, 0.6);
}

export const learn = () =>
  frame(
    heading('PIXEL ART & SPRITES', AMBER),
    cellGrid(18, 34, 32, ['###', '#k#', '###'], PIXELS),
    gridLines([18, 34, 96, 96], 32, SHADOW),
    icon(pencilIcon, 122, 98, 44, BLUE),
    icon(heroSprite, 204, 82, 88, AMBER),
    rect([288, 30, 104, 96], PANEL, 7),
    rect([278, 36, 104, 96], SLATE, 7),
    cellGrid(298, 52, 32, ['##', 'kk'], PIXELS),
    gridLines([298, 52, 64, 64], 32),
    caption('Draw characters pixel by pixel, then animate frame by frame'),
  );

/**
 * Eleven rows of eleven characters. At 8 units a cell the face is 88 square, filling the height of
 * the grid in see and leaving one free column on either side. Keep the rows equally long, or the
 * face goes out of line.
 */
const FACE = [
  '..#######..',
  '.#########.',
  '###########',
  '##kk###kk##',
  '##kk###kk##',
  '###########',
  '###########',
  '###k###k###',
  '####kkk####',
  '.#########.',
  '..#######..',
];

/**
 * Here the grid is drawn before the face, so its lines stay behind the filled cells and show
 * around them. Index 0 is falsy, which makes Frame 1 the amber one.
 */
export const see = () =>
  frame(
    heading('WATCH A PIXEL ARTIST', AMBER),
    panel([8, 30, 244, 104]),
    person(56, 133.5, 84, { shirt: BLUE, longHair: true }),
    gridLines([110, 38, 104, 88], 8, SLATE),
    cellGrid(118, 38, 8, FACE, PIXELS),
    icon(pencilIcon, 218, 92, 44, CORAL),
    panel([260, 30, 132, 104]),
    rows([268, 38, 116, 88], 3, 5).map((box, index) =>
      button(box, `Frame ${index + 1}`, index ? SLATE : AMBER),
    ),
    caption('Notice the small changes between frames'),
  );

/**
 * The swatches follow the caption's order of base, light and shadow. They are 34 wide but step by
 * 26 and 16, so later ones overlap earlier ones, and the panel-coloured stroke keeps them apart.
 * Swatches, arrows, grid and coin share the middle height 83.
 */
export const follow = () =>
  frame(
    heading('FOLLOW: DRAW A COIN', stepColor('follow')),
    panel([8, 30, 384, 122]),
    [AMBER, PALE_GOLD, SHADOW].map((color, index) =>
      rect([36 + index * 26, 50 + index * 16, 34, 34], color, 4, { stroke: PANEL, strokeWidth: 2 }),
    ),
    [140, 262].map(x => icon(arrowIcon, x, 83, 16, GREY)),
    cellGrid(158, 41, 28, ['###', '#+#', '###'], PIXELS),
    gridLines([158, 41, 84, 84], 28, SHADOW),
    icon(coinSprite, 324, 83, 72, AMBER),
    caption('Use base, light, and shadow colors', 139, SILVER),
  );

export const interact = () =>
  quizCard({
    title: 'PIXEL ART QUIZ',
    color: AMBER,
    symbol: slimeSprite,
    question: 'What is a single tiny square of color called?',
    answers: [
      ['Pixel', pixelIcon],
      ['Brush', brushIcon],
    ],
  });

/**
 * The canvas of 182 by 104 divides into 7 by 4 squares of 26. In the preview, two cells of 16
 * start at 304, 78, which centres them in the black square around 320, 86. The first colour alone
 * gets a white outline, as the selected one.
 */
export const simulate = () =>
  frame(
    heading('PIXEL ART STUDIO', AMBER),
    panel([8, 30, 232, 122]),
    rect([16, 39, 182, 104], SLATE),
    cellGrid(16, 39, 26, ['##', '#k'], PIXELS),
    gridLines([16, 39, 182, 104], 26),
    icon(pencilIcon, 98, 88, 44, AMBER),
    [AMBER, PALE_GOLD, CORAL, GREEN, BLUE].map((color, index) =>
      rect([208, 40 + index * 21, 22, 18], color, 3, { stroke: index ? undefined : WHITE, strokeWidth: 1.5 }),
    ),
    panel([248, 30, 144, 122]),
    label(320, 44, 'Frames: 1 2 3 4'),
    rect([290, 56, 60, 60], BLACK, 2, { stroke: STEEL }),
    cellGrid(304, 78, 16, ['##'], PIXELS),
    gridLines([304, 78, 32, 16], 16, SHADOW),
    button([276, 123, 88, 22], 'Play', GREEN, { symbol: playIcon }),
  );

/**
 * The frame number picks the pose from walk, so the column count must not exceed the poses there.
 * The ground line starts 32 left of the middle and runs 64, keeping it centred under the figure.
 */
export const practice = () =>
  frame(
    heading('PRACTICE: 4-FRAME WALK', stepColor('practice')),
    filmStrip([8, 30, 384, 104]),
    columns([16, 42, 368, 80], 4).map((box, index) => {
      const [x] = middle(box);
      return [rect(box, SLATE, 4), line(`M${x - 32} 113h64`, GREY), icon(walk[index], x, 81, 60, AMBER)];
    }),
    caption('Draw the same character with small leg and arm changes'),
  );

/**
 * Three thumbnails of 17 at a pitch of 19 reach 2 * 19 + 17 = 55, the height of the canvas beside
 * them. That canvas starts at x + 26, so its sprite is centred at x + 26 + 27.5 = x + 53.5.
 */
export const create = () =>
  createPair({
    title: 'CREATE YOUR SPRITE',
    color: AMBER,
    footnote: 'Export as PNG or GIF and upload your sprite',
    cards: [
      ['My Sprite', box => gameLevel(box, AMBER)],
      [
        'Piskel',
        ([x, y]) => [
          [0, 1, 2].map(index => [
            rect([x, y + index * 19, 17, 17], SLATE, 2),
            icon(slimeSprite, x + 8.5, y + 9 + index * 19, 12, GREEN),
          ]),
          gridLines([x + 26, y, 55, 55], 5.5, SLATE),
          icon(slimeSprite, x + 53.5, y + 27.5, 55, GREEN),
          icon(pencilIcon, x + 97, y + 14, 20, BLUE),
          icon(paletteIcon, x + 97, y + 42, 20, BLUE),
        ],
      ],
    ],
  });

export const assess = () =>
  rubricRow('RUBRIC: PIXEL SPRITE', AMBER, [
    ['Art', 20, pencilIcon],
    ['Anim', 25, walkerSprite],
    ['Color', 15, paletteIcon],
    ['Theme', 15, gamepadIcon],
  ]);

/**
 * An Icon is a function of a colour. The wrapped sprites ignore the colour they are called with
 * and keep their own.
 */
export const reflect = () =>
  lamp('Why is pixel art still popular today?', AMBER, [
    heroSprite,
    () => heartSprite(CORAL),
    coinSprite,
    () => slimeSprite(GREEN),
  ]);
