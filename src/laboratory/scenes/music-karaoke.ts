/*
 * Draws the pictures for the steps of a karaoke lesson as SVG art; the exported functions take no
 * arguments and return one finished picture. Most of them lay a `stage` first and put the words
 * over it, because SVG paints in document order. Two coordinate systems meet here: scenery inside
 * a stage counts x from -half to half with the middle at 0, while words, buttons and captions use
 * the frame's own units, where x 200 is the middle. The song words come from the shared song data
 * by line index, so a change there changes the pictures.
 */
import { _karaokeSongs } from '../../domain/studios/karaoke-songs';
import {
  AMBER,
  type Art,
  at,
  BLACK,
  type Box,
  button,
  CORAL,
  caption,
  circle,
  clockIcon,
  columns,
  EMERALD,
  eyeIcon,
  frame,
  GOLD,
  GREEN,
  GREY,
  handMicIcon,
  heading,
  headphonesIcon,
  hut,
  type Icon,
  icon,
  label,
  lamp,
  landscape,
  line,
  noteIcon,
  PANEL,
  PINK,
  paletteIcon,
  palm,
  path,
  person,
  personIcon,
  picture,
  playIcon,
  quizCard,
  rect,
  rubricRow,
  SILVER,
  SLATE,
  STEEL,
  shade,
  speakerIcon,
  speechIcon,
  starIcon,
  stepColor,
  TEAL,
  text,
  track,
  turned,
  VIOLET,
  WHITE,
  waveBars,
} from './kit';

/**
 * The scenes pick lines by fixed index: `tongtong` needs a first lyric line, the other three a
 * second one as well.
 */
const { bahaykubo, leronleron, tongtong, magtanim } = _karaokeSongs;
const STAGE = '#4c1d95';

/** A screen with two spotlights; `scenery` stands at its edges, clear of the words. */
const stage = (box: Box, scenery: (halfWidth: number) => Art) =>
  picture(box, STAGE, half => [
    [-half, half].map(x => path(`M${x} 0 ${x * 0.1} 90H${x * 0.62}z`, WHITE, { opacity: 0.06 })),
    path(`M${-half} 78q${half * 0.4}-6 ${half} 8 ${half * 0.6}-14 ${half}-8V90H${-half}z`, shade(STAGE, 0.4)),
    scenery(half),
  ]);

/**
 * `y` places the upper, white line; the gold one follows 23 units lower, so 60 gives 60 and 83.
 * Callers change `size` to fit their words, and it affects the gold line alone.
 */
const lyrics = (y: number, sung: string, current: string, size = 16) => [
  label(200, y, sung, WHITE, 13),
  label(200, y + 23, current, GOLD, size),
];

/**
 * Takes an x in the stage's coordinates, not the frame's. The note sits 16 to the right of it, so
 * a singer at half - 29 has its note at half - 13, still inside the stage.
 */
const singer = (x: number, longHair = true) => [
  person(x, 90, 60, { shirt: PINK, longHair }),
  icon(handMicIcon, x - 13, 69, 21, GOLD),
  icon(noteIcon, x + 16, 18, 13, GOLD),
];

/**
 * `x` is the middle of the box and `y` its top. The note hangs 16 above that, so a caller must
 * leave room over the box.
 */
const loudspeaker = (x: number, y: number) => [
  rect([x - 20, y, 40, 76], PANEL, 5, { stroke: STEEL }),
  circle(x, y + 18, 8, BLACK, { stroke: GREY, strokeWidth: 1.5 }),
  circle(x, y + 51, 15, BLACK, { stroke: PINK, strokeWidth: 2 }),
  circle(x, y + 51, 5, STEEL),
  icon(noteIcon, x, y - 16, 17, PINK),
];

/**
 * The dash '0 16' starts a zero-length dash every 16 units, at 152, 168 and so on to 248. The
 * length of 97 keeps the seventh start inside the path, and the pink circle at 200 covers the
 * fourth.
 */
