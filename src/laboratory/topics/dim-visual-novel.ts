/*
 * Builds the nine lessons of a topic on writing stories that branch, again as data made once at
 * load time with helpers from ./shared. The glob in index.ts imports it lazily, so its text is
 * fetched when loadSteps runs for this topic. A single idea grows through the steps: learn names
 * the parts, see compares two branches, follow cuts a template down to one choice, simulate adds a
 * third branch, and create asks for a map of six scenes. Minimum counts and the maker's button
 * names are repeated between lessons, so an edit to one of them usually touches several.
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
 * Shared by learn and see, which both show the map before they discuss branches. As a module-level
 * const it is evaluated ahead of the two lessons that use it; moved below them, it would throw a
 * ReferenceError while loading, and loadSteps would reject for the whole topic. The description
 * fits the smallest map in the topic: one scene, two choices, two endings.
 */
const mapPicture = picture(
  'visualnovel',
  'A story map: one scene offers two choices, and each choice opens a branch that leads to its own ending.',
);

/**
 * The example sentences in the vocabulary already tell the story that see analyses: the store, the
 * extra money, and the choice to return or keep it. Names and plot details therefore have to stay
 * the same in both lessons. The definition of a scene is reused word for word as a fill-in
 * question in interact, so rewording it here leaves the two out of step. The closing tip sets the
 * standard for choices, two options that both matter, which practice and assess later ask for.
 */
export const learn: Lesson = {
  title: 'Stories That Let You Choose',
  description: 'Learn how scenes, choices and endings make a story that a reader can steer.',
  estimatedTime: '15 min',
  content: [
    heading('What Is a Visual Novel?'),
    'Have you ever shouted at a teleserye, "Do not open that door"? In an interactive story, the character listens to you. A visual novel is an interactive story told on a screen, with backgrounds, characters and a box of text. At important moments it stops and lets the player choose. The story then splits, like a road, and each way leads somewhere different. This is called a branching story. The writer plans it with a story map: boxes for the scenes and arrows for the choices.',
    mapPicture,
    heading('Why Choices Matter'),
    list(
      'They make the player responsible. "She kept the money" feels very different from "I kept the money".',
      'They have consequences. A consequence is what happens because of a choice, such as a friend who no longer trusts you.',
      'They give replay value: the wish to play again and find out what the other way holds.',
      "They put you in another person's place, such as a new student who does not speak the local language.",
      'They let you try hard questions safely. You can face cheating, bullying or gossip in a story before you meet it in life.',
    ),
    heading('The Parts of a Visual Novel'),
    vocabulary(
      [
        'Scene',
        'One moment of the story in one place, with a background and some text.',
        'The first scene is at the sari-sari store.',
      ],
      [
        'Branch',
        'One of the paths that a story can take after a choice.',
        'In one branch Lito runs home. In the other he turns back.',
      ],
      [
        'Dialogue',
        'The words that characters say. Words that only tell what happens are narration.',
        'Aling Bebang: "Here is your change, Lito. Ingat!"',
      ],
      [
        'Choice',
        'An action that the player can pick to decide what happens next.',
        'Return the extra money, keep it, or ask Ate what to do.',
      ],
      [
        'Ending',
        'The last scene of a path. It shows what the choices led to.',
        'In one ending, Aling Bebang trusts Lito to watch her store.',
      ],
    ),
    tip(
      'A good choice is hard to make. "Help Lola" or "Be mean to Lola" is too easy. "Help Lola" or "Keep your promise to your team" makes the player stop and think, because both matter.',
    ),
  ],
};

/**
 * The heading promises five things to notice, matching the five list entries. They run from setup
 * to choice, branch, mood and ending, so the reader meets them in the order in which the story
 * plays. The last question, about a second chance after keeping the money, prepares the reader for
 * adding a new choice in simulate. A video listed for this topic would be attached to this step,
 * because loadSteps writes it to the see key.
 */
