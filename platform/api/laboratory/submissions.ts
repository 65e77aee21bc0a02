/*
 * Takes the link a student hands in for a laboratory, lists a teacher's submissions and stores the
 * grade. A student must have entered the laboratory first: requireEntrant supplies the names and
 * the topic, so those in the request are not used. Submissions carry no teacher of their own, so
 * the list finds them through their lab code.
 */
import { Hono } from 'hono';
import { id, pick, readBody, refuse, text } from '../../body';
import type { Records } from '../../records';
import { requireTeacherId } from '../teachers';
import { requireEntrant } from './access';

export function labSubmissions(records: Records): Hono {
  const app = new Hono();

  // A new link keeps the row, and with it the teacher's score and notes, but it is not graded yet.
  app.post('/', async c => {
    const body = await readBody(c);
    const { lab_code_id, topic_id, student_lrn, student_name, section } = requireEntrant(records, body);
    const link = text(body.output_link) || refuse(400, 'Please paste a link first.');
    // In the update a bare output_link is still the stored link and excluded.output_link the new
    // one. So "first" sent twice stays graded, while "second" after "first" becomes "submitted".
    records.run(
      `INSERT INTO lab_submissions (lab_code_id, topic_id, student_lrn, student_name, section, output_link)
      VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT DO UPDATE SET output_link = excluded.output_link,
      status = CASE output_link WHEN excluded.output_link THEN status ELSE 'submitted' END`,
      lab_code_id,
      topic_id,
      student_lrn,
      student_name,
      section,
      link,
    );
    return c.json({ success: true });
  });

  app.get('/', c => {
    const submissions = records.all(
      `SELECT lab_submissions.* FROM lab_submissions JOIN lab_codes ON lab_codes.id = lab_code_id
      WHERE teacher_id = ? ORDER BY lab_submissions.id`,
      requireTeacherId(c.req.query('teacher_id')),
    );
    return c.json({ submissions });
  });

  app.put('/', async c => {
    const grade = pick(await readBody(c), { score: 'number', teacher_notes: 'text', status: 'text' });
    // An update that meets no row means the submission is gone, as does an id that can't be read.
    if (!records.update('lab_submissions', id(c.req.query('id')) ?? 0, grade))
      refuse(404, 'This submission no longer exists.');
    return c.json({ success: true });
  });

  return app;
}
