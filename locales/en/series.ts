const series = {
  seeAll: 'See all',
  newBadge: 'New',
  watch: 'Watch',
  loadError: 'This episode could not be loaded.',
} as const;
export default series;

declare module 'i18next' {
  interface Texts {
    series: typeof series;
  }
}
