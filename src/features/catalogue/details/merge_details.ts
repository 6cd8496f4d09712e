import type { FilmDetail } from '#provider/catalogue/film_detail.ts';
import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';
import { episodesOf } from './episode_order.ts';

/** The backend's non-empty fields win, except for the video size, which only the provider reports. */
export const mergeFilmDetail = (local: FilmDetail, fresh: FilmDetail): FilmDetail => ({
  ...filledOr(fresh, local),
  streamId: local.streamId,
  videoWidth: local.videoWidth ?? fresh.videoWidth,
  videoHeight: local.videoHeight ?? fresh.videoHeight,
});

/** The backend's non-empty fields win. Video sizes that it lacks are kept from the provider's episodes. */
export function mergeSeriesDetail(local: SeriesDetail, fresh: SeriesDetail): SeriesDetail {
  const merged = filledOr(fresh, local);
  if (merged.episodesBySeason === local.episodesBySeason) return merged;
  const measured = new Map<string, EpisodeItem>();
  for (const episode of episodesOf(local)) if (hasSize(episode)) measured.set(episode.id, episode);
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

/** Returns `fresh` with its empty fields (null, an empty string, list or map) filled in from `local`. */
function filledOr<Detail extends object>(fresh: Detail, local: Detail): Detail {
  const merged = { ...fresh };
  for (const name of Object.keys(local) as (keyof Detail)[])
    if (isNothing(fresh[name])) merged[name] = local[name];
  return merged;
}

const isNothing = (value: unknown) =>
  value === null ||
  value === undefined ||
  value === '' ||
  (Array.isArray(value) && value.length === 0) ||
  (value instanceof Map && value.size === 0);
