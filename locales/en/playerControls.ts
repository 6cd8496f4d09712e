/**
 * Supplies the labels and messages of the player controls. While a start is slow,
 * introStartLighter can name another version: a target of "HD" gives "Start in HD".
 */
const playerControls = {
  cancel: 'Cancel',
  play: 'Play',
  pause: 'Pause',
  close: 'Close the player',
  back: 'Back',
  playbackError: 'This cannot be played right now.',
  aspectFit: 'Whole picture',
  aspectCover: 'Full screen',
  smallWindow: 'Small window',
  goLive: 'Go live',
  introSlow: 'This is taking longer than usual…',
  introStartLighter: 'Start in {{target}}',
} as const;
export default playerControls;

declare module 'i18next' {
  interface Texts {
    playerControls: typeof playerControls;
  }
}
