/*
 * Holds a stop-motion course as plain data, leading from the idea of a frame to a finished and
 * scored ten-second film. Helpers from './shared' build the content blocks when the module loads,
 * and the exported constants are the resulting lessons. Nearly all the arithmetic rests on one
 * rate, 12 frames per second: it sets the frame counts in the examples, storyboard, on-screen
 * practice, shooting goals and quiz answers. Those numbers are typed into the text and not
 * computed, so another rate would mean recalculating them by hand in every lesson that uses them.
 * A picture and a set of basic questions are declared first, because two lessons each embed them.
 */
import {
  ask,
  checklist,
  checkpoint,
  fillBlank,
  flashcards,
  HOW_TO_HAND_IN,
  HOW_TO_KEEP_A_LINK,
  HOW_TO_SCORE,
  heading,
  type Lesson,
  list,
  matching,
  picture,
  questions,
  quiz,
  ratingBands,
  reflectStep,
  rubric,
  tip,
  upload,
  VIEWING_TIPS,
  vocabulary,
  warning,
} from './shared';

/**
 * Opens the see lesson and closes the teaching part of learn, so both show the same drawing with
 * the same description. As a const it must be declared above them, since their arrays read it
 * while the module loads. The description also carries the spacing rule, small gaps look slow and
 * big gaps look fast. That is the rule the vocabulary and the toy jeepney questions depend on, so
 * the wording should stay in step with them.
 */
const stationPicture = picture(
  'stopmotion',
  'A shooting station with a lamp, a fixed phone and a taped set. Below it, spacing: small gaps between frames look slow, and big gaps look fast.',
);

/**
 * An array and not three constants, because learn and interact both want the whole set; each
 * spreads it into quiz, which takes its questions as separate arguments. The answer index counts
 * from zero, so 2 selects '120' in the first question. The wrong numbers there come from likely
 * slips: 22 is 10 + 12, and 240 is 10 × 24, the cinema rate. A question added here appears in both
 * lessons, ahead of the extra ones in interact.
 */
const basics = [
  ask(
    'How many photos do you need for 10 seconds at 12 frames per second?',
    ['22', '60', '120', '240'],
    2,
    'Photos = seconds × 12, and 10 × 12 is 120.',
  ),
  ask(
    'What must stay in exactly the same place while you shoot?',
    ['The character', 'The camera', 'Your hands', 'The moving ball'],
    1,
    'If the camera moves, the whole picture shakes.',
  ),
  ask(
    'What does onion skinning show you?',
    [
      'The number of frames still needed',
      'A faint copy of the last frame',
      'The brightest part of the set',
      'A list of sounds for the scene',
    ],
    1,
    'The faint copy lets you see how far you have moved the object.',
  ),
];

/**
 * Everything later relies on the rule given here, photos = seconds × 12, and on its reverse, such
 * as 48 ÷ 12 = 4 seconds. The vocabulary examples follow it: the turtle's 48 frames last four
 * seconds and the mouse's 12 last one. Timing and spacing are kept apart on purpose in the
 * entries, since one counts frames and the other measures distance. At half a centimeter per frame
 * an object covers 6 centimeters in a second, and at three it covers 36. The headings "Five Kinds"
 * and "Six Ideas" must match the entries below them.
 */
