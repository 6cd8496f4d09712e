import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { Household } from '../household.ts';
import type { Playlist } from '../playlists.ts';
import { ListGuides } from './list_guides.ts';

it('stops reading when the services end, and calls that no failure', async () => {
  const guides = new ListGuides();
  const server = createServer(({ url, headers: { host } }, response) => {
    if (url === '/list')
      response.end(`#EXTM3U url-tvg="http://${host}/guide"\n#EXTINF:-1,One\nhttp://tv.example/1\n`);
    // The guide has just begun to arrive.
    else response.write('<tv>', () => guides.close());
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close().closeAllConnections());
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/list`;
  const playlist = { id: 'home', type: 'M3U', url } as Playlist;
  const household = { get: () => undefined, list: () => [playlist] } as unknown as Household;
  const reported = vi.spyOn(console, 'error');
  expect(await guides.programmesOf(household, playlist, [1])).toEqual(new Map());
  expect(reported).not.toHaveBeenCalled();
});
