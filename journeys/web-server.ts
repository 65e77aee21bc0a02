import { existsSync, readFileSync } from 'node:fs';
import { createServer, request as forward } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { getMimeType } from 'hono/utils/mime';

/** A server in front of the platform that can really be stopped, and be given another release of the pages. */
export interface WebServer {
  url: string;
  /** the folder of a build that takes the place of the platform's pages */
  release?: string;
  /** paths that are answered with this status, or never (0) */
  fault?: { path: RegExp; status: number };
  /** every path asked for so far */
  requests: string[];
  start(): Promise<void>;
  stop(): Promise<void>;
}

export async function startWebServer(platformUrl: string): Promise<WebServer> {
  let port = 0;
  const server = createServer((request, response) => {
    const path = request.url!.split('?')[0];
    const { fault, release, requests } = site;
    requests.push(path);
    if (fault?.path.test(path)) {
      if (fault.status) response.writeHead(fault.status).end();
    } else if (release && !/^\/(api|auth|rest)\//.test(path)) {
      const file = join(release, path === '/' ? 'index.html' : extname(path) ? path : `${path}.html`);
      if (existsSync(file)) response.setHeader('Content-Type', getMimeType(file)!).end(readFileSync(file));
      else response.writeHead(404).end();
    } else {
      const { method, headers } = request;
      const address = platformUrl.replace('localhost', '127.0.0.1') + request.url;
      const passed = forward(address, { method, headers }, reply =>
        reply.pipe(response.writeHead(reply.statusCode!, reply.headers)),
      );
      request.pipe(passed.on('error', () => response.destroy()));
    }
  });
  const site: WebServer = {
    url: '',
    requests: [],
    start: () => new Promise(done => server.listen(port, '127.0.0.1', done)),
    stop: () => new Promise(done => server.close(() => done()).closeAllConnections()),
  };
  await site.start();
  ({ port } = server.address() as AddressInfo);
  site.url = `http://localhost:${port}`;
  return site;
}
