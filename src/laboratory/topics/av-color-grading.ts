/*
 * Holds the lesson data of a color-grading unit as nine exported steps, from first reading through
 * guided work to a scored video and a reflection. Everything is built once, when the module loads:
 * helpers from ./shared turn plain arguments into content blocks, and the step objects mix those
 * blocks with bare strings in display order. The picture, the questions and the quiz declared
 * first are reused by several steps, so an edit to one of them shows up in each place. The steps
 * also lean on each other in their wording: later ones count on the five looks, the
 * correct-then-grade order and the slider names taught earlier.
 */
import {
  ask,
  checklist,
  checkpoint,
  fillBlank,
  flashcards,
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
 * Used by both learn and see, so the caption has to suit both. The text in see speaks of the
 * first, second and third picture, which ties it to this order of stages: raw, corrected, graded.
 * Like the constants below, it must stay above the lessons, because they read it while the module
 * loads and a const cannot be read before its declaration has run.
 */
const stagesPicture = picture(
  'colorgrade',
  'One shot in three stages: raw, corrected and graded. Under each is its histogram, which runs from dark on the left to bright on the right.',
);

/**
 * The number after the options is the position of the right answer, counted from zero: 1 points to
 * the second option, "Correct its light and color". Reordering the options without changing the
 * number would mark a wrong answer as right. The result is a plain object with a question
 * property, which learn relies on when it copies this object and swaps the question text. The
 * options and the explanation must therefore fit both wordings.
 */
const correctFirst = ask(
  'A clip is too dark and too yellow. What do you do first?',
  ['Add a vintage look', 'Correct its light and color', 'Raise its saturation', 'Export it in a larger size'],
  1,
  'Correction comes first, because a look laid over a faulty picture keeps the faults.',
);
/**
 * Appears in the quiz that closes learn and again in colorQuiz, so the wording must make sense
 * both right after the reading and later from memory. Index 1 selects "White balance". The blue
 * uniform picks up the example in the learn text, where a camera turns a white uniform blue in the
 * shade.
 */
const whiteBalance = ask(
  'A white uniform looks blue in your clip. Which setting is wrong?',
  ['Exposure', 'White balance', 'Contrast', 'Saturation'],
  1,
  'White balance decides whether white things look white, blue or orange.',
);
/**
 * Also asked in learn and in colorQuiz. The answer, index 1 or "very dark", follows from the rule
 * taught in learn that dark parts are counted on the left, so a pile at the left edge means many
 * dark parts. If that description of the scope changes, this question, the caption of the picture
 * and the blank in interact must change with it.
 */
const histogram = ask(
  'A histogram is piled up at its left edge. What does that tell you?',
  [
    'The picture is very bright',
    'The picture is very dark',
    'The picture is very red',
    'The picture is very sharp',
  ],
  1,
  'The left side of a histogram counts the dark parts of the picture.',
);

/**
 * One quiz value serves two steps: interact uses it as practice and assess as the knowledge test,
 * so the learner meets the same questions twice. Keep it at five, because the description of
 * assess promises "five color questions". Three of them come from the constants above since learn
 * needs them too; the other two are written in place because nothing else refers to them. The last
 * one has a single best answer only while learn describes cool blue as still or lonely.
 */
const colorQuiz = quiz(
  correctFirst,
  whiteBalance,
  ask(
    'What happens when you turn saturation all the way down?',
    [
      'The picture turns fully black',
      'The picture loses its color',
      'The picture turns warmer',
      'The picture gets blurry',
    ],
    1,
    'Saturation is the strength of color. Without it, only black, white and gray are left.',
  ),
  histogram,
  ask(
    'Which look best fits a lonely wait in the rain?',
    ['Golden hour', 'Cool blue', 'Vintage', 'Orange and teal'],
    1,
    'Cool blue feels quiet and lonely, while golden hour feels warm and hopeful.',
  ),
);

/**
 * Introduces the terms that the later steps use without explaining again. Each vocabulary entry is
 * a triple: the word, its meaning, then a sentence that uses it. The list of looks must stay at
 * five with these names, since follow and simulate both speak of the five looks that the learner
 * knows. In the closing quiz, the spread copies correctFirst and the question written after it
 * replaces the copied one, so the options, answer index and explanation stay the same and the
 * shared constant is left unchanged. Putting the spread last would bring the old question back.
 */
export const learn: Lesson = {
  title: 'How Color Tells a Story',
  description: 'Learn to fix the color of a clip, to measure it and to give it a mood.',
  estimatedTime: '30 min',
  content: [
    heading('What Is Color Grading?'),
    'Think of a waiting shed beside a road. In warm, golden light, it feels as if someone is coming home. In dim blue light, it feels as if someone has just left. The shed is the same; only the color has changed. Color grading is changing the colors of a video on purpose, to give it a mood.',
    'The artist who does this for films is called a colorist. Colorists use what you know from painting. Warm colors, such as red, orange and yellow, feel close and lively. Cool colors, such as blue and blue-green, feel calm or far away. A set of color choices that runs through a whole film is called its look.',
    heading('Correction Comes Before Grading'),
    'A camera only guesses at the light. Under a bulb it may turn a white uniform yellow, and in the shade it may turn it blue. A clip straight from the camera is called raw in this lesson. It needs two different jobs.',
    list(
      'Color correction makes the picture look true. You fix exposure, white balance and contrast. Ask: "Is this how it looked to my eyes?"',
      'Color grading makes the corrected picture feel a certain way. You push its colors toward a look. Ask: "What should the viewer feel?"',
    ),
    heading('Words Colorists Use'),
    vocabulary(
      [
        'Exposure',
        'How bright or dark the whole picture is.',
        'I raised the exposure until I could see her eyes.',
      ],
      [
        'White balance',
        'The setting that makes white things look white. Temperature moves it between blue and orange, and tint between green and pink.',
        'The rice looked yellow, so I fixed the white balance with a cooler temperature.',
      ],
      [
        'Contrast',
        'The difference between the brightest parts (highlights) and the darkest parts (shadows).',
        'A foggy morning in Baguio has low contrast. Noon on the beach has high contrast.',
      ],
      [
        'Hue',
        'The color itself, such as red, green or blue.',
        'The hue of a mango changes from green to yellow as it ripens.',
      ],
      [
        'Saturation',
        'How strong a color is. With none at all, the picture is black, white and gray.',
        'New fiesta flags have high saturation. Sun-faded ones have low saturation.',
      ],
      [
        'Skin tone',
        'The natural color of a person. Viewers notice at once when it is wrong.',
        'I weakened the filter to keep her brown skin tone true.',
      ],
      [
        'LUT',
        'Short for look-up table: a saved recipe that swaps each color for another. It works like a filter.',
        'One LUT gave all six clips the same warm look.',
      ],
    ),
    heading('Four Scopes: Graphs That Measure a Picture'),
    list(
      'The histogram counts dark parts on the left and bright parts on the right. A pile at the left edge means a very dark picture. A narrow hill means low contrast.',
      'The waveform shows brightness from black at the bottom to white at the top, across the picture. A flat line at the very top means that detail is lost in pure white.',
      'The RGB parade shows three waveforms: red, green and blue. On a white wall they should be equally high. If blue is higher, the picture is too blue.',
      'The vectorscope is a color wheel. The direction of its marks shows the hue. The farther they reach from the center, the higher the saturation.',
    ),
    heading('Five Cinematic Looks'),
    list(
      'Orange and teal: warm skin against blue-green shadows, with strong contrast. These colors are opposites, so people stand out. It feels like an action film.',
      'Vintage: faded, brownish colors with low contrast, like an old family photo. It feels like a memory.',
      'Noir (say "nwar"): black and white with deep shadows and high contrast. It feels like a mystery.',
      'Golden hour: soft, bright yellow and orange, like the hour before sunset. It feels warm and hopeful.',
      'Cool blue: bluish and a little dark, with quiet colors. It feels still or lonely.',
    ),
    tip(
      'Always correct first and grade second. Put one filter on a yellow clip and on a blue clip, and you get two different looks. Correct them both first, and they match.',
    ),
    stagesPicture,
    heading('Check Yourself'),
    quiz(
      {
        ...correctFirst,
        question: 'You want a film look, but your clip is dark and yellow. Where do you start?',
      },
      whiteBalance,
      histogram,
    ),
  ],
};

/**
 * The picture comes first in content because the story points to "the first picture above" and
 * then matches Migo's progress to the second and third stages. The list holds the five moves that
 * the text announces, in working order: measure, light, white balance, look, compare. VIEWING_TIPS
 * is spread so that its entries become separate items of content; without the spread, the whole
 * array would sit there as one nested item.
 */
export const see: Lesson = {
  title: 'One Shot, from Raw to Graded',
  description: 'Follow each decision of a colorist, and the reason for it.',
  estimatedTime: '15 min',
  content: [
    stagesPicture,
    'Migo filmed a boat with a white sail on a cloudy day. The clip is dark, flat and blue, like the first picture above. He wants it to feel like a happy trip home. He changes only one thing at a time, so he always knows what each change did. Look for these five moves in any grading demonstration.',
    list(
      'He measures first. His eyes get used to a wrong color, but a scope does not. The histogram is a narrow hill on the left: too dark, with little contrast.',
      'He fixes the light. More exposure slides the hill to the middle. More contrast spreads it wide. He stops before it touches the edges, where detail would be lost.',
      'He looks for something that should be white. The sail is bluish, so he warms the temperature until it is white. The clip is now corrected, like the second picture.',
      'He adds the look. He tries golden hour at full strength, then pulls it back until the sea still looks like water. That is the third picture.',
      'He compares. He switches between before and after, and checks any faces last. If skin looks orange or gray, the look is too strong.',
    ),
    ...VIEWING_TIPS,
  ],
};

/**
 * The steps depend on what earlier ones produce. The sheet of paper filmed in Step 1 is the white
 * reference for temperature and tint in Step 2, and the screenshot taken there is the "before"
 * that Step 4 compares at the same moment of the clip. Step 3 starts from the corrected picture,
 * so it cannot move ahead of Step 2. The checkpoint takes a question, a message for success and a
 * way back for a learner who is stuck, which here shrinks the job to two corrections and one
 * filter.
 */
export const follow: Lesson = {
  title: 'Grade Your First Clip',
  description: 'Correct one clip in CapCut and give it a look; buttons may differ a little in your version.',
  estimatedTime: '25 min',
  content: [
    heading('Step 1: Import a Raw Clip'),
    'Film ten seconds with no filter and no beauty mode. Include a face or a hand, and something white, such as a sheet of paper. Ask before you film anyone. Start a new project in CapCut and add the clip. Stop at a moment that shows both the skin and the paper, and take a screenshot. This is your "before".',
    tip(
      'Turn off night light or eye comfort mode on your phone, because it makes the screen yellow. Work in the shade, and keep the screen brightness the same. If your app has no scopes, the white paper is your measuring tool.',
    ),
    heading('Step 2: Correct It'),
    list(
      'Tap the clip on the timeline and open "Adjust".',
      'Move exposure, or brightness, in steps of about 5 until the face is easy to see. The paper must not turn into a glowing patch.',
      'Look at the paper. If it is yellow, move temperature toward blue. If it is blue, move temperature toward orange.',
      'If the paper is still a little green, move tint toward pink. If it is pink, move tint toward green.',
      'Raise contrast a little, until black hair looks black but you can still see its strands.',
      'Write down your numbers. The picture should now look ordinary and true. That is the goal of correction.',
    ),
    heading('Step 3: Apply a Look'),
    warning(
      'Too much saturation is the most common mistake. Skin turns orange, grass glows and red shirts lose their folds. When a setting looks exciting, try half of it.',
    ),
    list(
      'Name your mood in one word, such as hopeful, lonely or mysterious.',
      'Choose the look that fits that word from the five that you learned.',
      'Open "Filters" and try three that come close. Judge them by their colors, not by their names. Skip any that ask for payment.',
      'Keep the best one, and lower its strength to about half.',
      'Go back to "Adjust" to finish. For golden hour, add warmth. For cool blue, take warmth away. For vintage, lower contrast and saturation. For noir, remove all saturation and add contrast.',
      'Check the skin. Unless you chose noir, the person must keep their own natural color.',
    ),
    heading('Step 4: Compare Before and After'),
    'Look away from the screen for 20 seconds, so that your eyes forget the colors. Take a second screenshot at the same moment of the clip, and swipe between the two. Can you still see detail in the hair and in the paper? Show the "after" to someone and ask for one word. Is it close to your mood word?',
    heading('Step 5: Export in 1080p'),
    'Choose 1080p, a sharp picture size, and tap "Export" to make one video file. Play it in your gallery. If you can, play it on a second phone too, because every screen shows color a little differently. Keep the raw clip, so that you can try another look later.',
    checkpoint(
      'Is your clip first corrected and then graded?',
      'You have done the whole job of a colorist on one shot. Keep your numbers for the next clips.',
      'Remove the filter and set every slider back to its start. Fix only two things: make the face easy to see, and make the paper white. Then add one filter at half strength.',
    ),
  ],
};

/**
 * The description promises six activities, so adding or removing one means changing that number.
 * In ordering, the entries are written in their solved order, and many name the result of an
 * earlier one, as in "imported clip", "faults that you found" and "corrected clip", so that two
 * steps cannot be swapped with good reason. A trueFalse entry is a statement, its truth value and
 * an explanation. In fillBlank, ___ marks the gap, and the hint "(two words)" tells the learner
 * the shape of an answer such as "white balance".
 */
export const interact: Lesson = {
  title: "Train a Colorist's Eye",
  description: 'Six activities on color words, scopes, looks and the order of a grade.',
  estimatedTime: '15 min',
  content: [
    heading('Choose the Best Answer'),
    colorQuiz,
    heading('Match Each Word with Its Meaning'),
    matching(
      ['Exposure', 'Brightness of the whole picture'],
      ['Contrast', 'Gap between light and dark'],
      ['Hue', 'The color itself'],
      ['Saturation', 'The strength of a color'],
      ['LUT', 'A saved color recipe'],
    ),
    heading('Name the Look, Then Flip the Card'),
    flashcards(
      ['Warm skin, blue-green shadows and strong contrast', 'Orange and teal'],
      ['Faded, brownish colors and low contrast', 'Vintage'],
      ['No color, deep shadows and high contrast', 'Noir'],
      ['Bright yellow and orange light with soft contrast', 'Golden hour'],
    ),
    heading('True or False?'),
    trueFalse(
      [
        'Correction makes a picture look true, and grading gives it a mood.',
        true,
        'They are two jobs, and correction always comes first.',
      ],
      [
        'More saturation always makes a video look better.',
        false,
        'Too much turns skin orange and hides detail.',
      ],
      [
        'On a vectorscope, marks far from the center mean strong colors.',
        true,
        'The distance from the center shows saturation, and the direction shows hue.',
      ],
      [
        'One filter makes a yellow clip and a blue clip match.',
        false,
        'The filter changes both in the same way, so they stay different. Correct each clip first.',
      ],
      [
        'If blue is highest on the RGB parade of a white wall, the picture is too blue.',
        true,
        'True white has equal amounts of red, green and blue.',
      ],
    ),
    heading('Put a Grade in Order'),
    ordering(
      'Import the raw clip',
      'Study the imported clip for faults',
      'Correct the faults that you found',
      'Add a filter to the corrected clip',
      'Lower the strength of that filter',
      'Compare the finished grade with the raw clip',
      'Export the checked video',
    ),
    heading('Fill in the Blank'),
    fillBlank(
      ['The slider that makes all colors stronger or weaker, down to gray, is called ___.', 'saturation'],
      ['Temperature and tint together set the ___ (two words).', 'white balance'],
      ['The scope that counts dark parts on the left and bright parts on the right is the ___.', 'histogram'],
    ),
  ],
};

/**
 * The simulation key names the interactive desk to show with this step, and the prose calls it
 * "the studio above". The quoted labels, ranges and the two-second comparison describe that desk,
 * so they must change together with it. Neutral is 100 for the first three sliders and 0 for the
 * other two: brightness 110 is a small lift, saturation 90 a small cut, temperature 20 a slight
 * warming. Task order matters as well: saturation is lowered after the preset has added some, and
 * "Reset All" comes last because it would wipe out the grade that the learner has just compared.
 */
export const simulate: Lesson = {
  title: 'Try the Grading Desk',
  description: 'Move five sliders, try the looks and compare with the original.',
  estimatedTime: '25 min',
  simulation: 'color-grading',
  content: [
    heading('One Slider at a Time'),
    'The studio above has one practice picture, a blend of colors. "Brightness" does the job of exposure. For the first three sliders, 100 means no change. For "Temperature" and "Tint", 0 means no change. The "LUT Presets" are the five looks that you learned, and they are added on top of your sliders. Nothing is saved, so write down the numbers that you like.',
    tip(
      'Push a slider to its end to learn what it does, then bring it back. In this studio, "Tint" and a "Temperature" below 0 swap the colors in one big jump. In a real editor they work more gently. If your finger cannot hit 0 again, press "Reset All".',
    ),
    heading('Your Seven Tasks'),
    checklist(
      'Move "Brightness" to 200 and see the detail disappear. Then set it near 110.',
      'Move "Contrast" to 50 and see the picture go flat. Then set it near 115.',
      'Warm the white balance: set "Temperature" near 20, and leave "Tint" at 0.',
      'Press "Orange & Teal" and name one thing that changed.',
      'Try "Saturation" at 0 and at 200. Then set it near 90, because the look adds some.',
      'Press "Hold to Compare (Before)" once. The original shows for two seconds.',
      'Press "Reset All", then make a vintage look with the sliders alone.',
    ),
  ],
};

/**
 * The checklist is written once but is meant to be worked through three times, once for each clip,
 * which is why its items say "the subject" and "the cup" and name no kind of light. The cup held
 * in a hand gives both a white and a skin reference. The upload accepts images as well as videos
 * because the task allows either one picture or one short video. The shared link instructions are
 * inserted into the text so that their wording stays in one place.
 */
export const practice: Lesson = {
  title: 'Three Kinds of Light',
  description: 'Correct and grade three clips that each have a different problem.',
  estimatedTime: '30 min',
  content: [
    heading('Film Three Short Clips'),
    'Every kind of light causes its own trouble. Film the same subject three times, for five seconds each. A hand that holds a white cup works well, because it gives you both skin and white to judge by.',
    list(
      'Daylight, outdoors. The shadows may be hard, and white may look blue in the shade. Correct it, then grade it toward golden hour.',
      'Artificial light, under a bulb or a tube. White may look yellow or green. Correct it with temperature and tint, then grade it toward vintage.',
      'Low light, in a dim room. Raise the exposure only a little, because too much brings out noise: tiny, dancing specks. Keep the shadows, and grade it toward cool blue or noir.',
    ),
    heading('Do These Five Steps for Each Clip'),
    checklist(
      'I set the exposure so that the subject is easy to see.',
      'I set the white balance so that the cup looks white.',
      'I set the contrast and kept detail in the shadows.',
      'I added the look and lowered it until the skin was believable.',
      'I took a before and an after screenshot, and compared them.',
    ),
    tip(
      'To match shots, pick your best clip as the model. Switch between it and the next clip. Match the brightness first, then the whites, then the skin. Matching clips often need different numbers.',
    ),
    heading('Keep Your Comparison'),
    `Make one picture or one short video that shows all three clips before and after. ${HOW_TO_KEEP_A_LINK}`,
    upload('Link to your three clips, before and after', 'image/*,video/*'),
  ],
};

/**
 * The required items prepare for the rubric in assess: correction, look, consistency, skin,
 * contrast and the 1080p export all return there as scored lines. Change both lists together, or
 * learners will be scored on something they were not asked to make. The skin item makes an
 * exception for noir, which has no color to judge. The tip relies on there being a single upload
 * field, and explains how one folder link can carry both the video and the screenshot.
 */
export const create: Lesson = {
  title: 'Give a Whole Video One Look',
  description: 'Grade 30 seconds so that every shot shares one mood.',
  estimatedTime: '40 min',
  content: [
    heading('Your Task'),
    'Film four to six shots of one small event, such as opening the sari-sari store or walking home after rain. Ask before you film people. Join the shots into 30 seconds, and choose one mood word. Correct each clip by itself, and match it with your best one. Only then put the same filter, at the same strength, on all of them. Play the video and watch each cut. If the color jumps, fix the correction of that clip, not the look.',
    heading('What Your Video Must Have'),
    checklist(
      'Four to six clips of your own, about 30 seconds in all',
      'Corrected exposure: the subject of every clip is easy to see',
      'Corrected white balance in every clip, done before the look',
      'One clear look that fits your mood word',
      'No jump in brightness or color from one clip to the next',
      'Natural skin tones, or clear faces if your look is noir',
      'Contrast that keeps detail in the shadows and the highlights',
      'An export in 1080p, with your mood word in the file name',
    ),
    heading('Hand It In'),
    upload('Link to your graded 30-second video', 'video/*'),
    tip(
      'Add a before and after screenshot, so that your teacher can see what you changed. There is only one box. Put the video and the screenshot in one cloud drive folder, share it with your teacher and paste the link of the folder.',
    ),
  ],
};

/**
 * The rubric points must add up to the total given to ratingBands: 20 + 20 + 15 + 15 + 15 + 15 =
 * 100. If a line is added or its weight changes, adjust the others or the argument, or the bands
 * will no longer fit the score. The quiz is the same colorQuiz as in interact, which is why the
 * description says "from memory". It comes before the video is scored, so the terms are fresh when
 * the learner applies them.
 */
export const assess: Lesson = {
  title: 'Judge Your Grade',
  description: 'Answer the five color questions from memory, then score your video.',
  estimatedTime: '10 min',
  content: [
    heading('Knowledge Test'),
    colorQuiz,
    heading('Score Your Video'),
    `Rest your eyes first. Then watch without sound, so that only the color gives the mood. Pause once in every clip. ${HOW_TO_SCORE}`,
    rubric(
      ['Correction: exposure and white balance are fixed in every clip', 20],
      ['Creative look: one clear look that fits my mood word', 20],
      ['Consistency: no jump in brightness or color between clips', 15],
      ['Skin tones: natural, or clear faces in noir', 15],
      ['Contrast and depth: detail in both shadows and highlights', 15],
      ['Cinematic feel: 30 seconds in 1080p that feel like one scene of a film', 15],
    ),
    ratingBands(100),
    heading('Ask Yourself'),
    questions(
      'Can a classmate guess my mood word?',
      'Do all my clips seem to belong to the same day and place?',
      'Would the people in my video say that their skin looks right?',
      'Did I lose any detail in pure black or pure white?',
      'Would my look be better if it were a little weaker?',
    ),
  ],
};

/**
 * Unlike the steps above, this one supplies nothing but its prompts and leaves the rest of the
 * step to reflectStep. The prompts go in as one array, whereas helpers such as list and questions
 * take separate arguments. They are open questions with no right answer, so no index or
 * explanation goes with them.
 */
export const reflect = reflectStep([
  'Which mood did you choose, and which colors carried it?',
  'Which clip was the hardest to correct? What was wrong with its light?',
  'When did you push a setting too far, and how did you notice?',
  'Think of a film or teleserye that you know. What do its colors make you feel?',
  'Color can make a place seem happier or sadder than it is. When would that be unfair to the viewer?',
]);
