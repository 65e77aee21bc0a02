import { fromJson, isMap } from '../basics/wire';

/** The completed steps of one topic, by position. A step that is not complete has no key. */
export type StepProgress = Record<string, true>;

/** Steps ticked (true) and taken back (false), by position. */
export type StepChanges = Record<string, boolean>;

export function applyChanges(steps: StepProgress, changes: StepChanges): StepProgress {
  return readStepProgress({ ...steps, ...changes });
}

const STEP_COUNT = 9;

export const percentOf = (part: number, whole: number): number =>
  whole > 0 ? Math.round((part * 100) / whole) : 0;

/** The ticks in a stored or received value; whatever else it holds counts as none. */
export function readStepProgress(value: unknown): StepProgress {
  const map = fromJson(value);
  const entries = isMap(map) ? Object.entries(map) : [];
  return Object.fromEntries(
    entries.filter((entry): entry is [string, true] => /^[0-8]$/.test(entry[0]) && entry[1] === true),
  );
}

/** The ticks of every topic on a device. */
export function readProgressStore(value: unknown): Record<string, StepProgress> {
  const topics = isMap(value) ? Object.entries(value).filter(([, steps]) => isMap(steps)) : [];
  return Object.fromEntries(topics.map(([topicId, steps]) => [topicId, readStepProgress(steps)]));
}

export function summarizeProgress(steps: unknown) {
  const done = Object.keys(readStepProgress(steps)).length;
  return { done, total: STEP_COUNT, percent: percentOf(done, STEP_COUNT) };
}

export type ProgressSummary = ReturnType<typeof summarizeProgress>;

export const progressStatus = (steps: unknown): 'completed' | 'in_progress' =>
  summarizeProgress(steps).done === STEP_COUNT ? 'completed' : 'in_progress';
