import { useEffect, useRef } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../playlist_services.ts';

const BETWEEN_READS_MS = 4000;
const MOST_READS = 15;

/** Returns the playlists, and reloads them until the backend has counted the content of a new one. */
export function useCountedPlaylists() {
  const { playlists: store } = usePlaylists();
  const playlists = useNotifier(store, (p) => p.playlists);
  const reads = useRef(0);
  useEffect(() => {
    const isCounted = playlists.every((playlist) => playlist.lastUpdate !== null);
    if (isCounted || reads.current >= MOST_READS) return;
    const timer = setTimeout(
      () => void store.loadPlaylists({ force: true }),
      reads.current === 0 ? 0 : BETWEEN_READS_MS,
    );
    reads.current++;
    return () => clearTimeout(timer);
  }, [store, playlists]);
  return playlists;
}
