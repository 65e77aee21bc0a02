/*
 * Draws nine sound effect pictures, one per exported function. SOUNDS ties a sprite to a colour,
 * and learn, practice and the sound pack walk it by index, so a sound looks the same in those
 * pictures. The knobs, curves and settings are drawings with fixed values: no sound is made and
 * nothing responds to input. Labels stand in separate arrays that must keep the same order as the
 * icons they name.
 */
import {
  AMBER,
  at,
  BACKDROP,
  BLUE,
  type Box,
  button,
  CORAL,
  caption,
  cellGrid,
  circle,
  clockIcon,
  coinSprite,
  columns,
  createPair,
  emblem,
  frame,
  GREEN,
  GREY,
  gamepadIcon,
  heading,
  headphonesIcon,
  heroSprite,
  type Icon,
  icon,
  inset,
  label,
  lamp,
  line,
  middle,
  noiseIcon,
  noteIcon,
  PANEL,
  panel,
  path,
  person,
  playIcon,
  quizCard,
  rect,
  rubricRow,
  SLATE,
  STEEL,
  shade,
  sineWaveIcon,
  slider,
  slidersIcon,
  speakerIcon,
  sprite,
  squareWaveIcon,
  stepColor,
  text,
  turned,
  WHITE,
  waveBars,
  well,
} from './kit';

/**
 * Symmetric both ways on an odd 9 by 9 grid, so a single cell marks the exact centre and the burst
 * stays balanced around the point where it is placed.
 */
const boomSprite = sprite(`
  #...#...#
  .#.###.#.
  ..##+##..
  .##+s+##.
  ##+sss+##
  .##+s+##.
  ..##+##..
  .#.###.#.
  #...#...#`);

const boltSprite = sprite(`
  ...++##
  ..++##.
  .++##..
  ++#####
  ####+#-
  ...+#-.
  ..+#-..
  .##-...
  .#.....`);

const bootSprite = sprite(`
  .+++++...
  .####-...
  .###++...
  .####-...
  .###++#..
  .#######.
  .########
  .---.----`);

/**
 * The order matters: learn shows the first four entries and practice all five, with names taken
 * from lists of their own. A new entry needs a label and a higher column count there, while
 * soundPack would draw it without further change.
 */
const SOUNDS: [Icon, string][] = [
  [heroSprite, GREEN],
  [coinSprite, AMBER],
  [boomSprite, CORAL],
  [boltSprite, BLUE],
  [bootSprite, '#a855f7'],
];

/**
 * The tick and the pointer are drawn pointing straight up and then turned, so one shape serves all
 * angles. Ticks up to the angle are lit: 45 gives five green and two grey, -45 gives three green.
 * Angles are meant to lie between -135 and 135, where the ticks end.
 */
const knob = (x: number, y: number, angle: number) =>
  at(
    x,
    y,
    1,
    [-135, -90, -45, 0, 45, 90, 135].map(mark =>
      turned(mark, line('M0-19v-3', mark <= angle ? GREEN : GREY)),
    ),
    circle(0, 0, 14, BACKDROP, { stroke: GREY, strokeWidth: 1.5 }),
    turned(angle, line('M0-4v-7', WHITE, 2.5)),
  );

/**
 * The arcs come in mirrored pairs around x. The inner ones run from 118 to 128 and the outer from
 * 115 to 131, so both are centred on 123, the middle of the stem.
 */
export const learn = () =>
  frame(
    heading('GAME SOUND EFFECTS', GREEN),
    columns([8, 30, 384, 76], [5, 5, 5, 4]).map((box, index) => {
      const [symbol, color] = SOUNDS[index];
      const [x] = middle(box);
      return [
        rect(box, SLATE, 7),
        icon(symbol, x, 60, 44, color),
        label(x, 95, ['Jump', 'Coin', 'Boom', 'Pow'][index]),
        line(`M${x} 114v18`, color, 5),
        line(
          `M${x - 9} 118q-3 5 0 10M${x + 9} 118q3 5 0 10M${x - 15} 115q-5 8 0 16M${x + 15} 115q5 8 0 16`,
          color,
          1.4,
          { opacity: 0.6 },
        ),
      ];
    }),
    caption('Short sounds that tell the player what happened'),
  );

/**
 * A quadratic curve rises half as far as its control point, so -64 puts the first peak 32 above
 * 82, at 50. The t commands mirror it, giving a trough at 114. A half wave is 66 wide, which
 * places the dots at 108 + 33 = 141, then 207 and 273. The columns have no height because just
 * their left edges are used, and slice(1) drops the one on the well's border.
 */
export const see = () =>
  frame(
    heading('WATCH A SFX DESIGNER', GREEN),
    panel([8, 30, 384, 104]),
    person(52, 133.5, 88, { shirt: GREEN, headset: true }),
    well([96, 38, 288, 88]),
    columns([96, 0, 288, 0], 12, 0)
      .slice(1)
      .map(([x]) => line(`M${x} 39v86`, PANEL, 1)),
    line('M97 60h286M97 104h286', PANEL, 1),
    line('M97 82h286', STEEL, 1),
    line('M108 82q33-64 66 0t66 0 66 0 66 0', GREEN, 3),
    [
      [141, 50],
      [207, 114],
      [273, 50],
    ].map(([x, y]) => circle(x, y, 5, AMBER, { stroke: BACKDROP, strokeWidth: 2 })),
    caption('Notice pitch, duration, and envelope changes'),
  );

