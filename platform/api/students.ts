/*
 * Looks up, lists, adds and deletes students, each of whom belongs to one teacher through
 * `teacher_id`. Adding and deleting go through the same lookup by username, so both agree on which
 * names count as one student.
 */
import { Hono } from 'hono';
import { readBody, refuse, text } from '../body';
import type { Records, Row } from '../records';
import { notModified } from '../reply';
import { requireTeacher, requireTeacherId } from './teachers';

/**
 * The username is read twice, the second time as `lrn`, so replies carry both names for one stored
 * value.
 */
const columns =
  'id, username, username AS lrn, full_name, grade_level, section, email, teacher_id, created_at';

/**
 * An exact match wins. Only when there is none are both sides compared through `folded()`.
 */
export function findStudent(records: Records, username: string): Row | undefined {
  return (
    records.one(`SELECT ${columns} FROM students WHERE username = ?`, username) ??
    records.one(`SELECT ${columns} FROM students WHERE folded(username) = folded(?)`, username)
  );
}

export function students(records: Records): Hono {
  const app = new Hono();

  app.get('/', c => {
    const teacherId = requireTeacherId(c.req.query('teacher_id'));
    // When `notModified` has a reply for this teacher's state, the list isn't queried at all.
    return (
      notModified(c, records.stateOf('students', teacherId)) ??
      c.json({
        students: records.all(`SELECT ${columns} FROM students WHERE teacher_id = ? ORDER BY id`, teacherId),
      })
    );
  });

  app.post('/', async c => {
    const body = await readBody(c);
    const teacherId = requireTeacher(records, body.teacher_id);
    const username = text(body.username) || text(body.lrn);
    if (!username) refuse(400, 'Username is required');
    // This also refuses a name that equals an existing one only after folding, whichever teacher
    // that student has.
    if (findStudent(records, username)) refuse(409, `Student with username "${username}" already exists`);
    records.insert('students', {
      username,
      full_name: text(body.fullName) || text(body.full_name) || username,
      email: text(body.email),
      grade_level: text(body.gradeLevel) || text(body.grade_level),
      section: text(body.section),
      teacher_id: teacherId,
      created_at: new Date().toISOString(),
    });
    return c.json({ success: true, ...findStudent(records, username) }, 201);
  });

  app.delete('/', c => {
    const teacherId = requireTeacherId(c.req.query('teacher_id'));
    const student = findStudent(records, text(c.req.query('username')) || text(c.req.query('lrn')));
    if (!student) refuse(404, 'Student not found');
    if (student.teacher_id !== teacherId)
      refuse(403, "You are not authorized to delete another teacher's student");
    // Deletes by id, because the name in the query may differ from the stored one.
    records.run('DELETE FROM students WHERE id = ?', student.id);
    return c.json({ success: true });
  });

  return app;
}
