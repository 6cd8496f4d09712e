/**
 * Supplies the maintenance labels; regenerateCache names the action and regeneratingCache tells
 * that it is running.
 */
const maintenance = {
  managePlaylists: 'Manage the playlist in use',
  regenerateCache: 'Refresh the whole library',
  regeneratingCache: 'Refreshing your library. You can keep watching.',
} as const;
export default maintenance;

declare module 'i18next' {
  interface Texts {
    maintenance: typeof maintenance;
  }
}
