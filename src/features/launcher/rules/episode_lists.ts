import { numericId } from '#core/titles.ts';
import { areInOneRow, type EpisodeNumber } from '#features/catalogue';
import { progressFraction, type QueuedEpisode, type WatchProgressItem } from '#features/library';
import {
  type EpisodeItem,
  type SeriesDetail,
  sortedSeasonNumbers,
  specialsNameOf,
} from '#provider/catalogue/series_detail.ts';

const QUEUE_FROM_FRACTION = 0.85;
const MOST_QUEUED = 60;

type Episodes = Pick<SeriesDetail, 'episodesBySeason'>;

export const seasonsWithEpisodes = (detail: Episodes) =>
  sortedSeasonNumbers(detail).filter((season) => detail.episodesBySeason.get(season)!.length > 0);

/** A season as every picker describes it. */
export interface SeasonEntry {
  readonly season: number;
  /** Set for specials if the provider names them. See `specialsNameOf`. */
  readonly name: string | null;
  readonly episodeCount: number;
}

export const seasonEntries = (detail: Pick<SeriesDetail, 'episodesBySeason' | 'seasons'>): SeasonEntry[] =>
  seasonsWithEpisodes(detail).map((season) => ({
    season,
    name: season === 0 ? specialsNameOf(detail) : null,
    episodeCount: detail.episodesBySeason.get(season)!.length,
  }));

/** Specials, which are season 0, come first only when there is nothing else. */
export function firstSeason(detail: Episodes) {
  const seasons = seasonsWithEpisodes(detail);
  return seasons.find((season) => season > 0) ?? seasons[0] ?? null;
}

export const episodeByNumber = (detail: Episodes | null | undefined, { season, episodeNum }: EpisodeNumber) =>
  detail?.episodesBySeason.get(season)?.find((episode) => episode.episodeNum === episodeNum) ?? null;

export const firstEpisode = (detail: Episodes) =>
  detail.episodesBySeason.get(firstSeason(detail) ?? 0)?.[0] ?? null;

/**
 * Near the end of an episode, returns it and those that follow, so that the backend can queue the next one.
 * `episodes` are in order.
 */
export function upcomingEpisodesFrom(
  episodes: readonly EpisodeItem[],
  current: EpisodeNumber,
  position: Pick<WatchProgressItem, 'positionMs' | 'durationMs'>,
): QueuedEpisode[] | null {
  if (progressFraction(position) < QUEUE_FROM_FRACTION) return null;
  const all = episodes.filter((episode) => areInOneRow(episode, current));
  const from = all.findIndex(
    ({ season, episodeNum }) => season === current.season && episodeNum === current.episodeNum,
  );
  if (from < 0) return null;
  return all.slice(from, from + MOST_QUEUED).flatMap((episode) => {
    const id = numericId(episode);
    const { season, episodeNum, containerExtension: ext, duration } = episode;
    return id === null ? [] : [{ id, season, episode: episodeNum, ext, duration: duration || undefined }];
  });
}
