import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { isTmdbId, nameOfTitle, type SeriesProvider, type VodProvider } from '#features/catalogue';
import type { LiveQuality, NetworkCost } from '#features/player';
import type { PreferencesStore } from '#platform/platform.ts';
import type { SeriesItem, SeriesVariant, StreamVariant, VodMovie } from '#sources/catalogue/records.ts';
import { withoutBackups } from '../rules/title_facts.ts';

export interface VersionChoicesParts {
  preferences: PreferencesStore;
  films: Pick<VodProvider, 'movieByIdChecked'>;
  series: Pick<SeriesProvider, 'seriesByIdChecked'>;
  liveQuality: Pick<LiveQuality, 'loadLiveQualityMode' | 'saveLiveQualityMode'>;
  networkCost: Pick<NetworkCost, 'measure'>;
  /** Returns the profile id, else the user id; null while nobody is signed in. */
  scopeId: () => string | null;
}

const movieVersionKey = ({ tmdbId }: VodMovie) => (isTmdbId(tmdbId) ? `vod_version_tmdb_${tmdbId}` : null);
const seriesVersionKey = ({ tmdbId }: SeriesItem) =>
  isTmdbId(tmdbId) ? `series_version_tmdb_${tmdbId}` : null;
const movieQualityKey = ({ streamId }: VodMovie) => `vod_quality_movie_${streamId}`;
const seriesQualityKey = ({ seriesId }: SeriesItem) => `series_quality_series_${seriesId}`;

/** Decides which version of a title plays, and remembers the viewer's choices per profile. */
export class VersionChoices {
  constructor(private readonly parts: VersionChoicesParts) {}

  /**
   * Returns the saved version with its catalogue entry, which may be another copy of the film. An id that belongs to
   * another title, as it can in another playlist, does not count.
   */
  savedMovieVersion(movie: VodMovie) {
    const streamId = this.#readId(movieVersionKey(movie));
    const item =
      streamId && this.parts.films.movieByIdChecked(streamId, nameOfTitle(movie), movie.tmdbId).item;
    return item ? { movie: item, streamId } : null;
  }

  savedSeriesVersion(series: SeriesItem) {
    const seriesId = this.#readId(seriesVersionKey(series));
    const item = seriesId && this.parts.series.seriesByIdChecked(seriesId, series.name, series.tmdbId).item;
    return item ? { series: item, seriesId } : null;
  }

  /** For a choice made on a page. Without a TMDB id nothing is saved. */
  saveMovieVersion(movie: VodMovie, streamId: number) {
    this.#write(movieVersionKey(movie), streamId);
  }

  saveSeriesVersion(series: SeriesItem, seriesId: number) {
    this.#write(seriesVersionKey(series), seriesId);
  }

  /** For a choice made inside the player, which also ends the automatic quality. */
  rememberMovieQualityChoice(movie: VodMovie, streamId: number) {
    this.saveMovieVersion(movie, streamId);
    const version = movie.resolutions.find((each) => each.streamId === streamId);
    if (version) this.#pinQuality(movieQualityKey(movie), version.quality);
  }

  pinSeriesVersion(series: SeriesItem, seriesId: number) {
    this.saveSeriesVersion(series, seriesId);
    const version = series.resolutions.find((each) => each.seriesId === seriesId);
    if (version) this.#pinQuality(seriesQualityKey(series), version.quality);
  }

  /** The saved version, else the remembered quality, else the best one that the network can carry. */
  async pickMovieVersion(wanted: VodMovie) {
    const saved = this.savedMovieVersion(wanted);
    const movie = saved?.movie ?? wanted;
    if (saved && saved.streamId !== movie.streamId) return saved;
    const version = await this.#pick(
      movie.resolutions,
      movieQualityKey(movie),
      ({ rank }: StreamVariant) => rank,
    );
    return { movie, streamId: version?.streamId ?? movie.streamId };
  }

  async pickSeriesVariant(wanted: SeriesItem) {
    const saved = this.savedSeriesVersion(wanted);
    const series = saved?.series ?? wanted;
    if (saved && saved.seriesId !== series.seriesId) return saved;
    const version = await this.#pick(series.resolutions, seriesQualityKey(series), seriesRank);
    return { series, seriesId: version?.seriesId ?? series.seriesId };
  }

  async #pick<Version extends { quality: string; isBackup: boolean }>(
    versions: readonly Version[],
    qualityKey: string,
    rankOf: (version: Version) => number,
  ) {
    const { liveQuality, networkCost, preferences } = this.parts;
    const candidates = withoutBackups(versions);
    if (candidates.length < 2) return candidates[0];
    const key = liveQuality.loadLiveQualityMode() === 'auto' ? null : this.#scoped(qualityKey);
    const remembered = key && candidates.find(({ quality }) => quality === preferences.getText(key));
    if (remembered) return remembered;
    const score = await networkCost.measure();
    return candidates.find((version) => rankOf(version) <= score) ?? candidates.at(-1);
  }

  #pinQuality(key: string, quality: string) {
    const { liveQuality } = this.parts;
    if (liveQuality.loadLiveQualityMode() === 'auto') liveQuality.saveLiveQualityMode('manual');
    this.#write(key, quality);
  }

  #readId(name: string | null) {
    const key = this.#scoped(name);
    return (key && this.parts.preferences.getInteger(key)) || null;
  }

  #write(name: string | null, value: string | number) {
    const key = this.#scoped(name);
    // If the write fails, the viewer only has to choose again.
    if (key) void this.parts.preferences.set(key, value).catch(ignoreExpectedFailure);
  }

  #scoped(name: string | null) {
    const scopeId = this.parts.scopeId();
    return name && scopeId ? `${name}_${scopeId}` : null;
  }
}

/** Series versions have no rank of their own, so it is read from the label. */
function seriesRank({ quality }: SeriesVariant) {
  if (/4K|UHD/i.test(quality)) return 5;
  if (/FHD|1080|FULL/i.test(quality)) return 3;
  return /HD|720/i.test(quality) ? 2 : 1;
}
