/*
 * Draws nine news broadcasting illustrations as SVG art, one for each exported function. A shared
 * studio wall with a globe and skyline sits behind most of the presenters, and a helper adds a
 * figure, a desk and a name strip to it for the recording and editing scenes. Shapes are listed
 * from back to front, so the order of items decides what hides what. One piece of text, the
 * reporter's name in the broadcast scene, comes from the sample news script in the domain folder;
 * the other wording is written here. The scenes change no shared state and do not rely on one
 * another.
 */
import { SAMPLE_NEWS } from '../../domain/laboratory/sample-news-script';
import {
  AMBER,
  type Art,
  at,
  BACKDROP,
  BLACK,
  BLUE,
  type Box,
  bulbWithBubbles,
  button,
  CORAL,
  CYAN,
  circle,
  clapperIcon,
  clockIcon,
  columns,
  dotIcon,
  EMERALD,
  emblem,
  exportIcon,
  faded,
  filmStrip,
  frame,
  GOLD,
  GREY,
  gradient,
  handMicIcon,
  heading,
  type Icon,
  INSIDE,
  icon,
  iconCards,
  inset,
  label,
  landscape,
  line,
  monitorIcon,
  moving,
  nth,
  ORANGE,
  PANEL,
  panel,
  path,
  person,
  picture,
  quizBoard,
  RED,
  rect,
  ring,
  rubricCard,
  SILVER,
  SLATE,
  STEEL,
  shade,
  slider,
  studioLight,
  text,
  track,
  turned,
  VIOLET,
  videoCameraIcon,
  viewfinder,
  WHITE,
  waveBars,
  well,
} from './kit';
import './av-news-broadcasting.css';

/**
 * Read by index for both the four broadcast segments and the four timeline clips, so a fifth item
 * in either list would have no color.
 */
const COLORS = [RED, ORANGE, AMBER, EMERALD];
/**
 * Used for the studio wall twice: as the top of the gradient in `see` and as a flat fill in the
 * lower-thirds answer.
 */
const NAVY = '#1e3a5f';

/**
 * The chosen color goes only to the shirt. The desk follows the person in the list so that it
 * covers the lower body, and its light top is 2 units wider than the front on each side, which
 * makes it read as an overhanging slab.
 */
const anchorIcon: Icon = color => [
  person(0, 7, 20, { shirt: color, skin: SILVER }),
  rect([-14, 6, 28, 2], SILVER, 1),
  rect([-12, 8, 24, 4], STEEL),
];

/** The studio's back wall: a globe and a skyline. */
const newsSet = (box: Box, fill: string) =>
  picture(box, fill, half => [
    at(
      half * 0.62,
      44,
      1,
      faded(
        0.45,
        ring(0, 0, 19, BLUE, 1.2),
        line('M0-19q-18 19 0 38 18-19 0-38v38M-19 0h38M-16-10h32M-16 10h32', BLUE, 0.8),
      ),
    ),
    [38, 54, 30, 46].map((height, index) => {
      // Towers start 6 units in from the left edge and repeat every 13, which leaves 2 between the
      // 11-wide blocks. Counting from `-half` keeps the skyline at the left edge in wide and
      // narrow pictures alike.
      const x = -half + 6 + index * 13;
      // Each tower stands on y 90, so its top is 90 minus its height. The lit windows are dashed
      // lines: 1 unit on and 6 off. In the 38-high tower a column runs from y 57 to 88, which
      // gives 5 windows.
      return [
        rect([x, 90 - height, 11, height], BLUE, 1, { opacity: 0.22 }),
        line(`M${x + 3.5} ${95 - height}V88M${x + 7.5} ${95 - height}V88`, GOLD, 1.2, {
          dash: '1 6',
          opacity: 0.6,
        }),
      ];
    }),
  ]);

/** The white edge sets the red strip off from a red shirt. */
const lowerThird = (box: Box, words: string) => [rect(inset(box, -1), WHITE, 4.5), button(box, words, RED)];

