import { apiClient } from '../core/api/client';
import { saveSession } from '../core/session/save-session';
import { storage, teacherLife } from '../core/store';
import { withTimeout } from '../core/with-timeout';
import type { Teacher } from '../domain/people/teacher';

/** What a teacher wrote when registering; the hosted service keeps it as the account's metadata. */
export interface TeacherProfile {
  firstName?: string;
  middleInitial?: string;
  lastName?: string;
  fullName?: string;
  school?: string;
  schoolType?: string;
}

/** The names as corrected later, beside those of the registration. */
interface EditedNames {
  first_name?: string;
  middle_initial?: string;
  last_name?: string;
  full_name?: string;
}

export interface HostedAccount {
  id?: string | null;
  email?: string;
  user_metadata?: TeacherProfile & EditedNames;
}

/** The teacher's row on the platform. */
export interface TeacherRow extends EditedNames {
  id: number;
  school_name?: string;
  school_type?: string;
  sync_status?: string;
}

const namesOf = (stored: EditedNames): TeacherProfile => ({
  firstName: stored.first_name,
  middleInitial: stored.middle_initial,
  lastName: stored.last_name,
  fullName: stored.full_name,
});

const profileOf = ({ user_metadata: profile = {} }: HostedAccount): TeacherProfile =>
  profile.full_name ? { ...profile, ...namesOf(profile) } : profile;

/** What the teacher has corrected since registering, if anything. */
export const correctedProfile = (account: HostedAccount): TeacherProfile =>
  account.user_metadata?.full_name ? profileOf(account) : {};

/** The names under which the hosted service and the platform keep them. */
export const storedNames = (teacher: Partial<Teacher>): EditedNames => ({
  first_name: teacher.firstName,
  middle_initial: teacher.middleInitial,
  last_name: teacher.lastName,
  full_name: teacher.name,
});

/** The names as people write them: "Niña D. Santos". */
export const fullNameOf = (firstName: string, middleInitial: string, lastName: string): string =>
  [firstName, middleInitial.replace(/[^.]$/, '$&.'), lastName].join(' ').replace(/\s+/g, ' ');

const withoutGaps = (profile: TeacherProfile, email: string): Required<TeacherProfile> => ({
  firstName: profile.firstName || '',
  middleInitial: profile.middleInitial || '',
  lastName: profile.lastName || '',
  fullName: profile.fullName || email,
  school: profile.school || '',
  schoolType: profile.schoolType || '',
});

export function newTeacher(id: number, email: string, profile: TeacherProfile): Teacher {
  const { fullName: name, ...rest } = withoutGaps(profile, email);
  return { id, email, name, ...rest };
}

/** A correction reaches the hosted service first, and the platform's row perhaps never: it counts more. */
export function teacherFromRow(row: TeacherRow, account: HostedAccount): Teacher {
  const rowProfile = { ...namesOf(row), school: row.school_name, schoolType: row.school_type };
  return newTeacher(row.id, account.email ?? '', { ...rowProfile, ...correctedProfile(account) });
}

/** Lets a teacher in whose row can't be reached. The id is made up: nothing is saved under it. */
export const temporaryTeacher = (account: HostedAccount): Teacher => ({
  ...newTeacher(Math.floor(Date.now() / 1000), account.email ?? '', profileOf(account)),
  isTemporary: true,
  supabaseId: account.id,
});

export async function rowByEmail(email = ''): Promise<TeacherRow | undefined> {
  return (await apiClient.request(`teachers?email=${encodeURIComponent(email)}`)).teacher;
}

export async function createRow(account: HostedAccount, more: object = {}): Promise<TeacherRow | undefined> {
  const { email = '', id = null } = account;
  const body = { email, ...withoutGaps(profileOf(account), email), supabaseId: id, ...more };
  return (await apiClient.request('teachers', { method: 'POST', body: JSON.stringify(body) })).teacher;
}

export async function patchRow(id: number | string, fields: Partial<TeacherRow>): Promise<void> {
  // Survives a sign-out right after it.
  await apiClient.request(`teachers/${id}`, {
    method: 'PATCH',
    body: JSON.stringify(fields),
    keepalive: true,
  });
}

const LOOKUP_MS = 8000;

/** The teacher as the platform knows them; known by e-mail, so that the id is always the same. */
async function findOrCreateTeacher(account: HostedAccount): Promise<Teacher> {
  const row = (await withTimeout(LOOKUP_MS, rowByEmail(account.email))) ?? (await createRow(account));
  if (!row?.id) throw new Error('The platform gave the teacher no id');
  return teacherFromRow(row, account);
}

/** Never fails: a slow or lost reply is retried once, and then a temporary teacher is returned. */
export async function teacherOf(account: HostedAccount): Promise<Teacher> {
  try {
    return await findOrCreateTeacher(account).catch(() => findOrCreateTeacher(account));
  } catch {
    console.warn('⚠️ The teacher’s record could not be reached');
    return temporaryTeacher(account);
  }
}

const settling = new WeakMap<Teacher, Promise<void>>();

async function settle(temporary: Teacher): Promise<void> {
  const { email, name, supabaseId, ...profile } = temporary;
  const account = { id: supabaseId, email, user_metadata: { ...profile, fullName: name } };
  const finding = findOrCreateTeacher(account).catch(() => {
    throw new Error(
      'Your account can’t be reached yet. Please check your internet connection and try again.',
    );
  });
  const { id } = await teacherLife.during(finding);
  temporary.id = id;
  delete temporary.isTemporary;
  delete temporary.supabaseId;
  saveSession();
}

/**
 * Gives a temporary teacher the real id. Whatever is loaded or saved for a teacher waits for this, so that
 * nothing ends up under an id that nobody finds again.
 */
export function resolveTeacherId(): Promise<void> {
  const teacher = storage.currentTeacher;
  if (!teacher?.isTemporary) return Promise.resolve();
  const running = settling.get(teacher) ?? settle(teacher).finally(() => settling.delete(teacher));
  settling.set(teacher, running);
  return running;
}
