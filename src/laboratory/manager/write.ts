import { findById } from '../../ui/elements';
import { busyButton } from '../../ui/waiting/submit-button';
import { api, type LabReply } from '../api';
import { signedInTeacher } from '../state';

interface Write {
  /** disabled until the reply, so that a second press makes no second record */
  button: string;
  busy: string;
  send(): Promise<LabReply>;
  /** the message when the platform refuses without one of its own */
  refused: string;
  unreachable?: string;
  /** a success status is not enough; the reply must say `success` */
  needsSuccess?: boolean;
}

/** Sends one write of the teacher and tells of a failure. Answers whether it is done and its teacher still here. */
export async function write({
  button: buttonId,
  busy,
  send,
  refused,
  unreachable = 'Network error.',
  needsSuccess,
}: Write): Promise<boolean> {
  const button = findById<HTMLButtonElement>(buttonId);
  const teacher = signedInTeacher();
  if (!teacher || button?.disabled) return false;
  const release = busyButton(button, busy);
  const reply = await send().catch(() => null);
  release();
  if (teacher !== signedInTeacher()) return false;
  if (reply?.ok && (!needsSuccess || reply.data.success === true)) return true;
  alert(reply ? reply.data.error || refused : unreachable);
  return false;
}

/** A text as the teacher has it now, as the page showed it before, and as the platform has it by now. */
interface Versions {
  typed: string;
  shown: string;
  stored: string;
}

/** The text to save: another tab or device may have changed the same record. What both sides changed, the teacher decides. */
export function resolveConflict(what: string, { typed, shown, stored }: Versions): string {
  if (typed === shown || typed === stored) return stored;
  const question = `${what} has been changed from another tab or device, to "${stored}". Replace it by "${typed}"?`;
  return stored === shown || confirm(question) ? typed : stored;
}

/**
 * A refused delete is always told in our own words. What is gone already is done: the reply to an earlier press may
 * have been lost.
 */
export const remove = (button: string, path: string, refused: string): Promise<boolean> =>
  write({
    button,
    busy: 'Deleting...',
    async send() {
      const { ok, status } = await api(path, 'DELETE');
      return { ok: ok || status === 404, status, data: {} };
    },
    refused,
  });
