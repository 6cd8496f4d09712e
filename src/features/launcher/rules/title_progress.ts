import { numericId } from '#core/titles.ts';
import {
  type CatalogueTitle,
  entryMatchesTitle,
  isSeriesItem,
  isTmdbId,
  tmdbIdsConflict,
} from '#features/catalogue';
import { isCompleted, progressFraction, type QueuedEpisode, type WatchProgressItem } from '#features/library';
import type { SeriesItem, VodMovie } from '#sources/catalogue/records.ts';
import { type SeriesDetail, sortedSeasonNumbers } from '#sources/catalogue/series_detail.ts';
import type { EpisodeNumber } from '../launch_request.ts';
import { versionIdsOf } from './title_facts.ts';

const QUEUE_FROM_FRACTION = 0.85;
const MOST_QUEUED = 60;

/** The items of `WatchProgressProvider`, newest first. */
type Items = readonly WatchProgressItem[];
type Episodes = Pick<SeriesDetail, 'episodesBySeason'>;

/** An entry belongs to a title by TMDB id, or by the id of any version unless that id has gone to another title. */
export function isProgressOf(title: CatalogueTitle) {
  const ids = new Set(versionIdsOf(title));
  const isSeries = isSeriesItem(title);
  return (entry: WatchProgressItem) => {
    if ((entry.mediaType === 'episode') !== isSeries || tmdbIdsConflict(entry.tmdbId, title.tmdbId))
      return false;
    if (isTmdbId(entry.tmdbId) && entry.tmdbId === title.tmdbId) return true;
    const id = isSeries ? entry.seriesId : entry.streamId;
    return id !== undefined && ids.has(id) && entryMatchesTitle(title, entry.title, entry.tmdbId);
  };
}

/** The film's newest entry, whichever version it was saved for. */
export const findMovieProgress = (items: Items, movie: VodMovie) => items.find(isProgressOf(movie)) ?? null;

/** Null when there is nothing to continue: no entry, position 0, or watched to the end. */
export const resumable = (entry: WatchProgressItem | null) =>
  entry && entry.positionMs > 0 && !isCompleted(entry) ? entry : null;

export const isEntryOfEpisode = (entry: WatchProgressItem, { season, episodeNum }: EpisodeNumber) =>
  entry.seasonNumber === season && entry.episodeNumber === episodeNum;

/** The episode's newest entry, whichever version it was saved for. */
export function findEpisodeProgress(
  items: Items,
  series: SeriesItem,
  episode: EpisodeNumber & { id?: string },
) {
  const isOfSeries = isProgressOf(series);
  const isThatEpisode = (entry: WatchProgressItem) =>
    entry.episodeNumber ? isEntryOfEpisode(entry, episode) : String(entry.streamId) === episode.id;
  return items.find((entry) => isThatEpisode(entry) && isOfSeries(entry)) ?? null;
}

export const lastWatchedEpisode = (items: Items, series: SeriesItem) =>
  items.find(isProgressOf(series)) ?? null;

/** The newest unfinished episode. After a finished one, the backend adds an entry for the next. */
export const resumeEpisode = (items: Items, series: SeriesItem) =>
  items.filter(isProgressOf(series)).find((entry) => !isCompleted(entry)) ?? null;

export const seasonsWithEpisodes = (detail: Episodes) =>
  sortedSeasonNumbers(detail).filter((season) => detail.episodesBySeason.get(season)!.length > 0);

/** Specials, which are season 0, come first only when there is nothing else. */
function firstSeason(detail: Episodes) {
  const seasons = seasonsWithEpisodes(detail);
  return seasons.find((season) => season > 0) ?? seasons[0] ?? null;
}

/** The season that a page opens on: that of the last watched episode, or the next after a season's finale. */
export function initialSeason(detail: Episodes, last: WatchProgressItem | null) {
  const season = last?.seasonNumber;
  const episodes = season === undefined ? undefined : detail.episodesBySeason.get(season);
  if (!last || season === undefined || !episodes) return firstSeason(detail);
  const isFinale = episodes.every(({ episodeNum }) => episodeNum <= (last.episodeNumber ?? 0));
  return (
    (isFinale && isCompleted(last) && seasonsWithEpisodes(detail).find((next) => next > season)) || season
  );
}

export const episodeByNumber = (detail: Episodes | null | undefined, { season, episodeNum }: EpisodeNumber) =>
  detail?.episodesBySeason.get(season)?.find((episode) => episode.episodeNum === episodeNum) ?? null;

export const episodeNumberOf = ({ seasonNumber, episodeNumber }: WatchProgressItem): EpisodeNumber | null =>
  seasonNumber === undefined || !episodeNumber ? null : { season: seasonNumber, episodeNum: episodeNumber };

export const firstEpisode = (detail: Episodes) =>
  detail.episodesBySeason.get(firstSeason(detail) ?? 0)?.[0] ?? null;

/** The episode that a page's main button starts. */
export function playButtonEpisode(items: Items, series: SeriesItem, detail: Episodes) {
  const entry = resumeEpisode(items, series);
  const number = entry && episodeNumberOf(entry);
  return (number && episodeByNumber(detail, number)) ?? firstEpisode(detail);
}

/** Near the end of an episode, returns it and those that follow, so that the backend can queue the next one. */
export function upcomingEpisodesFrom(
  detail: Episodes | null | undefined,
  current: EpisodeNumber,
  position: Pick<WatchProgressItem, 'positionMs' | 'durationMs'>,
): QueuedEpisode[] | null {
  if (!detail || progressFraction(position) < QUEUE_FROM_FRACTION) return null;
  const all = [...detail.episodesBySeason.values()]
    .flat()
    .sort((a, b) => a.season - b.season || a.episodeNum - b.episodeNum);
  const from = all.findIndex(
    ({ season, episodeNum }) => season === current.season && episodeNum === current.episodeNum,
  );
  if (from < 0) return null;
  return all.slice(from, from + MOST_QUEUED).flatMap((episode) => {
    const id = numericId(episode);
    const { season, episodeNum, containerExtension: ext, duration } = episode;
    return id === null ? [] : [{ id, season, episode: episodeNum, ext, duration: duration || undefined }];
  });
}
