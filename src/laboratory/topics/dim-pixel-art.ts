/*
 * Presents a topic on drawing and animating a small game sprite, as nine exported steps of plain
 * data that lead from terms and a guided exercise, through a drawing studio, to a scored piece of
 * work. Helpers from './shared' assemble the content once, at load, with plain strings between
 * their results. What ties the steps together is a set of repeated facts: a 16 × 16 canvas, light
 * from the top left, three to six colors, four to eight frames. Each is stated in more than one
 * step, so a change to one has to be carried through the others.
 */
import {
  ask,
  checklist,
  checkpoint,
  fillBlank,
  HOW_TO_HAND_IN,
  HOW_TO_KEEP_A_LINK,
  heading,
  type Lesson,
  list,
  picture,
  questions,
  quiz,
  ratingBands,
  reflectStep,
  rubric,
  tip,
  trueFalse,
  upload,
  vocabulary,
  warning,
} from './shared';

/**
 * Used by both `learn` and `see`, and `see` goes on to explain it frame by frame. A new picture
 * would mean rewriting that list as well, where white is the highlight, gold the base, orange the
 * shadow, and the bounce takes exactly four frames.
 */
const spritePicture = picture(
  'pixelart',
  'A mango on a grid of 16 × 16 pixels, shaded with a highlight, a base color and a shadow. Below it, four frames make it bounce.',
);

/**
 * The length of a loop is its frames divided by its FPS: 4 frames at 4 FPS last one second, and at
 * 8 FPS half a second. The 256 pixels are 16 × 16, so a different first canvas changes both
 * numbers. Vocabulary rows hold word, meaning and example in that order, whether written on one
 * line or several. The base, highlight and shadow of the tip are what `follow` applies to a coin.
 */
export const learn: Lesson = {
  title: 'Pictures Made of Squares',
  description: 'Learn how a few colored squares become a character that moves.',
  estimatedTime: '15 min',
  content: [
    heading('What Is Pixel Art?'),
    'Every picture on a screen is made of tiny squares called pixels. In pixel art you place them one at a time, and you let them show. It is like cross-stitch, or the pattern of a woven banig: small blocks of color that become a picture when you step back. The grid that you draw on is the canvas. A good first canvas is 16 × 16. That is only 256 pixels, so each one matters. Moving a single pixel can turn a smile into a frown.',
    spritePicture,
    heading('Sprites and How They Move'),
    'A sprite is one small picture in a game, such as a hero, a coin or an enemy. To animate it, you copy it and change the copy a little. Each of these drawings is a frame. The game shows the frames in turn and then starts again, which is called a loop. The speed is counted in frames per second, or FPS. Four frames at 4 FPS make a loop of one second. At 8 FPS the same loop is twice as fast.',
    heading('Why Games Use Pixel Art'),
    list(
      'It is small. Early game machines had little memory, and today small files still load quickly on weak signals.',
      'It is clear. A simple shape can be recognized at once, even in a fast game.',
      'It is quick to animate. Moving two pixels can make a character take a step.',
      'It holds together. A few shared colors make all the sprites look like parts of one world.',
      'It is open to everyone. You can plan a sprite with graphing paper and three crayons.',
    ),
    heading('Words Pixel Artists Use'),
    vocabulary(
      [
        'Pixel',
        'One square of one color: the smallest part of a digital picture.',
        'Each eye of my cat is a single pixel.',
      ],
      ['Sprite', 'A small picture of one character or object in a game.', 'I drew a sprite of a carabao.'],
      [
        'Sprite sheet',
        'One picture that holds all the frames of a sprite, side by side.',
        'My sprite sheet shows four poses of a walk.',
      ],
      ['Frame', 'One drawing in an animation.', 'In the second frame, the wings are up.'],
      [
        'Palette',
        'The set of colors that you choose for a picture.',
        'My palette has only four colors: gold, orange, white and green.',
      ],
    ),
    tip(
      'Three colors make a flat shape look round. Fill it with a base color. Add a lighter highlight on the side that faces the light, and a darker shadow on the opposite side.',
    ),
  ],
};

