const sharedFilms = {
  tokenUnavailable: 'Sign in to see this page.',
  cannotLoadFilms: 'The films could not be loaded.',
  error: 'Something went wrong: {{error}}',
  retry: 'Retry',
  sharedFilms: 'Films together',
  noSharedFilmsFound: 'No film together was found.',
} as const;
export default sharedFilms;

declare module 'i18next' {
  interface Texts {
    sharedFilms: typeof sharedFilms;
  }
}
