import type { i18n } from 'i18next';
import { openPlayer, type PlayerLaunch } from '#features/player';
import type { KitServices } from '#kit/kit_services.ts';
import { enableEdgeToEdge } from '#kit/navigation/system_ui.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import type { DownloadServices } from './download_services.ts';
import type { OfflinePlaybackTarget } from './services/download_entry.ts';

/** Everything the player needs to play a downloaded file from where it stopped, and to save the position. */
export function offlineLaunch({ downloads }: DownloadServices, { filePath, entry }: OfflinePlaybackTarget) {
  const { metadata = {}, lastPositionSeconds, seasonNumber, episodeNumber } = entry;
  const episode =
    seasonNumber !== undefined && episodeNumber !== undefined
      ? { season: seasonNumber, episodeNum: episodeNumber }
      : undefined;
  return {
    kind: 'offline',
    streamUrl: filePath,
    playlistId: entry.playlistId || undefined,
    title: entry.title,
    tmdbId: entry.tmdbId,
    posterUrl: entry.posterUrl,
    backdropUrl: entry.backdropUrl,
    containerExtension: entry.containerExtension,
    movieId: entry.kind === 'movie' ? entry.contentId : undefined,
    seriesId: entry.seriesId?.toString(),
    episode,
    plot: metadata.overview,
    rating: metadata.rating,
    genres: metadata.genres,
    cast: metadata.cast,
    xrayData: metadata.xray,
    startPositionMs: lastPositionSeconds === null ? undefined : lastPositionSeconds * 1000,
    onProgress: (positionMs: number, durationMs: number) =>
      void downloads.saveOfflinePosition(entry.id, positionMs / 1000, durationMs / 1000),
  } as const satisfies PlayerLaunch;
}

/** Plays a download from any playlist, without any request to the backend or the provider. */
export async function playDownload(services: DownloadServices & KitServices, t: i18n['t'], entryId: string) {
  const { downloads } = services;
  const target = await downloads.offlineTargetOf(downloads.entry(entryId));
  if (!target) return showErrorToast(services, t('downloads.fileMissing'));
  await openPlayer(services, offlineLaunch(services, target));
  enableEdgeToEdge();
}
