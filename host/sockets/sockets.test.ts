import { once } from 'node:events';
import type { IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type WebSocket, WebSocketServer } from 'ws';
import type { SocketEvent } from '#platform/contract.ts';
import { createTestPlatform } from '../testing/platform.ts';
import { startOddServer } from '../testing/raw_server.ts';

let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let server: WebSocketServer;
let address: string;
beforeAll(async () => {
  platform = await createTestPlatform();
  server = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  await once(server, 'listening');
  address = `ws://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(async () => {
  for (const client of server.clients) client.terminate();
  server.close();
  await platform.dispose();
});

it('talks both ways with free headers, and tells the end', async () => {
  const connected = once(server, 'connection') as Promise<[WebSocket, IncomingMessage]>;
  server.once('connection', (socket) => socket.send('hello'));
  const events: SocketEvent[] = [];
  let isOpen = false;
  const socket = await platform.http.openSocket(
    { address, headers: { Cookie: 'a=1', Origin: 'https://else.example' } },
    (event) => {
      expect(isOpen).toBe(true);
      events.push(event);
    },
  );
  isOpen = true;
  const [other, { headers }] = await connected;
  expect(headers).toMatchObject({ cookie: 'a=1', origin: 'https://else.example' });

  const received = once(other, 'message');
  socket.send('and back');
  expect(String((await received)[0])).toBe('and back');
  other.close(4001);
  await vi.waitFor(() =>
    expect(events).toEqual([
      { kind: 'message', data: 'hello' },
      { kind: 'closed', code: 4001 },
    ]),
  );
});

it('fails once, without an event, when there is nobody or somebody else', async () => {
  await using web = await startOddServer('HTTP/1.1 401 Unauthorized\r\nContent-Length: 0\r\n\r\n');
  const onEvent = vi.fn();
  const open = (where: string) => platform.http.openSocket({ address: where }, onEvent);
  await expect(open('ws://127.0.0.1:1')).rejects.toMatchObject({ code: 'refused' });
  await expect(open(web.address.replace('http', 'ws'))).rejects.toThrow('401');
  await expect(open('nonsense')).rejects.toMatchObject({ code: 'address' });
  expect(onEvent).not.toHaveBeenCalled();
});
