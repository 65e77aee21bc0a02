/*
 * Lets a signed-in teacher see and edit the account and change the password. The teacher in
 * storage.currentTeacher is the shared state: dialogs are filled from it, and a successful save
 * writes into that same object. A change of names or school goes to the hosted service first,
 * since that copy counts; then follow the platform's row, the saved session, the browser's stored
 * profile and the screen. Passwords are dealt with at the hosted service alone. Errors are thrown
 * by the inner functions and turned into messages by the two functions that handle the forms.
 */
import check from 'icon:circle-check';
import type { SupabaseClient } from '@supabase/supabase-js';
import { html } from 'lit-html';
import { writeKey } from '../core/device/browser-storage';
import { KEYS } from '../core/device/storage-keys';
import { page } from '../core/page';
import { saveSession } from '../core/session/save-session';
import { storage } from '../core/store';
import { withTimeout } from '../core/with-timeout';
import type { Teacher } from '../domain/people/teacher';
import { hideDialog, showDialog } from '../ui/dialogs/dialog';
import { byId, fieldValue } from '../ui/elements';
import { showBanner, showError } from '../ui/messages';
import { closeDialogOf, fill, form, SHORTEST_PASSWORD, whileSubmitting } from './form';
import { hostedClient, NO_SERVICE } from './hosted-client';
import { correctedProfile, fullNameOf, patchRow, resolveTeacherId, storedNames } from './teacher-record';

const NOTICE_MS = 2000;
/**
 * The longest wait for the hosted client's session before the teacher is told that the service is
 * out of reach.
 */
const RENEWAL_MS = 10_000;

export function showSuccess(message: string): void {
  showBanner(html`${check} ${message}`, 'success', NOTICE_MS);
}

/**
 * Without a teacher the dialog keeps what it showed before. The heading takes the stored name,
 * else the parts that aren't empty: "Ana", "" and "Cruz" give "Ana Cruz" without a double space.
 * Other empty values show as N/A.
 */
export function updateAccountModalDisplay(teacher?: Teacher | null): void {
  if (!teacher) return;
  const parts = [teacher.firstName, teacher.middleInitial, teacher.lastName].filter(Boolean).join(' ');
  const texts = {
    'account-name-header': teacher.name || parts || 'Teacher',
    'account-email-header': teacher.email,
    'account-firstname': teacher.firstName,
    'account-middleinitial': teacher.middleInitial,
    'account-lastname': teacher.lastName,
    'account-school': teacher.school,
    'account-email': teacher.email,
  };
  for (const [id, text] of Object.entries(texts)) byId(id).textContent = text || 'N/A';
}

export const loadAccountInfo = (): void => updateAccountModalDisplay(storage.currentTeacher);

export function openAccountModal(): void {
  page.closeMobileMenu?.();
  loadAccountInfo();
  showDialog(byId('account-modal'));
}

export const closeAccountModal = (): void => hideDialog(byId('account-modal'));

export function showEditAccountModal(): void {
  const teacher = storage.currentTeacher;
  // An empty message clears an error left from an earlier try, so this one call both shows and
  // removes it.
  showError('general-error', teacher ? '' : 'No teacher logged in');
  if (!teacher) return;
  fill('edit-first-name', teacher.firstName);
  fill('edit-middle-initial', teacher.middleInitial);
  fill('edit-last-name', teacher.lastName);
  fill('edit-school', teacher.school);
  showDialog(byId('edit-account-modal'));
}

/**
 * The four values that the form can change, none of them optional. Their keys drive the comparison
 * in withOtherCorrections, so a further field needs its place in the form and in both saves as
 * well.
 */
type Typed = Required<Pick<Teacher, 'firstName' | 'middleInitial' | 'lastName' | 'school'>>;

const OUT_OF_REACH =
  'The sign-in service can’t be reached right now. You stay signed in here: please try again later.';

const RUN_OUT = 'Your sign-in has run out. Please log out and log in again.';

/** A password changed on another device has ended the session of this one. */
const isSessionOver = ({ name }: Error) => name === 'AuthSessionMissingError';

