const favorites = {
  movies: 'Films',
  series: 'Series',
  artist: 'Artist',
  changeFailed: 'The change could not be saved. Please try again.',
  addFavorite: 'Add a favourite',
  searchFavoriteContent: 'Find what you love',
  searchPlaceholder: 'Search…',
  clearSearch: 'Clear the search',
  teams: 'Teams',
  stars: 'Stars',
  myMovies: 'My films',
  mySeries: 'My series',
  myStars: 'My stars',
  myTeams: 'My teams',
  trendingMovies: 'Trending films',
  trendingSeries: 'Trending series',
  trendingStars: 'Trending stars',
  popularTeams: 'Popular teams',
  noTrending: 'No suggestions at the moment',
  allTrendingInFavorites: 'All of these are in your favourites already',
  allPopularInFavorites: 'You follow all the popular teams already',
  results: 'Results',
  noResults: 'No results',
  removeFromFavorites: 'Remove from favourites?',
  removeConfirmation: '{{name}} will be removed from your favourites.',
  remove: 'Remove',
  removeNamed: 'Remove {{name}}',
  toggleNamed: 'Favourite: {{name}}',
  addedSuccess: '{{name}} added to favourites',
  actorStays: 'Stars cannot be removed from the favourites',
} as const;
export default favorites;

declare module 'i18next' {
  interface Texts {
    favorites: typeof favorites;
  }
}
