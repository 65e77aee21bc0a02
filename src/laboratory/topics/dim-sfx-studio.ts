/*
 * Builds the nine lessons of a topic on designing short game sounds, as plain data made once when
 * the module loads. loadSteps in index.ts finds the module through its file name, which has to
 * equal the topic id, then picks each export by its step key and turns bare strings in content
 * into paragraph blocks. The lessons depend on one another: learn defines the terms that interact
 * tests, and follow and practice send the reader to the tool that simulate opens. Numbers, control
 * names and limits therefore recur across steps and have to change together.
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
 * Built once and placed in both learn and see, so the two steps share one block object, and
 * changing it in place would alter both. It has to stand above them, because their content arrays
 * are evaluated while the module loads and a const can't be read before its own line has run. The
 * second argument puts the drawing into words, so it has to follow any change to the drawing.
 */
const shapesPicture = picture(
  'sfx',
  'The shapes of three game sounds over time: the pitch of a jump rises, the pitch of a laser falls, and an explosion is noise that fades away.',
);

/**
 * The order of the content array is the reading order, since stepOf maps the blocks without moving
 * them. Each vocabulary entry is a triple of term, meaning and example sentence, and swapping two
 * strings would still type-check as text. Both list headings state a count of five, as does the
 * description for the shaping terms, so adding or dropping an entry means editing those words as
 * well. Interact asks for "envelope" and "pitch" by these definitions.
 */
export const learn: Lesson = {
  title: 'How Games Talk with Sound',
  description: 'Learn what sound effects do, and the five things that shape each one.',
  estimatedTime: '15 min',
  content: [
    heading('What Is a Sound Effect?'),
    'A sound effect, or SFX, is a short sound that goes with an action. You already make them when you tell a story: "Boing!", "Ting!", "Blag!" Some effects are recorded from real things, such as two coconut shells for a running horse. Others are synthesized, which means that a computer builds them from simple waves. Nobody knows what a magic anting-anting really sounds like. A sound designer decides, and the player believes it.',
    shapesPicture,
    heading('Five Jobs of Sound in a Game'),
    list(
      'Feedback: it answers the player at once. A click says that the button worked.',
      'Reward: a high, bright "ting" makes a coin feel worth collecting.',
      'Warning: a low buzz or a falling sound says that something went wrong.',
      'Mood: slow drips make a cave feel lonely before anything happens.',
      'Character: a carabao needs low, heavy steps. A maya needs high, tiny ones.',
    ),
    heading('Five Things That Shape a Sound'),
    vocabulary(
      [
        'Waveform',
        'The shape of a sound wave, which gives a sound its character. Sine is smooth, triangle is soft, square is buzzy and sawtooth is bright.',
        'A square waveform sounds like an old arcade game.',
      ],
      [
        'Pitch',
        'How high or low a sound is. It is measured in hertz (Hz), and a bigger number is higher.',
        'A pitch that slides from 200 Hz to 600 Hz seems to go up.',
      ],
      ['Duration', 'How long a sound lasts, in seconds.', 'A coin needs a duration of only 0.1 seconds.'],
      [
        'Envelope',
        'How loudness changes during a sound. It has four stages: attack (rising from silence), decay (dropping a little), sustain (holding) and release (dying away).',
        'A clap has a fast attack. A wave that rolls onto the beach has a slow one.',
      ],
      [
        'Noise',
        'A rough hiss with no clear note.',
        'Noise turns a clean beep into a crash, a splash or a step on sand.',
      ],
    ),
    tip(
      'Make the sound with your mouth first. Does it go up or down? Is it short or long? Is it clean or rough? Your three answers give you the pitch, the duration and the noise.',
    ),
  ],
};

/**
 * The figures here are the reference for later steps. The jump climbs 400 Hz, from 200 to 600, in
 * 0.2 seconds, and a power-up "at least twice as long" therefore lasts 0.4 seconds or more. The
 * quiz in interact reuses the same jump and the short, high, clean coin. If VIDEO_IDS has an entry
 * for this topic, loadSteps puts the video on this step; it writes to the copy made by stepOf, so
 * this exported object stays unchanged.
 */
