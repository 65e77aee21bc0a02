import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { getRequestListener, type HttpBindings } from '@hono/node-server';
import { SqliteError } from 'better-sqlite3';
import { Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { setUpAdmin } from './admin/account';
import { adminRoutes } from './admin/routes';
import { publicSettings } from './admin/settings';
import { assistantChat } from './ai/assistant';
import { lessonDocuments } from './ai/documents';
import { presentations } from './ai/presentations/endpoints';
import { quizService } from './ai/quiz';
import { bugReports } from './api/bug-reports';
import { laboratory } from './api/laboratory';
import { lessons } from './api/lessons';
import { results } from './api/results';
import { studentValidation } from './api/student-validation';
import { students } from './api/students';
import { hostedProfile, teacherSignIn } from './api/teacher-sign-in';
import { teachers } from './api/teachers';
import { faults } from './faults';
import { Accounts } from './hosted/accounts';
import { hostedAuth } from './hosted/auth';
import { mailbox } from './hosted/mailbox';
import { hostedResults } from './hosted/results';
import { builtPages } from './pages/built-pages';
import { Records } from './records';
import { compressAndCache } from './reply';
import { sampleClass } from './sample-class/fill';
import { handoutLinks, handoutPages } from './sample-class/handouts';
import { usual } from './switches';

/**
 * Each option may be left out. With none, the platform takes a free port on loopback, keeps its
 * records in a temporary folder, fills in the sample class and serves no pages.
 */
export interface PlatformOptions {
  /** 0, the usual value, takes any free one */
  port?: number;
  /** the address to listen on; loopback unless given, since the API believes whoever asks */
  host?: string;
  /** the folder of the records; without one they last until `close` */
  data?: string;
  /** without the sample class */
  empty?: boolean;
  /** with the switches for what goes wrong */
  test?: boolean;
  /**
   * "built" serves finished pages, "dev" serves live ones that need the server itself, and "none"
   * acts like leaving it out: the API alone.
   */
  pages?: 'built' | 'dev' | 'none';
}

export async function startPlatform(options: PlatformOptions = {}) {
  // mkdtempSync adds random characters to the prefix, so several platforms can run side by side
  // without sharing records.
  const data = options.data ?? mkdtempSync(join(tmpdir(), 'ovrana-'));
  const records = new Records(data);
  const accounts = new Accounts(records);
  // A copy for this platform: a test that flips a switch changes neither the usual values nor
  // another platform in the same process.
  const switches = { ...usual };

  const app = new Hono<{ Bindings: HttpBindings }>();
  const testing = options.test && faults(records, switches, () => sampleClass(records, accounts));
  // Registered before the rest, so that it can step in ahead of every route below.
  if (testing) app.use(testing.disturb);
  // Sets the header on the way back, after the reply has been made, so it reaches the replies of
  // all routes below, errors included.
  app.use(async (c, next) => {
    await next();
    c.header('X-Content-Type-Options', 'nosniff');
  });
  app.use(compressAndCache);
  if (testing) app.route('/test', testing.controls);
  app.onError((error, c) => {
    if (error instanceof HTTPException) return error.res ?? c.json({ error: error.message }, error.status);
    // better-sqlite3 gives codes such as SQLITE_CONSTRAINT_UNIQUE and SQLITE_CONSTRAINT_NOTNULL.
    // The common beginning catches them all, so a route may leave a duplicate or a missing value
    // to the database and the client still gets a 400.
    if (error instanceof SqliteError && error.code.startsWith('SQLITE_CONSTRAINT')) {
      return c.json({ error: 'A required value is missing or already in use' }, 400);
    }
    // The details go to the log; the client gets a general sentence, since an unexpected error may
    // quote queries or paths.
    console.error(`${c.req.method} ${c.req.path}:`, error);
    return c.json({ error: 'Something went wrong on the server. Please try again.' }, 500);
  });
  app.notFound(c => c.json({ error: 'There is nothing at this address' }, 404));

  app.route('/api/students', students(records));
  // Has to stand before the lessons route: Hono runs handlers in the order of registration, and a
  // route that answers ends the chain.
  app.use('/api/lessons', handoutLinks);
  app.route('/api/lessons', lessons(records));
  app.route('/api/results', results(records, switches));
  app.route('/api/student-validation', studentValidation(records));
  app.route('/api', lessonDocuments(records));
  app.route('/api/teachers', teachers(records));
  app.route('/api/auth/login', teacherSignIn(records, accounts));
  app.route('/api/supabase-teacher-profile', hostedProfile(records, accounts));
  app.route('/api', laboratory(records));
  app.route('/api/bug-reports', bugReports(records));
  app.route('/v1beta', quizService());
  app.route('/api/ai-assistant-chat', assistantChat(records));
  app.route('/api/settings', publicSettings(records));
  app.route('/api/admin', adminRoutes(records));
  app.route('/', presentations(records));
  app.route('/auth/v1', hostedAuth(records, accounts, switches));
  app.route('/rest/v1/results', hostedResults(records));
  app.route('/mailbox', mailbox(accounts));
  app.route('/handouts', handoutPages());

  // By default the adapter replaces the global Request and Response with its own. Tests run the
  // platform in their own process, so the globals are left as they are.
  const server = createServer(getRequestListener(app.fetch, { overrideGlobalObjects: false }));
  // Pages ask every few seconds. On a slow connection, each new connection would cost them as much as the answer.
  server.keepAliveTimeout = 65_000;
  // Stands after the API on purpose of order: a route above that answers doesn't come this far, so
  // these two headers go to the pages below and to addresses that nothing answers.
  app.use(async (c, next) => {
    await next();
    c.header('Referrer-Policy', 'strict-origin-when-cross-origin');
    c.header('X-Frame-Options', 'SAMEORIGIN');
  });
  // The server must exist before this, as livePages takes it, though it doesn't listen yet. The
  // module is imported here so that it is loaded for "dev" alone.
  const live =
    options.pages === 'dev' ? await (await import('./pages/live-pages')).livePages(server) : undefined;
  if (live) app.route('/', live.app);
  if (options.pages === 'built') app.route('/', await builtPages());

  // A port already in use is reported by an event and not by an exception, so the promise turns it
  // into a rejection of startPlatform. Listening comes after the last route, because Hono refuses
  // new routes once it has handled a request.
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(options.port ?? 0, options.host ?? '127.0.0.1', resolve);
  });
  // Last, since the passwords that they make must reach whoever starts the platform.
  const signIns = options.empty ? undefined : await sampleClass(records, accounts);
  // The port is read back from the server, since with 0 the system has chosen it.
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    /** how to sign in to the sample class */
    signIns,
    admin: await setUpAdmin(records),
    async close() {
      await live?.close();
      // Browsers hold connections open for up to 65 seconds, and close waits for open ones, so
      // they are cut first.
      server.closeAllConnections();
      await new Promise(resolve => server.close(resolve));
      // The database closes after the last connection is gone, and the folder goes last, when no
      // file in it is open. A folder given by the caller stays.
      records.db.close();
      if (!options.data) rmSync(data, { recursive: true });
    },
  };
}

/**
 * Derived from what startPlatform returns, so tests see a new member without a second declaration.
 */
export type Platform = Awaited<ReturnType<typeof startPlatform>>;
