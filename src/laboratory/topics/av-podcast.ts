/*
 * Holds a podcasting course as plain data, from first ideas through recording and editing to
 * scoring and reflection. Helpers from './shared' turn strings and tuples into content blocks
 * while the module loads, and the exported constants carry the finished lessons. A picture and
 * three questions are built first, because more than one lesson embeds them. The lessons lean on
 * each other in course order: habits taught early, such as clapping after a mistake or recording
 * five silent seconds, are what the editing lesson works with. A target of about ten minutes ties
 * the outline, the recording, the checklist and the rubric together.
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
  ordering,
  picture,
  questions,
  quiz,
  ratingBands,
  reflectStep,
  rubric,
  tip,
  trueFalse,
  upload,
  VIEWING_TIPS,
  vocabulary,
  warning,
} from './shared';

/**
 * Built once and placed in both learn and see, so a change of wording reaches the two lessons
 * together. It has to stand above them: their content arrays are evaluated at load, and reading a
 * const before its own line has run throws a ReferenceError. The text describes what the drawing
 * shows, so its blanket, hand span and dead air must keep agreeing with the advice in the lessons,
 * such as the 15 to 20 centimeters given in see.
 */
const setUpPicture = picture(
  'podcast',
  'A recording corner: a blanket stops echo, and the microphone is one hand span from the mouth. Below it, the waveform shows speech and dead air.',
);

/**
 * The third argument is the position of the right option, counted from zero. Here 1 points at
 * 'Solo', the second of four. If the options are reordered, the index has to move with them, or a
 * wrong option becomes the answer while the explanation still describes the solo format. Both
 * learn and interact pass this same object to quiz, so the question returns unchanged as practice.
 */
const soloFormat = ask(
  'Bea talks alone about caring for her chickens. Which format is her podcast?',
  ['Interview', 'Solo', 'Panel', 'Audio drama'],
  1,
  'In the solo format, one host speaks directly to the listener.',
);
/**
 * This question appears in two wordings. The interact lesson passes it as it is, while learn
 * spreads it into a new object and replaces only the question text. Options, index and explanation
 * therefore come from here in both places, but an edit to the question text shows up only in
 * interact. The override works as long as the object that ask returns keeps its text under the
 * name question.
 */
const hook = ask(
  'What is the job of the hook?',
  [
    'To thank the people who helped',
    'To make listeners want to stay',
    'To repeat the three main points',
    'To announce the next episode',
  ],
  1,
  'The hook comes first, and gives people a reason to keep listening.',
);
/**
 * Eight seconds is well past the two-second limit that create sets for the finished episode, so
 * the example is clearly a fault and not a natural pause. The wrong options are other audio terms
 * that learn introduces, which makes the learner tell the words apart. The definition in the
 * explanation matches the vocabulary entry in learn and the blank in interact; change all of them
 * together, or the course will define the term in different ways.
 */
const deadAir = ask(
  'You stop to think, and the recording is silent for eight seconds. What is this silence called?',
  ['Clipping', 'Dead air', 'A fade', 'An outro'],
  1,
  'Dead air is a long silence that was not planned.',
);

/**
 * Introduces the words that later lessons use without explaining them again, so a term removed
 * here leaves a gap further on. Two headings state a count that nothing computes: six formats and
 * seven parts must match the number of list entries below them. Each vocabulary tuple goes term,
 * meaning, example sentence. The closing quiz takes soloFormat and deadAir as they are but a
 * reworded copy of hook; the spread makes a new object, so interact still gets the first wording.
 */
