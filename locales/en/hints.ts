/**
 * Supplies short English tips about features, with two button texts that are shared by them. A tip
 * is a nested object of title and body, so a new one needs both to match its neighbours. The
 * tvLongPress text speaks of the OK key, which suits a remote control.
 */
const hints = {
  gotIt: 'Got it',
  open: 'Show me',
  liveQuality: {
    title: 'Several qualities per channel',
    body: 'Korvello picks one for you. You can choose which it prefers.',
  },
  autoplayNext: {
    title: 'Sit back',
    body: 'Episodes follow each other by themselves. Close the card to watch the credits.',
  },
  xray: {
    title: 'Who is that?',
    body: 'Open X-Ray in the controls to see the cast while you watch.',
  },
  moodRoulette: {
    title: 'Can’t decide?',
    body: 'Describe your mood and Korvello finds something in your playlist.',
  },
  sync: {
    title: 'Your devices are in sync',
    body: 'Start on the phone and carry on on the TV.',
  },
  tvLongPress: {
    title: 'Hold OK',
    body: 'A long press on a channel opens its options.',
  },
} as const;
export default hints;

declare module 'i18next' {
  interface Texts {
    hints: typeof hints;
  }
}
