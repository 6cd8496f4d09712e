import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import {
  BackendRefusal,
  checkGone,
  checkSuccess,
  readData,
  readMembers,
} from '#core/net/response_envelope.ts';
import { readRows, requireRows, rowOf } from '#core/read_values.ts';
import type { EpisodeNumber } from '#features/catalogue';
import { checkAccepted } from './check_accepted.ts';
import {
  type QueuedEpisode,
  readProgressItem,
  readUpcomingEpisode,
  type UpcomingEpisode,
  type WatchProgressItem,
  writeCard,
} from './watch_progress_item.ts';

type ProgressRow = Api.Unread<Api.Progress | Api.CaughtUp>;

/** What the backend added because an episode was finished. */
export interface SaveProgressResult {
  readonly nextEpisodeInserted: WatchProgressItem | null;
  readonly caughtUpInserted: UpcomingEpisode | null;
}

/** The backend has a newer position, or the history has been cleared since this one was reached. */
export const isOutdatedSave = (error: unknown) =>
  error instanceof BackendRefusal && error.reason === 'OUTDATED';

/** The backend's watch progress. Every operation rejects with a `Failure` unless it succeeded. */
export class WatchProgressService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'put' | 'delete'>) {}

  async getContinueWatchingItems(signal?: AbortSignal) {
    const answer = await this.http.get('/watch-progress', { signal, isAboutPlaylist: true });
    const { items, takesAges, isWhole } = readMembers(answer);
    return {
      takesAges: takesAges === true,
      isWhole: isWhole === true,
      items: requireRows(items, (row: ProgressRow) =>
        row.kind === 'caught_up' ? null : readProgressItem(row),
      ),
      caughtUp: readRows(items, (row: ProgressRow) =>
        row.kind === 'caught_up' ? readUpcomingEpisode(row) : null,
      ),
    };
  }

  /**
   * `takesAges` is what the backend has said of itself. The others may refuse members that they do not know, and with
   * them the whole save.
   */
  async saveProgress(
    item: WatchProgressItem,
    {
      playlistId,
      upcoming,
      takesAges,
    }: {
      readonly playlistId: string | null;
      readonly upcoming?: readonly QueuedEpisode[] | null | undefined;
      readonly takesAges: boolean;
    },
  ): Promise<SaveProgressResult> {
    const answer = await this.http.put('/watch-progress', {
      playlistId: playlistId ?? undefined,
      streamId: item.streamId,
      mediaType: item.mediaType,
      title: item.title,
      subtitle: item.subtitle,
      positionMs: item.positionMs,
      durationMs: item.durationMs,
      posterUrl: item.posterUrl,
      backdropUrl: item.backdropUrl,
      seriesId: item.seriesId,
      seasonNumber: item.seasonNumber,
      episodeNumber: item.episodeNumber,
      containerExtension: item.containerExtension,
      tmdbId: item.tmdbId,
      categoryId: item.categoryId,
      upcomingEpisodes: upcoming?.length ? upcoming : undefined,
      year: takesAges ? item.year : undefined,
      card: takesAges ? writeCard(item.card) : undefined,
      ageMs: takesAges ? Math.max(0, Date.now() - item.updatedAt) : undefined,
    });
    const data: Api.Unread<Api.SavedProgress> = rowOf(checkAccepted(answer));
    return {
      nextEpisodeInserted: readProgressItem(rowOf(data.nextEpisodeInserted)),
      caughtUpInserted: readUpcomingEpisode(rowOf(data.caughtUpInserted)),
    };
  }

  async getSeriesProgress(seriesId: number, tmdbId?: number | null) {
    const path = pathTo('/watch-progress/series/:series', { series: seriesId, tmdbId: tmdbId ?? null });
    return requireRows(readData(await this.http.get(path, { isAboutPlaylist: true })), readProgressItem);
  }

  async removeProgress(streamId: number, mediaType: WatchProgressItem['mediaType']) {
    const path = pathTo('/watch-progress/:stream/:type', { stream: streamId, type: mediaType });
    checkGone(await this.http.delete(path, undefined, { changesPlaylist: true }));
  }

  /** Takes a series off "Continue watching". `streamId` is that of its newest entry. */
  async closeCard(streamId: number, { season, episodeNum: episode }: EpisodeNumber) {
    const path = pathTo('/watch-progress/:stream/card', { stream: streamId });
    checkSuccess(await this.http.put(path, { season, episode }, { changesPlaylist: true }));
  }

  async removeCaughtUpTile(eventId: string) {
    checkGone(await this.http.delete(pathTo('/watch-progress/caught-up/:event', { event: eventId })));
  }

  async clearHistory() {
    checkSuccess(await this.http.delete('/watch-progress'));
  }
}
