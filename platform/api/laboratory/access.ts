/*
 * Admits students to a laboratory by its code and keeps the steps they have ticked. An admission
 * is a row of `lab_access`, which a student's later requests name by laboratory and username
 * through `requireEntrant`. `labAccess` creates or renews the row and lists a laboratory's rows
 * for its teacher, and `labProgress` writes the steps into it. The steps are JSON text in the row
 * and a map in the replies.
 */
import { Hono } from 'hono';
import { isMap } from '../../../src/domain/basics/wire';
import { usernamesAt } from '../../../src/domain/people/username';
import { id, readBody, refuse, text } from '../../body';
import type { Records, Row } from '../../records';
import { findStudent } from '../students';
import { findLabCode, requireLabCode, requireOwnLabCode } from './codes';

/**
 * Takes only two named columns from `lab_codes`, so `id` remains that of the admission, by which
 * `labProgress` updates.
 */
const ENTRANTS =
  'SELECT lab_access.*, code, topic_id FROM lab_access JOIN lab_codes ON lab_codes.id = lab_code_id';

const withProgress = (row: Row): Row => ({ ...row, step_progress: JSON.parse(String(row.step_progress)) });

/** The admission of the student that a request names by `lab_code_id` and `student_lrn`. */
export const requireEntrant = (records: Records, { lab_code_id, student_lrn }: Row): Row =>
  records.one(
    `${ENTRANTS} WHERE lab_code_id = ? AND student_lrn = ?`,
    id(lab_code_id) ?? 0,
    text(student_lrn),
  ) ??
  refuse(
    404,
    'You are no longer in this laboratory. Please ask your teacher for the lab code and enter again.',
  );

export function labAccess(records: Records): Hono {
  const app = new Hono();

  app.post('/', async c => {
    const body = await readBody(c);
    // An admitted device names its laboratory, and reads its steps on once the code is closed or has another text.
    const admitted = body.lab_code_id
      ? requireLabCode(records, requireEntrant(records, body).lab_code_id)
      : undefined;
    // The admission goes before the typed code, so a returning device needs no code that still
    // matches.
    const code =
      admitted ??
      findLabCode(records, text(body.code)) ??
      refuse(404, 'There is no laboratory with this code. Please check the lab code.');
    if (!code.active && !admitted)
      refuse(403, 'This lab code is not active right now. Please ask your teacher.');
    // One typed username may stand for several registered ones. Those that no student has drop
    // out.
    const students = usernamesAt(code.teacher_id, text(body.student_lrn)).flatMap<Row>(
      username => findStudent(records, username) ?? [],
    );
    // Comes before the search by teacher, so that an unknown username and one from another
    // teacher's class get different answers.
    if (!students.length) refuse(404, 'This username is not registered yet. Please contact your teacher.');
    const student =
      students.find(({ teacher_id }) => teacher_id === code.teacher_id) ??
      refuse(
        403,
        'This lab code belongs to a different teacher than your username. Please ask the teacher of this class for your username and the lab code.',
      );
    // Entering again renews the name and section only. The steps and the status of an earlier
    // visit stay as they were.
    records.run(
      `INSERT INTO lab_access (lab_code_id, student_lrn, student_name, section) VALUES (?, ?, ?, ?)
      ON CONFLICT DO UPDATE SET student_name = excluded.student_name, section = excluded.section`,
      code.id,
      student.username,
      student.full_name,
      student.section ?? '',
    );
    // Read back because the reply also needs the stored steps and the joined columns, which the
    // insert doesn't give.
    const entrant = requireEntrant(records, { lab_code_id: code.id, student_lrn: student.username });
    return c.json({ success: true, ...withProgress(entrant) });
  });

  app.get('/', c => {
    const code = requireOwnLabCode(records, c.req.query('lab_code_id'), c.req.query('teacher_id'));
    const entrants = records.all(`${ENTRANTS} WHERE lab_code_id = ? ORDER BY lab_access.id`, code.id);
    return c.json({ access: entrants.map(withProgress) });
  });

  return app;
}

/** Also for an inactive code: ticks made offline may arrive after the teacher has closed it. */
export function labProgress(records: Records): Hono {
  return new Hono().put('/', async c => {
    const body = await readBody(c);
    const entrant = requireEntrant(records, body);
    // Checked before the write, since every later reading of the admission expects a map.
    if (!isMap(body.step_progress)) refuse(400, '"step_progress" must be a map of steps');
    // The new map replaces the stored one whole: sending only step 2 after step 1 loses step 1. A
    // request without a status sets it to `in_progress`.
    records.update('lab_access', entrant.id, {
      step_progress: JSON.stringify(body.step_progress),
      status: text(body.status) || 'in_progress',
    });
    return c.json({ success: true });
  });
}
