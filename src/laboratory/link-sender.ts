import { amendUnsent, forgetUnsent, keepUnsent, type Unsent, unsentOf } from '../core/outbox/outbox';
import { UNSENT_LAB_PROGRESS } from '../core/outbox/unsent-lab-progress';
import type { Entrant, LabAccess } from '../domain/laboratory/records';
import { api, failureOf, type LabReply } from './api';

/** A student's final output, as the platform takes it. */
export type LinkSubmission = Omit<LabAccess, 'code' | 'step_progress'> & { output_link: string };

type WaitingLink = LinkSubmission & {
  /** whether a try has failed; otherwise its page was left before the reply */
  hasFailed?: boolean;
};

const idOf = ({ lab_code_id, student_lrn }: Entrant) => `${lab_code_id}_${student_lrn}_link`;

/** The student's link that has not reached the platform yet. It shares the ticks' kind, and so their sender. */
export const waitingLink = (entrant: Entrant): Unsent<WaitingLink> | undefined =>
  unsentOf<WaitingLink>(UNSENT_LAB_PROGRESS).find(({ id }) => id === idOf(entrant));

const isWaiting = (submission: LinkSubmission) =>
  waitingLink(submission)?.record.output_link === submission.output_link;

/** Links go one after the other: a slow request must not replace the corrected link that followed it. */
let lastReply: Promise<LabReply | null> = Promise.resolve(null);

/** Null when the request itself failed. */
function post(submission: LinkSubmission): Promise<LabReply | null> {
  const body = { ...submission, hasFailed: undefined };
  lastReply = lastReply.then(() => api('/lab-submissions', 'POST', body)).catch(() => null);
  return lastReply;
}

/** Resolves when no link of this page is on its way. */
export const linksSettled = (): Promise<unknown> => lastReply;

export const isDone = (reply: LabReply | null): boolean => Boolean(reply?.ok && reply.data.success === true);

/** Sends a link that the student has just saved. Until it has arrived it waits in the outbox. */
export async function submitLink(submission: LinkSubmission): Promise<LabReply | null> {
  const id = idOf(submission);
  if (!isWaiting(submission)) keepUnsent(UNSENT_LAB_PROGRESS, id, submission);
  const reply = await post(submission);
  if (isWaiting(submission)) {
    if (!reply) amendUnsent<WaitingLink>(UNSENT_LAB_PROGRESS, id, { hasFailed: true });
    else if (isDone(reply)) forgetUnsent(UNSENT_LAB_PROGRESS, id);
    else keepUnsent(UNSENT_LAB_PROGRESS, id, { ...submission, hasFailed: true }, failureOf(reply));
  }
  return reply;
}

let askStudent = (): void => {};

/** Runs whenever the outbox comes upon a link that has waited. */
export function onLinkWaiting(listener: () => void): void {
  askStudent = listener;
}

const JUST_NOW_MS = 60_000;

/** Who pastes a link and goes to another page at once has handed it in, whether or not the first page saw the reply. */
const wasJustLeft = ({ record, keptAt }: Unsent<WaitingLink>) =>
  !record.hasFailed && Date.now() - keptAt < JUST_NOW_MS;

/**
 * For the outbox. The student may have handed in a corrected link on another device meanwhile, and would lose it:
 * a link that has waited goes only at the student's word.
 */
export async function sendAgain(submission: LinkSubmission): Promise<void> {
  // The student's own request may be under way.
  await lastReply;
  if (isWaiting(submission) && wasJustLeft(waitingLink(submission)!)) await submitLink(submission);
  if (!isWaiting(submission)) return;
  askStudent();
  throw new Error('The student has not been asked yet');
}

export const dropLink = (entrant: Entrant): void => forgetUnsent(UNSENT_LAB_PROGRESS, idOf(entrant));
