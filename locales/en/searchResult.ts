/**
 * Supplies the labels that mark a result as series or film.
 */
const searchResult = {
  series: 'Series',
  movie: 'Film',
} as const;
export default searchResult;

declare module 'i18next' {
  interface Texts {
    searchResult: typeof searchResult;
  }
}
