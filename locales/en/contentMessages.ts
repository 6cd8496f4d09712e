const contentMessages = {
  movies: 'Films',
  series: 'Series',
  totalChannels_one: '{{count}} channel',
  totalChannels_other: '{{count}} channels',
  longPressToFavorite: 'Hold a channel to add it to your favourites.',
  unknownTitle: 'Unknown title',
  unknownActor: 'Unknown actor',
  nextEpisodeUpper: 'UP NEXT',
} as const;
export default contentMessages;

declare module 'i18next' {
  interface Texts {
    contentMessages: typeof contentMessages;
  }
}
