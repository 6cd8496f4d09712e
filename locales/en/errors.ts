const errors = {
  accountDeleted: 'Your account has been deleted',
  activationFailed: 'Could not switch to this playlist: {{error}}',
  addError: 'The playlist could not be added',
  connectionError: 'Something went wrong. Please try again.',
  connectionRetry: 'No connection. Please try again.',
  deleteAccountFailed: 'The account could not be deleted',
  deleteError: 'The playlist could not be deleted',
  deleteFailed: 'Could not delete the playlist: {{error}}',
  duplicatePlaylist: 'You already have this playlist',
  emailAlreadyExists: 'There is already an account with this e-mail address',
  emailNotConfirmed: 'Please confirm your e-mail address first: the link is in your inbox',
  emailVerificationRequired: 'Account created. Confirm your e-mail address to sign in.',
  invalidCredentials: 'Signing in is not possible with these details',
  invalidEmail: 'This e-mail address is not valid',
  invalidFormat: 'The service gave an unreadable answer. Please try again.',
  invalidLoginCredentials: 'E-mail address or password is wrong',
  loadPlaylistsFailed: 'Your playlists could not be loaded: {{error}}',
  loginSuccess: 'Welcome back',
  noBrowser: 'No browser could be opened to sign in',
  notAuthenticated: 'Please sign in first',
  playlistNotFound: 'This playlist no longer exists',
  registrationFailed: 'The account could not be created',
  registrationSuccess: 'Your account is ready',
  serverError: 'Something went wrong with the service. Please try again later.',
  serverUnavailable: 'The service cannot be reached. Please try again.',
  sessionExpired: 'Your session has ended. Please sign in again.',
  setActiveError: 'Could not switch to this playlist',
  timeoutError: 'The service took too long to answer. Please try again.',
  tooManyAttempts: 'Too many attempts. Please wait a moment.',
  tryAgain: 'Try again',
  unexpected: 'Something went wrong',
  updateError: 'The playlist could not be changed',
  updateFailed: 'Could not change the playlist: {{error}}',
  validationError: 'The playlist could not be checked',
  verificationError: 'The state of the playlist is not known',
  weakPassword: 'This password is too weak',
  diskFull: 'This device has no storage space left. Free some space and try again.',
  hostAway: 'Korvello has stopped running on this device. Start it again, and this page will carry on.',
  playlistTooLarge:
    'This playlist is too large for this device. Ask your provider for an Xtream login or a shorter list.',
  connectionFailed: 'The connection failed. Please try again.',
  noPlayer:
    'This computer lacks libmpv, which plays films and channels. Install it, and the player starts by itself.',
  oldPlayer:
    'This computer’s libmpv is too old to play films and channels. A newer version of its system brings one that can.',
  copyCommand: 'Copy the command',
  commandCopied: 'Copied',
} as const;
export default errors;

declare module 'i18next' {
  interface Texts {
    errors: typeof errors;
  }
}
