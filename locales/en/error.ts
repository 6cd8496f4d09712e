const error = {
  AUTH_EXPIRED: 'Your session has ended. Please sign in again.',
  AUTH_FORGOTTEN: 'This computer can no longer read your saved session. Please sign in again.',
  AUTH_LOCKED:
    'The keyring of this computer is locked. Please sign in again, or open it and restart Korvello.',
  AUTH_LOST: 'The accounts on this computer can no longer be read. Please create a new one.',
  FORBIDDEN: 'This account does not allow that',
  INTERNAL_ERROR: 'Something went wrong. Please try again.',
  MAC_PORTAL_NOT_SUPPORTED: 'This does not work with portal playlists',
  NETWORK_UNREACHABLE: 'No connection. Check your network and try again.',
  NO_ACTIVE_PLAYLIST: 'No playlist is active',
  NOT_FOUND: 'This no longer exists',
  PAIRING_CODE_EXPIRED: 'This code is not valid. Enter the one that your television shows now.',
  PLAYLIST_BANNED: 'The provider has blocked this account. Please contact them.',
  PLAYLIST_DISABLED: 'The provider has disabled this account. Please contact them.',
  PLAYLIST_DUPLICATE: 'You already have this playlist',
  PLAYLIST_EXPIRED: 'The subscription of this playlist has ended',
  PLAYLIST_LIST_REFUSED:
    'The provider refuses this list. Please check the login, or wait a minute: some send their list only once a minute.',
  PLAYLIST_LOGIN_REFUSED: 'The provider refuses this login. Please check it.',
  PLAYLIST_NOT_A_LIST: 'This address holds no playlist',
  PLAYLIST_UNREACHABLE: 'The provider’s server did not answer. Please try again later.',
  PLAYLIST_VALIDATION_BUSY: 'Another playlist is being checked. Please wait a moment.',
  PLAYLIST_XTREAM_FELL_BACK_TO_M3U: 'Added as a simple list: some details may be missing',
  PROVIDER_REFUSES_SERVER: 'The provider does not answer our service',
  RATE_LIMITED: 'Too many requests. Please wait a moment.',
  REQUEST_TIMEOUT: 'The answer took too long. Please try again.',
  SUBTITLES_QUOTA_EXCEEDED: 'No more subtitles can be downloaded today',
  VALIDATION_ERROR: 'Please check what you entered',
} as const;
export default error;

declare module 'i18next' {
  interface Texts {
    error: typeof error;
  }
}
