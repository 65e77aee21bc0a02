/*
 * Draws nine podcasting illustrations as SVG art, one for each exported function. Microphones,
 * waveforms and progress tracks recur, all placed with absolute coordinates and colored from a
 * small green palette. Lists of names, colors and widths are joined by index, so their lengths and
 * order have to stay in step. Motion names are passed along with the shapes and belong with the
 * stylesheet imported here. The scenes read only constants and can be built in any order.
 */
import {
  appWindow,
  BACKDROP,
  BLACK,
  bookIcon,
  bulbWithBubbles,
  button,
  caption,
  circle,
  columns,
  dotIcon,
  EMERALD,
  emblem,
  exportIcon,
  frame,
  GREY,
  handMicIcon,
  heading,
  headphonesIcon,
  type Icon,
  icon,
  label,
  legible,
  line,
  middle,
  mix,
  moving,
  noteIcon,
  nth,
  numberedSteps,
  PANEL,
  panel,
  peopleIcon,
  person,
  personIcon,
  quizBoard,
  RED,
  rect,
  rubricCard,
  SILVER,
  SLATE,
  STEEL,
  slidersIcon,
  smallPrint,
  speechIcon,
  stopIcon,
  studioMicIcon,
  TEAL,
  text,
  track,
  WHITE,
  waveBars,
  well,
} from './kit';
import './av-podcast.css';

const JADE = '#059669';
const DEEP_TEAL = '#0d9488';
/**
 * Five colors serve the five episode segments; the four format cards use the first four. JADE
 * returns at the end, so Intro and Outro match.
 */
const COLORS = [JADE, DEEP_TEAL, EMERALD, TEAL, JADE];

/**
 * Each entry is a title, a one-word description and a symbol. The fields are read by position, and
 * the first two are both strings, so swapping them would pass type checking and change the cards.
 */
const FORMATS: [string, string, Icon][] = [
  ['Solo', 'Monologue', personIcon],
  ['Co-host', 'Conversation', peopleIcon],
  ['Interview', 'Guest', handMicIcon],
  ['Narrative', 'Story', bookIcon],
];

/**
 * Only the disc receives the motion name, so the microphone on it holds still while the disc
 * animates. The icon is sized at 1.4 times the radius, or 70% of the diameter: a radius of 26
 * gives 36.4, which leaves a rim around it.
 */
const micDisc = (x: number, y: number, radius: number, motion: string) => [
  circle(x, y, radius, JADE, { motion }),
  icon(handMicIcon, x, y, radius * 1.4, BACKDROP),
];

export const learn = () =>
  frame(
    heading('PODCAST FORMATS', WHITE, 15),
    columns([9, 26, 382, 58], 4).map((box, index) => {
      // Card and format share an index, so the number of columns must not exceed the length of
      // FORMATS.
      const [name, kind, symbol] = FORMATS[index];
      // Only the horizontal center is taken from the card. The y values below are fixed for a card
      // running from 26 to 84, so moving the row means changing them too.
      const [x] = middle(box);
      // The title color passes through `legible` because small text needs more contrast than the
      // border and icon, which use the palette color directly.
      return moving(
        nth('svg-pod-f', index),
        panel(box, COLORS[index]),
        icon(symbol, x, 42, 23, COLORS[index]),
        label(x, 63, name, legible(COLORS[index])),
        smallPrint(x, 75, kind),
      );
    }),
    heading('EPISODE STRUCTURE', WHITE, 97),
    columns([8, 108, 384, 20], [4, 5, 9, 5, 4], 3).map((box, index) =>
      button(box, ['Intro', 'Welcome', 'Main Content', 'Summary', 'Outro'][index], COLORS[index], {
        motion: nth('svg-pod-s', index),
      }),
    ),
    line('M10 143h146M244 143h146', SLATE, 1.5, { dash: '1 5' }),
    waveBars([164, 133, 72, 20], 10, JADE, 'svg-pod-waves', 'svg-pw'),
  );

