import type { TFunction } from 'i18next';
import { MINUTE_MS } from '#core/days.ts';
import { type NextEpisode, progressFraction, spanMinutes, type WatchProgressItem } from '#features/library';
import { firstNumberOf, formatDuration } from '#kit/theme/formats.ts';
import { tvRuntimeLabel } from './title_facts.ts';

export interface WatchButtonState {
  readonly label: string;
  readonly progress?: number | undefined;
}

/** The time that is left to watch. */
export const formatRuntime = (t: TFunction, entry: Pick<WatchProgressItem, 'positionMs' | 'durationMs'>) =>
  formatDuration(t, spanMinutes(entry));

const remainingOf = (t: TFunction, entry: Pick<WatchProgressItem, 'positionMs' | 'durationMs'>) => ({
  remaining: formatRuntime(t, entry),
  count: firstNumberOf(spanMinutes(entry)),
});

/** `entry` is the film's unfinished entry, from `resumable(findFilmProgress(…))`. */
export const filmWatchState = (t: TFunction, entry: WatchProgressItem | null): WatchButtonState =>
  entry && entry.durationMs > 0
    ? {
        label: t('mediaDetail.resume', remainingOf(t, entry)),
        progress: progressFraction(entry),
      }
    : { label: t('common.watch') };

/** The same on a television, which has room for few words. */
export const tvFilmWatchLabel = (t: TFunction, entry: WatchProgressItem | null) =>
  entry
    ? t('actorFilmography.resumeAt', {
        time: tvRuntimeLabel(t, Math.max(1, Math.floor(entry.positionMs / MINUTE_MS))),
      })
    : t('common.watch');

/** An episode that nobody has begun has no time to show. */
export function seriesWatchState(t: TFunction, next: NextEpisode | null): WatchButtonState {
  if (!next) return { label: t('series.startWatching') };
  const episode = `S${next.season}E${next.episodeNum}`;
  if (next.positionMs < 1 || next.durationMs < 1) return { label: t('series.playEpisode', { episode }) };
  return {
    label: t('series.resume', { episode, ...remainingOf(t, next) }),
    progress: progressFraction(next),
  };
}
