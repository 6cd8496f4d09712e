const vod = {
  seeAll: 'See all',
  newBadge: 'New',
  moreLikeThis: 'More like this',
  allMovies: 'All films',
  topRated: 'Top rated',
  available4K: 'Available in 4K',
  recentlyAdded: 'Recently added',
  multiQuality: 'In several qualities',
  hiddenGems: 'Hidden gems',
  sortByRating: 'Rating',
  sortByRecent: 'Recent',
  sortByQuality: 'Quality',
  loadError: 'The films could not be loaded',
  noMovies: 'This playlist has no films.',
  allHidden: 'All films of this playlist are in hidden categories.',
  liveOnlyTitle: 'No films in this playlist',
  liveOnlySubtitle: 'It has live TV only. Channels: {channels}, categories: {cats}.',
} as const;
export default vod;

declare module 'i18next' {
  interface Texts {
    vod: typeof vod;
  }
}
