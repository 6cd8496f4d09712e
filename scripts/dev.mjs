// Like `npm start`, but the page comes from Vite's development server and reloads as it is edited.
// The host is built once: start again after a change in host/ or local-services/.
import { once } from 'node:events';
import { createServer } from 'node:http';
import { resolve } from 'node:path';
import { packages, system } from './ready.mjs';

system();
packages() || process.exit(1);
const { default: build, currentHost } = await import('./build.mjs');
await build();

process.env.NODE_ENV = 'development';
const vite = await import('vite');
const server = createServer();
await once(server.listen(0, '127.0.0.1'), 'listening');
const { port } = server.address();
// The door forwards the page's requests here. Only the socket for hot reload connects to this port directly.
const { middlewares } = await vite.createServer({
  server: { middlewareMode: true, ws: { server, clientPort: port }, watch: { ignored: ['**/dist/**'] } },
});
server.on('request', middlewares);
process.env.KORVELLO_PAGE_SERVER = `http://127.0.0.1:${port}`;
await import(resolve(currentHost));
