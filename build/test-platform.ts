import { createServer, request, type Server } from 'node:http';
import { type Platform, startPlatform } from '../platform/start.ts';

const platforms = new Map<string, Promise<Platform>>();
let server: Server;

function platformOf(browser: string): Promise<Platform> {
  const platform = platforms.get(browser) ?? startPlatform({ empty: true, test: true, pages: 'none' });
  platforms.set(browser, platform);
  return platform;
}

/**
 * The tests of screens talk to the real platform, under the address of their own page. Each browser has one
 * of its own, or what goes wrong on purpose in one test would hit the others.
 */
export async function setup(): Promise<void> {
  server = createServer(async (incoming, outgoing) => {
    const [, browser = ''] = /\bbrowser=(\w+)/.exec(incoming.headers.cookie ?? '') ?? [];
    const { url } = await platformOf(browser);
    const { method, headers } = incoming;
    const passed = request(new URL(incoming.url!, url), { method, headers }, reply => {
      outgoing.writeHead(reply.statusCode!, reply.headers);
      reply.pipe(outgoing);
      reply.on('error', () => outgoing.destroy());
    });
    // Vite's proxy would make the same of a connection that is cut, and report it like a fault.
    passed.on('error', () => (outgoing.headersSent ? outgoing.destroy() : outgoing.writeHead(502).end()));
    outgoing.on('close', () => passed.destroy());
    incoming.pipe(passed);
  });
  const port = Number(process.env.OVRANA_TEST_PORT);
  await new Promise<void>(done => server.listen(port, '127.0.0.1', done));
}

export async function teardown(): Promise<void> {
  server.closeAllConnections();
  server.close();
  for (const platform of platforms.values()) await (await platform).close();
}
