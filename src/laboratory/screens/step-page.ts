/*
 * Draws one step of a topic into the step area of the topic page. renderStep makes sure that the
 * topic's lessons are there, and drawStep then paints in two passes: the header with the first
 * blocks, and a frame later the same page with all its content. What needs elements of the second
 * pass, such as the footer's completion or the assessment, is started after it. Module-level
 * collections outlive the single drawing: scene fetches, topics whose scenes failed, and topics
 * whose lessons have come.
 */
import clock from 'icon:clock';
import { html, nothing, render } from 'lit-html';
import { retryImport } from '../../core/retry-import';
import type { LabStep, SimulationId } from '../../domain/laboratory/content';
import {
  ASSESS_STEP,
  CREATE_STEP,
  type CycleStep,
  type StepKey,
  ZERIN_STEPS,
} from '../../domain/laboratory/cycle';
import type { Topic, TopicId } from '../../domain/laboratory/topic';
import { findById } from '../../ui/elements';
import { loadLabAssessmentForStudent } from '../assessments/student-assessment';
import { renderContentBlock } from '../blocks/content-block';
import { showWaitingLink } from '../blocks/output-link';
import { importFailureLine, loadingLine } from '../loading-line';
import { type Scenes, stepAnimMap } from '../scenes';
import { drawAnew, redrawInPlace } from '../screen';
import { state, studentAccess } from '../state';
import { mountGenericSimulation } from '../studios';
import { teacherView } from '../teacher-view';
import { loadSteps } from '../topics';
import { videoFrame } from '../video-frame';
import { catalogueIcon } from './catalogue-icons';
import { showCompletion, stepFooter } from './step-footer';

const NO_VIDEO = 'This step has no video. Ask your teacher for a demonstration.';
const LESSONS_FAILED = 'The lessons could not be loaded. Check your connection and try again.';

const header = ({ icon, label }: CycleStep, step: LabStep) => html`
  <div class="mlab-step-header">
    <span class="symbol mlab-emblem mlab-step-badge">${catalogueIcon(icon)}</span>
    <p class="mlab-step-label">${label}</p>
    <h2>${step.title}</h2>
    <p class="mlab-step-description soft">${step.description}</p>
    ${step.estimatedTime && html`<p class="mlab-step-time badge">${clock} ${step.estimatedTime}</p>`}
  </div>
`;

function video(step: LabStep, key: StepKey) {
  if (step.video)
    return html`<div class="mlab-video">${videoFrame(step.video, `Video: ${step.title}`)}</div>`;
  if (key !== 'see') return nothing;
  return html`<p class="notice info">${NO_VIDEO}</p>`;
}

/**
 * Placeholder and mount both take the id from here, so that the studio finds its element. 'capcut'
 * has the bare id; another simulation gets its own name as a suffix.
 */
const slotId = (simulation: SimulationId) =>
  simulation === 'capcut' ? 'mlab-sim-mount' : `mlab-sim-mount-${simulation}`;

const renderSimPlaceholder = (simulation: SimulationId) =>
  html`<div id=${slotId(simulation)} class=${simulation === 'capcut' ? nothing : 'mlab-generic-sim'}></div>`;

function assessmentSlot() {
  if (state.teacherMode) return html`<div id="mlab-teacher-assess-editor"></div>`;
  return studentAccess() && html`<div id="mlab-lab-assessment-card"></div>`;
}

function stepPage(cycleStep: CycleStep, step: LabStep, hasPicture: boolean, content: unknown[]) {
  return html`
    <div class="mlab-step mlab-tinted stack" .style=${`--step: ${cycleStep.color}`}>
      ${header(cycleStep, step)}
      ${hasPicture ? html`<div class="mlab-step-anim" aria-hidden="true"></div>` : nothing}
      ${video(step, cycleStep.key)}
      ${step.simulation && renderSimPlaceholder(step.simulation)}
      ${content}
    </div>
  `;
}

/**
 * Keeps promises rather than results, so that a step drawn while the fetch is still under way
 * joins it instead of starting a second one.
 */
const scenesByTopic = new Map<TopicId, Promise<Scenes | undefined>>();

/** Their steps get no frame, which would stand empty through every further try and then make the page jump. */
const failedScenes = new Set<TopicId>();

