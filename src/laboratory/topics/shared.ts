import type { Block, LabStep } from '../../domain/laboratory/content';

export const heading = (text: string): Block<'heading'> => ({ type: 'heading', text });
export const paragraph = (text: string): Block<'paragraph'> => ({ type: 'paragraph', text });
export const tip = (text: string): Block<'tip'> => ({ type: 'tip', text });
export const warning = (text: string): Block<'warning'> => ({ type: 'warning', text });
export const list = (...items: string[]): Block<'list'> => ({ type: 'list', items });
export const checklist = (...items: string[]): Block<'checklist'> => ({ type: 'checklist', items });
export const questions = (...items: string[]): Block<'questions'> => ({ type: 'questions', items });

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

const BANDS = {
  100: ['90-100', '75-89', '60-74', 'Below 60'],
  25: ['22-25', '18-21', '13-17', 'Below 13'],
};

/** The paragraph after a rubric. */
export function ratingBands(total: keyof typeof BANDS): Block<'paragraph'> {
  const [best, good, fair, weak] = BANDS[total];
  return paragraph(
    `Total: ${total} points. ${best}: Excellent. ${good}: Good. ${fair}: Fair. ${weak}: Keep practicing. Find the row where you lost the most points, and improve that first.`,
  );
}

const REFLECT_TIP = 'An honest answer helps more than a perfect one. Name one real moment from your work.';

/** The last step of every topic: only the prompts differ, and three topics have the shorter tip. */
export const reflectStep = (prompts: string[], { shortTip = false } = {}): LabStep => ({
  title: 'Look Back on Your Work',
  description: 'Think about what worked, what was hard and what you will do next time.',
  estimatedTime: '10 min',
  content: [
    heading('Reflection Journal'),
    paragraph(
      'Artists get better by looking back. Answer each question in two or three sentences, in the language that you think in best.',
    ),
    { type: 'reflection', prompts },
    heading('Keep Your Reflection'),
    paragraph(
      'What you type above is not saved, and your teacher does not get it. Before you leave this step, copy your answers into your notebook or a document, or record yourself saying them. You can keep a link to that below. The link stays on this device; only the link in the CREATE step goes to your teacher.',
    ),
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
