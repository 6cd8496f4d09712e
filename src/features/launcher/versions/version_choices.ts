import { ChangeNotifier } from '#core/change_notifier.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { numericId } from '#core/titles.ts';
import {
  type CatalogueTitle,
  entryMatchesTitle,
  type FilmStore,
  idOfTitle,
  isOpenedVersion,
  isSeriesEntry,
  isTmdbId,
  nameOfTitle,
  type SeriesStore,
  withTmdbId,
} from '#features/catalogue';
import { type DownloadStore, type OfflinePlaybackTarget, wantedFilm } from '#features/downloads';
import type { LiveQuality, NetworkCost } from '#features/player';
import type { Preferences } from '#platform/platform.ts';
import type { Film, Series, SeriesVersion } from '#provider/catalogue/records.ts';
import {
  FOREIGN_SUBTITLES,
  type ListedVersion,
  languageRank,
  OTHER_LANGUAGE,
  UNKNOWN_LANGUAGE,
  versionLanguages,
} from '#text/language_rank.ts';

export interface VersionChoicesParts {
  preferences: Preferences;
  films: Pick<FilmStore, 'byId' | 'versionsOf' | 'offered' | 'offersVersion'>;
  series: Pick<SeriesStore, 'byId' | 'versionsOf' | 'offered' | 'offersVersion'>;
  downloads: Pick<DownloadStore, 'findDownloadEntry'>;
  liveQuality: Pick<LiveQuality, 'loadLiveQualityMode' | 'saveLiveQualityMode'>;
  networkCost: Pick<NetworkCost, 'measure'>;
  /** The TMDB id that has been found for an entry whose playlist names none. */
  foundTmdbId: (title: CatalogueTitle) => number | null;
  uiLanguage: () => string;
  /** Returns the profile id, else the user id; null while nobody is signed in. */
  scopeId: () => string | null;
}

export interface VersionChoice<Title extends CatalogueTitle = CatalogueTitle> {
  /** The entry that lists the version. It may be another copy of the title. */
  readonly title: Title;
  /** The stream id, or the series id. */
  readonly id: number;
  /** The viewer chose it or its category, it is on the device, or it is the best in that respect. */
  readonly reason: 'viewer' | 'category' | 'download' | 'quality' | 'language' | 'network';
}

/** Such a version streams even if another one has been downloaded. */
export const isViewersChoice = ({ reason }: Pick<VersionChoice, 'reason'>) =>
  reason === 'viewer' || reason === 'category';

/** Whether the version is known to have the viewer's language, as several at once nearly always do. */
const isSpoken = (version: ListedVersion, uiLanguage: string) =>
  languageRank(version, uiLanguage) < UNKNOWN_LANGUAGE || versionLanguages(version).includes('multi');

/**
 * Decides which version of a title plays, and remembers the viewer's choices per profile. The page of a title
 * marks what the launcher would play, so listeners are notified whenever the decision may have changed.
 */
export class VersionChoices extends ChangeNotifier {
  /** The highest quality rank that the network carried when it was last measured. */
  #networkRank = Number.POSITIVE_INFINITY;

  constructor(private readonly parts: VersionChoicesParts) {
    super();
  }

  savedFilmVersion(film: Film) {
    return this.#saved(film, this.parts.films);
  }
  savedSeriesVersion(series: Series) {
    return this.#saved(series, this.parts.series);
  }

  /** For a choice made on a page. Without a TMDB id nothing is saved. */
  saveFilmVersion(film: Film, streamId: number) {
    this.#write(this.#versionKey(film), streamId);
  }
  saveSeriesVersion(series: Series, seriesId: number) {
    this.#write(this.#versionKey(series), seriesId);
  }

  /** For a choice made inside the player, which also ends the automatic quality. */
  rememberFilmQualityChoice(film: Film, streamId: number) {
    this.#pinQuality(film, streamId);
    this.saveFilmVersion(film, streamId);
  }
  pinSeriesVersion(series: Series, seriesId: number) {
    this.#pinQuality(series, seriesId);
    this.saveSeriesVersion(series, seriesId);
  }

  /** What plays according to the last measurement of the network. */
  filmVersion(film: Film): VersionChoice<Film> {
    const downloaded = downloadedVersion(this.parts.downloads, film);
    const offered = this.parts.films.offered(film);
    const choice = this.savedFilmVersion(film) ?? this.#best(offered);
    return isViewersChoice(choice) || downloaded === null
      ? choice
      : { title: offered, id: downloaded, reason: 'download' };
  }
  /** Episodes are downloaded one by one, so downloads say nothing about the version of a series. */
  seriesVersion(series: Series): VersionChoice<Series> {
    return this.savedSeriesVersion(series) ?? this.#best(this.parts.series.offered(series));
  }

  /** The same after a measurement, unless the network makes no difference. */
  async pickFilmVersion(film: Film) {
    return this.#afterMeasuring(() => this.filmVersion(film));
  }
  async pickSeriesVersion(series: Series) {
    return this.#afterMeasuring(() => this.seriesVersion(series));
  }

