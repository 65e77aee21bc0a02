/*
 * Builds a complete weekly plan from fixed texts, taking only the subject and the competency from
 * the form and using a general wording where either is empty. Entry n of every list belongs to
 * session n, so a change to one session usually touches several lists. The result does not pass
 * through `readWeeklyPlan`, so nothing pads or cuts a list to five, and the type `string[]` does
 * not check the length either. The flows and the questions are prepared once, when the module
 * loads, and every plan returned shares those two arrays: changing one in place would change later
 * plans too.
 */
import { textOf } from './values';
import type { WeeklyForm, WeeklyPlan } from './weekly-plan';

/**
 * One text for each session, cut apart at the blank lines by the `split` at the end, so a blank
 * line inside a session would make a sixth entry and shift those after it. The numbers start again
 * at 1 in each session. Each line keeps the shape that `flowSteps` takes apart: "1. Direct
 * Instruction (15 mins): Introduce…" gives number 1, that title, the time "15 mins" and the rest
 * as description. A title needs a capital first and no colon or bracket within it. The minutes of
 * each session add up to 50, as in 15 + 20 + 10 + 5, and the tests hold them to it.
 */
const FLOW = `1. Direct Instruction (15 mins): Introduce the core concepts with slides and everyday examples.
2. Guided Practice (20 mins): Work through examples together while the learners complete their guided notes.
3. Independent Practice (10 mins): The learners define the key terms in their own words.
4. Synthesis (5 mins): Volunteers sum up the lesson in one sentence.

1. Review (5 mins): Recall the key terms of the first session.
2. Collaborative Activity (25 mins): Groups draw a concept map that shows how the ideas are related.
3. Group Presentation (15 mins): Each group explains its map and answers one question.
4. Synthesis (5 mins): The class agrees on the most important connections.

1. Modeling (10 mins): Think aloud while solving a practical problem.
2. Guided Practice (15 mins): Pairs solve a similar problem on mini-whiteboards.
3. Independent Work (20 mins): Each learner completes the problem set.
4. Synthesis (5 mins): List the steps that worked and the errors to avoid.

1. Introduction to Rubric (10 mins): Read the criteria and rate one solution together.
2. Peer Review (20 mins): Partners rate each other’s solutions and write one suggestion.
3. Class Discussion (15 mins): Compare strong solutions and discuss what makes them strong.
4. Synthesis (5 mins): Each learner notes one thing to improve.

1. Preparation (5 mins): Go over the task and hand out the materials.
2. Performance Task (30 mins): The learners create an output that shows what they have mastered.
3. Gallery Walk (10 mins): The learners view the outputs and leave kind, specific comments.
4. Synthesis (5 mins): Return to the competency and name what was achieved.`.split('\n\n');

/**
 * Turns one line of the table below into a record. "What does a concept map show?|Scores|Dates|How
 * ideas relate|Attendance" becomes that question with a list of four options, in the order
 * written. The bar is the only separator, so neither a question nor an option can contain one.
 * Nothing marks the right option: its place varies from line to line, and the last question of
 * session 5 is a self-rating with no right answer.
 */
const questionIn = (line: string) => {
  // The trim removes the indentation that the template text has in the source from its second line
  // on; without it those questions would begin with spaces. A line without a bar would give an
  // empty list of options.
  const [question, ...options] = line.trim().split('|');
  // `textOf` receives five of these records at a time and writes them as the text of one session.
  // The numbers "1." and letters "A)" to "D)" come from there, so the table must not contain them.
  return { question, options };
};

