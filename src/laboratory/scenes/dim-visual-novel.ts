/*
 * Draws nine visual novel pictures, one per exported function, around a small cast and a branching
 * plot. storyScene places the same two characters in front of a backdrop at whatever size a
 * picture needs, and dialogue, node and ending add the repeated parts of the story's interface.
 * Branch lines are written as fixed paths whose ends match the boxes or circles they join, so the
 * two must be moved together. Lines come first in those pictures, letting the shapes cover their
 * ends.
 */
import {
  AMBER,
  type Art,
  arrowIcon,
  at,
  BACKDROP,
  BLACK,
  BLUE,
  type Box,
  bookIcon,
  branchIcon,
  button,
  CORAL,
  CYAN,
  caption,
  circle,
  cloud,
  columns,
  createPair,
  frame,
  GREEN,
  GREY,
  heading,
  heartIcon,
  type Icon,
  icon,
  inkOn,
  label,
  lamp,
  landscape,
  line,
  listRow,
  middle,
  PANEL,
  panel,
  path,
  peopleIcon,
  person,
  playIcon,
  quizCard,
  rect,
  rows,
  rubricRow,
  SILVER,
  SLATE,
  STEEL,
  speechIcon,
  stepColor,
  TEAL,
  text,
  tint,
  WHITE,
  well,
} from './kit';

const ROSE = '#ec4899';
const DUSK = '#6d4aa8';
/**
 * Shared looks for person, so the heroine in simulate matches the one storyScene draws.
 */
const HEROINE = { shirt: ROSE, longHair: true };
const FRIEND = { shirt: TEAL };

/**
 * Takes the mouth first and returns an Icon that still waits for its colour. The mouth path is
 * relative to the centre of a head with radius 11, and y grows downwards.
 */
const face =
  (mouth: string): Icon =>
  color => [circle(0, 0, 11, color), [-4, 4].map(x => circle(x, -3, 1.5, BLACK)), line(mouth, BLACK, 1.5)];
/**
 * The control point lies 6 below the ends, so the middle sags 3 units and the mouth smiles.
 */
const happyIcon = face('M-5 3q5 6 10 0');
/**
 * Here the control point lies above the ends, which lifts the middle by 2.5 into a frown.
 */
const sadIcon = face('M-5 6q5-5 10 0');

/**
 * The colour reaches the falling strokes but not the cloud.
 */
const rainIcon: Icon = color => [cloud(0, -3, 0.75, 0.7), line('M-6 5l-2 5M0 5l-2 5M6 5l-2 5', color, 1.6)];

/**
 * The small triangle is measured from the bottom right corner, so it stays there at any box size.
 * For the box 96, 50, 208, 34 it starts at 289, 73 and its tip is at 293, 78.
 */
const dialogue = (box: Box, words: string) => [
  rect(box, BACKDROP, 5, { stroke: GREY }),
  text(...middle(box), words, WHITE, { size: 12 }),
  path(`M${box[0] + box[2] - 15} ${box[1] + box[3] - 11}h8l-4 5z`, ROSE),
];

/** A story's scene: its two characters before a backdrop. */
function storyScene(box: Box, sky: string, apart: number): Art {
  const [x] = middle(box);
  const [, y, , height] = box;
  // Just above the lower edge, so the feet stay inside the picture. Figures scale with the box: a
  // height of 90 gives a size of 72. apart has to stay below half the width, or they leave the
  // scene.
  const floor = y + height - 0.75;
  return [
    landscape(box, sky, { emptySky: true }),
    person(x - apart, floor, height * 0.8, HEROINE),
    person(x + apart, floor, height * 0.8, FRIEND),
  ];
}

/**
 * An offset of 146 from the middle at 200 puts the characters at 54 and 346, clear of the dialogue
 * between 96 and 304. The two buttons with their gap, 100 + 8 + 100, match the dialogue's width.
 */
export const learn = () =>
  frame(
    heading('INTERACTIVE STORYTELLING', ROSE),
    panel([8, 30, 384, 104]),
    storyScene([15, 37, 370, 90], DUSK, 146),
    dialogue([96, 50, 208, 34], '"What will you do?"'),
    button([96, 92, 100, 26], 'Run away', ROSE),
    button([204, 92, 100, 26], 'Help a friend', ROSE),
    caption('Choices let the reader become part of the story'),
  );

/**
 * The grey tail reaches to 200 while the dialogue box begins at 199. Drawing the box second covers
 * that overlap and closes the seam.
 */
export const see = () =>
  frame(
    heading('WATCH A VISUAL NOVEL', ROSE),
    panel([8, 30, 384, 104]),
    storyScene([15, 37, 176, 90], CYAN, 34),
    path('M200 54l-12 8 12 4z', GREY),
    dialogue([199, 38, 186, 40], 'Scene with dialogue...'),
    [85, 109].map(y => [rect([199, y, 186, 18], ROSE, 5), icon(playIcon, 211, y + 9, 8, BLACK)]),
    caption('Notice scenes, characters, and branching choices'),
  );

const node = (x: number, y: number, name: string, color: string) => [
  circle(x, y, 17, color),
  label(x, y, name, inkOn(color), 15),
];

/**
 * Both lines start at the centre of node 1 and end at the centres of A and B, 140, 108 and 260,
 * 108. The circles painted afterwards hide these ends.
 */