/**
 * The desk begins one unit above the figure's base, so no strip of wall shows between them. For
 * [16, 16, 196, 98] the person stands at 114, 102 with size 76, the desk covers y 101 to 113, and
 * the name strip starts at 28, 87. The strip comes last because it must lie over the wall and the
 * edge of the desk.
 */
function anchorShot(box: Box): Art {
  const [x, y, width, height] = box;
  return [
    newsSet(box, BLACK),
    person(x + width / 2, y + height - 12, height - 22, { skin: SILVER }),
    rect([x + 1, y + height - 13, width - 2, 12], SLATE),
    lowerThird([x + 12, y + height - 27, 50, 15], 'NAME'),
  ];
}

/**
 * The numbers 3, 5, 4, 3 are relative widths, so Body gets the longest bar and Lead and Close are
 * equal. Labels and colors are looked up by index, which ties both lists to those four widths.
 */
export const learn = () =>
  frame(
    heading('NEWS TEAM ROLES'),
    iconCards([9, 29, 382, 66], 'svg-role-', [
      ['Anchor', anchorIcon, RED],
      ['Reporter', handMicIcon, ORANGE],
      ['Camera', videoCameraIcon, AMBER],
      ['Editor', monitorIcon, EMERALD],
    ]),
    panel([8, 103, 384, 49]),
    heading('Broadcast Structure', SILVER, 114),
    columns([16, 125, 368, 20], [3, 5, 4, 3], 4).map((box, index) =>
      button(box, ['Lead', 'Body', 'B-roll', 'Close'][index], COLORS[index], {
        motion: nth('svg-news-seg', index),
      }),
    ),
  );

/**
 * The gradient must carry the id newsBg, since the studio wall refers to it as url(#newsBg). The
 * screen ends at y 110 where the ticker begins, and the figure's base at 109 stays just above it.
 * Ticker dashes run from 82 to 150 and from 250 to 318, leaving the middle free for the channel
 * name. The name strip is a fixed 116 wide whatever name the sample script holds.
 */
export const see = () =>
  frame(
    gradient('newsBg', [NAVY, BACKDROP], 'down'),
    [18, 348].map(x => [
      rect([x, 58, 34, 80], PANEL, 4, { stroke: SLATE }),
      circle(x + 17, 78, 7, BLACK, { stroke: STEEL, strokeWidth: 2 }),
      circle(x + 17, 112, 12, BLACK, { stroke: STEEL, strokeWidth: 2 }),
      circle(x + 17, 112, 4, SLATE),
    ]),
    line('M120 128l-8 9M280 128l8 9', GREY, 3),
    rect([68, 8, 264, 122], SLATE, 7),
    newsSet([74, 14, 252, 96], 'url(#newsBg)'),
    person(216, 109, 84, {
      skin: SILVER,
      headMotion: 'svg-news-anchor-head',
      bodyMotion: 'svg-news-anchor-body',
    }),
    lowerThird([81, 75, 116, 17], SAMPLE_NEWS.reporter.toUpperCase()),
    button([80, 93, 60, 16], 'Reporter', BLACK),
    button([280, 19, 40, 17], 'LIVE', RED, { motion: 'svg-news-live' }),
    rect([74, 110, 252, 14], BLACK),
    line('M82 117h68M250 117h68', STEEL, 2, { dash: '16 6 6 6' }),
    label(200, 117, 'OVRANA NEWS'),
    circle(320, 127, 1.2, EMERALD),
    track(68, 147, 264, 0.55, RED, 'svg-news-progress'),
  );

/**
 * Each pair is a top edge and a width. Lines are 13 apart, but the step from 74 to 114 is left
 * open for the red camera cue at y 96; a line placed in that gap would run through it.
 */
const SCRIPT_LINES = [
  [48, 140],
  [61, 118],
  [74, 128],
  [114, 116],
  [127, 92],
];

