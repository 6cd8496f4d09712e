const favorites = {
  movies: 'Films',
  series: 'Series',
  artist: 'Artist',
  changeFailed: 'The change could not be saved. Please try again.',
} as const;
export default favorites;

declare module 'i18next' {
  interface Texts {
    favorites: typeof favorites;
  }
}
