import { readJson, removeKey, writeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { hideDialog, openModal } from '../ui/dialogs/dialog';
import { byId, fieldValue } from '../ui/elements';
import { focusHeading } from '../ui/focus-heading';
import { showError } from '../ui/messages';
import { clearMessages, fill, form, showFormNotice, whileSubmitting } from './form';
import { hostedClient, NO_SERVICE } from './hosted-client';

const DONE_MS = 2000;

/** The session that the link of a password e-mail brings along. */
interface Recovery {
  access_token: string;
  refresh_token: string;
}

/** The link works once, so it must outlast a reload of this tab. */
const recovery = () => readJson<Recovery>('sessionStorage', KEYS.passwordReset);

const LINK_OVER =
  'This link no longer works. Please close this, press "Forgot Password?" on the teachers’ login and use the newest link.';

/** Whose password it is: on a shared computer nobody else could tell, nor could a password manager. */
function ownerOf({ access_token }: Recovery): string {
  const claims = access_token.split('.')[1]?.replace(/-/g, '+').replace(/_/g, '/');
  try {
    return JSON.parse(atob(claims)).email;
  } catch {
    return '';
  }
}

/** Opens the dialog for the link of an e-mail, or again for the one that this tab has kept. */
export function showUpdatePasswordModal(link = recovery()): void {
  if (link) writeKey('sessionStorage', KEYS.passwordReset, JSON.stringify(link));
  if (!openModal('update-password-modal')) return;
  form('update-password-form').reset();
  const owner = link ? ownerOf(link) : '';
  fill('update-password-owner', owner);
  byId('update-password-owner').parentElement!.hidden = !owner;
  clearMessages('update-password');
}

export function closeUpdatePasswordModal(): void {
  removeKey('sessionStorage', KEYS.passwordReset);
  hideDialog(byId('update-password-modal'));
}

/** Sets the password of the link's owner, whoever else may be signed in on this device. */
async function setPassword(password: string): Promise<void> {
  const client = await hostedClient();
  if (!client) throw new Error(NO_SERVICE);
  const link = recovery();
  if (link) {
    const { error } = await client.auth.setSession(link);
    // It was used, or another device has changed the password since. Without an answer nobody knows.
    if (error) throw error.name === 'AuthRetryableFetchError' ? error : new Error(LINK_OVER);
  }
  const { error } = await client.auth.updateUser({ password });
  // An earlier press may have set it already, though its reply was lost.
  if (error && error.code !== 'same_password') throw error;
}

export async function updatePassword(): Promise<void> {
  const password = fieldValue('new-password');
  clearMessages('update-password');
  if (password !== fieldValue('confirm-new-password'))
    return showError('update-password-error', 'Passwords do not match');
  try {
    await whileSubmitting('update-password-form', 'Updating...', setPassword(password));
  } catch (error) {
    showError('update-password-error', (error as Error).message);
    return;
  }
  removeKey('sessionStorage', KEYS.passwordReset);
  showFormNotice('update-password-success', '✅ Password updated successfully! You can now login.');
  form('update-password-form').reset();
  setTimeout(() => {
    closeUpdatePasswordModal();
    page.showPage('teacher-login-page');
    focusHeading(byId('teacher-login-page'));
  }, DONE_MS);
}
