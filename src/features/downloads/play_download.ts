import type { i18n } from 'i18next';
import { type LibraryServices, resumable, trackChoiceKeys, type WatchProgressItem } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import { openPlayer, type PlayerLaunch } from '#features/player';
import type { PlaylistStore } from '#features/playlists';
import type { KitServices } from '#kit/kit_services.ts';
import { enableEdgeToEdge } from '#kit/navigation/system_ui.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import type { DownloadServices } from './download_services.ts';
import {
  episodeOf,
  episodeTextOf,
  isDownloadOf,
  playedDownload,
  titleOfDownload,
  wantedProgress,
} from './rules/wanted_download.ts';
import type { DownloadEntry, OfflinePlaybackTarget } from './services/download_entry.ts';

type StartParts = DownloadServices & Pick<LibraryServices, 'watchProgress'>;

/**
 * Where a download begins: at the saved place, which the viewer may have cleared. Only while the progress of its playlist
 * is not here, as after weeks without a network, does the download's own place count.
 */
function startOf(
  { downloads, watchProgress }: StartParts,
  entry: DownloadEntry,
  saved: WatchProgressItem | null,
) {
  if (saved) return resumable(saved)?.positionMs ?? 0;
  const isKnown = watchProgress.loaded && downloads.isOfActivePlaylist(entry);
  return isKnown ? 0 : 1000 * (entry.lastPositionSeconds ?? 0);
}

/**
 * Everything the player needs to play a downloaded file from where it stopped, and to save the position. `saved` is the
 * viewer's progress in the film or episode.
 */
export function offlineLaunch(
  services: StartParts,
  { filePath, entry }: OfflinePlaybackTarget,
  saved: WatchProgressItem | null,
) {
  const { metadata = {} } = entry;
  return {
    kind: 'offline',
    streamUrl: filePath,
    playlistId: entry.playlistId || undefined,
    title: entry.title,
    tmdbId: entry.tmdbId,
    posterUrl: entry.posterUrl,
    backdropUrl: entry.backdropUrl,
    containerExtension: entry.containerExtension,
    filmId: entry.kind === 'movie' ? entry.contentId : undefined,
    seriesId: entry.seriesId?.toString(),
    episode: episodeOf(entry) ?? undefined,
    plot: metadata.overview,
    rating: metadata.rating,
    genres: metadata.genres,
    cast: metadata.cast,
    xrayData: metadata.xray,
    startPositionMs: startOf(services, entry, saved),
    onProgress: (positionMs: number, durationMs: number) =>
      void services.downloads.saveOfflinePosition(entry.id, positionMs / 1000, durationMs / 1000),
  } as const satisfies PlayerLaunch;
}

/**
 * Plays a download from any playlist, without any request to the backend or the provider. How far the viewer
 * gets also counts on the title's page.
 */
export async function playDownload(services: PlayServices, t: i18n['t'], entryId: string) {
  const { downloads, watchProgress, playlists, shownTitles } = services;
  const target = await downloads.offlineTargetOf(downloads.entry(entryId));
  if (!target) return showErrorToast(services, t('downloads.fileMissing'));
  const { entry } = target;
  const playlistId = playlists.activePlaylist?.id ?? '';
  const { viewer } = watchProgress;
  const saved = watchProgress.items.find(
    (item) =>
      (item.elsewhere?.playlistId ?? playlistId) === entry.playlistId &&
      isDownloadOf(entry, wantedProgress(item)),
  );
  const launch = offlineLaunch(services, target, saved ?? null);
  const played = playedDownload(entry);
  // The title keeps its one entry, whichever version that was saved for.
  const position = saved
    ? {
        ...played,
        item: saved.elsewhere ?? { playlistId, id: `${saved.streamId}` },
        seriesId: saved.seriesId,
      }
    : played;
  await openPlayer(services, {
    ...launch,
    title: shownTitles.of(titleOfDownload(entry)).name + episodeTextOf(entry),
    trackChoiceKeys: trackChoiceKeys(played, saved ? [saved] : []),
    onProgress(positionMs, durationMs) {
      launch.onProgress(positionMs, durationMs);
      void watchProgress.saveProgress({ ...position, positionMs, durationMs }, viewer);
    },
  });
  enableEdgeToEdge();
}

type PlayServices = StartParts &
  KitServices &
  Pick<MetadataServices, 'shownTitles'> & { readonly playlists: Pick<PlaylistStore, 'activePlaylist'> };