export const follow = () =>
  frame(
    heading('FOLLOW: CREATE A BRANCH', ROSE),
    line('M200 50 140 108M200 50l60 58', GREY, 2.5),
    node(200, 50, '1', ROSE),
    node(140, 108, 'A', GREEN),
    node(260, 108, 'B', CORAL),
    storyScene([10, 62, 104, 66], AMBER, 20),
    icon(heartIcon, 62, 48, 17, GREEN),
    landscape([286, 62, 104, 66], SLATE, { emptySky: true }),
    line(
      'M296 70l-3 8M312 84l-3 8M326 68l-3 8M344 82l-3 8M372 92l-3 8M382 70l-3 8M336 102l-3 8M304 104l-3 8',
      SILVER,
      1,
    ),
    icon(rainIcon, 338, 46, 24, BLUE),
    caption('One choice leads to two different endings'),
  );

export const interact = () =>
  quizCard({
    title: 'VISUAL NOVEL QUIZ',
    color: ROSE,
    symbol: bookIcon,
    question: 'What is a branching narrative?',
    answers: [
      ['Choices → paths', branchIcon],
      ['One ending', arrowIcon],
    ],
  });

const SCENE_LIST = ['1. Start', '2. Choice A', '3. Choice B'];

/**
 * The heroine stands at 65, the middle of a backdrop from 23 to 107. A corner radius of 9.5 is
 * half the choice buttons' height of 19, which rounds them into pills. In the list, index 0 alone
 * gets ROSE, marking the scene being edited; names and dots are matched by index, so three rows
 * need three of both.
 */
export const simulate = () =>
  frame(
    heading('VISUAL NOVEL MAKER', ROSE),
    panel([8, 30, 384, 122]),
    well([16, 38, 228, 106]),
    landscape([23, 45, 84, 92], DUSK, { emptySky: true }),
    person(65, 136, 68, HEROINE),
    text(115, 52, 'Scene 1', WHITE, { size: 12, bold: true, anchor: 'start' }),
    rect([115, 64, 122, 46], PANEL, 4, { stroke: STEEL }),
    text(122, 76, 'Dialogue text...', SILVER, { anchor: 'start' }),
    line('M123 90h96M123 100h60', STEEL, 3),
    columns([115, 118, 122, 19], 2, 6).map(box => [
      rect(box, ROSE, 9.5),
      icon(arrowIcon, ...middle(box), 11, BLACK),
    ]),
    well([252, 38, 132, 106]),
    label(318, 52, 'Scene List', WHITE, 12),
    rows([259, 64, 118, 73], 3, 5).map((box, index) => [
      listRow(box, SCENE_LIST[index], index ? undefined : ROSE),
      circle(273, middle(box)[1], 4, [ROSE, GREEN, CORAL][index]),
    ]),
  );

/**
 * Only the height varies; the card's left edge stays at 292 and its middle is y + 22. The lines in
 * practice depend on both.
 */
const ending = (y: number, name: string, color: string, symbol: Icon) => [
  rect([292, y, 100, 44], color, 7),
  icon(symbol, 316, y + 22, 28, tint(color, 0.7)),
  label(360, y + 22, name, inkOn(color), 13),
];

/**
 * The curves leave the choice panel at 244, 82 and end at 292, 53 and 292, 111, the left middles
 * of endings placed at 31 and 89.
 */
export const practice = () =>
  frame(
    heading('PRACTICE: SHORT VN', stepColor('practice')),
    line('M118 82h40M244 82c26 0 22-29 48-29M244 82c26 0 22 29 48 29', GREY, 2.5),
    panel([9, 40, 112, 84], STEEL),
    storyScene([16, 47, 98, 54], DUSK, 20),
    label(65, 112, 'Scene 1'),
    panel([158, 50, 86, 64], ROSE),
    icon(branchIcon, 201, 73, 28, ROSE),
    label(201, 101, 'Choice'),
    ending(31, 'Good', GREEN, happyIcon),
    ending(89, 'Bad', CORAL, sadIcon),
    caption('3 scenes, 1 choice, 2 endings'),
  );

/**
 * Uses the position of its box but not the size, so the map keeps its extent of about 108 by 54.
 * The connecting lines run between box centres, within a unit, and are painted first so the boxes
 * cover them.
 */
const storyMap = ([x, y]: Box) =>
  at(
    x,
    y,
    1,
    line('M14 28h40M54 28 96 10M54 28l42 18', GREY, 1.5),
    rect([2, 19, 24, 18], ROSE, 3),
    rect([42, 19, 24, 18], BLUE, 3),
    rect([84, 2, 24, 18], GREEN, 3),
    rect([84, 36, 24, 18], CORAL, 3),
    line('M7 25h14M7 31h9M47 25h14M47 31h9M89 8h14M89 14h9M89 42h14M89 48h9', BACKDROP, 1.5),
  );

/**
 * The speech icon follows the middle of the box, so it stays between the two characters, who stand
 * 48 to either side.
 */
export const create = () =>
  createPair({
    title: 'CREATE YOUR VISUAL NOVEL',
    color: ROSE,
    footnote: 'Write, branch, and share your interactive story',
    cards: [
      ['My Story', box => [storyScene(box, DUSK, 48), icon(speechIcon, ...middle(box), 30)]],
      ['Twine', storyMap],
    ],
  });

export const assess = () =>
  rubricRow('RUBRIC: VISUAL NOVEL', ROSE, [
    ['Story', 20, bookIcon],
    ['Choices', 20, speechIcon],
    ['Branches', 15, branchIcon],
    ['Chars', 15, peopleIcon],
  ]);

export const reflect = () =>
  lamp('How do choices change storytelling?', ROSE, [bookIcon, speechIcon, branchIcon, peopleIcon]);
