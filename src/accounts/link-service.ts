/*
 * Finds the platform's teacher row for a hosted account, by the id in the hosted profile or else
 * by e-mail, and marks it as synced. Sign-in through this class ends in a linked teacher or, if a
 * step fails, in a temporary one marked 'unsynced'. The two methods that take only an e-mail copy
 * profile data onto the row and report on the link. The class keeps no state, so each call looks
 * everything up again.
 */
import { apiClient } from '../core/api/client';
import type { Teacher } from '../domain/people/teacher';
import {
  createRow,
  type HostedAccount,
  patchRow,
  rowByEmail,
  type TeacherRow,
  teacherFromRow,
  temporaryTeacher,
} from './teacher-record';

type LinkedTeacher = Teacher & { syncStatus: 'synced' | 'unsynced' };

/**
 * Comes in two shapes: a finished check fills in the flags and `issues`, while a failed row lookup
 * leaves only `email`, `valid: false` and `error`.
 */
interface IntegrityReport {
  email: string;
  valid: boolean;
  supabase_linked?: boolean;
  d1_exists?: boolean;
  d1_synced?: boolean;
  issues?: string[];
  error?: string;
}

/** What the hosted service knows of a teacher: the same names, and the id of the platform's row. */
type HostedProfile = Partial<TeacherRow> & { d1_teacher_id?: number | string };

/**
 * The two flags stand after the spread so that they win over whatever teacherFromRow sets.
 */
const linkedTeacher = (row: TeacherRow, { email }: HostedAccount): LinkedTeacher => ({
  ...teacherFromRow(row, { email }),
  isTemporary: false,
  syncStatus: 'synced',
});

/** For the support staff's console: how a hosted account and the platform's teacher row hang together. */
export class SupabaseD1Sync {
  async authenticateTeacherWithSync(user: HostedAccount): Promise<LinkedTeacher> {
    const profile = await this.getSupabaseTeacherProfile(user.email);
    try {
      // Both branches are awaited inside the try. A promise returned bare would reject past the
      // catch, and the fallback would not be used.
      return profile?.d1_teacher_id
        ? await this.loadTeacherByD1Id(profile.d1_teacher_id, user)
        : await this.createOrLinkTeacherRecord(user);
    } catch {
      console.warn('⚠️ The teacher’s record could not be linked');
      return this.fallbackAuthentication(user);
    }
  }

  /**
   * Answers null when the request fails, so callers need no catch; sign-in then goes on by e-mail.
   */
  async getSupabaseTeacherProfile(email?: string): Promise<HostedProfile | null> {
    try {
      const body = JSON.stringify({ email });
      return (await apiClient.request('supabase-teacher-profile', { method: 'POST', body })).profile;
    } catch {
      return null;
    }
  }

  async loadTeacherByD1Id(d1TeacherId: number | string, user: HostedAccount): Promise<LinkedTeacher> {
    const { teacher } = await apiClient.request(`teachers?id=${d1TeacherId}`);
    // Ends in the temporary teacher when called from authenticateTeacherWithSync: a linked id
    // without a row does not lead to a new row.
    if (!teacher) throw new Error('Teacher record not found in D1');
    await this.updateTeacherSyncStatus(teacher.id, 'synced');
    return linkedTeacher(teacher, user);
  }

  async createOrLinkTeacherRecord(user: HostedAccount): Promise<LinkedTeacher> {
    const existingRow = await rowByEmail(user.email);
    if (existingRow) await this.updateTeacherSyncStatus(existingRow.id, 'synced');
    // A new row is created as synced, so only a row that was already there needs the extra patch
    // above.
    const row = existingRow ?? (await createRow(user, { syncStatus: 'synced' }));
    if (!row) throw new Error('Failed to create teacher record');
    return linkedTeacher(row, user);
  }

  /**
   * A failed patch is only warned of, so that it does not cost the caller a row already found.
   */
  async updateTeacherSyncStatus(teacherId: number | string, syncStatus: string): Promise<void> {
    try {
      await patchRow(`${teacherId}/sync`, { sync_status: syncStatus });
    } catch {
      console.warn('⚠️ The teacher’s record could not be marked');
    }
  }

  fallbackAuthentication(user: HostedAccount): LinkedTeacher {
    return { ...temporaryTeacher(user), syncStatus: 'unsynced' };
  }

  /** Copies the hosted profile onto the teacher's row. Answers whether there was one to copy to. */
  async syncTeacherData(email: string): Promise<boolean> {
    const profile = await this.getSupabaseTeacherProfile(email);
    if (!profile?.d1_teacher_id) return false;
    // Only names and school are picked; the profile's other fields, such as d1_teacher_id, stay
    // out of the patch.
    const { first_name, middle_initial, last_name, full_name, school_name, school_type } = profile;
    const names = { first_name, middle_initial, last_name, full_name, school_name, school_type };
    try {
      await patchRow(profile.d1_teacher_id, { ...names, sync_status: 'synced' });
      return true;
    } catch {
      console.warn('⚠️ The teacher’s record could not be brought up to date');
      return false;
    }
  }

  async validateTeacherIntegrity(email: string): Promise<IntegrityReport> {
    const profile = await this.getSupabaseTeacherProfile(email);
    try {
      const row = await rowByEmail(email);
      const isSynced = row?.sync_status === 'synced';
      // One entry for each mismatch, and `valid` means there is none. A profile with d1_teacher_id
      // 7 and a row marked 'unsynced' give one issue, so `valid` is false though both flags for
      // existence and link are true.
      const issues: string[] = [];
      if (profile && !profile.d1_teacher_id) issues.push('Supabase profile not linked to D1');
      if (row && !isSynced) issues.push('D1 teacher not marked as synced');
      if (!profile && !row) issues.push('Teacher exists in neither system');
      return {
        email,
        supabase_linked: Boolean(profile?.d1_teacher_id),
        d1_exists: Boolean(row),
        d1_synced: isSynced,
        issues,
        valid: issues.length === 0,
      };
    } catch (error) {
      return { email, valid: false, error: (error as Error).message };
    }
  }
}

export const supabaseD1Sync = new SupabaseD1Sync();
