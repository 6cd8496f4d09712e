/**
 * Maps genre keys to their English names. The keys are camelCase words and not numbers, so a
 * caller that holds a genre in another form must turn it into one of these first, as with sciFi
 * for Science fiction.
 */
const genre = {
  action: 'Action',
  adventure: 'Adventure',
  animation: 'Animation',
  comedy: 'Comedy',
  crime: 'Crime',
  documentary: 'Documentary',
  drama: 'Drama',
  family: 'Family',
  fantasy: 'Fantasy',
  history: 'History',
  horror: 'Horror',
  music: 'Music',
  mystery: 'Mystery',
  romance: 'Romance',
  sciFi: 'Science fiction',
  tvMovie: 'TV film',
  thriller: 'Thriller',
  war: 'War',
  western: 'Western',
  biography: 'Biography',
  musical: 'Musical',
  sport: 'Sport',
  superhero: 'Superhero',
  film: 'Film',
} as const;
export default genre;

declare module 'i18next' {
  interface Texts {
    genre: typeof genre;
  }
}
