/**
 * Supplies the texts of a playlist's details. The time in expiresIn arrives ready to read, unit
 * included: "3 days" gives "Expires in 3 days".
 */
const playlistDetail = {
  subscriptionExpired: 'Subscription expired',
  expiresIn: 'Expires in {{time}}',
  server: 'Server: {{location}}',
  channelHealth: 'Channel health',
  channelHealthSubtitle: 'Find out which channels work',
  dataRefreshed: 'Data refreshed',
  loadingData: 'Loading…',
  loadingError: 'The details could not be loaded',
  retry: 'Try again',
} as const;
export default playlistDetail;

declare module 'i18next' {
  interface Texts {
    playlistDetail: typeof playlistDetail;
  }
}