export const see: Lesson = {
  title: 'Five Sounds for One Game',
  description: 'Follow a designer as she turns five actions into five sounds.',
  estimatedTime: '10 min',
  content: [
    shapesPicture,
    heading('Aya Designs a Game About a Tarsier'),
    list(
      'The jump. The tarsier goes up, so the pitch goes up: from 200 Hz to 600 Hz in 0.2 seconds. When Aya swaps the two numbers, it sounds like a fall.',
      'The coin. She keeps it high and clean, near 1000 Hz, and only 0.1 seconds long. Players collect many coins, and long sounds would pile up.',
      'The explosion. A rock bursts. A clean note cannot sound broken, so she uses mostly noise. It starts at once, with a fast attack, and takes 0.6 seconds to die away.',
      'The power-up. It rises like the jump, but it goes higher and lasts at least twice as long. A rare prize deserves a longer sound.',
      'The footsteps. One step is a short, low tap with a little noise. Played slowly and evenly, it is a walk. Played quickly, the same sound is a run.',
    ),
    questions(
      'The jump and the power-up both rise. How can a player tell them apart?',
      'Why must the sounds that happen most often be the shortest?',
      'Make a "game over" sound with your mouth. What does its pitch do, and how long is it?',
    ),
  ],
};

/**
 * The exercise isolates one setting before it combines several. With both pitches at 200 Hz the
 * slide is zero and only a beep is left; raising the end to 800 Hz brings back a climb of 600 Hz
 * over 0.3 seconds. The checkpoint takes a question, a text for success and a text for trying
 * again, in that order. The quoted control names are plain text, so renaming a control in the
 * studio raises no type error here.
 */
export const follow: Lesson = {
  title: 'Make a Jump Sound',
  description: 'Note the numbers, try them in the SIMULATE step, then come back.',
  estimatedTime: '15 min',
  content: [
    heading('From a Beep to a Bounce'),
    'Go to SIMULATE. The studio opens with the Jump preset, a ready-made group of settings. Press "Test Sound". Now move "End Pitch" down to about 200 Hz, the same as "Start Pitch", and test again. It is only a flat beep, so the rise is what makes a jump. Raise "End Pitch" to about 800 Hz and set "Duration" to 0.3 s. Change "Waveform" to Triangle for a softer bounce. Leave "Noise Amount" at 0%. When you can picture someone jumping, press "Save Current Sound" and come back here.',
    checkpoint(
      'Does your sound feel like a bounce?',
      'You have designed your first effect. Go on to the next step; your sound waits in the saved list.',
      'Make it start low and rise quickly. "Start Pitch" must be the smaller number: try 200 Hz, an end of 700 Hz and a duration of 0.2 s.',
    ),
    tip(
      'Change only one setting before each test, so that you know what it did. Then think about size. A frog might jump from 500 Hz to 1000 Hz, and a giant from 100 Hz to 300 Hz.',
    ),
  ],
};

/**
 * The number after the options of each ask is the zero-based index of the right one: 1 picks "From
 * 200 Hz to 600 Hz", 2 picks "A lot more noise" and 0 picks "The rise from silence". Inserting or
 * reordering options means updating that number, or a wrong answer gets marked as right. In
 * fillBlank the ___ stands for the answer given second. The hint "beginning with p" is there to
 * narrow the second sentence to one word.
 */