export const learn: Lesson = {
  title: 'How Still Things Come Alive',
  description: 'Learn how photos become movement, and how to make that movement believable.',
  estimatedTime: '25 min',
  content: [
    heading('What Is Stop Motion?'),
    'Put a coin on a table and take a photo. Move it a little and take another. Do this many times, then play the photos quickly. The coin seems to slide by itself! That is stop motion. Nothing moves in any one photo. Your brain joins the small changes into one movement.',
    'Wallace & Gromit and Shaun the Sheep are made this way, with figures of modeling clay. The film Coraline uses puppets. Our own stories suit it just as well. Picture "Si Pagong at si Matsing" made by a Grade 8 class: a turtle cut from a carton, a monkey with paper arms, and a banana plant that grows by one leaf in every photo.',
    heading('Five Kinds of Stop Motion'),
    list(
      'Object animation moves everyday things, such as slippers, bottle caps or shells. It is the easiest to start with.',
      'Clay animation, or claymation, uses soft figures that you can bend and flatten.',
      'Cut-out animation moves flat paper shapes, with the camera looking down on them.',
      'Puppet animation uses dolls with wire or joints inside, so that they hold a pose.',
      'Pixilation uses real people. Take a photo after each small step, always in the same pose, and a friend seems to glide.',
    ),
    heading('Frames and Frame Rate'),
    'Each photo is called a frame. The frame rate is the number of frames shown in one second, written as fps, for "frames per second". Cinema films usually use 24 fps. We use 12 fps. It is smooth enough, and it needs only half as many photos.',
    'One rule tells you how much work is ahead: photos = seconds × 12. A 3-second hop needs 3 × 12 = 36 photos. Five seconds need 60, and ten seconds need 120. It also works backward. If you have 48 photos, 48 ÷ 12 gives 4 seconds of animation.',
    heading('Six Ideas That Animators Use'),
    vocabulary(
      [
        'Timing',
        'How many frames an action takes. More frames make it last longer.',
        'A turtle crosses in 48 frames. A mouse needs only 12.',
      ],
      [
        'Spacing',
        'How far an object moves between two frames. Small gaps look slow, and big gaps look fast.',
        'Half a centimeter in each frame is a crawl. Three centimeters is a dash.',
      ],
      [
        'Ease in and out',
        'Starting and stopping gently, with small gaps at both ends of a move.',
        'A toy jeepney moves 1, 2, 3, 3, 2 and then 1 centimeter.',
      ],
      [
        'Squash and stretch',
        'Flattening a soft thing when it lands, and making it longer when it flies.',
        'A clay ball is flat as a pancake for one frame as it hits the floor.',
      ],
      [
        'Anticipation',
        'A small move the opposite way that prepares the viewer for a big move.',
        'A player bends down before she jumps in luksong tinik.',
      ],
      [
        'Onion skinning',
        'Showing a faint copy of the last frame over the camera picture.',
        'With onion skinning I can see that the coin has moved one finger width.',
      ],
    ),
    tip(
      'The golden rule: the camera never moves. If it shifts even a little between photos, the whole world seems to shake, and nobody will notice your character.',
    ),
    stationPicture,
    heading('Check Yourself'),
    quiz(...basics),
  ],
};

/**
 * One hop carries several ideas from learn at once: the crouch is anticipation, the long flight
 * and flat landing are squash and stretch, and the still start works as a hold. The phases must
 * keep adding up, because the list repeats the sum: 6 + 4 + 8 + 2 + 4 = 24 frames, and 24 ÷ 12 = 2
 * seconds, the figure in the title. The 8 frames in the air last two thirds of a second. Flicker
 * is explained here before follow and assess use the word.
 */
export const see: Lesson = {
  title: 'Two Seconds, Frame by Frame',
  description: 'Slow down one clay hop, and see what the animator did in each frame.',
  estimatedTime: '10 min',
  content: [
    stationPicture,
    'Tala animates a clay frog that hops over a pencil. For 6 frames it sits and looks. For 4 frames it crouches. For 8 frames it flies, long and thin. For 2 frames it lands, flat and wide. For the last 4 it sits up and smiles. Here are five things to notice in her hop, and in any stop motion that you watch.',
    list(
      'The frame count. 6 + 4 + 8 + 2 + 4 makes 24 frames, so the hop lasts 2 seconds. One blink of your eyes can hide two or three photos.',
      'The smoothness. In the air, the frog moves about one finger width in each frame. It rests on a wire hidden behind its body. One much bigger gap would look like a jerk.',
      'The face. Tala swaps a tiny paper mouth: a line for worry, a circle for effort, a curve for joy. Three mouths are enough to tell a story.',
      'The background. The pencil and the paper grass are taped down. Because they keep still, our eyes go straight to the frog.',
      'The light. The shadow of the pencil is the same in all 24 frames. If the light changed between photos, the picture would blink bright and dark. That fault is called flicker.',
    ),
    ...VIEWING_TIPS,
  ],
};

/**
 * The steps go in this order because each one depends on the last: the camera is framed on a
 * finished set, the lamp is placed around both, and the app's 12 fps must be chosen before seconds
 * can be turned into frames. The sample storyboard gives 36 + 60 + 24 = 120 frames for 3 + 5 + 2 =
 * 10 seconds, the length that create asks for. The closing checkpoint tests the station with two
 * untouched photos. A shift points to the stand, and a change in brightness points to the light or
 * the exposure.
 */
