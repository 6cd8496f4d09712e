import { once } from 'node:events';
import { createServer, request as forward } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { type Duplex, pipeline } from 'node:stream';
import { type HostOptions, HostProcess } from './host_process.ts';

export type RecordedHost = Awaited<ReturnType<typeof startRecordedHost>>;

/** Starts a host whose backend requests pass through a proxy that records them and can be taken down. */
export async function startRecordedHost(options: HostOptions) {
  /** `call` is the method and path, such as "POST /api/playlists". */
  const requests: { call: string; token: string | undefined; body: string; bytes: Buffer }[] = [];
  let isDown = false;
  const proxy = createServer(async (request, response) => {
    const chunks = await request.toArray().catch(() => null);
    if (!chunks) return; // The application cancelled the request.
    const body = Buffer.concat(chunks);
    const token = request.headers.authorization;
    requests.push({ call: `${request.method} ${request.url}`, token, body: body.toString(), bytes: body });
    // The host asks as it starts, and would warn in the terminal.
    if (request.method === 'HEAD' && request.url === '/') return response.end();
    if (isDown) return response.destroy();
    const { host: _, ...headers } = request.headers;
    const upstream = forward(host.services + request.url, { method: request.method, headers, agent: false });
    upstream.on('response', (answer) => {
      response.writeHead(answer.statusCode!, answer.headers);
      answer.on('error', () => response.destroy()).pipe(response);
    });
    upstream.on('error', () => response.destroy()).end(body);
    response.on('close', () => upstream.destroy());
  }).listen(0, '127.0.0.1');
  const tunnels = new Set<Duplex>();
  // The socket for push messages.
  proxy.on('upgrade', ({ url, headers }, socket) => {
    if (isDown) return socket.destroy();
    const upstream = connect(Number(new URL(host.services).port), '127.0.0.1');
    const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}\r\n`);
    upstream.write(`GET ${url} HTTP/1.1\r\n${lines.join('')}\r\n`);
    tunnels.add(socket);
    pipeline(socket, upstream, socket, () => tunnels.delete(socket));
  });
  await once(proxy, 'listening');
  const { port } = proxy.address() as AddressInfo;
  const host = await HostProcess.start({
    sharesProcess: true,
    ...options,
    settings: { KORVELLO_API_URL: `http://127.0.0.1:${port}`, ...options.settings },
  });
  return {
    host,
    requests,
    /** The backend drops every connection, while accounts and provider keep answering. */
    goDown() {
      isDown = true;
      for (const socket of tunnels) socket.destroy();
    },
    comeBack() {
      isDown = false;
    },
    async close() {
      await host.dispose();
      proxy.closeAllConnections();
      proxy.close();
    },
  };
}
