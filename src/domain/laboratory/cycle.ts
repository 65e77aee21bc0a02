export type StepKey =
  'learn' | 'see' | 'follow' | 'interact' | 'simulate' | 'practice' | 'create' | 'assess' | 'reflect';

const step = (key: StepKey, label: string, icon: string, color: string, desc: string) => ({
  key,
  label,
  icon,
  color,
  desc,
});

export type CycleStep = ReturnType<typeof step>;

/** The cycle of every topic. Progress, storage keys and element ids name a step by its position here. */
export const ZERIN_STEPS: readonly CycleStep[] = [
  step('learn', 'LEARN', 'fa-book-open', '#3b82f6', 'Meet the basic ideas and words.'),
  step('see', 'SEE', 'fa-eye', '#8b5cf6', 'Watch how an expert does it.'),
  step('follow', 'FOLLOW', 'fa-hand-pointer', '#ec4899', 'Do it with a guide, one move at a time.'),
  step('interact', 'INTERACT', 'fa-comments', '#f59e0b', 'Test yourself with activities.'),
  step('simulate', 'SIMULATE', 'fa-desktop', '#10b981', 'Try it in a studio in the browser.'),
  step('practice', 'PRACTICE', 'fa-dumbbell', '#ef4444', 'Repeat it on your own until it is easy.'),
  step('create', 'CREATE / PERFORM', 'fa-star', '#f97316', 'Make a work of your own.'),
  step('assess', 'ASSESS', 'fa-clipboard-check', '#6366f1', 'Judge your work against the criteria.'),
  step('reflect', 'REFLECT', 'fa-lightbulb', '#14b8a6', 'Look back on what worked and what to improve.'),
];

/** The step whose link is the student's official output. */
export const CREATE_STEP = 6;

/** The step that carries the teacher's assessment. */
export const ASSESS_STEP = 7;
