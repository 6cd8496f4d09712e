import type { DetailedPlaylist } from '../../records/detailed_playlist.ts';
import type { PlaylistMonitor } from '../../stores/playlist_monitor.ts';

/** Blocks are rendered only once the details have loaded. They read everything else from the monitor. */
export interface BlockProps {
  monitor: PlaylistMonitor;
  details: DetailedPlaylist;
}
