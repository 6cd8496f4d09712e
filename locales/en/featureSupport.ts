const featureSupport = {
  title: 'Features by playlist type',
  subtitle: 'What works with Xtream, MAC and M3U',
  headerSubtitle: 'Some features depend on your playlist',
  supported: 'Available',
  comingSoon: 'Coming soon',
  notAvailable: 'Not available',
  notAvailableShort: 'Not available for this type of playlist',
  globalFeatures: 'With every playlist',
  playlistFeatures: 'Depending on the type',
  feature: 'Feature',
  nextUp: 'Agenda and reminders',
  explorer: 'Personal suggestions',
  favorites: 'Favourites',
  moodRoulette: 'Mood roulette',
  matchNotifs: 'Match alerts',
  monitoring: 'Monitoring',
  serverInfo: 'Server details',
  categories: 'Categories',
  tmdbMatching: 'Facts and artwork',
  contentNotifs: 'New title alerts',
  channelHealth: 'Channel health',
  contentSpeed: 'Content speed',
  channelSearch: 'Channel search',
  matchChannels: 'Channels of a match',
  footerNote: 'Xtream tells us the most about a library. If your provider offers it, choose it.',
} as const;
export default featureSupport;

declare module 'i18next' {
  interface Texts {
    featureSupport: typeof featureSupport;
  }
}