/** Undefined when they can't be fetched; the next step tries again. */
function fetchScenes(topicId: TopicId): Promise<Scenes | undefined> | undefined {
  const load = stepAnimMap[topicId];
  if (load && !scenesByTopic.has(topicId)) {
    const fetched = retryImport(load, { silent: true }).then(
      scenes => {
        failedScenes.delete(topicId);
        return scenes;
      },
      () => {
        failedScenes.add(topicId);
        // Runs in a later microtask, after the promise has been put into the map below, so the
        // entry is really gone and the next call fetches anew.
        scenesByTopic.delete(topicId);
        return undefined;
      },
    );
    scenesByTopic.set(topicId, fetched);
  }
  return scenesByTopic.get(topicId);
}

/**
 * Where the scenes are undefined, the optional chain ends before the call, so a failed fetch gives
 * undefined and not an error.
 */
const stepAnimSVG = async (topicId: TopicId, stepKey: StepKey) => (await fetchScenes(topicId))?.[stepKey]();

async function drawScene(area: HTMLElement, topicId: TopicId, key: StepKey): Promise<void> {
  const frame = area.querySelector<HTMLElement>('.mlab-step-anim');
  const scene = await stepAnimSVG(topicId, key);
  if (frame && scene) render(scene, frame);
  else frame?.remove();
}

/** They fill a phone's screen below the header; a long step has eight times as many. */
const OPENING_BLOCKS = 3;

/**
 * The timeout is set just before a paint and runs as a task of its own after it, so the browser
 * has had the chance to show the first pass.
 */
const afterPaint = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)));

/** Paints the words in view first. Picture, later blocks, studio and requests follow a frame later. */
async function drawStep(area: HTMLElement, topic: Topic, index: number, step: LabStep): Promise<void> {
  const cycleStep = ZERIN_STEPS[index];
  const blocks = (step.content ?? []).map((block, at) => renderContentBlock(block, topic.id, index, at));
  // The pictures of this step are players.
  const isVideoMissing = cycleStep.key === 'see' && !step.video;
  // Settled once for both passes. Asked again after the wait, it could differ, because a fetch may
  // fail meanwhile, and the frame would vanish under the reader.
  const hasPicture = !isVideoMissing && topic.id in stepAnimMap && !failedScenes.has(topic.id);
  const isShown = drawAnew(stepPage(cycleStep, step, hasPicture, blocks.slice(0, OPENING_BLOCKS)), area);
  await afterPaint();
  // Another step may have been drawn during the wait. Going on would paint this one over it and
  // start its studio and requests.
  if (!isShown()) return;

  const isAssessStep = index === ASSESS_STEP;
  const content = [...blocks, isAssessStep ? assessmentSlot() : nothing, stepFooter(topic, index)];
  redrawInPlace(stepPage(cycleStep, step, hasPicture, content), area);
  showCompletion(topic, index);
  void drawScene(area, topic.id, cycleStep.key);
  // The slot is on the page by now, since stepPage renders it under the same condition; hence the
  // non-null assertion.
  if (step.simulation) void mountGenericSimulation(step.simulation, findById(slotId(step.simulation))!);
  if (index === CREATE_STEP) showWaitingLink(area);
  if (isAssessStep)
    void (state.teacherMode ? teacherView.loadAssessmentEditor() : loadLabAssessmentForStudent());
}

/** Topics whose lessons have been fetched. */
const fetchedTopics = new Set<Topic>();

/** Answers whether the lessons have come and this step is still the one wanted. */
async function fetchLessons(area: HTMLElement, topic: Topic, stepIndex: number): Promise<boolean> {
  const isShown = drawAnew(loadingLine('Loading lessons...'), area);
  // Starts beside the lessons, so that both waits overlap. Unless it fails, drawScene later gets
  // the same promise.
  void fetchScenes(topic.id);
  try {
    await loadSteps(topic);
    fetchedTopics.add(topic);
    return isShown();
  } catch (error) {
    const retry = () => renderStep(topic, stepIndex);
    if (isShown()) drawAnew(importFailureLine(error, LESSONS_FAILED, retry), area);
    return false;
  }
}

/** Resolves when the whole step is on the page. */
export async function renderStep(topic: Topic, stepIndex: number): Promise<void> {
  const area = findById('mlab-step-content');
  if (!area) return;
  if (!fetchedTopics.has(topic) && !(await fetchLessons(area, topic, stepIndex))) return;
  // Read after the fetch, because the lessons are taken from the topic itself and not from what
  // loadSteps returns.
  const step = topic.steps[ZERIN_STEPS[stepIndex].key];
  if (step) await drawStep(area, topic, stepIndex, step);
  else drawAnew(html`<p class="empty-state">No content for this step yet.</p>`, area);
}