export const follow: Lesson = {
  title: 'Build Your Shooting Station',
  description: 'Fix the camera, set the light and plan ten seconds of action.',
  estimatedTime: '20 min',
  content: [
    heading('Step 1: Choose a Simple Subject'),
    'Choose one character that stays where you put it: an eraser, a stone with paper eyes or a lump of clay. Then make the set, the small stage where it acts. Bend a sheet of cardboard so that it is both floor and wall, and tape it to the table.',
    tip(
      'Does your character roll or fall over? Press a little clay or a loop of tape under it. A thing with no legs is easier than a doll, because it can simply slide and hop.',
    ),
    heading('Step 2: Fix the Camera'),
    warning(
      'Never hold the phone in your hand while you shoot. No hand can keep still for 120 photos, and a shaking picture is very hard to repair.',
    ),
    list(
      'Put the phone sideways on a tripod. If you have none, cut two slots in the rim of a paper cup and stand the phone in them.',
      'Tape the stand to the table, and mark its place with a pencil.',
      'Check that the set fills the screen, with room for the whole action.',
      'Lock the focus, which is what looks sharp, and the exposure, which is how bright the picture is. On many phones you press and hold on the subject.',
      'Tap the shutter, the photo button, very lightly. A two-second timer is even better, because the phone has time to settle.',
    ),
    heading('Step 3: Light It with a Lamp'),
    'Window light changes whenever a cloud passes. You hardly notice it, but the camera does, and your film will flicker. A lamp gives the same light in the first photo and in the last.',
    list(
      'Close the curtains, or work away from the window.',
      'Put an LED lamp or a fully charged flashlight at one side, a little above the set. Never use a candle.',
      'Stand a sheet of white paper on the other side. It bounces light into the shadows.',
      'Sit in the same place for each photo, so that your own shadow stays off the set.',
    ),
    heading('Step 4: Get the App'),
    'Ask a parent or your teacher, then install Stop Motion Studio. Its free tools are enough, so skip anything that asks for payment. Start a new movie, set its speed to 12 fps and turn on onion skinning. If you cannot install it, take ordinary photos. Later, put them in a video editor and make each one as short as it allows.',
    heading('Step 5: Plan Ten Seconds'),
    'Draw three boxes for the start, the middle and the end. This is a storyboard. Under each box, write its seconds and frames. For example: an eraser slides in and sees a scribble (3 seconds, 36 frames). It backs up, charges and rubs the scribble out (5 seconds, 60 frames). It spins with joy (2 seconds, 24 frames). That makes 120 frames.',
    checkpoint(
      'Take two photos without touching the set. Do they look exactly the same?',
      "That's a steady station! Leave everything taped down, and keep your storyboard beside it.",
      'If the picture shifts, add tape to the stand and use the timer. If the brightness changes, close the curtains and lock the exposure again.',
    ),
  ],
};

/**
 * Starts with the questions already met in learn, then adds two that ask for reasons. The right
 * answers of these two sit at different positions, 0 and 1, so check the index whenever the
 * options move. Each matching tuple holds an idea and its own meaning; the pairs are written
 * already matched. The first blank expects the text '60', from 5 × 12, which is why the sentence
 * asks for digits. The hint "two words, ending in -ing" narrows the next answer to one form of the
 * term.
 */
export const interact: Lesson = {
  title: 'Think in Frames',
  description: 'Count frames and match the ideas that make movement believable.',
  estimatedTime: '15 min',
  content: [
    heading('Choose the Best Answer'),
    quiz(
      ...basics,
      ask(
        'Why is a lamp better than a window for stop motion?',
        [
          'Its light stays the same',
          'Its light is always brighter',
          'It makes the frames play faster',
          'It keeps the camera from moving',
        ],
        0,
        'Daylight changes between photos, and that makes the film flicker.',
      ),
      ask(
        'How do you make a toy jeepney look faster?',
        [
          'Move it less between frames',
          'Move it farther between frames',
          'Take each photo more quickly',
          'Put the lamp closer to it',
        ],
        1,
        'Big gaps look fast. How quickly you take the photos makes no difference.',
      ),
    ),
    heading('Match Each Idea with Its Meaning'),
    matching(
      ['Timing', 'How many frames it takes'],
      ['Spacing', 'How far it moves per frame'],
      ['Ease in and out', 'A gentle start and stop'],
      ['Squash and stretch', 'Flat on landing, long in flight'],
      ['Anticipation', 'A small move before a big one'],
    ),
    heading('Fill in the Blank'),
    fillBlank(
      ['At 12 fps, five seconds of animation need ___ frames (write digits).', '60'],
      ['Showing a faint copy of the last frame is called ___ (two words, ending in -ing).', 'onion skinning'],
      ['A frog crouches before it hops. Animators call this preparing move ___.', 'anticipation'],
    ),
    heading('Say the Meaning, Then Flip the Card'),
    flashcards(
      ['Frame', 'One photo of an animation.'],
      ['Frame rate', 'How many frames are shown in one second. We use 12.'],
      ['Flicker', 'A picture that blinks bright and dark, because the light changed between photos.'],
      ['Storyboard', 'A row of simple drawings that plans the start, the middle and the end.'],
      ['Pixilation', 'Stop motion with real people as the puppets.'],
    ),
  ],
};