export const see: Lesson = {
  title: 'Play One Story Twice',
  description: 'Follow both branches of a short story, and see how it is built.',
  estimatedTime: '10 min',
  content: [
    mapPicture,
    heading('Five Things to Notice in "The Extra Change"'),
    list(
      'The background and the character set the scene. We see a store and a boy, so the text can go straight to the problem: "Fifty pesos too much! And I need that much for my project."',
      'The choices are short actions: "Return it" and "Keep it". Both are tempting, and neither button tells you how the story ends.',
      'The branches really differ. If Lito returns it, Aling Bebang thanks him and offers him spare boxes for his project. If he keeps it, he later sees her counting her coins again and again.',
      'Music and color carry the mood. One ending is sunny, with a light guitar. The other is a dark evening with no music at all.',
      'Each ending leaves a question. The story never says, "You were bad." It shows a worried face, and you want to play again to see what you could have changed.',
    ),
    questions(
      'Which choice would you pick first, and what makes the other one tempting?',
      'How would you feel if both choices led to exactly the same scene?',
      'Lito kept the money. What new choice could give him a second chance?',
    ),
  ],
};

/**
 * The order of the edits matters. In the template, scenes 2 and 3 each have a choice, and both
 * paths meet in one ending. Removing those choices first turns 2 and 3 into endings, after which
 * scene 4 is no longer needed and can be deleted without a choice still leading to it. The result
 * is three scenes, one decision and two endings, which is what the checkpoint asks about. Its
 * third argument is the advice for a reader who has to answer no.
 */
export const follow: Lesson = {
  title: 'Build Your First Branch',
  description: 'Read the steps here, try them in the SIMULATE step, then come back.',
  estimatedTime: '15 min',
  content: [
    heading('One Scene, Two Choices, Two Endings'),
    'Go to SIMULATE. The maker opens with a template, a ready-made story about a lost wallet. Press "Start Story" and try both choices. They lead to the same ending, and you will change that. In the "Scene Editor", open scene 2 and remove its choice with the "x" button. A scene with no choices is an ending. Add a sentence that shows what happens because Maya went to her teacher. Open scene 3, remove its choice too, and write a different result. Slide the list of scenes up, open scene 4 and press "- Delete Scene". Play both branches, press "Save Project" and come back here.',
    checkpoint(
      'Does your story have at least two choices and two different endings?',
      'You have written a branching story. Go on to the next step.',
      'Keep it small: one scene with two choices. Use the list under each choice to send it to a different scene. Give those two scenes different texts and no choices.',
    ),
    tip(
      'Show the consequence; do not explain it. Instead of "Jun was grateful", write: "The next morning, Maya finds a warm pandesal on her desk."',
    ),
  ],
};

/**
 * All four asks carry the index 1, which counts from zero and so points at the second option: "A
 * story that splits at choices" in the first question. Moving an option means changing its index
 * too. The trueFalse entries hold a statement, its truth value and an explanation, and the first
 * one repeats the rule from follow that a scene without choices is an ending. The fillBlank
 * answers, "dialogue" and "scene", are terms from the vocabulary in learn.
 */
