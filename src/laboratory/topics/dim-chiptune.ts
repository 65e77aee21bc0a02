/*
 * Builds a topic on composing a looping chiptune for a game, as nine exported steps that run from
 * reading to self-scoring. There is no logic here: helpers from './shared' are called once, when
 * the module loads, and their results sit among plain strings in the `content` arrays. The steps
 * depend on one another through wording, not references. `follow` sends the learner to the
 * composer that `simulate` describes, `practice` and `create` use it again, and `assess` scores
 * what `create` asks for, so button names, step numbers and limits must agree across them.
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
 * Held in a constant because `learn` and `see` both place it, so one edit reaches both. The second
 * argument puts the picture into words, and its pairs, such as square with melody and noise with
 * drums, are the ones that the vocabulary and the quiz rely on.
 */
const channelsPicture = picture(
  'chiptune',
  'The four chip sounds and their jobs in a loop: square for melody, triangle for bass, sawtooth for harmony and noise for drums.',
);

/**
 * A vocabulary entry is a triple in fixed order: word, meaning, example. The closing tip holds the
 * arithmetic behind the step numbers used later. Beat n starts at step 4 × (n − 1) + 1, so beat 3
 * falls on step 9, and four beats fill 16 steps. With another grid size, the numbers in `follow`,
 * `practice` and `create` would be wrong.
 */
export const learn: Lesson = {
  title: 'Big Music from Four Small Sounds',
  description: 'Meet the sounds of old game machines, and learn what music does in a game.',
  estimatedTime: '15 min',
  content: [
    heading('What Is Chiptune?'),
    'Early game machines could not play recorded bands. A small part called a sound chip made every note, and it could make only a few sounds at once. Music in this style is called chiptune, or 8-bit music. The tunes of the first Super Mario Bros. game are a famous example. Each sound has its own channel, like one player in a rondalla. The melody is the tune that you hum. The bass plays low notes under it. The harmony adds notes that blend with it, and the drums keep the beat.',
    channelsPicture,
    heading('Why Games Need Music'),
    list(
      'It sets the mood. High, bouncy notes feel playful. Low, slow notes feel serious.',
      'It sets the pace. Fast drums make players hurry, and a gentle beat lets them explore.',
      'It tells where you are. A village and a cave should not sound the same.',
      'It warns you. When the music suddenly speeds up, time may be running out.',
      'It stays in your memory. A short pattern that comes back is easy to hum.',
    ),
    heading('Four Sounds and Two Ideas'),
    vocabulary(
      [
        'Square',
        'A wave is the shape of a sound. This one looks like a row of boxes, and sounds like a clear beep.',
        'The square wave stands out, so it plays the melody.',
      ],
      [
        'Triangle',
        'A wave that rises and falls evenly. It sounds soft and round.',
        'Low triangle notes make a smooth bass.',
      ],
      [
        'Sawtooth',
        'A wave that climbs and then drops at once. It sounds bright and buzzy.',
        'A few sawtooth notes add harmony.',
      ],
      [
        'Noise',
        'A hiss with no clear note, like rain on a metal roof.',
        'A very short burst of noise sounds like a drum.',
      ],
      [
        'Loop',
        'A piece of music that repeats, with its end leading back to its start.',
        'A good loop has no seam: you hear no gap or bump when it begins again.',
      ],
      [
        'Tempo',
        'The speed of music, counted in beats per minute (BPM).',
        'A tempo of 90 BPM is calm. At 160 BPM it feels like a chase.',
      ],
    ),
    tip(
      'Clap and count "1, 2, 3, 4". Those four beats are one bar. Our composer cuts each beat into four steps, so a bar has 16 steps. The beats fall on steps 1, 5, 9 and 13.',
    ),
  ],
};

/**
 * The drum pattern told here is the one that `follow` has the learner enter: kicks on beats 1 and
 * 3 become steps 1 and 9, and snares on beats 2 and 4 become steps 5 and 13. The 90 and 160 BPM
 * figures repeat the tempo example in `learn`, and 160 is also the quiz answer for a chase, so
 * change them together.
 */
