import type { TFunction } from 'i18next';
import { isCompleted, type WatchProgressItem } from '#features/library';

/** "45 min", "1 h" or "2 h 05". Empty below one minute. */
export function tvRuntimeLabel(t: TFunction, minutes: number | null | undefined) {
  if (!minutes || minutes < 1) return '';
  if (minutes < 60) return t('matchDetail.minutesShort', { count: minutes });
  const hours = t('matchDetail.hoursShort', { count: Math.floor(minutes / 60) });
  return minutes % 60 ? `${hours} ${String(minutes % 60).padStart(2, '0')}` : hours;
}

export const tvRatingLabel = (language: string, rating: number | null | undefined) =>
  rating && rating > 0
    ? `★ ${rating.toLocaleString(language, { minimumFractionDigits: 1, maximumFractionDigits: 1 })}`
    : '';

export const minutesLeft = ({ positionMs, durationMs }: WatchProgressItem) =>
  Math.max(1, Math.ceil((durationMs - positionMs) / 60_000));

export const isPartlyWatched = (entry: WatchProgressItem | null | undefined) =>
  !!entry && entry.positionMs > 0 && entry.durationMs > 0 && !isCompleted(entry);
