/*
 * Reads and checks the registration form, creates the hosted account and the platform's row, and
 * then takes one of two ways. With a session the teacher goes straight to the dashboard; without
 * one a notice appears and the login card follows three seconds later. The form is read once, so
 * its values are still at hand after the reset.
 */
import { html } from 'lit-html';
import { page } from '../core/page';
import { storage } from '../core/store';
import { byId, field, fieldValue } from '../ui/elements';
import { showError } from '../ui/messages';
import { showTeacherLoginForm } from './cards';
import { clearMessages, form, SHORTEST_PASSWORD, showFormNotice, whileSubmitting } from './form';
import { supabaseAuth } from './supabase-auth';
import { createRow, fullNameOf, teacherOf } from './teacher-record';

const BACK_TO_LOGIN_MS = 3000;

/**
 * Passwords are taken as typed, spaces included, while the other typed fields are trimmed. The
 * e-mail is put in lower case, as the login does, so that both send the same address.
 */
function readForm() {
  const text = (field: string) => fieldValue(`register-${field}`).trim();
  const firstName = text('firstname');
  const middleInitial = text('mi').toUpperCase();
  const lastName = text('lastname');
  return {
    email: text('email').toLowerCase(),
    password: fieldValue('register-password'),
    confirmation: fieldValue('register-confirm-password'),
    profile: {
      firstName,
      middleInitial,
      lastName,
      fullName: fullNameOf(firstName, middleInitial, lastName),
      school: text('school'),
      schoolType: fieldValue('register-school-type'),
    },
  };
}

/**
 * Answers the first problem found, or undefined when the form may be sent.
 */
function whatIsWrong({
  email,
  password,
  confirmation,
  profile,
}: ReturnType<typeof readForm>): string | undefined {
  if (!email) return 'Email address is required';
  if (!profile.firstName || !profile.lastName) return 'First name and last name are required';
  if (!profile.school) return 'School name is required';
  if (!profile.schoolType) return 'Please select school type (Public or Private)';
  // The text spells the number out, so it must change along with SHORTEST_PASSWORD.
  if (password.length < SHORTEST_PASSWORD) return 'Password must be at least 6 characters long';
  if (password !== confirmation) return 'Passwords do not match';
}

/** `teacher` is there if nothing has to be confirmed before the first sign-in. */
async function createAccount({ email, password, profile }: ReturnType<typeof readForm>) {
  const result = await supabaseAuth.register(email, password, profile);
  const { success, session, user } = result;
  // A failure here is only warned of: the hosted account exists by now, and registration still
  // counts as successful.
  if (success)
    await createRow({ id: user?.id, email, user_metadata: profile }).catch(() =>
      console.warn('⚠️ The first sign-in will make the teacher’s record'),
    );
  // The service's own metadata wins and the form fills the gaps: if it returns no `school`, the
  // one typed in is kept.
  const account = user && { ...user, user_metadata: { ...profile, ...user.user_metadata } };
  return { ...result, teacher: session && account && (await teacherOf(account)) };
}

export async function teacherRegister(): Promise<void> {
  const formValues = readForm();
  clearMessages('teacher-register');
  const wrong = whatIsWrong(formValues);
  if (wrong) return showError('teacher-register-error', wrong);

  const { success, error, message, teacher } = await whileSubmitting(
    'teacher-register-form',
    'Creating Account...',
    createAccount(formValues),
  );
  if (!success) return showError('teacher-register-error', error!);
  form('teacher-register-form').reset();
  if (teacher) {
    // Must be set first: showTeacherDashboard reads it and returns to the landing page if it finds
    // no id.
    storage.currentTeacher = teacher;
    await page.showTeacherDashboard();
    return;
  }

  showFormNotice(
    'teacher-register-success',
    html`<strong>✅ Account Created Successfully!</strong><br />${message}`,
  );
  setTimeout(() => {
    // The teacher may have opened the login already; it must not be reset while they type.
    if (byId('teacher-register-card').hidden) return;
    showTeacherLoginForm();
    // A default value shows only in a field nobody has edited since its last reset, and it
    // survives later resets of the form.
    field('teacher-username').defaultValue = formValues.email;
    showFormNotice(
      'teacher-login-note',
      html`We sent a verification link to <strong>${formValues.email}</strong>. Open it in your email, then log in here.`,
    );
  }, BACK_TO_LOGIN_MS);
}
