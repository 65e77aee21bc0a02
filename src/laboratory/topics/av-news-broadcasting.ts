/*
 * Builds the nine steps of one course on making a news report, as plain data that is put together
 * once when the module loads. Each step is a value whose content array mixes bare strings, used as
 * paragraphs, with the results of the imported builder calls, and the array order is the teaching
 * order. Question and picture constants come first because several steps use them, and a const
 * can't be read before its own line has run. Text from SAMPLE_NEWS is copied into the script
 * lesson at load time. The later steps lean on words, numbers and limits taught in the earlier
 * ones, so a change to one fact often has to be made in several steps.
 */
import { SAMPLE_NEWS } from '../../domain/laboratory/sample-news-script';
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
 * Built once and placed in both learn and see, so the two lessons hold the very same value and a
 * change here shows in both. The second argument puts the picture into words: anchor, teleprompter
 * and graphics display. Keep that sentence in step with the picture that the key 'news' selects,
 * because it names what the learner is expected to find there.
 */
const studioPicture = picture(
  'news',
  'A news studio: the anchor sits at the desk and looks at the camera, the teleprompter shows the script, and the graphics display shows the story.',
);

/**
 * Asked in the learn quiz and again in the interact quiz, so the learner meets it once right after
 * the lesson and once as a drill. The third argument is the position of the right option, counted
 * from zero: 1 points to '20 words or fewer'. If you reorder the options, move that number too, or
 * a wrong answer is marked right. The limit of 20 words is also written out in the "Write for the
 * Ear" paragraph of learn, so both have to change together.
 */
const sentenceLength = ask(
  'How long should a sentence in a news script be?',
  ['Exactly 5 words', '20 words or fewer', 'About 35 words', '50 words or more'],
  1,
  'Listeners cannot go back and read again, so each sentence carries one short idea.',
);
/**
 * Only the question and its explanation are shared, not a whole ask() value, because interact and
 * assess list the same four sentences in different orders. The right one, "Students plant fifty
 * trees.", is at position 2 in interact and at position 1 in assess. Each call therefore carries
 * its own index, which must follow its own list.
 */
const TENSE_QUESTION = 'Which sentence is active and in the present tense?';
/**
 * Fits both option lists because it quotes the right sentence and never mentions a position. It
 * depends on that sentence having "students" as the doer and "plant" as the verb, so new options
 * need a new explanation. The three wrong options each break a rule: "Students planted" is active
 * but past, "are planted" is present but passive, and "were planted" is both past and passive.
 */
const TENSE_EXPLANATION = 'The doers, the students, come first, and "plant" is in the present tense.';
/**
 * Closes the quiz in both interact and assess. The right option is at position 1, "A stand-up".
 * The other three are also words from the vocabulary of learn, so the learner has to tell taught
 * terms apart and can't just pick the only familiar one. The explanation compares a stand-up with
 * a voiceover, so keep "A voiceover" among the options if you change them.
 */
const standUp = ask(
  'A reporter speaks to the camera from the flooded street that she is reporting on. What is this called?',
  ['A voiceover', 'A stand-up', 'A lower third', 'A slug'],
  1,
  'In a stand-up we see the reporter at the place of the story. In a voiceover we only hear her.',
);

/**
 * Gives the words and rules that the other steps rely on. Counts in the prose are typed by hand
 * and must match the lists: six segments, three writing rules, seven vocabulary entries and seven
 * workers, the last of which is mentioned only in the tip. Adding a worker to the list, for
 * example, means changing "seven workers" in the tip as well. Each vocabulary entry is a word, its
 * meaning and a sentence that uses it, in that order. The quiz comes last because its three
 * questions, on B-roll, sentence length and the lower third, are answered by the text above them.
 */
