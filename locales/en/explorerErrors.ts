const explorerErrors = {
  genericError: 'Something went wrong. Please try again.',
  sessionExpired: 'Your session has expired. Please sign in again.',
  serverTimeout: 'The server is taking too long to respond.',
  connectionRefused: 'The server cannot be reached. Check your connection.',
} as const;
export default explorerErrors;

declare module 'i18next' {
  interface Texts {
    explorerErrors: typeof explorerErrors;
  }
}
