import { createLog } from '#core/log.ts';
import type { FilmDetail } from '#features/catalogue';
import {
  type EpisodeItem,
  type SeriesDetail,
  sortedSeasonNumbers,
} from '#provider/catalogue/series_detail.ts';
import type { EpisodeLaunch } from '../page/player_launch.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { indexOfEpisode } from './episode_cursor.ts';
import { qualityOfSize, seriesQuality } from './version_rules.ts';

const log = createLog('PlayerScreen');

/** Fills in the details that were still loading when playback was launched. */
export class LateDetails implements PlayerPart {
  /** Resolves when the launch's late episode lists have arrived or failed. */
  episodeLists: Promise<unknown> = Promise.resolve();

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { launch, parts } = this.page;
    if (launch.kind !== 'film' && launch.kind !== 'episode') return;
    const streamId = this.#whenKnown('lateVodStreamId', launch.lateVodStreamId, (id) =>
      parts.versions.setLaunchedVersion(id),
    );
    if (launch.kind === 'film')
      return void this.#whenKnown('lateFilmDetail', launch.lateFilmDetail, (film) => this.#showFilm(film));

    this.#storeSeriesQuality(launch.seriesNumericId, launch.seasonEpisodes);
    const season = this.#whenKnown('lateSeriesEpisodes', launch.lateSeriesEpisodes, (episodes) =>
      this.#showSeason(launch, episodes),
    );
    const series = this.#whenKnown('lateSeriesDetail', launch.lateSeriesDetail, (detail) =>
      this.#showSeries(detail),
    );
    this.episodeLists = Promise.all([season, series]);
    void Promise.all([streamId, season]).then(([id, episodes]) =>
      this.#storeSeriesQuality(launch.lateVodStreamId === undefined ? launch.seriesNumericId : id, episodes),
    );
  }

  async #whenKnown<Value>(
    name: string,
    late: Promise<Value | null> | undefined,
    use: (value: Value) => void,
  ) {
    const value = (await late?.catch((error) => void log(`${name} failed:`, error))) ?? null;
    if (value !== null && !this.page.isDisposed) use(value);
    return value;
  }

  #showSeason(launch: EpisodeLaunch, episodes: readonly EpisodeItem[]) {
    const { view, parts } = this.page;
    // With a list at launch the playing episode is known already, and the viewer may have moved on since.
    if (view.episode) return parts.episodes.showSeason(episodes, indexOfEpisode(episodes, view.episode));
    const found =
      episodes.find(({ id }) => Number(id) === launch.targetEpisodeId) ??
      episodes.find(({ episodeNum }) => episodeNum === launch.targetEpisodeNumber);
    parts.episodes.showSeason(episodes, found ? episodes.indexOf(found) : 0);
    if (found) launch.onEpisodeChanged?.(found);
    parts.delays.restore();
  }

  #showSeries(detail: SeriesDetail) {
    this.#showDetail({ ...detail, posterUrl: detail.cover }, /,/);
    const episodes = sortedSeasonNumbers(detail).flatMap((season) => detail.episodesBySeason.get(season)!);
    if (episodes.length > 0) this.page.parts.episodes.setAllEpisodes(episodes);
  }

  #showFilm(detail: FilmDetail) {
    this.#storeQuality(`movie:${detail.streamId}`, qualityOfSize(detail));
    this.#showDetail(detail, /[,/]/);
  }

  #showDetail(
    detail: Pick<FilmDetail, 'posterUrl' | 'backdropUrl' | 'plot' | 'genre' | 'xray' | 'tmdbCast'>,
    genreSeparator: RegExp,
  ) {
    const { view } = this.page;
    const genres = (detail.genre ?? '').split(genreSeparator).flatMap((genre) => genre.trim() || []);
    this.page.show({
      posterUrl: detail.posterUrl || view.posterUrl,
      backdropUrl: detail.backdropUrl || view.backdropUrl,
      plot: (!view.episode && detail.plot?.trim()) || view.plot,
      genres: genres.length > 0 ? genres : view.genres,
      xrayData: detail.xray ?? view.xrayData,
      cast: detail.tmdbCast ?? view.cast,
    });
  }

  #storeSeriesQuality(
    seriesId: number | null | undefined,
    episodes: readonly EpisodeItem[] | null | undefined,
  ) {
    if (typeof seriesId === 'number' && episodes)
      this.#storeQuality(`series:${seriesId}`, seriesQuality(episodes));
  }

  #storeQuality(key: string, label: string | null) {
    if (!label || this.page.isDisposed) return;
    this.page.services.measuredQualities.setMeasuredQuality(key, label, this.page.playlistId);
    this.page.parts.versions.updateOffer();
  }
}
