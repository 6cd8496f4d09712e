import { isCompleted, type WatchProgressItem } from '#features/library';

export const minutesLeft = ({ positionMs, durationMs }: WatchProgressItem) =>
  Math.max(1, Math.ceil((durationMs - positionMs) / 60_000));

export const isPartlyWatched = (entry: WatchProgressItem | null | undefined) =>
  !!entry && entry.positionMs > 0 && entry.durationMs > 0 && !isCompleted(entry);
