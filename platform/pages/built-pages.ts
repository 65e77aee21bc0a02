import { readdirSync } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import { Hono } from 'hono';
import { getMimeType } from 'hono/utils/mime';
import { accepted, compress, type Encoding, tagOf } from '../reply';
import { buildPages, dist } from './build-pages';

const textual = /^(text\/|application\/(javascript|json|manifest\+json|xml)|image\/svg)/;

interface File {
  modified: number;
  content: Buffer;
  type: string;
  tag: string;
  compressed: Partial<Record<Encoding, Promise<Buffer>>>;
}

/** The built pages, each compressed once, as small as it gets. */
export async function builtPages(): Promise<Hono> {
  await buildPages();
  const files = new Map<string, File>();

  async function load(path: string): Promise<File | undefined> {
    const info = await stat(path).catch(() => undefined);
    const known = files.get(path);
    // After a new build, pages that are open still ask for the parts of the old one.
    if (!info?.isFile() || known?.modified === info.mtimeMs) return known;
    const content = await readFile(path);
    const type = getMimeType(path) ?? 'application/octet-stream';
    const file = { modified: info.mtimeMs, content, type, tag: tagOf(content), compressed: {} };
    files.set(path, file);
    return file;
  }

  function smallest(file: File, encoding: Encoding): Promise<Buffer> {
    file.compressed[encoding] ??= compress(file.content, encoding, 11);
    return file.compressed[encoding];
  }

  async function prepare(): Promise<void> {
    for (const name of readdirSync(dist, { recursive: true })) {
      const file = await load(join(dist, String(name)));
      if (file && textual.test(file.type)) await smallest(file, 'br');
    }
  }
  // In the background, so that neither the start nor the first visitor waits for it.
  prepare().catch(error => console.warn('The pages are compressed when they are asked for:', error));

  return new Hono().get('*', async c => {
    const path = join(dist, c.req.path === '/' ? 'index.html' : c.req.path);
    if (!path.startsWith(dist + sep)) return c.notFound();
    const file = (await load(path)) ?? (extname(path) ? undefined : await load(`${path}.html`));
    if (!file) return c.notFound();

    const isNamedByContent = path.startsWith(join(dist, 'assets'));
    c.header('Cache-Control', isNamedByContent ? 'max-age=31536000, immutable' : 'no-cache');
    c.header('ETag', file.tag);
    if (c.req.header('If-None-Match') === file.tag) return c.body(null, 304);
    c.header('Content-Type', file.type);
    const encoding = textual.test(file.type) ? accepted(c) : undefined;
    if (!encoding) return c.body(new Uint8Array(file.content));
    c.header('Content-Encoding', encoding);
    c.header('Vary', 'Accept-Encoding');
    return c.body(new Uint8Array(await smallest(file, encoding)));
  });
}