export const learn: Lesson = {
  title: 'A Show Made Only of Sound',
  description: 'Learn the kinds of podcasts, the parts of an episode and the words of audio.',
  estimatedTime: '25 min',
  content: [
    heading('What Is a Podcast?'),
    'A podcast is a recorded show that people listen to whenever they like. Each recording is an episode, and the person who leads it is the host. Radio plays at a fixed time, but a podcast waits for you. You can listen in a jeepney or while you wash the dishes. There is no picture, so your voice and your words must do all the work.',
    'Filipinos have long loved radio dramas and kuwentuhan, and podcasts carry that habit to the phone. One local example is Teka Teka, a podcast that explains stories in the news. Others talk about history, sports or daily life, in many of our languages. You need no radio station to join them. A phone and a quiet corner are enough.',
    heading('Six Formats'),
    list(
      'Solo: one host speaks directly to the listener. A format is the way a show is built, and this one is the easiest to start with.',
      'Interview: the host asks and a guest answers, such as a fisher who explains how he reads the weather.',
      'Co-hosted: the same two friends talk about a new subject in each episode.',
      'Panel: three or more people compare their views, and one of them keeps order.',
      'Documentary: a narrator tells a true story with real voices and sounds.',
      'Audio drama: actors perform a story, such as a legend, with music and sound effects.',
    ),
    heading('The Seven Parts of an Episode'),
    list(
      'Hook: one or two sentences that make people stay. "I burned the rice three times before I learned this."',
      'Intro music: about five seconds of a tune that marks the start of your show.',
      'Welcome: the name of the show, your first name and the subject of the day.',
      'Main points: the longest part. Three points, each with a story, are enough.',
      'Recap: your main points again, in one sentence each.',
      'Call to action: one thing for the listener to do. "Try it at dinner tonight."',
      'Outro: your thanks and goodbye, followed by the closing music.',
    ),
    heading('Words for Working with Sound'),
    vocabulary(
      [
        'Waveform',
        'A picture of a sound. Tall parts are loud, and flat parts are silent.',
        'I found my cough by looking for a tall spike in the waveform.',
      ],
      [
        'Track',
        'One layer of sound in an editor. Tracks play at the same time.',
        'My voice is on one track, and the guitar is on another.',
      ],
      [
        'Clipping',
        'The harsh crackle of a sound that was recorded too loud. It is very hard to repair.',
        'I shouted into the microphone and caused clipping.',
      ],
      [
        'Dead air',
        'A long silence that was not planned.',
        'I cut six seconds of dead air where I looked for my notes.',
      ],
      [
        'Noise reduction',
        'A tool that lowers steady background sound, such as a hum.',
        'Noise reduction softened the refrigerator, but not the barking dog.',
      ],
      [
        'Fade',
        'A slow rise from silence (fade in) or a slow fall into silence (fade out).',
        'The music ends with a fade of two seconds.',
      ],
      [
        'MP3',
        'A small kind of sound file that almost every phone can play.',
        'I exported my episode, which means that I saved it as one finished MP3.',
      ],
    ),
    tip(
      'Speak to one person, not to a crowd. Imagine your best friend sitting in front of you, and say "you" instead of "all my listeners". Your voice will sound warmer at once.',
    ),
    setUpPicture,
    heading('Check Yourself'),
    quiz(
      soloFormat,
      { ...hook, question: 'An episode begins with a hook of one or two sentences. What is its job?' },
      deadAir,
    ),
  ],
};

/**
 * Shows the whole process once before the learner tries it. The text promises five things and the
 * list has five entries, so an added or removed entry needs a new number in the paragraph. The
 * clap technique starts here: a clap leaves a thin spike in the waveform, which practice tells
 * learners to record and create tells them to find and delete. VIEWING_TIPS is spread because it
 * holds several blocks; without the dots, content would contain a nested array.
 */
