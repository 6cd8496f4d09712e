import type { PlaylistItem } from '#core/titles.ts';
import type { EpisodeNumber } from '#features/catalogue';
import { groupByTitle, isSameTitle } from '../rules/compare_saved.ts';
import { isSameWatched, upcomingTitle, watchedTitle } from '../rules/title_progress.ts';
import type { KeptSave } from '../services/kept_progress.ts';
import {
  isCompleted,
  progressKey,
  type UpcomingEpisode,
  type WatchProgressItem,
} from '../services/watch_progress_item.ts';

export interface ProgressList {
  /** Newest first. */
  readonly items: readonly WatchProgressItem[];
  readonly caughtUp: readonly UpcomingEpisode[];
  /**
   * The keys of episodes that the backend's list lacks, because it need not hold every seen episode. They are
   * not cached, so one that was removed on another device is gone after a restart.
   */
  readonly unlisted: ReadonlySet<string>;
}

export const EMPTY_PROGRESS: ProgressList = { items: [], caughtUp: [], unlisted: new Set() };

const newestFirst = (a: WatchProgressItem, b: WatchProgressItem) => b.updatedAt - a.updatedAt;

/** Inserts the items, replacing those with the same key. */
export function withItems(list: ProgressList, items: readonly WatchProgressItem[]): ProgressList {
  const added = new Map(items.map((item) => [progressKey(item), item]));
  const kept = list.items.filter((item) => !added.has(progressKey(item)));
  return {
    ...list,
    items: [...added.values(), ...kept].sort(newestFirst),
    unlisted: new Set([...list.unlisted].filter((key) => !added.has(key))),
  };
}

export const withoutItem = (list: ProgressList, key: string): ProgressList => ({
  ...list,
  items: list.items.filter((item) => progressKey(item) !== key),
});

/** A series has one tile, although the backend gives it a new id with every save of the last episode. */
export function withTile(list: ProgressList, tile: UpcomingEpisode): ProgressList {
  const isSame = (each: UpcomingEpisode) =>
    each.eventId === tile.eventId || isSameTitle(upcomingTitle(each), upcomingTitle(tile));
  const caughtUp = list.caughtUp.some(isSame)
    ? list.caughtUp.map((each) => (isSame(each) ? tile : each))
    : [...list.caughtUp, tile];
  return { ...list, caughtUp };
}

/**
 * The backend's list, plus the seen episodes that the device already knew, because the backend need not list
 * those. An unfinished one that it lists no longer was removed on another device, as were films.
 */
export function mergeResponse(
  known: ProgressList,
  { isWhole, ...response }: Omit<ProgressList, 'unlisted'> & { readonly isWhole: boolean },
  lastEpisodeOf: LastEpisodeOf,
): ProgressList {
  if (isWhole) return withItems({ ...EMPTY_PROGRESS, caughtUp: response.caughtUp }, response.items);
  const listed = new Set(response.items.map(progressKey));
  const kept = known.items.filter((item) => {
    const key = progressKey(item);
    return item.mediaType === 'episode' && !listed.has(key) && (isCompleted(item) || known.unlisted.has(key));
  });
  const merged = withItems(
    { items: kept, caughtUp: response.caughtUp, unlisted: new Set(kept.map(progressKey)) },
    response.items,
  );
  return withCardNotes(known, merged, lastEpisodeOf);
}

/** The last known episode of the series to which the entries belong. */
export type LastEpisodeOf = (entries: readonly WatchProgressItem[]) => EpisodeNumber;

/**
 * For backends that do not note which series have a card. A series gets its card when one of its episodes has
 * been watched since, and loses it when another device has removed its last unfinished episode.
 */
function withCardNotes(known: ProgressList, merged: ProgressList, lastEpisodeOf: LastEpisodeOf) {
  if (known.items.length === 0) return merged;
  const before = new Map(known.items.map((item) => [progressKey(item), item]));
  const items = merged.items.map((item) => {
    const same = before.get(progressKey(item));
    return same || item.mediaType === 'movie' || item.positionMs === 0
      ? withCardNote(item, same)
      : { ...item, card: 'open' as const };
  });
  const listed = new Set(items.map(progressKey));
  const lost = known.items.filter((item) => {
    const key = progressKey(item);
    return item.mediaType === 'episode' && !isCompleted(item) && !listed.has(key) && !known.unlisted.has(key);
  });
  const list = { ...merged, items };
  if (lost.length === 0) return list;
  const isLost = new Set(lost);
  return groupByTitle([...lost, ...items], watchedTitle).reduce<ProgressList>((closed, entries) => {
    const newest = entries.find((entry) => !isLost.has(entry));
    const [lastLost] = entries;
    const isRemoved =
      newest &&
      isLost.has(lastLost!) &&
      newest.updatedAt <= lastLost!.updatedAt &&
      entries.every((entry) => isLost.has(entry) || isCompleted(entry));
    return isRemoved ? withClosedCard(closed, newest, lastEpisodeOf(entries)) : closed;
  }, list);
}

/**
 * Keeps what some backends leave out of an entry: the year of its title, and its note. Another position means another
 * viewing.
 */
export function withCardNote(item: WatchProgressItem, known: WatchProgressItem | undefined) {
  if (!known) return item;
  const year = item.year ?? (known.title === item.title ? known.year : undefined);
  if (item.mediaType === 'movie') return { ...item, year };
  return { ...item, year, card: known.positionMs === item.positionMs ? known.card : ('open' as const) };
}

/** `entry` is the newest one of a series that the viewer has taken off "Continue watching". */
export const withClosedCard = (
  list: ProgressList,
  entry: WatchProgressItem,
  card: EpisodeNumber,
): ProgressList => ({
  ...list,
  items: list.items.map((item) => (progressKey(item) === progressKey(entry) ? { ...item, card } : item)),
});

/** Whether another device has saved the same film or episode after this save was made. */
export function isOutdated({ progress, positionBefore }: KeptSave, listed: readonly WatchProgressItem[]) {
  const entry = listed.find((item) => isSameWatched(item, progress));
  return entry !== undefined && entry.positionMs !== positionBefore && entry.updatedAt > progress.updatedAt;
}

/** Adds what the backend has not confirmed yet, and what the device remembers of other playlists. */
export function withKept(
  list: ProgressList,
  kept: readonly KeptSave[],
  isListed: (item: PlaylistItem) => boolean,
) {
  const unconfirmed = kept.filter(
    (save) => isListed(save.item) && !save.isSent && !isOutdated(save, list.items),
  );
  const elsewhere = kept
    .filter(({ item }) => !isListed(item))
    .map(({ item, progress }) => ({ ...progress, elsewhere: item }));
  const shown = withItems(
    list,
    unconfirmed.map(({ progress }) => progress),
  );
  return { ...shown, items: [...shown.items, ...elsewhere].sort(newestFirst) };
}
