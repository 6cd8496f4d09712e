import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { HostProcess } from './host_process.ts';
import { test as base } from './test.ts';

interface Heard {
  call: string;
  body: string;
}

/** For tests of new users: `own.host` is used by nobody else, and `own.heard` are its calls to the backend. */
export const test = base.extend<{ own: Awaited<ReturnType<typeof startWithWitness>> }>({
  own: async ({ hostOptions }, use) => {
    const own = await startWithWitness(hostOptions.words);
    await use(own);
    await own.close();
  },
});

/** Calls to the backend pass by here: they are written down, and can be left without an answer. */
async function startWithWitness(words: string[] = []) {
  const heard: Heard[] = [];
  let isDown = false;
  let services = '';
  const witness = createServer(async (request, response) => {
    const body = Buffer.concat(await request.toArray());
    heard.push({ call: `${request.method} ${request.url}`, body: body.toString() });
    if (isDown) return request.socket.destroy();
    const { host: _, connection, ...headers } = request.headers;
    const answer = await fetch(services + request.url, {
      method: request.method!,
      headers: headers as Record<string, string>,
      ...(body.length > 0 && { body }),
    });
    response.writeHead(answer.status, { 'content-type': answer.headers.get('content-type') ?? '' });
    response.end(Buffer.from(await answer.arrayBuffer()));
  }).listen(0, '127.0.0.1');
  await once(witness, 'listening');
  const { port } = witness.address() as AddressInfo;
  const host = await HostProcess.start({
    words,
    settings: { KORVELLO_API_URL: `http://127.0.0.1:${port}` },
  });
  services = host.services;
  return {
    host,
    heard,
    goDown() {
      isDown = true;
    },
    async close() {
      await host.dispose();
      witness.closeAllConnections();
      witness.close();
    },
  };
}
