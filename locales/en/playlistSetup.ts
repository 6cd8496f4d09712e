/**
 * Supplies the English texts shown while a new playlist is prepared. Three steps, validation,
 * monitoring and finalize, have a main line and a second one whose key ends in Sub. At the end
 * autoRedirect counts down, so 5 gives "Continues by itself in 5 seconds".
 */
const playlistSetup = {
  preparingPlaylist: 'Preparing your playlist',
  playlistReady: 'Your playlist is ready',
  fewMoments: 'This takes a few moments.',
  welcomeBack: 'Everything is in place. Enjoy!',
  stepValidation: 'Checking the playlist',
  stepValidationSub: 'Does the provider let us in?',
  stepMonitoring: 'Counting the titles',
  stepMonitoringSub: 'Channels, films and series',
  stepFinalize: 'Putting things in order',
  stepFinalizeSub: 'For the home page and search',
  goToMonitoring: 'Start watching',
  autoRedirect: 'Continues by itself in {{seconds}} seconds',
  skip: 'Continue in the background',
} as const;
export default playlistSetup;

declare module 'i18next' {
  interface Texts {
    playlistSetup: typeof playlistSetup;
  }
}