/**
 * Matched by index with the three icons in follow, so reorder both together.
 */
const JUMP_SETTINGS = ['Pitch: 200 Hz → 600 Hz', 'Duration: 0.2 seconds', 'Waveform: Square'];

/**
 * Both platforms end at 119, but the right one has three rows of 9 instead of one, so its top is
 * 18 higher. The dotted curve climbs from the lower platform towards the hero.
 */
export const follow = () =>
  frame(
    heading('FOLLOW: DESIGN A JUMP SOUND', stepColor('follow')),
    panel([8, 30, 384, 104]),
    [noteIcon, clockIcon, squareWaveIcon].map((symbol, index) => [
      emblem(symbol, 30, 52 + index * 30, 12, GREEN),
      text(49, 52 + index * 30, JUMP_SETTINGS[index], WHITE, { anchor: 'start' }),
    ]),
    well([184, 38, 124, 88]),
    cellGrid(192, 110, 9, ['gggg'], { g: GREEN }),
    cellGrid(264, 92, 9, ['gggg', 'bbbb', 'bbbb'], { g: GREEN, b: '#92400e' }),
    line('M204 104q6-30 22-40', AMBER, 2, { dash: '1 6' }),
    icon(heroSprite, 248, 62, 36, GREEN),
    button([316, 66, 68, 32], 'Test', GREEN, { symbol: speakerIcon, size: 12 }),
    caption('Rising pitch makes the character feel bouncy'),
  );

export const interact = () =>
  quizCard({
    title: 'SFX QUIZ',
    color: GREEN,
    // The wrapper drops the colour argument, so the burst stays CORAL on a GREEN card.
    symbol: () => boomSprite(CORAL),
    question: 'Which wave is best for an explosion?',
    answers: [
      ['Noise', noiseIcon],
      ['Sine', sineWaveIcon],
    ],
  });

/**
 * Two icons 37 wide stand 37 apart, so they join into one wave, meeting at 74.5, the middle of the
 * well. The knobs are placed by hand at the centres of the second and third boxes.
 */
export const simulate = () =>
  frame(
    heading('SFX STUDIO SIMULATION', stepColor('simulate')),
    panel([8, 30, 384, 90]),
    columns([16, 38, 368, 74], 3).map((box, index) => [
      rect(box, SLATE, 5),
      label(middle(box)[0], 101, ['Waveform', 'Pitch', 'Duration'][index]),
    ]),
    well([26, 46, 97, 42]),
    [56, 93].map(x => icon(squareWaveIcon, x, 67, 37, GREEN)),
    knob(200, 69, 45),
    knob(325, 69, -45),
    waveBars([12, 130, 116, 20], 17, STEEL),
    waveBars([272, 130, 116, 20], 17, STEEL),
    button([140, 128, 120, 24], 'Play', GREEN, { symbol: playIcon }),
  );

export const practice = () =>
  frame(
    heading('PRACTICE 5 GAME SFX', stepColor('practice')),
    panel([8, 30, 384, 104]),
    columns([16, 40, 368, 67.2], 5).map((box, index) => {
      const [symbol, color] = SOUNDS[index];
      const [x, y] = middle(box);
      return [
        rect(box, color, 7),
        rect(inset(box, 6), shade(color, 0.72), 4),
        icon(symbol, x, y, 40, color),
        label(x, 120, ['Jump', 'Coin', 'Boom', 'Power', 'Step'][index]),
      ];
    }),
    caption('Design jump, coin, explosion, power-up, and footsteps'),
  );

/**
 * Distance from the middle entry bends the row into an arch: heights 64, 59, 54, 59, 64, centred
 * on x = 102 like the carton. The carton comes after its flaps to cover their inner ends. Apart
 * from the well, nothing follows the box passed in.
 */
const soundPack = (box: Box) => [
  well(box),
  SOUNDS.map(([symbol, color], index) =>
    icon(symbol, 42 + index * 30, 54 + Math.abs(index - 2) * 5, 21, color),
  ),
  path('M74 80 62 90h14l6-10zM130 80l12 10h-14l-6-10z', '#d9a441'),
  rect([76, 78, 52, 27], '#b45309', 2),
  icon(speakerIcon, 102, 92, 17),
];

/**
 * soundPack is handed over uncalled, since createPair supplies the box. The sliders end at x + 46,
 * leaving 10 units before the bars.
 */
export const create = () =>
  createPair({
    title: 'CREATE YOUR SFX PACK',
    color: GREEN,
    footnote: 'Export your sounds or use a real SFX tool',
    cards: [
      ['My Pack', soundPack],
      [
        'Bfxr',
        ([x, y]) => [
          [0.7, 0.3, 0.55].map((part, index) => slider(x + 2, y + 10 + index * 18, 44, part, BLUE)),
          waveBars([x + 56, y + 6, 52, 44], 10, GREEN),
        ],
      ],
    ],
  });

export const assess = () =>
  rubricRow('RUBRIC: SFX PACK', GREEN, [
    ['Variety', 20, slidersIcon],
    ['Clarity', 20, speakerIcon],
    ['Quality', 15, headphonesIcon],
    ['Theme', 15, gamepadIcon],
  ]);

export const reflect = () =>
  lamp('How does sound make games feel alive?', GREEN, [
    speakerIcon,
    () => coinSprite(AMBER),
    () => boomSprite(CORAL),
    heroSprite,
  ]);
