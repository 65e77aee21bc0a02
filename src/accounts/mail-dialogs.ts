import { html } from 'lit-html';
import { closeModal, showDialog } from '../ui/dialogs/dialog';
import { byId, fieldValue } from '../ui/elements';
import { showError } from '../ui/messages';
import { clearMessages, fill, form, showFormNotice, whileSubmitting } from './form';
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

function open(dialog: MailDialog): void {
  form(`${dialog.name}-form`).reset();
  fill(dialog.field, fieldValue('teacher-username').trim());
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
  form(`${name}-form`).reset();
  setTimeout(closeModal, CLOSE_MS);
}

export const showForgotPassword = (): void => open(reset);
export const sendPasswordReset = (): Promise<void> => send(reset);
export const showResendVerification = (): void => open(resend);
export const resendVerificationEmail = (): Promise<void> => send(resend);
