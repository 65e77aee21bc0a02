/*
 * Joins the administrator's routes behind one sign-in. Handlers run in the order in which they are
 * added, and that order guards the door: the cache header comes first, the login stands before the
 * token check so that it can be reached without a token, and what follows the check needs a valid
 * one.
 */
import { randomBytes } from 'node:crypto';
import { Hono } from 'hono';
import { issueToken, readToken } from '../access-token';
import { problemReports } from '../api/bug-reports';
import { readBody, refuse, text } from '../body';
import type { Records } from '../records';
import { adminEmail, isAdmin } from './account';
import { aiUsage } from './ai-usage';
import { analytics } from './analytics';
import { adminSettings } from './settings';
import { users } from './users';

/**
 * The secret is drawn once for each set of routes, so tokens issued before a restart are refused
 * after it.
 */
export function adminRoutes(records: Records): Hono {
  // Not the hosted service's secret: every teacher's token would pass.
  const secret = randomBytes(32).toString('hex');
  return (
    new Hono()
      .use(async (c, next) => {
        c.header('Cache-Control', 'no-store');
        await next();
      })
      .post('/login', async c => {
        const { email, password } = await readBody(c);
        // Without `await` the promise itself would count as true and let every password in.
        if (!(await isAdmin(records, text(email), password))) refuse(403, 'Wrong e-mail or password');
        return c.json({ token: issueToken(secret, 'admin', '', adminEmail()) });
      })
      .use(async (c, next) => {
        // A missing header or another scheme leaves the token empty.
        const [, token = ''] = /^Bearer (.+)$/.exec(c.req.header('Authorization') ?? '') ?? [];
        if (!readToken(secret, token)) refuse(401, 'Please sign in as the administrator');
        await next();
      })
      .get('/init-db', c => c.json({ success: true }))
      // No request of the pages reports an import.
      .get('/imports', c => c.json({ imports: [] }))
      .route('/', adminSettings(records))
      .route('/', users(records))
      .route('/', analytics(records))
      .route('/', aiUsage(records))
      .route('/bug-reports', problemReports(records))
  );
}
