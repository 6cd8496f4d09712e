/**
 * Tells the user that the account service has trouble but the sign-in stays.
 */
const serviceHealth = {
  title: 'The account service is having trouble',
  body: 'You stay signed in. Some features may be unavailable for a while.',
} as const;
export default serviceHealth;

declare module 'i18next' {
  interface Texts {
    serviceHealth: typeof serviceHealth;
  }
}
