const seriesDetail = {
  noEpisodesFound: 'No episodes were found.',
} as const;
export default seriesDetail;

declare module 'i18next' {
  interface Texts {
    seriesDetail: typeof seriesDetail;
  }
}
