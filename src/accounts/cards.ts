/*
 * Switches the login page between its login and register cards, showing one at a time. Both ways
 * in show their card first and then clear old messages; an address typed into the login is carried
 * into registration.
 */
import { byId, field } from '../ui/elements';
import { focusHeading } from '../ui/focus-heading';
import { showError } from '../ui/messages';
import { clearMessages, fill, form, isFilledByBrowser, showFormNotice } from './form';

function showCard(shown: 'login' | 'register'): void {
  const login = document.querySelector<HTMLElement>('#teacher-login-page .login-card')!;
  const register = byId('teacher-register-card');
  login.hidden = shown !== 'login';
  register.hidden = shown !== 'register';
  scrollTo({ top: 0 });
  focusHeading(shown === 'login' ? login : register);
}

export function showTeacherRegister(): void {
  showCard('register');
  // What the browser or the last registration has put into the login may be a colleague's.
  const login = field('teacher-username');
  // A prefilled address equals its default, so it isn't carried over.
  const isTyped = login.value !== login.defaultValue && !isFilledByBrowser(login);
  if (isTyped) fill('register-email', login.value.trim());
  // Keeps a later form reset from restoring the old address.
  login.defaultValue = '';
  clearMessages('teacher-register');
}

export function showTeacherLoginForm(): void {
  showCard('login');
  form('teacher-login-form').reset();
  showError('teacher-login-error', '');
  showFormNotice('teacher-login-note', '');
}