/**
 * The two hosts differ by index: 0 is on the left and 1 on the right. Each microphone shifts 24
 * units toward the middle, to x 70 and 330, and only the left speech bubble is green, so one host
 * appears to be talking. The recording button moves as a group while its dot has a separate motion
 * name, so the two effects can run together.
 */
export const see = () =>
  frame(
    [46, 354].map((x, index) => [
      person(x, 120, 76, { shirt: index ? TEAL : JADE, headset: true, longHair: !index }),
      icon(speechIcon, x, 24, 26, index ? GREY : EMERALD),
      rect([x - 38, 120, 76, 6], STEEL, 3),
      icon(studioMicIcon, x + (index ? -24 : 24), 104, 32, SILVER),
    ]),
    panel([94, 8, 212, 126]),
    waveBars([108, 28, 56, 28], 9, STEEL),
    waveBars([236, 28, 56, 28], 9, STEEL),
    micDisc(200, 42, 26, 'svg-pod-mic-icon'),
    track(106, 82, 188, 0.5, JADE, 'svg-pod-prog'),
    smallPrint(106, 94, '0:45', 'start'),
    smallPrint(294, 94, '10:00', 'end'),
    moving(
      'svg-pod-rec',
      button([166, 102, 68, 23], 'REC', RED, { symbol: dotIcon, symbolMotion: 'svg-pod-rec-dot' }),
    ),
    caption('Watch how a podcast is made'),
  );

/**
 * Order hides the joins here. The cable is drawn first, so the microphone covers its start and the
 * screen, whose left edge is at 248, covers its end at 252, 120. The monitor's feet reach y 138,
 * one unit into the desk that starts at 137 and is painted over them.
 */
export const follow = () =>
  frame(
    numberedSteps(
      'svg-pod-step',
      [
        ['Choose topic', 'Pick something you love', JADE],
        ['Write outline', 'Intro, points, outro', DEEP_TEAL],
        ['Prepare space', 'Quiet room, no echo', EMERALD],
      ],
      164,
    ),
    panel([178, 8, 214, 144]),
    heading('RECORDING SETUP', JADE, 22, 285),
    line('M218 134c22 4 26-2 34-14', GREY, 1.2),
    moving('svg-pod-setup-mic', icon(studioMicIcon, 213, 89, 92, JADE)),
    well([248, 44, 134, 80]),
    waveBars([258, 54, 114, 60], 12, EMERALD, 'svg-pod-setup-wave'),
    line('M264 126v12M366 126v12', STEEL, 4),
    rect([186, 137, 198, 6], SLATE, 3),
  );

export const interact = () =>
  quizBoard({
    series: 'svg-pod-q',
    footer: 'Test your podcasting knowledge',
    pairs: [
      { question: 'Best audio format?', symbol: headphonesIcon, answer: 'MP3' },
      { question: 'What is mixing?', symbol: slidersIcon, answer: 'Combining tracks' },
    ],
  });

/**
 * The disc behind the microphone is the panel color with a 0.14 share of green, enough to set it
 * off without competing with the icon. Record passes two motion names, one for the button and one
 * for its dot; Add Music passes none and stays still. The three buttons are 8 units apart and span
 * 16 to 384, the same edges as the panels above.
 */
export const simulate = () =>
  frame(
    appWindow('PODCAST STUDIO', JADE),
    circle(58, 74, 41, mix(PANEL, JADE, 0.14)),
    moving('svg-pod-sim-mic', icon(studioMicIcon, 58, 74, 68, JADE)),
    well([108, 32, 276, 72]),
    label(246, 43, 'AUDIO EDITOR', SILVER),
    waveBars([116, 54, 260, 44], 32, JADE, 'svg-pod-sim-track1'),
    track(108, 112, 276, 0.45, JADE, 'svg-pod-sim-prog'),
    button([16, 123, 117, 22], 'Record', RED, {
      symbol: dotIcon,
      motion: 'svg-pod-sim-rec',
      symbolMotion: 'svg-pod-sim-dot',
    }),
    button([141, 123, 118, 22], 'Add Music', SLATE, { symbol: noteIcon }),
    button([267, 123, 117, 22], 'Export MP3', JADE, { symbol: exportIcon, motion: 'svg-pod-sim-exp' }),
  );