/**
 * The mango sits at heights 0, 1, 2 and 1, then returns to 0, so no change is larger than one
 * pixel, even from frame 4 back to frame 1. Without frame 4 it would drop from 2 to 0 at once,
 * which answers the third question. The empty rows matter because frame 3 needs two free rows
 * above the shape. For the first question, light from the top right puts the shadow at the bottom
 * left.
 */
export const see: Lesson = {
  title: 'Watch a Mango Come Alive',
  description: 'Follow one sprite from an empty grid to a bouncing loop.',
  estimatedTime: '10 min',
  content: [
    spritePicture,
    heading('How Jopay Made the Mango in the Picture'),
    list(
      'A small canvas. She takes 16 × 16 and draws only the shape, in one color. If it does not look like a mango now, details will not save it. She leaves empty rows, so that it has room to move.',
      'A limited palette. She uses gold for the fruit, white and orange to shade it, and green for the leaf. More colors would only look like dirt at this size.',
      'Simple shading. Her light comes from the top left. A few white pixels go there, and a band of orange runs along the bottom right.',
      'Small changes. In frame 2 the mango is one pixel higher. In frame 3 it is two pixels higher. Its shape and colors stay the same.',
      'A smooth loop. In frame 4 it is one pixel high again. From there it is only one pixel back to frame 1, so the bounce never jerks.',
    ),
    questions(
      'Where would the shadow go if the light came from the top right?',
      'Why does Jopay copy each frame instead of drawing it again?',
      'What would you see if she left out frame 4?',
      'Which food or animal could you recognize from its shape alone?',
    ),
  ],
};

/**
 * The order of painting matters. The green marks are covered first so that the coin has one base
 * color, and the white and orange go on top; filling in the base last could hide them. The light
 * comes from the top left, as on the mango in `see`. The fallback advice in `checkpoint` shrinks
 * the task to a square with two extra pixels but still ends with the three colors that its
 * question asks for.
 */
export const follow: Lesson = {
  title: 'Shade a Coin',
  description: 'Read the steps here, try them in the SIMULATE step, then come back.',
  estimatedTime: '15 min',
  content: [
    heading('From Flat to Shiny'),
    'Go to SIMULATE and choose "Coin" under "Templates", below the "Preview". A template is a ready-made drawing to start from. Choose the brush and the pale gold color, and paint over the four green marks. Now the coin has one base color inside its black rim. Imagine a lamp at the top left. Choose white, and paint three or four pixels just inside the rim on that side. That is the highlight. Choose orange, and paint a curved line just inside the rim at the bottom right. That is the shadow. Look at the small "Preview", press "Save Project" and come back here.',
    checkpoint(
      'Does your object have at least three colors: a base, a highlight and a shadow?',
      'Your flat circle now looks like metal. Go on to the next step.',
      'Start with a plain gold square. Add one white pixel at its top left and one orange pixel at its bottom right. Then add more, one pixel at a time.',
    ),
    tip(
      'Did your finger hit the wrong square? Paint over it with the old color, or use the eraser to empty it. Judge your work in the preview, because players see the sprite small.',
    ),
  ],
};

/**
 * The correct choice is given by a zero-based index, so 1 means the second choice. In the palette
 * question the answer is index 2, 'Both of the answers above', which makes sense only while the
 * two true reasons stand before it. Those choices cannot be shuffled without rewording. The second
 * true-or-false statement is the rule that the bounce in `see` demonstrates.
 */
