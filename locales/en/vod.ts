const vod = {
  seeAll: 'See all',
  newBadge: 'New',
  watch: 'Watch',
  moreLikeThis: 'More like this',
} as const;
export default vod;

declare module 'i18next' {
  interface Texts {
    vod: typeof vod;
  }
}
