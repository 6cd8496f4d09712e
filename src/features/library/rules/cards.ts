import { numericId } from '#core/titles.ts';
import {
  type EpisodeNumber,
  isBefore,
  type KnownEpisodes,
  keyOfNumber,
  tmdbIdsConflict,
} from '#features/catalogue';
import { isCompleted, type WatchProgressItem } from '../services/watch_progress_item.ts';
import { episodeNumberOf, type NextEpisode, nextEpisode, placeOf } from './next_episode.ts';

type Entries = readonly WatchProgressItem[];

/** What "Continue watching" shows of one film or series. */
export interface Card {
  /** What plays next. For a series, that may be an episode that nobody has begun. */
  readonly item: WatchProgressItem;
  /** The progress of the title in all versions, newest first. */
  readonly entries: Entries;
}

export interface CardParts {
  /** False for entries that the backend's list lacks. */
  readonly isListed: (entry: WatchProgressItem) => boolean;
  /** The episodes of a series that the device knows, those of the version watched last first. */
  readonly episodesOf: (entries: Entries) => KnownEpisodes;
}

/** `items` are newest first, and so are the cards. */
export const cardsOf = (items: Entries, parts: CardParts): Card[] =>
  entriesByTitle(items)
    .flatMap((entries) => {
      const item = entries[0]!.mediaType === 'movie' ? unfinishedFilm(entries) : seriesCard(entries, parts);
      return item ? [{ item, entries }] : [];
    })
    .sort((one, other) => other.item.updatedAt - one.item.updatedAt);

function unfinishedFilm(entries: Entries) {
  const item = entries.find((entry) => !entry.elsewhere && !isCompleted(entry));
  const isFinishedSince = entries.some(
    (entry) => entry.elsewhere && isCompleted(entry) && entry.updatedAt > (item?.updatedAt ?? 0),
  );
  return item && !isFinishedSince ? item : null;
}

function seriesCard(entries: Entries, { isListed, episodesOf }: CardParts): WatchProgressItem | null {
  const listed = entries.filter((entry) => !entry.elsewhere && isListed(entry));
  const last = listed.find(({ positionMs }) => positionMs > 0) ?? listed[0];
  if (!last) return null;
  const known = episodesOf(entries);
  const next = nextEpisode(entries, known.episodes);
  if (!next) {
    // An episode without a number continues as it is.
    const place = placeOf(entries, known.episodes);
    return place && !episodeNumberOf(place) && !isCompleted(place) && listed.includes(place) ? place : null;
  }
  if (!isOpen(listed, next, known)) return null;
  const episode = known.episodes.find((each) => keyOfNumber(each) === keyOfNumber(next));
  const own = listed.find((entry) => isOfNumber(entry, next));
  // What a backend has added may name another version than the one that has the episode.
  const isWatched = own !== undefined && own.positionMs > 0 && own.seriesId === last.seriesId;
  const stream = (!isWatched && episode && streamOf(episode)) || own;
  if (!stream) return null;
  return {
    ...last,
    streamId: stream.streamId,
    seriesId: stream.seriesId,
    containerExtension: stream.containerExtension,
    seasonNumber: next.season,
    episodeNumber: next.episodeNum,
    subtitle: `S${next.season} E${next.episodeNum}`,
    positionMs: next.positionMs,
    durationMs: next.durationMs || last.durationMs,
    updatedAt: Math.max(entries[0]!.updatedAt, episode?.arrivedAt ?? 0),
  };
}

const isOfNumber = (entry: WatchProgressItem, wanted: EpisodeNumber) => {
  const number = episodeNumberOf(entry);
  return number !== null && keyOfNumber(number) === keyOfNumber(wanted);
};

function streamOf({ id, seriesId, containerExtension }: KnownEpisodes['episodes'][number]) {
  const streamId = numericId({ id });
  return streamId === null ? null : { streamId, seriesId, containerExtension };
}

/**
 * A series that the viewer has taken off the list comes back when they watch it again, or when an episode
 * arrives with which they would go on.
 */
function isOpen(listed: Entries, next: NextEpisode, { lastAtFirst }: KnownEpisodes) {
  const note = listed.find(({ positionMs }) => positionMs > 0)?.card;
  if (note === 'open') return true;
  // Before there were notes, a card stood for an unfinished entry.
  if (!note && listed.some((entry) => !isCompleted(entry))) return true;
  const lastKnown = note ?? lastAtFirst;
  return lastKnown !== null && isBefore(lastKnown, next);
}

/**
 * Groups what is about one film or series, whichever versions were watched. Does in one pass what `shareCard`
 * says of two entries.
 */
function entriesByTitle(items: Entries) {
  const groups: { tmdbId: number | undefined; entries: WatchProgressItem[] }[] = [];
  const byKey = new Map<string, typeof groups>();
  for (const item of items) {
    const keys = keysOf(item);
    const group = keys
      .flatMap((key) => byKey.get(key) ?? [])
      .find(({ tmdbId }) => !tmdbIdsConflict(tmdbId, item.tmdbId)) ?? { tmdbId: undefined, entries: [] };
    if (group.entries.length === 0) groups.push(group);
    group.entries.push(item);
    group.tmdbId ||= item.tmdbId;
    for (const key of keys) {
      const known = byKey.get(key);
      if (!known) byKey.set(key, [group]);
      else if (!known.includes(group)) known.push(group);
    }
  }
  return groups.map(({ entries }) => entries);
}

/** What two entries of one title have in common. Names and ids of another playlist may mean another title. */
function keysOf({ mediaType, tmdbId, seriesId, streamId, title, elsewhere }: WatchProgressItem) {
  const id = mediaType === 'episode' ? seriesId : streamId;
  return [
    tmdbId && `tmdb ${tmdbId}`,
    !elsewhere && id !== undefined && `id ${id}`,
    !elsewhere && title && `name ${title}`,
  ].flatMap((key) => (key ? `${mediaType} ${key}` : []));
}
