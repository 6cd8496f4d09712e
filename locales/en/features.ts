const features = {
  portuguese: {
    title: 'Now in Portuguese',
    body: 'Korvello speaks the Portuguese of Brazil and of Portugal.',
  },
  pairTv: {
    title: 'Pair a television',
    body: 'Sign your TV in with a code, without typing a password.',
  },
  profiles: {
    title: 'Profiles',
    body: 'Everyone at home gets their own favourites and history.',
  },
  sync: {
    title: 'In sync everywhere',
    body: 'Favourites and progress follow you to every device.',
  },
  multiPlaylist: {
    title: 'Several playlists',
    body: 'Add all your providers and switch between them.',
  },
  moodRoulette: {
    title: 'Mood roulette',
    body: 'Say how you feel and get something to watch.',
  },
  communityTrending: {
    title: 'Trending now',
    body: 'The titles that people are watching most.',
  },
  actorPages: {
    title: 'Actor pages',
    body: 'Open a cast member to see their films in your playlist.',
  },
  groupedVersions: {
    title: 'One film, all versions',
    body: 'Qualities and languages share a single poster.',
  },
  hiddenCategories: {
    title: 'Hide categories',
    body: 'Keep only the categories that you watch.',
  },
  autoplayNext: {
    title: 'Next episode',
    body: 'The next episode starts by itself.',
  },
  skipIntro: {
    title: 'Skip the intro',
    body: 'Jump past recaps and opening titles with one press.',
  },
  resume: {
    title: 'Pick up where you left off',
    body: 'What you have started waits for you on the home screen.',
  },
  xray: {
    title: 'X-Ray',
    body: 'See the cast without leaving the film.',
  },
  liveQuality: {
    title: 'Live quality',
    body: 'Choose the quality in which channels start.',
  },
  liveGrouped: {
    title: 'A tidy channel list',
    body: 'Each channel appears once, with all its qualities.',
  },
  liveRecents: {
    title: 'Recent channels',
    body: 'Go straight back to what you watched last.',
  },
  replay: {
    title: 'Replays',
    body: 'Watch a missed programme from the guide.',
  },
  tvHome: {
    title: 'Channels on your home screen',
    body: 'Your channels are one press away.',
  },
  tvLongPress: {
    title: 'Hold OK for more',
    body: 'Hold OK on a channel to open its options.',
  },
  onlineSubtitles: {
    title: 'Online subtitles',
    body: 'Find subtitles in your language while you watch.',
  },
  gestures: {
    title: 'Player gestures',
    body: 'Double-tap to jump, swipe for volume, pinch to fill.',
  },
  pipBackground: {
    title: 'Keep playing',
    body: 'Playback goes on while you use another app.',
  },
  keyboardShortcuts: {
    title: 'Keyboard shortcuts',
    body: 'Control the player from the keyboard.',
  },
  downloads: {
    title: 'Downloads',
    body: 'Take films and episodes with you, without a network.',
  },
  matchSheet: {
    title: 'Match details',
    body: 'Line-ups, the score and the channel that shows it.',
  },
  notifications: {
    title: 'Notifications',
    body: 'Know when a match starts or a title arrives.',
  },
  monitoring: {
    title: 'Provider health',
    body: 'See how reliable and fast your provider is.',
  },
  expiryAlert: {
    title: 'Expiry warning',
    body: 'See in good time when your subscription ends.',
  },
} as const;
export default features;

declare module 'i18next' {
  interface Texts {
    features: typeof features;
  }
}
