/**
 * Supplies the account label and the text for an unknown date.
 */
const serverInfo = {
  invalidDate: 'Date unknown',
  authentication: 'Account',
} as const;
export default serverInfo;

declare module 'i18next' {
  interface Texts {
    serverInfo: typeof serverInfo;
  }
}
