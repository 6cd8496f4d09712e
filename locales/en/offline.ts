/**
 * Supplies the texts for a missing connection. An empty page has two bodies, and the one for users
 * with downloads points to what still plays.
 */
const offline = {
  fullScreenTitle: 'You are offline',
  retry: 'Check again',
  stillOffline: 'Still no connection',
  emptyStateTitle: 'No internet connection',
  emptyStateBody: 'Check your network and try again.',
  emptyStateBodyWithDownloads: 'What you have downloaded can be watched without a connection.',
  viewMyDownloads: 'See my downloads',
} as const;
export default offline;

declare module 'i18next' {
  interface Texts {
    offline: typeof offline;
  }
}