export const see: Lesson = {
  title: 'Build a Loop, Layer by Layer',
  description: 'Follow a young composer from silence to a finished game loop.',
  estimatedTime: '10 min',
  content: [
    channelsPicture,
    heading('Nico Writes Music for a Jeepney Race'),
    list(
      'Layers. Nico starts with only four bass notes, one on each beat. He listens, then adds one channel at a time. If something sounds wrong, he knows that it is the newest layer.',
      'Repetition. His melody is a pattern of three notes. He plays it twice and changes only the last note. It is easy to remember, but not boring.',
      'Drums. He puts a low kick on beats 1 and 3, and a sharp snare on beats 2 and 4. Say it aloud: "boom, tsak, boom, tsak".',
      'Mood. At 90 BPM his jeepney seems stuck in traffic. He changes no notes, but raises the tempo to 160. Now it is a race.',
      'Length. His loop is only one bar. He ends the melody next to its first note, so the jump back to the start is small, and it can repeat for a whole level.',
    ),
    questions(
      'Why is it easier to add one layer at a time than all four at once?',
      'Tap "boom, tsak, boom, tsak" slowly, then quickly. What game do you imagine each time?',
      'What should Nico change for a scene of fishing at night?',
    ),
  ],
};

/**
 * "Clear" comes after listening to the preset, or its notes would mix with the copied ones, and
 * "Save" comes before returning so that "Load" has something to bring back. The melody takes the
 * eight odd steps, from E4 on 1 to D4 on 15. Those two are neighbors in the scale, which keeps the
 * jump back to the start small. `checkpoint` takes the question, the reply for success, then the
 * advice for trying again.
 */
export const follow: Lesson = {
  title: 'Make Your First Loop',
  description: 'Copy the notes onto paper, enter them in the SIMULATE step, then come back.',
  estimatedTime: '15 min',
  content: [
    heading('Bass, Melody and Drums'),
    'Go to SIMULATE. It opens with the Platformer preset, a ready-made loop for a jumping game. Press "Play" and listen, then press "Stop" and "Clear". Each row of the grid is a note, and each column is a numbered step. Under "Track", choose Bass. Tap C3 on steps 1 and 5, A3 on step 9 and G3 on step 13. Choose Melody. Tap E4 on 1, G4 on 3, A4 on 5, G4 on 7, C5 on 9, A4 on 11, G4 on 13 and D4 on 15. Choose Drums. Tap K (kick) on 1 and 9, and S (snare) on 5 and 13. Press "Play", and let your bar play four times to hear a four-bar loop. Press "Save" before you come back.',
    checkpoint(
      'Does your loop have a melody, a bass and drums?',
      'You have built a game loop. Go on to the next step; later you can "Load" it and make it your own.',
      'Start again from the bass line. Press "Clear", tap only the four bass notes and listen. Then add the drums, and the melody last.',
    ),
    tip(
      'A note name is a letter and a number. A bigger number means a higher group of notes, so C5 is higher than C4. In this grid the lowest note is the top row. On a phone, slide the grid sideways to reach step 16.',
    ),
  ],
};

/**
 * The third argument of `ask` is a zero-based index into the choices: 1 picks 'Triangle' and 2
 * picks '160 BPM'. Reordering choices without updating it would mark a wrong answer as right.
 * `trueFalse` takes a statement, its truth value and an explanation, while `fillBlank` pairs a
 * sentence holding `___` with the missing word. Both blank sentences echo definitions in `learn`,
 * so keep the wording close.
 */