/**
 * The grey sheet is drawn around its own center and then tilted by 2.5°, so it shows only as thin
 * corners behind the straight page, which shares the center 200, 80. The pen nests placement,
 * motion and tilt in that order, so the animation moves a pen that is already tilted. Its tip lies
 * 33 units from its origin, and the 38° tilt brings it to about y 130, level with the last script
 * line.
 */
export const follow = () =>
  frame(
    emblem(handMicIcon, 44, 80, 34, RED),
    emblem(clockIcon, 356, 80, 34, AMBER),
    at(200, 80, 1, turned(-2.5, rect([-108, -67, 216, 134], GREY, 3))),
    rect([92, 10, 216, 140], '#f8fafc', 3),
    [40, 80, 120].map(y => circle(101, y, 2.5, SLATE)),
    label(200, 24, 'NEWS SCRIPT', BLACK, 13),
    line('M112 36h182', SILVER, 1),
    SCRIPT_LINES.map(([y, width], index) =>
      rect([112, y, width, 5], GREY, 2.5, { motion: nth('svg-script-line', index) }),
    ),
    text(112, 96, '[ANCHOR ON CAM]', shade(RED, 0.08), { bold: true, anchor: 'start' }),
    at(
      253,
      104,
      1,
      moving(
        'svg-pen',
        turned(
          38,
          rect([-4, -34, 8, 54], RED, 3),
          path('M-4 19h8L0 33z', STEEL),
          rect([-4, -14, 8, 3], SILVER),
          line('M4-29h2.5v15', STEEL, 1.5),
        ),
      ),
    ),
  );

/**
 * These answers are drawings, so their coordinates are centered on 0, 0: the box [-54, -23, 108,
 * 46] reaches equally far in each direction. The two film frames are 48 wide, with 4 units between
 * them and 4 at each end of the strip.
 */
export const interact = () =>
  quizBoard({
    series: 'svg-nws-quiz',
    pairs: [
      {
        question: 'B-roll?',
        symbol: videoCameraIcon,
        answer: [
          filmStrip([-54, -23, 108, 46]),
          landscape([-50, -14, 48, 28], ORANGE),
          landscape([2, -14, 48, 28], CYAN),
        ],
      },
      {
        question: 'Lower-thirds?',
        symbol: monitorIcon,
        answer: [
          newsSet([-54, -23, 108, 46], NAVY),
          person(4, 22, 40, { shirt: STEEL, skin: SILVER }),
          rect([-50, 9, 70, 10], RED, 2),
          line('M-45 14h42', WHITE),
        ],
      },
    ],
  });

export const simulate = () =>
  frame(
    panel(INSIDE),
    anchorShot([16, 16, 196, 98]),
    viewfinder([16, 16, 196, 98]),
    rect([220, 16, 164, 98], BLACK, 4, { stroke: STEEL, strokeWidth: 1.5 }),
    label(302, 29, 'TELEPROMPTER', EMERALD, 12),
    path('M226 68l7 5-7 5zM378 68l-7 5 7 5z', WHITE),
    [96, 116, 124, 104, 76].map((width, index) =>
      rect([302 - width / 2, 44 + index * 13, width, 6], shade(EMERALD, Math.abs(index - 2) * 0.22), 3, {
        motion: nth('svg-tp-line', index),
      }),
    ),
    well([16, 120, 368, 27]),
    button([21, 124, 66, 19], 'REC', RED, { symbol: dotIcon, motion: 'svg-studio-btn1' }),
    button([93, 124, 66, 19], 'Scene 2'),
    button([165, 124, 66, 19], 'Scene 3'),
    slider(246, 133.5, 56, 0.6, RED),
    waveBars([318, 125, 58, 17], 10, EMERALD),
  );

/**
 * The viewfinder repeats the landscape's box and follows the figure and microphone, so its marks
 * stay on top of the shot. The recording dot has its own motion name, separate from the REC text
 * beside it, and both are centered at y 30.5 on their black plate.
 */