export const learn: Lesson = {
  title: 'How the News Gets on Air',
  description: 'Learn the parts of a newscast, the people who make it and how they write.',
  estimatedTime: '25 min',
  content: [
    heading('What Is News Broadcasting?'),
    'News broadcasting is telling many people what is happening, by TV, radio or the internet. One whole news program is called a newscast. When a typhoon is coming, families listen to it to decide whether to stay or leave. That is why news must be true, clear and on time.',
    'News gives facts, not opinions. "The canteen opens at seven" is a fact, because anyone can check it. "The canteen has the best lumpia" is an opinion. A whole team of reporters, writers and camera operators works behind the one face that you see. They check each fact with a source: a person or a document that really knows.',
    heading('The Six Segments of a Newscast'),
    list(
      'Opening and headlines: a greeting, then one line about each big story. A segment is one part of the program, and this one makes people stay.',
      'Top story: the news that matters most today, such as a suspension of classes.',
      'Other news: shorter reports from the community, the country and the world.',
      'Weather: what to expect and what to do, such as "Bring an umbrella this afternoon."',
      'Sports and features: games, culture and inspiring people, such as a student who weaves banig.',
      'Closing: a last reminder, a thank-you and a goodbye.',
    ),
    heading('Write for the Ear'),
    'A reader can read a sentence twice. A listener hears it only once. So follow three rules. First, keep it short: one idea in 20 words or fewer. Second, use the active voice, which puts the doer first. Say "Volunteers clean the river," not "The river is cleaned by volunteers." Third, use the present tense when it is true, because it tells what is new: "The library opens today." A news team also has its own words. Here are seven.',
    vocabulary(
      [
        'Anchor',
        'The person in the studio who presents the newscast and introduces each report.',
        'The anchor says, "Here is Rina with the details."',
      ],
      [
        'B-roll',
        'Extra video that shows what the words are about.',
        'While we hear about the harvest, the B-roll shows farmers drying palay.',
      ],
      [
        'Lower third',
        'A strip of text near the bottom of the screen that gives a name and a title.',
        'The lower third reads "Rina Abad, Student Reporter".',
      ],
      [
        'Package',
        'A complete, edited report with voice, video and text.',
        'Her two-minute package on Brigada Eskwela is ready to play.',
      ],
      [
        'Voiceover',
        'Words from a speaker whom we hear but do not see.',
        'We see the parade and hear the voiceover describe it.',
      ],
      [
        'Stand-up',
        'The part where the reporter speaks to the camera at the place of the story.',
        'Rina records her stand-up beside the new water tank.',
      ],
      [
        'Slug',
        'A short working name for a story, written at the top of its script.',
        'The slug of the story is WATER TANK.',
      ],
    ),
    heading('Who Does What?'),
    list(
      'The producer chooses the stories, their order and their length.',
      'The reporter goes to the place, asks questions and checks the facts.',
      'The writer turns the facts into a script, the exact words to be spoken.',
      'The anchor reads the script from a teleprompter, a screen at the camera where the words roll by.',
      'The camera operator keeps the picture steady, bright and sharp.',
      'The video editor joins the shots and adds graphics: titles, maps and lower thirds.',
      'The director tells everyone when to start and which camera is on.',
    ),
    tip(
      'Watch ten minutes of a national newscast, such as TV Patrol or 24 Oras, with your family. Name each segment as it begins. Which of the seven workers can you see, and which stay hidden?',
    ),
    studioPicture,
    heading('Check Yourself'),
    quiz(
      ask(
        'What is B-roll?',
        [
          'The second story of a newscast',
          'Extra video that shows the story',
          'The music that opens the program',
          'A spare copy of the news script',
        ],
        1,
        'B-roll lets viewers see the thing that they are hearing about.',
      ),
      sentenceLength,
      ask(
        'What does a lower third tell the viewer?',
        [
          'How long the report will be',
          'Who is speaking on screen',
          'Which camera is in use',
          'What the anchor must read',
        ],
        1,
        'It is the strip near the bottom of the screen with a name and a title.',
      ),
    ),
  ],
};

/**
 * Shows the terms from learn at work in one report, so it reads best after that step. The intro
 * promises "the same five things", which are the five list entries, and the first entry says that
 * the quoted sentence has nine words, so count again if you reword it. VIEWING_TIPS is spread so
 * that its entries become separate items of content; without the three dots the whole array would
 * sit there as a single nested item. The pace of 150 words a minute given here is the base for the
 * script length in follow and for a true-or-false item in interact.
 */
