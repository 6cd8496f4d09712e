import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import type { Hono } from 'hono';

/** Serves on the wanted port of this machine, or on a free one when that is taken. */
export async function listen(app: Pick<Hono, 'fetch'>, wantedPort = 0) {
  const server = createServer(getRequestListener(app.fetch));
  // Clients close idle connections. If the server did so too, it could cut off a request that is on its way.
  server.keepAliveTimeout = 0;
  const opened = (port: number) => once(server.listen(port, '127.0.0.1'), 'listening');
  await opened(wantedPort).catch(() => opened(0));
  const { port } = server.address() as AddressInfo;
  return {
    server,
    port,
    address: `http://127.0.0.1:${port}`,
    async close() {
      server.close();
      server.closeAllConnections();
      await once(server, 'close');
    },
  };
}
