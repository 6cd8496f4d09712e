import { MINUTE_MS } from '#core/days.ts';
import { isSameItem, type PlaylistItem } from '#core/titles.ts';
import {
  type CatalogueTitle,
  entryMatchesTitle,
  isSeriesEntry,
  isTmdbId,
  kindOfTitle,
  tmdbIdsConflict,
} from '#features/catalogue';
import type { Film, Series } from '#provider/catalogue/records.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { isCompleted, kindOfEntry, type WatchProgressItem } from '../services/watch_progress_item.ts';

/** The items of `WatchProgressStore`, newest first. */
type Items = readonly WatchProgressItem[];
export type EpisodeNumber = Pick<EpisodeItem, 'season' | 'episodeNum'>;

/** Every id under which the playlist has the title, its own first. */
export const versionIdsOf = (title: CatalogueTitle) =>
  isSeriesEntry(title)
    ? [title.seriesId, ...title.versions.map(({ seriesId }) => seriesId)]
    : [title.streamId, ...title.versions.map(({ streamId }) => streamId)];

/**
 * An entry belongs to a title by TMDB id, or by the id of any version unless that id
 * has gone to another title.
 */
export function isProgressOf(title: CatalogueTitle) {
  const ids = new Set(versionIdsOf(title));
  const kind = kindOfTitle(title);
  return (entry: WatchProgressItem) => {
    if (kindOfEntry(entry) !== kind || tmdbIdsConflict(entry.tmdbId, title.tmdbId)) return false;
    if (isTmdbId(entry.tmdbId) && entry.tmdbId === title.tmdbId) return true;
    const id = entry.elsewhere ? undefined : kind === 'series' ? entry.seriesId : entry.streamId;
    return id !== undefined && ids.has(id) && entryMatchesTitle(title, entry.title, entry.tmdbId);
  };
}

const isProgressIn = ({ elsewhere }: WatchProgressItem, version: PlaylistItem | undefined) =>
  elsewhere !== undefined && version !== undefined && isSameItem(elsewhere, version);

/**
 * The film's newest entry, whichever version it was saved for. `version` is one that
 * may lie in another playlist.
 */
export function findFilmProgress(items: Items, film: Film, version?: PlaylistItem) {
  const isOfFilm = isProgressOf(film);
  return items.find((entry) => isOfFilm(entry) || isProgressIn(entry, version)) ?? null;
}

/** The same for a film of which only the TMDB id is known. */
export const findProgressByTmdbId = (items: Items, tmdbId: number | null) =>
  (tmdbId && items.find((entry) => entry.mediaType === 'movie' && entry.tmdbId === tmdbId)) || null;

/** Null when there is nothing to continue: no entry, position 0, or watched to the end. */
export const resumable = (entry: WatchProgressItem | null) =>
  entry && entry.positionMs > 0 && !isCompleted(entry) ? entry : null;

const isEntryOfEpisode = (entry: WatchProgressItem, { season, episodeNum }: EpisodeNumber) =>
  entry.seasonNumber === season && entry.episodeNumber === episodeNum;

/**
 * The episode's newest entry, whichever version it was saved for. `playlistId` is that of the given episode.
 */
export function findEpisodeProgress(
  items: Items,
  series: Series,
  episode: EpisodeNumber & { id?: string },
  playlistId?: string,
) {
  const { id } = episode;
  const version = playlistId === undefined || id === undefined ? undefined : { playlistId, id };
  const isOfSeries = isProgressOf(series);
  const isThatEpisode = (entry: WatchProgressItem) =>
    entry.episodeNumber ? isEntryOfEpisode(entry, episode) : String(entry.streamId) === id;
  // The ids of series in M3U lists come from their names, which may be read better than when this was saved.
  const hasOwnId = (entry: WatchProgressItem) =>
    entry.mediaType === 'episode' &&
    !entry.elsewhere &&
    String(entry.streamId) === id &&
    !versionIdsOf(series).includes(entry.seriesId ?? series.seriesId) &&
    entryMatchesTitle(series, entry.title, entry.tmdbId);
  return (
    items.find(
      (entry) =>
        isProgressIn(entry, version) || (isThatEpisode(entry) && isOfSeries(entry)) || hasOwnId(entry),
    ) ?? null
  );
}

export const lastWatchedEpisode = (items: Items, series: Series) =>
  placeIn(items.filter(isProgressOf(series)));

/** What plays next of a series, and from where. Both times are 0 if nobody has begun it. */
export interface NextEpisode extends EpisodeNumber, Pick<WatchProgressItem, 'positionMs' | 'durationMs'> {}

/**
 * How a viewer goes on with a series: with the episode of their newest entry, or the one after
 * it if that was seen. Null to begin with the first, because nothing was watched or nothing
 * follows. `episodes` are in order.
 */