export const interact: Lesson = {
  title: 'Know Your Channels',
  description: 'Check what you know about waves, loops and tempo.',
  estimatedTime: '10 min',
  content: [
    heading('Test Your Chiptune Knowledge'),
    quiz(
      ask(
        'Which sound is soft and round, and suits the bass?',
        ['Square', 'Triangle', 'Sawtooth', 'Noise'],
        1,
        'The triangle wave rises and falls evenly, which makes it the smoothest of the four.',
      ),
      ask(
        'What makes a loop repeat without a bump?',
        [
          'A long silence follows its end',
          'Its end leads back to its start',
          'Its last note is the loudest',
          'All its notes are the same',
        ],
        1,
        'When the end leads into the start, the player hears no gap or bump.',
      ),
      ask(
        'Which tempo fits a chase best?',
        ['60 BPM', '90 BPM', '160 BPM', '75 BPM'],
        2,
        'More beats per minute make the music faster and more urgent.',
      ),
      ask(
        'What is the usual job of the noise channel?',
        ['The melody', 'The bass', 'The drums', 'The harmony'],
        2,
        'Noise has no clear note, but short bursts of it sound like drums.',
      ),
    ),
    trueFalse(
      [
        'Chiptune is made by recording a live band.',
        false,
        'Its notes are made by a sound chip, or by a program that sounds like one.',
      ],
      [
        'A melody should never repeat a pattern.',
        false,
        'Repetition makes a melody easy to remember. One small change keeps it fresh.',
      ],
    ),
    fillBlank(
      ['The speed of music, counted in beats per minute, is its ___.', 'tempo'],
      ['The bright, buzzy wave that climbs and then drops at once is the ___ wave.', 'sawtooth'],
    ),
  ],
};

/**
 * This is the only step of the topic with a `simulation` key, which names the interactive tool
 * that goes with the text. The harmony rule in the tip works by position: a bass C on step 1 gets
 * a harmony C on step 3. Since there is one save slot, saving an edited preset here replaces the
 * loop saved in `follow`.
 */
export const simulate: Lesson = {
  title: 'Explore the Composer',
  description: 'Compare four moods, then change one until it is yours.',
  estimatedTime: '25 min',
  simulation: 'chiptune-composer',
  content: [
    heading('Listen, Change One Thing, Listen Again'),
    'Try each "Mood Preset": Platformer, RPG (a story adventure), Action and Space. After choosing a preset or moving "Tempo", press "Stop" and then "Play" to hear the new speed. Use "Track" to look at Melody, Bass, Harmony and Drums. Which mood has the most notes? Which has the most silence? Now move three melody notes in your favorite. In Drums, H is the hi-hat, a light tick between the beats, and O sounds like the kick.',
    tip(
      'The composer uses only C, D, E, G and A. These five notes form a pentatonic scale, and they blend easily. For a safe harmony, follow a bass note C, E, G or A with the same letter, two steps later. Leave some steps empty.',
    ),
    warning(
      'Choosing a preset or pressing "Clear" removes your unsaved notes. "Save" keeps one piece in this browser and replaces the one before. Start with a low volume, especially with earphones.',
    ),
  ],
};

/**
 * The checklist ends with a save and then a screenshot because the next "Save", in `create`,
 * overwrites this piece and the picture is what remains of it. Eight bars means one bar heard
 * eight times, which takes 16 seconds at 120 BPM. The second argument of `upload` is a
 * comma-separated list of MIME types: sound, plain text and images.
 */
export const practice: Lesson = {
  title: 'Compose a Loop Alone',
  description: 'Write all four layers and test them over eight bars.',
  estimatedTime: '20 min',
  content: [
    heading('Music for a Busy Palengke'),
    `Imagine a level where the player hurries through a market. In SIMULATE, start from an empty grid. It holds one bar, so let that bar play eight times to hear eight bars. If a note annoys you by the eighth time, move it or remove it. Then take a screenshot of your work. ${HOW_TO_KEEP_A_LINK}`,
    checklist(
      'I pressed "Clear" and chose a tempo for the market.',
      'I put bass notes on steps 1, 5, 9 and 13.',
      'I added kick and snare on the beats, and hi-hats between them.',
      'I wrote a melody with a short pattern that comes back.',
      'I added two to four harmony notes.',
      'My last melody note is near my first one.',
      'I listened to eight bars and improved one thing.',
      'I pressed "Save" and took a screenshot.',
    ),
    upload('Link to a screenshot or recording of your practice loop', 'audio/*,text/plain,image/*'),
  ],
};

