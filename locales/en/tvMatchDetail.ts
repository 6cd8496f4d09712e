const tvMatchDetail = {
  tbd: 'To be decided',
  home: 'Home',
  live: 'Live',
  fullTime: 'Full time',
  finished: 'Finished',
  competition: 'Competition',
  whereToWatch: 'Where to watch',
  lineups: 'Line-ups',
  statusProbable: 'Probable',
  statusOfficial: 'Official',
  statusFinal: 'Final',
  loadingLineups: 'Loading line-ups…',
  lineupsNotAnnounced: 'Line-ups not announced yet',
} as const;
export default tvMatchDetail;

declare module 'i18next' {
  interface Texts {
    tvMatchDetail: typeof tvMatchDetail;
  }
}