/**
 * The suggested plan fills the target exactly: 12 + 6 + 8 + 10 = 36 frames, which the counter is
 * said to show as 3.0s at 12 fps. Its 6 still frames are the half-second hold that the tip
 * describes. The tasks need their order: a first frame must be captured before the figure moves,
 * or there is no earlier pose for "Onion Skin" to show and nothing to compare in the strip. The
 * quoted labels refer to controls of the stage chosen by the simulation key, so they have to
 * change when those controls do.
 */
export const simulate: Lesson = {
  title: 'Animate on the Screen',
  description: 'Move a figure, capture 36 frames and watch it come alive.',
  estimatedTime: '25 min',
  simulation: 'stop-motion',
  content: [
    heading('Three Seconds of Action'),
    'On the stage above, the camera and the light cannot move, so you can think only about spacing. Move the figure with the arrow buttons, or drag it for smaller steps. Try this plan: 12 frames walking right, 6 frames standing still, 8 frames jumping up and down, and 10 frames walking on. "Delete Last" removes a bad frame. This studio is for practice; it makes no video file.',
    tip(
      'To make the figure wait, capture several frames without moving it. Animators call this a hold. Six equal frames make half a second, just enough to show that a character is thinking.',
    ),
    heading('Your Seven Tasks'),
    checklist(
      'Place the figure near the left edge of the stage.',
      'Press "Capture Frame" for the first pose.',
      'Press the right arrow once, to move the figure a little.',
      'Capture again, and find both frames in the strip.',
      'Check "Onion Skin", move the figure and compare it with its faint copy.',
      'Go on until the counter shows at least 36 frames, or 3.0s.',
      'Press "Play", and find the fastest and the slowest moment.',
    ),
  ],
};

/**
 * Sixty frames is a first goal, half of the 120 that the finished film needs, so the text urges
 * learners to continue while the set still stands. Playing back after every 12 frames means after
 * each second of film; a bumped camera then costs at most about a second of reshooting. The 6
 * still frames at the start give the viewer half a second to look before anything moves. The
 * upload pattern names images and video because a screenshot of the timeline counts as proof just
 * as a first export does.
 */
export const practice: Lesson = {
  title: 'Shoot Your Frames',
  description: 'Follow your storyboard and shoot at least five seconds of real animation.',
  estimatedTime: '40 min',
  content: [
    heading('Move, Hands Out, Click'),
    'Work in a rhythm: move the character, take your hands out, check the faint copy, then click. One finger width is a good normal step. Your first goal is 60 frames, which is five seconds. Your finished film needs 120, so go on while the set is still in place. It is hard to build the same set twice.',
    checklist(
      'My phone is charged and has free space.',
      'The stand and the set are taped down.',
      'The lamp is on, and the window light is blocked.',
      'Focus and exposure are locked.',
      'The app is set to 12 fps, with onion skinning on.',
      'I began with 6 frames in which nothing moves.',
      'I moved the character about one finger width in each frame.',
      'I used smaller steps where a move starts and stops.',
      'I put a small opposite move before the biggest action.',
      'I kept my hands and my shadow out of the photos.',
      'I played the film back after every 12 frames.',
      'I have at least 60 frames.',
    ),
    heading('Keep Proof of Your Shoot'),
    `Take a screenshot of the timeline, the row of frames in your app, or export a first version of the film. ${HOW_TO_KEEP_A_LINK}`,
    upload('Link to a screenshot of your timeline or a first export', 'image/*,video/*'),
    tip(
      'Did your character fall over? Do not start again. Move it until it covers its faint copy exactly, and go on from there.',
    ),
  ],
};

/**
 * Editing changes the length, so the frame count has to be watched. Deleting 6 bad frames from 120
 * leaves 114, or 9.5 seconds, while copying one frame 6 times adds half a second. Sounds come last
 * for the same reason: a frame removed or copied after a sound is placed would shift the picture
 * away from it. The upload pattern names video only, unlike the one in practice, which fits the
 * tip: a GIF is an image type and carries no sound.
 */
