import { isSameItem, type KnownTitle, numericId, type PlaylistItem } from '#core/titles.ts';
import type { CatalogueTitle, EpisodeNumber } from '#features/catalogue';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { areOneTitle, isStillTitle } from '#text/same_title.ts';
import type { UpcomingEpisode, WatchProgressItem } from '../services/watch_progress_item.ts';
import { isSameTitle, listedTitle, type SavedTitle, versionIdsOf } from './compare_saved.ts';
import { episodeNumberOf } from './next_episode.ts';

/** The items of `WatchProgressStore`, newest first. */
type Items = readonly WatchProgressItem[];

/** The film or the series that was watched. */
export function watchedTitle(entry: WatchProgressItem): SavedTitle {
  const { mediaType: kind, title: name, tmdbId, year, elsewhere } = entry;
  const id = kind === 'episode' ? entry.seriesId : entry.streamId;
  const ids = elsewhere || id === undefined ? [] : [id];
  return { kind, name, tmdbId, year, ids, isElsewhere: elsewhere !== undefined };
}

/** Whether a number under which something was watched still stands for that film or series. */
export function isStillWatched(entry: WatchProgressItem, listed: CatalogueTitle) {
  const watched = watchedTitle(entry);
  // Providers correct the dates of their series.
  const year = entry.mediaType === 'movie' ? entry.year : null;
  return isStillTitle({ ...watched, year }, listedTitle(listed));
}

export const upcomingTitle = ({ title: name, tmdbId, seriesId }: UpcomingEpisode): SavedTitle => ({
  kind: 'series',
  name,
  tmdbId,
  ids: seriesId === undefined ? [] : [seriesId],
});

/** Pages ask for each of their episodes. */
const found = new WeakMap<Items, WeakMap<CatalogueTitle, Items>>();

/** Every entry of a title, newest first, whichever version it was saved for. */
export function progressOf(items: Items, title: CatalogueTitle) {
  const known = found.get(items) ?? new WeakMap<CatalogueTitle, Items>();
  found.set(items, known);
  const entries = known.get(title) ?? findProgress(items, title);
  known.set(title, entries);
  return entries;
}

const findProgress = (items: Items, title: CatalogueTitle) => progressLike(items, listedTitle(title));

/** The entries that are about the same film or series as something that was saved or is listed. */
export function progressLike(items: Items, title: SavedTitle) {
  /** Many entries are about one series. */
  const answers = new Map<string, boolean>();
  return items.filter((entry) => {
    const watched = watchedTitle(entry);
    const { kind, name, tmdbId, year, ids, isElsewhere } = watched;
    const key = `${kind} ${tmdbId} ${year} ${ids.some((id) => title.ids.includes(id))} ${isElsewhere} ${name}`;
    const isOne = answers.get(key) ?? isSameTitle(watched, title);
    answers.set(key, isOne);
    return isOne;
  });
}

const isProgressIn = ({ elsewhere }: WatchProgressItem, version: PlaylistItem | undefined) =>
  elsewhere !== undefined && version !== undefined && isSameItem(elsewhere, version);

/**
 * The film's newest entry, whichever version it was saved for. `version` is one that
 * may lie in another playlist.
 */
export function findFilmProgress(items: Items, film: Film, version?: PlaylistItem) {
  const entries = progressOf(items, film);
  return items.find((entry) => entries.includes(entry) || isProgressIn(entry, version)) ?? null;
}

/** The same for a film that the loaded list lacks, as often on portals. */
export function findUnlistedProgress(
  items: Items,
  { title: name, tmdbId, year }: Pick<KnownTitle, 'title' | 'tmdbId' | 'year'>,
) {
  const film = { kind: 'movie', name, tmdbId, year };
  return items.find((entry) => areOneTitle(watchedTitle(entry), film)) ?? null;
}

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
  const streamId = id === undefined ? null : numericId({ id });
  const entries = new Set(progressOf(items, series));
  const isThatEpisode = (entry: WatchProgressItem) =>
    entry.episodeNumber ? isEntryOfEpisode(entry, episode) : entry.streamId === streamId;
  // The ids of series in M3U lists come from their names, which may be read better than when this was saved.
  const hasOwnId = (entry: WatchProgressItem) =>
    entry.mediaType === 'episode' &&
    !entry.elsewhere &&
    entry.streamId === streamId &&
    !versionIdsOf(series).includes(entry.seriesId ?? series.id) &&
    isSameTitle({ ...watchedTitle(entry), ids: [series.id] }, listedTitle(series));
  const isMeant = (entry: WatchProgressItem) =>
    isProgressIn(entry, version) || (entries.has(entry) && isThatEpisode(entry)) || hasOwnId(entry);
  return items.find((entry) => entry.positionMs > 0 && isMeant(entry)) ?? items.find(isMeant) ?? null;
}

/** Whether both entries are about the same film or episode, in whichever versions. */
export function isSameWatched(a: WatchProgressItem, b: WatchProgressItem) {
  if (a.mediaType !== b.mediaType) return false;
  const number = episodeNumberOf(a);
  const isThatOne =
    a.mediaType === 'movie' ||
    (number && episodeNumberOf(b)
      ? isEntryOfEpisode(b, number)
      : !a.elsewhere && !b.elsewhere && a.streamId === b.streamId);
  // In M3U lists, a stream may belong to a series whose name was read worse when the entry was saved.
  const titleOf = (entry: WatchProgressItem) => {
    const title = watchedTitle(entry);
    return { ...title, ids: entry.elsewhere ? [] : [...title.ids, entry.streamId] };
  };
  return isThatOne && isSameTitle(titleOf(a), titleOf(b));
}
