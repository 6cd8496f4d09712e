import type { PlaylistItem } from '#core/titles.ts';
import { isSameSeries, isSameWatched } from '../rules/title_progress.ts';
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
  const isSame = (each: UpcomingEpisode) => each.eventId === tile.eventId || isSameSeries(each, tile);
  const caughtUp = list.caughtUp.some(isSame)
    ? list.caughtUp.map((each) => (isSame(each) ? tile : each))
    : [...list.caughtUp, tile];
  return { ...list, caughtUp };
}

/**
 * The backend's list, plus the seen episodes that the device already knew, because the backend need not list
 * those. An unfinished one that it lists no longer was removed on another device, as were films.
 */
export function mergeResponse(known: ProgressList, response: Omit<ProgressList, 'unlisted'>): ProgressList {
  const listed = new Set(response.items.map(progressKey));
  const kept = known.items.filter((item) => {
    const key = progressKey(item);
    return item.mediaType === 'episode' && !listed.has(key) && (isCompleted(item) || known.unlisted.has(key));
  });
  return withItems(
    { items: kept, caughtUp: response.caughtUp, unlisted: new Set(kept.map(progressKey)) },
    response.items,
  );
}

/** Whether another device has saved the same film or episode after this save was made. */
export function isOutdated({ progress, positionBefore }: KeptSave, listed: readonly WatchProgressItem[]) {
  const entry = listed.find((item) => isSameWatched(item, progress));
  return entry !== undefined && entry.positionMs !== positionBefore && entry.updatedAt > progress.updatedAt;
}

/** Whether the episode still follows the one that was seen last. */
export const isStillNext = ({ progress }: KeptSave, listed: readonly WatchProgressItem[]) =>
  !listed.some((entry) => entry.updatedAt > progress.updatedAt && isSameSeries(entry, progress));

/** Adds what the backend has not confirmed yet, and what the device remembers of other playlists. */
export function withKept(
  list: ProgressList,
  kept: readonly KeptSave[],
  isListed: (item: PlaylistItem) => boolean,
) {
  const unconfirmed = kept.filter(
    (save) =>
      isListed(save.item) &&
      (save.isNext ? isStillNext(save, list.items) : !save.isSent && !isOutdated(save, list.items)),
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
