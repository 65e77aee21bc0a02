import {
  applyChanges,
  type ProgressSummary,
  type StepChanges,
  type StepProgress,
  summarizeProgress,
} from '../domain/laboratory/progress';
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

export function syncLabProgress(changes?: StepChanges): void {
  const access = studentAccess();
  if (access) void sendProgress(access, stepsDone(access.topic_id), changes);
}

function changeStep(topicId: string, stepIndex: number, isDone: boolean): void {
  const changes = { [stepIndex]: isDone };
  setStepsDone(topicId, applyChanges(stepsDone(topicId), changes));
  // The platform keeps the steps of one topic, that of the lab code.
  if (topicId === studentAccess()?.topic_id) syncLabProgress(changes);
}

export const markStepComplete = (topicId: string, stepIndex: number): void =>
  changeStep(topicId, stepIndex, true);

/** An un-tick is sent as well: the platform's map would otherwise bring the tick back. */
export function _toggleComplete(stepIndex: number, checked: boolean): void {
  if (state.currentTopic) changeStep(state.currentTopic.id, stepIndex, checked);
}
