/**
 * Supplies the English texts for series lists, seasons and episodes. An empty list has different
 * explanations: the playlist has live channels alone, has no series, or has them all in hidden
 * categories. In season and episode the number is num, not count, so no plural form is looked up
 * and 2 gives "Season 2". The resume pair is chosen by count, though its two wordings are equal.
 */
const series = {
  seeAll: 'See all',
  newBadge: 'New',
  loadError: 'This episode could not be loaded.',
  season: 'Season {{num}}',
  noEpisodes: 'This season has no episodes',
  startWatching: 'Start watching',
  resume_one: 'Resume {{episode}} · {{remaining}} left',
  resume_other: 'Resume {{episode}} · {{remaining}} left',
  playEpisode: 'Watch {{episode}}',
  episodeInProgress: 'In progress',
  episodeNextUp: 'Next up',
  episodeWatched: 'Watched',
  liveOnlySubtitle: 'It has live TV only. Channels: {channels}, categories: {cats}.',
  liveOnlyTitle: 'No series in this playlist',
  allSeries: 'All series',
  topRated: 'Top rated',
  recentlyAdded: 'Recently added',
  bingeWorthy: 'Binge-worthy',
  epicSagas: 'Epic sagas',
  listLoadError: 'The series could not be loaded',
  noSeries: 'This playlist has no series.',
  allHidden: 'All series of this playlist are in hidden categories.',
  episode: 'Episode {{num}}',
} as const;
export default series;

declare module 'i18next' {
  interface Texts {
    series: typeof series;
  }
}
