import { durationMinutesFromText } from '#features/launcher';
import { isCompleted, progressFraction, type WatchProgressItem } from '#features/library';
import type { SeriesItem } from '#sources/catalogue/records.ts';
import type { EpisodeItem, SeriesDetail } from '#sources/catalogue/series_detail.ts';
import { cleanDisplayTitle } from '#text/title_keys.ts';

const WATCHED_FRACTION = 0.9;
const NUMBER_PREFIX = /^S\d+\s*E\d+\s*(?:[-–]\s*|$)/i;
const TAG_PREFIX = /^(?:[[|][^\]|]{1,12}[\]|]\s*)+/;

export const allEpisodes = (detail: SeriesDetail | null | undefined) =>
  detail ? [...detail.episodesBySeason.values()].flat() : [];

/** Returns 0 when neither the episodes nor the catalogue give a length. */
export function averageEpisodeMinutes(
  detail: SeriesDetail | null,
  series: Pick<SeriesItem, 'episodeRunTime'>,
) {
  const lengths = allEpisodes(detail).flatMap(({ duration }) => durationMinutesFromText(duration) ?? []);
  if (lengths.length === 0) return durationMinutesFromText(series.episodeRunTime) ?? 0;
  return Math.round(lengths.reduce((sum, minutes) => sum + minutes) / lengths.length);
}

/** Takes the series' name and the episode's number off the title. The result may be empty. */
export function cleanEpisodeTitle({ title }: Pick<EpisodeItem, 'title'>, seriesName: string) {
  let text = title.trim().replace(TAG_PREFIX, '').replace(NUMBER_PREFIX, '');
  for (const name of [seriesName.replace(TAG_PREFIX, ''), cleanDisplayTitle(seriesName)]) {
    if (!name || !text.toLowerCase().startsWith(name.toLowerCase())) continue;
    // Without a separator or an episode number after it, the name is part of the title: "Lost in the Woods" of "Lost".
    // A year or a quality may stand between the name and the number.
    const rest = /^(?:\s*[-–—:][\s\-–—:]*|\s+(?:.*?\s)?(?=S\d+\s*E\d))(.*)/is.exec(text.slice(name.length));
    if (!rest) continue;
    text = rest[1]!;
    break;
  }
  return text.replace(NUMBER_PREFIX, '').trim();
}

export function episodeProgressState(entry: WatchProgressItem | null) {
  const fraction = entry ? Math.min(1, Math.max(0, progressFraction(entry))) : 0;
  const watched = fraction > WATCHED_FRACTION;
  return { fraction, watched, inProgress: !watched && entry !== null && entry.positionMs > 0 };
}

/** Which card of a season is marked, as indexes into its episodes' entries. -1 means none. */
export function markedEpisodes(entries: readonly (WatchProgressItem | null)[]) {
  const inProgress = entries.findIndex(
    (entry) => entry && progressFraction(entry) > 0 && !isCompleted(entry),
  );
  const next = entries.findLastIndex((entry) => entry && isCompleted(entry)) + 1;
  return { inProgress, nextUp: inProgress < 0 && next < entries.length ? next : -1 };
}
