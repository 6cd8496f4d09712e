/**
 * Supplies the texts for when a title is expected. The delay texts differ by what the days are
 * counted from: 45 in delayBoxOffice gives "~45 d after cinemas".
 */
const predictedVod = {
  movie: 'Film',
  series: 'Series',
  asRole: 'as',
  forYou: 'For you',
  availableNow: 'Available now',
  shouldBeAvailable: 'Should be available',
  today: 'Today',
  tomorrow: 'Tomorrow',
  countdown: 'In {{days}} days',
  delayBoxOffice: '~{{days}} d after cinemas',
  delayStreaming: '~{{days}} d after streaming',
  delayGeneric: '~{{days}} d after release',
} as const;
export default predictedVod;

declare module 'i18next' {
  interface Texts {
    predictedVod: typeof predictedVod;
  }
}
