import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished, vi } from 'vitest';
import { downloadList } from './list_downloads.ts';

/** More than the system holds between a server and its reader, so it has been read when it is written. */
const PIECE = '#EXTINF:-1,One\nhttp://h/1\n'.repeat(400_000);

it('waits for a list that flows for minutes', async () => {
  const server = createServer((_, response) => begun(response));
  let begun = (_: ServerResponse) => {};
  const request = new Promise<ServerResponse>((resolve) => (begun = resolve));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close().closeAllConnections());
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const list = downloadList(`http://127.0.0.1:${(server.address() as AddressInfo).port}/list.m3u`);
  const response = await request;
  for (let part = 0; part < 3; part++) {
    await new Promise((resolve) => response.write(PIECE, resolve));
    vi.advanceTimersByTime(55_000);
  }
  response.end();
  let bytes = 0;
  for await (const piece of (await list)!.body) bytes += piece.length;
  expect(bytes).toBe(3 * PIECE.length);
});
