import { byId, fieldValue } from '../ui/elements';
import { focusHeading } from '../ui/focus-heading';
import { showError } from '../ui/messages';
import { clearMessages, fill, form, showFormNotice } from './form';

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
  const email = fieldValue('teacher-username').trim();
  if (email) fill('register-email', email);
  clearMessages('teacher-register');
}

export function showTeacherLoginForm(): void {
  showCard('login');
  form('teacher-login-form').reset();
  showError('teacher-login-error', '');
  showFormNotice('teacher-login-note', '');
}
