/*
 * Builds the controls below a laboratory step: the tally, the tick box and the way to the
 * neighbouring steps. `stepFooter` leaves the tally empty and the box unticked, so
 * `showCompletion` has to run once the footer is on the page, and again after progress changes. On
 * the last step the forward button calls `finish` instead of moving on.
 */
import arrowLeft from 'icon:arrow-left';
import arrowRight from 'icon:arrow-right';
import flagCheckered from 'icon:flag-checkered';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { ZERIN_STEPS } from '../../domain/laboratory/cycle';
import type { Topic } from '../../domain/laboratory/topic';
import { findById } from '../../ui/elements';
import { lab } from '../facade';
import { _toggleComplete, getTopicProgress, stepsDone } from '../progress';
import { refusalOfTicks } from '../progress-sender';
import { studentAccess } from '../state';
import { catalogueIcon } from './catalogue-icons';
import { finish } from './finish';

/** A deleted laboratory takes no ticks, and would go on counting them here. */
function refusal() {
  const access = studentAccess();
  // Without student access nothing is sent to a teacher, so no notice is due.
  const reason = access && refusalOfTicks(access);
  if (!reason) return nothing;
  return html`<p class="notice warn" role="status">${`Your newest steps have not reached your teacher. ${reason}`}</p>`;
}

/** Ring and sidebar are out of sight down here, so a tick is answered where it is made. */
function tally(topic: Topic) {
  const { done, total } = getTopicProgress(topic.id);
  const medals = ZERIN_STEPS.map(
    ({ icon, color }, index) => html`
      <span class=${stepsDone(topic.id)[index] ? 'done' : ''} .style=${`--step: ${color}`}>
        ${catalogueIcon(icon)}
      </span>
    `,
  );
  // The medals are hidden from screen readers because the count below says the same in words, and
  // `role="status"` has it announced when it changes.
  return html`
    <div class="mlab-medals" aria-hidden="true">${medals}</div>
    <p role="status">
      ${done === total ? `All ${total} steps complete. Well done!` : `${done} of ${total} steps complete`}
    </p>
    ${refusal()}
  `;
}

/** Brings the toggle and the tally of the step on screen up to date. */
export function showCompletion(topic: Topic, index: number): void {
  const toggle = findById<HTMLInputElement>('mlab-step-complete');
  // No toggle means that no footer is on the page. Where there is one, the tally's container
  // stands beside it.
  if (!toggle) return;
  // The template does not bind `checked`, so it is set here. Setting it from code fires no change
  // event and cannot call `_toggleComplete` again.
  toggle.checked = Boolean(stepsDone(topic.id)[index]);
  render(tally(topic), findById('mlab-tally')!);
}

function navButton(label: TemplateResult, isForward: boolean, go: () => unknown) {
  return html`<button class="btn ${isForward ? 'btn-primary' : ''}" type="button" @click=${go}>${label}</button>`;
}

/**
 * On the first step an empty span keeps the row at three children, so the step count stays the
 * middle one.
 */
const previousButton = (index: number) =>
  index ? navButton(html`${arrowLeft} Previous`, false, () => lab.goToStep(index - 1)) : html`<span></span>`;

const nextButton = (topic: Topic, index: number) =>
  index < ZERIN_STEPS.length - 1
    ? navButton(html`Next ${arrowRight}`, true, () => lab.goToStep(index + 1))
    : navButton(html`Finish ${flagCheckered}`, true, () => finish(topic));

/** `showCompletion` fills it. */
export const stepFooter = (topic: Topic, index: number): TemplateResult => html`
  <div id="mlab-tally" class="mlab-tally stack centred small"></div>
  <label class="mlab-complete check">
    <input
      id="mlab-step-complete"
      type="checkbox"
      @change=${(event: Event) => _toggleComplete(index, (event.target as HTMLInputElement).checked)}
    />
    Mark this step as complete
  </label>
  <div class="mlab-step-nav">
    ${previousButton(index)}
    <span class="soft small">Step ${index + 1} of ${ZERIN_STEPS.length}</span>
    ${nextButton(topic, index)}
  </div>
`;
