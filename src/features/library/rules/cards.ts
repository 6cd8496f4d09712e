import { numericId } from '#core/titles.ts';
import { type EpisodeNumber, isBefore, type KnownEpisodes, keyOfNumber } from '#features/catalogue';
import {
  isCompleted,
  progressKey,
  type UpcomingEpisode,
  type WatchProgressItem,
} from '../services/watch_progress_item.ts';
import { groupByTitle } from './compare_saved.ts';
import { episodeNumberOf, type NextEpisode, nextEpisode, placeOf } from './next_episode.ts';
import { upcomingTitle, watchedTitle } from './title_progress.ts';

type Entries = readonly WatchProgressItem[];

/** What plays next of a film or a series. For a series, that may be an episode that nobody has begun. */
export interface CardItem extends WatchProgressItem {
  /** Stays the same when another version or the next episode is played. */
  readonly cardKey: string;
}

/** What "Continue watching" shows of one film or series. */
export interface Card {
  readonly item: CardItem;
  /** The progress of the title in all versions, newest first. */
  readonly entries: Entries;
}

export interface CardParts {
  /** False for entries that the backend's list lacks. */
  readonly isListed: (entry: WatchProgressItem) => boolean;
  /** The episodes of a series that the device knows, those of the version watched last first. */
  readonly episodesOf: (entries: Entries) => KnownEpisodes;
}

export interface ContinueWatching {
  /** Newest first. */
  readonly cards: readonly Card[];
  /** The tiles of series of which all has been seen that there is. */
  readonly caughtUp: readonly UpcomingEpisode[];
}

/** `items` are newest first. `former` are the cards that were shown before. */
export function continueWatching(
  items: Entries,
  tiles: readonly UpcomingEpisode[],
  parts: CardParts,
  former: readonly Card[] = [],
): ContinueWatching {
  const cards: { item: WatchProgressItem; entries: Entries }[] = [];
  const waiting = new Set(tiles);
  const isEntry = (saved: WatchProgressItem | UpcomingEpisode) => 'mediaType' in saved;
  for (const saved of groupByTitle([...items, ...tiles], (each) =>
    isEntry(each) ? watchedTitle(each) : upcomingTitle(each),
  )) {
    const entries = saved.filter(isEntry);
    const isFilm = entries[0]?.mediaType === 'movie';
    const known = isFilm ? null : parts.episodesOf(entries);
    const next = known && nextEpisode(entries, known.episodes);
    const item = known ? seriesCard(entries, next, known, parts) : unfinishedFilm(entries);
    if (item) cards.push({ item, entries });
    // Episodes wait for the viewer also where they have taken the card away.
    if (item || next) for (const tile of saved) if (!isEntry(tile)) waiting.delete(tile);
  }
  return {
    cards: withKeys(
      cards.sort((one, other) => other.item.updatedAt - one.item.updatedAt),
      former,
    ),
    caughtUp: tiles.filter((tile) => waiting.has(tile)),
  };
}

let keysMade = 0;

/** A card keeps the key of the one that had an entry of it. */
function withKeys(cards: readonly { item: WatchProgressItem; entries: Entries }[], former: readonly Card[]) {
  const keys = new Map(
    former.flatMap(({ item, entries }) => entries.map((entry) => [entryKey(entry), item.cardKey] as const)),
  );
  const taken = new Set<string>();
  const isFree = (key: string | undefined) => key !== undefined && !taken.has(key);
  return cards.map(({ item, entries }): Card => {
    const known = keys.size > 0 ? entries.map((entry) => keys.get(entryKey(entry))) : [];
    const cardKey = known.find(isFree) ?? `card ${++keysMade}`;
    taken.add(cardKey);
    return { item: { ...item, cardKey }, entries };
  });
}

const entryKey = (entry: WatchProgressItem) =>
  entry.elsewhere ? `${entry.elsewhere.playlistId} ${entry.elsewhere.id}` : progressKey(entry);

/** A film ends with the version that was seen to its end last. */
function unfinishedFilm(entries: Entries) {
  const item = entries.find((entry) => !entry.elsewhere && !isCompleted(entry));
  const isFinishedSince = entries.some(
    (entry) => isCompleted(entry) && entry.updatedAt > (item?.updatedAt ?? 0),
  );
  return item && !isFinishedSince ? item : null;
}

function seriesCard(
  entries: Entries,
  next: NextEpisode | null,
  known: KnownEpisodes,
  { isListed }: CardParts,
): WatchProgressItem | null {
  const listed = entries.filter((entry) => !entry.elsewhere && isListed(entry));
  const last = listed.find(({ positionMs }) => positionMs > 0) ?? listed[0];
  if (!last) return null;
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
