import { useNotifier } from '#kit/use_notifier.ts';
import { useMonitoring } from '../../monitoring_services.ts';
import type { DetailedPlaylist } from '../../records/detailed_playlist.ts';
import type { PlaylistMonitor } from '../../stores/playlist_monitor.ts';

interface CatalogueList {
  activePlaylistId: string | null;
  items: readonly unknown[];
  isLoaded: boolean;
  isLoading: boolean;
  failure: unknown;
}

/** Prefers the backend's analysis, then the playlist's stored counts, then this device's catalogue. Null is unknown. */
export function useLibraryCounts(monitor: PlaylistMonitor, details: DetailedPlaylist) {
  const { liveTv, films, series } = useMonitoring();
  const catalogueCount = (list: CatalogueList) => {
    if (list.activePlaylistId !== details.id) return null;
    return list.items.length > 0 || (list.isLoaded && !list.isLoading && !list.failure)
      ? list.items.length
      : null;
  };
  const catalogue = {
    channels: useNotifier(liveTv, catalogueCount),
    movies: useNotifier(films, catalogueCount),
    series: useNotifier(series, catalogueCount),
  };
  const summary = useNotifier(monitor.analytics, (analytics) => analytics.value?.summary);
  if (summary?.total) return { ...summary.breakdown, total: summary.total };
  const { channelCount, movieCount, seriesCount } = details;
  const total = channelCount + movieCount + seriesCount;
  if (total > 0) return { channels: channelCount, movies: movieCount, series: seriesCount, total };
  const known = Object.values(catalogue).filter((count) => count !== null);
  return { ...catalogue, total: known.length === 3 ? known.reduce((sum, count) => sum + count) : null };
}
