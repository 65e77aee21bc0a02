/*
 * Draws the page of one topic: back bar, cover, information, the sidebar of steps and an area that
 * renderStep fills. The current topic and step live in the shared state. openTopic starts at the
 * first step, renderTopicDetail draws whatever step the state names, and goToStep changes the step
 * while the page around it stays. showProgress redraws the same template around the step area, so
 * that ring and sidebar agree with the progress.
 */
import arrowLeft from 'icon:arrow-left';
import certificate from 'icon:certificate';
import chalkboardUser from 'icon:chalkboard-user';
import check from 'icon:check';
import clock from 'icon:clock';
import music from 'icon:music';
import screwdriverWrench from 'icon:screwdriver-wrench';
import signal from 'icon:signal';
import user from 'icon:user';
import { html, nothing, type TemplateResult } from 'lit-html';
import { ZERIN_STEPS } from '../../domain/laboratory/cycle';
import { bannerOf, type Topic } from '../../domain/laboratory/topic';
import { findById } from '../../ui/elements';
import { focusHeading } from '../../ui/focus-heading';
import { lab } from '../facade';
import { getTopicProgress, stepsDone } from '../progress';
import { drawRoot, getRoot, redrawInPlace } from '../screen';
import { setCurrentStep, state, studentAccess } from '../state';
import { cleanupSimulations } from '../studios';
import { teacherView } from '../teacher-view';
import { catalogueIcon } from './catalogue-icons';
import { showCompletion } from './step-footer';
import { renderStep } from './step-page';
import { offerWaitingLink } from './waiting-link';
import './topic-page.css';

/**
 * The way out depends on who looks: a teacher goes back to the manager, an admitted student leaves
 * the laboratory, and somebody who is neither gets the list of topics. The last two share
 * backToTopics.
 */
export function backBar(): TemplateResult {
  const access = studentAccess();
  const label = state.teacherMode ? 'Back to Manager' : access ? 'Exit Laboratory' : 'All Laboratories';
  const leave = () => (state.teacherMode ? teacherView.close() : lab.backToTopics());
  return html`
    <div class="mlab-back-bar row apart nowrap">
      <button class="btn" type="button" @click=${leave}>${arrowLeft} ${label}</button>
      ${
        access &&
        html`
        <p class="mlab-who row soft small">
          <span>${user} ${access.student_name}</span> <span class="badge info">${access.code}</span>
        </p>
      `
      }
      ${state.teacherMode ? html`<p class="badge warn">${chalkboardUser} Teacher Preview</p>` : nothing}
    </div>
  `;
}

function cover(topic: Topic) {
  const { percent } = getTopicProgress(topic.id);
  return html`
    <div class="mlab-lab-cover mlab-banner" .style=${`--banner: ${bannerOf(topic)}`}>
      <p class="small label">${catalogueIcon(topic.domainIcon)} ${topic.domain}</p>
      <h2>${topic.title}</h2>
      <p class="mlab-lab-subtitle">${topic.subtitle}</p>
      <div
        class="mlab-lab-cover-progress-ring"
        role="progressbar"
        aria-label="Steps completed"
        aria-valuenow=${percent}
        .style=${`--p: ${percent}`}
      >
        ${percent}%
      </div>
    </div>
  `;
}

const facts = (topic: Topic) => html`
  <p class="mlab-facts row soft small">
    <span>${signal} ${topic.level}</span>
    <span>${clock} ${topic.duration}</span>
    <span>${music} ${topic.mapehArea}</span>
    <span>${screwdriverWrench} ${topic.tool}</span>
    ${topic.certificate ? html`<span>${certificate} Certificate Available</span>` : nothing}
  </p>
`;

const infoCard = (title: string, content: TemplateResult) =>
  html`<div class="mlab-info-card"><h3>${title}</h3>${content}</div>`;
const bullets = (items: string[]) => html`<ul>${items.map(item => html`<li>${item}</li>`)}</ul>`;

/** A teacher comes to read the aims. For a student they start folded, so that the first step is in view. */
const information = (topic: Topic) => html`
  <details class="mlab-about" ?open=${state.teacherMode}>
    <summary>About this laboratory</summary>
    ${facts(topic)}
    <div class="mlab-info-cards stack small">
      ${infoCard('Competency', html`<p>${topic.competency}</p>`)}
      ${infoCard('Learning Outcome', html`<p>${topic.learningOutcome}</p>`)}
      ${infoCard('Learning Objectives', bullets(topic.learningObjectives))}
      ${infoCard('Required Materials', bullets(topic.materials))}
      ${infoCard('Prerequisites', bullets(topic.prerequisites))}
      ${infoCard(
        'Competency Badge',
        html`
        <p class="row nowrap label">
          <span class="symbol mlab-emblem">${catalogueIcon(topic.competencyBadge)}</span> ${topic.title}
        </p>
      `,
      )}
    </div>
  </details>
`;

