const tvShell = {
  playlistExpired: 'Your subscription for “{{name}}” has ended',
  playlistExpiredHint: 'Renew it with your provider, or choose another playlist in the settings.',
  switchFailed: 'Something is wrong with the playlist',
  matchStarting: '{{teams}} starts in {{min}} min',
  matchStartingNow: '{{teams}} is starting',
  matchOnChannel: 'On {{channel}}',
} as const;
export default tvShell;

declare module 'i18next' {
  interface Texts {
    tvShell: typeof tvShell;
  }
}
