/*
 * Draws nine chiptune pictures on a 400 by 160 canvas, one per exported function. These functions
 * take no arguments and build their picture from the kit's helpers, so index.ts can load the
 * module as a Scenes record, and a renamed export would break that type. The constant tables are
 * read by position or by letter and are not changed. SVG paints in document order, so within a
 * scene the backgrounds come before what stands on them.
 */
import {
  AMBER,
  type Art,
  at,
  BLACK,
  BLUE,
  type Box,
  button,
  CORAL,
  caption,
  cellGrid,
  circle,
  clockIcon,
  columns,
  createPair,
  drumIcon,
  frame,
  GREEN,
  GREY,
  gameLevel,
  gamepadIcon,
  heading,
  headphonesIcon,
  heartSprite,
  type Icon,
  icon,
  inkOn,
  label,
  lamp,
  legible,
  line,
  middle,
  noiseIcon,
  noteIcon,
  panel,
  path,
  playIcon,
  quizCard,
  rect,
  rows,
  rubricRow,
  SILVER,
  SLATE,
  STEEL,
  sawtoothWaveIcon,
  shade,
  slidersIcon,
  slimeSprite,
  speakerIcon,
  squareWaveIcon,
  stepColor,
  track,
  triangleWaveIcon,
  VIOLET,
  WHITE,
  well,
} from './kit';

/**
 * Position is the track number: stepGrid and the lanes in see both look entries up by row. The
 * colours repeat those of m, b, h and d in CELLS, so change both together. A fifth pattern row
 * would throw in stepGrid, as there is no entry for it.
 */
const TRACKS: [Icon, string][] = [
  [squareWaveIcon, GREEN],
  [triangleWaveIcon, BLUE],
  [sawtoothWaveIcon, AMBER],
  [drumIcon, CORAL],
];
const WAVES: [string, Icon, string][] = [
  ['Square', squareWaveIcon, VIOLET],
  ['Triangle', triangleWaveIcon, BLUE],
  ['Sawtooth', sawtoothWaveIcon, AMBER],
  ['Noise', noiseIcon, CORAL],
];
/**
 * Keys are the letters of the pattern strings. '.' has a colour too, so silent steps still show as
 * SLATE cells.
 */
const CELLS = { m: GREEN, b: BLUE, h: AMBER, d: CORAL, '.': SLATE };

/** Each row has its track's waveform before it. */
const stepGrid = (x: number, y: number, size: number, pattern: string[]) => [
  pattern.map((_, row) => icon(TRACKS[row][0], x - 20, y + row * (size + 4) + size / 2, 20, TRACKS[row][1])),
  cellGrid(x, y, size, pattern, CELLS, 4),
];

/**
 * Drawn around its own centre, from -36 to 36 across and -52 to 52 down, then moved by at. Placed
 * at 46, 82 it covers 10 to 82 by 30 to 134.
 */
const handheld = (x: number, y: number) =>
  at(
    x,
    y,
    1,
    rect([-36, -52, 72, 104], SILVER, 8),
    rect([-30, -46, 60, 50], SLATE, 4),
    gameLevel([-26, -42, 52, 42], BLUE),
    path('M-21 14h7v7h7v7h-7v7h-7v-7h-7v-7h7z', SLATE),
    circle(11, 28, 5.5, CORAL),
    circle(24, 20, 5.5, GREEN),
    line('M-9 44h6M3 44h6M19 46l4-7M25 46l4-7', STEEL),
  );

/**
 * A black key is 7 wide and starts 4 left of a white key, so it straddles the 1-unit gap before
 * that key. Indexes 3 and 7 are left out to give the piano's groups of two and three; index 0 has
 * no key before it.
 */
function keyboard([x, y, width, height]: Box): Art {
  const keys = columns([x, y, width, height], 10, 1);
  return [
    keys.map((key, index) => rect(key, index === 4 ? GREEN : WHITE, 1.5)),
    [1, 2, 4, 5, 6, 8, 9].map(index => rect([keys[index][0] - 4, y, 7, height * 0.6], BLACK, 1)),
  ];
}

/**
 * The fixed heights rely on the boxes starting at 30: the well then runs from 36 to 94, its middle
 * is 65, and 106 is halfway from there to the box's bottom at 118.
 */
export const learn = () =>
  frame(
    heading('8-BIT CHIPTUNE MUSIC', GREEN),
    columns([8, 30, 384, 88], [5, 5, 5, 4]).map((box, index) => {
      const [name, wave, color] = WAVES[index];
      const [left, top, width] = box;
      const [x] = middle(box);
      return [
        rect(box, color, 7),
        well([left + 6, top + 6, width - 12, 58]),
        line(`M${left + 9} 65h${width - 18}`, SLATE, 0.8),
        icon(wave, x, 65, width * 0.62, legible(color)),
        label(x, 106, name, inkOn(color)),
      ];
    }),
    caption('Four classic waveforms used in retro game music', 131),
    track(8, 148, 384, 0.4, GREEN),
  );

/**
 * A note's height is one of four levels, 3 units apart. In lane 0, step 5 gives (5 * 2 + 1) % 4 =
 * 3, so it sits 12 below the lane's top. The step >> 2 term shifts the pattern after four steps;
 * without it lane 2 would be flat, because step * 4 is divisible by 4.
 */