export const see: Lesson = {
  title: 'How an Episode Is Made',
  description: 'Follow one host from a noisy room to a finished MP3.',
  estimatedTime: '15 min',
  content: [
    setUpPicture,
    'Enzo is making an episode called "Three Things My Lolo Taught Me About Kites". His first test sounds far away, and the fan is louder than he is. He does not buy anything. He changes five things, and you can look for the same five in any podcast demonstration.',
    list(
      'The microphone. He moves the phone to one hand span from his mouth, about 15 to 20 centimeters. He sets it a little to one side, so that the puff of each "p" blows past it.',
      'The room. He turns off the fan and sits facing a hanging blanket. Bare walls throw sound back as echo. Cloth soaks it up.',
      'The mistakes. When he trips on a line, he stops, claps once and says the whole sentence again. Later, each clap is a thin spike in the waveform. He finds it and deletes the bad sentence with the clap.',
      'The music. He puts his own ukulele tune on a second track. It plays alone for five seconds, then drops low when he starts to speak, and fades out.',
      'The export. He listens from start to end with earphones. Then he exports one MP3 and plays it on another phone, to be sure that it works.',
    ),
    ...VIEWING_TIPS,
  ],
};

/**
 * The steps run from topic to format to outline to room, since each narrows the next. The sample
 * outline has to add up to the ten minutes it announces: 1 + 3 × 2.5 + 1 + 0.5 = 10. If one part
 * grows, another must shrink, or the plan drifts away from the 9 to 11 minutes that create and
 * assess ask for. In checkpoint the question comes first, then the reply for a learner who is
 * ready, then the help for one who is not.
 */
export const follow: Lesson = {
  title: 'Plan Your First Episode',
  description: 'Choose a subject, write an outline and prepare a quiet place.',
  estimatedTime: '20 min',
  content: [
    heading('Step 1: Choose a Small Topic'),
    'Pick something that you have done yourself, because then you have stories to tell. Now make it smaller. "Food" is too big. "Cooking" is still too big. "How I learned to cook rice over firewood" is just right. Finish this sentence on paper: "After my episode, you will know how to..."',
    tip(
      'Test your topic. Can you name three points about it, and one true story for each? If you cannot, choose another topic now, before you record.',
    ),
    heading('Step 2: Use the Solo Format'),
    'For a first episode, be the only host. You need only one microphone, nobody talks over you, and you can repeat a line as often as you like. Give your show a short name that is easy to say, such as "Kuwentong Kusina". Ask your teacher which languages you may use.',
    heading('Step 3: Write an Outline, Not a Script'),
    'A script has every word, and reading it can make you sound like a robot. An outline has only key words, so you talk in your own way. Write your hook and your goodbye in full, and key words for the rest. For each point, say what it is, tell a story, then give advice. Here is an outline for ten minutes:',
    list(
      'Hook, music and welcome (1 minute): "I burned the rice three times before I learned this." Show name, my first name, the subject.',
      'Point 1 (2.5 minutes): the water. Measuring with a finger. The day I made lugaw by accident.',
      'Point 2 (2.5 minutes): the fire. Strong first, then only embers. Wet wood and a smoky kitchen.',
      'Point 3 (2.5 minutes): the wait. Keep the lid on. How Nanay knows by the smell.',
      'Recap and call to action (1 minute): water, fire, wait. Ask an adult to cook it with you.',
      'Outro (half a minute): "Thank you for listening to Kuwentong Kusina. Kain tayo!" Music.',
    ),
    heading('Step 4: Prepare a Quiet Space'),
    warning(
      'A recording can travel far. Do not say your address or phone number, and do not tell private stories about other people. Ask before you record anyone else.',
    ),
    list(
      'Choose a small room with soft things in it: a bed, curtains or hanging clothes.',
      'Clap once. If the clap rings, hang a blanket in front of you and try again.',
      'Choose a quiet hour. Turn off the fan and the TV while you record, and take breaks if it gets hot.',
      'Silence your phone and rest it on a folded towel. In your hand, it would pick up every rub.',
      'Record ten seconds and listen with earphones. If it crackles, move back. If it is faint, move closer.',
    ),
    checkpoint(
      'Do you have an outline with three points, and a test recording that sounds clear?',
      'You are ready to host. Say your hook aloud three times, until it feels natural.',
      'Tell a friend about your topic, and write down the first three things that you say. Those are your points. For clearer sound, sit facing your hanging clothes, one hand span from the phone.',
    ),
  ],
};

