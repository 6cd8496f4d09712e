/**
 * Supplies the playlist picker's texts and status names. i18next chooses the suffix from count: 1
 * gives "1 playlist", while 0 and 2 take the _other form.
 */
const iptvSelector = {
  title: 'My playlists',
  options: 'Edit or delete “{{name}}”',
  switching: 'Switching…',
  statusOnline: 'Online',
  statusOffline: 'Offline',
  statusDegraded: 'Unstable',
  statusPending: 'Being checked',
  statusMaintenance: 'Maintenance',
  playlistsAvailable_one: '{{count}} playlist',
  playlistsAvailable_other: '{{count}} playlists',
} as const;
export default iptvSelector;

declare module 'i18next' {
  interface Texts {
    iptvSelector: typeof iptvSelector;
  }
}
