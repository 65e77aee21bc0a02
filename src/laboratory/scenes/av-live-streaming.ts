/*
 * Draws nine live streaming illustrations as SVG art, one for each exported function. The
 * recurring figure is a streamer in her room, fitted to whatever box a scene passes; a second
 * helper lays the live badge and viewer count over her, and a third writes chat lines. Scenes
 * differ mainly in the boxes and motion names they hand down, and those names have to agree with
 * the stylesheet imported here. Everything is computed from constants and arguments, so the scenes
 * can be built in any order.
 */
import {
  AMBER,
  type Art,
  appWindow,
  at,
  BACKDROP,
  BLUE,
  type Box,
  broadcastIcon,
  bulbWithBubbles,
  button,
  CORAL,
  caption,
  circle,
  clockIcon,
  columns,
  dotIcon,
  EMERALD,
  emblem,
  eyeIcon,
  frame,
  GOLD,
  GREY,
  heading,
  headphonesIcon,
  heartIcon,
  type Icon,
  icon,
  iconCards,
  label,
  legible,
  line,
  listRow,
  middle,
  monitorIcon,
  moving,
  nth,
  numberedSteps,
  ORANGE,
  PANEL,
  PINK,
  panel,
  path,
  person,
  personIcon,
  picture,
  playIcon,
  processorIcon,
  quizBoard,
  RED,
  rect,
  ring,
  rows,
  rubricCard,
  SILVER,
  SLATE,
  STEEL,
  shade,
  slidersIcon,
  smallPrint,
  speechIcon,
  starIcon,
  stopIcon,
  studioLight,
  studioMicIcon,
  TEAL,
  text,
  track,
  videoCameraIcon,
  WHITE,
  waveBars,
  well,
} from './kit';
import './av-live-streaming.css';

/**
 * Read by index for the four pipeline stages. The equipment cards in `learn` name the same colors
 * in the same order, so Camera matches Capture, Mic matches Encode, and so on; changing one list
 * alone breaks that pairing.
 */
const COLORS = [RED, ORANGE, AMBER, EMERALD];

/** The streamer in her room, with a shelf of books and a parol on the wall. */
const streamer = (box: Box, headMotion: string) =>
  picture(box, BACKDROP, half => [
    circle(0, 58, 46, RED, { opacity: 0.1 }),
    at(
      -half * 0.68,
      66,
      Math.min(1, half / 90),
      [BLUE, AMBER, TEAL].map((color, index) =>
        rect([-14 + index * 6, -16 + index * 2, 5, 16 - index * 2], shade(color, 0.3), 1),
      ),
      path('M7-6h8l-1 6H8z', GREY),
      path('M11-6Q2-12 6-18q5 4 5 12 0-10 6-11 2 7-6 11z', EMERALD),
      line('M-17 1h35', STEEL, 2.5),
    ),
    at(
      half * 0.68,
      50,
      Math.min(1, half / 90),
      ring(0, 0, 12, PINK, 1.5),
      line('M0-12v-56', STEEL, 0.8),
      line('M-8 9v14M-6 10v17M-4 11v12M8 9v14M6 10v17M4 11v12', PINK, 1),
      icon(starIcon, 0, 0, 22, GOLD),
    ),
    rect([-22, 40, 44, 50], SLATE, 12),
    person(0, 90, 72, { skin: SILVER, headset: true, longHair: true, headMotion }),
  ]);

/**
 * `scene` becomes part of the motion names: 'see' gives svg-ls-see-streamer and svg-ls-see-live.
 * The badge and the counter keep a margin of 6 from the left and right edges, so [78, 14, 244, 80]
 * puts the counter at x 272 to 316. Together they need a box at least 96 wide before they stop
 * overlapping. Both are 17 high, which is why the counter's eye and number sit at y + 14.5, its
 * middle.
 */
function onAir(box: Box, scene: string, viewers: number): Art {
  const [x, y, width] = box;
  const count: Box = [x + width - 50, y + 6, 44, 17];
  return [
    streamer(box, `svg-ls-${scene}-streamer`),
    button([x + 6, y + 6, 40, 17], 'LIVE', RED, { motion: `svg-ls-${scene}-live` }),
    rect(count, PANEL, 4, { stroke: RED }),
    icon(eyeIcon, count[0] + 11, y + 14.5, 12, legible(RED)),
    label(count[0] + 30, y + 14.5, String(viewers), legible(RED)),
  ];
}

