/*
 * Checks that the record of the last loaded playlist outlives a restart, by writing it with one
 * instance and comparing changed playlists in another that shares only the stored text.
 */
import { expect, it } from 'vitest';
import type { Preferences } from '#platform/platform.ts';
import { readPlaylist } from '../services/playlist.ts';
import { LoadedPlaylists } from './loaded_playlists.ts';

const BOX = { id: 'a', type: 'MAC_PORTAL', url: 'http://tv.example/c/', macAddress: '00:1A:79:00:00:01' };

it.each([
  ['the same', {}, true],
  ['another portal', { url: 'http://other.example/c/' }, false],
  ['another box', { macAddress: '00:1A:79:00:00:02' }, false],
  ['another password', { xtreamPassword: 'new' }, true],
  ['an answer without the MAC address', { macAddress: null }, true],
  ['another playlist', { id: 'b' }, false],
])('tells after a restart whether the lists are still those of the playlist: %s', (_, change, isLast) => {
  const stored = new Map<string, unknown>();
  const preferences: Partial<Preferences> = {
    getText: (key) => stored.get(key) as string | undefined,
    // Writes before its promise settles, so the next `open()` finds the text although `remember`
    // awaits nothing.
    set: async (key, value) => void stored.set(key, value),
  };
  const open = () => new LoadedPlaylists(preferences as Preferences);
  expect(open().isKnown).toBe(false);
  open().remember(readPlaylist(BOX));
  // Id `b` fails on the id alone; a changed address or MAC address fails on its digest.
  expect(open().isLast(readPlaylist({ ...BOX, ...change }))).toBe(isLast);
  expect([...stored.values()].join()).not.toContain('00:1A');
});
