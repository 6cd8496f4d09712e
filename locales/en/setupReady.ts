const setupReady = {
  title: 'You’re all set',
  subtitle: 'Your playlist is ready. Here are three good places to start.',
  subtitleNoPlaylist: 'Your account is ready. Add a playlist whenever you like.',
  titleLoading: 'Your playlist is still loading',
  subtitleLoading: 'A long playlist takes a few minutes. Everything appears by itself, so you can start now.',
  titleEmpty: 'There is nothing to watch yet',
  subtitleEmpty: 'The playlist was added, but it is empty. Ask your provider why.',
  pairHint: 'Have a TV? Open Korvello on it and pair it with this phone.',
  enter: 'Start watching',
  footer: 'You will find more under Me › Discover.',
  tvFooter: 'You will find more under Settings › Discover.',
} as const;
export default setupReady;

declare module 'i18next' {
  interface Texts {
    setupReady: typeof setupReady;
  }
}
