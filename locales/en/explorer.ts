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
} as const;
export default explorer;

declare module 'i18next' {
  interface Texts {
    explorer: typeof explorer;
  }
}
