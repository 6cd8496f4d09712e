import { createLog } from '#core/log.ts';
import { askForWholeDetail, type FilmDetail, isWholeDetail } from '#features/catalogue';
import {
  type EpisodeItem,
  type SeriesDetail,
  sortedSeasonNumbers,
  specialsNameOf,
} from '#provider/catalogue/series_detail.ts';
import type { EpisodeLaunch, FilmLaunch } from '../page/player_launch.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { indexOfEpisode } from './episode_cursor.ts';
import { qualityOfSize, seriesQuality } from './version_rules.ts';

const log = createLog('PlayerScreen');

/** Fills in the details that the launch could not wait for, and asks again for those that were lost. */
export class LateDetails implements PlayerPart {
  readonly #again = askForWholeDetail(() => this.load());
  #loading: Promise<void> | null = null;
  /** Resolves with the number of the series as it was launched. */
  #seriesId: Promise<number | null> = Promise.resolve(null);

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { launch, parts } = this.page;
    if (launch.kind !== 'film' && launch.kind !== 'episode') return;
    const versionId = this.#whenKnown('lateVodStreamId', launch.lateVodStreamId, (id) =>
      parts.versions.setLaunchedVersion(id),
    );
    if (launch.kind === 'episode') {
      const { seriesNumericId = null, seasonEpisodes } = launch;
      this.#seriesId = launch.lateVodStreamId ? versionId : Promise.resolve(seriesNumericId);
      this.#storeSeriesQuality(seriesNumericId, seasonEpisodes);
    }
    this.page.until(this.#again.watch());
    void this.load();
  }

  /** Resolves when everything that is missing has arrived or failed. */
  load() {
    this.#loading ??= this.#loadMissing().finally(() => {
      this.#loading = null;
    });
    return this.#loading;
  }

  async #loadMissing() {
    const { launch } = this.page;
    const isWhole = await (launch.kind === 'episode'
      ? this.#loadSeries(launch)
      : launch.kind !== 'film' || this.#loadFilm(launch));
    if (!isWhole) this.#again.failed();
  }

  async #loadFilm({ lateFilmDetail }: FilmLaunch) {
    const detail = await this.#whenKnown('lateFilmDetail', lateFilmDetail?.(), (film) =>
      this.#showFilm(film),
    );
    return !lateFilmDetail || (detail !== null && isWholeDetail(detail));
  }

  async #loadSeries(launch: EpisodeLaunch) {
    const { lateSeriesEpisodes, lateSeriesDetail } = launch;
    const season = this.page.view.episode ? undefined : lateSeriesEpisodes?.();
    const [episodes, detail] = await Promise.all([
      this.#whenKnown('lateSeriesEpisodes', season, (found) => this.#showSeason(launch, found)),
      this.#whenKnown('lateSeriesDetail', lateSeriesDetail?.(), (found) => this.#showSeries(found)),
    ]);
    if (episodes) this.#storeSeriesQuality(await this.#seriesId, episodes);
    const isLost = (season && !episodes) || (lateSeriesDetail && !detail);
    return !isLost && (!detail || isWholeDetail(detail));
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
    // The viewer may have picked another one since.
    if (view.episode) return parts.episodes.showSeason(episodes, indexOfEpisode(episodes, view.episode));
    const found =
      episodes.find(({ id }) => Number(id) === launch.targetEpisodeId) ??
      episodes.find(({ episodeNum }) => episodeNum === launch.targetEpisodeNumber);
    parts.episodes.showSeason(episodes, found ? episodes.indexOf(found) : 0);
    if (found) launch.onEpisodeChanged?.(found);
    this.page.tellEpisode();
  }

  #showSeries(detail: SeriesDetail) {
    this.#showDetail({ ...detail, posterUrl: detail.cover }, /,/);
    this.page.show({ specialsName: specialsNameOf(detail) });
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

  #storeSeriesQuality(seriesId: number | null, episodes: readonly EpisodeItem[] | undefined) {
    if (seriesId !== null && episodes) this.#storeQuality(`series:${seriesId}`, seriesQuality(episodes));
  }

  #storeQuality(key: string, label: string | null) {
    if (!label || this.page.isDisposed) return;
    this.page.services.measuredQualities.setMeasuredQuality(key, label, this.page.playlistId);
    this.page.parts.versions.updateOffer();
  }
}