export const see: Lesson = {
  title: 'Take a News Report Apart',
  description: 'Follow one report from its first line to its last, and see how an anchor earns trust.',
  estimatedTime: '15 min',
  content: [
    studioPicture,
    'Here is a one-minute report that a school news team could make. The school has a new tank that collects rain. Picture each moment, then look for the same five things in any newscast that you watch.',
    list(
      'The first sentence. The anchor says, "Our school now saves rain to water its garden." In nine words we know the main fact. The details can wait.',
      'The B-roll. The picture changes to rain running into the tank, then to a student filling a pail. Each shot lasts about four seconds and matches the voiceover.',
      'The source. The garden teacher explains, "One full tank lasts us two weeks." We hear it from the person who knows.',
      'The lower third. Her name and job appear as she starts to speak. They stay for five seconds, long enough to read twice.',
      'The stand-up. The reporter stands beside the tank, says what happens next and gives her own name. We can see that she was really there.',
    ),
    heading('What Good Anchors Do'),
    'Good anchors sit tall and keep their hands calm. They look into the lens, the glass eye of the camera, so each viewer feels spoken to. They say about 150 words a minute and take a breath at every period. They stress the words that carry the news: "Classes start at NINE tomorrow." Their face fits the story, so they do not smile about a fire. When they trip on a word, they say it again correctly and go on.',
    ...VIEWING_TIPS,
  ],
};

/**
 * The example is read from SAMPLE_NEWS, but the sentences around it describe that text by hand.
 * They say that the lead puts the doers first and uses "join", that the body has two sentences,
 * the first on how and the second on who and why, that the whole takes about half a minute, and
 * that the reporter is a "he". Check each of these if the sample changes. At 150 words a minute,
 * half a minute is about 75 words. The four cues follow the order greeting, lead, body, close. In
 * the checkpoint, the second text suits a learner who has a script and the third one who is stuck.
 */
export const follow: Lesson = {
  title: 'Write Your First News Script',
  description: 'Turn one real school event into a script, with a worked example beside you.',
  estimatedTime: '20 min',
  content: [
    heading('Step 1: Choose a School Story'),
    'Pick something new that matters to your schoolmates: a contest, a clean-up or a new reading corner. Write a slug of two words at the top of your paper. Then answer six questions: Who? What? When? Where? Why? How? Ask someone who took part, and check the spelling of every name.',
    tip(
      'Ask questions that cannot be answered with yes or no. "Why did you start this project?" gives you a sentence that you can use. "Was it fun?" gives you only "Opo."',
    ),
    heading('Step 2: Write the Lead'),
    'The lead is the first sentence of the story. It says who does what, where and when. Imagine that you run into the classroom to tell a friend the news. What would you say first? That is your lead. Put a short greeting before it.',
    `Here is an invented story with the slug BOOK PARADE. The greeting is: "${SAMPLE_NEWS.greeting}" The lead is: "${SAMPLE_NEWS.lead}" The doers come first, and "join" is in the present tense.`,
    heading('Step 3: Write the Body'),
    'The body explains how and why. Put the most important detail first, and give each detail its own sentence. Name your source, with the job before the name. Write numbers in the way that you say them. For a one-minute report you need about eight sentences here.',
    `Our short example has two: "${SAMPLE_NEWS.body}" The first tells how, and gives the listener a picture. The second tells who is behind the event, and why.`,
    heading('Step 4: Write the Close'),
    'The close tells what happens next, or what viewers can do. End with a sign-off: the name of your program and your own name. Do not add your opinion. Let the viewers decide what they think.',
    `The example ends like this: "${SAMPLE_NEWS.close}" The whole example takes about half a minute to read. Aim for at least 150 words, which is about one minute.`,
    warning(
      'Never invent a fact or a quotation for your own report, and never report gossip. If you cannot check something, leave it out. Ask people before you film or name them.',
    ),
    heading('Step 5: Add Production Notes'),
    'Production notes, or cues, say what the viewer sees. Write them in square brackets, beside the sentence that they belong to. Nobody reads them aloud. Later they become your list of shots to film. The book parade needs four:',
    list(
      '[ON CAMERA] beside the greeting: we see the reporter.',
      `[LOWER THIRD: ${SAMPLE_NEWS.reporter}, Student Reporter] beside the lead: his name appears.`,
      '[B-ROLL: students in costume] beside the body: his words become a voiceover.',
      '[STAND-UP: school gate] beside the close: he signs off at the place of the story.',
    ),
    checkpoint(
      'Have you written a script with a lead, a body, a close and cues?',
      'Read it aloud once. If you run out of breath in a sentence, cut that sentence in two.',
      'Begin with one line: who does what, where and when. Add one sentence for how, one for why and one for what comes next. Then ask your source for more details.',
    ),
  ],
};

