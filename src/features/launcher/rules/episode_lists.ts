import { numericId } from '#core/titles.ts';
import {
  type EpisodeNumber,
  isCompleted,
  progressFraction,
  type QueuedEpisode,
  type WatchProgressItem,
} from '#features/library';
import { type SeriesDetail, sortedSeasonNumbers } from '#provider/catalogue/series_detail.ts';

const QUEUE_FROM_FRACTION = 0.85;
const MOST_QUEUED = 60;

type Episodes = Pick<SeriesDetail, 'episodesBySeason'>;

export const seasonsWithEpisodes = (detail: Episodes) =>
  sortedSeasonNumbers(detail).filter((season) => detail.episodesBySeason.get(season)!.length > 0);

/** Specials, which are season 0, come first only when there is nothing else. */
function firstSeason(detail: Episodes) {
  const seasons = seasonsWithEpisodes(detail);
  return seasons.find((season) => season > 0) ?? seasons[0] ?? null;
}

/** The season that a page opens on: that of the last watched episode, or the next after a season's finale. */
export function initialSeason(detail: Episodes, last: WatchProgressItem | null) {
  const season = last?.seasonNumber;
  const episodes = season === undefined ? undefined : detail.episodesBySeason.get(season);
  if (!last || season === undefined || !episodes) return firstSeason(detail);
  const isFinale = episodes.every(({ episodeNum }) => episodeNum <= (last.episodeNumber ?? 0));
  return (
    (isFinale && isCompleted(last) && seasonsWithEpisodes(detail).find((next) => next > season)) || season
  );
}

export const episodeByNumber = (detail: Episodes | null | undefined, { season, episodeNum }: EpisodeNumber) =>
  detail?.episodesBySeason.get(season)?.find((episode) => episode.episodeNum === episodeNum) ?? null;

export const firstEpisode = (detail: Episodes) =>
  detail.episodesBySeason.get(firstSeason(detail) ?? 0)?.[0] ?? null;

/** The episodes of the first version, and those that only the others have. */
export function episodesInOrder(versions: readonly Episodes[]) {
  const numbers = new Set<string>();
  const numberOf = ({ season, episodeNum }: EpisodeNumber) => `${season} ${episodeNum}`;
  return versions
    .flatMap(({ episodesBySeason }) => {
      const added = [...episodesBySeason.values()].flat().filter((each) => !numbers.has(numberOf(each)));
      for (const episode of added) numbers.add(numberOf(episode));
      return added;
    })
    .sort((a, b) => a.season - b.season || a.episodeNum - b.episodeNum);
}

/**
 * Near the end of an episode, returns it and those that follow, so that the backend can queue the next one.
 */
export function upcomingEpisodesFrom(
  detail: Episodes | null | undefined,
  current: EpisodeNumber,
  position: Pick<WatchProgressItem, 'positionMs' | 'durationMs'>,
): QueuedEpisode[] | null {
  if (!detail || progressFraction(position) < QUEUE_FROM_FRACTION) return null;
  const all = episodesInOrder([detail]);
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