export const practice = () =>
  frame(
    studioLight(36, 148, 1),
    line('M354 84v64M354 96l-20 52M354 96l20 52', GREY),
    rect([344, 80, 20, 7], STEEL, 2),
    at(
      354,
      58,
      1,
      path('M-14 8-30-2v26l16-8z', SILVER),
      rect([-17, -4, 44, 27], RED, 5),
      rect([2, 2, 19, 12], BACKDROP, 2),
      line('M-8-4v-7h26v7', GREY, 3),
    ),
    rect([88, 8, 224, 106], SLATE, 7),
    landscape([94, 14, 212, 94], '#1d4e89', { emptySky: true }),
    person(200, 107, 80, { skin: SILVER, longHair: true }),
    icon(handMicIcon, 180, 79, 26, STEEL),
    viewfinder([94, 14, 212, 94]),
    lowerThird([130, 88, 140, 17], 'STUDENT REPORTER'),
    rect([254, 23, 42, 15], BLACK, 4),
    circle(262, 30.5, 3.5, CORAL, { motion: 'svg-cam-rec' }),
    label(280, 30.5, 'REC'),
    panel([88, 120, 224, 32]),
    text(200, 130, 'Recording in progress...'),
    track(98, 143, 204, 0.5, RED, 'svg-cam-progress'),
  );

/**
 * The y values 48, 70 and 92 must match the three track backgrounds in `create`, and x stands for
 * time. B-roll starts 3 units after Anchor ends at 254, while Outro starts at 322, before Field
 * Report ends at 342. Outro ends at 376, the right edge of the tracks.
 */
const CLIPS: [string, Box][] = [
  ['Anchor', [188, 48, 66, 18]],
  ['B-roll', [257, 48, 62, 18]],
  ['Field Report', [216, 70, 126, 18]],
  ['Outro', [322, 92, 54, 18]],
];

/**
 * Of the 20 ruler ticks, those at index 0, 4, 8, 12 and 16 are 5 high and the rest 2, since only
 * they divide evenly by 4. The playhead is drawn after the clips to stay visible; at x 313 it
 * crosses B-roll and Field Report but not Outro. Its triangle is a separate shape, so both need
 * the same shift.
 */
export const create = () =>
  frame(
    panel(INSIDE),
    anchorShot([16, 16, 156, 100]),
    well([180, 16, 204, 100]),
    label(282, 27, 'TIMELINE', SILVER, 12),
    columns([188, 38, 188, 5], 20).map(([x, y], index) =>
      line(`M${x} ${y + 5}v${index % 4 ? -2 : -5}`, GREY, 0.8),
    ),
    [48, 70, 92].map(y => rect([188, y, 188, 18], PANEL, 3)),
    CLIPS.map(([name, box], index) =>
      button(box, name, COLORS[index], { motion: nth('svg-edit-clip', index) }),
    ),
    line('M313 40v72', WHITE, 1),
    path('M309 37h8l-4 6z', WHITE),
    button([16, 123, 156, 22], 'Export', VIOLET, { symbol: exportIcon, motion: 'svg-edit-export' }),
    well([180, 123, 204, 22]),
    icon(clapperIcon, 222, 134, 14, GREY),
    text(236, 134, 'news_broadcast.mp4', SILVER, { anchor: 'start' }),
  );

/**
 * The four scores add up to 61, against an `outOf` of 70.
 */
export const assess = () =>
  rubricCard({
    title: 'BROADCAST RUBRIC',
    color: RED,
    symbol: anchorIcon,
    series: 'svg-nws-rub',
    scores: [
      ['Script Quality', 18],
      ['On-Camera Delivery', 17],
      ['Video Quality', 12],
      ['Graphics', 14],
    ],
    outOf: 70,
  });

export const reflect = () =>
  bulbWithBubbles({
    color: RED,
    prefix: 'svg-nws',
    thoughts: [
      [handMicIcon, 'Hardest', 'part?'],
      [videoCameraIcon, 'How to', 'improve?'],
    ],
    footer: 'Reflect on your broadcast experience',
  });
