const channelHero = {
  whereToWatch: 'Where to watch',
  broadcastNotAnnounced: 'No broadcaster announced yet',
  availableCount: '{{available}} of {{total}} available',
} as const;
export default channelHero;

declare module 'i18next' {
  interface Texts {
    channelHero: typeof channelHero;
  }
}