/**
 * The two curved strokes at x 88 and 95 suggest sound leaving the speaker toward the recorder.
 * Recorder, microphone, waveform and Stop button are each centered on x 200, so they have to be
 * shifted together.
 */
export const practice = () =>
  frame(
    person(54, 124, 92, { shirt: JADE, headset: true }),
    rect([8, 124, 92, 6], STEEL, 3),
    line('M88 62q5 7 0 14M95 57q9 12 0 24', EMERALD),
    emblem(headphonesIcon, 348, 72, 38, EMERALD),
    rect([112, 9, 176, 98], BLACK, 10, { stroke: GREY, strokeWidth: 2 }),
    micDisc(200, 35, 19, 'svg-pod-prac-mic'),
    waveBars([156, 59, 88, 26], 10, EMERALD, 'svg-pod-prac-waves', 'svg-ppw'),
    text(200, 95, 'Recording... 03:42'),
    button([164, 113, 72, 21], 'Stop', RED, {
      symbol: stopIcon,
      motion: 'svg-pod-prac-rec',
      symbolMotion: 'svg-pod-prac-dot',
    }),
    caption('Record your podcast episode'),
  );

/**
 * Horizontal position stands for time. The voice clip spans 84 to 358, while the music starts at
 * 62 and ends at 380, so the intro leads the speech by 22 units and the outro outlasts it by 22.
 * The dashed line between them marks the stretch without music and stops 8 units short of each
 * clip. The waveform is inset 6 and 3 units from its clip so that the background stays visible
 * around it.
 */
export const create = () =>
  frame(
    appWindow('EDITING TIMELINE', JADE),
    well([16, 32, 368, 42]),
    icon(studioMicIcon, 39, 46, 19, EMERALD),
    smallPrint(39, 65, 'Voice'),
    rect([84, 36, 274, 34], mix(BACKDROP, JADE, 0.28), 4),
    waveBars([90, 39, 262, 28], 55, EMERALD, 'svg-pod-cre-wave'),
    well([16, 78, 368, 30]),
    icon(noteIcon, 39, 88, 12, TEAL),
    smallPrint(39, 101, 'Music'),
    button([62, 82, 80, 22], 'Intro', DEEP_TEAL, { symbol: noteIcon, motion: 'svg-pod-cre-intro' }),
    line('M150 93h142', STEEL, 1.5, { dash: '1 5' }),
    button([300, 82, 80, 22], 'Outro', DEEP_TEAL, { symbol: noteIcon, motion: 'svg-pod-cre-outro' }),
    track(16, 116, 368, 0.6, JADE, 'svg-pod-cre-prog'),
    button([100, 125, 200, 21], 'Export MP3', JADE, { symbol: exportIcon, motion: 'svg-pod-cre-export' }),
  );

/**
 * The four scores add up to 70, against an `outOf` of 90.
 */
export const assess = () =>
  rubricCard({
    title: 'PODCAST RUBRIC',
    color: JADE,
    symbol: studioMicIcon,
    series: 'svg-pod-rub',
    scores: [
      ['Content', 22],
      ['Audio Quality', 18],
      ['Editing', 18],
      ['Music', 12],
    ],
    outOf: 90,
  });

export const reflect = () =>
  bulbWithBubbles({
    color: JADE,
    prefix: 'svg-pod',
    thoughts: [
      [studioMicIcon, 'Hardest', 'part?'],
      [headphonesIcon, 'Next', 'episode?'],
    ],
    footer: 'Reflect on your podcast experience',
  });