export const interact: Lesson = {
  title: 'Match the Sound to the Action',
  description: 'Check what you know about pitch, noise and the envelope.',
  estimatedTime: '10 min',
  content: [
    heading('Test Your Sound Knowledge'),
    quiz(
      ask(
        'Which pitch fits a character who jumps up?',
        ['From 600 Hz to 200 Hz', 'From 200 Hz to 600 Hz', 'From 400 Hz to 400 Hz', 'From 900 Hz to 100 Hz'],
        1,
        'The pitch rises from a smaller number to a bigger one, just as the character rises.',
      ),
      ask(
        'Your explosion sounds like a clean beep. What does it need most?',
        ['A higher pitch', 'A shorter duration', 'A lot more noise'],
        2,
        'Noise makes a sound rough, like something that breaks.',
      ),
      ask(
        'What is the attack of an envelope?',
        ['The rise from silence', 'The hold in the middle', 'The dying away at the end'],
        0,
        'The attack is the first stage, in which the sound grows from silence.',
      ),
      ask(
        'Which sound suits collecting a coin?',
        ['Long, low and rough', 'Short, high and clean', 'Long, high and falling', 'Short, low and noisy'],
        1,
        'A high, clean sound feels like a reward, and a short one can repeat often.',
      ),
    ),
    trueFalse(
      [
        'A bigger number of hertz means a louder sound.',
        false,
        'It means a higher sound. Hertz measures pitch, not loudness.',
      ],
      [
        'A sound that plays very often should be short.',
        true,
        'Long sounds pile up on each other and soon annoy the player.',
      ],
    ),
    fillBlank(
      ['Attack, decay, sustain and release are the four stages of the ___.', 'envelope'],
      ['The word for how high or low a sound is, beginning with p, is ___.', 'pitch'],
    ),
  ],
};

/**
 * Of the nine lessons, this one alone sets simulation, the key that ties the step to its
 * interactive tool; the others reach the tool by telling the reader to go to SIMULATE. The text
 * lists six sound types to match the "six kinds" in the description. It also explains why the
 * envelope from learn has no control here: the sound starts at once and Duration sets the fade.
 * The tip's 70% noise figure returns as the limit in the practice checklist.
 */
export const simulate: Lesson = {
  title: 'Explore the SFX Studio',
  description: 'Try six kinds of sound, reshape them and save your favorites.',
  estimatedTime: '25 min',
  simulation: 'sfx-studio',
  content: [
    heading('Choose, Shape, Test, Save'),
    'Under "Sound Type", try Jump, Coin Collect, Explosion, Power-up, Footstep and Laser. Read the sliders and guess each sound before you press "Test Sound". Then experiment: can you turn the laser into a falling coconut? There is no envelope control here. Every sound starts at once and fades, and "Duration" sets how long the fade takes. "Save Current Sound" adds a sound to "Saved Sounds", your pack in this browser. Its play button brings back its settings too.',
    tip(
      'Phone speakers can hardly play very low sounds. If Explosion or Footstep seems silent, raise "Start Pitch" to about 800 Hz for the explosion, or 300 Hz for the step. From a "Noise Amount" of 70%, you hear only noise.',
    ),
    warning(
      'Start with a low volume, because high, buzzy sounds can hurt your ears. "Clear Saved" deletes all your saved sounds at once.',
    ),
  ],
};

/**
 * Uses a template literal because the shared HOW_TO_KEEP_A_LINK text is joined to the end of the
 * paragraph, which keeps that advice the same across topics. The checklist turns earlier advice
 * into limits that can be ticked: a coin of 0.1 seconds, as in see, passes the 0.2 second limit,
 * and 70% noise is the point from which simulate says only noise is heard. Five of the six presets
 * are used; the laser is left out.
 */
export const practice: Lesson = {
  title: 'Design Five Effects Alone',
  description: 'Reshape five presets until each one sounds like its action.',
  estimatedTime: '20 min',
  content: [
    heading('Sounds for a Tiny Hero'),
    `Your hero is an ant, so everything should sound small: higher and shorter than usual. In SIMULATE, change at least two settings of each preset before you save it. Write the waveform, both pitches, the duration and the noise on paper. Then take screenshots of your saved list. It shows three sounds at a time, so slide it up to see the rest. ${HOW_TO_KEEP_A_LINK}`,
    checklist(
      'I made a jump with a rising pitch.',
      'I made a coin that is high, clean and no longer than 0.2 s.',
      'I made an explosion with at least 70% noise.',
      'I made a power-up that lasts longer than my jump.',
      'I made a footstep and tapped it out as a walk and as a run.',
      'I tested each sound and wrote down its settings.',
      'All five are in my "Saved Sounds" list.',
    ),
    upload('Link to a screenshot or recording of your five sounds', 'audio/*,text/plain,image/*'),
  ],
};