/**
 * The description promises five activities, one for each helper called below: quiz, trueFalse,
 * ordering, fillBlank and flashcards. The arguments of ordering are written in their correct
 * sequence, and their wording fixes that sequence. "Cleaned voice" can only follow the cutting,
 * and "checked episode" can only follow the mix check. In fillBlank three underscores mark the gap
 * and the second item is the expected answer. 'dead air' contains a space, so its sentence tells
 * the learner to write two words.
 */
export const interact: Lesson = {
  title: 'Train Your Ears and Your Plan',
  description: 'Five activities on formats, sound and the order of the work.',
  estimatedTime: '15 min',
  content: [
    heading('Choose the Best Answer'),
    quiz(
      soloFormat,
      hook,
      deadAir,
      ask(
        'Which place will give the least echo?',
        [
          'A bathroom with tiled walls',
          'A bedroom with hanging clothes',
          'An empty concrete classroom',
          'A covered basketball court',
        ],
        1,
        'Cloth soaks up sound, while hard, bare walls throw it back.',
      ),
      ask(
        'How far should the microphone be from your mouth?',
        ['Touching your lips', 'About one hand span', 'About two big steps', 'Across the whole room'],
        1,
        'At 15 to 20 centimeters your voice is strong, but it does not crackle.',
      ),
    ),
    heading('True or False?'),
    trueFalse(
      [
        'An outline has every word that you will say.',
        false,
        'That is a script. An outline has key words, so that you sound natural.',
      ],
      [
        'A clap after a mistake helps you to find that place later.',
        true,
        'The clap makes a thin, tall spike that is easy to see in the waveform.',
      ],
      [
        'Noise reduction can remove any sound, so the room does not matter.',
        false,
        'It lowers steady sounds, such as a hum. A bark or a horn stays, so start with a quiet room.',
      ],
    ),
    heading('Put the Production in Order'),
    ordering(
      'Choose a topic and a format',
      'Write an outline of the topic',
      'Record your voice from the outline',
      'Cut mistakes out of the recording',
      'Add music to the cleaned voice',
      'Check the mix of voice and music',
      'Export and share the checked episode',
    ),
    heading('Fill in the Blank'),
    fillBlank(
      ['The picture of a sound, tall where it is loud and flat where it is silent, is its ___.', 'waveform'],
      ['The harsh crackle of a voice that was recorded too loud is called ___.', 'clipping'],
      ['A long silence that was not planned is called ___ (two words).', 'dead air'],
    ),
    heading('Say the Meaning, Then Flip the Card'),
    flashcards(
      ['Hook', 'The first one or two sentences, which make people want to keep listening.'],
      ['Track', 'One layer of sound in an editor. Voice and music each get their own.'],
      ['Fade', 'A slow rise from silence, or a slow fall into silence.'],
      ['Noise reduction', 'A tool that lowers steady background sound, such as a hum.'],
      ['Call to action', 'The one thing that you ask the listener to do after the episode.'],
    ),
  ],
};

/**
 * The simulation key names the on-screen studio that goes with this lesson. The text says "the
 * studio above" and quotes button labels such as "Trim Silent Parts", so a renamed control or a
 * changed position on the page means editing these strings too. The tasks depend on their order:
 * there is nothing to play before "Stop", and trimming comes before the music, as in the ordering
 * exercise of interact. The tip's 70 words in 30 seconds means about 140 words for a one-minute
 * opening.
 */
