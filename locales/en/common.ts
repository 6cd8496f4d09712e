const common = {
  cancel: 'Cancel',
  close: 'Close',
  esc: 'Esc',
  toCancel: 'to cancel',
  loadFailedTitle: 'This could not be loaded',
  retry: 'Try again',
  justNow: 'Just now',
  timeAgoUnknown: 'Time unknown',
  minutesAgo_one: '{{count}} minute ago',
  minutesAgo_other: '{{count}} minutes ago',
  hoursAgo_one: '{{count}} hour ago',
  hoursAgo_other: '{{count}} hours ago',
  daysAgo_one: '{{count}} day ago',
  daysAgo_other: '{{count}} days ago',
  overAMonthAgo: 'Over a month ago',
  back: 'Back',
  loading: 'Loading…',
  noPlaylist: 'No playlist',
  search: 'Search',
  favorites: 'Favourites',
  notifications: 'Notifications',
  exit: 'Leave',
  exitConfirm: {
    title: 'Leave Korvello?',
    body: 'Your place in films and series is kept.',
    stay: 'Stay',
  },
  plusNCategories: '+{{n}} more',
  switchToPlaylist: 'Switch to “{{name}}”',
  switchingToPlaylist: 'Switching…',
  seeLiveTv: 'Watch live TV',
  addAnotherPlaylist: 'Add another playlist',
  live: 'LIVE',
  disabled: 'Off',
  about: 'About',
  version: 'Version',
  save: 'Save',
  tmdbAttribution: 'This product uses the TMDB API but is not endorsed or certified by TMDB.',
  unknownTeam: 'Unknown team',
  unknownLeague: 'Unknown league',
  watch: 'Watch',
  tryAgain: 'Try again',
} as const;
export default common;

declare module 'i18next' {
  interface Texts {
    common: typeof common;
  }
}