/** The service refuses a token that is none, and so shows that it is there. */
async function isReachable({ auth }: SupabaseClient): Promise<boolean> {
  const { error } = await auth.getUser('none');
  // A refusal carries an HTTP status, which proves that a server answered; a failed connection has
  // none, or 0, and counts as not reachable.
  return Boolean(error?.status);
}

/** What was not changed here stays as it stands there: perhaps it was corrected on another device. */
async function withOtherCorrections(
  { auth }: SupabaseClient,
  teacher: Teacher,
  typed: Typed,
): Promise<Typed> {
  const { data, error } = await auth.getUser();
  // A session that has ended gets the advice to log in again; other errors keep their own message.
  if (error) throw isSessionOver(error) ? new Error(RUN_OUT) : error;
  const hostedProfile = correctedProfile(data.user);
  const names = Object.keys(typed) as (keyof Typed)[];
  // A field is untouched if it still equals what this device knew, with a missing value read as
  // empty, as the form shows it. Say the school is "A" here and "B" at the service: leaving "A"
  // saves "B", while typing "C" saves "C". A field the service doesn't have keeps the typed value.
  const untouchedNames = names.filter(
    name => typed[name] === (teacher[name] ?? '') && hostedProfile[name] !== undefined,
  );
  // The hosted values are spread last, so they win for the untouched names.
  return { ...typed, ...Object.fromEntries(untouchedNames.map(name => [name, hostedProfile[name]])) };
}

/**
 * The hosted service changes the account that is signed in there, so it must be this teacher's. Answers the
 * profile as it stands there then.
 */
async function saveAtHostedService(teacher: Teacher, typed: Typed): Promise<Typed & { name: string }> {
  const client = await hostedClient();
  if (!client) throw new Error(NO_SERVICE);
  // The client tries for up to a minute to renew a sign-in that has run out.
  const { data } = await withTimeout(RENEWAL_MS, client.auth.getSession()).catch(() => {
    throw new Error(OUT_OF_REACH);
  });
  // No session, or one of another teacher, ends up here too, because then the addresses differ.
  // Capitals don't count, as they may have been typed differently at sign-in.
  if (data.session?.user.email?.toLowerCase() !== teacher.email.toLowerCase()) {
    // Asked before blaming the sign-in: while the service is away, logging out and in would not
    // help, and the teacher would lose the session that still works here.
    if (!(await isReachable(client))) throw new Error(OUT_OF_REACH);
    throw new Error(RUN_OUT);
  }
  const merged = await withOtherCorrections(client, teacher, typed);
  // Built from the merged parts and not the typed ones, so that the full name agrees with
  // corrections taken over from another device.
  const name = fullNameOf(merged.firstName, merged.middleInitial, merged.lastName);
  const profile = { ...merged, name };
  const { error } = await client.auth.updateUser({
    data: { ...storedNames(profile), school: profile.school },
  });
  // The client hands back errors instead of throwing them. Without this the caller would store a
  // profile that was not saved.
  if (error) throw error;
  return profile;
}

/** The platform's row follows; where it can't, the next sign-in takes the names of the hosted service. */
async function saveAtPlatform(teacher: Teacher): Promise<void> {
  try {
    // The row is addressed by teacher.id, so the id has to be settled before the patch.
    await resolveTeacherId();
    await patchRow(teacher.id, { ...storedNames(teacher), school_name: teacher.school });
  } catch {
    // A failure ends here with a warning. The caller doesn't wait for this function, so an error
    // that escaped would be an unhandled rejection.
    console.warn('⚠️ The platform keeps the former name for now');
  }
}

/**
 * Checks the form, saves at the hosted service, and touches the local state only once that has
 * succeeded. After an error the dialog stays open with what was typed.
 */
