import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';

export interface WantedEpisode {
  /** The episode's stream id. */
  episodeId: number;
  season?: number | null;
  episodeNumber?: number | null;
}

/**
 * Finds an episode by its stream id. Unless `strict` is set, falls back to its
 * number (in season 1 by default).
 */
export function findEpisode(
  { episodesBySeason }: Pick<SeriesDetail, 'episodesBySeason'>,
  { episodeId, season = null, episodeNumber = null }: WantedEpisode,
  { strict = false } = {},
): EpisodeItem | null {
  for (const [number, episodes] of episodesBySeason) {
    if (season !== null && number !== season) continue;
    const found = episodes.find(
      (episode) =>
        isStream(episode, episodeId) && (episodeNumber === null || episode.episodeNum === episodeNumber),
    );
    if (found) return found;
  }
  if (strict || episodeNumber === null) return null;
  return episodesBySeason.get(season ?? 1)?.find((episode) => episode.episodeNum === episodeNumber) ?? null;
}

const isStream = ({ id }: EpisodeItem, episodeId: number) =>
  /^\s*\d+\s*$/.test(id) && Number(id) === episodeId;

/** Returns the id of the version of a series that contains the wanted episode. */
export function resolveSeriesForEpisode({
  wanted,
  preferred,
  candidates,
  details,
  allowNumberFallback = false,
}: {
  wanted: WantedEpisode;
  preferred: number;
  candidates: readonly number[];
  /** Null for versions whose request failed. */
  details: ReadonlyMap<number, SeriesDetail | null>;
  /** Accept an episode with the same number from another version. */
  allowNumberFallback?: boolean;
}): number | null {
  const others = candidates.filter((id) => id !== preferred);
  const { episodeId, season = null, episodeNumber = null } = wanted;
  const hasStream = (id: number) => {
    const detail = details.get(id);
    return Boolean(detail && findEpisode(detail, { episodeId }, { strict: true }));
  };
  const hasNumber = (id: number) =>
    season !== null &&
    episodeNumber !== null &&
    (details.get(id)?.episodesBySeason.get(season) ?? []).some(
      ({ episodeNum }) => episodeNum === episodeNumber,
    );
  return (
    [preferred, ...others].find(hasStream) ??
    [preferred, ...(allowNumberFallback ? others : [])].find(hasNumber) ??
    null
  );
}
