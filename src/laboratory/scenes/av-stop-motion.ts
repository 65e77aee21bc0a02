/*
 * Draws nine stop motion illustrations as SVG art, one for each exported function. A clay ball
 * with a face is the actor throughout: a table-top set shows it large beside outlines of earlier
 * positions, and small photos show it at a chosen height above the floor. A four-step bounce cycle
 * supplies those heights for the storyboard, the captured frames and the timeline. Both helpers
 * work from the box they are given, so the same art fits several scenes. Motion names go with the
 * shapes and belong with the imported stylesheet.
 */
import {
  AMBER,
  type Art,
  appWindow,
  BACKDROP,
  BLACK,
  type Box,
  bulbWithBubbles,
  button,
  cameraIcon,
  caption,
  circle,
  clockIcon,
  cloud,
  columns,
  dotIcon,
  EMERALD,
  exportIcon,
  eyeIcon,
  faded,
  filmStrip,
  frame,
  GOLD,
  GREY,
  heading,
  type Icon,
  icon,
  label,
  line,
  middle,
  moving,
  nth,
  numberedSteps,
  ORANGE,
  palm,
  panel,
  path,
  pencilIcon,
  picture,
  playIcon,
  quizBoard,
  rect,
  ring,
  roundButton,
  rubricCard,
  SILVER,
  SLATE,
  STEEL,
  shade,
  smallPrint,
  studioLight,
  sunIcon,
  text,
  tint,
  track,
  trashIcon,
  tripodIcon,
  viewfinder,
  WHITE,
  well,
} from './kit';
import './av-stop-motion.css';

const CLAY = '#f97316';

/** The topic's actor: a clay ball with a face. */
const ballIcon: Icon = color => [
  circle(0, 0, 12, shade(color, 0.18)),
  circle(-0.8, -0.9, 10.8, color),
  line('M-8-4a9 9 0 0 1 4-4.5', tint(color, 0.6), 1.5),
  [-2.5, 4.5].map(x => [circle(x, -2, 2.7, WHITE), circle(x + 0.7, -1.8, 1.3, BLACK)]),
  line('M-2 4q3 3 6 0', BLACK, 1.1),
];

/**
 * `motion` is optional because a photo already moves as a whole, and its ball then needs no name
 * of its own. x and y give the ball's center and `size` its full width, so a ball rests on a
 * surface half its size below y.
 */
const ball = (x: number, y: number, size: number, motion?: string) =>
  moving(motion, icon(ballIcon, x, y, size, CLAY));

/** A table-top set of cut paper, with the ball on its block and its earlier positions in outline. */
function stage(box: Box, motion: string): Art {
  const [x] = middle(box);
  const [, top, , height] = box;
  // The set is drawn in a space 90 units high, so this is the page length of one such unit. The
  // ball is placed outside that space and needs the conversion by hand.
  const unit = height / 90;
  // The ball comes after the picture so that it lies over the block. In set units its center is 2,
  // 44 and its size 28, so its bottom is at 58, on the block's top face between 55 and 60. For
  // [16, 33, 200, 82] that gives about 117.8, 73.1 and a size of 25.5. Moving the block means
  // changing these numbers as well.
  return [
    picture(box, BACKDROP, half => [
      line(`M${half * 0.62} 0v14M${half * 0.3} 0v18`, GREY, 0.6),
      icon(sunIcon, half * 0.62, 25, 26, GOLD),
      cloud(half * 0.3, 25, 0.8, 0.5),
      path(`M${-half} 76q${half * 0.4}-44 ${half * 0.9} 0 ${half * 0.6}-50 ${half * 1.1} 0z`, '#134e4a'),
      palm(half * 0.8, 78, 0.7, '#0f9b76'),
      rect([-half, 76, half * 2, 14], '#5b4030'),
      faded(0.45, ring(-62, 64, 10, CLAY, 1), ring(-48, 38, 10, CLAY, 1), ring(-26, 26, 10, CLAY, 1)),
      path('M-18 60l5-5h36l-5 5z', SILVER),
      path('M18 60l5-5v21l-5 6z', STEEL),
      rect([-18, 60, 36, 22], GREY),
    ]),
    ball(x + 2 * unit, top + 44 * unit, 28 * unit, motion),
  ];
}

