import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';

/**
 * What an episode is about. TMDB's texts are in the viewer's language, but they belong to other episodes where the
 * provider divides its seasons differently. So they go first only if they cover the whole list of the season, in which a
 * missing text is empty.
 */
export function episodePlot(
  { episodeNum, plot }: Pick<EpisodeItem, 'episodeNum' | 'plot'>,
  listed: readonly unknown[],
  tmdbPlots: ReadonlyMap<number, string> | undefined,
) {
  const own = plot?.trim() || null;
  const known = tmdbPlots?.get(episodeNum) || null;
  return (tmdbPlots?.size ?? 0) >= listed.length ? (known ?? own) : (own ?? known);
}
