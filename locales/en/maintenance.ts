const maintenance = {
  managePlaylists: 'Manage the playlist in use',
  regenerateCache: 'Fetch all lists anew',
  regeneratingCache: 'All lists are being fetched anew. You can go on watching.',
} as const;
export default maintenance;

declare module 'i18next' {
  interface Texts {
    maintenance: typeof maintenance;
  }
}
