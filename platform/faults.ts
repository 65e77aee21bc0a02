import { setTimeout as wait } from 'node:timers/promises';
import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { Hono, type MiddlewareHandler } from 'hono';
import { readBody, refuse } from './body';
import type { Records, Row } from './records';
import { type Switches, usual } from './switches';

interface Requests {
  method: string;
  /** how the address begins, the query included */
  path: string;
}

/** What goes wrong with the next requests of a kind. */
interface Fault extends Requests {
  times: number;
  /** ms before anything else */
  delay?: number;
  /** answered instead of doing what was asked, with `json` */
  status?: number;
  json?: unknown;
  /**
   * `html`, `empty`: such a page in place of the reply. `cut`: no connection. `stalled`: the reply begins and
   * never ends. `lost`: all is done, but the reply never arrives. `held`: done only after the next such request.
   */
  as?: 'html' | 'empty' | 'cut' | 'stalled' | 'lost' | 'held';
}

type Handler = MiddlewareHandler<{ Bindings: HttpBindings }>;

const errorPage = '<!DOCTYPE html><html><body><h1>Bad gateway</h1></body></html>';

/** Lets tests make things go wrong as they do in schools. Runs before every other handler. */
export function faults(records: Records, switches: Switches, fill: () => Promise<unknown>) {
  let planned: Fault[] = [];
  let heldRequests: (Requests & { release(): void })[] = [];

  const disturb: Handler = async (c, next) => {
    const { method, path } = c.req;
    if (path.startsWith('/test/')) return next();
    const { outgoing } = c.env;
    const cut = () => {
      outgoing.destroy();
      return RESPONSE_ALREADY_SENT;
    };
    if (switches.hostedAway && /^\/(auth|rest)\//.test(path)) return cut();

    const address = c.req.url.slice(new URL(c.req.url).origin.length);
    const isMeant = (requests: Requests) => requests.method === method && address.startsWith(requests.path);
    const fault = planned.find(isMeant);
    if (fault && --fault.times <= 0) planned = planned.filter(other => other !== fault);

    if (fault?.delay) await wait(fault.delay);
    switch (fault?.as) {
      case 'html':
        return c.html(errorPage, (fault.status ?? 502) as 502);
      case 'empty':
        return c.body('', (fault.status ?? 200) as 200);
      case 'cut':
        return cut();
      case 'stalled':
        outgoing.writeHead(200, { 'Content-Type': 'application/json' }).write('{');
        return RESPONSE_ALREADY_SENT;
      case 'held': {
        const { method, path } = fault;
        await new Promise<void>(release => heldRequests.push({ method, path, release }));
        return next();
      }
    }
    if (fault?.status)
      return c.json((fault.json ?? { error: 'Service unavailable' }) as Row, fault.status as 503);

    await next();
    if (switches.unstamped) c.header('ETag', undefined);
    if (switches.unmeasured) c.header('Content-Length', undefined);
    for (const request of heldRequests.filter(isMeant)) request.release();
    heldRequests = heldRequests.filter(request => !isMeant(request));
    if (fault?.as === 'lost') c.res = cut();
  };

  function deleteRecords(): void {
    const tables = records.all(`SELECT name FROM sqlite_master
      WHERE type = 'table' AND name NOT IN ('settings', 'changes')`);
    for (const { name } of tables) records.run(`DELETE FROM ${name}`);
  }

  const controls = new Hono()
    .post('/fault', async c => {
      const fault = { method: 'GET', times: 1, ...(await readBody(c)) } as Fault;
      if (!fault.path) refuse(400, 'Which requests? "path" is missing');
      planned.push(fault);
      return c.json({ success: true });
    })
    .post('/switches', async c => {
      Object.assign(switches, await readBody(c));
      // A browser would go on with the stamped copy that it has.
      records.run('UPDATE changes SET count = count + 1');
      return c.json(switches);
    })
    .post('/usual', c => {
      planned = [];
      for (const request of heldRequests.splice(0)) request.release();
      Object.assign(switches, usual);
      records.run('UPDATE changes SET count = count + 1');
      return c.json({ success: true });
    })
    .post('/empty', c => {
      deleteRecords();
      return c.json({ success: true });
    })
    .post('/seed', async c => {
      deleteRecords();
      return c.json(await fill());
    });

  return { disturb, controls };
}
