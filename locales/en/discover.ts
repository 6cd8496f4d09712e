const discover = {
  title: 'Discover Korvello',
  triedLabel: 'Features you have tried',
  progress: '{{done}} of {{total}}',
  newBadge: 'New',
  tried: 'Tried',
  actionSet: 'Set up',
  actionCreate: 'Create',
  actionSee: 'See',
  actionTry: 'Try',
  area: {
    sources: 'Account and playlists',
    discover: 'Find something to watch',
    watch: 'Films and series',
    live: 'Live TV',
    player: 'Player',
    alerts: 'Sport and alerts',
  },
} as const;
export default discover;

declare module 'i18next' {
  interface Texts {
    discover: typeof discover;
  }
}