/**
 * The description promises six activities, and there is one under each heading: quiz, matching,
 * true or false, ordering, fill in the blank and flashcards. The answer sits inside the data in a
 * different way for each. A matching pair holds a word and its own meaning, a true-or-false entry
 * holds a statement, its truth value and the reason, and ordering takes its steps already in the
 * right order. Those steps are worded so that one leads to the next: "Record the rehearsed report"
 * can only follow the rehearsal. Two blanks mention a hyphen because their stored answers,
 * 'B-roll' and 'stand-up', contain one.
 */
export const interact: Lesson = {
  title: 'Newsroom Drills',
  description: 'Six activities on the words, the writing and the order of news work.',
  estimatedTime: '15 min',
  content: [
    heading('Choose the Best Answer'),
    quiz(
      ask(
        'Your script says, "Parents repaint the classrooms." Which B-roll fits best?',
        [
          'The anchor sitting at the desk',
          'A father painting a wall',
          'The flag in front of the school',
          'Students eating their lunch',
        ],
        1,
        'Good B-roll shows exactly what the words say.',
      ),
      sentenceLength,
      ask(
        'Which text makes a good lower third?',
        [
          'Good morning to all our viewers',
          'Nora Salcedo, School Nurse',
          'Cut to the clinic door here',
          'Please wash your hands often',
        ],
        1,
        'A lower third gives the name and the title of the speaker.',
      ),
      ask(
        TENSE_QUESTION,
        [
          'Fifty trees were planted by students.',
          'Students planted fifty trees.',
          'Students plant fifty trees.',
          'Fifty trees are planted by students.',
        ],
        2,
        TENSE_EXPLANATION,
      ),
      standUp,
    ),
    heading('Match Each Word with Its Meaning'),
    matching(
      ['Anchor', 'Presents the program'],
      ['Package', 'A complete, edited report'],
      ['Voiceover', 'A speaker heard, not seen'],
      ['Slug', 'The working name of a story'],
      ['Lower third', 'A name strip on screen'],
    ),
    heading('True or False?'),
    trueFalse(
      [
        'The lead gives the most important fact first.',
        true,
        'Someone who hears only the first sentence should still know what happened.',
      ],
      [
        '"Our team is the best in town" is a fact that belongs in a news report.',
        false,
        'It is an opinion. "Our team wins the final, 52 to 48" is a fact that can be checked.',
      ],
      [
        'The anchor reads the cues in square brackets aloud.',
        false,
        'Cues tell the team what to show. Only the other words are spoken.',
      ],
      [
        'A script of 300 words takes about two minutes to read on air.',
        true,
        'Anchors say about 150 words a minute, and 300 is two times 150.',
      ],
      [
        'When you trip on a word, you should stop and laugh.',
        false,
        'Say the word again correctly and go on. Viewers quickly forget a calm correction.',
      ],
    ),
    heading('From Idea to Broadcast'),
    ordering(
      'Choose the story',
      'Gather and check its facts',
      'Write the script from the facts',
      'Rehearse the finished script',
      'Record the rehearsed report',
      'Edit the recording',
      'Broadcast the edited package',
    ),
    heading('Fill in the Blank'),
    fillBlank(
      ['Extra video that shows what the words are about is called ___ (write it with a hyphen).', 'B-roll'],
      [
        'A reporter who speaks to the camera at the place of the story is doing a ___ (write it with a hyphen).',
        'stand-up',
      ],
      ['The short working name at the top of a script is the ___.', 'slug'],
    ),
    heading('Say the Meaning, Then Flip the Card'),
    flashcards(
      ['Anchor', 'The person in the studio who presents the newscast and introduces the reports.'],
      ['B-roll', 'Extra shots that let viewers see what they are hearing about.'],
      ['Package', 'A finished report: voice, video and text, edited together.'],
      ['Voiceover', 'Words that we hear while the picture shows something other than the speaker.'],
      ['Stand-up', 'The reporter on camera, at the place where the story happens.'],
    ),
  ],
};

/**
 * The one step here that sets the simulation field, and its text describes how that studio
 * behaves: the button names, the speeds, the sample shown for an empty box and the fact that
 * nothing is saved. If the studio changes, this wording has to change with it. The task order
 * matters. The sample is loaded before it is read, and "Load Script" comes before each new speed
 * because, as the text explains, loading returns to the first line and a new speed counts from the
 * next start. The lower third is shown before it is hidden, with the five seconds taught in see
 * between the two.
 */
