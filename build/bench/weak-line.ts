import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';

const DOWN = 1.6e6 / 8;
const UP = 750e3 / 8;
const LATENCY_MS = 75;

/**
 * A line of 150 ms, 1.6 Mbit/s down and 750 kbit/s up in front of a server. Unlike the browser's own slow line it
 * also holds for workers, all connections share it, and whatever crosses it counts.
 */
export async function weakLine(serverUrl: string) {
  let bytes = 0;
  const sockets = new Set<Socket>();

  function lane(bytesPerSecond: number) {
    let free = 0;
    return async (from: Socket, to: Socket) => {
      for await (const chunk of from) {
        const now = performance.now();
        free = Math.max(free, now) + (chunk.length * 1000) / bytesPerSecond;
        await wait(free - now);
        bytes += chunk.length;
        setTimeout(() => to.write(chunk), LATENCY_MS);
      }
      setTimeout(() => to.end(), LATENCY_MS);
    };
  }
  const down = lane(DOWN);
  const up = lane(UP);

  const server = createServer(client => {
    const upstream = connect(Number(new URL(serverUrl).port), '127.0.0.1');
    for (const socket of [client, upstream]) {
      sockets.add(socket);
      socket.on('error', () => {}).on('close', () => sockets.delete(socket));
    }
    const hangUp = () => {
      client.destroy();
      upstream.destroy();
    };
    // What the page no longer wants is not sent either.
    client.on('close', hangUp);
    up(client, upstream).catch(hangUp);
    down(upstream, client).catch(hangUp);
  });
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done));
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    /** how many bytes have crossed it so far, both ways */
    bytes: () => bytes,
    close() {
      server.close();
      for (const socket of sockets) socket.destroy();
    },
  };
}
