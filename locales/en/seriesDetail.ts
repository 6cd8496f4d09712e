const seriesDetail = {
  noEpisodesFound: 'No episodes were found.',
  season: 'Season {{number}}',
  episodes: 'Episodes',
} as const;
export default seriesDetail;

declare module 'i18next' {
  interface Texts {
    seriesDetail: typeof seriesDetail;
  }
}
