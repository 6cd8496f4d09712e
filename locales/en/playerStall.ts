/**
 * Supplies the English texts for playback that has stopped. A general message and a diagnosing
 * text serve until the reason is known; the cause group then holds one sentence for each reason.
 * The causes are worded by how sure they are: forbidden says that the subscription may have ended,
 * while inUse states the other device as a fact.
 */
const playerStall = {
  title: 'Playback has stopped',
  message: 'The stream no longer sends anything. Try again, or come back later.',
  close: 'Close',
  retry: 'Try again',
  diagnosing: 'Finding out why…',
  keepsTrying: 'The player keeps trying.',
  cause: {
    deadStream: 'The channel sends nothing at the moment.',
    forbidden:
      'The provider refuses this stream. Your subscription may have ended, or it is in use elsewhere.',
    inUse: 'Your subscription is in use on another device.',
    notFound: 'The provider no longer has this stream.',
    providerBusy: 'The provider has too many viewers right now.',
    serverError: 'The provider’s server has a problem.',
    unreachable: 'The provider cannot be reached. Check your connection.',
    webPage: 'The provider sends a web page instead of this channel.',
  },
} as const;
export default playerStall;

declare module 'i18next' {
  interface Texts {
    playerStall: typeof playerStall;
  }
}
