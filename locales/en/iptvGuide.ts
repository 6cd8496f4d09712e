/**
 * Explains IPTV to a newcomer in English, as an introduction, three numbered steps and a
 * disclaimer. The step number is part of the key, so adding or moving a step means renaming the
 * title and body together. The same question serves as title and as entryLink.
 */
const iptvGuide = {
  title: 'What is IPTV?',
  intro:
    'IPTV is television over the internet. The app plays the channels, films and series of a service that you choose yourself.',
  step1Title: 'Get a subscription',
  step1Body: 'Television and internet providers offer IPTV, and many channels are free to watch.',
  step2Title: 'Find your access details',
  step2Body:
    'The provider gives you the address of a server with a name and password, or a link to a playlist.',
  step3Title: 'Add them here',
  step3Body: 'Enter them once. Channels, films and series then appear by themselves.',
  disclaimer:
    'The app comes without any channels and sells no subscriptions. Use only services that have the right to show what they offer.',
  entryLink: 'What is IPTV?',
} as const;
export default iptvGuide;

declare module 'i18next' {
  interface Texts {
    iptvGuide: typeof iptvGuide;
  }
}
