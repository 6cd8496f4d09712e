/**
 * Supplies the explanation shown for an account that the provider has blocked.
 */
const monitoring = {
  accountBannedDetail: 'The provider has blocked this account. Only the provider can open it again.',
} as const;
export default monitoring;

declare module 'i18next' {
  interface Texts {
    monitoring: typeof monitoring;
  }
}
