import { html } from 'lit-html';
import { page } from '../core/page';
import { storage } from '../core/store';
import { showError } from '../ui/messages';
import { showTeacherLoginForm } from './cards';
import { busySubmit, fill, form, showFormNotice, textIn } from './form';
import { supabaseAuth } from './supabase-auth';
import { createRow, fullNameOf, type HostedAccount, teacherOf } from './teacher-record';

const BACK_TO_LOGIN_MS = 3000;
const SHORTEST_PASSWORD = 6;

function readForm() {
  const text = (field: string) => textIn(`register-${field}`).trim();
  const firstName = text('firstname');
  const middleInitial = text('mi').toUpperCase();
  const lastName = text('lastname');
  return {
    email: text('email').toLowerCase(),
    password: textIn('register-password'),
    confirmation: textIn('register-confirm-password'),
    profile: {
      firstName,
      middleInitial,
      lastName,
      fullName: fullNameOf(firstName, middleInitial, lastName),
      school: text('school'),
      schoolType: textIn('register-school-type'),
    },
  };
}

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
  if (password.length < SHORTEST_PASSWORD) return 'Password must be at least 6 characters long';
  if (password !== confirmation) return 'Passwords do not match';
}

async function makeRow(account: HostedAccount): Promise<void> {
  try {
    await createRow(account);
  } catch {
    console.warn('⚠️ The first sign-in will make the teacher’s record');
  }
}

export async function teacherRegister(): Promise<void> {
  const filled = readForm();
  const { email, password, profile } = filled;
  showError('teacher-register-error', '');
  showFormNotice('teacher-register-success', '');
  const wrong = whatIsWrong(filled);
  if (wrong) {
    showError('teacher-register-error', wrong);
    return;
  }

  const ready = busySubmit('teacher-register-form', 'Creating Account...');
  const { success, error, message, user, session, needsVerification } = await supabaseAuth.register(
    email,
    password,
    profile,
  );
  if (!success) {
    ready();
    showError('teacher-register-error', error!);
    return;
  }
  await makeRow({ id: user?.id, email, user_metadata: profile });

  if (session && user) {
    const known = { id: user.id, email: user.email, user_metadata: { ...profile, ...user.user_metadata } };
    storage.currentTeacher = await teacherOf(known);
    ready();
    form('teacher-register-form').reset();
    await page.showTeacherDashboard();
    return;
  }

  ready();
  showFormNotice(
    'teacher-register-success',
    html`<strong>✅ Account Created Successfully!</strong><br />${message}`,
  );
  form('teacher-register-form').reset();
  setTimeout(() => {
    // The teacher may have opened the login already; it must not be reset while they type.
    if (document.getElementById('teacher-register-card')!.hidden) return;
    showTeacherLoginForm();
    if (!needsVerification) return;
    fill('teacher-username', email);
    showFormNotice(
      'teacher-login-note',
      html`We sent a verification link to <strong>${email}</strong>. Open it in your email, then log in here.`,
    );
  }, BACK_TO_LOGIN_MS);
}
