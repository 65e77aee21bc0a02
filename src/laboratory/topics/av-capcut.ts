/*
 * Holds the lessons of a video editing topic as plain data, built once when the module loads. A
 * lesson's content is an array that mixes paragraphs, written as bare strings, with blocks made by
 * the shared helpers, and its order is the reading order. The lessons lean on each other: terms
 * explained in the first return in the activities, the practice job points back to the guided
 * edit, and the final rubric scores what the creation task asks for. Step names such as FOLLOW and
 * SIMULATE stand in the prose as ordinary words, so renaming a step means searching the text too.
 */
import {
  ask,
  checklist,
  checkpoint,
  fillBlank,
  flashcards,
  heading,
  type Lesson,
  list,
  matching,
  ordering,
  picture,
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
 * One block, used by two lessons: learn places it after the list of screen areas, and see opens
 * with it. Both arrays hold the same object, so a change to the key or the description shows in
 * both places, and code that altered the block for one lesson would alter it for the other. The
 * second argument puts the picture into words and names the preview, the timeline and the toolbar.
 * Keep it in step with the drawing, and keep the key in step with the pictures that the helper
 * knows.
 */
const editorPicture = picture(
  'capcut',
  'A video editor on a phone: the preview shows the video, the timeline holds the clips, and the toolbar has the tools.',
);

/**
 * The numbers in the prose are typed by hand: eight words in the description for eight vocabulary
 * rows, five areas and four facts for the entries of their lists. Adding a row means changing the
 * number too. A vocabulary row is the word, its meaning and an example sentence. In ask, the
 * number after the options is the position of the right one, counted from 0: for the first
 * question, 1 picks "On the timeline", the second option. Moving options around without changing
 * that number would mark a wrong answer as right. The last argument explains the answer.
 */
export const learn: Lesson = {
  title: 'What a Video Editor Does',
  description: 'Meet the editing screen and the eight words that every editor uses.',
  estimatedTime: '20 min',
  content: [
    heading('What Is Video Editing?'),
    'Video editing is choosing the best parts of what you filmed and putting them in order. Imagine ten minutes of video from your school fiesta. Much of it is waiting, shaking and feet. An editor keeps only the parade, the dance and the cheering, and tells the whole day in 30 seconds.',
    'Order changes meaning. Show a boy smiling, then a glass of halo-halo: he wants it. Show an empty glass, then the same smile: he has just finished it. In this laboratory you will use that power to make a promotional video, a short video that invites people to try, visit or join something.',
    heading('The Five Areas of the Screen'),
    'Editing apps look different from each other, but almost all have the same five areas. On a phone, some of them appear only when you need them.',
    list(
      'Media panel: the videos, photos and sounds that you can use. Bringing them into your project is called importing.',
      'Preview: the window that plays your video as your viewers will see it.',
      'Timeline: the long strip where your clips stand in order. Time runs from left to right.',
      'Toolbar: the row of tools, such as Split, Text and Audio.',
      'Properties panel: the settings of the one thing that you selected, such as the volume of a song.',
    ),
    editorPicture,
    heading('Words Editors Use'),
    vocabulary(
      [
        'Clip',
        'One piece of video, from its start to its end.',
        'I filmed a five-second clip of Lola turning the bibingka.',
      ],
      [
        'Timeline',
        'The strip where you put clips, text and music in order.',
        'The clip on the far left of the timeline plays first.',
      ],
      [
        'Playhead',
        'The thin line that marks the moment shown in the preview.',
        'Put the playhead where the ball leaves her hand.',
      ],
      [
        'Trim',
        'To shorten a clip at its start or its end.',
        'Trim 2 seconds from a 7-second clip, and 5 seconds are left.',
      ],
      [
        'Split',
        'To cut one clip into two at the playhead.',
        'Split before and after the sneeze, then delete the middle piece.',
      ],
      [
        'Transition',
        'An effect that leads from one clip into the next.',
        'A fade is a transition that shows that time has passed.',
      ],
      [
        'Aspect ratio',
        'The shape of the picture: its width compared with its height.',
        '16:9 is wide, like a TV. 9:16 is tall, like a phone held upright.',
      ],
      [
        'Export',
        'To turn your project into one video file that others can play.',
        'Export the video first, then share the file with your teacher.',
      ],
    ),
    heading('Four Facts About CapCut'),
    list(
      'CapCut runs on phones and computers. Its basic tools are free. Skip anything that asks for payment; you do not need it here.',
      'Editing does not change your original videos. If you trim too much, you can undo it.',
      'When you export, you choose a resolution: how many dots, called pixels, make up the picture. 1080p is sharper than 720p, but its file is bigger.',
      'CapCut is simpler than the programs of film studios, but they also use clips and a timeline. What you learn here works there too.',
    ),
    heading('Check Yourself'),
    quiz(
      ask(
        'Where do you put your clips in order?',
        ['In the preview', 'On the timeline', 'On the toolbar', 'In the properties panel'],
        1,
        'The timeline holds the clips in order, and plays them from left to right.',
      ),
      ask(
        'The first two seconds of your clip show only the floor. What do you do?',
        ['Export the clip', 'Trim the clip', 'Import the clip again', 'Change the aspect ratio'],
        1,
        'Trimming shortens a clip at its start or its end.',
      ),
      ask(
        'Which aspect ratio fills a phone that is held upright?',
        ['16:9', '9:16', '1:1', '4:3'],
        1,
        'The width comes first, so 9:16 is taller than it is wide.',
      ),
    ),
  ],
};

/**
 * The picture has to come first, because the paragraph after it tells students to look at "the
 * picture above". The six list entries are the six moves that it promises. The story's numbers fit
 * together: five clips less the blurred one leave four, and 70 seconds must shrink to 30, so 40
 * have to go. Trimming the watering from 25 to 7 takes away 18 of them, and the other three clips
 * lose the remaining 22. VIEWING_TIPS is spread because content is a flat list; without the dots,
 * a whole array would sit there as a single entry.
 */
export const see: Lesson = {
  title: 'From Raw Clips to a Finished Video',
  description: 'Follow one edit from import to export, and notice why each move is made.',
  estimatedTime: '10 min',
  content: [
    editorPicture,
    "Every edit follows the same path. Here is one example. Mika wants to invite people to her school's vegetable garden. She has four clips, 70 seconds in all, and she needs 30. Follow her six moves, and find each place in the picture above. Look for the same moves in any demonstration that you watch.",
    list(
      'Import. Mika starts a new project and picks her clips: the gate, the planting, the watering and a basket of pechay. She leaves out a fifth clip, because it is blurred.',
      'Arrange. She drags the clips along the timeline until they tell a story: the place, the work, the harvest.',
      'Trim. She drags the ends of each clip inward until only the action is left. The watering shrinks from 25 seconds to 7.',
      'Add text and transitions. "Grow With Us!" appears over the gate. A short fade before the harvest shows that weeks have passed.',
      "Add music. She puts her cousin's guitar tune under the clips, then lowers it until the voices are clear.",
      'Check and export. She watches the whole video, corrects one spelling mistake, and only then exports it in 1080p.',
    ),
    ...VIEWING_TIPS,
  ],
};

/**
 * Each numbered step explains one move and ends with a checkpoint, and one more checkpoint before
 * Step 1 makes sure that the app and the clips are ready. Its arguments are the question, the
 * reply when things went well and the help when they did not; swapping the last two would praise a
 * student who is stuck. The step numbers are part of the heading text, so a new step means
 * renumbering those after it and the "seven moves" in the description. Three to five clips of 4 to
 * 7 seconds give an edit of 12 to 35 seconds.
 */
export const follow: Lesson = {
  title: 'Make Your First Edit',
  description: 'Open CapCut and do seven moves with us; buttons may look a little different in your version.',
  estimatedTime: '30 min',
  content: [
    checkpoint(
      'Is CapCut installed, and do you have three to five short clips ready?',
      'Good. Keep this page open, and switch between it and the app.',
      'Ask a parent or your teacher before you install the app. Then film three to five clips of about ten seconds each, and ask people before you film them. If you cannot get the app, try the same moves in the SIMULATE step.',
    ),

    heading('Step 1: Start a New Project'),
    'Open the app and tap "New project". A project is your workbench. It remembers your clips, cuts and text, so that you can stop and go on later. It is not yet a video that you can send.',
    tip(
      'Choose one shape and keep it. If you filmed with the phone sideways, use 16:9. If you held it upright, use 9:16. Mixing the two leaves black bars beside the picture.',
    ),
    checkpoint(
      'Is your new project open?',
      'Well done. Now it needs some clips.',
      'Go back to the first screen of the app and look for the big button with a plus sign. If the app asks to see your videos, allow the clips that you want to use.',
    ),

    heading('Step 2: Import Your Clips'),
    'On a phone, the app now shows your gallery. Tap three to five clips, then tap "Add". On a computer, click "Import" and choose the files. Pick clips that are bright, steady and about the same subject.',
    tip(
      'Mix your shots. A wide shot shows where we are, such as the whole canteen. A close shot shows a detail, such as the sugar on a banana cue.',
    ),
    checkpoint(
      'Can you see your clips inside the app?',
      'Your material is in. Next comes the order.',
      'Check that the clips are saved on this device. A video that is only in a chat must be downloaded first.',
    ),

    heading('Step 3: Place the Clips on the Timeline'),
    'On a phone, your clips are already on the timeline. On a computer, drag them there. To move a clip, press it, hold it and drag it left or right. Build a start, a middle and an end: first the place, then the action, then the result.',
    checkpoint(
      'Do your clips play in the order that you planned?',
      'That is already a story. Now make it shorter.',
      'Hold a clip for a full second before you drag it. If a clip is missing, tap the "+" button on the timeline, choose the clip and tap "Add".',
    ),

    heading('Step 4: Trim Each Clip'),
    'Tap a clip. A handle appears at each end. Drag the left handle to the right to remove a slow start. Drag the right handle to the left to remove a slow end. Keep about 4 to 7 seconds. For a mistake in the middle, use "Split" before it and after it, then delete the piece between.',
    warning(
      'Do not delete the original clips from your device until you have exported. The project may still need them.',
    ),
    checkpoint(
      'Does every clip now start and end with something worth seeing?',
      'Your video already feels faster.',
      'Tap the clip once, so that it has a border. Then drag the edge, not the middle. If you cut too much, drag the edge back out.',
    ),

    heading('Step 5: Add a Title'),
    'Move the playhead to the start. Tap "Text" and type a title of five words or fewer. Use light letters on a dark picture, or dark letters on a light one. The title gets its own bar on the timeline. Make that bar about 3 seconds long, so that people have time to read it.',
    checkpoint(
      'Can you read your title twice before it disappears?',
      'Then your viewers can read it too. Credits, the names at the end, are made in the same way.',
      'Tap an empty part of the timeline, so that no clip is selected. Tap "Text", then "Add text". Drag the end of the text bar to the right to show it longer.',
    ),

    heading('Step 6: Add a Transition'),
    'Tap the small box between two clips and choose a simple transition, such as a fade. Make it about half a second long. Use a transition where the time or the place changes. Everywhere else a plain cut is better, because too many effects pull attention away from your story.',
    checkpoint(
      'Does one clip flow into the next?',
      'Smooth. Only the music is missing.',
      'A transition needs a clip on each side. Spread two fingers on the timeline to zoom in, and look for the box where two clips touch.',
    ),

    heading('Step 7: Add Background Music'),
    'Move the playhead to the start, tap "Audio" and add your music. Trim it so that it ends with your last clip. Then select it and lower its volume. If someone speaks, start at about one quarter of the normal volume, and listen: you must understand every word.',
    tip(
      'Do not copy a hit song; it belongs to the people who made it. Record your own music instead. Hum, clap a beat, or ask a friend to play a folk song such as "Leron, Leron Sinta".',
    ),
    checkpoint(
      'Can you hear the music, and still understand every voice?',
      'You have made a complete edit. Watch it once from the start.',
      'If there is no music yet, tap "Audio" and add or record a sound. If it is too loud, tap its bar on the timeline, tap "Volume" and move the slider to the left.',
    ),
  ],
};

/**
 * Right answers are given by position in the arguments. In trueFalse, the middle value says
 * whether the statement holds, and the text after it gives the reason. Matching takes true pairs,
 * so no two meanings may fit the same word. Ordering takes the steps in their correct order, and
 * their wording allows just one: "trimmed clips", "finished edit" and "checked video" each need
 * the step before. In fillBlank, ___ marks the gap and everything after the sentence is an
 * accepted answer, so the second one takes "transition" or "effect". The description counts five
 * activities, one under each heading.
 */
export const interact: Lesson = {
  title: 'Think Like an Editor',
  description: 'Five short activities on the words and the order of the work.',
  estimatedTime: '15 min',
  content: [
    heading('True or False?'),
    trueFalse(
      [
        'Trimming a clip also shortens the original video in your gallery.',
        false,
        'Editing changes only your project. The original video stays whole.',
      ],
      [
        'The same clips can tell a different story in a different order.',
        true,
        'Viewers connect each clip with the one before it, as with the smile and the halo-halo.',
      ],
      [
        'A good video needs a transition between every two clips.',
        false,
        'A plain cut is usually better. Keep transitions for a change of time or place.',
      ],
      [
        'A video in 1080p is sharper than the same video in 720p.',
        true,
        '1080p has more pixels, so it shows more detail. Its file is also bigger.',
      ],
      [
        'Background music should be as loud as the person who speaks.',
        false,
        'Music must stay below the voice, or viewers will miss the words.',
      ],
    ),
    heading('Match Each Word with Its Meaning'),
    matching(
      ['Trim', 'Shorten a clip at one end'],
      ['Split', 'Cut one clip into two'],
      ['Transition', 'An effect between clips'],
      ['Playhead', 'The line that marks "now"'],
      ['Export', 'Make the final video file'],
    ),
    heading('Put the Work in Order'),
    ordering(
      'Open the app',
      'Start a new project',
      'Import clips into the project',
      'Arrange and trim the clips',
      'Add text and music to the trimmed clips',
      'Check the finished edit for mistakes',
      'Export the checked video',
    ),
    heading('Fill in the Blank'),
    fillBlank(
      ['The long strip where clips, text and music stand in order is the ___.', 'timeline'],
      ['A fade that leads from one clip into the next is one kind of ___.', 'transition', 'effect'],
      ['The thin line that marks the moment shown in the preview is the ___.', 'playhead'],
    ),
    heading('Say the Meaning, Then Flip the Card'),
    flashcards(
      ['Clip', 'One piece of video, from its start to its end.'],
      ['Aspect ratio', 'The shape of the picture: 16:9 is wide, and 9:16 is tall.'],
      ['Trim', 'To shorten a clip by dragging its start or its end inward.'],
      ['Split', 'To cut a clip into two at the playhead.'],
      ['Export', 'To turn a project into one file that others can play.'],
    ),
  ],
};

/**
 * The simulation key asks for the practice editor, and the first paragraph speaks of "the editor
 * above", so the text relies on the editor being shown before the content. The tasks quote the
 * editor's buttons, such as "Tap to import", "Split" and "Fade"; if a label changes there, it must
 * change here. Their order matters as well: clips must be imported before they can be placed, and
 * the playhead must stand inside a clip to split it. Three clips with one split make four pieces
 * on the timeline. The last task moves the playhead back, so that the whole edit is watched.
 */
export const simulate: Lesson = {
  title: 'Try the Practice Editor',
  description: 'Do the same moves in a small editor that runs on this page.',
  estimatedTime: '20 min',
  simulation: 'capcut',
  content: [
    'The editor above works with your own videos and photos. They stay on your device. Always tap a clip on the timeline first, then tap a tool. To split a clip, or to see its new text or filter, move the playhead, the yellow line, into it with the bar under the preview. If you reload the page, you must import your files again.',
    tip(
      'This editor can export a real video, but it has no sound. Use it to try out ideas. You will make your video with music in the PRACTICE and CREATE steps.',
    ),
    heading('Your Seven Tasks'),
    checklist(
      'Under "Media", press "Tap to import" and choose three videos or photos.',
      'Press + beside each one to put it on the timeline.',
      'Trim one clip by dragging the handle at its edge.',
      'Select a clip, move the playhead to its middle and press "Split".',
      'Select the first clip, press "Text" and type a title. Press OK for its color and size.',
      'Select the last clip, press "Transition" and type the number of "Fade".',
      'Move the playhead back to the start, press play and watch your whole edit.',
    ),
  ],
};

/**
 * The checklist repeats the job in the order of the work, and its numbers come from the paragraph
 * above it: one wide shot and three close shots are the four clips to import. Splitting one clip
 * twice gives three pieces, and deleting the middle one leaves two, so four clips become five
 * pieces on the timeline. The upload block accepts images as well as videos, because a screenshot
 * of the timeline is enough proof. The text promises that this link stays on the device and is not
 * sent to the teacher, so the wording and the handling of that block must change together.
 */
export const practice: Lesson = {
  title: 'Edit on Your Own',
  description: 'Make a short practice video in CapCut without a guide.',
  estimatedTime: '25 min',
  content: [
    heading('One Small Job in 20 Seconds'),
    'Film one everyday job, such as cooking rice, folding a paper boat or packing your school bag. Take one wide shot and three close shots, and say one sentence while you film. Then edit it down to about 20 seconds. Look back at FOLLOW only when you are stuck.',
    checklist(
      'I started a new project.',
      'I imported four clips.',
      'I put the clips in the order of the job.',
      'I trimmed the start and the end of every clip.',
      'I split one clip twice and deleted the middle piece.',
      'I added a title that stays for about 3 seconds.',
      'I added one transition.',
      'I added music that I made or am allowed to use.',
      'I lowered the music until my sentence was clear.',
      'I watched the whole video and fixed one thing.',
    ),
    heading('Keep Proof of Your Practice'),
    'Take a screenshot of your timeline, or export the video as it is now. Put the file in a cloud drive, an online folder such as Google Drive, and save its link below. This link stays on this device; it is not sent to your teacher.',
    upload('Link to a screenshot of your timeline or an early export', 'image/*,video/*'),
    tip(
      'A video file can be large. Upload it to a cloud drive while you have Wi-Fi. On mobile data, a screenshot is enough.',
    ),
  ],
};

/**
 * The plan of 5, 20 and 5 seconds makes the 30 of the title, and the checklist allows five seconds
 * either way, 25 to 35. Its eight requirements come back in the same order as the first eight rows
 * of the rubric in assess, so a change to the length, the clips or the resolution has to be made
 * in both lessons. The upload block is written out as an object here instead of coming from the
 * helper that practice uses, and it accepts only videos, since a screenshot cannot stand for the
 * finished work. The export settings are listed before the tap that starts the export.
 */
export const create: Lesson = {
  title: 'Make a 30-Second Promotional Video',
  description: 'Plan, film, edit and hand in a video that invites people to something that you like.',
  estimatedTime: '30 min',
  content: [
    heading('Your Task'),
    'Promote something real: a school club, a clean-up day, your family\'s kakanin or a place in your barangay. First write your message in one sentence, such as "Join the dance club on Friday." Then plan three parts: 5 seconds to catch attention, 20 seconds to show why it is good, and 5 seconds to say what to do. Ask people before you film them, and do not show home addresses or phone numbers.',
    heading('What Your Video Must Have'),
    checklist(
      'At least four clips, in an order with a start, a middle and an end',
      'Every clip trimmed, with no waiting or shaking left',
      'An opening title that is easy to read',
      'Ending credits that name the helpers and the music',
      'Two short transitions where the time or the place changes',
      'Background music that you may use, softer than any voice',
      'A total length between 25 and 35 seconds',
      'An export in 1080p that plays from start to end',
    ),
    heading('Export Your Video'),
    'Watch the whole video before you export, and read every word on the screen. A mistake is easy to fix in the project, but it cannot be fixed in the exported file.',
    list(
      'Check that the aspect ratio fits your clips: 16:9 for wide, 9:16 for tall.',
      'Set the resolution to 1080p.',
      'Set the frame rate to 30. That means 30 pictures, or frames, in every second.',
      'Tap "Export" and keep the app open until it is done.',
      'Find the file in your gallery and play it once, with the sound on.',
    ),
    heading('Hand It In'),
    { type: 'upload', label: 'Link to your finished promotional video', accept: 'video/*' },
    tip(
      'The file is too large to send here, so put it in a cloud drive and paste its link. Share it so that your teacher can view it. With the help of an adult you may use an unlisted video instead, which only people with the link can find.',
    ),
  ],
};

/**
 * The rubric's points add up to 25: 3 + 3 + 2 + 2 + 3 + 3 + 2 + 2 for the eight requirements of
 * create make 20, and creativity and effort add 3 + 2. The number given to ratingBands is typed
 * separately, so a new row or a changed score must change it too, or the bands would no longer fit
 * the total that a student can reach. Answer positions count from 0 here as well. In the third
 * question, five clips of 8 seconds make 40, which is 10 over the limit of 30, so the answer is
 * position 2, "10 seconds".
 */
export const assess: Lesson = {
  title: 'Check Your Knowledge and Your Video',
  description: 'Answer five questions, then score your own work honestly.',
  estimatedTime: '15 min',
  content: [
    heading('Knowledge Test'),
    quiz(
      ask(
        'A tricycle blocks the view in the middle of a good clip. How do you remove only that part?',
        [
          'Trim the start, then trim the end',
          'Split twice, then delete the middle',
          'Add a fade, then add a title',
          'Export it, then import it again',
        ],
        1,
        'Trimming works only at the ends. Two splits free the middle piece, so that you can delete it.',
      ),
      ask(
        'Where does a transition help the most?',
        [
          'Between every two clips',
          'Where morning changes to night',
          'In the middle of a sentence',
          'Wherever a clip is blurred',
        ],
        1,
        'A transition tells the viewer that the time or the place has changed.',
      ),
      ask(
        'Your five clips last 8 seconds each. How much must you trim in all to reach 30 seconds?',
        ['2 seconds', '5 seconds', '10 seconds', '22 seconds'],
        2,
        'Five clips of 8 seconds make 40 seconds, which is 10 too many.',
      ),
      ask(
        'Nobody can understand the speaker, because of the music. What do you change?',
        [
          'The resolution of the export',
          'The volume of the music',
          'The length of the title',
          'The order of the clips',
        ],
        1,
        'Background music must be softer than the voice.',
      ),
      ask(
        'Your edit is finished and checked. What makes it a file that your teacher can play?',
        ['Importing it', 'Exporting it', 'Previewing it', 'Splitting it'],
        1,
        'A project opens only in the editor. Exporting makes one video file from it.',
      ),
    ),
    heading('Score Your Video'),
    'Watch your video as if a classmate had made it. Give full points where a row is completely true, fewer where it is partly true, and 0 where it is missing. These scores are only for you; they are not saved or sent.',
    rubric(
      ['Clip arrangement: four or more clips with a start, a middle and an end', 3],
      ['Trimming: no waiting or shaking is left', 3],
      ['Opening title: easy to read', 2],
      ['Ending credits: helpers and music are named', 2],
      ['Transitions: two short ones, where time or place changes', 3],
      ['Background music: allowed, and softer than any voice', 3],
      ['Total length: 25 to 35 seconds', 2],
      ['Export quality: 1080p, and plays to the end', 2],
      ['Creativity and storytelling: one clear message, told your way', 3],
      ['Effort and craftsmanship: steady shots and correct spelling', 2],
    ),
    ratingBands(25),
  ],
};

/**
 * Only the prompts are given here; reflectStep builds the step around them, which is why no title,
 * description or time is set as in the other lessons. The prompts have no right answers, so
 * nothing in them is marked for checking. They ask about the student's own finished video, its
 * cuts, its music and its message, so they make sense only after the creation task. The one about
 * honesty goes back to the first lesson, where the same smile tells two stories depending on the
 * clip before it. The last prompt looks ahead to the next video, so keep it at the end.
 */
export const reflect = reflectStep([
  'What did you want people to do after watching your video?',
  'Which moment of your video are you most proud of, and why?',
  'What did you cut out, and how did that make the video better?',
  'Which tool was the hardest to use? How did you solve the problem?',
  'How did your music change the feeling of your clips?',
  'Editing can change what people believe. How did you keep your video honest?',
  'What will you film or edit differently next time?',
]);