export const interact: Lesson = {
  title: 'Think Like a Story Designer',
  description: 'Check what you know about branches, choices and endings.',
  estimatedTime: '10 min',
  content: [
    heading('Test Your Story Knowledge'),
    quiz(
      ask(
        'What is a branching story?',
        [
          'A story with many characters',
          'A story that splits at choices',
          'A story told in many chapters',
          'A story that is told backward',
        ],
        1,
        'At each choice the story splits into different paths.',
      ),
      ask(
        'Which pair of choices will make a player think the hardest?',
        [
          '"Say hello" or "Say hi"',
          '"Protect your friend" or "Tell the truth"',
          '"Win the prize" or "Lose the prize"',
          '"Go on" or "Continue"',
        ],
        1,
        'Both actions matter, and each one has a cost.',
      ),
      ask(
        'What is a visual novel?',
        [
          'A printed book with many drawings',
          'A story with pictures, text and choices',
          'A film that is based on a novel',
          'A racing game with a short story',
        ],
        1,
        'It tells a story on screen and lets the player decide what happens.',
      ),
      ask(
        'Why do several endings help a story?',
        [
          'They make it quicker to write',
          'They show that the choices mattered',
          'They remove the need for a map',
          'They let it do without dialogue',
        ],
        1,
        'Different endings give choices real consequences, and a reason to play again.',
      ),
    ),
    trueFalse(
      [
        'In our maker, a scene with no choices is an ending.',
        true,
        'With no choice to press, the path stops there.',
      ],
      [
        'A good choice button tells the player how the story will end.',
        false,
        'It names only the action. The player finds out the consequence by playing.',
      ],
    ),
    fillBlank(
      ['The words that characters say are called ___.', 'dialogue'],
      ['One moment of the story in one place, with a background and some text, is a ___.', 'scene'],
    ),
  ],
};

/**
 * The simulation key links this step to the visual novel maker, and no other lesson here sets it.
 * The new scene is made before the choice that leads to it, because the list under a choice offers
 * only scenes that exist. Starting from the three scenes left by follow, one more scene and one
 * more choice in scene 1 give four scenes and three branches. The warning comes before practice
 * for a reason: saving there replaces the one story kept in the browser.
 */
export const simulate: Lesson = {
  title: 'Explore the Visual Novel Maker',
  description: 'Add scenes, connect them with choices and test every branch.',
  estimatedTime: '25 min',
  simulation: 'visual-novel-maker',
  content: [
    heading('Give the Story a Third Branch'),
    'Press "+ New Scene" and give it a clear title. Choose a background and a character, and write one or two sentences of dialogue. Now open scene 1 and press "+ Add Choice". Type an action, such as "Wait for the owner", and pick your new scene in the list under it. The story always begins at the first scene in the list. Press "Start Story" and play in the preview until you have tried every choice. After an edit, start the story again to see the change.',
    tip(
      'Make all the scenes first and connect them afterward, because a choice can lead only to a scene that exists. A choice set to "(end story)" stops with no last words, so give each ending its own scene.',
    ),
    warning(
      '"Load Template" replaces the story on the screen. "Save Project" keeps one story in this browser and replaces the one before; "Load Project" brings it back on another day. On a shared phone, press "Export Text" to keep a copy that you can read.',
    ),
  ],
};

/**
 * The maker opens on a template and offers no empty page, so the text explains how to clear it:
 * delete down to one scene, then remove the choices that are left, since they belonged to the old
 * story. The smallest story that meets the checklist has three scenes, with scene 1 leading to
 * endings 2 and 3. The checklist asks for an export as well as a save, because the saved project
 * stays in the browser while the hand-in needs a link.
 */
export const practice: Lesson = {
  title: 'Write a Short Story Alone',
  description: 'Plan and build three scenes around one hard choice.',
  estimatedTime: '20 min',
  content: [
    heading('One Hard Moment'),
    `Write about a moral choice, a friendship or an adventure. Begin with this sentence: "My character wants..., but..." For example: Jun wants to pass the quiz, but his best friend asks to copy. Draw your map on paper, then build it in SIMULATE. The maker has no empty page, so press "- Delete Scene" until one scene is left, remove its choices and write over it. When it works, press "Export Text" or take a screenshot. ${HOW_TO_KEEP_A_LINK}`,
    checklist(
      'I drew a map with at least three scenes.',
      'My first scene shows a character who wants something.',
      'Each scene has a title, a background and no more than three sentences.',
      'The player must choose between two tempting actions.',
      'I wrote two endings with different consequences.',
      'I played both branches to the end.',
      'I saved my project, and exported its text or took a screenshot.',
    ),
    upload('Link to the exported text or a screenshot of your story', 'text/plain,image/*,video/*'),
  ],
};

