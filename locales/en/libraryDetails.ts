/**
 * Supplies the title and the refresh label of the library details.
 */
const libraryDetails = {
  title: 'Library',
  refresh: 'Refresh',
} as const;
export default libraryDetails;

declare module 'i18next' {
  interface Texts {
    libraryDetails: typeof libraryDetails;
  }
}
