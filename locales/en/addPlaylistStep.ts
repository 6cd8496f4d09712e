const addPlaylistStep = {
  bulletLiveTv: 'Live television',
  bulletLiveTvSub: 'Your channels, with their guide',
  bulletMonitoring: 'An eye on your provider',
  bulletMonitoringSub: 'Know when it is down, and when it is back',
  bulletReco: 'Recommendations',
  bulletRecoSub: 'Films and series for your taste',
  bulletSports: 'Your teams',
  bulletSportsSub: 'Every match, with its channel',
} as const;
export default addPlaylistStep;

declare module 'i18next' {
  interface Texts {
    addPlaylistStep: typeof addPlaylistStep;
  }
}
