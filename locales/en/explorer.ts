const explorer = {
  noProgramInfo: 'No programme information',
  noIptvSource: 'No TV provider yet',
  addPlaylistToDiscover: 'Add the playlist of your provider to watch its channels here.',
  addSource: 'Add a playlist',
  streamError: 'This stream cannot be opened right now.',
  filters: {
    movies: 'Films',
    series: 'Series',
  },
  resumeNotInPlaylist: 'This title is no longer in your playlist.',
  collectionSingular: 'collection',
  collectionPlural: 'collections',
  collectionUpper: 'COLLECTION',
  collectionTitleCount_one: '{{count}} title',
  collectionTitleCount_other: '{{count}} titles',
  inThisCollection: 'In this collection',
  noResults: 'No results',
  collections: 'Collections',
  seeAll: 'See all',
  forYou: 'For you',
  continueWatching: 'Continue watching',
  viewDetails: 'View details',
  removeFromList: 'Remove from the list',
  minutesRemaining: '{{minutes}} min left',
  hoursRemaining: '{{hours}} h left',
  hoursMinutesRemaining: '{{hours}} h {{minutes}} min left',
  caughtUp: 'All caught up',
  caughtUpComingSoon: 'Coming soon',
  newEpisodeIn_one: 'New episode tomorrow',
  newEpisodeIn_other: 'New episode in {{count}} days',
  newEpisodeOn: 'New episode on {{date}}',
  loadingError: 'Your home could not be loaded',
  retry: 'Try again',
  noContentTitle: 'Nothing to discover yet',
  noContentSubtitle: 'Recommendations will appear here. Pull down to refresh.',
  liveOnlyTitle: 'This playlist is all live TV',
  liveOnlySubtitle: 'It has {channels} channels in {cats} categories, but no films or series to recommend.',
} as const;
export default explorer;

declare module 'i18next' {
  interface Texts {
    explorer: typeof explorer;
  }
}
