import type { TFunction } from 'i18next';
import {
  durationMinutesFromText,
  type EpisodeNumber,
  episodesOf,
  keyOfNumber,
  runtimeLabel,
} from '#features/catalogue';
import { isCompleted, progressFraction, type WatchProgressItem } from '#features/library';
import type { Series } from '#provider/catalogue/records.ts';
import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';

/** Returns 0 when neither the episodes nor the series give a length. */
export function averageEpisodeMinutes(detail: SeriesDetail | null, series: Pick<Series, 'episodeRunTime'>) {
  const lengths = episodesOf(detail).flatMap(({ duration }) => durationMinutesFromText(duration) ?? []);
  if (lengths.length === 0)
    return durationMinutesFromText(series.episodeRunTime) || Math.round((detail?.durationSecs ?? 0) / 60);
  return Math.round(lengths.reduce((sum, minutes) => sum + minutes) / lengths.length);
}

/** "27 min" for the provider's "00:27:00". Words that give no length stay as they are. */
export const episodeLengthLabel = (t: TFunction, { duration }: Pick<EpisodeItem, 'duration'>) =>
  runtimeLabel(t, { duration, durationSecs: (durationMinutesFromText(duration) ?? 0) * 60 });

/** The text that marks the episode which the main button plays. Null for all others. */
export function episodeMark(episode: EpisodeNumber, main: (EpisodeNumber & { positionMs?: number }) | null) {
  if (!main || keyOfNumber(episode) !== keyOfNumber(main)) return null;
  return main.positionMs ? 'series.episodeInProgress' : 'series.episodeNextUp';
}

export function episodeProgressState(entry: WatchProgressItem | null) {
  const fraction = entry ? Math.min(1, Math.max(0, progressFraction(entry))) : 0;
  const watched = entry !== null && isCompleted(entry);
  return { fraction, watched, inProgress: !watched && entry !== null && entry.positionMs > 0 };
}