export async function updateAccountInfo(): Promise<void> {
  const text = (id: string) => fieldValue(`edit-${id}`).trim();
  const [firstName, middleInitial, lastName] = ['first-name', 'middle-initial', 'last-name'].map(text);
  const teacher = storage.currentTeacher;
  showError('general-error', '');
  // Middle initial and school may stay empty.
  if (!firstName || !lastName) return showError('general-error', 'First name and last name are required');
  if (!teacher) return showError('general-error', 'No teacher session found. Please log in again.');

  const typed = { firstName, middleInitial, lastName, school: text('school') };
  try {
    const saving = saveAtHostedService(teacher, typed);
    // Changes the shared teacher object in place, so whatever holds it sees the new names. If the
    // save fails, the await throws first and the object stays as it was.
    Object.assign(teacher, await whileSubmitting('edit-account-form', 'Saving...', saving));
  } catch (error) {
    const { message } = error as Error;
    // The notice that there is no service is a full sentence already; other messages get a
    // beginning that says what failed.
    const reason = message === NO_SERVICE ? message : `Failed to update account information: ${message}`;
    showError('general-error', reason);
    return;
  }

  // Starts after the merged profile is in teacher, so the row gets the same values as the hosted
  // service. It isn't awaited: the teacher needn't wait for a copy that may lag behind.
  void saveAtPlatform(teacher);
  saveSession();
  writeKey('localStorage', KEYS.teacherProfile, JSON.stringify(teacher));
  loadAccountInfo();
  byId('teacher-name-display').textContent = teacher.name;
  closeDialogOf('edit-account-form');
  showSuccess('Account information updated successfully!');
}

export function showChangePasswordModal(): void {
  form('change-password-form').reset();
  fill('change-password-owner', storage.currentTeacher?.email);
  showError('change-password-error', '');
  showDialog(byId('change-password-modal'));
}

/**
 * Returns the first fault found, or undefined if the three entries are in order, which is what
 * lets changePassword go on to the service. The message spells out the number 6, so it must change
 * together with SHORTEST_PASSWORD.
 */
function whatIsWrong(current: string, next: string, confirmation: string): string | undefined {
  if (next.length < SHORTEST_PASSWORD) return 'New password must be at least 6 characters long';
  if (next !== confirmation) return 'New passwords do not match';
  if (next === current) return 'New password must be different from current password';
}

/** Returns the error to show, or nothing when the password was changed. */
async function replacePassword(current: string, password: string): Promise<string | undefined> {
  const client = await hostedClient();
  if (!client) return NO_SERVICE;
  const email = storage.currentTeacher!.email;
  // Signing in again proves that the person at the screen knows the current password; the open
  // session alone would not show that.
  const proof = await client.auth.signInWithPassword({ email, password: current });
  // Only a plain refusal of the password is treated here. Another error, such as a lost
  // connection, says nothing about the password and is thrown below.
  if (proof.error?.message.includes('Invalid login credentials')) {
    // An earlier press may have changed it already, though its reply was lost.
    const changed = await client.auth.signInWithPassword({ email, password });
    // If the new password already works, the change counts as done, and undefined makes the caller
    // report success.
    return changed.error ? 'Current password is incorrect' : undefined;
  }
  // A failed proof skips the update and passes on its own error, so the password is changed only
  // after a successful sign-in.
  const { error } = proof.error ? proof : await client.auth.updateUser({ password });
  if (error) throw error;
}

/**
 * The right side of ?? runs only when whatIsWrong finds nothing, so faulty entries never reach the
 * service. Thrown errors become text too, and so one variable holds the outcome: a message to
 * show, or undefined for success.
 */
export async function changePassword(): Promise<void> {
  const [current, next] = [fieldValue('change-current-password'), fieldValue('change-new-password')];
  showError('change-password-error', '');
  const wrong =
    whatIsWrong(current, next, fieldValue('change-confirm-password')) ??
    (await whileSubmitting('change-password-form', 'Changing...', replacePassword(current, next)).catch(
      (error: Error) => `Failed to change password: ${error.message || 'Unknown error'}`,
    ));
  if (wrong) return showError('change-password-error', wrong);
  // Clears the typed passwords out of the form once they are no longer needed. After an error they
  // stay, so that a single entry can be corrected.
  form('change-password-form').reset();
  closeDialogOf('change-password-form');
  showSuccess('Password changed successfully! Please use your new password next time you log in.');
}
