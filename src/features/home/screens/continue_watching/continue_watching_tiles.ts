import type { TFunction } from 'i18next';
import { DAY_MS, startOfDay } from '#core/days.ts';
import {
  type CardItem,
  spanMinutes,
  titleOfProgress,
  titleOfUpcoming,
  type UpcomingEpisode,
  type WatchProgressItem,
} from '#features/library';
import { formatTimeLeft } from '#kit/theme/formats.ts';

export type ContinueWatchingTile =
  | { readonly kind: 'progress'; readonly item: CardItem }
  | { readonly kind: 'caughtUp'; readonly item: UpcomingEpisode };

/** Newest first. */
export const continueWatchingEntries = (
  unfinished: readonly CardItem[],
  caughtUp: readonly UpcomingEpisode[],
): ContinueWatchingTile[] =>
  [
    ...unfinished.map((item) => ({ kind: 'progress', item }) as const),
    ...caughtUp.map((item) => ({ kind: 'caughtUp', item }) as const),
  ].sort((one, other) => other.item.updatedAt - one.item.updatedAt);

export const keyOfTile = (tile: ContinueWatchingTile) =>
  tile.kind === 'progress' ? tile.item.cardKey : tile.item.eventId;

export const titleOfTile = (tile: ContinueWatchingTile) =>
  tile.kind === 'progress' ? titleOfProgress(tile.item) : titleOfUpcoming(tile.item);

export const remainingTimeLabel = (
  t: TFunction,
  entry: Pick<WatchProgressItem, 'positionMs' | 'durationMs'>,
) => formatTimeLeft(t, spanMinutes(entry));

export function nextEpisodeLabel(
  { t, language }: { t: TFunction; language: string },
  { estimatedIptvDate: date }: Pick<UpcomingEpisode, 'estimatedIptvDate'>,
  now = Date.now(),
) {
  if (date === undefined) return t('explorer.caughtUpComingSoon');
  // Rounding absorbs the hour that a change to or from summer time adds or removes.
  const days = Math.round((startOfDay(date) - startOfDay(now)) / DAY_MS);
  if (days < 1) return t('explorer.caughtUp');
  if (days < 7) return t('explorer.newEpisodeIn', { count: days });
  if (days <= 30) return t('eventCard.inWeeks', { count: Math.round(days / 7) });
  return t('explorer.newEpisodeOn', {
    date: new Intl.DateTimeFormat(language, { month: 'short', day: 'numeric' }).format(date),
  });
}

const caughtUpLabel = (t: TFunction, { nextSeason, nextEpisode }: UpcomingEpisode) =>
  t('explorer.caughtUp') +
  (nextSeason === undefined || nextEpisode === undefined ? '' : ` · S${nextSeason} E${nextEpisode}`);

/** The line below the title. */
export function tileDetail(t: TFunction, { kind, item }: ContinueWatchingTile) {
  if (kind === 'caughtUp') return caughtUpLabel(t, item);
  return item.subtitle ?? (item.mediaType === 'movie' ? t('searchResult.movie') : '');
}