function stepItem(topic: Topic, index: number) {
  const { color, icon, label } = ZERIN_STEPS[index];
  // One index, counted from 0, picks the cycle's step and its tick and is compared with the
  // current step. The number shown adds 1, so index 2 reads 3 until a check mark takes its place.
  const isDone = stepsDone(topic.id)[index];
  const isActive = index === state.currentStep;
  return html`
    <button
      class="row nowrap mlab-step-item mlab-tinted ${isActive ? 'active' : ''} ${isDone ? 'done' : ''}"
      type="button"
      aria-current=${isActive ? 'step' : nothing}
      .style=${`--step: ${color}`}
      @click=${() => goToStep(index)}
    >
      <span class="mlab-step-num">${isDone ? check : index + 1}</span>
      ${catalogueIcon(icon)} ${label} ${isDone && html`<span class="visually-hidden">(complete)</span>`}
    </button>
  `;
}

const topicPage = (topic: Topic) => html`
  <div class="mlab-topic stack">
    ${backBar()} ${cover(topic)} ${information(topic)}
    <div class="mlab-work stack">
      <nav class="mlab-sidebar" aria-labelledby="mlab-sidebar-title">
        <h3 id="mlab-sidebar-title" class="soft small">ZERIN Cycle</h3>
        <div id="mlab-steps" class="mlab-steps" data-quick-steps>${ZERIN_STEPS.map((_, index) => stepItem(topic, index))}</div>
      </nav>
      <div id="mlab-step-content"></div>
    </div>
  </div>
`;

/** Brings ring, sidebar and toggle up to date; what the student has done in the step stays. */
export function showProgress(): void {
  const root = getRoot();
  const topic = state.currentTopic;
  // The state alone doesn't tell that the topic's page is on screen. Without the look for
  // .mlab-topic, the page could be drawn over another screen.
  if (!topic || !root?.querySelector('.mlab-topic')) return;
  // The template binds nothing inside the step area, so lit-html leaves alone what renderStep has
  // put there.
  redrawInPlace(topicPage(topic), root);
  showCompletion(topic, state.currentStep);
}

/** On a phone the steps are a strip that scrolls sideways. */
function centerActiveStep(): void {
  const strip = findById('mlab-steps');
  const item = strip?.querySelector<HTMLElement>('.active');
  // Puts the item's middle at the strip's middle. An item 100 wide at 400 in a strip 300 wide
  // gives 400 - (300 - 100) / 2 = 300. The browser cuts a negative result, as for the first item,
  // to 0.
  if (strip && item) strip.scrollLeft = item.offsetLeft - (strip.clientWidth - item.offsetWidth) / 2;
}

export function renderTopicDetail(topic: Topic): void {
  // Set first, because offerWaitingLink asks nothing while there is no current topic. The page
  // must also be drawn before renderStep, which gives up without its area.
  state.currentTopic = topic;
  drawRoot(topicPage(topic));
  void renderStep(topic, state.currentStep);
  centerActiveStep();
  offerWaitingLink();
}

/** Shows a topic from its top, at the first step. */
export function openTopic(topic: Topic): void {
  // Comes before the drawing, which takes the step from the state; otherwise the topic would open
  // at the step that was current before.
  setCurrentStep(0);
  renderTopicDetail(topic);
  scrollTo({ top: 0 });
  focusHeading(getRoot());
}

export async function goToStep(stepIndex: number): Promise<void> {
  // An index beyond either end, such as -1, finds no step and changes nothing, not even the
  // studios.
  if (!ZERIN_STEPS[stepIndex]) return;
  cleanupSimulations();
  setCurrentStep(stepIndex);
  if (!state.currentTopic) return;
  // Not awaited yet. renderStep runs up to its first wait before it returns, so the new step's
  // first words, or the loading line, are there when the page scrolls and takes the focus.
  const drawn = renderStep(state.currentTopic, stepIndex);
  showProgress();
  centerActiveStep();
  document.querySelector('.mlab-work')?.scrollIntoView();
  focusHeading(findById('mlab-step-content'));
  await drawn;
}
