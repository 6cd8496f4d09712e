/**
 * Holds the English privacy and terms texts with their titles and subtitles. Both long texts are
 * single strings whose paragraphs are parted by \n\n, so a display that collapses line breaks
 * would run them together. The wording makes statements about stored data, password storage and
 * account deletion; a change to any of these in the program calls for a change here, and in the
 * other languages too.
 */
const legal = {
  close: 'Close',
  privacyContent:
    'We keep what the service needs: your e-mail address, your profiles, your playlists with their access data, your favourites and how far you have watched.\n\nIt is there so that you find everything again on each of your devices. We do not sell it and show no advertising with it.\n\nYour password is stored only in a form that nobody can read. What you watch comes straight from your provider, who sees your connection.\n\nWhen you delete your account in the settings, all of this is deleted with it.',
  privacyPolicy: 'Privacy policy',
  termsContent:
    'Korvello plays the channels, films and series of playlists that you add yourself. It comes with no content of its own, and we are not the provider of yours.\n\nUse only playlists that you are allowed to use. You are responsible for what you add and watch.\n\nYour account is for you and your household. Keep your password to yourself, and tell us if somebody else knows it.\n\nWe may change or end parts of the service and will say so in good time. You can delete your account at any moment in the settings.',
  termsOfUse: 'Terms of use',
  privacyPolicySubtitle: 'What happens with your data',
  termsOfUseSubtitle: 'The rules for using Korvello',
} as const;
export default legal;

declare module 'i18next' {
  interface Texts {
    legal: typeof legal;
  }
}
