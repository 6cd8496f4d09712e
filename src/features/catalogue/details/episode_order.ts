import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';

export type EpisodeNumber = Pick<EpisodeItem, 'season' | 'episodeNum'>;
type Episodes = Pick<SeriesDetail, 'episodesBySeason'>;

export const isBefore = (one: EpisodeNumber, other: EpisodeNumber) =>
  one.season < other.season || (one.season === other.season && one.episodeNum < other.episodeNum);

/** The same for two episodes of one number. Some providers number by date. */
export const keyOfNumber = ({ season, episodeNum }: EpisodeNumber) => season * 1e9 + episodeNum;

export const episodesOf = (detail: Episodes | null | undefined) =>
  [...(detail?.episodesBySeason.values() ?? [])].flat();

/** The episodes of the first version, and those that only the others have. */
export function episodesInOrder<Episode extends EpisodeNumber>(versions: readonly (readonly Episode[])[]) {
  const numbers = new Set<number>();
  return versions
    .flatMap((episodes) => {
      const added = episodes.filter((each) => !numbers.has(keyOfNumber(each)));
      for (const episode of added) numbers.add(keyOfNumber(episode));
      return added;
    })
    .sort((a, b) => a.season - b.season || a.episodeNum - b.episodeNum);
}

/**
 * Whether a viewer may go on from one to the other. Specials, which are season 0, are a row of their own. Where
 * there is nothing else, that makes no difference.
 */
export const areInOneRow = (one: Pick<EpisodeNumber, 'season'>, other: Pick<EpisodeNumber, 'season'>) =>
  one.season > 0 === other.season > 0;

/** What plays after an episode, which need not be listed itself. `episodes` are in order. */
export const followingEpisode = <Episode extends EpisodeNumber>(
  episodes: readonly Episode[],
  episode: EpisodeNumber,
) => episodes.find((each) => areInOneRow(each, episode) && isBefore(episode, each)) ?? null;
