import {
  forgetUnsent,
  isRefusal,
  keepUnsent,
  registerSender,
  sendUnsent,
  type Unsent,
  unsentOf,
} from '../core/outbox/outbox';
import { UNSENT_LAB_PROGRESS } from '../core/outbox/unsent-lab-progress';
import {
  applyChanges,
  progressStatus,
  type StepChanges,
  type StepProgress,
} from '../domain/laboratory/progress';
import { type Entrant, type LabAccess, readAccess, sameEntrant, sameId } from '../domain/laboratory/records';
import { api, failureOf } from './api';
import { type LinkSubmission, sendAgain } from './link-sender';
import { loadStores, saveProgress, state } from './state';

const idOf = ({ lab_code_id, student_lrn }: Entrant) => `${lab_code_id}_${student_lrn}`;

/** Entrants whose newest map has not been tried yet. */
const untried = new Set<string>();

let ticksAdopted = (): void => {};

/** Runs when the platform's ticks have replaced this device's. */
export function onTicksAdopted(listener: () => void): void {
  ticksAdopted = listener;
}

/** An admission with the steps as this device has them. */
type UnsentProgress = LabAccess & { changes: StepChanges };

const waitingProgress = (entrant: Entrant): Unsent<UnsentProgress> | undefined =>
  unsentOf<UnsentProgress>(UNSENT_LAB_PROGRESS).find(({ id }) => id === idOf(entrant));

/** The platform's reason for not taking this student's newest ticks. */
export const refusalOfTicks = (entrant: Entrant): string | undefined => waitingProgress(entrant)?.refused;

/** What was ticked and taken back on this device and has not reached the platform yet. */
export const unsentChanges = (entrant: Entrant): StepChanges | undefined =>
  waitingProgress(entrant)?.record.changes;

/**
 * A code that its teacher has deleted and made anew is another laboratory. What the former one no longer takes belongs
 * to the one that the student has entered now.
 */
export function moveUnsentToCode({ lab_code_id, code, topic_id, student_lrn }: LabAccess): void {
  const waiting = unsentOf<UnsentProgress | LinkSubmission>(UNSENT_LAB_PROGRESS);
  for (const { id, record, refused } of waiting) {
    const isLink = 'output_link' in record;
    const isOfStudent = record.topic_id === topic_id && record.student_lrn === student_lrn;
    if (!isOfStudent || sameId(record.lab_code_id, lab_code_id) || !(isLink || refused)) continue;
    const newId = id.replace(/^[^_]*/, String(lab_code_id));
    const moved = { ...record, lab_code_id, ...(!isLink && { code }) };
    if (!waiting.some(other => other.id === newId)) keepUnsent(UNSENT_LAB_PROGRESS, newId, moved);
    forgetUnsent(UNSENT_LAB_PROGRESS, id);
  }
}

/** What other devices have changed shows here too, and what was changed here meanwhile stays. */
function adoptTicks(entrant: Entrant, ticks: StepProgress): void {
  if (!state.labAccess) loadStores();
  const held = state.labAccess;
  if (!held || !sameEntrant(held, entrant)) return;
  state.progress[held.topic_id] = applyChanges(ticks, unsentChanges(entrant) ?? {});
  saveProgress();
  ticksAdopted();
}

/** What the student has ticked on any device; null when the platform no longer tells them. */
async function ticksOnPlatform(access: LabAccess): Promise<StepProgress | null> {
  const { lab_code_id, code, student_lrn, student_name, section } = access;
  const entrant = { lab_code_id, code, student_lrn, student_name, section };
  const { ok, status, data } = await api('/lab-access', 'POST', entrant);
  const isRefused = status < 300 ? data.success === false : isRefusal({ status });
  if (isRefused) return null;
  if (!ok) throw new Error(`The entry answered with status ${status}`);
  // The code's text may have been given to another laboratory meanwhile.
  const admitted = readAccess(data);
  return admitted && sameEntrant(admitted, access) ? admitted.step_progress : null;
}

/** The request replaces the whole map, so the changes are put into the one that the platform has now. */
async function send(kept: UnsentProgress, id: string): Promise<void> {
  const access = waitingProgress(kept)?.record ?? kept;
  untried.delete(id);
  try {
    const ticks = await ticksOnPlatform(access);
    // This device's copy may be older than what another one has sent.
    if (!Object.keys(access.changes).length) {
      if (ticks) adoptTicks(access, ticks);
      return;
    }
    const steps = ticks ? applyChanges(ticks, access.changes) : access.step_progress;
    const reply = await api('/lab-progress', 'PUT', {
      lab_code_id: access.lab_code_id,
      student_lrn: access.student_lrn,
      step_progress: steps,
      status: progressStatus(steps),
    });
    if (!reply.ok) throw failureOf(reply);
    adoptTicks(access, steps);
  } catch (error) {
    console.warn('⚠️ Failed to sync lab progress:', error);
    throw error;
  }
}

/** Keeps a student's changes in the outbox until the platform has them: one request at a time, the newest last. */
export async function sendProgress(
  access: LabAccess,
  steps: StepProgress,
  changes: StepChanges = {},
): Promise<void> {
  const id = idOf(access);
  untried.add(id);
  keepUnsent<UnsentProgress>(UNSENT_LAB_PROGRESS, id, {
    ...access,
    step_progress: steps,
    changes: { ...unsentChanges(access), ...changes },
  });
  await sendUnsent();
  // The outbox was already at work, with an older map.
  if (untried.has(id)) await sendUnsent();
}

registerSender(UNSENT_LAB_PROGRESS, (record: UnsentProgress | LinkSubmission, id) =>
  'output_link' in record ? sendAgain(record) : send(record, id),
);