export const create: Lesson = {
  title: 'Finish Your Ten-Second Film',
  description: 'Remove bad frames, add sound and export your animation.',
  estimatedTime: '20 min',
  content: [
    heading('Your Task'),
    'Shoot any frames that your storyboard still needs. Then step through the film one frame at a time, and delete each frame with a hand or a blur in it. If a moment passes too quickly, copy its frame a few times to make a hold. Now record your own sounds in the app or in a video editor. Rub paper for a slide, tap a box for a landing, or say "boing". Start each sound on the frame where its action happens.',
    heading('What Your Film Must Have'),
    checklist(
      'Your own small story, with a start, a middle and an end',
      'About 120 frames at 12 fps, which is about 10 seconds',
      'Small, even steps, with no hands or blurred frames',
      'The same light and the same camera position from start to end',
      'One gentle start or stop, and one move with anticipation',
      'At least two sound effects of your own; quiet music of your own is optional',
      'One exported MP4 video that plays with its sound',
    ),
    heading('Hand It In'),
    upload('Link to your finished stop-motion animation', 'video/*'),
    tip(`Export a movie, not a GIF, because a GIF has no sound. ${HOW_TO_HAND_IN}`),
  ],
};

/**
 * The first question uses the frame rule backward, 84 ÷ 12 = 7, and its index 2 picks '7 seconds'
 * from the four options. In the jeepney question, smaller gaps or extra equal frames would both
 * make the toy slower, so only bigger gaps fit. The last one shows ease as numbers: 1, 2, 3, 2, 1
 * has its small gaps at both ends, while 3, 2, 1, 2, 3 has them in the middle. The rubric weights
 * 25 + 20 + 20 + 15 + 10 + 10 reach the 100 given to ratingBands, so they must be changed
 * together.
 */
export const assess: Lesson = {
  title: 'Does It Seem Alive?',
  description: 'Answer five questions, then score your film.',
  estimatedTime: '10 min',
  content: [
    heading('Knowledge Test'),
    quiz(
      ask(
        'You have 84 frames. How long is your film at 12 fps?',
        ['4 seconds', '6 seconds', '7 seconds', '12 seconds'],
        2,
        'Divide the frames by 12: 84 ÷ 12 is 7.',
      ),
      ask(
        'A clay ball is flat when it lands and long when it flies. Which idea is this?',
        ['Ease in and out', 'Squash and stretch', 'Onion skinning', 'Cut-out animation'],
        1,
        'Changing the shape shows that the ball is soft and has weight.',
      ),
      ask(
        'Why do animators close the curtains and use a lamp?',
        [
          'To keep the light the same',
          'To need fewer photos in all',
          'To make the frames play faster',
          'To keep the camera from moving',
        ],
        0,
        'The same light in every photo prevents flicker.',
      ),
      ask(
        'Your toy jeepney looks too slow. What do you change when you shoot it again?',
        [
          'Make the gaps smaller',
          'Make the gaps bigger',
          'Press the shutter faster',
          'Add more equal frames',
        ],
        1,
        'The farther it moves between frames, the faster it looks.',
      ),
      ask(
        'Which steps, in centimeters, show ease in and out?',
        ['1, 2, 3, 2, 1', '3, 3, 3, 3, 3', '3, 2, 1, 2, 3', '3, 1, 3, 1, 3'],
        0,
        'Small gaps at both ends make a gentle start and a gentle stop.',
      ),
    ),
    heading('Score Your Film'),
    `Watch it twice. The first time, follow the character. The second time, look only at a corner of the background: does it shake or flicker? ${HOW_TO_SCORE}`,
    rubric(
      ['Smoothness: small, even steps, with no hands or blur', 25],
      ['Creativity: my own story, with a start, a middle and an end', 20],
      ['Consistency: the light and the framing stay the same', 20],
      ['Timing: a gentle start or stop, and anticipation', 15],
      ['Sound: two effects of my own, on the right frames', 10],
      ['Length: about 10 seconds at 12 fps', 10],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Can a friend tell my story after watching it once?',
      'Does the character jump anywhere by accident?',
      'Does the background keep still and stay equally bright?',
      'Where did I change the spacing on purpose?',
      'Does each sound come at the same moment as its action?',
    ),
  ],
};

/**
 * The prompts are passed as a single array, and reflectStep builds the exported step around them.
 * They assume a film that has been shot and finished: the second asks how long ten seconds took,
 * and the third asks for a problem with the camera, light or set, the three things follow teaches
 * learners to fix in place. The last prompt looks ahead to a new film, so it closes the list.
 */
export const reflect = reflectStep([
  'At which moment did your object first seem alive?',
  'How long did your ten seconds take to shoot? What helped you to stay patient?',
  'What went wrong with your camera, light or set, and how did you fix it?',
  'How did you show a feeling without any words?',
  'Which Filipino story would you animate next, and with what materials?',
]);
