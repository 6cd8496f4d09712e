/**
 * Supplies the message for a title that could not be found.
 */
const mediaDetailExtra = {
  mediaNotFound: 'This title could not be found',
} as const;
export default mediaDetailExtra;

declare module 'i18next' {
  interface Texts {
    mediaDetailExtra: typeof mediaDetailExtra;
  }
}