/** One photo of the ball, `lift` (0 to 1) above the floor. */
function still(box: Box, lift: number, motion: string): Art {
  const [x, y, width, height] = box;
  // The cap of 17 keeps the ball equal in size across wide photos, and narrow ones shrink it: a
  // width of 22 gives 12.1.
  const size = Math.min(width * 0.55, 17);
  // The floor line lies 6 units above the photo's lower edge, and the ball's height is measured
  // from it.
  const floor = y + height - 6;
  // At lift 0 the ball rests one unit above the floor line; at lift 1 its top is 4 units below the
  // upper edge. The travel is the height minus the size minus 11, so a 48-high photo with a ball
  // of 17 moves it by 20, and a 31-high one by only 3. A height below size + 11 would turn the
  // travel negative and send the ball downward.
  return moving(
    motion,
    rect(box, BACKDROP, 3, { stroke: CLAY, strokeWidth: 1.2 }),
    line(`M${x + 4} ${floor}h${width - 8}`, STEEL, 1.5),
    ball(x + width / 2, floor - 1 - size / 2 - lift * (height - size - 11), size),
  );
}

/**
 * One bounce as lift values: floor, rising, top, falling. The closing 0.6 leads back to 0, so the
 * list can repeat without a jump.
 */
const BOUNCE = [0, 0.6, 1, 0.6];

export const learn = () =>
  frame(
    heading('STOP MOTION BASICS', CLAY),
    caption('Take many photos, move slightly each time', 32),
    filmStrip([8, 43, 384, 91]),
    columns([16, 55, 368, 54], 5).map((box, index) => {
      const [x] = middle(box);
      // Frame and ball have separate motion names, so the ball can move inside a frame that is
      // itself animated. The five balls are drawn at the same height, so differences between
      // frames come from those names and not from the coordinates.
      return moving(
        nth('svg-sm-fr', index),
        panel(box, CLAY),
        line(`M${x - 24} 100h48`, STEEL),
        ball(x, 84, 29, nth('svg-sm-b', index)),
        text(x, 118, `Frame ${index + 1}`, SILVER),
      );
    }),
    caption('12-15 fps = smooth motion'),
  );

/**
 * The skip symbols are drawn as one path, mirrored about x 200 where the play button sits, so
 * moving the controls means shifting both. The times are anchored at their start and end to line
 * up with the ends of the track at 16 and 384.
 */
export const see = () =>
  frame(
    panel([8, 8, 384, 102]),
    stage([16, 14, 368, 69], 'svg-sm-see-ball'),
    track(16, 91, 368, 0.5, CLAY, 'svg-sm-see-prog'),
    smallPrint(16, 101.5, '00:05', 'start'),
    smallPrint(384, 101.5, '00:30', 'end'),
    path('M172 120v10l-8-5zM162 120h2v10h-2zM228 120v10l8-5zM236 120h2v10h-2z', GREY),
    moving('svg-sm-see-play', roundButton(200, 125, 10, CLAY, playIcon)),
    caption('Watch a stop motion example'),
  );

/**
 * Four storyboard columns take the four bounce values in order, so the sketches show one complete
 * bounce. A fifth column would read past the end of BOUNCE.
 */
export const follow = () =>
  frame(
    numberedSteps('svg-sm-step', [
      ['Plan story', 'Storyboard', CLAY],
      ['Set up camera', 'Tripod, steady', ORANGE],
      ['Place objects', 'Stage scene', '#d97706'],
      ['Take photo', 'Move, snap', AMBER],
    ]),
    panel([156, 8, 236, 144]),
    heading('STORYBOARD', CLAY, 22, 274),
    columns([165, 35, 218, 48], 4).map((box, index) => still(box, BOUNCE[index], nth('svg-sm-sb', index))),
    well([164, 91, 220, 53]),
    text(174, 102, 'Scene notes', SILVER, { bold: true, anchor: 'start' }),
    line('M175 115h146M175 125h120M175 135h136', STEEL, 3),
    icon(pencilIcon, 352, 117, 38, CLAY),
  );

export const interact = () =>
  quizBoard({
    series: 'svg-sm-q',
    footer: 'Test your stop motion knowledge',
    pairs: [
      { question: 'Best fps?', symbol: clockIcon, answer: '12-15 fps' },
      { question: 'Camera must be?', symbol: tripodIcon, answer: 'Steady (tripod)' },
    ],
  });