export const simulate: Lesson = {
  title: 'Walk Through the Podcast Studio',
  description: 'Practice the order of the buttons: record, replay, trim, mix and export.',
  estimatedTime: '25 min',
  simulation: 'podcast-studio',
  content: [
    heading('A Rehearsal with Pretend Sound'),
    'The studio above only pretends. It does not use your microphone, it plays no sound and it makes no file. Its waveform is made up, and its volume sliders only show where you would set them. But its clock is real, and real editors use the same moves in the same order. So speak aloud anyway, and find out how long your opening takes.',
    tip(
      'Thirty seconds hold only about 70 words. If your hook and welcome take more than a minute, shorten them. People came for your three points.',
    ),
    heading('Your Seven Tasks'),
    checklist(
      'Press "Record", and say your hook and welcome aloud.',
      'Go on with your first point until the clock shows at least 00:30.',
      'Press "Stop", then "Play". Point to a loud bar and to a quiet bar.',
      'Press "Trim Silent Parts" to remove the dead air. Only the few lowest bars leave the "Timeline".',
      'Press "Add Background Music" and find the blue track in the "Timeline".',
      'Set "Music Volume" to about one quarter of "Voice Volume".',
      'Press "Export MP3 (Simulation)" and read how long you spoke.',
    ),
  ],
};

/**
 * Twelve minutes minus about two minutes of cuts gives ten, the middle of the 9 to 11 minutes
 * asked for later. Cuts of one to three minutes still land inside that range. The five silent
 * seconds at the start are not spare time: create uses them as the noise sample for noise
 * reduction, so dropping that entry would break the later instruction. The claps are needed in the
 * same way, as marks for cutting. The shared sentence about links is joined to the paragraph by a
 * template string, so it must read as a sentence of its own.
 */
export const practice: Lesson = {
  title: 'Record Your Raw Episode',
  description: 'Speak from your outline and record your real voice.',
  estimatedTime: '30 min',
  content: [
    heading('Keep Going, Even After a Mistake'),
    'Use the voice recorder of a phone, or Audacity on a computer. A raw recording is one that is not yet edited, so mistakes are welcome. Speak for about twelve minutes, because you will cut about two. If that feels long, record each point by itself and join the files later. Sit in the same place each time, so that all parts sound alike.',
    checklist(
      'My outline and a glass of water are in front of me.',
      'The fan and the TV are off, and my phone is silenced.',
      'The microphone rests one hand span from my mouth, a little to one side.',
      'My ten-second test was clear, with no clipping.',
      'I began with five seconds of silence, to record the noise of the room.',
      'I recorded my hook, welcome, three points, recap, call to action and goodbye.',
      'After each mistake I stopped, clapped and said the whole sentence again.',
      'I saved the recording under a clear name and played it back.',
    ),
    heading('Keep the Raw Recording'),
    `Never edit your only copy. If a cut goes wrong, the raw file lets you start again. ${HOW_TO_KEEP_A_LINK}`,
    upload('Link to your raw recording', 'audio/*,video/*'),
    tip(
      'When you feel an "um" or "ano" coming, close your lips and breathe. A silent pause is easy to cut. An "um" stuck to the next word is not.',
    ),
  ],
};

/**
 * The order of the editing steps matters. Noise reduction comes first, while the silent seconds
 * still hold nothing but room noise; music goes on last, on its own track, so that cuts in the
 * voice do not tear holes in the tune. Pauses are shortened to about one second although the
 * checklist allows two, which leaves a margin. The upload pattern names video as well as audio
 * because the tip lets a learner who cannot export an MP3 hand in a video with one picture.
 */
export const create: Lesson = {
  title: 'Edit Your Finished Episode',
  description: 'Clean your voice, add music and hand in an episode of about ten minutes.',
  estimatedTime: '40 min',
  content: [
    heading('Your Task'),
    'Import your recording into Audacity or CapCut. Reduce the noise first. Audacity learns the noise from your five silent seconds; CapCut has a switch for it, which you can skip if it asks for payment. Use only a little, or your voice will sound as if it were under water. Next, find each clap and delete the bad sentence with it. Shorten long pauses to about one second, but keep your breaths. Last, put music on a second track. Hum it, play it yourself or ask a friend. Do not copy a hit song.',
    heading('What Your Episode Must Have'),
    checklist(
      'A hook, a welcome, three points, a recap, a call to action and a goodbye',
      'No wrong sentences or claps left in it',
      'No silence longer than two seconds',
      'Low background noise, and a voice that still sounds natural',
      'A voice that is equally loud from start to end, with no clipping',
      'Intro and outro music of your own, with fades, softer than your voice',
      'A length of 9 to 11 minutes',
      'One exported MP3 that plays to the end',
    ),
    heading('Hand It In'),
    upload('Link to your finished podcast episode', 'audio/*,video/*'),
    tip(
      `If your app cannot export an MP3, put one picture over the sound and export a video instead. ${HOW_TO_HAND_IN}`,
    ),
  ],
};