/** One question a line, followed by its options. */
const QUESTIONS = [
  `What best describes a core concept?|A main idea|A small detail|An opinion|A title
   Why do we define key terms first?|To fill time|To share one meaning|To skip practice|To end the lesson
   What shows that you understand a concept?|Copying it|Spelling it|Explaining it|Underlining it
   What does a good example do?|Hides the idea|Changes the topic|Adds new terms|Makes the idea clear
   What belongs in guided notes?|Every word said|The key points|Only drawings|Only the date`,
  `What does a concept map show?|Scores|Dates|How ideas relate|Attendance
   What goes in the center of the map?|The main idea|A small detail|Your name|An example
   What does a line between two ideas mean?|An error|A connection|An ending|A question
   What helps a group most?|One member decides|Working apart|Finishing first|Hearing everyone
   How do you check a concept map?|Count the colors|Explain each link|Measure it|Copy it`,
  `What comes first in a word problem?|Guessing|Understanding it|Answering|Checking
   Which facts do you use?|The relevant ones|All of them|The first one|None
   Why do you plan before solving?|To write more|To skip steps|To choose a method|To finish last
   What do you do when a method fails?|Stop|Copy|Guess|Try another one
   How do you know that an answer fits?|It is long|It meets the facts|It came fast|It is neat`,
  `What is a rubric for?|Judging by criteria|Taking attendance|Choosing groups|Timing a task
   Which feedback helps most?|It is bad|It is nice|Add an example here|No comment
   What should a rating rest on?|Friendship|Evidence|Length|Speed
   What do you do with feedback?|Hide it|Ignore it|Erase it|Revise your work
   Why do we review a peer’s work?|To find fault|To compete|To learn together|To save paper`,
  `What should your final output show?|Decoration|Mastery|Speed|Cost
   What do you check before submitting?|The rubric|The clock|The weather|Your seat
   What is a gallery walk for?|Resting|Ranking friends|Cleaning up|Learning from others
   Where can you use this week’s lesson?|Only in tests|Nowhere|In daily life|Only today
   How well have you mastered the lesson?|I can teach it|I can do it alone|I need some help|I need to start again`,
].map(lines => textOf(lines.split('\n').map(questionIn)));

/** The plan that shows when generation fails. `learnerContext` says so, because it travels into the Word file. */
export const buildFallback = ({ subject, competency }: WeeklyForm): WeeklyPlan => ({
  lessonName: `Comprehensive Guide to ${subject || 'the Subject'}`,
  competency:
    competency ||
    'Demonstrate understanding of the key principles and apply them in real-world contexts as outlined in the DepEd curriculum guide.',
  objectives: [
    'Session 1: Identify and define the core concepts of the lesson.',
    'Session 2: Analyze the relationships among the concepts through collaborative mapping.',
    'Session 3: Apply the concepts to practical problems in a guided setting.',
    'Session 4: Evaluate the applied solutions with a rubric.',
    'Session 5: Create a comprehensive output that shows mastery of the week’s competency.',
  ],
  learnerContext:
    'Sample template, not generated from your materials. The learners are mostly visual learners who struggle with abstract concepts. Collaborative tasks engage them, and many have limited access to digital tools at home, so instruction leans on visual aids and peer scaffolding.',
  preLesson: [
    'Play a short diagnostic game and hand out the guided notes.',
    'Show a short video as a hook and pose two essential questions.',
    'Review the last session through Think-Pair-Share.',
    'Hand out the case-study materials and state the goals of the evaluation.',
    'Set the expectations and show a model of a finished output.',
  ],
  flow: FLOW,
  resources: [
    'Curriculum guide, slides, projector',
    'Manila paper, markers, concept-map templates',
    'Mini-whiteboards, problem sets',
    'Printed rubrics, the work from Session 3, red pens',
    'Art materials, bond paper, the completed rubrics',
  ],
  opportunities: [
    'Values Education: Listening with attention and respect.',
    'Values Education: Cooperating and sharing responsibility.',
    'Numeracy/Logic: Reasoning step by step.',
    'Language: Wording constructive feedback.',
    'Arts: Presenting ideas through layout and color.',
  ],
  formativeAssessment: QUESTIONS,
  extendedLearning: [
    'Watch a video that the teacher recommends on the topic.',
    'Interview a family member about the concept.',
    'Complete a related online module on the DepEd LR Portal.',
    'Read the textbook chapter and take notes.',
    'Write a one-paragraph reflection paper, due next Monday.',
  ],
});
