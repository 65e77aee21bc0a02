/*
 * Builds the nine lessons of a topic on timing song lyrics for a sing-along video, as data for
 * loadSteps in index.ts to attach to the topic. One rule runs through the steps: a tap marks the
 * moment when a line begins, and the number of lines has to match the number of parts in the
 * music. Follow practises this on two lines, simulate and practice extend it to a whole song, and
 * create and assess ask for at least 30 seconds of it. A second thread, which songs and recordings
 * may be used, starts in learn and returns in the quiz, the task and the rubric.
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
 * Separates three cases that later steps rely on: a traditional song, a new recording of such a
 * song, and a song often credited to a composer. That is why "Magtanim Ay Di Biro" is kept for
 * practice here and comes back as the first exercise in simulate, while create asks for a folk
 * song. The contrast tip rules out yellow on white, which matters because the studio shows the
 * line being sung in yellow. "Highlight" and "Public domain" have to keep their wording close to
 * the questions in interact.
 */
export const learn: Lesson = {
  title: 'Words That Arrive on Time',
  description: 'Learn what a karaoke video is made of, and which songs you may use.',
  estimatedTime: '15 min',
  content: [
    heading('What Is Karaoke?'),
    'Karaoke is singing along with music while the words appear on a screen. The name is Japanese and means "empty orchestra": the band plays, but the place of the singer is empty. In the Philippines we often call it videoke, and few birthdays or fiestas go without it. Behind every song is a person who decided exactly when each line lights up. In this laboratory, that person is you.',
    heading('The Five Parts of a Lyric Video'),
    list(
      'Instrumental track: the music without the lead voice. It gives the singer the beat and the tune.',
      'Lyrics: the words of the song, cut into short lines. One line should fit in one breath.',
      'Timing: the moment when each line lights up. Even one second late, it leaves the singer behind.',
      'Visuals: the background and the colors. They set the mood, but must not hide the words.',
      'Typography: the shape and size of the letters. Big, plain letters can be read from across the room.',
    ),
    heading('Why We Use Folk Songs'),
    'A new song belongs to the people who made it. This right is called copyright, and it means that you need their permission to copy the song. Traditional folk songs were passed down for so long that they belong to everyone. Our studio has three: "Bahay Kubo", about a vegetable garden; "Leron Leron Sinta", about picking fruit; and "Tong Tong Tong Pakitong Kitong", about a crab. The fourth song, "Magtanim Ay Di Biro", is about planting rice. It is often credited to a composer, so use it only for practice here.',
    vocabulary(
      [
        'Minus-one',
        'A recording of a song with one part left out: the lead voice.',
        'Lea sang at the program with a minus-one.',
      ],
      [
        'Sync',
        'To make two things happen at the same moment. It is short for synchronize.',
        'I sync each line with its first note.',
      ],
      [
        'Highlight',
        'The bright color that marks the words to sing now.',
        'The yellow highlight moves from "Bahay" to "kubo".',
      ],
      [
        'Public domain',
        'Works that no one owns, so that everyone may use them.',
        'The traditional words of "Bahay Kubo" are in the public domain.',
      ],
    ),
    tip(
      'Lyrics are easy to sing from when they have strong contrast: light letters on a dark background, or dark on light. White on deep blue works. Yellow on white does not.',
    ),
    warning(
      "An old song can have a new recording, and that recording has an owner. Do not use someone else's recording without permission, even of a folk song. Use the studio's music, or play your own.",
    ),
  ],
};

/**
 * The picture is built in place, since no other lesson in this topic uses it. The paragraph after
 * it depends on what it shows: the reader moves a finger along the first two lines and is asked
 * about "munti" and "Ang halaman", so a drawing with other words would break the exercise. The
 * four list entries match the count in their heading. The first one, showing the next line early,
 * is asked again as a true or false statement in interact.
 */
export const see: Lesson = {
  title: 'Read the Screen Like a Singer',
  description: 'See how a lyric video guides a singer from one line to the next.',
  estimatedTime: '10 min',
  content: [
    heading('A Demo with "Bahay Kubo"'),
    picture(
      'karaoke',
      'A lyric screen: the highlight marks the word to sing now, and the next line waits below. On the timeline, each tap marks the start of a line.',
    ),
    'Sing the first two lines slowly, and move your finger under the words in the picture. Your finger is doing the job of the highlight. Did your eyes jump to "Ang halaman" while your mouth was still on "munti"? Singers always read ahead. A good lyric video is built around that habit.',
    heading('Four Things to Notice'),
    list(
      'The next line is on screen before it is needed. The singer has time to read it and take a breath.',
      'The highlight has a color of its own. A singer who looks away can find the place again at once.',
      'The background is dark and calm. A busy photo of vegetables would suit the song, but it would hide the letters.',
      'The lines are short and large. Each one ends where the singer breathes, never in the middle of a word.',
    ),
    questions(
      'What would happen if each line appeared only after its first note?',
      'Hold the picture as far away as you can. Which word can you still read best, and why?',
      'Which background and highlight colors would you choose for a song about the sea?',
    ),
  ],
};

