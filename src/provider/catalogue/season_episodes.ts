import { episodeTitle, findEpisodeMark } from '#text/episode_names.ts';
import { byTitleRank, namedVersionOf } from '#text/quality_labels.ts';
import { plainTitle, readTitleName } from '#text/title_names.ts';
import type { EpisodeItem } from './series_detail.ts';

/**
 * Puts the episodes of one season in order, as a provider lists them: in any order, some without a
 * number, some twice. Takes the series' name and all marks off their titles. An episode that has no title
 * of its own gets an empty one.
 */
export function seasonEpisodes(listed: readonly EpisodeItem[], seriesName: string) {
  const titles = listed.map(({ title }) => episodeTitle(title, seriesName));
  const numbers = new Set(listed.map(({ episodeNum }) => episodeNum));
  // A server that sends one number for all episodes does not know it.
  const isCounted = numbers.size > 1 || (!numbers.has(0) && new Set(titles).size === 1);
  const episodes = listed.map((episode, place) => {
    const isKnown = isCounted && episode.episodeNum > 0;
    const named = isKnown ? null : findEpisodeMark(episode.title)?.episode;
    return {
      ...episode,
      episodeNum: named ?? (isCounted ? episode.episodeNum : place + 1),
      title: titles[place]!,
      version: namedVersionOf(readTitleName(episode.title)),
    };
  });
  const kept: typeof episodes = [];
  for (const episode of episodes.sort((a, b) => a.episodeNum - b.episodeNum)) {
    const copy = kept.findIndex((other) => isSameEpisode(other, episode));
    if (copy < 0) kept.push(episode);
    else if (byTitleRank(episode.version, kept[copy]!.version) < 0) kept[copy] = episode;
  }
  const series = plainTitle(seriesName).toLowerCase();
  /** "Naruto 001" and "01 Naruto" */
  const tellsOnlyNumber = ({ title, episodeNum }: EpisodeItem) => {
    const rest = title
      .toLowerCase()
      .replace(series, '')
      .replace(/[\s.#–-]/g, '');
    return /^\d+$/.test(rest) && Number(rest) === episodeNum;
  };
  return kept.map(
    ({ version: _, ...episode }): EpisodeItem =>
      tellsOnlyNumber(episode) ? { ...episode, title: '' } : episode,
  );
}

/** Some panels give one number to two episodes, whose titles then differ. */
const isSameEpisode = (one: EpisodeItem, other: EpisodeItem) =>
  one.episodeNum === other.episodeNum &&
  (!one.title || !other.title || one.title.toLowerCase() === other.title.toLowerCase());
