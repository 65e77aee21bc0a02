/*
 * Runs the dialogs for a password reset and for a new verification e-mail through one pair of
 * functions, open and send, which take their ids, texts and request from a MailDialog. Both
 * dialogs share one closing timer, started after a success and cancelled when either opens.
 */
import { html } from 'lit-html';
import { showDialog } from '../ui/dialogs/dialog';
import { byId, field, fieldValue } from '../ui/elements';
import { showError } from '../ui/messages';
import {
  clearMessages,
  closeDialogOf,
  fill,
  form,
  isFilledByBrowser,
  showFormNotice,
  whileSubmitting,
} from './form';
import { type AuthResult, supabaseAuth } from './supabase-auth';

const CLOSE_MS = 4000;

interface MailDialog {
  /** how the ids of its parts begin */
  name: 'forgot-password' | 'resend-verification';
  field: string;
  send(email: string): Promise<AuthResult>;
  title: string;
  note: string;
}

const reset: MailDialog = {
  name: 'forgot-password',
  field: 'reset-email',
  send: email => supabaseAuth.resetPassword(email),
  title: '✅ Password Reset Link Sent!',
  note: '📧 Check your email inbox and spam folder. Click the reset link to create a new password.',
};

const resend: MailDialog = {
  name: 'resend-verification',
  field: 'resend-email',
  send: email => supabaseAuth.resendVerification(email),
  title: '✅ Verification Email Sent!',
  note: '📧 Check your email inbox and spam folder. Click the verification link to activate your account.',
};

let closing: ReturnType<typeof setTimeout> | undefined;

function open(dialog: MailDialog): void {
  // Without this, a dialog reopened within four seconds of a success would be closed by the old
  // timer.
  clearTimeout(closing);
  // The reset comes before the fill, or it would wipe the address copied from the login.
  form(`${dialog.name}-form`).reset();
  const login = field('teacher-username');
  const isTried = byId('teacher-login-error').matches('.show');
  // An address that the browser filled in is copied only after a login with it has failed; until
  // then it may be someone else's.
  if (isTried || !isFilledByBrowser(login)) fill(dialog.field, login.value.trim());
  clearMessages(dialog.name);
  showDialog(byId(`${dialog.name}-modal`));
}

async function send(dialog: MailDialog): Promise<void> {
  const { name, title, note } = dialog;
  clearMessages(name);
  const sending = dialog.send(fieldValue(dialog.field).trim().toLowerCase());
  const { success, message, error } = await whileSubmitting(`${name}-form`, 'Sending...', sending);
  if (!success) return showError(`${name}-error`, error!);
  const news = html`<strong>${title}</strong><br />${message}<p class="small">${note}</p>`;
  showFormNotice(`${name}-success`, news);
  // Only a success empties the form; after a failure the address stays for another try.
  form(`${name}-form`).reset();
  // The form's id is passed on to closeDialogOf, which does nothing if that form's dialog is no
  // longer the active one.
  closing = setTimeout(closeDialogOf, CLOSE_MS, `${name}-form`);
}

export const showForgotPassword = (): void => open(reset);
export const sendPasswordReset = (): Promise<void> => send(reset);
export const showResendVerification = (): void => open(resend);
export const resendVerificationEmail = (): Promise<void> => send(resend);
