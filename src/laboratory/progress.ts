import { type ProgressSummary, type StepProgress, summarizeProgress } from '../domain/laboratory/progress';
import { onTicksAdopted, sendProgress } from './progress-sender';
import { isPreviewOnStudentDevice, saveProgress, state, studentAccess } from './state';

let progressChanged = (): void => {};

/** Runs after every change of the ticks, whatever made it. */
export function onProgressChange(listener: () => void): void {
  progressChanged = listener;
  onTicksAdopted(listener);
}

const shownProgress = () => (isPreviewOnStudentDevice() ? state.previewProgress : state.progress);

export const stepsDone = (topicId: string): StepProgress => shownProgress()[topicId] ?? {};

export const getTopicProgress = (topicId: string): ProgressSummary => summarizeProgress(stepsDone(topicId));

function setStepsDone(topicId: string, steps: StepProgress): void {
  shownProgress()[topicId] = steps;
  if (!isPreviewOnStudentDevice()) saveProgress();
  progressChanged();
}

export function syncLabProgress(): void {
  const access = studentAccess();
  if (access) void sendProgress(access, stepsDone(access.topic_id));
}

export function markStepComplete(topicId: string, stepIndex: number): void {
  setStepsDone(topicId, { ...stepsDone(topicId), [stepIndex]: true });
  syncLabProgress();
}

/** An un-tick sends nothing; the platform learns of it with the next map. */
export function _toggleComplete(stepIndex: number, checked: boolean): void {
  const topicId = state.currentTopic?.id;
  if (!topicId) return;
  if (checked) markStepComplete(topicId, stepIndex);
  else {
    const { [stepIndex]: _unticked, ...others } = stepsDone(topicId);
    setStepsDone(topicId, others);
  }
}