export const interact: Lesson = {
  title: 'Think in Pixels',
  description: 'Check what you know about sprites, palettes and frames.',
  estimatedTime: '10 min',
  content: [
    heading('Test Your Pixel Knowledge'),
    quiz(
      ask(
        'What is a sprite?',
        [
          'The speed of an animation',
          'A small picture in a game',
          'A tool that fills an area',
          'One square of one color',
        ],
        1,
        'A sprite is the picture of one character or object, made of many pixels.',
      ),
      ask(
        'Why do pixel artists use only a few colors?',
        [
          'It keeps small shapes clear',
          'It makes sprites look like one world',
          'Both of the answers above',
          'It makes the frames play faster',
        ],
        2,
        'A limited palette keeps each sprite clear and ties all the sprites together.',
      ),
      ask(
        'What is the best way to make the next frame?',
        [
          'Draw it again from memory',
          'Copy the frame and change a little',
          'Copy the frame and change nothing',
          'Use a new palette for each frame',
        ],
        1,
        'A copy keeps the sprite the same, and a small change makes it move.',
      ),
      ask(
        'Which canvas is a good size for a first sprite?',
        ['2 × 2', '16 × 16', '500 × 500', '1920 × 1080'],
        1,
        'It has room for a clear shape, but few enough pixels to place by hand.',
      ),
    ),
    trueFalse(
      [
        'If the light comes from the top left, the shadow goes on the top left.',
        false,
        'The highlight faces the light. The shadow goes on the opposite side, at the bottom right.',
      ],
      [
        'In a smooth loop, the last frame is only a small change away from the first.',
        true,
        'The first frame follows the last, so a big difference would look like a jerk.',
      ],
    ),
    fillBlank(
      ['The set of colors that you choose for a picture is its ___.', 'palette'],
      ['One square of one color, the smallest part of a digital picture, is a ___.', 'pixel'],
    ),
  ],
};

/**
 * Filling comes before "Copy" so that frame 2 inherits the red and differs only at its edge. With
 * two frames, 2 FPS gives one beat per second and 8 FPS gives four. For a new sprite, the extra
 * frames are removed before "Clear Frame", because clearing one frame would leave hearts in the
 * others. A template replaces the frames with no undo, so work worth keeping needs "Save Project"
 * first.
 */
export const simulate: Lesson = {
  title: 'Explore the Pixel Art Studio',
  description: 'Draw on the grid, add frames and preview your first animation.',
  estimatedTime: '25 min',
  simulation: 'pixel-art-studio',
  content: [
    heading('Make a Heart Beat'),
    'The brush colors one pixel, the eraser empties one, and the bucket fills a joined area of one color. Choose the "Heart" template and fill it with red. Press "Copy" to get frame 2. Choose the eraser and remove the pixels along the edge of that frame, so that the heart is a little smaller. Press "Play", and try "FPS" at 2 and at 8. Which heart is resting, and which has just run a race? To draw your own sprite, press "- Frame" until one frame is left, then "Clear Frame".',
    tip(
      'Press "Stop" before you draw, or your pixels will land on different frames. Drag slowly, because a fast finger skips squares. Close every gap in an outline before you use the bucket, because the color leaks out through the smallest opening.',
    ),
    warning(
      'Choosing a template replaces all your frames, and there is no undo. "Save Project" keeps one project in this browser and replaces the one before. "Export PNG" saves only the frame that is showing.',
    ),
  ],
};

/**
 * In the walk, frames 2 and 4 are both "both feet down", so each lifted foot lands before the
 * other rises, and frame 4 leads back to frame 1. In the idle loop, frame 4 differs from frame 1
 * only in the closed eyes. Shading comes before copying in the checklist so that the later frames
 * carry it over. Four frames also meet the minimum that `create` sets.
 */
export const practice: Lesson = {
  title: 'Animate Four Frames',
  description: 'Make a character walk or breathe, by yourself.',
  estimatedTime: '20 min',
  content: [
    heading('A Walk or an Idle Loop'),
    `In SIMULATE, draw a character, an enemy or an object. For a walk, make four frames: left foot up, both feet down, right foot up, both feet down. An idle loop shows a character who is waiting. Its frames can be: standing tall, head one pixel lower, head lower with closed eyes, standing tall with closed eyes. Take a screenshot when you finish. ${HOW_TO_KEEP_A_LINK}`,
    checklist(
      'I drew a clear shape on the 16 × 16 grid, with room around it.',
      'I used three to six colors.',
      'I added a highlight and a shadow.',
      'I copied frame 1 and changed a few pixels for frame 2.',
      'I made frames 3 and 4 in the same way.',
      'I played the loop and removed any stray pixels.',
      'I tried two speeds and kept the better one.',
      'I pressed "Save Project" and took a screenshot.',
    ),
    upload('Link to a screenshot or the frames of your practice animation', 'image/*,text/plain'),
  ],
};

