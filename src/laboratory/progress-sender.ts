import { isRefusal, keepUnsent, registerSender, sendUnsent, unsentOf } from '../core/outbox/outbox';
import { UNSENT_LAB_PROGRESS } from '../core/outbox/unsent-lab-progress';
import { progressStatus, readStepProgress, type StepProgress } from '../domain/laboratory/progress';
import { type Entrant, type LabAccess, sameEntrant } from '../domain/laboratory/records';
import { api, failureOf } from './api';
import { type LinkSubmission, sendAgain } from './link-sender';
import { loadStores, saveProgress, state } from './state';

const idOf = ({ lab_code_id, student_lrn }: Entrant) => `${lab_code_id}_${student_lrn}`;

/** Entrants whose map has not had to wait. It replaces the platform's as it is, which is how an un-tick arrives. */
const upToDate = new Set<string>();
/** Entrants whose newest map has not been tried yet. */
const untried = new Set<string>();

let ticksAdopted = (): void => {};

/** Runs when ticks from another device have been added to this one's. */
export function onTicksAdopted(listener: () => void): void {
  ticksAdopted = listener;
}

/** The admission whose `step_progress` has not reached the platform yet. */
export const waitingProgress = (entrant: Entrant): LabAccess | undefined =>
  unsentOf<LabAccess>(UNSENT_LAB_PROGRESS).find(({ id }) => id === idOf(entrant))?.record;

/** Without this, the device's next map would erase the other device's ticks again. */
function adoptTicks(entrant: Entrant, ticks: StepProgress): void {
  if (!state.labAccess) loadStores();
  const held = state.labAccess;
  if (!held || !sameEntrant(held, entrant)) return;
  state.progress[held.topic_id] = { ...ticks, ...state.progress[held.topic_id] };
  saveProgress();
  ticksAdopted();
}

/** What the student has ticked on any device; nothing when the code no longer admits them. */
async function ticksOnPlatform(access: LabAccess): Promise<StepProgress> {
  const { code, student_lrn, student_name, section } = access;
  const { ok, status, data } = await api('/lab-access', 'POST', { code, student_lrn, student_name, section });
  const isRefused = status < 300 ? data.success === false : isRefusal({ status });
  if (isRefused) return {};
  if (!ok) throw new Error(`The entry answered with status ${status}`);
  // The code's text may have been given to another laboratory meanwhile.
  return sameEntrant(data as Entrant, access) ? readStepProgress(data.step_progress) : {};
}

async function send(kept: LabAccess, id: string): Promise<void> {
  const access = waitingProgress(kept) ?? kept;
  untried.delete(id);
  try {
    let steps = access.step_progress;
    if (!upToDate.has(id)) {
      const ticks = await ticksOnPlatform(access);
      adoptTicks(access, ticks);
      steps = { ...ticks, ...steps };
    }
    const reply = await api('/lab-progress', 'PUT', {
      lab_code_id: access.lab_code_id,
      student_lrn: access.student_lrn,
      step_progress: steps,
      status: progressStatus(steps),
    });
    if (!reply.ok) throw failureOf(reply);
  } catch (error) {
    upToDate.delete(id);
    console.warn('⚠️ Failed to sync lab progress:', error);
    throw error;
  }
}

/** Keeps a student's map in the outbox until the platform has it: one request at a time, the newest last. */
export async function sendProgress(access: LabAccess, steps: StepProgress): Promise<void> {
  const id = idOf(access);
  if (!waitingProgress(access)) upToDate.add(id);
  untried.add(id);
  keepUnsent<LabAccess>(UNSENT_LAB_PROGRESS, id, { ...access, step_progress: steps });
  await sendUnsent();
  // The outbox was already at work, with an older map.
  if (untried.has(id)) await sendUnsent();
}

registerSender(UNSENT_LAB_PROGRESS, (record: LabAccess | LinkSubmission, id) =>
  'output_link' in record ? sendAgain(record) : send(record, id),
);
