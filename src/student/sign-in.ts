import { html, render, type TemplateResult } from 'lit-html';
import { apiClient, type RestError } from '../core/api/client';
import { readJson, readKey, removeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import type { SessionSnapshot } from '../core/session/save-session';
import { wipe } from '../core/session/wipe';
import { bareCode, withoutInvisible } from '../domain/basics/invisible';
import type { Row } from '../domain/basics/wire';
import { tidyUsername, usernamesAt } from '../domain/people/username';
import { showError, showToastNotification } from '../ui/messages';
import { hideLoading, showLoading } from '../ui/waiting/busy';
import { busyButton } from '../ui/waiting/submit-button';
import { whenSeenFor } from '../ui/when-seen';

const NOT_FETCHED = 'Failed to fetch lesson. Please check the lesson code.';
const MESSAGE_MS = 10_000;
/** The platform says so of students who are not on the class list of the lesson's teacher. */
const NOT_IN_CLASS = /contact your teacher|different teacher/;

let cancelHiding = () => {};

/**
 * Why a student is on the sign-in screen. What needs the teacher's help `stays` to be read out, and so does where the
 * attempt has gone on: whoever had put the phone away finds it later.
 */
export function showStudentLoginError(message: string | TemplateResult, stays = false): void {
  const box = document.getElementById('student-login-error');
  if (!box) return;
  cancelHiding();
  render(message, box);
  box.classList.add('show');
  if (!stays) cancelHiding = whenSeenFor(MESSAGE_MS, showKeptNotice);
}

/** Phones load pages anew by themselves, and a wrong code signs nobody in: the reason must still be there after both. */
export function showKeptNotice(): void {
  const notice = readKey('sessionStorage', KEYS.signInNotice);
  if (notice) showStudentLoginError(notice, true);
  else hideMessage();
}

function hideMessage(): void {
  cancelHiding();
  document.getElementById('student-login-error')?.classList.remove('show');
}

/** Codes copied from a chat can contain invisible characters. */
function typedText(...ids: string[]): string {
  const field = ids.map(id => document.getElementById(id)).find(Boolean) as HTMLInputElement | undefined;
  return withoutInvisible(field?.value ?? '').trim();
}

const sameText = (a = '', b = '') => a.toLowerCase() === b.toLowerCase();

/** Clears the last session; of a running attempt, the copy stays for the student who is coming back to it. */
function forgetLastSession(username: string, code: string): void {
  wipe('studentSignIn');
  // The history would give the tab back to whoever was signed out here.
  history.replaceState(null, '');
  const backup = readJson<SessionSnapshot>('localStorage', KEYS.backup)?.currentSession;
  const names = usernamesAt(backup?.lesson?.teacherId, username);
  if (!names.some(name => sameText(backup?.student?.lrn, name)) || !sameText(backup?.lesson?.code, code)) {
    removeKey('localStorage', KEYS.backup);
  }
}

/** The lesson is fetched while the roster is asked: on a phone's connection that saves a good part of the wait. */
async function requestAccess(code: string, username: string) {
  const lesson = apiClient.getLessonByCode(code);
  lesson.catch(() => undefined);
  return { code, access: await apiClient.validateStudentAccess(code, username), lesson };
}

/** Where another teacher's student has the LRN, this lesson's teacher has put an ending behind it. */
async function requestAccessByLrn({ code, lesson }: Awaited<ReturnType<typeof requestAccess>>, lrn: string) {
  const { teacher_id } = await lesson.catch((error: RestError): Row => {
    if ((error.status ?? 500) >= 500) throw error;
    return {};
  });
  const [, username] = teacher_id ? usernamesAt(teacher_id, lrn) : [];
  const access = username ? await apiClient.validateStudentAccess(code, username) : undefined;
  // A student of this class may also be refused because the lesson has not begun.
  return !access || NOT_IN_CLASS.test(access.message ?? '') ? undefined : { code, lesson, access };
}

/** Teachers hand out both kinds of codes, and students type them where they first see a field. */
async function isLabCode(code: string, student_lrn: string): Promise<boolean> {
  const body = JSON.stringify({
    code: code.toUpperCase(),
    student_lrn,
    student_name: student_lrn,
    section: '',
  });
  const reply = await apiClient.request('lab-access', { method: 'POST', body }).catch(() => null);
  return reply?.success === true;
}

/** On one line: the box shows line breaks. */
const labCode = (code: string) =>
  html`"${code}" is a lab code. <a href="./student-portal?tab=laboratory">Enter it in the Laboratory</a>.`;

function refuse(message: string | TemplateResult, stays = false): void {
  hideLoading();
  showStudentLoginError(message, stays);
}

async function signIn(code: string, username: string): Promise<void> {
  let answer = await requestAccess(code, username);
  const bare = bareCode(code);
  if (answer.access.success === false && bare !== code) answer = await requestAccess(bare, username);
  if (answer.access.success === false) answer = (await requestAccessByLrn(answer, username)) ?? answer;

  const { access } = answer;
  if (access.success === false || !access.data) {
    console.warn('⚠️ Sign-in refused', access.message);
    if (await isLabCode(bare, username)) refuse(labCode(bare), true);
    else refuse(access.message || NOT_FETCHED, NOT_IN_CLASS.test(access.message ?? ''));
    return;
  }
  const lesson = await answer.lesson;
  if (lesson.status === 'draft') {
    hideLoading();
    showError('student-login-error', 'Invalid lesson code or lesson not published yet');
    return;
  }
  await page.enterLesson({ access: access.data, lesson, code: answer.code, username });
}

export async function studentLogin(event?: Event): Promise<void> {
  event?.preventDefault();
  const code = typedText('classroom-code');
  const username = tidyUsername(typedText('student-username', 'student-lrn'));
  if (!code || !username) {
    showStudentLoginError('Please enter both lesson code and username.');
    return;
  }
  hideMessage();
  const endBusy = busyButton(document.querySelector('#student-login-form [type="submit"]'), 'Checking...');
  showLoading('Verifying access...');
  forgetLastSession(username, code);
  try {
    await signIn(code, username);
  } catch (error) {
    // Whoever has gone elsewhere meanwhile waits for no answer.
    if ((error as Error).name === 'AbortError') return;
    console.error('❌ Sign-in failed', error);
    refuse(NOT_FETCHED);
    if (((error as RestError).status ?? 500) >= 500) {
      showToastNotification(
        'No answer from Ovrana Online. Your code may be right: please try again.',
        'warning',
      );
    }
  } finally {
    endBusy();
  }
}