export function nextEpisode(
  items: Items,
  series: Series,
  episodes: readonly (EpisodeNumber & { readonly id: string })[],
): NextEpisode | null {
  const last = lastWatchedEpisode(items, series);
  if (!last) return null;
  const isLast = (episode: EpisodeNumber & { readonly id: string }) =>
    last.episodeNumber ? isEntryOfEpisode(last, episode) : String(last.streamId) === episode.id;
  const at = episodes.findIndex(isLast);
  if (!isCompleted(last)) {
    const episode = episodeNumberOf(last) ?? episodes[at];
    return episode ? { ...numberOf(episode), ...timesOf(last) } : null;
  }
  const next = at < 0 ? undefined : episodes.slice(at + 1).find((episode) => !isLast(episode));
  const begun = next && resumable(findEpisodeProgress(items, series, next));
  return next ? { ...numberOf(next), ...timesOf(begun) } : null;
}

const numberOf = ({ season, episodeNum }: EpisodeNumber) => ({ season, episodeNum });
const timesOf = (entry?: WatchProgressItem | null) => ({
  positionMs: entry?.positionMs ?? 0,
  durationMs: entry?.durationMs ?? 0,
});

/**
 * The entry of a series that says where its viewer is. Earlier episodes that they only
 * mark as seen do not count.
 */
const placeIn = (entries: Items) =>
  entries.reduceRight<WatchProgressItem | null>(
    (place, entry) => (place && isMarkedAsSeen(entry) && isBefore(entry, place) ? place : entry),
    null,
  );

/** Marks say whole minutes, at which no real video ends. */
const isMarkedAsSeen = ({ positionMs, durationMs }: WatchProgressItem) =>
  positionMs > 0 && positionMs === durationMs && durationMs % MINUTE_MS === 0;

function isBefore(one: WatchProgressItem, other: WatchProgressItem) {
  const [a, b] = [one, other].map(episodeNumberOf);
  return !!a && !!b && (a.season < b.season || (a.season === b.season && a.episodeNum < b.episodeNum));
}

export const episodeNumberOf = ({ seasonNumber, episodeNumber }: WatchProgressItem): EpisodeNumber | null =>
  seasonNumber === undefined || !episodeNumber ? null : { season: seasonNumber, episodeNum: episodeNumber };

/** Whether both entries are about the same film or episode, in whichever versions. */
export function isSameWatched(a: WatchProgressItem, b: WatchProgressItem) {
  if (a.mediaType !== b.mediaType) return false;
  if (isTmdbId(a.tmdbId) && a.tmdbId === b.tmdbId) {
    const number = a.mediaType === 'episode' && episodeNumberOf(a);
    if (a.mediaType === 'movie' || (number && isEntryOfEpisode(b, number))) return true;
  }
  if (a.elsewhere || b.elsewhere) return false;
  return a.streamId === b.streamId || (a.mediaType === 'movie' && hasSameName(a, b));
}

/** The versions of a title share the name that the playlist shows, which tells it from others. */
const hasSameName = (a: OfSeries, b: OfSeries) =>
  !tmdbIdsConflict(a.tmdbId, b.tmdbId) && a.title !== '' && a.title === b.title;

type OfSeries = Pick<WatchProgressItem, 'seriesId' | 'tmdbId' | 'title'>;

/** Whether both are about one series, whose versions have ids of their own. */
export const isSameSeries = (a: OfSeries, b: OfSeries) =>
  isTmdbId(a.tmdbId) && isTmdbId(b.tmdbId)
    ? a.tmdbId === b.tmdbId
    : (a.seriesId !== undefined && a.seriesId === b.seriesId) || hasSameName(a, b);

/** Whether "Continue watching" has one card for both: it shows a film once, and a series once. */
export const shareCard = (a: WatchProgressItem, b: WatchProgressItem) =>
  (a.mediaType === 'episode' && b.mediaType === 'episode' && isSameSeries(a, b)) || isSameWatched(a, b);

/**
 * Stays the same when another version or the next episode is played. Different for any
 * two that do not share a card.
 */
export const cardKeyOf = (item: WatchProgressItem) =>
  `${item.mediaType} ${item.tmdbId ? `tmdb ${item.tmdbId}` : (item.seriesId ?? item.streamId)}`;

/**
 * What "Continue watching" shows: the unfinished films, and the episode with which each series goes on. One
 * that was given up before later ones were seen does not come back.
 */
export function unfinishedTitles(items: Items) {
  const finishedElsewhere = items.filter((entry) => entry.elsewhere && isCompleted(entry));
  const titles: WatchProgressItem[] = [];
  const seenSince: WatchProgressItem[] = [];
  for (const item of items) {
    if (item.mediaType === 'episode' && isCompleted(item)) seenSince.push(item);
    const isListed = titles.some((newer) => shareCard(newer, item));
    if (item.elsewhere || isCompleted(item) || isListed) continue;
    if (seenSince.some((later) => isBefore(item, later) && isSameSeries(item, later))) continue;
    const isFinishedSince = finishedElsewhere.some(
      (entry) => entry.updatedAt > item.updatedAt && isSameWatched(entry, item),
    );
    if (!isFinishedSince) titles.push(item);
  }
  return titles;
}
