import { once } from 'node:events';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

export interface DownloadFault {
  /** Sends this many bytes of the body, then breaks the connection. */
  breakAfter?: number;
  /** Sends this many bytes of the body, then goes silent. */
  stallAfter?: number;
  status?: number;
  ignoresRange?: boolean;
  /** Claims that the file has this size. */
  announcedBytes?: number;
  hidesLength?: boolean;
}

/**
 * Serves `file` at any path. Each download request takes the next of `faults`; the two-byte probe takes none.
 */
export async function serveDownload(file: Buffer, faults: DownloadFault[] = []) {
  const served = {
    file,
    /** What lies at other addresses, by the last part of their path. */
    others: {} as Record<string, Buffer>,
    faults,
    etag: '',
    probeStatus: 0,
    /** How many connections the account tells of at any moment, of the one that it has. Null if it does not say. */
    activeConnections: (): number | null => null,
    accountQuestions: 0,
    lastEndedAt: Number.NEGATIVE_INFINITY,
    requests: [] as { path: string; from: number; userAgent: string }[],
  };
  const server = createServer(({ headers, url: path = '' }, response) => {
    if (path.startsWith('/player_api.php?username=user&password=')) return answerAccount(response);
    if (headers.range === 'bytes=0-1') return answerProbe(response);
    const fault = served.faults.shift() ?? {};
    const file = served.others[path.split('/').at(-1)!] ?? served.file;
    const wanted = Number(/bytes=(\d+)-/.exec(headers.range ?? '')?.[1] ?? 0);
    response.once('close', () => (served.lastEndedAt = performance.now()));
    served.requests.push({ path, from: wanted, userAgent: headers['user-agent'] ?? '' });
    const from = fault.ignoresRange ? 0 : wanted;
    const total = fault.announcedBytes ?? file.length;
    if (fault.status || (from > 0 && from >= total)) return response.writeHead(fault.status ?? 416).end();
    response.writeHead(from > 0 ? 206 : 200, {
      ...(!fault.hidesLength && { 'content-length': total - from }),
      ...(from > 0 && { 'content-range': `bytes ${from}-${total - 1}/${total}` }),
      ...(served.etag && { etag: served.etag }),
    });
    const limit = fault.breakAfter ?? fault.stallAfter;
    if (limit === undefined) return response.end(file.subarray(from));
    response.write(file.subarray(from, from + limit), () => fault.breakAfter && response.socket?.end());
  });
  function answerAccount(response: ServerResponse) {
    served.accountQuestions++;
    const active = served.activeConnections();
    if (active === null) return response.writeHead(502).end();
    response.end(JSON.stringify({ user_info: { active_cons: String(active), max_connections: '1' } }));
  }
  function answerProbe(response: ServerResponse) {
    const total = served.faults[0]?.announcedBytes ?? served.file.length;
    response.writeHead(served.probeStatus || 206, { 'content-range': `bytes 0-1/${total}` });
    response.end(served.file.subarray(0, 2));
  }
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return Object.assign(served, {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/movie/user/secret/1.mp4`,
    breakConnections: () => server.closeAllConnections(),
    close() {
      server.close();
      server.closeAllConnections();
    },
  });
}