export const follow: Lesson = {
  title: 'Sync Your First Two Lines',
  description: 'Read the steps here, try them in the SIMULATE step, then come back.',
  estimatedTime: '15 min',
  content: [
    heading('Two Lines of "Bahay Kubo"'),
    'Go to SIMULATE and choose "Bahay Kubo". Press "Play / Pause" and only listen. The tune is simpler than the one you know, and it comes in parts with a short pause after each. The button now says "Playing...". Press it to stop, and once more to start from the beginning. Press "Sync Line" at once, on the first note. That times "Bahay kubo, kahit munti". After about eight seconds comes the first pause. Press "Sync Line" on the first note after it. That times "Ang halaman doon". Scroll down to the "Sync Timeline", then come back here.',
    checkpoint(
      'Did bars 1 and 2 of the Sync Timeline turn green?',
      'You have synced two lines. Every other line is done in the same way.',
      '"Sync Line" works only while the music plays. Press "Reset Sync", then "Play / Pause", and tap once at the start and once after the first pause.',
    ),
    tip(
      'Tap when a line begins, not when it ends. While you sync, the lit line is the one that is waiting for your next tap. Breathe in during the pause, as a singer would, and tap as you start to sing.',
    ),
    warning(
      'A late tap makes the singer miss the first word. An early tap makes the singer rush ahead of the music. One extra tap pushes every later line out of place, so reset and try again.',
    ),
  ],
};

/**
 * In each ask the last number but one argument is a zero-based index, and here it is 1 four times,
 * so the second option is the right one: "The lead voice" or "On the first note of the line". The
 * explanation of the song question speaks of "the other three", so it has to change if an option
 * is added or removed. The two trueFalse entries take opposite values, and the first restates the
 * difference between a song and its recording that learn explains. Both fillBlank answers come
 * from the vocabulary there.
 */
export const interact: Lesson = {
  title: 'Sound Check',
  description: 'Check what you know about timing, reading and choosing songs.',
  estimatedTime: '10 min',
  content: [
    heading('Test Your Karaoke Knowledge'),
    quiz(
      ask(
        'What is left out of a minus-one?',
        ['The drums', 'The lead voice', 'The last verse', 'The steady beat'],
        1,
        'The lead voice is left out, so that you can sing that part.',
      ),
      ask(
        'When should you press "Sync Line"?',
        [
          'When the line has ended',
          'On the first note of the line',
          'On every word of the line',
          'In the middle of the line',
        ],
        1,
        'One tap marks the moment when one line begins.',
      ),
      ask(
        'Which song is a traditional folk song that is free for your school project?',
        ['"Pantropiko"', '"Leron Leron Sinta"', '"Raining in Manila"', '"Gento"'],
        1,
        'It has been passed down for generations. The other three are modern songs with owners.',
      ),
      ask(
        'Which lyrics are the easiest to read?',
        [
          'Yellow letters on white',
          'White letters on dark blue',
          'Dark blue letters on black',
          'Green letters on a leafy photo',
        ],
        1,
        'Light letters on a plain, dark background have the strongest contrast.',
      ),
    ),
    trueFalse(
      [
        'You may copy any recording of a folk song, because the song is old.',
        false,
        'The song belongs to everyone, but a recording belongs to the people who made it.',
      ],
      [
        'The next line should be on screen before it is time to sing it.',
        true,
        'Singers read ahead, and they need a moment to breathe.',
      ],
    ),
    fillBlank(
      ['The bright color that marks the words to sing now is called the ___.', 'highlight'],
      ['Songs that no one owns are in the public ___.', 'domain'],
    ),
  ],
};

export const simulate: Lesson = {
  title: 'Work in the Karaoke Studio',
  description: 'Choose a song, sync every line, style it and watch the preview.',
  estimatedTime: '20 min',
  simulation: 'karaoke-studio',
  content: [
    heading('From Song to Preview'),
    'Choose a song and check its words in the "Lyrics Editor". Each line in that box needs one tap. Play the music and sync the lines. When every bar is green, press "Preview" and sing along. The studio shares the time of each line equally among its words, and the last line lasts until the music ends. Under "Style Options", choose your colors and a font size. Keep the background dark, because the line being sung is always yellow. Press "Save" before you leave; "Load" brings your work back.',
    tip(
      'Start with "Magtanim Ay Di Biro". Its music has four parts, one for each line. The other songs have six parts. For those, type two more lines of the song, or repeat the last two.',
    ),
    warning(
      'This music is synthesized: your browser makes it from simple tones and clicks. It is a practice tune, not a recording, so it differs from the melody that you know. The studio does not record your voice or export a video.',
    ),
  ],
};

