const favorites = {
  movies: 'Films',
  series: 'Series',
} as const;
export default favorites;

declare module 'i18next' {
  interface Texts {
    favorites: typeof favorites;
  }
}