export const see = () =>
  frame(
    heading('WATCH A CHIPTUNE COMPOSER', GREEN),
    panel([8, 30, 384, 104]),
    rows([48, 38, 336, 88], 4, 4).map((lane, index) => {
      const [symbol, color] = TRACKS[index];
      const [x, y, , height] = lane;
      // Notes are 20 apart, and the coloured bar is cut to their number: 16 notes give 324 of the
      // lane's 336 units.
      const notes = [16, 12, 9, 14][index];
      return [
        icon(symbol, 28, y + height / 2, 18, color),
        well(lane),
        rect([x, y, notes * 20 + 4, height], color, 4),
        Array.from({ length: notes }, (_, step) =>
          rect(
            [
              x + 5 + step * 20,
              y + 3 + ((step * (index + 2) + (step >> 2)) % 4) * 3,
              index === 3 ? 5 : 14,
              4,
            ],
            shade(color, 0.55),
            1,
          ),
        ),
      ];
    }),
    line('M190 35v95', WHITE, 1.2),
    path('M185 32h10l-5 6z', WHITE),
    caption('Notice how melody, bass, harmony, and drums stack together'),
  );

/**
 * The pointer's tip at 212, 62 lands in the last cell of the top row, which spans 189 to 228
 * across. Moving or resizing the grid means moving the pointer by hand.
 */
export const follow = () =>
  frame(
    heading('FOLLOW: BUILD YOUR FIRST LOOP', stepColor('follow')),
    panel([8, 30, 384, 104]),
    stepGrid(60, 41, 39, ['m..m', '.b.b']),
    at(212, 62, 1, path('M0 0v22l6-5 4 9 4-2-4-9h8z', WHITE, { stroke: BLACK, strokeWidth: 1.2 })),
    rect([246, 41, 134, 82], SLATE, 6),
    well([253, 48, 82, 22]),
    [270, 294, 318].map(x => icon(squareWaveIcon, x, 59, 24, GREEN)),
    [349, 367].map(x => [circle(x, 59, 6.5, GREY), line(`M${x} 59l3-4`, BLACK, 1.5)]),
    keyboard([253, 77, 120, 40]),
    caption('Click cells to turn notes on and off'),
  );

export const interact = () =>
  quizCard({
    title: 'CHIPTUNE QUIZ',
    color: GREEN,
    symbol: noteIcon,
    question: 'Which waveform is best for lead melodies?',
    answers: [
      ['Square', squareWaveIcon],
      ['Noise', noiseIcon],
    ],
  });

/**
 * The three waves start at 176 and end at 376, 8 units inside the well: 8 + 12 * 16, 5 * 40 and 8
 * * 25 all come to 200. Changing a repeat count or a step width breaks that fit.
 */
export const simulate = () =>
  frame(
    heading('CHIPTUNE COMPOSER SIMULATION', stepColor('simulate')),
    panel([8, 30, 384, 90]),
    stepGrid(52, 37, 22.5, ['m..m', '.b.b', '..h.']),
    well([168, 37, 216, 76]),
    line('M176 57h8V45h16v12h16V45h16v12h16V45h16v12h16V45h16v12h16V45h16v12h16V45h16v12h16', GREEN, 1.5),
    line(`M176 81${'l20-12 20 12'.repeat(5)}`, BLUE, 1.5),
    line(`M176 105${'l25-12v12'.repeat(8)}`, AMBER, 1.5),
    button([8, 128, 122, 24], 'Play', GREEN, { symbol: playIcon }),
    button([138, 128, 124, 24], 'Tempo', SLATE, { symbol: clockIcon }),
    button([270, 128, 122, 24], 'Preset', SLATE, { symbol: slidersIcon }),
  );

export const practice = () =>
  frame(
    heading('PRACTICE YOUR OWN LOOP', stepColor('practice')),
    handheld(46, 82),
    panel([92, 30, 228, 104]),
    stepGrid(138, 41, 39, ['m.mm', 'b.b.']),
    icon(noteIcon, 346, 46, 18, GREEN),
    icon(noteIcon, 374, 56, 14, BLUE),
    icon(headphonesIcon, 359, 102, 56, GREEN),
    caption('Build melody, bass, harmony, and drums'),
  );

/**
 * The note icons sit at fixed canvas positions and do not follow the box. The second card calls
 * cellGrid directly, so its rows may run m, h, b, d, an order stepGrid would label with the wrong
 * icons.
 */
export const create = () =>
  createPair({
    title: 'CREATE YOUR GAME MUSIC',
    color: GREEN,
    footnote: 'Export or upload your final chiptune',
    cards: [
      ['My Track', box => [gameLevel(box, BLUE), icon(noteIcon, 82, 56, 13), icon(noteIcon, 172, 62, 14)]],
      [
        'BeepBox',
        ([x, y]) => cellGrid(x + 1, y + 2, 11.5, ['m.m..mm.', '.h..h..h', 'b..b.b..', 'd.d.d.d.'], CELLS, 2),
      ],
    ],
  });

export const assess = () =>
  rubricRow('RUBRIC: MELODY, BASS, HARMONY, DRUMS', GREEN, [
    ['Melody', 20, noteIcon],
    ['Bass', 20, speakerIcon],
    ['Drums', 20, drumIcon],
    ['Mood', 15, heartSprite],
  ]);

export const reflect = () =>
  lamp('How does chiptune music create game mood?', GREEN, [
    gamepadIcon,
    noteIcon,
    squareWaveIcon,
    slimeSprite,
  ]);
