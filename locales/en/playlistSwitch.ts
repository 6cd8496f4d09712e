/**
 * Reports a failed playlist change; the error follows a full stop, so it should be a sentence.
 */
const playlistSwitch = {
  failed: 'The playlist could not be changed. {{error}}',
} as const;
export default playlistSwitch;

declare module 'i18next' {
  interface Texts {
    playlistSwitch: typeof playlistSwitch;
  }
}