  async #afterMeasuring<Choice extends VersionChoice>(decide: () => Choice) {
    const choice = decide();
    const isCertain = ['viewer', 'download', 'quality'].includes(choice.reason);
    if (isCertain || playable(choice.title).length < 2) return choice;
    const rank = await this.parts.networkCost.measure();
    if (rank !== this.#networkRank) {
      this.#networkRank = rank;
      this.notifyListeners();
    }
    return decide();
  }

  /**
   * A saved id that belongs to another title, as it can in another playlist, does not count, and neither does
   * a version whose category has been hidden since.
   */
  #saved<Title extends CatalogueTitle>(
    title: Title,
    titles: {
      byId(id: number): Title | null;
      offered(title: Title): Title;
      offersVersion(id: number): boolean;
    },
  ): VersionChoice<Title> | null {
    const key = this.#scoped(this.#versionKey(title));
    const id = key && this.parts.preferences.getInteger(key);
    const listed = id ? titles.byId(id) : null;
    return id &&
      listed &&
      entryMatchesTitle(this.#identified(listed), nameOfTitle(title), this.#identified(title).tmdbId) &&
      titles.offersVersion(id)
      ? { title: titles.offered(listed), id, reason: 'viewer' }
      : null;
  }

  /**
   * The remembered quality, else the best version that the network can carry, in a
   * language that suits the viewer.
   */
  #best<Title extends CatalogueTitle>(title: Title): VersionChoice<Title> {
    const { liveQuality, preferences, uiLanguage } = this.parts;
    const { films, series } = this.parts;
    const listed = isSeriesEntry(title) ? series.versionsOf(title) : films.versionsOf(title);
    const whole = playable(title);
    const opened = whole.filter((version) => isOpenedVersion(title, version));
    const isOpened = opened.length > 0 && opened.length < whole.length;
    const all = isOpened ? opened : whole;
    const spoken = all.filter(({ at }) => listed[at] && isSpoken(listed[at], uiLanguage()));
    const rankedBelow = (rank: number) =>
      all.filter(({ at }) => !listed[at] || languageRank(listed[at], uiLanguage()) < rank);
    const versions =
      [spoken, rankedBelow(FOREIGN_SUBTITLES), rankedBelow(OTHER_LANGUAGE)].find(
        ({ length }) => length > 0,
      ) ?? all;
    const key = liveQuality.loadLiveQualityMode() === 'auto' ? null : this.#scoped(qualityKey(title));
    const quality = key && preferences.getText(key);
    const remembered = quality && [...versions, ...all].find((version) => version.quality === quality);
    if (remembered) return { title, id: remembered.id, reason: isOpened ? 'category' : 'quality' };
    const best = versions.find(({ rank }) => rank <= this.#networkRank) ?? versions.at(-1);
    const reason = versions.length < all.length ? 'language' : 'network';
    return { title, id: best?.id ?? idOfTitle(title), reason: isOpened ? 'category' : reason };
  }

  #pinQuality(title: CatalogueTitle, id: number) {
    const { liveQuality } = this.parts;
    const version = versionsOf(title).find((each) => each.id === id);
    if (!version) return;
    if (liveQuality.loadLiveQualityMode() === 'auto') liveQuality.saveLiveQualityMode('manual');
    this.#write(qualityKey(title), version.quality);
  }

  #write(name: string | null, value: string | number) {
    const key = this.#scoped(name);
    if (!key) return;
    // If the write fails, the viewer only has to choose again.
    void this.parts.preferences.set(key, value).catch(ignoreExpectedFailure);
    this.notifyListeners();
  }

  #identified<Title extends CatalogueTitle>(title: Title) {
    return withTmdbId(title, this.parts.foundTmdbId(title));
  }

  #versionKey(title: CatalogueTitle) {
    const { tmdbId } = this.#identified(title);
    return isTmdbId(tmdbId) ? `${isSeriesEntry(title) ? 'series' : 'vod'}_version_tmdb_${tmdbId}` : null;
  }

  #scoped(name: string | null) {
    const scopeId = this.parts.scopeId();
    return name && scopeId ? `${name}_${scopeId}` : null;
  }
}

const qualityKey = (title: CatalogueTitle) =>
  `${isSeriesEntry(title) ? 'series_quality_series' : 'vod_quality_movie'}_${idOfTitle(title)}`;

/** Films and series name their versions differently. */
const versionsOf = (title: CatalogueTitle) =>
  isSeriesEntry(title)
    ? title.versions.map((version, at) => ({
        ...version,
        at,
        id: version.seriesId,
        rank: seriesRank(version),
      }))
    : title.versions.map((version, at) => ({ ...version, at, id: version.streamId }));

const playable = (title: CatalogueTitle) => versionsOf(title).filter(({ isBackup }) => !isBackup);

/** Series versions have no rank of their own, so it is read from the label. */
function seriesRank({ quality }: SeriesVersion) {
  if (/4K|UHD/i.test(quality)) return 5;
  if (/FHD|1080|FULL/i.test(quality)) return 3;
  return /HD|720/i.test(quality) ? 2 : 1;
}

function downloadedVersion(downloads: VersionChoicesParts['downloads'], film: Film) {
  const entry = downloads.findDownloadEntry(wantedFilm(film));
  return entry?.status === 'completed' ? versionInDownload(film, entry) : null;
}

/**
 * The version that was fetched. Earlier downloads say only its quality, and after a renumbering nothing else
 * is left, so that the film's own id stands for an unknown one.
 */
export function versionInDownload(
  { streamId: ownId, versions }: Film,
  {
    stream,
    contentId,
    qualityLabel,
  }: Pick<OfflinePlaybackTarget['entry'], 'stream' | 'contentId' | 'qualityLabel'>,
) {
  const fetchedId = stream && numericId(stream.item);
  const fetched = versions.find(({ streamId }) => streamId === fetchedId);
  const filedUnder = versions.find(({ streamId }) => streamId === contentId);
  const hasLabel = ({ quality }: { quality: string }) => quality === qualityLabel;
  if (fetched) return fetched.streamId;
  if (filedUnder && (!qualityLabel || hasLabel(filedUnder))) return contentId;
  return versions.find(hasLabel)?.streamId ?? filedUnder?.streamId ?? ownId;
}
