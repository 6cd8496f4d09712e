import type { PlaylistItem } from '#core/titles.ts';

/** What an item id of the backend says about its title. */
export type ItemId =
  | { readonly form: 'tmdb'; readonly tmdbId: number }
  | {
      readonly form: 'stream';
      readonly tmdbId: number;
      readonly item: PlaylistItem;
    }
  | { readonly form: 'opaque'; readonly tmdbId?: undefined };

/** "603", "tmdb_603" and "tmdb_lookup_603" are TMDB ids; "tmdb_603_PLAYLIST_17" also names a stream. */
export function readItemId(itemId: string): ItemId {
  const plain = /^(?:tmdb_(?:lookup_)?)?([1-9]\d*)$/.exec(itemId);
  if (plain) return { form: 'tmdb', tmdbId: Number(plain[1]) };
  const [, tmdbId, playlistId, streamId] = /^tmdb_([1-9]\d*)_(.+)_([^_]+)$/.exec(itemId) ?? [];
  return playlistId && streamId
    ? { form: 'stream', tmdbId: Number(tmdbId), item: { playlistId, id: streamId } }
    : { form: 'opaque' };
}
