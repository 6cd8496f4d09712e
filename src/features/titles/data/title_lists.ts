import { isSameItem } from '#core/titles.ts';
import type { PlaylistVersion } from '#features/metadata';

/** The device's versions in their order, then those that only the backend knows. */
export const mergePlaylistVersions = (
  local: readonly PlaylistVersion[],
  remote: readonly PlaylistVersion[],
) => [...local, ...remote.filter((version) => !local.some((own) => isSameItem(own, version)))];

/** All of `first`, then as many of `fill` as fit under the limit. No title appears twice, and `own` never. */
export function mergeRelatedTitles<Item>({
  first,
  fill,
  own,
  keyOf,
  limit = Number.POSITIVE_INFINITY,
}: {
  first: readonly Item[];
  fill: readonly Item[];
  own?: Item;
  keyOf: (item: Item) => string | number;
  limit?: number;
}) {
  const seen = new Set(own === undefined ? [] : [keyOf(own)]);
  const isNew = (item: Item) => !seen.has(keyOf(item)) && seen.add(keyOf(item));
  const leading = first.filter(isNew);
  return [...leading, ...fill.filter(isNew).slice(0, Math.max(0, limit - leading.length))];
}

/** Splits a provider's comma-separated text. */
export const castNamesOf = (cast: string | null | undefined) =>
  (cast ?? '').split(',').flatMap((name) => name.trim() || []);