/**
 * The words start 12 units right of the avatar's center and are anchored at their start, so
 * messages of different lengths keep a common left edge.
 */
const chatLine = (x: number, y: number, words: string, color: string) => [
  emblem(personIcon, x, y, 6.5, color),
  text(x + 12, y, words, color, { anchor: 'start' }),
];

/**
 * An arrow is drawn before each stage except the first, which has nothing to its left. It starts
 * 13 units before the button and is 8 wide, leaving 5 on both sides within the 18-wide gap. Its y
 * of 118 is fixed and centers it on buttons that begin at 112 and are 22 high, so moving the row
 * means changing both numbers.
 */
export const learn = () =>
  frame(
    heading('LIVE STREAMING BASICS', RED, 15),
    iconCards([9, 27, 382, 60], 'svg-ls-eq', [
      ['Camera', videoCameraIcon, RED],
      ['Mic', studioMicIcon, ORANGE],
      ['Encoder', processorIcon, AMBER],
      ['Platform', monitorIcon, EMERALD],
    ]),
    heading('STREAM PIPELINE', WHITE, 101),
    moving(
      'svg-ls-pipe',
      columns([8, 112, 384, 22], 4, 18).map((box, index) => [
        button(box, ['Capture', 'Encode', 'Upload', 'Viewers'][index], COLORS[index], {
          motion: nth('svg-ls-p', index),
        }),
        index ? path(`M${box[0] - 13} 118l8 5-8 5z`, GREY) : undefined,
      ]),
    ),
    caption('Latency: 3-10 seconds'),
  );

/**
 * The chat well and its message share one moving group, so the text cannot drift off its
 * background. The hearts, stars and speech bubble stay outside the panel's right edge at 328,
 * clear of the video.
 */
export const see = () =>
  frame(
    emblem(broadcastIcon, 36, 70, 28, CORAL),
    icon(heartIcon, 356, 108, 24, RED),
    icon(starIcon, 374, 78, 19, AMBER),
    icon(speechIcon, 352, 54, 20, EMERALD),
    icon(heartIcon, 372, 26, 14, PINK),
    panel([72, 8, 256, 128]),
    onAir([78, 14, 244, 80], 'see', 245),
    track(78, 102, 244, 0.5, RED, 'svg-ls-see-prog'),
    moving('svg-ls-see-chat', well([78, 109, 244, 18]), chatLine(90, 118, 'Viewer1: Hello!', EMERALD)),
    caption('Watch a live stream demo'),
  );

/**
 * The level bars use green with a single amber and no red, which is what the step 'Yellow, never
 * red' teaches. A red entry in that color list would contradict the text beside it.
 */
export const follow = () =>
  frame(
    numberedSteps('svg-ls-step', [
      ['Get the program', 'OBS Studio', RED],
      ['Build scenes', 'Intro, Main, Outro', ORANGE],
      ['Set the audio', 'Yellow, never red', AMBER],
      ['Record', 'First 20 seconds', EMERALD],
    ]),
    appWindow('OBS STUDIO', RED, [156, 8, 236, 144]),
    streamer([164, 33, 124, 82], 'svg-ls-obs-cam'),
    well([296, 32, 88, 84]),
    smallPrint(340, 43, 'Audio Levels'),
    waveBars(
      [304, 54, 72, 54],
      10,
      [EMERALD, EMERALD, EMERALD, EMERALD, AMBER, EMERALD],
      'svg-ls-obs-bars',
      'svg-ls-bar',
    ),
    button([164, 123, 124, 22], 'Start Recording', RED, { symbol: playIcon, motion: 'svg-ls-obs-start' }),
    button([296, 123, 88, 22], 'Settings', SLATE, { symbol: slidersIcon }),
  );

/**
 * `series` gives the board its own motion prefix, and each pair ties a question to a symbol and a
 * text answer.
 */
export const interact = () =>
  quizBoard({
    series: 'svg-ls-q',
    footer: 'Test your streaming knowledge',
    pairs: [
      { question: 'Min upload speed?', symbol: broadcastIcon, answer: '5 Mbps' },
      { question: 'What is OBS?', symbol: monitorIcon, answer: 'Streaming software' },
    ],
  });

/**
 * Chat lines sit 15 units apart, at y 58, 73, 88 and 103, inside a well that ends at 118; a fifth
 * would be centered on its lower edge. Odd and even indexes alternate the two colors so that
 * neighboring speakers stay distinct. Scene 2 has no motion name, unlike the start and end
 * buttons.
 */
