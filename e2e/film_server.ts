/*
 * Serves a film from memory on a free local port and hands back its address with a function that
 * ends the server.
 */
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

/** Serves one file as film servers do, with ranges. */
export async function serveFilm(file: string) {
  const film = readFileSync(file);
  const server = createServer(({ headers }, response) => {
    // Without a range this is 0. For 1000 bytes, "bytes=100-" gives a length of 900 and the range
    // 100-999/1000.
    const from = Number(/bytes=(\d+)-/.exec(headers.range ?? '')?.[1] ?? 0);
    response.writeHead(headers.range ? 206 : 200, {
      'accept-ranges': 'bytes',
      'content-length': film.length - from,
      'content-range': `bytes ${from}-${film.length - 1}/${film.length}`,
    });
    response.end(film.subarray(from));
  });
  // Port 0 lets the system choose, so the number is known only after "listening".
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/film.mkv`;
  return {
    address,
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}
