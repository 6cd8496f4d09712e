/**
 * Supplies the one English label of the paywall, for privacy.
 */
const paywall = {
  privacy: 'Privacy',
} as const;
export default paywall;

declare module 'i18next' {
  interface Texts {
    paywall: typeof paywall;
  }
}