/**
 * The thumbnails repeat the storyboard's bounce in photos 31 high, where the ball has little room
 * to rise. The count of 12 is fixed text and is not derived from the four thumbnails.
 */
export const simulate = () =>
  frame(
    appWindow('STOP MOTION STUDIO', CLAY),
    stage([16, 33, 200, 82], 'svg-sm-sim-obj'),
    well([224, 32, 160, 84]),
    label(304, 42, 'FRAMES', SILVER),
    columns([232, 51, 144, 31], 4, 6).map((box, index) =>
      still(box, BOUNCE[index], nth('svg-sm-sim-th', index)),
    ),
    label(304, 93, '12', CLAY, 14),
    smallPrint(304, 108.5, 'frames captured'),
    button([16, 123, 86, 22], 'Capture', CLAY, { symbol: dotIcon, motion: 'svg-sm-sim-capture' }),
    button([110, 123, 86, 22], 'Preview', SLATE, { symbol: eyeIcon }),
    button([204, 123, 86, 22], 'Delete', SLATE, { symbol: trashIcon }),
    button([298, 123, 86, 22], 'Play', EMERALD, { symbol: playIcon, motion: 'svg-sm-sim-play' }),
  );

/**
 * Stage and viewfinder receive the same box, which keeps the camera marks on the picture. The
 * tripod is drawn before the camera so that the camera covers its top.
 */
export const practice = () =>
  frame(
    studioLight(36, 134, 1),
    line('M354 70v64M354 82l-22 52M354 82l22 52', GREY),
    rect([345, 66, 18, 8], STEEL, 2),
    icon(cameraIcon, 354, 46, 52, CLAY),
    panel([88, 8, 224, 96]),
    stage([94, 14, 212, 74], 'svg-sm-prac-obj'),
    viewfinder([94, 14, 212, 74]),
    track(94, 96, 212, 0.4, CLAY, 'svg-sm-prac-prog'),
    label(150, 114, '8', CLAY, 14),
    smallPrint(150, 129, 'frames taken'),
    button([208, 111, 80, 23], 'Snap', CLAY, {
      symbol: dotIcon,
      motion: 'svg-sm-prac-snap',
      symbolMotion: 'svg-sm-prac-dot',
    }),
    caption('Move object slightly each time'),
  );

/**
 * Ten frames share the strip, the last with a weight of 2 instead of 3, so it is narrower and its
 * ball smaller. The remainder by 4 repeats the bounce: frame index 4 starts again at 0, and index
 * 9 gets 0.6. Without it, frames from index 4 on would have no lift value.
 */
export const create = () =>
  frame(
    appWindow('FRAME TIMELINE', CLAY),
    filmStrip([16, 32, 368, 62]),
    columns([20, 42, 363, 42], [3, 3, 3, 3, 3, 3, 3, 3, 3, 2], 4).map((box, index) =>
      still(box, BOUNCE[index % 4], nth('svg-sm-cre-fr', index)),
    ),
    track(16, 102, 368, 0.5, CLAY, 'svg-sm-cre-prog'),
    caption('Playing at 12 fps', 114),
    button([100, 125, 200, 21], 'Export Video', CLAY, { symbol: exportIcon, motion: 'svg-sm-cre-export' }),
  );

/**
 * The four scores add up to 58, against an `outOf` of 80.
 */
export const assess = () =>
  rubricCard({
    title: 'STOP MOTION RUBRIC',
    color: CLAY,
    symbol: cameraIcon,
    series: 'svg-sm-rub',
    scores: [
      ['Story', 16],
      ['Smoothness', 14],
      ['Creativity', 18],
      ['Photo Quality', 10],
    ],
    outOf: 80,
  });

/**
 * The second bubble uses the clay ball itself as its symbol, which works because it takes a color
 * like the other icons.
 */
export const reflect = () =>
  bulbWithBubbles({
    color: CLAY,
    prefix: 'svg-sm',
    thoughts: [
      [cameraIcon, 'Hardest', 'part?'],
      [ballIcon, 'Next', 'story?'],
    ],
    footer: 'Reflect on your stop motion experience',
  });