export const learn = () =>
  frame(
    heading('KARAOKE LYRIC VIDEO', PINK),
    stage([9, 30, 382, 90], half => [
      hut(-half + 46, 80, 1.6, '#b45309', '#d9a441'),
      palm(half - 44, 82, 1.2, EMERALD),
      palm(half - 72, 82, 0.8, TEAL),
    ]),
    lyrics(60, bahaykubo.title, bahaykubo.lyrics[1].split(',')[0], 18),
    caption('Audio + Lyrics + Timing + Visuals', 132),
    line('M152 147h97', STEEL, 4, { dash: '0 16' }),
    circle(200, 147, 5, PINK),
  );

/**
 * The three amber dots land at 23, 29 and 26 units from the left edge, each 2 lower than the one
 * before, around the palm at 22.
 */
export const see = () =>
  frame(
    stage([9, 9, 382, 126], half => [
      singer(half - 29),
      palm(-half + 22, 82, 0.9, EMERALD),
      [-2, 4, 1].map((x, index) => circle(-half + 25 + x, 48 + index * 2, 2.6, AMBER)),
    ]),
    lyrics(44, leronleron.lyrics[0], leronleron.lyrics[1], 19),
    text(200, 104, 'Notice the highlight moves with the music', SILVER),
    track(8, 147, 384, 0.5, PINK),
  );

/**
 * Drawn around the origin like other icons. The legs come first so that the shell covers their
 * inner ends; eyes and mouth keep fixed colors and do not follow `color`.
 */
const crabIcon: Icon = color => [
  line('M-6 4l-5 2M-5 6l-4 4M6 4l5 2M5 6l4 4M-6 0l-3-4M6 0l3-4M-2.5-1v-3M2.5-1v-3', color, 1.3),
  path(
    'M-8 3a8 5 0 0 1 16 0 8 5 0 0 1-16 0zM-9-3q-6-3-1-8l1 4 2-3q3 5-2 7zM9-3q6-3 1-8L9-7l-2-3q-3 5 2 7z',
    color,
  ),
  [-2.5, 2.5].map(x => [circle(x, -4, 1.6, WHITE), circle(x, -4, 0.7, BLACK)]),
  line('M-2 3.5q2 2 4 0', BLACK, 0.7),
];

/**
 * The limit of 3 drops the rest of the line: "a, b c d" gives a, b and c, shown as "a, b, c...".
 * Commas and spaces that stand together count as one separator. This runs once, when the module
 * loads.
 */
const OPENING_WORDS = tongtong.lyrics[0].split(/[\s,]+/, 3);

export const follow = () =>
  frame(
    stage([9, 9, 382, 92], half => [icon(crabIcon, -half + 46, 60, 50, CORAL), singer(half - 46, false)]),
    label(200, 52, `${OPENING_WORDS.join(', ')}...`, WHITE, 18),
    waveBars([12, 111, 116, 20], 17, PINK),
    waveBars([272, 111, 116, 20], 17, STEEL),
    button([140, 108, 120, 26], 'SYNC LINE', VIOLET, { symbol: clockIcon, size: 12 }),
    caption('Click SYNC when each line starts'),
  );

export const interact = () =>
  quizCard({
    title: 'KARAOKE QUIZ',
    color: PINK,
    symbol: handMicIcon,
    question: 'What does karaoke use instead of the lead vocal?',
    answers: [
      ['Instrumental', noteIcon],
      ['Acapella', personIcon],
    ],
    markColor: VIOLET,
  });

/**
 * Paired by position with the four columns in `simulate`, so a fifth tool needs a fifth column
 * there to be drawn.
 */
const TOOLS: [string, Icon][] = [
  ['Play', playIcon],
  ['Sync', clockIcon],
  ['Style', starIcon],
  ['Preview', eyeIcon],
];

/**
 * The stems grow upward from the origin, and the gold ear starts at the tip of the tallest one,
 * (10, -42). It bends to the right, so the plant reaches 12 units left of `x` but 21 to the right.
 */
