/*
 * Leads the student from the last step back to the topics, with a dialog in between when steps are
 * still unticked. Ticks made in the dialog go straight to the progress module, so leaving has
 * nothing left to collect.
 */
import flagCheckered from 'icon:flag-checkered';
import { html } from 'lit-html';
import { ZERIN_STEPS } from '../../domain/laboratory/cycle';
import type { Topic } from '../../domain/laboratory/topic';
import { closeLabDialog, openLabDialog } from '../dialog';
import { lab } from '../facade';
import { _toggleComplete, stepsDone } from '../progress';
import { studentAccess } from '../state';

const DIALOG = 'mlab-finish';

const stepBox = (index: number) => html`
  <label class="check">
    <input
      type="checkbox"
      @change=${(event: Event) => _toggleComplete(index, (event.target as HTMLInputElement).checked)}
    />
    <span>${index + 1}. ${ZERIN_STEPS[index].label}</span>
  </label>
`;

/** Ends the student's visit. Steps that were done but not ticked would count as not done for the teacher. */
export function finish(topic: Topic): void {
  const close = () => closeLabDialog(DIALOG);
  const leave = () => {
    close();
    lab.backToTopics();
  };
  const done = stepsDone(topic.id);
  // Missing entries count as open too. The list is taken once, so a step ticked in the dialog
  // keeps its row and can be unticked again.
  const open = [...ZERIN_STEPS.keys()].filter(index => !done[index]);
  // Without student access there is no teacher to miss the ticks, so the question is skipped.
  if (!open.length || !studentAccess()) {
    leave();
    return;
  }
  openLabDialog(DIALOG, {
    title: 'Have you done these steps?',
    body: html`
      <p>They are not marked as complete, so your teacher does not see them. Check those that you have done.</p>
      <div class="mlab-checklist">${open.map(stepBox)}</div>
    `,
    footer: html`
      <button class="btn" type="button" @click=${close}>Back to the steps</button>
      <button class="btn btn-primary" type="button" @click=${leave}>Finish ${flagCheckered}</button>
    `,
    close,
  });
}
