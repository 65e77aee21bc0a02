/*
 * Lists teachers and students and deletes them, singly or in bulk. Every deletion of teachers goes
 * through `deletePeople`: a query picks the addresses, and for each address the statements in
 * `DELETIONS` run, all within one transaction. The e-mail address is what ties a teacher to the
 * account that signs in, so both are found by it.
 */
import { Hono } from 'hono';
import { id, readBody, refuse, text } from '../body';
import type { Records } from '../records';
import { sparedAccounts } from './account';

const TEACHER = 'SELECT id FROM teachers WHERE email = @email';
const LESSONS = `SELECT id FROM lessons WHERE teacher_id IN (${TEACHER})`;
const ACCOUNT = 'SELECT id FROM users WHERE email = @email';

/** All that belongs to one person. The account goes too, or the next sign-in would make the teacher anew. */
const DELETIONS = [
  `mirror WHERE lesson_id IN (${LESSONS} UNION SELECT lesson_id FROM results WHERE teacher_id IN (${TEACHER}))`,
  `results WHERE teacher_id IN (${TEACHER}) OR lesson_id IN (${LESSONS})`,
  `lessons WHERE teacher_id IN (${TEACHER})`,
  // The foreign keys take the laboratory's other records along.
  `lab_codes WHERE teacher_id IN (${TEACHER})`,
  `students WHERE teacher_id IN (${TEACHER})`,
  'teachers WHERE email = @email',
  `sessions WHERE user_id IN (${ACCOUNT})`,
  `mails WHERE user_id IN (${ACCOUNT})`,
  'users WHERE email = @email',
];

export function users(records: Records): Hono {
  /** Deletes the people whose addresses the query selects, all or none, and answers how many they were. */
  const deletePeople = records.db.transaction((query: string, ...values: unknown[]): number => {
    const people = records.all(query, ...values);
    // The order of `DELETIONS` matters. The mirror rows are found through lessons and results, so
    // they go first, and results go before the lessons they are looked up by. The teacher and the
    // user go after their dependants, because the subqueries need those rows to turn the address
    // into IDs.
    for (const { email } of people)
      for (const rows of DELETIONS) records.run(`DELETE FROM ${rows}`, { email });
    // Counts addresses, not deleted rows; 0 tells the caller that nobody matched.
    return people.length;
  });

  return new Hono()
    .get('/teachers', c => {
      // The LEFT JOIN keeps a teacher without an account in the list, with `email_verified` 0.
      const teachers = records.all(`
        SELECT t.id, t.full_name, t.email, t.school_name, t.created_at, u.confirmed_at IS NOT NULL AS email_verified
        FROM teachers t LEFT JOIN users u ON u.email = t.email ORDER BY t.id`);
      return c.json({ teachers });
    })
    .get('/students', c => {
      const students = records.all(`
        SELECT s.id, s.username AS lrn, s.full_name, s.grade_level, s.section, s.teacher_id, t.full_name AS teacher_name
        FROM students s LEFT JOIN teachers t ON t.id = s.teacher_id ORDER BY s.id`);
      return c.json({ students });
    })
    .post('/delete-student', async c => {
      const body = await readBody(c);
      const studentId = id(body.id);
      // The ID wins when both are sent.
      const key =
        studentId ?? (text(body.lrn) || refuse(400, 'Which student? An ID or a username is required'));
      // The column is one of two fixed names and must match the kind of `key` chosen above.
      if (!records.run(`DELETE FROM students WHERE ${studentId ? 'id' : 'username'} = ?`, key)) {
        refuse(404, 'Student not found');
      }
      return c.json({ success: true });
    })
    .post('/delete-teacher', async c => {
      // null matches no row, so an ID that can't be read ends in the 404.
      const teacherId = id((await readBody(c)).id) ?? null;
      if (!deletePeople('SELECT email FROM teachers WHERE id = ?', teacherId))
        refuse(404, 'Teacher not found');
      return c.json({ success: true });
    })
    .post('/delete-all-teachers', async c => {
      // A blank address must stop here: compared with it, every teacher with an address would be
      // selected for deletion.
      const keptEmail = text((await readBody(c)).keepEmail) || refuse(400, 'The account to keep is required');
      return c.json({
        success: true,
        deleted: deletePeople('SELECT email FROM teachers WHERE email <> ?', keptEmail),
      });
    })
    .post('/purge-users', c => {
      // The second half brings in accounts that have no teacher. UNION names a person found in
      // both tables once, so the count is one of people.
      const everybodyElse = `SELECT email FROM teachers WHERE email NOT IN (@kept_email, @demo_email)
        UNION SELECT email FROM users WHERE email NOT IN (@kept_email, @demo_email)`;
      return c.json({ success: true, deletedCount: deletePeople(everybodyElse, sparedAccounts()) });
    });
}
