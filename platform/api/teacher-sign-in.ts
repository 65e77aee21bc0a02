/*
 * Signs a teacher in with the password of a hosted account, and reports what such an account says
 * of its owner. Both handlers join two stores by e-mail address: the account with its JSON
 * metadata, and the teacher's record. Signing in makes the record if need be, while the profile
 * only looks for it.
 */
import { Hono } from 'hono';
import { readBody, refuse, text } from '../body';
import type { Accounts } from '../hosted/accounts';
import type { Records } from '../records';
import { findTeacher, teacherOf } from './teachers';

/** The way in for a teacher whose page can't reach the hosted service. The same password counts. */
export function teacherSignIn(records: Records, accounts: Accounts): Hono {
  return new Hono().post('/', async c => {
    const body = await readBody(c);
    const user = await accounts.withPassword(body.username, body.password);
    // An unknown address, a wrong password and an unconfirmed account all get this same answer.
    if (!user?.confirmed_at) refuse(401, 'Invalid email or password');
    // The metadata counts only when the record is made now; an existing one comes back unchanged.
    // `supabaseId` stands last so that metadata can't override it.
    const teacher = teacherOf(records, user.email, { ...JSON.parse(user.metadata), supabaseId: user.id });
    return c.json({
      success: true,
      teacher: {
        id: teacher.id,
        email: teacher.email,
        name: teacher.full_name,
        firstName: teacher.first_name,
        middleInitial: teacher.middle_initial,
        lastName: teacher.last_name,
        school: teacher.school_name,
        schoolType: teacher.school_type,
      },
    });
  });
}

/** What the hosted service knows of a teacher, and which record of ours belongs to it. */
export function hostedProfile(records: Records, accounts: Accounts): Hono {
  return new Hono().post('/', async c => {
    const email = text((await readBody(c)).email);
    const user = accounts.byEmail(email) ?? refuse(404, 'There is no teacher with this e-mail address');
    const metadata = JSON.parse(user.metadata);
    // `d1_teacher_id` is null while the account has no record. Names missing under both spellings
    // drop out of the JSON.
    return c.json({
      profile: {
        d1_teacher_id: findTeacher(records, email)?.id ?? null,
        first_name: metadata.first_name ?? metadata.firstName,
        middle_initial: metadata.middle_initial ?? metadata.middleInitial,
        last_name: metadata.last_name ?? metadata.lastName,
        full_name: metadata.full_name ?? metadata.fullName,
        school_name: metadata.school,
        school_type: metadata.schoolType,
      },
    });
  });
}
