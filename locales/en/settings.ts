/**
 * Supplies the English texts of the settings, for the list of entries and for the television's
 * playlist dialogs. Entries come in two shapes: flat pairs such as language and languageSubtitle,
 * and nested objects such as clearHistory with title and subtitle. A lookup has to follow the
 * shape in use. The group texts head the sections, value holds the labels within them, and
 * tv.playlist covers managing playlists on the television.
 */
const settings = {
  title: 'Settings',
  subtitle: 'Korvello the way you like it',
  notifications: 'Notifications',
  notificationsSubtitle: 'What you want to hear about',
  language: 'Language',
  languageSubtitle: 'Of the application and of film descriptions',
  videoQuality: 'Video quality',
  videoQualitySubtitle: 'Which version of a channel is opened',
  hiddenCategories: { title: 'Hidden categories', subtitle: 'What you never want to see in lists' },
  clearHistory: { title: 'Clear history', subtitle: 'Forget what was watched' },
  userAgentSubtitle: 'How the player introduces itself to providers',
  autoRefresh: {
    refreshDone: 'Catalogue refreshed',
    refreshingAll: 'Refreshing the catalogue…',
    title: 'Automatic refresh',
    subtitle: 'How playlists are kept up to date',
    never: 'Not yet',
  },
  openSubtitles: { title: 'Online subtitles', subtitle: 'Your account for more subtitles' },
  maintenanceSubtitle: 'Add, change, check and remove',
  account: 'Account',
  accountSubtitle: 'E-mail address, password and sign-out',
  group: {
    sources: 'Sources',
    iptv: 'Watching',
    interface: 'Interface',
    alerts: 'Alerts',
    account: 'Account',
    community: 'Community',
    other: 'Other',
  },
  value: {
    managePlaylists: 'My playlists',
    videoQuality: 'Video quality',
    userAgentLabel: 'Player identity',
    autoRefreshLabel: 'Automatic refresh',
    languageLabel: 'Language',
    notificationsLabel: 'Notifications',
    accountLabel: 'My account',
    discord: 'Community chat',
    supportPage: 'Web site',
    privacyPolicy: 'Privacy policy',
    termsOfUse: 'Terms of use',
    playlistCount_one: '{{count}} playlist',
    playlistCount_other: '{{count}} playlists',
  },
  tv: {
    playlist: {
      actionError: 'That did not work. Please try again.',
      cannotDeleteActive: 'The active playlist cannot be deleted here. Switch to another one first.',
      delete: 'Delete',
      deleteConfirmMessage: '“{{name}}” will be removed from all your devices.',
      deleteConfirmTitle: 'Delete this playlist?',
      deleted: 'Playlist deleted',
      manageTitle: 'Manage the playlist',
      rename: 'Rename',
      renameTitle: 'Rename the playlist',
      renamed: 'Playlist renamed',
      switchError: 'The playlist could not be switched to',
      add: 'Add a playlist',
      loading: 'Loading your playlists…',
      empty: 'No playlist yet. Add the one of your provider.',
      switching: 'Switching…',
    },
  },
} as const;
/**
 * Exported as one object, so nested texts are reached by their path, such as
 * tv.playlist.renameTitle.
 */
export default settings;

/**
 * The type is taken from the object, so a key added or removed above changes Texts without a
 * second edit here. Because of as const it carries the exact strings, not just string.
 */
declare module 'i18next' {
  interface Texts {
    settings: typeof settings;
  }
}
