/*
 * Runs the platform as a process of its own and checks what it prints, serves and keeps. `start`
 * spawns it and reads its output up to the mailbox line; `kill` ends it by force, also after each
 * test. The runs share one data folder, so what one has recorded is there for the next.
 */
import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { afterAll, afterEach, expect, it } from 'vitest';

const root = resolve(import.meta.dirname, '..');
const data = mkdtempSync(join(tmpdir(), 'ovrana-'));
let running: ChildProcess | undefined;

/** Starts the platform as `npm start` does; gives the address and all that it prints. */
async function start() {
  // Port 0 lets the system choose a free one, which is why the address is read from the output.
  // The foreign `VITE_API_BASE` is there for the test of the pages, which must not take it over.
  const env = {
    ...process.env,
    PORT: '0',
    OVRANA_DATA: data,
    OVRANA_TEACHER_PASSWORD: '',
    VITE_API_BASE: 'https://api.school.example',
  };
  running = spawn(process.execPath, ['--import', 'tsx', 'platform/main.ts'], { cwd: root, env });
  let printed = '';
  // `Mailbox` stands in the last line printed, so the address and the sign-ins have arrived by
  // then. Without the break, the loop would wait until the process ends.
  for await (const text of running.stdout!) {
    printed += text;
    if (printed.includes('Mailbox')) break;
  }
  return { url: /http:\/\/localhost:\d+/.exec(printed)![0], printed };
}

async function kill() {
  // A process that has ended sends no second `exit`, so waiting for one would hang.
  if (!running || running.exitCode !== null || running.signalCode) return;
  // SIGKILL can't be handled, so the orderly close in `main.ts` gets no chance to run.
  running.kill('SIGKILL');
  await once(running, 'exit');
}

afterEach(kill);
afterAll(() => rmSync(data, { recursive: true }));

it('says how to sign in, and keeps what it has confirmed when it is killed', async () => {
  const first = await start();
  const [, username, password] = /(\S+@\S+), password (\S+)/.exec(first.printed)!;
  const student = { username: '990001209999', fullName: 'Reyes, Ana', teacher_id: 1 };
  await fetch(`${first.url}/api/students`, { method: 'POST', body: JSON.stringify(student) });
  const list = '/api/students?teacher_id=1';
  const known = { 'If-None-Match': (await fetch(first.url + list)).headers.get('ETag')! };
  await kill();

  const { url, printed } = await start();
  // Only the first start shows the password, yet it must still work after the second.
  expect(printed).not.toContain(password);
  const body = JSON.stringify({ username, password });
  expect((await fetch(`${url}/api/auth/login`, { method: 'POST', body })).status).toBe(200);
  // An older copy of the records may have been put in place meanwhile, so the list is sent again.
  const { students } = await (await fetch(url + list, { headers: known })).json();
  expect(students.at(-1)).toMatchObject({ full_name: 'Reyes, Ana' });
}, 60_000);

it('serves the pages small, and twice only when they have changed', async () => {
  const { url } = await start();
  const read = (path: string, headers = {}) => fetch(url + path, { headers });
  const page = await read('/student-portal', { 'Accept-Encoding': 'gzip, br' });
  const markup = await page.text();
  expect(markup).toContain('student-login-form');
  // They talk to this platform, whatever the settings of a real one say.
  expect(markup).toContain('connect-src &#39;self&#39;;');
  // Neither the ending nor a query makes it another page.
  expect(await (await read('/student-portal.html?code=SCI10')).text()).toBe(markup);
  expect(page.headers.get('Content-Encoding')).toBe('br');
  expect(page.headers.get('Cache-Control')).toBe('no-cache');
  // The tag belongs to the uncompressed content, so it also fits a request that asks for no
  // compression.
  expect((await read('/student-portal', { 'If-None-Match': page.headers.get('ETag') })).status).toBe(304);

  // The page names its files as `./assets/…`; the group leaves out the dot, so that the path can
  // follow the address.
  const asset = await read(/(?:src|href)="\.(\/assets\/[^"]+)"/.exec(markup)![1]);
  expect([asset.status, asset.headers.get('Cache-Control')]).toEqual([
    200,
    expect.stringContaining('immutable'),
  ]);
  expect((await read('/no-such-page')).status).toBe(404);
  // The encoded slash keeps `fetch` from resolving the `..` itself, so the path reaches the server
  // as written.
  expect((await read('/..%2fpackage.json')).status).toBe(404);
}, 60_000);

it.each([
  [{ PORT: 'abc' }, "PORT or HOST can't be used"],
  [{ HOST: '192.0.2.1' }, "PORT or HOST can't be used"],
  [{ OVRANA_DATA: 'package.json' }, 'The records can\'t be kept in the folder "package.json"'],
])(
  'says in words why it can’t start with %o',
  async (settings, reason) => {
    const env = { ...process.env, PORT: '0', OVRANA_DATA: data, ...settings };
    const options = { cwd: root, env, encoding: 'utf8' } as const;
    const { status, stderr } = spawnSync(process.execPath, ['--import', 'tsx', 'platform/main.ts'], options);
    // The dot matches no line break, so the whole error output must be this one line, with no
    // stack trace after it.
    expect([status, stderr]).toEqual([1, expect.stringMatching(new RegExp(`^${reason}.*\n$`))]);
  },
  60_000,
);
