import check from 'icon:circle-check';
import warning from 'icon:triangle-exclamation';
import { html } from 'lit-html';
import { page } from '../core/page';
import { showBanner } from '../ui/messages';
import { showFormNotice } from './form';
import { showUpdatePasswordModal } from './new-password';

/** Takes the tokens out of the address bar, the history and the page. */
function takeLink(): string {
  const link = window.__ovrLink ?? '';
  delete window.__ovrLink;
  history.replaceState(history.state, '', location.pathname + location.search);
  return link.replace(/^#/, '');
}

export function showEmailVerificationSuccess(): void {
  page.showPage('teacher-login-page');
  showBanner(html`${check} Email verified successfully! You can now login.`, 'success', 5000);
}

export function showEmailVerificationError(text: string): void {
  page.showPage('teacher-login-page');
  showBanner(html`${warning} ${text}`, 'error', 7000);
  // Mail filters open links before the teacher does, and so confirm her address.
  showFormNotice('teacher-login-note', 'Links work only once. Try to log in, or else get a new link below.');
}

/** Goes on where the link of an e-mail left off, or a new password before a reload. */
export function openEmailLink(): void {
  const text = takeLink();
  const link = new URLSearchParams(text);
  const access_token = link.get('access_token');
  const type = access_token && link.get('type');
  if (type === 'recovery') {
    showUpdatePasswordModal({ access_token: access_token!, refresh_token: link.get('refresh_token') ?? '' });
  } else if (type === 'signup') {
    showEmailVerificationSuccess();
  } else if (!text) {
    showUpdatePasswordModal();
  } else if (text.includes('error')) {
    showEmailVerificationError(link.get('error_description') || 'Verification failed');
  }
}
