/**
 * Supplies the episode list's texts, with separate ones for loading and for an empty result.
 */
const seriesDetail = {
  noEpisodesFound: 'No episodes were found.',
  episodes: 'Episodes',
  loadingEpisodes: 'Loading episodes…',
  lastAvailable: 'Latest episode: {{episode}}',
} as const;
export default seriesDetail;

declare module 'i18next' {
  interface Texts {
    seriesDetail: typeof seriesDetail;
  }
}
