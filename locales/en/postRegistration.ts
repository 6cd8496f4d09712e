/**
 * Supplies the English texts for the steps after registration: adding a playlist on the
 * television, then following teams. The stepOf text takes three values, so 1, 2 and "Details" give
 * "Step 1 of 2 · Details". The three tvType labels name the ways to enter a playlist.
 */
const postRegistration = {
  stepOf: 'Step {{current}} of {{total}} · {{label}}',
  tvAddPlaylistTitle: 'Add your playlist',
  tvAddPlaylistSubtitle: 'Your provider gave you a link or a login. Press OK on a field to type.',
  tvSectionFormat: 'What did you get?',
  tvTypeM3u: 'A link (M3U)',
  tvTypeXtream: 'User name and password',
  tvTypeMac: 'Portal (MAC)',
  tvSectionDetails: 'Details',
  macPortalLimited: 'Portals show fewer details of films and series than other playlists.',
  validateAndContinue: 'Check and add',
  skipNoSubscription: 'Later',
  followTitle: 'Who do you support?',
  followSubtitle: 'Follow clubs, competitions and players. We find the channel for every match.',
  followContinueWithout: 'Continue without',
  skip: 'Skip',
  finish: 'Finish',
} as const;
export default postRegistration;

declare module 'i18next' {
  interface Texts {
    postRegistration: typeof postRegistration;
  }
}
