const contentSpeed = {
  contentSpeed: 'Content speed',
  loading: 'Analysing recent releases…',
  retry: 'Try again',
  close: 'Close',
  boxOffice: 'Cinema',
  theaterMovies: 'Released in cinemas',
  streaming: 'Streaming',
  vodPlatforms: 'Released on platforms',
  day: '\u202fd',
  median: 'median',
  med: 'Median',
  seeDetails: 'See details',
  detailedStats: 'Days from release to arrival',
  breakdown: 'Breakdown',
  immediateRange: 'Within 3 days',
  fastRange: 'Within 14 days',
  percentOfCases: '75% arrive within',
  analysis: 'Analysis',
  moviesAnalyzed_one: '{{count}} film analysed',
  moviesAnalyzed_other: '{{count}} films analysed',
  addedVeryQuickly: 'New films arrive very quickly',
  addedQuickly: 'New films arrive quickly',
  standardDelay: 'New films take the usual time',
  highDelay: 'New films take a long time',
  insufficientData: 'Not enough data for a grade',
  needsCatalog: 'The film list could not be read. Open the films, then try again.',
  noRecentMovies: 'No recent releases were found in this playlist.',
  noReleaseDates: 'It is not known when these films were released',
  rateLimited: 'Too many analyses. Try again later.',
  serverUnavailable: 'The analysis service is not answering.',
  analysisError: 'The analysis failed.',
  providerRefusesServer: 'The provider does not answer our service',
} as const;
export default contentSpeed;

declare module 'i18next' {
  interface Texts {
    contentSpeed: typeof contentSpeed;
  }
}