export const simulate: Lesson = {
  title: 'Sit at the Anchor Desk',
  description: 'Rehearse with a teleprompter and put your name on screen.',
  estimatedTime: '30 min',
  simulation: 'news-studio',
  content: [
    heading('Rehearse in the News Studio'),
    'The studio above is for rehearsal. It does not use your camera or microphone, and it records nothing. The LIVE badge is only part of the set. Your script is not saved here, so keep your paper copy.',
    'Type only the spoken words in the script box, without the cues, and press "Load Script". If you leave the box empty, you get the book parade story. Set the speed before you start; a new speed works from the next start. To go back to the first line, press "Load Script" again.',
    tip(
      'Hold the phone at the height of your eyes, and start at speed 1. The right speed lets you breathe at every period. If you have to chase the words, it is too fast.',
    ),
    heading('Your Seven Tasks'),
    checklist(
      'Leave the script box empty and press "Load Script".',
      'Set the speed to 1, press "Start Teleprompter" and read the sample aloud.',
      'Try speed 2 and speed 3, with "Load Script" before each try. Keep the clearest of the three.',
      'Type your own script and load it.',
      'Type your name and title, press "Show Lower-Third" and look at the picture above.',
      'Count five seconds, then press "Hide Lower-Third".',
      'Read your whole script to someone, and ask them to tell you its main fact.',
    ),
  ],
};

/**
 * Follows the rehearsal and supplies the raw material for create, which starts from the best take
 * and the B-roll filmed here. The checklist asks for three B-roll shots while create needs at
 * least two, which leaves one to spare. Ten steady seconds for each shot also leave room to trim,
 * since see speaks of shots of about four seconds. The advice on keeping a link stands just before
 * the upload because that field asks for a link to the take. Its second argument is a MIME pattern
 * that covers video of any format.
 */
export const practice: Lesson = {
  title: 'Record Your Report',
  description: 'Set up a phone, record your script and choose your best take.',
  estimatedTime: '30 min',
  content: [
    heading('Turn a Corner into a Studio'),
    'You need a plain wall, a window and a quiet moment. Light must fall on your face; a window behind you turns you into a shadow. For a teleprompter, write your script in big letters and tape it just under the lens. One try at recording is called a take. Even professionals need several.',
    checklist(
      'The electric fan, the TV and the radio are off.',
      'The window or lamp is in front of me, and a plain wall is behind me.',
      'The phone stands sideways on books or a tripod, at the height of my eyes.',
      "The phone is about one arm's length away and shows me from the chest up.",
      'I recorded one test sentence and could hear every word.',
      'I looked at the lens and kept still for two seconds before and after speaking.',
      'I recorded my whole script at least twice.',
      'I asked permission from everyone whom I filmed.',
      'I filmed three B-roll shots for my cues, each steady for ten seconds.',
    ),
    heading('Keep Your Best Take'),
    `Watch your takes and choose the one where every fact is right and every word is clear. ${HOW_TO_KEEP_A_LINK}`,
    upload('Link to your best take', 'video/*'),
    tip(
      'Did a tricycle roar past in the middle? Wait for quiet, then say that whole sentence again. You can cut the bad one out and hide the cut under B-roll.',
    ),
  ],
};

/**
 * The checklist sets out what assess later scores, so the two have to agree: an opening, a lower
 * third and a closing graphic, at least two matching B-roll shots, 1080p, and a length of one to
 * three minutes. That length appears in the description and the tip here, and again in the rubric
 * and the last question of assess. If you change it to four minutes, for example, all of those
 * places need the new number. The hand-in advice is joined to the tip on length, after the upload
 * field, so it is read once the video is finished.
 */
