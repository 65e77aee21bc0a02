/*
 * Serves the codes that open a laboratory: listing a teacher's codes, creating, changing and
 * deleting them. Create and change both go through codeRow, which settles the code and refuses a
 * clash before the handler writes the row. Codes are stored and looked up in capitals, so "sine"
 * and "SINE" are the same code. A failed check ends the handler through refuse, so the lines after
 * it can count on the row they need.
 */
import { randomInt } from 'node:crypto';
import { Hono } from 'hono';
import { CODE_SIGNS } from '../../../src/domain/basics/code-signs';
import { id, pick, readBody, refuse, text } from '../../body';
import type { Records, Row } from '../../records';
import { requireTeacher, requireTeacherId } from '../teachers';

export const findLabCode = (records: Records, code: string): Row | undefined =>
  records.one('SELECT * FROM lab_codes WHERE code = ?', code.toUpperCase());

/**
 * An id that can't be read becomes 0 and so gets the same 404 as an id without a row.
 */
export const requireLabCode = (records: Records, codeId: unknown): Row =>
  records.one('SELECT * FROM lab_codes WHERE id = ?', id(codeId) ?? 0) ??
  refuse(404, 'This lab code no longer exists.');

export function requireOwnLabCode(records: Records, codeId: unknown, teacherId: unknown): Row {
  const code = requireLabCode(records, codeId);
  if (code.teacher_id !== requireTeacherId(teacherId))
    refuse(403, 'This lab code belongs to another teacher.');
  return code;
}

/**
 * Draws again until a code is free. randomInt leaves out its upper bound, so the index stays
 * inside CODE_SIGNS.
 */
function freeCode(records: Records): string {
  for (;;) {
    const code = Array.from({ length: 6 }, () => CODE_SIGNS[randomInt(CODE_SIGNS.length)]).join('');
    if (!findLabCode(records, code)) return code;
  }
}

/** The row for a create, or for an update of `existing`. */
function codeRow(records: Records, body: Row, existing?: Row): Row {
  const teacherId = requireTeacherId(body.teacher_id);
  const topicId =
    text(body.topic_id) || existing?.topic_id || refuse(400, 'Choose a laboratory for this code.');
  // A blank code on an update keeps the stored one. On a create there is none to keep, so a new
  // one is drawn.
  const code = text(body.code).toUpperCase() || text(existing?.code) || freeCode(records);
  // On a create `existing` is undefined, so a row that is found counts as another. On an update
  // the code's own row must not clash with itself.
  const isAnother = (row?: Row) => row && row.id !== existing?.id;
  if (
    isAnother(
      records.one('SELECT id FROM lab_codes WHERE teacher_id = ? AND topic_id = ?', teacherId, topicId),
    )
  ) {
    refuse(409, 'You already have a code for this laboratory. Open the Laboratory again to see it.');
  }
  if (isAnother(findLabCode(records, code)))
    refuse(409, `The code ${code} is already in use. Please choose another one.`);
  // With ?? a 0 for "off" wins over the stored value, where || would pass it by. A new code
  // without the field starts active.
  const active = pick(body, { active: 'flag' }).active ?? existing?.active ?? 1;
  return { teacher_id: teacherId, topic_id: topicId, code, active };
}

export function labCodes(records: Records): Hono {
  const app = new Hono();

  app.get('/', c => {
    const codes = records.all(
      `SELECT *,
        (SELECT COUNT(*) FROM lab_access WHERE lab_code_id = lab_codes.id) AS access_count,
        (SELECT COUNT(*) FROM lab_submissions WHERE lab_code_id = lab_codes.id) AS submission_count
      FROM lab_codes WHERE teacher_id = ? ORDER BY id`,
      requireTeacherId(c.req.query('teacher_id')),
    );
    return c.json({ codes: codes.map(code => ({ ...code, active: Boolean(code.active) })) });
  });

  app.post('/', async c => {
    const body = await readBody(c);
    requireTeacher(records, body.teacher_id);
    const row = codeRow(records, body);
    return c.json({ success: true, id: records.insert('lab_codes', row), code: row.code }, 201);
  });

  app.put('/', async c => {
    const body = await readBody(c);
    const existing = requireOwnLabCode(records, c.req.query('id'), body.teacher_id);
    const row = codeRow(records, body, existing);
    records.update('lab_codes', existing.id, row);
    return c.json({ success: true, id: existing.id, code: row.code });
  });

  // The foreign keys take entrants, links, the assessment and its results along.
  app.delete('/', c => {
    records.run('DELETE FROM lab_codes WHERE id = ?', requireLabCode(records, c.req.query('id')).id);
    return c.json({ success: true });
  });

  return app;
}
