const errors = {
  accountDeleted: 'Your account has been deleted',
  connectionError: 'The connection failed: {{error}}',
  connectionRetry: 'No connection. Please try again.',
  deleteAccountFailed: 'The account could not be deleted',
  emailAlreadyExists: 'There is already an account with this e-mail address',
  emailNotConfirmed: 'Please confirm your e-mail address first: the link is in your inbox',
  emailVerificationRequired: 'Account created. Confirm your e-mail address to sign in.',
  guestFailed: 'Could not start without an account',
  invalidCredentials: 'Signing in is not possible with these details',
  invalidEmail: 'This e-mail address is not valid',
  invalidFormat: 'The service gave an unreadable answer',
  invalidLoginCredentials: 'E-mail address or password is wrong',
  loginSuccess: 'Welcome back',
  noBrowser: 'No browser could be opened to sign in',
  notAuthenticated: 'Please sign in first',
  registrationFailed: 'The account could not be created',
  registrationSuccess: 'Your account is ready',
  serverError: 'Something went wrong with the service. Please try again later.',
  serverUnavailable: 'The service cannot be reached',
  sessionExpired: 'Your session has ended. Please sign in again.',
  timeoutError: 'The service took too long to answer',
  tooManyAttempts: 'Too many attempts. Please wait a moment.',
  tryAgain: 'Try again',
  unexpected: 'Something went wrong',
  weakPassword: 'This password is too weak',
} as const;
export default errors;

declare module 'i18next' {
  interface Texts {
    errors: typeof errors;
  }
}