export const simulate = () =>
  frame(
    appWindow('STREAM DASHBOARD', RED),
    onAir([16, 33, 232, 84], 'sim', 87),
    well([256, 32, 128, 86]),
    label(320, 42, 'LIVE CHAT', SILVER),
    ['Ana: Hi!', 'Miguel: Cool!', 'Bea: Hello!', 'Jun: Nice!'].map((words, index) =>
      moving(
        nth('svg-ls-sim-chat', index),
        chatLine(270, 58 + index * 15, words, index % 2 ? AMBER : EMERALD),
      ),
    ),
    button([16, 124, 117, 21], 'Start Stream', RED, { symbol: playIcon, motion: 'svg-ls-sim-start' }),
    button([141, 124, 118, 21], 'Scene 2'),
    button([267, 124, 117, 21], 'End Stream', RED, { symbol: stopIcon, motion: 'svg-ls-sim-end' }),
  );

/**
 * The lights stand at x 36 and 364, equally far from the middle, and opposite signs in their last
 * argument turn them into a pair. The white brackets have their corners at y 87, 5 units inside
 * the bottom and side edges of the picture box, so they must be moved by hand if that box changes.
 */
export const practice = () =>
  frame(
    studioLight(36, 134, 1),
    studioLight(364, 134, -1),
    panel([88, 8, 224, 100]),
    streamer([94, 14, 212, 78], 'svg-ls-prac-streamer'),
    button([100, 20, 50, 17], 'REC', RED, { symbol: dotIcon, motion: 'svg-ls-prac-live' }),
    line('M99 78v9h9M301 78v9h-9', WHITE, 1.4),
    track(94, 100, 212, 0.6, RED, 'svg-ls-prac-prog'),
    text(94, 124, 'Recording 05:23', WHITE, { anchor: 'start' }),
    button([208, 114, 104, 21], 'Stop', RED, { symbol: stopIcon, motion: 'svg-ls-prac-end' }),
    caption('Record your test stream'),
  );

/**
 * The order matters: the first entry is the one `create` shows as active. The three entries fill
 * the three rows requested there.
 */
const SCENE_LIST: [string, Icon][] = [
  ['Main Scene', personIcon],
  ['BRB Scene', clockIcon],
  ['End Scene', stopIcon],
];

/**
 * Only row 0 receives a motion name, a red fill and a white icon; the others get undefined and a
 * grey icon. The icon's x is fixed at 232 while its y comes from the row, so it follows a change
 * in row height but not a shift of the list sideways. The caption at y 128 is centered on the well
 * from 119 to 137.
 */
export const create = () =>
  frame(
    appWindow('STREAM SETUP', RED),
    streamer([16, 33, 188, 80], 'svg-ls-cre-cam'),
    button([21, 38, 54, 17], 'Camera', SLATE),
    well([212, 32, 172, 82]),
    label(298, 42, 'SCENES', SILVER),
    rows([218, 51, 160, 58], 3, 3).map((box, index) =>
      moving(
        index ? undefined : 'svg-ls-cre-sc1',
        listRow(box, SCENE_LIST[index][0], index ? undefined : RED),
        icon(SCENE_LIST[index][1], 232, middle(box)[1], 11, index ? GREY : WHITE),
      ),
    ),
    well([16, 119, 368, 18]),
    caption('Recording to: my-show.mp4', 128, SILVER),
    track(16, 143.5, 368, 0.7, RED, 'svg-ls-cre-prog'),
  );

/**
 * The four scores add up to 60, against an `outOf` of 80.
 */
export const assess = () =>
  rubricCard({
    title: 'STREAM RUBRIC',
    color: RED,
    symbol: broadcastIcon,
    series: 'svg-ls-rub',
    scores: [
      ['Setup', 16],
      ['Audio/Video', 17],
      ['Engagement', 15],
      ['Content', 12],
    ],
    outOf: 80,
  });

/**
 * Each thought is a symbol followed by the two lines of its bubble, so a long question has to be
 * split by hand.
 */
export const reflect = () =>
  bulbWithBubbles({
    color: RED,
    prefix: 'svg-ls',
    thoughts: [
      [headphonesIcon, 'Hardest', 'part?'],
      [broadcastIcon, 'Next', 'stream?'],
    ],
    footer: 'Reflect on your streaming experience',
  });