/**
 * Works as a loop: preview, mark the lines as early, late or right, then tap the whole song again.
 * A single line isn't corrected by itself; the new round of taps replaces the old one, so the
 * paper notes are what carries the findings over. The checklist puts counting the parts first,
 * because the number of lines has to be right before any tapping is worth doing.
 * HOW_TO_KEEP_A_LINK is joined on through a template literal, so its wording lives in ./shared.
 */
export const practice: Lesson = {
  title: 'Sync a Whole Song',
  description: 'Time every line by yourself, then find and fix the weak ones.',
  estimatedTime: '15 min',
  content: [
    heading('Sync, Check, Sync Again'),
    `Go back to SIMULATE and take a song that you have not synced yet. During the preview, mark each line on paper as early, late or right. Then play the song and tap all the lines again; your new taps replace the old ones. When it is right, take a screenshot or a screen recording. ${HOW_TO_KEEP_A_LINK}`,
    checklist(
      'I listened once and counted the parts of the music.',
      'I have one correctly spelled line for each part.',
      'I synced every line, and all the bars are green.',
      'I previewed the song and marked the early and late lines.',
      'I synced it again until each line began on its note.',
      'I saved my project and took a screenshot or a recording.',
    ),
    upload('Link to a screenshot or recording of your synced song', 'audio/*,video/*,text/plain'),
  ],
};

/**
 * The limit of 30 seconds stands in the description, in the task and in the rubric of assess, and
 * has to be changed in all three. The studio exports no video, so the task has the reader film the
 * preview from outside. The last paragraph gives a way through without recording: screenshots of
 * the lyrics and the green timeline, plus the second at which each line begins, which shows the
 * same timing in writing. The listed apps are optional, and the tip says so before it gives its
 * cautions.
 */
export const create: Lesson = {
  title: 'Make Your Karaoke Lyric Video',
  description: 'Finish at least 30 seconds of a folk song that your class could sing from.',
  estimatedTime: '25 min',
  content: [
    heading('Your Task'),
    `In the studio, sync at least 30 seconds of one folk song. Spell every word correctly, and choose readable colors that fit its story. Add one idea of your own, such as another traditional verse or your own singing. Then film the preview with a screen recorder or a second phone. Add two sentences: what is the song about, and why did you choose those colors? ${HOW_TO_HAND_IN}`,
    heading('More Tools and Sources, If You Want Them'),
    list(
      'BandLab: records your voice and an instrument on separate tracks.',
      'Smule: a singing app, where you can study how lyrics are shown.',
      'StarMaker: another singing app, with lyrics that follow the music.',
      'CapCut: a video editor for trimming your recording and adding a title.',
      "Your phone's voice recorder: enough to record your own minus-one, which the studio can play.",
      'Your music book or your grandparents: good sources for more verses and for songs of your region.',
    ),
    tip(
      'You need none of these apps. Singing apps have age rules, public profiles and paid songs, so ask an adult first. Do not pay, post in public or chat with strangers.',
    ),
    upload('Link to your finished karaoke lyric video', 'audio/*,video/*,image/*'),
    'No app that can record? Hand in screenshots of your lyrics and your green timeline instead. Watch the preview with a clock and write the second at which each line begins. Then say which app you would use to add a voice, and why.',
  ],
};

/**
 * The points are 20 + 25 + 20 + 15 + 10 + 10 = 100, equal to the argument of ratingBands. Timing
 * carries the most weight, as the skill that follow, simulate and practice train. The folk song
 * row joins two conditions, the length from create and the right to use the music from learn, so a
 * change to either lesson reaches this row. The last question repeats the check on rights for
 * every sound, which includes a voice or instrument that the reader added.
 */
export const assess: Lesson = {
  title: 'Can Someone Sing from It?',
  description: 'Let another person try your video, then score it.',
  estimatedTime: '10 min',
  content: [
    heading('Score Your Lyric Video'),
    rubric(
      ['Lyrics: correct spelling, in lines that fit one breath', 20],
      ['Timing: every line lights up on its first note', 25],
      ['Visual design: large letters, strong contrast and a clear highlight', 20],
      ['Folk song: 30 seconds or more of a traditional song, with music that I may use', 15],
      ['Creativity: one idea of my own', 10],
      ['Reflection: I explained the song and my colors', 10],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Could someone sing from my video without my help?',
      'Is any line still early or late?',
      'Can the words be read from two steps away?',
      'Do my colors fit the story of the song?',
      'Am I allowed to use every sound in my video?',
    ),
  ],
};

/**
 * Calls reflectStep with the prompts alone, unlike the sound effects and visual novel topics,
 * which also pass { shortTip: true }; the helper's default applies here. The fourth prompt returns
 * to ownership, the idea that learn opens with its folk songs, and the second and third look back
 * on the syncing and the preview.
 */
export const reflect = reflectStep([
  'What does your song tell about Filipino life?',
  'Which line was the hardest to sync, and what helped you to catch it?',
  'What did you change after watching your preview?',
  'Why does it matter who owns a song or a recording?',
  'Which song of your own region should younger children learn, and who could teach it to you?',
]);
