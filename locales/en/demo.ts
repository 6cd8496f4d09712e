const demo = {
  discoveryTitle: 'Try a channel',
  discoverySubtitle: 'See how the player works before you add your playlist.',
  badge: 'DEMO',
  addYourSource: 'Add your own playlist',
} as const;
export default demo;

declare module 'i18next' {
  interface Texts {
    demo: typeof demo;
  }
}
