import { createHash } from 'node:crypto';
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
    const picture = report.screenshot_data;
    const screenshot_mark = picture
      ? createHash('sha256').update(String(picture)).digest('hex').slice(0, 16)
      : null;
    const created = { ...report, screenshot_mark, status: 'pending', created_at: new Date().toISOString() };
    return c.json({ success: true, id: records.insert('bug_reports', created) }, 201);
  });
}

const NOT_FOUND = 'There is no such report';

/** Each picture has up to a megabyte. The list tells which are the same, and one comes when it is looked at. */
const LISTED = `id, description, category, user_name, user_role, user_identifier, page_url, device_info, metadata, status,
  created_at, coalesce(screenshot_mark, octet_length(screenshot_data)) AS screenshot_mark`;

/** The same reports as the administrator reads, marks and deletes them. */
export function problemReports(records: Records): Hono {
  return new Hono()
    .get('/', c => c.json({ reports: records.all(`SELECT ${LISTED} FROM bug_reports ORDER BY id DESC`) }))
    .get('/:id', c => {
      const report = records.one('SELECT * FROM bug_reports WHERE id = ?', id(c.req.param('id')) ?? null);
      return c.json({ report: report ?? refuse(404, NOT_FOUND) });
    })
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
