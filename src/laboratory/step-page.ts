/*
 * Draws one step of a topic into the step area in a single pass, with a footer to tick the step
 * and move on. renderStep is the way in: it loads a topic's lessons behind a loading line if they
 * have not come yet, draws the page, and then starts the studio, the assessment and the picture,
 * which fill slots that the page has left for them. The picture's scenes are fetched alongside and
 * awaited last, so that the words don't wait for them.
 */
import arrowLeft from 'icon:arrow-left';
import arrowRight from 'icon:arrow-right';
import clock from 'icon:clock';
import flagCheckered from 'icon:flag-checkered';
import { html, nothing, render } from 'lit-html';
import { retryImport } from '../core/retry-import';
import type { LabStep, SimulationId } from '../domain/laboratory/content';
import { ASSESS_STEP, type CycleStep, type StepKey, ZERIN_STEPS } from '../domain/laboratory/cycle';
import type { Topic, TopicId } from '../domain/laboratory/topic';
import { loadLabAssessmentForStudent } from './assessments/student-assessment';
import { renderContentBlock } from './blocks/content-block';
import { catalogueIcon } from './catalogue-icons';
import { lab } from './facade';
import { loadFailure, loadingLine } from './loading-line';
import { _toggleComplete, stepsDone } from './progress';
import { type Scenes, stepAnimMap } from './scenes';
import { byId, drawAnew } from './screen';
import { state, studentAccess } from './state';
import { mountGenericSimulation } from './studios';
import { teacherView } from './teacher-view';
import { loadSteps } from './topics';
import { videoFrame } from './video-frame';

const NO_VIDEO = 'No video has been chosen for this step yet. Ask your teacher for a demonstration.';

const header = ({ icon, label }: CycleStep, step: LabStep) => html`
  <div class="mlab-step-header">
    <span class="mlab-step-badge">${catalogueIcon(icon)}</span>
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

const slotId = (simulation: SimulationId) =>
  simulation === 'capcut' ? 'mlab-sim-mount' : `mlab-sim-mount-${simulation}`;

const renderSimPlaceholder = (simulation: SimulationId) =>
  html`<div id=${slotId(simulation)} class=${simulation === 'capcut' ? nothing : 'mlab-generic-sim'}></div>`;

/**
 * A teacher gets the editor's slot whatever the admission. A student without one gets null, which
 * lit-html draws as nothing.
 */
function assessmentSlot() {
  if (state.teacherMode) return html`<div id="mlab-teacher-assess-editor"></div>`;
  return studentAccess() && html`<div id="mlab-lab-assessment-card"></div>`;
}

/**
 * The first step has an empty span in place of Previous, so the row keeps three children
 * throughout. The last one leads back to the topics instead of on: with nine steps, index 8 fails
 * the test 8 < 8. The checkbox passes on its own new state, so the handler needn't work out which
 * way the tick went.
 */
const footer = (topic: Topic, index: number) => html`
  <label class="mlab-complete check">
    <input
      id="mlab-step-complete"
      type="checkbox"
      .checked=${Boolean(stepsDone(topic.id)[index])}
      @change=${(event: Event) => _toggleComplete(index, (event.target as HTMLInputElement).checked)}
    />
    Mark this step as complete
  </label>
  <div class="mlab-step-nav">
    ${
      index
        ? html`
          <button class="btn" type="button" @click=${() => lab.goToStep(index - 1)}>
            ${arrowLeft} Previous
          </button>
        `
        : html`<span></span>`
    }
    <span class="soft small">Step ${index + 1} of ${ZERIN_STEPS.length}</span>
    ${
      index < ZERIN_STEPS.length - 1
        ? html`
          <button class="btn btn-primary" type="button" @click=${() => lab.goToStep(index + 1)}>
            Next ${arrowRight}
          </button>
        `
        : html`
          <button class="btn btn-primary" type="button" @click=${() => lab.backToTopics()}>
            Finish ${flagCheckered}
          </button>
        `
    }
  </div>
`;

/**
 * The empty elements here are looked up again by renderStep after the drawing, so their ids and
 * classes must change in both places.
 */
function stepPage(topic: Topic, index: number, step: LabStep) {
  const cycleStep = ZERIN_STEPS[index];
  return html`
    <div class="mlab-step mlab-tinted stack" .style=${`--step: ${cycleStep.color}`}>
      ${header(cycleStep, step)}
      ${stepAnimMap[topic.id] && html`<div class="mlab-step-anim" aria-hidden="true"></div>`}
      ${video(step, cycleStep.key)}
      ${step.simulation && renderSimPlaceholder(step.simulation)}
      ${step.content?.map((block, position) => renderContentBlock(block, topic.id, index, position))}
      ${index === ASSESS_STEP ? assessmentSlot() : nothing}
      ${footer(topic, index)}
    </div>
  `;
}

const scenesByTopic = new Map<TopicId, Promise<Scenes | undefined>>();

/** Undefined when they can't be fetched; the next step tries again. */
function fetchScenes(topicId: TopicId): Promise<Scenes | undefined> | undefined {
  const load = stepAnimMap[topicId];
  if (load && !scenesByTopic.has(topicId)) {
    // Both outcomes end in a fulfilled promise, with undefined for a failure. The deletion runs
    // after the promise has been stored below, since handlers wait for a later microtask; the
    // failed entry therefore doesn't stay.
    const fetched = retryImport(load, { silent: true }).then(
      ({ scenes }) => scenes,
      () => void scenesByTopic.delete(topicId),
    );
    scenesByTopic.set(topicId, fetched);
  }
  return scenesByTopic.get(topicId);
}

/** Topics whose lessons have been fetched. */
const fetchedTopics = new Set<Topic>();

export async function renderStep(topic: Topic, stepIndex: number): Promise<void> {
  const area = byId('mlab-step-content');
  if (!area) return;
  // Begun before the lessons and awaited at the very end, so that the two downloads overlap.
  const scenes = fetchScenes(topic.id);
  if (!fetchedTopics.has(topic)) {
    const isShown = drawAnew(loadingLine('Loading lessons...'), area);
    try {
      await loadSteps(topic);
      // After a failure the topic stays out of the set, and the retry, which calls renderStep from
      // the start, loads it again.
      fetchedTopics.add(topic);
    } catch {
      const message = 'The lessons could not be loaded. Check your connection and try again.';
      // A message about a step that has been left would replace the one now on the page.
      if (isShown())
        drawAnew(
          loadFailure(message, () => renderStep(topic, stepIndex)),
          area,
        );
      return;
    }
    // Lessons that come late still count as fetched, but their step is not drawn over the newer
    // one.
    if (!isShown()) return;
  }

  const { key } = ZERIN_STEPS[stepIndex];
  const step = topic.steps[key];
  drawAnew(
    step ? stepPage(topic, stepIndex, step) : html`<p class="empty-state">No content for this step yet.</p>`,
    area,
  );
  // Without content there are no slots either, so nothing below would have a place to go.
  if (!step) return;
  if (step.simulation) void mountGenericSimulation(step.simulation, byId(slotId(step.simulation))!);
  if (stepIndex === ASSESS_STEP)
    void (state.teacherMode ? teacherView.loadAssessmentEditor() : loadLabAssessmentForStudent());

  const frame = area.querySelector<HTMLElement>('.mlab-step-anim');
  // The frame was looked up before this wait, so a late picture goes to the frame found then and
  // not to one drawn since. Without a scene the empty frame is removed.
  const scene = (await scenes)?.[key];
  if (frame && scene) render(scene(), frame);
  else frame?.remove();
}
