import { createServer } from 'node:net';

/** A port nobody listens on, so that several runs can go on at once. */
export function freePort(): Promise<number> {
  return new Promise(resolve => {
    const server = createServer().listen(0, () => {
      const { port } = server.address() as { port: number };
      server.close(() => resolve(port));
    });
  });
}
