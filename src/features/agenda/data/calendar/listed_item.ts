import type { PlaylistItem } from '#core/titles.ts';
import type { PlaylistStore } from '#features/playlists';
import type { CalendarEvent } from './calendar_event.ts';

/** The title's entry, in the playlist that the backend names. That need not be the active one. */
export function listedItemOf(
  { streamId, iptvSource }: Pick<CalendarEvent, 'streamId' | 'iptvSource'>,
  { activePlaylist, playlists }: Pick<PlaylistStore, 'activePlaylist' | 'playlists'>,
): PlaylistItem | undefined {
  const isNamed = activePlaylist?.name === iptvSource;
  const playlist = (!isNamed && playlists.find(({ name }) => name === iptvSource)) || activePlaylist;
  return playlist && streamId ? { playlistId: playlist.id, id: String(streamId) } : undefined;
}
