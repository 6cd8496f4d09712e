/**
 * Supplies two kinds of refusal by the provider: expired concerns the whole account, listRefused a
 * single list within it.
 */
const playlist = {
  expired: {
    title: 'Your provider refuses this account',
    message: 'The subscription may have ended. Renew it there, or choose another playlist.',
  },
  listRefused: 'Your provider refuses this list. Ask whether your subscription includes it.',
} as const;
export default playlist;

declare module 'i18next' {
  interface Texts {
    playlist: typeof playlist;
  }
}
