import { existsSync, mkdtempSync, readFileSync } from 'node:fs';
import { createServer, request as forward, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { extname, join } from 'node:path';
import { build } from '../platform/pages/build-pages';

/** A server that can really be stopped, be given another release of the pages, and allow pages of other origins. */
export interface WebServer {
  url: string;
  /** the folder of a build, served as the README's nginx file does; without one the platform's pages are */
  release?: string;
  /** the origin whose pages may ask the platform here, as the README wants it of an API */
  pagesOrigin?: string;
  /** what of its answers those pages may read */
  exposedHeaders: string;
  /** paths that are answered with this status, or never (0) */
  fault?: { path: RegExp; status: number };
  /** every path asked for so far */
  requests: string[];
  start(): Promise<void>;
  stop(): Promise<void>;
}

/** Builds the pages as a deployment does, into a folder that is the caller's to remove. */
export async function buildRelease(settings: Record<string, string>): Promise<string> {
  const folder = mkdtempSync(join(tmpdir(), 'ovrana-'));
  // Those of the local platform are set in a test's process.
  const others = Object.entries(process.env).filter(([name]) => !name.startsWith('VITE_'));
  await build(folder, { ...Object.fromEntries(others), ...settings });
  return folder;
}

/** What Debian's nginx knows of the files in a build; browsers run no script of another type. */
const TYPES: Record<string, string> = {
  '.html': 'text/html',
  '.css': 'text/css',
  '.js': 'application/javascript',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

function sendFile(release: string, path: string, response: ServerResponse): void {
  const file = join(release, path === '/' ? 'index.html' : extname(path) ? path : `${path}.html`);
  if (!existsSync(file)) {
    response.writeHead(404, { 'Content-Type': 'text/html' }).end('<h1>404 Not Found</h1>');
    return;
  }
  response.setHeader('Content-Type', TYPES[extname(file)] ?? 'application/octet-stream');
  response.setHeader(
    'Cache-Control',
    path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache',
  );
  response.end(readFileSync(file));
}

/** Without a platform behind it, the server has nothing but its release. */
export async function startWebServer(platformUrl?: string): Promise<WebServer> {
  let port = 0;
  const server = createServer((request, response) => {
    const path = request.url!.split('?')[0];
    const { fault, release, requests, pagesOrigin, exposedHeaders } = site;
    requests.push(path);
    if (pagesOrigin) {
      response.setHeader('Access-Control-Allow-Origin', pagesOrigin);
      response.setHeader('Access-Control-Expose-Headers', exposedHeaders);
    }
    if (fault?.path.test(path)) {
      if (fault.status) response.writeHead(fault.status).end();
    } else if (pagesOrigin && request.method === 'OPTIONS') {
      response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE');
      const isApi = path.startsWith('/api/');
      // The hosted service has a list of its own.
      const asked = request.headers['access-control-request-headers'] ?? '';
      response.setHeader('Access-Control-Allow-Headers', isApi ? 'Authorization, Content-Type' : asked);
      response.writeHead(204).end();
    } else if (release && !(platformUrl && /^\/(api|auth|rest)\//.test(path))) {
      sendFile(release, path, response);
    } else {
      const { method, headers } = request;
      const address = platformUrl!.replace('localhost', '127.0.0.1') + request.url;
      const passed = forward(address, { method, headers }, reply =>
        reply.pipe(response.writeHead(reply.statusCode!, reply.headers)),
      );
      request.pipe(passed.on('error', () => response.destroy()));
    }
  });
  const site: WebServer = {
    url: '',
    exposedHeaders: 'Date, ETag',
    requests: [],
    start: () => new Promise(done => server.listen(port, '127.0.0.1', done)),
    stop: () => new Promise(done => server.close(() => done()).closeAllConnections()),
  };
  await site.start();
  ({ port } = server.address() as AddressInfo);
  site.url = `http://localhost:${port}`;
  return site;
}
