const playerStall = {
  title: 'Playback has stopped',
  message: 'The stream no longer sends anything. Try again, or come back later.',
  close: 'Close',
  retry: 'Try again',
} as const;
export default playerStall;

declare module 'i18next' {
  interface Texts {
    playerStall: typeof playerStall;
  }
}
