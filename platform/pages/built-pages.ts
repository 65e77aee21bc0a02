import { readdirSync } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import { Hono } from 'hono';
import { getMimeType } from 'hono/utils/mime';
import { acceptedEncoding, compress, type Encoding, tagOf } from '../reply';
import { buildPages, localPages } from './build-pages';

const textual = /^(text\/|application\/(javascript|json|manifest\+json|xml)|image\/svg)/;

/** The best compression of a library this large would keep its first user waiting for seconds. */
const LARGE = 200_000;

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
    const loaded = files.get(path);
    // After a new build, pages that are open still ask for the parts of the old one.
    if (!info?.isFile() || loaded?.modified === info.mtimeMs) return loaded;
    const content = await readFile(path);
    const type = getMimeType(path) ?? 'application/octet-stream';
    const file = { modified: info.mtimeMs, content, type, tag: tagOf(content), compressed: {} };
    files.set(path, file);
    return file;
  }

  function smallest(file: File, encoding: Encoding): Promise<Buffer> {
    file.compressed[encoding] ??= compress(file.content, encoding, file.content.length > LARGE ? 6 : 11);
    return file.compressed[encoding];
  }

  /** The portal, the files that it names, and the student's bundle with the files that it imports. */
  async function compressStudentFiles(): Promise<void> {
    const bundle = readdirSync(join(localPages, 'assets')).filter(name => name.startsWith('student-bundle'));
    const paths = new Set(['student-portal.html', ...bundle.map(name => `assets/${name}`)]);
    for (const path of paths) {
      const file = await load(join(localPages, path));
      if (!file) continue;
      await smallest(file, 'br');
      for (const [, name] of String(file.content).matchAll(
        /(?:\/assets|from"\.|import"\.)\/([\w.-]+\.js)"/g,
      )) {
        paths.add(`assets/${name}`);
      }
    }
  }
  // In the background, so that the start doesn't wait. Other files are compressed when they are first asked for.
  compressStudentFiles().catch(error =>
    console.warn('The pages are compressed when they are asked for:', error),
  );

  return new Hono().get('*', async c => {
    const path = join(localPages, c.req.path === '/' ? 'index.html' : c.req.path);
    if (!path.startsWith(localPages + sep)) return c.notFound();
    const file = (await load(path)) ?? (extname(path) ? undefined : await load(`${path}.html`));
    if (!file) return c.notFound();

    const isNamedByContent = path.startsWith(join(localPages, 'assets'));
    c.header('Cache-Control', isNamedByContent ? 'max-age=31536000, immutable' : 'no-cache');
    c.header('ETag', file.tag);
    if (c.req.header('If-None-Match') === file.tag) return c.body(null, 304);
    c.header('Content-Type', file.type);
    const encoding = textual.test(file.type) ? acceptedEncoding(c) : undefined;
    if (!encoding) return c.body(new Uint8Array(file.content));
    c.header('Content-Encoding', encoding);
    c.header('Vary', 'Accept-Encoding');
    return c.body(new Uint8Array(await smallest(file, encoding)));
  });
}
