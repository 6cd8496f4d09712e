import { expect, it } from 'vitest';
import { pathTo } from './path_to.ts';

it('fills in identifiers, and leaves out values that are missing', () => {
  expect(pathTo('/playlists/:id/channels/:index/health', { id: 'a/b c', index: 0 })).toBe(
    '/playlists/a%2Fb%20c/channels/0/health',
  );
  expect(
    pathTo('/live/match/:id', { id: 'cal:7', country: 'FR', tz: 'Europe/Paris', playlistId: null }),
  ).toBe('/live/match/cal%3A7?country=FR&tz=Europe%2FParis');
});

it.each(['', '.', '..'])('refuses "%s" as an identifier, because it would lead to another path', (id) => {
  expect(() => pathTo('/playlists/:id', { id })).toThrow('not a usable id');
});
