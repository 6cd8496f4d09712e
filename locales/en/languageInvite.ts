/**
 * Offers a switch to Portuguese; the language is written into the texts, so they fit no other.
 */
const languageInvite = {
  title: 'Korvello in Portuguese?',
  body: 'Your device speaks Portuguese, and so does Korvello.',
  accept: 'Switch to Portuguese',
  decline: 'No, thanks',
} as const;
export default languageInvite;

declare module 'i18next' {
  interface Texts {
    languageInvite: typeof languageInvite;
  }
}
