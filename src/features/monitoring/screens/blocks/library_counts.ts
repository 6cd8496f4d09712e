/*
 * Finds the best available size of the library: titles counted on the device first, then the
 * summary of the backend, then the counts in the playlist details.
 */
import { useNotifier } from '#kit/use_notifier.ts';
import { useMonitoring } from '../../monitoring_services.ts';
import type { DetailedPlaylist } from '../../records/detailed_playlist.ts';
import type { LibraryKind } from '../../records/library_analytics.ts';
import type { PlaylistMonitor } from '../../stores/playlist_monitor.ts';

export interface LibraryCounts extends Readonly<Record<LibraryKind, number>> {
  readonly total: number;
  /** True when only the backend has counted them. A title can have several streams. */
  readonly areStreams: boolean;
}

/** Null while nobody has counted them. */
export function useLibraryCounts(monitor: PlaylistMonitor, details: DetailedPlaylist): LibraryCounts | null {
  const { liveTv, films, series, countTitles } = useMonitoring();
  // The results of these three calls are dropped on purpose. They subscribe the component, so that
  // `countTitles` runs again when a list changes.
  useNotifier(liveTv, ({ channels }) => channels);
  useNotifier(films, ({ items }) => items);
  useNotifier(series, ({ items }) => items);
  const summary = useNotifier(monitor.analytics, (analytics) => analytics.value?.summary);
  const titles = countTitles(details.id);
  if (!titles && summary?.total) return { ...summary.breakdown, total: summary.total, areStreams: true };
  const { channelCount, movieCount, seriesCount } = titles ?? details;
  const total = channelCount + movieCount + seriesCount;
  // A zero from the details may just mean that nothing was counted, but a zero from `countTitles`
  // is a real result and is kept.
  if (total === 0 && !titles) return null;
  return { channels: channelCount, movies: movieCount, series: seriesCount, total, areStreams: !titles };
}