/**
 * The minimum of five sounds is written in the description and the task, and assess scores against
 * it, so the three have to agree. Since the studio exports no sound file, the task asks for a
 * recording of the pack being played, or for screenshots of the settings. Outside tools stay
 * optional: the closing paragraph gives full points for the studio alone, in return for a sentence
 * naming the tool that would suit each sound.
 */
export const create: Lesson = {
  title: 'Create a Sound Pack',
  description: 'Design at least five effects that belong to one game.',
  estimatedTime: '30 min',
  content: [
    heading('Your Task'),
    `Choose one game theme, such as a tumbang preso match or a dive at a coral reef. List five actions, and design a different sound for each. Let them share something, such as soft sine waves for everything under water. The studio exports no sound file, so play your pack into a screen recorder or a second phone, and name each action first. Screenshots of the settings are fine too. Add one sentence for each sound, to say why it fits. ${HOW_TO_HAND_IN}`,
    heading('Other Tools, If You Want to Go Further'),
    list(
      'Bfxr, which grew out of sfxr: makes game sounds and has envelope controls.',
      'Audacity: a free editor for computers that records, cuts and reverses sounds.',
      'BandLab: records and layers sounds on a phone. It needs an account.',
      'LMMS: a free music program for computers, with many synthesizers.',
      'GarageBand: records and shapes sounds on Apple devices.',
    ),
    tip(
      'Play your pack to someone in a mixed order, and let them guess each action. If they confuse two sounds, change the direction of the pitch or the duration of one. Ask an adult before you install anything, and do not pay or copy sounds from a game.',
    ),
    upload('Link to your finished sound pack, or to screenshots of it', 'audio/*,image/*,text/plain'),
    'Our studio is enough for full points. If you used no other tool, also write which tool you would use for each sound. For example: "Audacity, to record a real tin can for my hit."',
  ],
};

/**
 * The rubric points add up to 20 + 20 + 15 + 15 + 15 + 15 = 100, the same total that is passed to
 * ratingBands. Changing one row means balancing another or changing that argument, otherwise the
 * bands describe a different scale from the scores. The rows follow the task in create: five or
 * more sounds, one shared theme and a reason for each sound.
 */
export const assess: Lesson = {
  title: 'Can You Hear What Happened?',
  description: 'Play your pack without looking, then score it.',
  estimatedTime: '10 min',
  content: [
    heading('Score Your Sound Pack'),
    rubric(
      ['Variety: five or more sounds that differ in pitch, duration or noise', 20],
      ['Clarity: a listener can match each sound with its action', 20],
      ['Sound quality: each is easy to hear, and none is painful or too long', 15],
      ['Creativity: my own settings, not unchanged presets', 15],
      ['Game theme: all the sounds belong to one game', 15],
      ['Reflection: I explained why each sound fits', 15],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Can I tell all five sounds apart with my eyes closed?',
      'Does good news sound different from bad news?',
      'Is my most common sound still pleasant after ten plays?',
      'Can every sound be heard on a phone speaker?',
      'What do my sounds share that ties them to my theme?',
    ),
  ],
};

/**
 * Made by the shared reflectStep instead of a literal, so the type comes from that helper and not
 * from an annotation. The result still has to carry a content array, because stepOf maps over it
 * as it does for the other eight lessons. The third prompt relies on the listening test suggested
 * in create.
 */
export const reflect = reflectStep(
  [
    'Which of your sounds fits its action best, and which setting makes it work?',
    'Which sound did you hear in your head but find hard to build?',
    'What did you change after someone else listened?',
    'Choose a sound near your home. How would you describe its pitch, duration and noise?',
    'How could your game give the same messages to a player who cannot hear?',
  ],
  { shortTip: true },
);
