import type { PlaylistItem } from '#core/titles.ts';
import type { PlaylistStore } from '#features/playlists';
import type { CalendarEvent } from './calendar_event.ts';

/** The title's entry, in the playlist that the backend names. That need not be the active one. */
export function listedItemOf(
  { streamId, playlistName }: Pick<CalendarEvent, 'streamId' | 'playlistName'>,
  { activePlaylist, playlists }: Pick<PlaylistStore, 'activePlaylist' | 'playlists'>,
): PlaylistItem | undefined {
  const isNamed = activePlaylist?.name === playlistName;
  const playlist = (!isNamed && playlists.find(({ name }) => name === playlistName)) || activePlaylist;
  return playlist && streamId ? { playlistId: playlist.id, id: String(streamId) } : undefined;
}
