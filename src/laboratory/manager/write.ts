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

/** A refused delete is always told in our own words. */
export const remove = (button: string, path: string, refused: string): Promise<boolean> =>
  write({
    button,
    busy: 'Deleting...',
    send: async () => ({ ...(await api(path, 'DELETE')), data: {} }),
    refused,
  });
