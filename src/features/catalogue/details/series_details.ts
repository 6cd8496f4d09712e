import type { EpisodeItem, SeriesDetail } from '#sources/catalogue/series_detail.ts';
import { filledOr } from './filled_or.ts';

/** The backend's detail counts where it says something; only the device has seen the videos. */
export function mergeSeriesDetail(local: SeriesDetail, fresh: SeriesDetail): SeriesDetail {
  const merged = filledOr(fresh, local);
  if (merged.episodesBySeason === local.episodesBySeason) return merged;
  const measured = new Map<string, EpisodeItem>();
  for (const episode of [...local.episodesBySeason.values()].flat())
    if (hasSize(episode)) measured.set(episode.id, episode);
  if (measured.size === 0) return merged;
  const withSize = (episode: EpisodeItem) => {
    const known = hasSize(episode) ? undefined : measured.get(episode.id);
    return known ? { ...episode, videoWidth: known.videoWidth, videoHeight: known.videoHeight } : episode;
  };
  const seasons = [...merged.episodesBySeason].map(
    ([season, episodes]) => [season, episodes.map(withSize)] as const,
  );
  return { ...merged, episodesBySeason: new Map(seasons) };
}

const hasSize = ({ videoWidth, videoHeight }: EpisodeItem) => videoWidth !== null || videoHeight !== null;

export interface WantedEpisode {
  /** Of its stream. */
  episodeId: number;
  season?: number | null;
  episodeNumber?: number | null;
}

/** By its stream, else, unless that is `strict`ly wanted, by its number: season 1 when none is given. */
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

/** Which of the provider's series, all versions of one, holds an episode. */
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
  /** Null for those that did not answer. */
  details: ReadonlyMap<number, SeriesDetail | null>;
  /** Another version's episode of the same number is good enough. */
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

export const seriesReleaseYear = ({ releaseDate }: Pick<SeriesDetail, 'releaseDate'>) =>
  /[0-9]{4}/.exec(releaseDate ?? '')?.[0] ?? null;
