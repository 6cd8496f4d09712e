/**
 * Supplies the labels that tell the home side from the away side.
 */
const matchHeader = {
  home: 'Home',
  away: 'Away',
} as const;
export default matchHeader;

declare module 'i18next' {
  interface Texts {
    matchHeader: typeof matchHeader;
  }
}
