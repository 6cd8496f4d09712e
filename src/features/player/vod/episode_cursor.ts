import { areInOneRow } from '#features/catalogue';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';

/** A list of episodes and the position of the playing one in it. */
export interface EpisodeCursor {
  readonly episodes: readonly EpisodeItem[];
  readonly index: number;
  readonly nextEpisode: EpisodeItem | null;
  readonly previousEpisode: EpisodeItem | null;
}

/** Specials lead to specials only. */
export function episodeCursor(episodes: readonly EpisodeItem[], index: number): EpisodeCursor {
  const current = episodes[index];
  const inRow = (other: EpisodeItem | undefined) =>
    current && other && areInOneRow(current, other) ? other : null;
  return {
    episodes,
    index,
    nextEpisode: inRow(episodes[index + 1]),
    previousEpisode: inRow(episodes[index - 1]),
  };
}

/** Falls back to season and number, because each version of a series gives its episodes different ids. */
export function indexOfEpisode(episodes: readonly EpisodeItem[], { id, season, episodeNum }: EpisodeItem) {
  const index = episodes.findIndex((other) => other.id === id);
  return index >= 0
    ? index
    : episodes.findIndex((other) => other.season === season && other.episodeNum === episodeNum);
}

/** "S1 E2 - The Crossing" */
export const episodeSubtitle = ({ season, episodeNum, title }: EpisodeItem) =>
  [`S${season} E${episodeNum}`, title].filter(Boolean).join(' - ');
