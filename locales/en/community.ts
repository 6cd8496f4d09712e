const community = {
  rateApp: 'Rate Korvello',
  rateAppSubtitle: 'Your rating helps others find it',
  discord: 'Community chat',
  discordSubtitle: 'Help from us and from other viewers',
  recommended: 'Recommended',
  email: 'Write to us',
  website: 'Web site',
  roadmap: 'Roadmap',
  roadmapSubtitle: 'What is here and what comes next',
  roadmapTitle: 'Where Korvello is going',
  currentVersion: 'Available',
  betaVersion: 'New',
  upcomingGoals: 'Coming next',
  futureGoals: 'Further ahead',
  suggestion: 'Is something missing? Tell us your idea through the feedback form.',
  v1Features: {
    monitoring: 'Monitoring of your provider',
    explorer: 'A home with personal suggestions',
    nextUp: 'An agenda of releases and matches',
    favorites: 'Favourite films, series, actors and teams',
    language: 'Six languages',
    notifications: 'Notifications',
  },
  v2Features: {
    notifInbox: 'An inbox for notifications',
    moodRoulette: 'Mood roulette',
    channelHealth: 'Channel health',
    calendarRedesign: 'A redesigned agenda',
    matchDetail: 'Match pages with line-ups',
    multiPlaylist: 'Several playlists',
    betterUx: 'Easier navigation',
  },
  v3Features: {
    actorPrediction: 'Forecasts for your actors’ next films',
    predictionNotif: 'Alerts for these forecasts',
    availableNow: 'A list of what has just become available',
    communityRanking: 'A community ranking of providers',
  },
  futureFeatures: {
    player: 'A player that does even more',
    providerTrust: 'Trust scores for providers',
    community: 'Lists shared between viewers',
    epg: 'A richer programme guide',
    iptvEditor: 'A playlist editor',
  },
} as const;
export default community;

declare module 'i18next' {
  interface Texts {
    community: typeof community;
  }
}
