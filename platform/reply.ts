import { createHash } from 'node:crypto';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { Context, MiddlewareHandler } from 'hono';

const brotli = promisify(brotliCompress);
const zip = promisify(gzip);

export type Encoding = 'br' | 'gzip';

export function acceptedEncoding(c: Context): Encoding | undefined {
  const encodings = c.req.header('Accept-Encoding') ?? '';
  return /\bbr\b/.test(encodings) ? 'br' : /\bgzip\b/.test(encodings) ? 'gzip' : undefined;
}

export function compress(content: Uint8Array, encoding: Encoding, quality: number): Promise<Buffer> {
  return encoding === 'br'
    ? brotli(content, {
        params: {
          [constants.BROTLI_PARAM_QUALITY]: quality,
          [constants.BROTLI_PARAM_SIZE_HINT]: content.length,
        },
      })
    : zip(content, { level: Math.min(quality, 9) });
}

export function tagOf(content: Uint8Array): string {
  return `W/"${createHash('sha1').update(content).digest('base64url')}"`;
}

/** Answers "not modified" when the browser holds this very state of a list, without reading the list. */
export function notModified(c: Context, state: string): Response | undefined {
  const tag = `W/"${state}"`;
  c.header('ETag', tag);
  return c.req.header('If-None-Match') === tag ? c.body(null, 304) : undefined;
}

/** Sends data compressed and with an `ETag`, so that an unchanged answer crosses a slow connection only once. */
export const compressAndCache: MiddlewareHandler = async (c, next) => {
  await next();
  const reply = c.res;
  if (!reply.headers.get('Content-Type')?.startsWith('application/json')) return;
  // The manifest comes from the built pages, which have compressed it already.
  if (reply.headers.has('Content-Encoding')) return;
  const headers = new Headers(reply.headers);
  if (!headers.has('Cache-Control')) headers.set('Cache-Control', 'no-cache');
  const content = new Uint8Array(await reply.arrayBuffer());
  if (
    c.req.method === 'GET' &&
    reply.ok &&
    !headers.has('ETag') &&
    headers.get('Cache-Control') !== 'no-store'
  ) {
    headers.set('ETag', tagOf(content));
    if (c.req.header('If-None-Match') === headers.get('ETag')) {
      c.res = undefined;
      c.res = new Response(null, { status: 304, headers });
      return;
    }
  }

  const isHead = c.req.method === 'HEAD';
  if (isHead) headers.set('Content-Length', `${content.length}`);
  const encoding = content.length > 500 && !isHead ? acceptedEncoding(c) : undefined;
  if (encoding) {
    headers.set('Content-Encoding', encoding);
    headers.set('Vary', 'Accept-Encoding');
  }
  const quality = content.length > 500_000 ? 1 : 6;
  // Without this, the framework merges the headers of both replies.
  c.res = undefined;
  c.res = new Response(encoding ? new Uint8Array(await compress(content, encoding, quality)) : content, {
    status: reply.status,
    headers,
  });
};
