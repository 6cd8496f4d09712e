/**
 * Supplies the English texts for listing, adding, checking and deleting playlists. The name
 * placeholder changes its meaning: in deleteSourceMessage it is the playlist about to go, in
 * deletedWithNewActive the one that takes over. Passing the deleted name to the latter would
 * report the wrong playlist as in use. For expiresInDays, count 1 gives "Ends in 1 day" and 0
 * gives "Ends in 0 days".
 */
const playlistManagement = {
  title: 'Playlist in use',
  noSources: 'No playlist yet',
  noSourcesHint: 'Add your provider’s playlist to watch its channels, films and series.',
  addSource: 'Add a playlist',
  refresh: 'Check again',
  edit: 'Edit',
  delete: 'Delete',
  channels: 'Channels',
  movies: 'Films',
  series: 'Series',
  deleteSource: 'Delete this playlist?',
  deleteSourceMessage:
    '“{{name}}” will be removed from all your devices. Your subscription with the provider stays as it is.',
  deleting: 'Deleting the playlist…',
  playlistDeleted: 'Playlist deleted',
  deletedWithNewActive: 'Playlist deleted. Now using “{{name}}”.',
  playlistAdded: '“{{name}}” was added',
  playlistUpdated: '“{{name}}” was saved',
  refreshed: 'The playlist works',
  expired: 'Subscription ended',
  sourcesCount_one: '{{count}} playlist in your account',
  sourcesCount_other: '{{count}} playlists in your account',
  expiresInDays_one: 'Ends in {{count}} day',
  expiresInDays_other: 'Ends in {{count}} days',
} as const;
export default playlistManagement;

declare module 'i18next' {
  interface Texts {
    playlistManagement: typeof playlistManagement;
  }
}
