/*
 * Turns the short notation of a topic's lessons into the block objects of the domain model. Most
 * helpers take rows as tuples and give each column its field name, so a lesson reads almost like
 * plain text and the compiler still checks its shape. They keep no state and can be called in any
 * order. The wording that several topics share, from the notes about links to the whole closing
 * step, is kept here too.
 */
import type { Block, ContentBlock, LabStep, QuizItem } from '../../domain/laboratory/content';

/** A step as its topic's file writes it: a text by itself is a paragraph. */
export type Lesson = Omit<LabStep, 'content'> & { content: (ContentBlock | string)[] };

export const heading = (text: string): Block<'heading'> => ({ type: 'heading', text });
export const tip = (text: string): Block<'tip'> => ({ type: 'tip', text });
export const warning = (text: string): Block<'warning'> => ({ type: 'warning', text });
/**
 * The arguments become the items in the order given. A call without arguments compiles and gives
 * an empty list.
 */
export const list = (...items: string[]): Block<'list'> => ({ type: 'list', items });
export const checklist = (...items: string[]): Block<'checklist'> => ({ type: 'checklist', items });
export const questions = (...items: string[]): Block<'questions'> => ({ type: 'questions', items });

/**
 * A row with a missing or extra column does not compile, but all three columns are strings, so two
 * that are swapped go unnoticed.
 */
export const vocabulary = (
  ...rows: [word: string, definition: string, example: string][]
): Block<'vocabulary'> => ({
  type: 'vocabulary',
  items: rows.map(([word, definition, example]) => ({ word, definition, example })),
});

/** `answer` is the position of the right option, from 0. */
export const ask = (question: string, options: string[], answer: number, explanation: string): QuizItem => ({
  question,
  options,
  answer,
  explanation,
});

export const quiz = (...items: QuizItem[]): Block<'quiz'> => ({ type: 'quiz', items });

/**
 * `answer` says whether the statement is true, so a correct "False" item has `false` here.
 */
export const trueFalse = (
  ...rows: [statement: string, answer: boolean, explanation: string][]
): Block<'truefalse'> => ({
  type: 'truefalse',
  items: rows.map(([statement, answer, explanation]) => ({ statement, answer, explanation })),
});

/** `also` counts as right, too. */
export const fillBlank = (...rows: [text: string, answer: string, also?: string][]): Block<'fillblank'> => ({
  type: 'fillblank',
  items: rows.map(([text, answer, also]) => ({ text, answer, also })),
});

/**
 * Each row is a right pair. `topics.test.ts` wants all texts of one block to differ, left and
 * right together, and each left text to occur in the learn, see or follow step.
 */
export const matching = (...rows: [left: string, right: string][]): Block<'matching'> => ({
  type: 'matching',
  items: rows.map(([left, right]) => ({ left, right })),
});

/** Written in the right order; the step page shuffles them. */
export const ordering = (...texts: string[]): Block<'ordering'> => ({
  type: 'ordering',
  items: texts.map(text => ({ text })),
});

export const flashcards = (...rows: [front: string, back: string][]): Block<'flashcards'> => ({
  type: 'flashcards',
  items: rows.map(([front, back]) => ({ front, back })),
});

/**
 * The maxima have to add up to the total that is passed to `ratingBands`, for example 20 + 20 + 15
 * + 15 + 15 + 15 = 100. Neither function adds them up.
 */
export const rubric = (...rows: [criteria: string, max: number][]): Block<'rubric'> => ({
  type: 'rubric',
  items: rows.map(([criteria, max]) => ({ criteria, max })),
});

export const checkpoint = (question: string, onYes: string, onNo: string): Block<'checkpoint'> => ({
  type: 'checkpoint',
  question,
  onYes,
  onNo,
});

export const upload = (label: string, accept: string): Block<'upload'> => ({ type: 'upload', label, accept });

/** `name` is the topic's `coverAnimation`. */
export const picture = (name: string, caption: string): Block<'image'> => ({
  type: 'image',
  src: `images/mapeh-lab/${name}.svg`,
  caption,
});

/** They close the `see` step of the full lessons, and hold with or without a video. */
export const VIEWING_TIPS: Block<'tip'>[] = [
  tip(
    'Go through a demonstration twice. The first time, just follow what happens. The second time, stop after each move and say it in your own words.',
  ),
  tip(
    'Too fast? Slow a video down with the speed setting of its player, or ask the person who shows you to repeat the move slowly.',
  ),
];

// A student may take any one topic alone, so these explanations recur from topic to topic.
export const HOW_TO_KEEP_A_LINK =
  'Put it in a cloud drive, an online folder such as Google Drive, and save its link below. This link stays on this device; it is not sent to your teacher.';
/**
 * For the link that does reach the teacher. Exchanging it with the text above would tell students
 * the wrong thing about who sees their work.
 */
export const HOW_TO_HAND_IN =
  'Put your work in a cloud drive, share it so that your teacher can view it, and paste its link in the box.';
/**
 * Students score themselves: in a row with a maximum of 20, partly true work gets about 10.
 */
export const HOW_TO_SCORE =
  'Give full points where a row is completely true, about half where it is partly true, and 0 where it is missing. These scores are not saved or sent.';

/**
 * Ordered from best to weakest, because `ratingBands` takes them by position. The ranges include
 * both ends and leave no whole score out: with 25 points, 21 is still Good and 22 is Excellent.
 */
const BANDS = {
  100: ['90-100', '75-89', '60-74', 'Below 60'],
  25: ['22-25', '18-21', '13-17', 'Below 13'],
};

/** The paragraph after a rubric. */
export function ratingBands(total: keyof typeof BANDS): string {
  // The parameter accepts only the keys of `BANDS`, so a rubric with another total needs its own
  // four ranges there first.
  const [best, good, fair, weak] = BANDS[total];
  return `Total: ${total} points. ${best}: Excellent. ${good}: Good. ${fair}: Fair. ${weak}: Keep practicing. Find the row where you lost the most points, and improve that first.`;
}

/**
 * The whole tip when `shortTip` is set; otherwise `reflectStep` adds one more sentence to it.
 */
const REFLECT_TIP = 'An honest answer helps more than a perfect one. Name one real moment from your work.';

/** The last step of every topic: only the prompts differ, and three topics have the shorter tip. */
export const reflectStep = (prompts: string[], { shortTip = false } = {}): Lesson => ({
  title: 'Look Back on Your Work',
  description: 'Think about what worked, what was hard and what you will do next time.',
  estimatedTime: '10 min',
  content: [
    heading('Reflection Journal'),
    'Artists get better by looking back. Answer each question in two or three sentences, in the language that you think in best.',
    { type: 'reflection', prompts },
    heading('Keep Your Reflection'),
    'What you type above stays on this device, and your teacher does not get it. To have it elsewhere too, copy your answers into your notebook or a document, or record yourself saying them. You can keep a link to that below. The link stays on this device as well; only the link in the CREATE step goes to your teacher.',
    {
      type: 'upload',
      label: 'Link to your written or recorded reflection',
      accept: 'text/plain,audio/*,video/*',
    },
    tip(
      shortTip ? REFLECT_TIP : `${REFLECT_TIP} Read your answers again before you start your next project.`,
    ),
  ],
});