/**
 * Frame 1 is finished before copying because a mistake in it would be repeated in up to seven more
 * frames. "Export PNG" writes one frame at a time, so an eight-frame loop becomes eight files; the
 * numbers keep their order, and the folder turns them into one link to hand in. The closing string
 * says "the five", so it has to match the number of tools listed above.
 */
export const create: Lesson = {
  title: 'Create Your Game Sprite',
  description: 'Design your own sprite and animate it in four to eight frames.',
  estimatedTime: '30 min',
  content: [
    heading('Your Task'),
    `Invent a game and draw one sprite for it, such as a taho vendor, a tikbalang or a flying fish. Give it one feature that shows who it is, such as a salakot or a long tail. Use three to six colors, with a highlight and a shadow. Finish frame 1 before you copy it. Then make a loop of 4 to 8 frames that clearly walks, jumps or breathes. Add two sentences: what is your game, and why did you choose this movement and these colors? ${HOW_TO_HAND_IN}`,
    heading('Other Tools, If You Want Them'),
    list(
      'Piskel: a free sprite editor in the browser, best on a computer. It exports GIFs and sprite sheets.',
      'Pixilart: a drawing site with frames. It also has a public gallery, so ask an adult first.',
      'Aseprite: a program that many game artists use. It costs money, and you do not need it.',
      'Lospec: a site with many ready-made palettes to study.',
      'Canva: a design tool that can lay your frames side by side as a sprite sheet.',
    ),
    tip(
      'Export PNG or GIF files, which keep pixels sharp. In our studio, choose each frame in turn and press "Export PNG". Number the files, put them in one folder and share the link of that folder.',
    ),
    upload('Link to your finished sprite frames or sprite sheet', 'image/*,text/plain'),
    'Our studio is enough for full points. If you used no other tool, add one sentence that says which of the five you would try next, and why.',
  ],
};

/**
 * The weights 20 + 25 + 15 + 15 + 15 + 10 make the 100 that `ratingBands` receives, with animation
 * counting most. The limits of 4 to 8 frames and three to six colors repeat the task in `create`;
 * if they differed, a learner could follow the task and still lose points. The question about
 * light in every frame catches shading that shifted while copies were being edited.
 */
export const assess: Lesson = {
  title: 'Is It Ready for a Game?',
  description: 'Watch your loop ten times in the small preview, then score it.',
  estimatedTime: '10 min',
  content: [
    heading('Score Your Sprite'),
    rubric(
      ['Pixel art: a clear shape with no stray pixels', 20],
      ['Animation: 4 to 8 frames that loop smoothly and show one movement', 25],
      ['Creativity: my own design, with one special feature', 15],
      ['Game theme: the sprite fits the game that I described', 15],
      ['Color: three to six colors, with a highlight and a shadow', 15],
      ['Reflection: I explained my movement and my colors', 10],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Can a friend name my sprite without a hint?',
      'Can they tell what it is doing?',
      'Does the light come from the same side in every frame?',
      'Is there a jerk between the last frame and the first?',
      'Could I remove a color and lose nothing?',
    ),
  ],
};

/**
 * The questions form the first argument, and the options object after it can be left out: the
 * chiptune topic calls the same helper with its questions alone. The option `shortTip` therefore
 * applies to this topic's step and does not affect the other one.
 */
export const reflect = reflectStep(
  [
    'What did you have to leave out to fit your idea into so few pixels?',
    'Which one or two pixels made the biggest difference?',
    'Which frame was the hardest, and how did you fix it?',
    'How is pixel art like weaving, embroidery or another craft in your community?',
    'Which movement would you give your sprite next, and what would its frames show?',
  ],
  { shortTip: true },
);
