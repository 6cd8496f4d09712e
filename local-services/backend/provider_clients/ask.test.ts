import { expect, it, vi } from 'vitest';
import { SharedLists } from '#host/requests/shared_lists.ts';
import { startOddServer, startRawServer } from '#host/testing/raw_server.ts';
import { M3uList } from './m3u_list.ts';
import { openProviderClient } from './playlist_kinds.ts';

it('reads a provider whose answers break the rules of HTTP', async () => {
  const account = JSON.stringify({ user_info: { auth: 1, status: 'Active' } });
  await using server = await startOddServer(`ICY 200 OK\r\nContent-Type : text/html\r\n\r\n${account}`);
  const client = openProviderClient(
    { type: 'XTREAM', url: server.address, username: 'ada', password: 'x' },
    new SharedLists(),
  );
  expect(await client.check()).toEqual({ status: 'ONLINE' });
});

it.each([
  'HTTP/1.1 403 No\r\nConnection: close\r\n\r\n',
  'HTTP/1.1 404 No\r\nConnection: close\r\n\r\n',
  'HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n\r\n',
  'HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n<html>Welcome',
  '',
])('asks as the one player that a provider lets in, where others get "%s"', async (refusal) => {
  const list = 'HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n#EXTM3U\n#EXTINF:-1,One\n';
  await using server = await startRawServer((socket) =>
    socket.once('data', (question) => socket.end(String(question).includes('VLC') ? list : refusal)),
  );
  expect(
    await openProviderClient({ type: 'M3U', url: server.address }, new SharedLists()).check(),
  ).toMatchObject({
    status: 'ONLINE',
  });
});

it('asks for the list as the player that got it, although the account is told to another one alone', async () => {
  const account = JSON.stringify({ user_info: { auth: 1, max_connections: 2 } });
  await using server = await startRawServer((socket) =>
    socket.once('data', (question) => {
      const isList = String(question).startsWith('GET / ');
      const body = isList ? `#EXTM3U\n#EXTINF:-1,One\n${server.address}/live/u/p/1.ts\n` : account;
      const isLetIn = String(question).includes(isList ? 'VLC' : 'TiviMate');
      socket.end(`HTTP/1.1 ${isLetIn ? 200 : 403} Hm\r\nConnection: close\r\n\r\n${isLetIn ? body : ''}`);
    }),
  );
  for (let check = 0; check < 2; check++)
    expect(
      await openProviderClient({ type: 'M3U', url: server.address }, new SharedLists()).check(),
    ).toMatchObject({ status: 'ONLINE', maxConnections: 2 });
});

it('tells a list that is refused from one that does not come', async () => {
  const checkAnswer = async (head: string) => {
    await using server = await startOddServer(`HTTP/1.1 ${head}\r\nConnection: close\r\n\r\n`);
    return (await openProviderClient({ type: 'M3U', url: server.address }, new SharedLists()).check())
      .message;
  };
  expect(await checkAnswer('403 No')).toBe('PLAYLIST_LIST_REFUSED');
  expect(await checkAnswer('502 No')).toBe('PLAYLIST_UNREACHABLE');
});

it('ends a request whose caller has gone', async () => {
  await using server = await startRawServer((socket) => void socket.resume());
  const caller = new AbortController();
  const answer = new M3uList(
    { url: server.address },
    new SharedLists({ minuteMs: 600 }),
    caller.signal,
  ).channels();
  await vi.waitUntil(() => server.sockets.size > 0);
  caller.abort();
  await expect(answer).rejects.toThrow();
  await vi.waitUntil(() => server.sockets.size === 0);
});
