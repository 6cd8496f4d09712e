import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useCatalogue } from '#features/catalogue';
import { useLauncher } from '#features/launcher';
import { titleOfUpcoming, type UpcomingEpisode, useLibrary } from '#features/library';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useHome } from '../../home_services.ts';
import { type ContinueWatchingTile, continueWatchingEntries } from './continue_watching_tiles.ts';

/** The continue-watching tiles and their actions, for both layouts. */
export function useContinueWatching() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { titleLinks } = useHome();
  const { series, catalogueMatcher } = useCatalogue();
  const { launcher } = useLauncher();
  const { watchProgress } = useLibrary();
  const unfinished = useNotifier(watchProgress, (progress) => progress.continueWatchingItems);
  const caughtUp = useNotifier(watchProgress, (progress) => progress.caughtUp);
  const launching = useNotifier(launcher, (l) => l.launching);

  function openUpcomingEpisode(episode: UpcomingEpisode) {
    const { seriesId, tmdbId } = episode;
    if (!tmdbId && !(seriesId && series.itemById(seriesId)))
      return showErrorToast(screen, t('explorerErrors.genericError'));
    const item = catalogueMatcher.itemOf(seriesId);
    void titleLinks.open('title', { ...titleOfUpcoming(episode), item, isOwn: true, sameKindOnly: true });
  }

  return {
    tiles: useMemo(() => continueWatchingEntries(unfinished, caughtUp), [unfinished, caughtUp]),
    /** While anything is being launched, the tiles ignore taps. */
    isLaunching: launching !== null,
    isResolving: (tile: ContinueWatchingTile) =>
      tile.kind === 'progress' &&
      launching?.kind === 'resume' &&
      launching.entry.streamId === tile.item.streamId &&
      launching.entry.mediaType === tile.item.mediaType,
    play: (tile: ContinueWatchingTile) =>
      tile.kind === 'progress'
        ? void launcher.playWatchItem(screen, tile.item)
        : openUpcomingEpisode(tile.item),
    openDetails: (tile: ContinueWatchingTile) =>
      tile.kind === 'progress'
        ? void launcher.openContinueWatchingDetail(screen, tile.item)
        : openUpcomingEpisode(tile.item),
    remove: (tile: ContinueWatchingTile) =>
      tile.kind === 'progress'
        ? watchProgress.removeCard(tile.item)
        : watchProgress.removeCaughtUpTile(tile.item.eventId),
  };
}
