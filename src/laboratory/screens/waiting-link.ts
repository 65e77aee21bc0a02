import { html } from 'lit-html';
import type { Unsent } from '../../core/outbox/outbox';
import { formatDateTime } from '../../domain/basics/format-date-time';
import { api, withQuery } from '../api';
import { forgetSavedLink, tellOutcome } from '../blocks/output-link';
import { closeLabDialog, openLabDialog } from '../dialog';
import {
  dropLink,
  type LinkSubmission,
  linksSettled,
  onLinkWaiting,
  submitLink,
  waitingLink,
} from '../link-sender';
import { state, studentAccess } from '../state';

const DIALOG = 'mlab-waiting-link';

type UnsentLink = Unsent<LinkSubmission>;

/** When the link was written that the student has put off deciding about. */
let postponedLinkTime = 0;

async function handIn({ record }: UnsentLink): Promise<void> {
  closeLabDialog(DIALOG);
  tellOutcome(await submitLink(record));
}

function drop({ record }: UnsentLink): void {
  closeLabDialog(DIALOG);
  forgetSavedLink(record);
  dropLink(record);
}

function ask(waiting: UnsentLink): void {
  openLabDialog(DIALOG, {
    title: 'Your link has not been handed in',
    body: html`
      <p>You wrote this link on ${formatDateTime(waiting.keptAt)}. Hand it in?</p>
      <p class="mlab-link-text">${waiting.record.output_link}</p>
    `,
    footer: html`
      <button class="btn" type="button" @click=${() => drop(waiting)}>No</button>
      <button class="btn btn-primary" type="button" @click=${() => handIn(waiting)}>Yes, hand it in</button>
    `,
    close() {
      postponedLinkTime = waiting.keptAt;
      closeLabDialog(DIALOG);
    },
  });
}

const isPlatformReachable = (labCodeId: LinkSubmission['lab_code_id']) =>
  api(withQuery('/lab-assessments', { lab_code_id: labCodeId })).then(
    ({ ok }) => ok,
    () => false,
  );

/** Asks the student about a link that has waited, once it could be sent and no other dialog is open. */
async function askAboutWaitingLink(): Promise<void> {
  // Until somebody has said who is there, it may be another student.
  const access = state.currentTopic && studentAccess();
  const linkToAskAbout = () => {
    if (!access || access !== studentAccess() || document.querySelector('.modal.active')) return undefined;
    const waiting = waitingLink(access);
    return waiting?.keptAt === postponedLinkTime ? undefined : waiting;
  };
  await linksSettled();
  if (!access || !linkToAskAbout() || !(await isPlatformReachable(access.lab_code_id))) return;
  const waiting = linkToAskAbout();
  if (waiting) ask(waiting);
}

onLinkWaiting(askAboutWaitingLink);

/** The student has just come back to the laboratory. */
export function offerWaitingLink(): void {
  postponedLinkTime = 0;
  void askAboutWaitingLink();
}
