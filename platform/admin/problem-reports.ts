/*
 * Lets the administrator list the problem reports, newest first, change the status of one, or
 * delete it.
 */
import { Hono } from 'hono';
import { isReportStatus, REPORT_STATUSES } from '../../src/domain/admin/report-status';
import { id, readBody, refuse } from '../body';
import type { Records } from '../records';

const NOT_FOUND = 'There is no such report';

export function problemReports(records: Records): Hono {
  return new Hono()
    .get('/', c => c.json({ reports: records.all('SELECT * FROM bug_reports ORDER BY id DESC') }))
    .post('/:id', async c => {
      const { status } = await readBody(c);
      // The check relies on `refuse` not returning; otherwise the unknown status would be written.
      if (!isReportStatus(status))
        refuse(400, `The status must be one of: ${Object.keys(REPORT_STATUSES).join(', ')}`);
      if (!records.update('bug_reports', id(c.req.param('id')) ?? null, { status })) refuse(404, NOT_FOUND);
      return c.json({ success: true });
    })
    .delete('/:id', c => {
      // An ID that can't be read becomes null, and `id = NULL` holds for no row, so the answer is
      // 404.
      if (!records.run('DELETE FROM bug_reports WHERE id = ?', id(c.req.param('id')) ?? null))
        refuse(404, NOT_FOUND);
      return c.json({ success: true });
    });
}