/**
 * The five questions describe problems instead of asking for definitions, so learners must apply
 * the words from learn. The rubric weights are 25 + 20 + 20 + 15 + 10 + 10 = 100, and that sum is
 * passed to ratingBands. If a weight changes, another has to balance it, or the argument has to
 * follow. The criteria repeat the demands of the create checklist, including the length of 9 to 11
 * minutes, so a changed requirement belongs in both lessons.
 */
export const assess: Lesson = {
  title: 'Listen Like a Stranger',
  description: 'Solve five sound problems, then score your episode.',
  estimatedTime: '15 min',
  content: [
    heading('Knowledge Test'),
    quiz(
      ask(
        'Your test recording crackles whenever you laugh. What should you do?',
        [
          'Cover it with louder music',
          'Move back and record again',
          'Move closer and record again',
          'Add a fade at the very end',
        ],
        1,
        'The crackle is clipping. It is hard to repair, so record again from a little farther away.',
      ),
      ask(
        'In the middle of your waveform is a long, flat line. What is there?',
        ['A shout', 'A silence', 'A clap', 'A song'],
        1,
        'A waveform is flat where there is no sound.',
      ),
      ask(
        'Which sound can noise reduction lower best?',
        [
          'One loud bark of a dog',
          'The hum of a refrigerator',
          'The horn of a passing bus',
          'The slam of a screen door',
        ],
        1,
        'Noise reduction works on steady sounds that stay the same.',
      ),
      ask(
        'What should the intro music do when the host starts to speak?',
        [
          'Grow louder than the voice',
          'Drop below the voice',
          'Start again from the top',
          'Stay as loud as the voice',
        ],
        1,
        'The listener must hear every word, so the music drops and then fades out.',
      ),
      ask(
        'Which line is a call to action?',
        [
          '"Welcome back to my show."',
          '"Plant one seed this weekend."',
          '"My first point is the soil."',
          '"That was all for this week."',
        ],
        1,
        'A call to action asks the listener to do one thing.',
      ),
    ),
    heading('Score Your Episode'),
    `Listen to the whole episode without looking at your outline. Note the time wherever your mind wanders or you miss a word. ${HOW_TO_SCORE}`,
    rubric(
      ['Content: a hook, three clear points, a recap and a call to action', 25],
      ['Audio quality: an even, natural voice with little noise and no clipping', 20],
      ['Editing: no wrong sentences or claps are left', 20],
      ['Music: my own intro and outro, with fades, softer than the voice', 15],
      ['Pacing: easy to follow, with no dead air', 10],
      ['Length: 9 to 11 minutes', 10],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Would my first ten seconds make a stranger stay?',
      'Can a listener name my three points afterward?',
      'Can I listen to the end without changing the volume?',
      'Do I sound as if I am talking, or as if I am reading?',
      'Did I leave out private details about myself and others?',
    ),
  ],
};

/**
 * Here the prompts go in as one array, while helpers such as questions and list take their strings
 * as separate arguments. Only the prompts are specific to this topic; reflectStep supplies
 * whatever else the step contains. They move from the choice of topic through the learner's own
 * voice, the noise and the cuts to an idea for another episode, so they make sense only after
 * recording and editing are done.
 */
export const reflect = reflectStep([
  'Why did you choose this topic, and who would enjoy it most?',
  'What surprised you when you heard your own voice?',
  'Which noise gave you the most trouble, and what did you do about it?',
  'Which cut improved your episode the most?',
  'Whose story in your community deserves an episode, and what would you ask them first?',
]);
