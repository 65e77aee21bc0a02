/*
 * Takes one result or a list of them as JSON, and adds each to `mirror` or updates the row that it
 * conflicts with.
 */
import { Hono } from 'hono';
import { fieldsOf, pick, refuse, text } from '../body';
import type { Records, Row } from '../records';

/** The hosted database's table of results: one row for each student and lesson, written by the pages. */
export function hostedResults(records: Records): Hono {
  return new Hono().post('/', async c => {
    const body: unknown = await c.req.json().catch(() => refuse(400, 'Empty or invalid json'));
    const rows = [body].flat().map(row => pick((row ?? {}) as Row, fieldsOf('mirror')));
    if (!rows.every(row => text(row.student_lrn) && row.lesson_id)) {
      refuse(400, 'student_lrn and lesson_id must not be null');
    }
    // All rows are written or none: a failure at the third undoes the first two.
    records.db.transaction(() => {
      for (const row of rows) {
        // The names become part of the SQL itself, so they must be columns from `fieldsOf`; the
        // values are bound. Columns that weren't sent keep what they hold.
        const names = Object.keys(row);
        records.run(
          `INSERT INTO mirror (${names}) VALUES (${names.map(name => `@${name}`)})
          ON CONFLICT DO UPDATE SET ${names.map(name => `${name} = excluded.${name}`)}`,
          row,
        );
      }
    })();
    return c.body(null, 201);
  });
}
