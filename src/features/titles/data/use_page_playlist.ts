import { useEffect, useState } from 'react';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useTitles } from '../titles_services.ts';

/** The active playlist. When it changes, the page closes, because its ids and facts hold for the old one. */
export function usePagePlaylist() {
  const { close } = useRoute();
  const playlistId = useNotifier(useTitles().playlists, (playlists) => playlists.activePlaylist?.id);
  const [openedIn] = useState(playlistId);
  useEffect(() => {
    if (openedIn && playlistId !== openedIn) close();
  });
  return playlistId;
}