/**
 * The sample map meets the stated minimums exactly or better. Its paths are 1-2-4, 1-2-5 and
 * 1-3-6, which makes three branches over six scenes, with 4, 5 and 6 as three endings where two
 * are required. If a minimum changes, the map, the description and the rubric in assess need the
 * same edit. The accepted types cover the three forms of hand-in that the task names: exported
 * text, screenshots and a recorded play-through. The last paragraph keeps the task possible on
 * paper-like plain text.
 */
export const create: Lesson = {
  title: 'Create Your Visual Novel',
  description: 'Write a story with at least three branches and two endings.',
  estimatedTime: '30 min',
  content: [
    heading('Your Task'),
    `Build a story with at least six scenes, two characters, three branches and two endings. Here is a map that works. Scene 1 leads to scene 2 or 3. Scene 2 offers a second choice, between endings 4 and 5. Scene 3 leads to ending 6. Invent your characters; do not use the names or secrets of real people. Test every path. Then export the text, take screenshots or record a play-through. Add two sentences: which choice is the hardest, and what should players learn from it? ${HOW_TO_HAND_IN}`,
    heading('Other Tools, If You Want Them'),
    list(
      'Twine: a free tool for branching stories that draws your map as you write.',
      "Ren'Py: a free visual novel engine for computers. You write the story in simple code.",
      'Google Forms: each answer can lead to a different section, so a form can branch.',
      'Canva: a design tool for making backgrounds and a title picture.',
      'BandLab: a music studio for making your own music and sounds.',
    ),
    tip(
      'Let a classmate play while you watch in silence. If they choose without thinking, make the other choice more tempting. Our maker is enough for full points; ask an adult before you install an app or make an account.',
    ),
    upload(
      'Link to your finished story: its text, screenshots or a play-through',
      'text/plain,image/*,video/*',
    ),
    'No tool at all? Write the whole story as plain text. Number the scenes and mark each choice like this: "[Tell the truth] Go to scene 3." Write THE END under each ending.',
  ],
};

/**
 * The rows total 20 + 15 + 20 + 15 + 15 + 15 = 100 points, which is the value given to
 * ratingBands, so a new row has to take its points from the others. Scenes, characters, branches
 * and endings are scored against the same minimums that create sets. The question about reaching
 * every scene catches a fault that the scores don't: a scene to which no choice leads is never
 * shown in play.
 */
export const assess: Lesson = {
  title: 'Does Every Path Work?',
  description: 'Play each branch to its end, then score your story.',
  estimatedTime: '10 min',
  content: [
    heading('Score Your Story'),
    rubric(
      ['Story: six or more scenes, with a clear problem and a result', 20],
      ['Characters: at least two, with short and natural dialogue', 15],
      ['Choices: tempting actions with real consequences', 20],
      ['Branches: at least three, leading to two or more endings', 15],
      ['Presentation: fitting backgrounds and correct spelling', 15],
      ['Reflection: I explained my hardest choice and its lesson', 15],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Does my first scene show who wants what?',
      'Could a sensible person pick each of my choices?',
      'Can the player reach every scene that I wrote?',
      'Does each ending follow from the choices before it?',
      'Did my tester want to play again?',
    ),
  ],
};

/**
 * Passes its five prompts as one array and the settings as a second argument, which the karaoke
 * topic leaves out. The export name has to remain reflect: loadSteps looks the lesson up by step
 * key, and a missing one would make stepOf fail on reading content. The third prompt assumes that
 * somebody else has played the story, as the tip in create suggests.
 */
export const reflect = reflectStep(
  [
    'Which choice in your story would be the hardest for you in real life?',
    'How was writing with branches different from writing an ordinary story?',
    'What did your tester choose, and did it surprise you?',
    'Which ending feels the most true to you, and why?',
    'Which problem in your school or barangay could a branching story help people to understand?',
  ],
  { shortTip: true },
);