/**
 * The 15 repeats follow from the tempo: at 120 BPM a beat lasts 0.5 seconds, a bar lasts 2, and 30
 * / 2 = 15. At 96 BPM a bar lasts 2.5 seconds and 12 repeats are enough. The last string calls the
 * listed tools "the six", so adding or dropping one means changing that word. Images are accepted
 * beside audio because screenshots replace a recording when none can be made.
 */
export const create: Lesson = {
  title: 'Compose Your Game Track',
  description: 'Make a looping track of at least 30 seconds for a game of your own.',
  estimatedTime: '30 min',
  content: [
    heading('Your Task'),
    `Invent a game level, such as a bangka in a storm or the forest of a kapre. In SIMULATE, compose its loop with your own melody, bass, harmony and drums, and press "Save" before you leave. The composer exports no sound file, so record it with a screen recorder or a second phone for at least 30 seconds. At 120 BPM one bar lasts 2 seconds, so that is 15 repeats. If you cannot record, take screenshots of each track, and slide the grid between them to show all 16 steps. Add two sentences: what is the level, and why does your tempo fit it? ${HOW_TO_HAND_IN}`,
    heading('Other Tools, If You Want a Longer Tune'),
    list(
      'BeepBox: a chiptune maker in the browser. Your whole song is stored in its link.',
      'Bosca Ceoil: a simple music maker that builds a song from short patterns.',
      'BandLab: a studio with many tracks, for phones and browsers. It needs an account.',
      'LMMS: a free music program for computers, with chip-like instruments.',
      'GarageBand: a music studio for Apple devices.',
      'Chrome Music Lab: its Song Maker is a colorful note grid in the browser.',
    ),
    tip(
      'Our composer is enough for full points. Ask an adult before you install an app or make an account, and do not pay for anything. Write your own tune; do not copy one from a game.',
    ),
    upload('Link to your finished game track, or to screenshots of it', 'audio/*,image/*,text/plain'),
    'If you could not use any other tool, add one more sentence to your work. Say which of the six you would choose for a longer version of your track, and why.',
  ],
};

/**
 * The six weights add up to the 100 passed to `ratingBands`: 20 + 20 + 20 + 15 + 15 + 10. Raising
 * one without lowering another would let a score pass that total. The 30 seconds is the length set
 * in `create`, and the reflection points reward the two sentences requested there.
 */
export const assess: Lesson = {
  title: 'Would You Play to This?',
  description: 'Listen for 30 seconds with your eyes closed, then score your track.',
  estimatedTime: '10 min',
  content: [
    heading('Score Your Track'),
    rubric(
      ['Melody: my own, with a pattern that can be hummed', 20],
      ['Bass and harmony: both support the melody without hiding it', 20],
      ['Drums and rhythm: a steady beat that I can clap to', 20],
      ['Game mood: the tempo and the notes fit my level', 15],
      ['Loop quality: it repeats for 30 seconds without a gap or a bump', 15],
      ['Reflection: I explained my level and my tempo', 10],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Can I hum my melody after the music stops?',
      'Can I hear each of the four layers?',
      'Can I clap along without losing the beat?',
      'Is there a gap or a bump where the loop begins again?',
      'What kind of game does a friend imagine when they hear it?',
    ),
  ],
};

/**
 * Only the questions are given here, so the type of this step comes from what `reflectStep`
 * returns, not from a `Lesson` annotation. The third question quotes two limits set earlier: the
 * five note names C, D, E, G and A from `simulate`, and the 16 steps from `learn`.
 */
export const reflect = reflectStep([
  'What should a player feel in your level, and which part of your music does that most?',
  'Which layer was the hardest to write, and why?',
  'Did having only five note names and 16 steps help you or hold you back?',
  'Which accident or wrong note gave you a good idea?',
  'How would you change your loop for the last, hardest level of the game?',
]);
