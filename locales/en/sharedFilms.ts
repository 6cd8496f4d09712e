const sharedFilms = {
  tokenUnavailable: 'Sign in to see this page.',
  cannotLoadFilms: 'The films could not be loaded.',
  error: 'This page could not be loaded. Please try again.',
  retry: 'Retry',
  sharedFilms: 'Films together',
  noSharedFilmsFound: 'No films together',
} as const;
export default sharedFilms;

declare module 'i18next' {
  interface Texts {
    sharedFilms: typeof sharedFilms;
  }
}
