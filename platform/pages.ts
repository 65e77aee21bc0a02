/*
 * Provides the app that serves the pages, in one of two kinds. The built kind first renews `dist`
 * if its sources are newer, then answers from files held in memory, reading one again when its
 * time of change differs. The dev kind hands requests to Vite, which shares the HTTP server given.
 * Either way the caller gets the app together with a `close`.
 */
import { existsSync, readdirSync, statSync, utimesSync } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import type { Server } from 'node:http';
import { extname, join, resolve, sep } from 'node:path';
import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import Database from 'better-sqlite3';
import { Hono } from 'hono';
import { getMimeType } from 'hono/utils/mime';
import config from '../vite.config';
import { accepted, compress, type Encoding, tagOf } from './reply';

const root = resolve(import.meta.dirname, '..');
const dist = join(root, 'dist');
const textual = /^(text\/|application\/(javascript|json|manifest\+json|xml)|image\/svg)/;

/**
 * The time of a folder counts besides those of its files, since deleting a file changes nothing
 * else.
 */
function newest(path: string): number {
  const info = statSync(path);
  if (!info.isDirectory()) return info.mtimeMs;
  return Math.max(info.mtimeMs, ...readdirSync(path).map(name => newest(join(path, name))));
}

function isStale(): boolean {
  // The time of this one file stands for the whole build.
  const index = join(dist, 'index.html');
  if (!existsSync(index)) return true;
  const sources = ['src', 'public', 'build/pages.ts', 'vite.config.ts', 'package.json'].map(path =>
    join(root, path),
  );
  return sources.some(path => existsSync(path) && newest(path) > statSync(index).mtimeMs);
}

async function renew(): Promise<void> {
  // Several platforms may start at once; one builds while the others wait. The lock dies with its process.
  const lock = new Database(join(root, 'node_modules/.build-lock'), { timeout: 300_000 });
  // Waits up to five minutes (300,000 ms) for another build, then throws.
  lock.exec('BEGIN EXCLUSIVE');
  try {
    // Asked again behind the lock, as another platform may have finished the build during the
    // wait.
    if (!isStale()) return;
    console.log('Building the pages…');
    const { build } = await import('vite');
    const start = new Date();
    await build({ ...config, configFile: false, logLevel: 'warn' });
    // What was changed meanwhile may be missing, and counts as newer.
    utimesSync(join(dist, 'index.html'), start, start);
  } finally {
    // Closing ends the transaction as well, so the next one gets its turn even after a failed
    // build.
    lock.close();
  }
}

type Site = Hono<{ Bindings: HttpBindings }>;

interface File {
  modified: number;
  content: Buffer;
  type: string;
  tag: string;
  compressed: Partial<Record<Encoding, Promise<Buffer>>>;
}

/** The built pages, each compressed once, as small as it gets. */
async function builtPages(): Promise<Site> {
  if (isStale()) await renew();
  const files = new Map<string, File>();

  async function load(path: string): Promise<File | undefined> {
    const info = await stat(path).catch(() => undefined);
    if (!info?.isFile()) return undefined;
    const known = files.get(path);
    // The same entry is handed out while the file is unchanged, and with it the compressed forms
    // made so far.
    if (known?.modified === info.mtimeMs) return known;
    const content = await readFile(path);
    const type = getMimeType(path) ?? 'application/octet-stream';
    const file = { modified: info.mtimeMs, content, type, tag: tagOf(content), compressed: {} };
    files.set(path, file);
    return file;
  }

  function smallest(file: File, encoding: Encoding): Promise<Buffer> {
    // The promise is stored before the work is done, so requests that come at the same time share
    // one compression.
    file.compressed[encoding] ??= compress(file.content, encoding, 11);
    return file.compressed[encoding];
  }

  // The first visitor shall not wait for it.
  const assets = existsSync(join(dist, 'assets')) ? readdirSync(join(dist, 'assets')) : [];
  // Not awaited, so the start goes on. An error is dropped here because each file is loaded again
  // when it is asked for.
  void (async () => {
    for (const name of ['index.html', 'student-portal.html', ...assets.map(asset => join('assets', asset))]) {
      const file = await load(join(dist, name));
      if (file && textual.test(file.type)) await smallest(file, 'br');
    }
  })().catch(() => undefined);

  return new Hono<{ Bindings: HttpBindings }>().get('*', async c => {
    const path = join(dist, c.req.path === '/' ? 'index.html' : decodeURIComponent(c.req.path));
    // Decoding can bring in `../`, which `join` has resolved by now, so the check has to come
    // after both. The separator matters: without it, a neighbour such as `dist-old` would pass.
    if (!path.startsWith(dist + sep)) return c.notFound();
    // `/student-portal` finds `student-portal.html`, while a missing `/logo.png` has an ending and
    // gets no second try.
    const file = (await load(path)) ?? (extname(path) ? undefined : await load(`${path}.html`));
    if (!file) return c.notFound();

    c.header('ETag', file.tag);
    // Vite puts a hash of the content into the names of assets, so they may be kept for a year
    // (31,536,000 seconds); pages keep their names and must be asked for again.
    c.header(
      'Cache-Control',
      path.startsWith(join(dist, 'assets')) ? 'max-age=31536000, immutable' : 'no-cache',
    );
    // Comes after the two headers above, so that a 304 carries them too.
    if (c.req.header('If-None-Match') === file.tag) return c.body(null, 304);
    c.header('Content-Type', file.type);
    const encoding = textual.test(file.type) ? accepted(c) : undefined;
    if (!encoding) return c.body(new Uint8Array(file.content));
    c.header('Content-Encoding', encoding);
    // Keeps a cache between from giving a compressed answer to a browser that can't read it.
    c.header('Vary', 'Accept-Encoding');
    return c.body(new Uint8Array(await smallest(file, encoding)));
  });
}

/** The pages as they are being written: they reload by themselves after each change. */
async function livePages(server: Server) {
  const { createServer } = await import('vite');
  // Vite opens no port of its own: its messages about changes travel over the platform's server
  // too.
  const vite = await createServer({
    ...config,
    configFile: false,
    appType: 'mpa',
    server: { middlewareMode: true, hmr: { server } },
  });
  const app: Site = new Hono<{ Bindings: HttpBindings }>().use('*', async (c, next) => {
    const { incoming, outgoing } = c.env;
    // Without its ending, Vite takes the name of a page for that of its script.
    if (existsSync(join(root, 'src/pages', `${c.req.path}.html`))) {
      // Only the path is replaced, so a query stays: `/student-portal?code=A` becomes
      // `/student-portal.html?code=A`.
      incoming.url = incoming.url!.replace(c.req.path, `${c.req.path}.html`);
    }
    // Either Vite answers and the response closes, or it calls its `next` and Hono goes on.
    // `close` also comes when the visitor leaves early, so the wait ends then too.
    const passedOn = await new Promise<boolean>(settle => {
      outgoing.once('close', () => settle(false));
      vite.middlewares(incoming, outgoing, () => settle(true));
    });
    if (passedOn) return next();
    // Vite has written to `outgoing` itself; this keeps Hono's server from sending a second
    // answer.
    return RESPONSE_ALREADY_SENT;
  });
  return { app, close: () => vite.close() };
}

export async function pages(kind: 'built' | 'dev', server: Server) {
  return kind === 'dev' ? livePages(server) : { app: await builtPages(), close: async () => {} };
}