export const create: Lesson = {
  title: 'Edit Your News Package',
  description: 'Join your take, your B-roll and your graphics into a report of one to three minutes.',
  estimatedTime: '40 min',
  content: [
    heading('Your Task'),
    'Open CapCut or another video editor, and put your best take on the timeline. Cut away the waiting and the mistakes. Next, place each B-roll shot on top of the sentence that it shows; many editors call this an overlay. Turn the sound of the B-roll down, so that your voice goes on under it. Then use the text tool for the opening title, the lower third and the closing card. Use the same font and the same two colors for all three.',
    heading('What Your Broadcast Must Have'),
    checklist(
      'An opening graphic with the name of your program, about 3 seconds long',
      'A lead, a body and a close, with checked facts and a named source',
      'You on camera, looking at the lens, in a bright and steady picture',
      'A lower third with your name and title, shown for about 5 seconds',
      'At least two B-roll shots that match the words',
      'Clear speech, with the mistakes and long pauses cut out',
      'A closing graphic that thanks your source and helpers',
      'One exported video in 1080p, with every name spelled correctly',
    ),
    heading('Hand It In'),
    upload('Link to your finished news broadcast', 'video/*'),
    tip(
      `Keep it between one and three minutes. If it is too long, cut the least important detail, never the lead. ${HOW_TO_HAND_IN}`,
    ),
  ],
};

/**
 * Has two parts: a quiz on the whole topic, then the learner's own scoring of the finished report.
 * The six rubric rows add up to 20 + 20 + 15 + 15 + 15 + 15 = 100, and ratingBands(100) is given
 * that total as a separate number. Nothing ties the two together, so if you raise Graphics from 15
 * to 20, the rows reach 105 while the bands still end at 100. In the quiz, the question about the
 * coach has its answer at position 2, unlike the others, which have it at position 1. The closing
 * questions look again at rules from the earlier steps, such as a lower third that can be read
 * twice.
 */
export const assess: Lesson = {
  title: 'Is It Ready for Air?',
  description: 'Test what you know, then judge your report as a producer would.',
  estimatedTime: '15 min',
  content: [
    heading('Knowledge Test'),
    quiz(
      ask(
        'Why does a news script use short sentences?',
        [
          'They make the story seem more serious',
          'Listeners hear each one only once',
          'They leave more room for opinions',
          'Cameras can record only short clips',
        ],
        1,
        'Writing for the ear means that every sentence is understood the first time.',
      ),
      ask(
        'You cut a mistake, and now your head jumps in the picture. What can hide the cut?',
        ['A longer slug', 'A B-roll shot', 'A louder voice', 'A new sign-off'],
        1,
        'B-roll covers the picture while your voice goes on under it.',
      ),
      ask(
        'A coach starts to speak, but viewers do not know who he is. What do you add?',
        ['A headline', 'A closing card', 'A lower third', 'A teleprompter'],
        2,
        'A lower third shows his name and title while he speaks.',
      ),
      ask(
        TENSE_QUESTION,
        [
          'Students planted fifty trees.',
          'Students plant fifty trees.',
          'Fifty trees are planted by students.',
          'Fifty trees were planted by students.',
        ],
        1,
        TENSE_EXPLANATION,
      ),
      standUp,
    ),
    heading('Score Your Broadcast'),
    `Play your report once with your eyes closed, to judge the words. Then play it without sound, to judge the pictures. ${HOW_TO_SCORE}`,
    rubric(
      ['Script quality: a lead, a body and a close, with checked facts and a source', 20],
      ['Delivery on camera: eyes on the lens and clear speech', 20],
      ['Video quality: bright, steady and in 1080p', 15],
      ['Editing: no mistakes or long pauses, and two matching B-roll shots', 15],
      ['Graphics: an opening, a lower third and a closing', 15],
      ['Overall professionalism: correct names, no gossip, one to three minutes', 15],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Is every sentence short and active, and in the present tense where it can be?',
      'Do I look at the lens and pause at each period?',
      'Can I read my lower third twice before it goes?',
      'Do my opening and closing graphics look like parts of one program?',
      'Is my report between one and three minutes long?',
    ),
  ],
};

/**
 * Passes only its questions, as one array, where questions() in assess takes them as separate
 * arguments. No title, description or time is set here, so anything of that kind has to come from
 * reflectStep, and the type of this value is whatever that helper returns. The first four
 * questions look back over the work in the order it was done: choosing the story, checking facts,
 * reading the script aloud and recording several takes. The last one turns the habit of checking
 * towards news that the learner receives.
 */
export const reflect = reflectStep([
  'Why did your schoolmates need to hear this story?',
  'How did you make sure that your facts were true?',
  'Which sentence did you change after reading it aloud, and why?',
  'What was different between your first take and your best take?',
  'What will you check the next time that someone shares news with you online?',
]);
