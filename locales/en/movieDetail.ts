/**
 * Supplies the director label and the heading for a failed film load.
 */
const movieDetail = {
  director: 'Director',
  loadFailedTitle: 'This film could not be loaded',
} as const;
export default movieDetail;

declare module 'i18next' {
  interface Texts {
    movieDetail: typeof movieDetail;
  }
}
