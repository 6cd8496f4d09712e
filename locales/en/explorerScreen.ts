const explorerScreen = {
  noTrailerForMovie: 'This title has no trailer',
  errorOpeningTrailer: 'The trailer could not be opened',
  liveTrending: 'Trending live',
  liveTrendingViewers: '{{viewers}} watching',
  recentlyAdded: 'Recently added',
} as const;
export default explorerScreen;

declare module 'i18next' {
  interface Texts {
    explorerScreen: typeof explorerScreen;
  }
}
