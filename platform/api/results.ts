import { Hono } from 'hono';
import { fieldsOf, id, pick, readBody, refuse, text } from '../body';
import type { Records, Row } from '../records';
import { notModified } from '../reply';
import type { Switches } from '../switches';
import { requireTeacher } from './teachers';

const { created_at, ...fields } = fieldsOf('results');

function resultRow(body: Row): Row {
  const row = pick(body, fields);
  // A page that doesn't know the teacher must not take the result away from them.
  if (row.teacher_id === null) delete row.teacher_id;
  return row;
}

/** The results that meet every filter given, newest first. */
function search(records: Records, filters: Record<string, string | number | undefined>): Row[] {
  const conditions = Object.entries(filters).filter(([, value]) => value !== undefined);
  const where = conditions.map(([name]) => `${name} = @${name}`).join(' AND ');
  return records.all(`SELECT * FROM results WHERE ${where} ORDER BY id DESC`, Object.fromEntries(conditions));
}

export function results(records: Records, switches: Switches): Hono {
  const app = new Hono();

  app.get('/', c => {
    const query = c.req.query();
    const filters = {
      teacher_id: query.teacher_id === undefined ? undefined : (id(query.teacher_id) ?? 0),
      lesson_id: query.lesson_id === undefined ? undefined : (id(query.lesson_id) ?? 0),
      student_username: query.student_username,
      student_lrn: query.student_lrn,
    };
    const filterCount = Object.values(filters).filter(value => value !== undefined).length;
    if (!filterCount) refuse(400, 'A teacher, a student or a lesson is required');
    const unchanged =
      filterCount === 1 &&
      filters.teacher_id &&
      notModified(c, records.stateOf('results', filters.teacher_id));
    return unchanged || c.json({ results: search(records, filters) });
  });

  app.post('/', async c => {
    const row = resultRow(await readBody(c));
    row.student_lrn = text(row.student_lrn) || text(row.student_username);
    row.student_username ??= row.student_lrn;
    if (!id(row.lesson_id) || !row.student_lrn) refuse(400, 'lesson_id and student_username are required');
    row.teacher_id ??=
      records.one('SELECT teacher_id FROM lessons WHERE id = ?', row.lesson_id)?.teacher_id ?? null;

    if (row.teacher_id) requireTeacher(records, row.teacher_id);

    // Only a student's own page names its device. Anything else is an import, which may repeat an attempt.
    const attempts = row.active_device_id
      ? records.all(
          'SELECT id, status FROM results WHERE student_lrn = ? AND lesson_id = ? ORDER BY id DESC',
          row.student_lrn,
          row.lesson_id,
        )
      : [];
    if (attempts.some(attempt => attempt.status === 'completed')) {
      refuse(409, 'DUPLICATE_SUBMISSION: this student has already completed this lesson');
    }
    let resultId = switches.mergeStarts ? attempts[0]?.id : undefined;
    if (resultId) {
      // A device that starts the attempt anew sends no answers, which must not delete the stored ones.
      if (row.answers === '{}') delete row.answers;
      records.update('results', resultId, row);
    } else {
      const created = { status: 'completed', ...row, created_at: new Date().toISOString() };
      resultId = records.insert('results', created);
    }
    return c.json({ success: true, ...records.one('SELECT * FROM results WHERE id = ?', resultId) }, 201);
  });

  app.put('/', async c => {
    const resultId = id(c.req.query('id')) ?? refuse(400, 'A result ID is required');
    const row = resultRow(await readBody(c));
    // Once a backup has been put back, an attempt can go on under an id that is another student's by now.
    const isAnothers = records.one(
      'SELECT 1 FROM results WHERE id = ? AND (student_lrn <> ? OR lesson_id <> ?)',
      resultId,
      row.student_lrn ?? null,
      row.lesson_id ?? null,
    );
    if (isAnothers || !records.update('results', resultId, row)) refuse(404, 'Result not found');
    return c.json({ success: true, id: resultId });
  });

  app.delete('/', c => {
    const resultId = id(c.req.query('id')) ?? refuse(400, 'A result ID is required');
    if (!records.run('DELETE FROM results WHERE id = ?', resultId)) refuse(404, 'Result not found');
    return c.json({ success: true });
  });

  return app;
}
