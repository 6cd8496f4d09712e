const series = {
  seeAll: 'See all',
  newBadge: 'New',
  watch: 'Watch',
} as const;
export default series;

declare module 'i18next' {
  interface Texts {
    series: typeof series;
  }
}
