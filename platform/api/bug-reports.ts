import { Hono } from 'hono';
import { type Fields, pick, readBody, refuse, text } from '../body';
import type { Records } from '../records';

const fields: Fields = {
  description: 'text',
  category: 'text',
  screenshot_data: 'text',
  user_name: 'text',
  user_role: 'text',
  user_identifier: 'text',
  page_url: 'text',
  device_info: 'text',
  metadata: 'text',
};

/** Problems that people report from the pages, kept for the administrator. */
export function bugReports(records: Records): Hono {
  return new Hono().post('/', async c => {
    const report = pick(await readBody(c), fields);
    if (!text(report.description)) refuse(400, 'A description is required');
    const id = records.insert('bug_reports', {
      ...report,
      status: 'pending',
      created_at: new Date().toISOString(),
    });
    return c.json({ success: true, id }, 201);
  });
}
