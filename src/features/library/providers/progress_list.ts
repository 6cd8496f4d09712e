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
   * The keys of episodes that the backend's list lacks, because it need not hold every seen episode. They are not
   * cached, so one that was removed on another device is gone after a restart.
   */
  readonly unlisted: ReadonlySet<string>;
}

export const EMPTY_PROGRESS: ProgressList = { items: [], caughtUp: [], unlisted: new Set() };

/** Inserts the items, replacing those with the same key. */
export function withItems(list: ProgressList, items: readonly WatchProgressItem[]): ProgressList {
  const added = new Map(items.map((item) => [progressKey(item), item]));
  const kept = list.items.filter((item) => !added.has(progressKey(item)));
  return { ...list, items: [...added.values(), ...kept].sort((a, b) => b.updatedAt - a.updatedAt) };
}

export const withoutItem = (list: ProgressList, key: string): ProgressList => ({
  ...list,
  items: list.items.filter((item) => progressKey(item) !== key),
});

/** A series has one tile, although the backend gives it a new id with every save of the last episode. */
export function withTile(list: ProgressList, tile: UpcomingEpisode): ProgressList {
  const isSame = (each: UpcomingEpisode) =>
    each.eventId === tile.eventId || (tile.seriesId !== undefined && each.seriesId === tile.seriesId);
  const caughtUp = list.caughtUp.some(isSame)
    ? list.caughtUp.map((each) => (isSame(each) ? tile : each))
    : [...list.caughtUp, tile];
  return { ...list, caughtUp };
}

/** The backend's list, plus the episodes that the device already knew. Films that it lacks are dropped. */
export function mergeResponse(known: ProgressList, response: Omit<ProgressList, 'unlisted'>): ProgressList {
  const listed = new Set(response.items.map(progressKey));
  const kept = known.items.filter((item) => item.mediaType === 'episode' && !listed.has(progressKey(item)));
  return withItems(
    { items: kept, caughtUp: response.caughtUp, unlisted: new Set(kept.map(progressKey)) },
    response.items,
  );
}

/** The unfinished films, and the most recent unfinished episode of each series. */
export function unfinishedTitles(items: readonly WatchProgressItem[]) {
  const series = new Set<number>();
  return items.filter((item) => {
    if (isCompleted(item)) return false;
    if (item.mediaType !== 'episode' || item.seriesId === undefined) return true;
    const isFirst = !series.has(item.seriesId);
    series.add(item.seriesId);
    return isFirst;
  });
}
