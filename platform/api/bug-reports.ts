import { Hono } from 'hono';
import { isReportStatus, REPORT_STATUSES } from '../../src/domain/admin/problem-report';
import { fieldsOf, id, pick, readBody, refuse, text } from '../body';
import type { Records } from '../records';

const fields = fieldsOf('bug_reports');

/** Problems that people report from the pages, kept for the administrator. */
export function bugReports(records: Records): Hono {
  return new Hono().post('/', async c => {
    const report = pick(await readBody(c), fields);
    if (!text(report.description)) refuse(400, 'A description is required');
    const created = { ...report, status: 'pending', created_at: new Date().toISOString() };
    return c.json({ success: true, id: records.insert('bug_reports', created) }, 201);
  });
}

const NOT_FOUND = 'There is no such report';

/** The same reports as the administrator reads, marks and deletes them. */
export function problemReports(records: Records): Hono {
  return new Hono()
    .get('/', c => c.json({ reports: records.all('SELECT * FROM bug_reports ORDER BY id DESC') }))
    .post('/:id', async c => {
      const { status } = await readBody(c);
      if (!isReportStatus(status))
        refuse(400, `The status must be one of: ${Object.keys(REPORT_STATUSES).join(', ')}`);
      if (!records.update('bug_reports', id(c.req.param('id')) ?? null, { status })) refuse(404, NOT_FOUND);
      return c.json({ success: true });
    })
    .delete('/:id', c => {
      if (!records.run('DELETE FROM bug_reports WHERE id = ?', id(c.req.param('id')) ?? null))
        refuse(404, NOT_FOUND);
      return c.json({ success: true });
    });
}
