import { Hono } from 'hono';
import { type Fields, pick, refuse, text } from '../body';
import type { Records, Row } from '../records';

const fields: Fields = {
  student_lrn: 'text',
  lesson_id: 'number',
  student_name: 'text',
  score: 'number',
  total_questions: 'number',
  answers: 'text',
  time_taken: 'number',
  status: 'text',
  assessment_started: 'flag',
  start_time: 'text',
  quiz_timer: 'number',
  current_page: 'number',
  violation_report: 'text',
  submitted_at: 'text',
};

/** The hosted database's table of results: one row for each student and lesson, written by the pages. */
export function hostedResults(records: Records): Hono {
  return new Hono().post('/', async c => {
    const sent: unknown = await c.req.json().catch(() => refuse(400, 'Empty or invalid json'));
    const rows = [sent].flat().map(row => pick((row ?? {}) as Row, fields));
    if (!rows.every(row => text(row.student_lrn) && row.lesson_id)) {
      refuse(400, 'student_lrn and lesson_id must not be null');
    }
    records.db.transaction(() => {
      for (const row of rows) {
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
