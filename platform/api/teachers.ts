/*
 * Keeps the teachers' records: finds them by e-mail address or id, makes them on first need and
 * changes them. The other handlers use the checks here before they touch what belongs to a
 * teacher. Making a record is idempotent per address, so both a repeated POST and a later sign-in
 * end at the same one.
 */
import { Hono } from 'hono';
import { fieldsOf, id, pick, readBody, refuse, text } from '../body';
import type { Records, Row } from '../records';

/**
 * Takes three columns out, so that `fields` holds just what a PATCH may change. The id is already
 * left out by `fieldsOf`.
 */
const { email, supabase_id, created_at, ...fields } = fieldsOf('teachers');

export function findTeacher(records: Records, email: string): Row | undefined {
  return records.one('SELECT * FROM teachers WHERE email = ?', email);
}

/**
 * Checks the form only: "12" gives 12, while "0", "1.5" and "abc" are refused. Whether the teacher
 * exists is for `requireTeacher` to find out.
 */
export const requireTeacherId = (value: unknown): number =>
  id(value) ?? refuse(400, 'Teacher ID is required');

/** Who adds records. A page can outlast its teacher's account, and what it adds then would belong to nobody. */
export function requireTeacher(records: Records, value: unknown): number {
  const teacherId = requireTeacherId(value);
  if (!records.one('SELECT 1 FROM teachers WHERE id = ?', teacherId)) {
    refuse(403, 'This teacher account no longer exists. Please ask the administrator');
  }
  return teacherId;
}

/** The teacher's record; made from `profile` when there is none yet. */
export function teacherOf(records: Records, email: string, profile: Row): Row {
  const teacher = findTeacher(records, email);
  if (teacher) return teacher;
  // Only the address is sure to be there. It stands in for a missing full name, and other missing
  // names become empty texts.
  records.insert('teachers', {
    email: email.toLowerCase(),
    full_name: text(profile.fullName) || email,
    first_name: text(profile.firstName),
    middle_initial: text(profile.middleInitial),
    last_name: text(profile.lastName),
    school_name: text(profile.school),
    school_type: text(profile.schoolType),
    supabase_id: text(profile.supabaseId) || null,
    sync_status: text(profile.syncStatus) || null,
    created_at: new Date().toISOString(),
  });
  return findTeacher(records, email)!;
}

export function teachers(records: Records): Hono {
  const app = new Hono();

  // An unknown teacher is an answer, not an error: upon an error the page would make up an id.
  app.get('/', c => {
    const email = text(c.req.query('email'));
    const teacherId = id(c.req.query('id'));
    if (!email && !teacherId) refuse(400, 'An e-mail address or a teacher ID is required');
    // With both given, the address decides and the id is ignored.
    const teacher = email
      ? findTeacher(records, email)
      : records.one('SELECT * FROM teachers WHERE id = ?', teacherId);
    return c.json(teacher ? { teacher } : {});
  });

  app.post('/', async c => {
    const body = await readBody(c);
    const email = text(body.email) || refuse(400, 'An e-mail address is required');
    return c.json({ success: true, teacher: teacherOf(records, email, body) });
  });

  // Both paths do the same. Fields outside `fields` are dropped without an error, so a body with
  // an `email` doesn't change the address.
  app.on('PATCH', ['/:id', '/:id/sync'], async c => {
    const teacherId = id(c.req.param('id'));
    const row = pick(await readBody(c), fields);
    if (!teacherId || !records.update('teachers', teacherId, row)) refuse(404, 'Teacher not found');
    return c.json({ success: true });
  });

  return app;
}
