/**
 * Supplies the English search texts. The singular keys movieOne and seriesOne are ordinary keys
 * without a plural suffix, so the caller chooses them and count does not. Both noResults and
 * similarNames repeat the query.
 */
const search = {
  actors: 'Actors',
  bestMatch: 'Best match',
  clearQuery: 'Clear the search',
  failed: 'The search could not be completed',
  indexing: 'Getting your playlist ready…',
  movieOne: 'Film',
  movies: 'Films',
  noResults: 'No results for “{{query}}”',
  similarNames: 'Nothing found for “{{query}}”. Similar names:',
  noneFound: 'No titles found in your playlist',
  openDetail: 'View',
  recent: 'Recent searches',
  seeAll: 'See all',
  series: 'Series',
  seriesOne: 'Series',
  showLess: 'Show less',
  todaysEvents: 'Today',
  tryDifferent: 'Try other words',
} as const;
export default search;

declare module 'i18next' {
  interface Texts {
    search: typeof search;
  }
}
