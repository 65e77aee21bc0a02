/*
 * Signs a teacher in with the hosted service and, if that refuses, with the platform itself. The
 * outcome travels as a SignIn: with a teacher it leads to the dashboard, without one its reason is
 * turned into a notice on the login form. A teacher known only to the platform is also registered
 * with the hosted service in the background.
 */
import warning from 'icon:triangle-exclamation';
import { html, type TemplateResult } from 'lit-html';
import { apiClient } from '../core/api/client';
import { removeKey, writeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { storage } from '../core/store';
import type { Teacher } from '../domain/people/teacher';
import { byId, fieldValue } from '../ui/elements';
import { showError } from '../ui/messages';
import { showFormNotice, whileSubmitting } from './form';
import { supabaseAuth } from './supabase-auth';
import { newTeacher, teacherOf } from './teacher-record';

const link = (action: string, text: string) =>
  html`<button class="link" type="button" data-action=${action}>${text}</button>`;

const unconfirmedNotice = html`<div class="plain">
  <strong>📧 Email Verification Required</strong>
  <p>
    Your account requires email verification. Please check your email inbox and spam folder for the verification
    link.
  </p>
  <ul>
    <li>${link('showResendVerification', 'Click here to resend verification email')}</li>
    <li>${link('showForgotPassword', 'Forgot your password?')}</li>
  </ul>
</div>`;

const wrongCredentialsNotice = html`<div class="plain stack">
  <strong>${warning} Invalid Login Credentials</strong>
  <p>The email or password entered does not match our records, or your account has not been registered yet.</p>
  <p><strong>New Teacher?</strong> ${link('showTeacherRegister', 'Click here to Create an Account')}</p>
  <p><strong>Forgot password?</strong> ${link('showForgotPassword', 'Click here to Reset Password')}</p>
</div>`;

/**
 * A reason may come along with a teacher, after the platform has accepted what the hosted service
 * refused; so `teacher` has to be looked at first.
 */
interface SignIn {
  teacher: Teacher | null;
  /** why there is none */
  reason?: string;
  /**
   * Decides the notice by itself, before the words of `reason` are looked at.
   */
  isUnknown?: boolean;
}

/** A reason for which we have no words of our own is the service's. */
function explain({ reason = '', isUnknown }: SignIn): string | TemplateResult {
  if (isUnknown) return wrongCredentialsNotice;
  const text = reason.toLowerCase();
  // The texts are matched in lower case: 'Email not confirmed' is caught by 'confirm'.
  if (/email not verified|confirm/.test(text)) return unconfirmedNotice;
  // Both parts must match: 'Invalid login credentials' gets our notice, while 'Invalid request' is
  // shown as it came.
  if (text.includes('invalid') && /password|credentials/.test(text)) return wrongCredentialsNotice;
  return reason;
}

/** The platform's own sign-in, for when the hosted service can't be reached or doesn't know the teacher. */
async function signInAtPlatform(email: string, password: string): Promise<Teacher | null> {
  // A refusal and a failed request both come out as null, so that the hosted service's reason is
  // the one shown.
  try {
    const { success, teacher } = await apiClient.login(email, password);
    if (success !== true || !teacher) return null;
    return newTeacher(teacher.id, email, { ...teacher, fullName: teacher.name });
  } catch {
    console.warn('⚠️ The platform’s own sign-in failed too');
    return null;
  }
}

/** The hosted service is asked first. Its reason stands when the platform refuses too. */
async function authenticate(email: string, password: string): Promise<SignIn> {
  const hostedResult = await supabaseAuth.login(email, password);
  // The platform is not asked after a hosted success, even if teacherOf then fails; teacherLogin
  // catches that.
  if (hostedResult.success) return { teacher: await teacherOf(hostedResult.user!) };
  const teacher = await signInAtPlatform(email, password);
  if (teacher) {
    writeKey('localStorage', KEYS.currentTeacher, JSON.stringify(teacher));
    // The registration below is not awaited, so the teacher does not wait for it and its result
    // does not change this sign-in.
    const { firstName, lastName, name: fullName, school, schoolType } = teacher;
    // The next sign-in finds the same account at the hosted service.
    void supabaseAuth.register(email, password, { firstName, lastName, fullName, school, schoolType });
  }
  const { error, isUnknown } = hostedResult;
  return { teacher, reason: error || 'Login failed. Please try again.', isUnknown };
}

export async function teacherLogin(): Promise<void> {
  const email = fieldValue('teacher-username').trim().toLowerCase();
  const password = fieldValue('teacher-password');
  if (!email || !password) return showError('teacher-login-error', 'Please enter both email and password');
  showError('teacher-login-error', '');
  showFormNotice('teacher-login-note', '');

  // Turns an exception into a SignIn without a teacher, so that it is shown in the same way as a
  // refusal.
  const signingIn = authenticate(email, password).catch(
    ({ message }: Error): SignIn => ({
      teacher: null,
      reason: message || 'An unexpected error occurred. Please try again.',
    }),
  );
  const signIn = await whileSubmitting('teacher-login-form', 'Logging in...', signingIn);
  if (!signIn.teacher) return showError('teacher-login-error', explain(signIn));
  // The dashboard takes its teacher from here, so this must come before the call.
  storage.currentTeacher = signIn.teacher;
  await page.showTeacherDashboard();
}

export function showTeacherLogin(): void {
  removeKey('localStorage', KEYS.loggedOut);
  page.showPage('teacher-login-page');
  // Besides hiding the old error, this tells the mail dialogs that no login has failed yet: they
  // look for this class before copying an address filled in by the browser.
  byId('teacher-login-error').classList.remove('show');
}
