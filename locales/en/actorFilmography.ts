const actorFilmography = {
  tokenUnavailable: 'Sign in to see this page.',
  cannotLoadFilmography: 'The filmography could not be loaded.',
  error: 'This page could not be loaded. Please try again.',
  retry: 'Retry',
  alsoIn: 'Also in: {{titles}}',
  andOthers_one: 'and {{count}} other',
  andOthers_other: 'and {{count}} others',
  seeLess: 'See less',
  seeMore: 'See more',
  seeAll: 'See all',
  duos: 'Duos',
  directedBy: 'Directed by {{name}}',
  withPerson: 'With {{name}}',
  films_one: '{{count}} film',
  films_other: '{{count}} films',
  filmsTogether_one: '{{count}} film together',
  filmsTogether_other: '{{count}} films together',
  filmsInOrder_one: '{{count}} film',
  filmsInOrder_other: '{{count}} films in order',
  countAtHome_one: '{{count}} in your playlist',
  countAtHome_other: '{{count}} in your playlist',
  allAtHome: 'all in your playlist',
  marathon: 'Marathon',
  marathons: 'Marathons',
  sagaOf: 'The {{name}} saga',
  resumeAt: 'Resume at {{time}}',
  start: 'Start',
  bestMovies: 'Best films',
  bestMoviesSub: 'By audience rating',
  characters: 'Characters',
  careerTimeline: 'Career',
  careerSub: 'Year by year',
  biography: 'Biography',
  mostKnown: 'Best known for',
  inPlaylist: 'In my playlist',
  inOrder: 'In order',
  checking: 'Looking in your playlist',
  characterEyebrow: 'IT’S {{name}}.',
  age: '{{years}} yrs',
} as const;
export default actorFilmography;

declare module 'i18next' {
  interface Texts {
    actorFilmography: typeof actorFilmography;
  }
}
