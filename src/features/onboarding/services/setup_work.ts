/*
 * Supplies the loader's jobs and the polling for title matching. The jobs pass no results to each
 * other: they read the shared stores afresh, so a later job sees what an earlier one has loaded.
 * Jobs that poll get a run, and they stop waiting once it is no longer current.
 */
import type { PendingRequest } from '#core/latest.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import type { AgendaServices } from '#features/agenda';
import type { CatalogueServices } from '#features/catalogue';
import type { HomeServices } from '#features/home';
import type { LibraryServices } from '#features/library';
import type { PlaylistMatchingService } from '#features/metadata';
import {
  isInValidation,
  type Playlist,
  type PlaylistServices,
  waitForTitles,
  waitForValidation,
} from '#features/playlists';
import type { LoaderWork } from '../stores/setup_loader.ts';

export interface SetupWorkParts
  extends Pick<PlaylistServices, 'playlists' | 'playlistService'>,
    Pick<CatalogueServices, 'liveTv' | 'films' | 'series'>,
    Pick<LibraryServices, 'favourites'>,
    Pick<AgendaServices, 'calendar'>,
    Pick<HomeServices, 'homeFeed'> {
  readonly playlistMatching: Pick<PlaylistMatchingService, 'getProgress'>;
}

/**
 * The pauses add up to 88.5 seconds at most: 500 ms once, then 44 times 2000 ms. Request time
 * comes on top.
 */
const MATCHING = { rounds: 45, firstPauseMs: 500, pauseMs: 2000 };
/** Long lists go on loading behind the next screen. */
const CATALOGUES_MS = 5000;

/**
 * The work of the loader's six steps. `picksSaved` resolves when the viewer's picks have reached the backend.
 */
export function setupWork(parts: SetupWorkParts, picksSaved: () => Promise<unknown>): LoaderWork[] {
  const { playlists, playlistService, homeFeed, liveTv, films, series } = parts;
  // Looked up at each call, because a reload can change the list and the statuses. Undefined
  // without playlists.
  const reference = () =>
    playlists.playlists.find(({ status }) => status === 'online') ?? playlists.playlists[0];

  // The first reload finds out which playlists are still in validation. The second fetches their
  // outcome, and is left out if none was pending or the run has ended.
  async function awaitPlaylistValidation(run: PendingRequest) {
    await playlists.loadPlaylists({ force: true });
    const pending = playlists.playlists.filter(isInValidation);
    for (const { id } of pending) await waitForValidation(playlistService, id, run);
    if (pending.length > 0 && run.isCurrent) await playlists.loadPlaylists({ force: true });
  }

  async function countTitles() {
    await playlists.loadPlaylists({ force: true });
    const { channelCount = 0, movieCount = 0, seriesCount = 0 } = reference() ?? {};
    return channelCount + movieCount + seriesCount;
  }

  // The order matters: favourites loaded before the picks have arrived would lack them.
  async function loadFavourites() {
    await picksSaved();
    await parts.favourites.loadAllFavourites();
  }

  async function prepareHome(run: PendingRequest) {
    const playlist = reference();
    if (!playlist) return;
    await homeFeed.warmUp();
    // Forced, because adding the playlist has loaded a feed that knows nothing of the picks.
    await homeFeed.loadFeed({ force: true });
    // A long list is read for minutes.
    if (homeFeed.isPartial) return;
    // A feed error skips only the wait for matching; the titles are awaited either way.
    if (!homeFeed.error) await awaitCatalogueMatching(parts.playlistMatching, playlist, run);
    await waitForTitles(countTitles, run);
  }

  async function primeCatalogues() {
    if (!playlists.activePlaylist) return;
    const loads = [
      ...[liveTv, films, series].map((store) => store.loadCategories()),
      liveTv.loadChannels(),
      films.loadItems(),
      series.loadItems(),
    ];
    await waitAtMost(CATALOGUES_MS, Promise.all(loads), undefined);
  }

  // The order must match LOADER_STEPS, whose entries are shown by the loader's step number.
  return [
    awaitPlaylistValidation,
    loadFavourites,
    prepareHome,
    () => parts.calendar.syncCalendar(),
    primeCatalogues,
    () => parts.calendar.setNeedsCalendarSync(true),
  ];
}

/**
 * An early "COMPLETED" may describe an older run. It is believed if that run covered every title of the
 * playlist, and otherwise only after "RUNNING" or after some rounds.
 */
export async function awaitCatalogueMatching(
  matching: SetupWorkParts['playlistMatching'],
  { id, channelCount, movieCount, seriesCount }: Playlist,
  run: PendingRequest,
) {
  // Without this, a playlist whose counts are all 0 would pass as whole, since 0 >= 0. Channels
  // count here but not in the total below, as only films and series are compared.
  const isCounted = channelCount + movieCount + seriesCount > 0;
  let hasRun = false;
  let total: number | undefined;
  for (let round = 0; round < MATCHING.rounds && run.isCurrent; round++) {
    await pause(round === 0 ? MATCHING.firstPauseMs : MATCHING.pauseMs);
    const progress = run.isCurrent && (await matching.getProgress(id));
    if (!progress) continue;
    const { status, totalItems } = progress;
    // A run seen earlier counts only while the total stays the same. After "RUNNING" with 300
    // items, "COMPLETED" with 300 is believed at once, but with 120 hasRun falls back to false.
    hasRun = status === 'RUNNING' || (hasRun && totalItems === total);
    total = totalItems;
    const isWhole = isCounted && totalItems >= movieCount + seriesCount;
    // Rounds start at 0, so any "COMPLETED" is accepted from the sixth round on, after 10.5
    // seconds of pauses.
    if (status === 'COMPLETED' && (hasRun || isWhole || round >= 5)) return;
    if (status === 'FAILED' || (status === 'NOT_STARTED' && round >= 3)) return;
  }
}