const ricePlant = (x: number) =>
  at(
    x,
    82,
    1,
    line('M0 0q-2-20-12-28M0 0q0-30 10-42M0 0q3-16 12-22', EMERALD, 1.6),
    line('M10-42q8-5 11 9', GOLD, 3.5, { dash: '1 4' }),
  );

/**
 * The extra 6 on the right makes up for the ears that lean that way: the outermost plant stands at
 * half - 30 and ends at half - 9. The innermost ones leave the middle free for the words.
 */
export const simulate = () =>
  frame(
    heading('KARAOKE STUDIO SIMULATION', stepColor('simulate')),
    stage([9, 30, 382, 88], half =>
      [24, 50, 76].map(margin => [ricePlant(-half + margin), ricePlant(half - margin - 6)]),
    ),
    lyrics(58, magtanim.lyrics[0], magtanim.lyrics[1]),
    columns([8, 126, 384, 26], 4).map((box, index) => {
      const [name, symbol] = TOOLS[index];
      // The highlight compares the name, so renaming the tool in `TOOLS` must be repeated here.
      return button(box, name, name === 'Sync' ? VIOLET : SLATE, { symbol });
    }),
  );

/**
 * The stand starts at y 104, one unit above the stage's lower edge at 105, and is drawn before the
 * stage, which hides the joint. The loudspeakers end at x 49 and begin again at 351, clear of the
 * stage from 58 to 342.
 */
export const practice = () =>
  frame(
    loudspeaker(29, 38),
    loudspeaker(371, 38),
    line('M200 104v9M172 113h56', GREY, 3),
    stage([58, 9, 284, 96], half => [
      hut(-half + 28, 84, 0.8, '#b45309', '#d9a441'),
      icon(handMicIcon, half - 26, 70, 28, PINK),
    ]),
    lyrics(31, bahaykubo.lyrics[0], bahaykubo.lyrics[1].replace(',', ''), 15),
    caption('Sync every line on your own', 128),
    label(200, 144, 'Practice makes perfect!', GREEN, 12),
  );

/**
 * Two cards of 188 units with a gap of 8, their pictures inset by 9. The instrument is built
 * around (292, 80) and turned as a whole, so its parts keep upright coordinates; neck before body
 * and strings last is the painting order that makes them overlap properly.
 */
export const create = () =>
  frame(
    heading('CREATE YOUR KARAOKE VIDEO', stepColor('create')),
    rect([8, 30, 188, 104], VIOLET, 7),
    stage([17, 39, 170, 70], half => [
      singer(half - 36),
      line(`M${-half + 20} 34h84`, WHITE, 6),
      line(`M${-half + 20} 52h104`, GOLD, 6),
    ]),
    label(102, 122, 'My Karaoke', WHITE, 12),
    rect([204, 30, 188, 104], PINK, 7),
    landscape([213, 39, 170, 70], AMBER),
    at(
      292,
      80,
      1,
      turned(
        55,
        rect([-2.5, -42, 5, 36], '#451a03'),
        rect([-4, -48, 8, 10], '#78350f', 2),
        path('M0-14c13 0 12 10 10 15 10 8 7 24-10 24S-20 9-10 1c-2-5-3-15 10-15z', '#fde7c3', {
          stroke: '#78350f',
          strokeWidth: 1.5,
        }),
        circle(0, 0, 4.5, '#451a03'),
        line('M-5 15H5', '#451a03', 2.5),
        line('M-1.2-42v57M1.2-42v57', GREY, 0.5),
      ),
    ),
    label(298, 122, 'OPM Folk Song', WHITE, 12),
    caption('Use BandLab, Smule, StarMaker, or Canva'),
  );

export const assess = () =>
  rubricRow('RUBRIC: TIMING, LYRICS, VISUALS', PINK, [
    ['Timing', 25, clockIcon],
    ['Lyrics', 20, speechIcon],
    ['Visuals', 20, paletteIcon],
  ]);

export const reflect = () =>
  lamp('What did you learn about OPM and karaoke?', PINK, [
    handMicIcon,
    noteIcon,
    speakerIcon,
    headphonesIcon,
  ]);
