import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout } from 'node:timers/promises';

const PIECES = `#EXTM3U
#EXT-X-TARGETDURATION:4
#EXT-X-MEDIA-SEQUENCE:1
${'#EXTINF:4,\n/status/404/1.ts\n'.repeat(3)}`;

/**
 * Serves one film: "/film" whole and with ranges, "/slow" after some seconds of single bytes, "/cut" only its
 * first part, "/status/403" not at all, "/silent" without an answer, and "/pieces.m3u8" as a live list whose
 * pieces are missing. "/list.mp4" is a list of one piece. "/half/silent" and "/half/slow" stop sending in the
 * middle, and treat later requests in these ways.
 */
export async function serveFilm(file: string) {
  const film = readFileSync(file);
  const server = createServer(async ({ headers, url = '' }, response) => {
    const status = /^\/status\/(\d+)/.exec(url)?.[1];
    if (status) return response.writeHead(Number(status)).end();
    if (url === '/pieces.m3u8') {
      response.writeHead(200, { 'content-type': 'application/vnd.apple.mpegurl' });
      return response.end(PIECES);
    }
    if (url === '/list.mp4') return response.end('#EXTM3U\n#EXTINF:20,\nfilm\n');
    if (url === '/page') return response.end('<html>The service moved.</html>');
    if (url === '/cut') {
      response.writeHead(200, { 'content-length': film.length });
      return response.write(film.subarray(0, film.length / 4), () => response.destroy());
    }
    const from = Number(/bytes=(\d+)-/.exec(headers.range ?? '')?.[1] ?? 0);
    const isFirstHalf = url.startsWith('/half/') && from === 0;
    if (url.endsWith('/silent') && !isFirstHalf) return;
    response.writeHead(headers.range ? 206 : 200, {
      'accept-ranges': 'bytes',
      'content-length': film.length - from,
      'content-range': `bytes ${from}-${film.length - 1}/${film.length}`,
    });
    if (isFirstHalf) return response.write(film.subarray(0, film.length / 2));
    const slowBytes = url.endsWith('/slow') ? 12 : 0;
    for (let at = 0; at < slowBytes; at++) {
      response.write(film.subarray(from + at, from + at + 1));
      await setTimeout(300);
    }
    response.end(film.subarray(from + slowBytes));
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return {
    origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}
