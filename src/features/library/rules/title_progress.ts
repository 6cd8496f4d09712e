import { isSameItem, type PlaylistItem } from '#core/titles.ts';
import {
  type CatalogueTitle,
  type EpisodeNumber,
  entryMatchesTitle,
  isTmdbId,
  tmdbIdsConflict,
} from '#features/catalogue';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { areOneTitle } from '#text/same_title.ts';
import { ownMarkOf, readTitleName } from '#text/title_names.ts';
import { readTitlePart } from '#text/title_parts.ts';
import { kindOfEntry, type WatchProgressItem } from '../services/watch_progress_item.ts';
import { episodeNumberOf } from './next_episode.ts';

/** The items of `WatchProgressStore`, newest first. */
type Items = readonly WatchProgressItem[];

/** Every id under which the playlist has the title, its own first. */
export const versionIdsOf = (title: CatalogueTitle) => [title.id, ...title.versions.map(({ id }) => id)];

/**
 * An entry belongs to a title by TMDB id, or by the id of any version unless that id
 * has gone to another title.
 */
export function isProgressOf(title: CatalogueTitle) {
  const ids = new Set(versionIdsOf(title));
  const kind = title.kind;
  return (entry: WatchProgressItem) => {
    if (kindOfEntry(entry) !== kind || tmdbIdsConflict(entry.tmdbId, title.tmdbId)) return false;
    const isSameId = isTmdbId(entry.tmdbId) && entry.tmdbId === title.tmdbId;
    if (
      isSameId &&
      (kind === 'series' || areOneTitle(filmOf(entry), filmOf({ ...title, title: title.name })))
    )
      return true;
    if (entry.elsewhere) return false;
    // A copy in another language has other ids.
    if (hasSameName(entry, { title: title.name, tmdbId: title.tmdbId ?? undefined })) return true;
    const id = kind === 'series' ? entry.seriesId : entry.streamId;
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

const isEntryOfEpisode = (entry: WatchProgressItem, { season, episodeNum }: EpisodeNumber) =>
  entry.seasonNumber === season && entry.episodeNumber === episodeNum;

/**
 * The episode's newest entry, whichever version it was saved for. One at 0:00 was never watched, and hides no
 * other. `playlistId` is that of the given episode.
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
    !versionIdsOf(series).includes(entry.seriesId ?? series.id) &&
    entryMatchesTitle(series, entry.title, entry.tmdbId);
  const isMeant = (entry: WatchProgressItem) =>
    isProgressIn(entry, version) || (isThatEpisode(entry) && isOfSeries(entry)) || hasOwnId(entry);
  return items.find((entry) => entry.positionMs > 0 && isMeant(entry)) ?? items.find(isMeant) ?? null;
}

/** Every entry of a title, newest first. */
export const progressOf = (items: Items, title: CatalogueTitle) => items.filter(isProgressOf(title));

const filmOf = ({ title: name, tmdbId }: Pick<OfSeries, 'title'> & { tmdbId?: number | null | undefined }) =>
  ({ kind: 'movie', name, tmdbId }) as const;

/** Whether both entries are about the same film or episode, in whichever versions. */
export function isSameWatched(a: WatchProgressItem, b: WatchProgressItem) {
  if (a.mediaType !== b.mediaType) return false;
  if (isTmdbId(a.tmdbId) && a.tmdbId === b.tmdbId) {
    if (a.mediaType === 'movie') return areOneTitle(filmOf(a), filmOf(b));
    const number = episodeNumberOf(a);
    if (number && isEntryOfEpisode(b, number)) return true;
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
export function cardKeyOf({ mediaType, tmdbId, seriesId, streamId, title }: WatchProgressItem) {
  if (!tmdbId) return `${mediaType} ${seriesId ?? streamId}`;
  const part = mediaType === 'movie' ? readTitlePart(readTitleName(title)).number : null;
  return `${mediaType} tmdb ${tmdbId} ${part ?? ''}${ownMarkOf(title)}`;
}
