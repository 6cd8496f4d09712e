import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';

/** A list of episodes and the position of the playing one in it. */
export interface EpisodeCursor {
  readonly episodes: readonly EpisodeItem[];
  readonly index: number;
  readonly nextEpisode: EpisodeItem | null;
  readonly previousEpisode: EpisodeItem | null;
}

export const episodeCursor = (episodes: readonly EpisodeItem[], index: number): EpisodeCursor => ({
  episodes,
  index,
  nextEpisode: episodes[index + 1] ?? null,
  previousEpisode: episodes[index - 1] ?? null,
});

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
