import { existsSync } from 'node:fs';
import type { Server } from 'node:http';
import { resolve } from 'node:path';
import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { Hono } from 'hono';
import config from '../../vite.config';
import { useLocalServices } from './local-services';

/** The pages as they are being written: they reload by themselves after each change. */
export async function livePages(server: Server) {
  useLocalServices();
  const { createServer } = await import('vite');
  const vite = await createServer({
    ...config,
    configFile: false,
    appType: 'mpa',
    server: { middlewareMode: true, hmr: { server } },
  });
  const app = new Hono<{ Bindings: HttpBindings }>().use('*', async (c, next) => {
    const { incoming, outgoing } = c.env;
    // Without its ending, Vite takes the name of a page for that of its script.
    if (existsSync(resolve(vite.config.root, `.${c.req.path}.html`))) {
      incoming.url = incoming.url!.replace(c.req.path, `${c.req.path}.html`);
    }
    const passedOn = await new Promise<boolean>(settle => {
      outgoing.once('close', () => settle(false));
      vite.middlewares(incoming, outgoing, () => settle(true));
    });
    if (passedOn) return next();
    return RESPONSE_ALREADY_SENT;
  });
  return { app, close: () => vite.close() };
}
