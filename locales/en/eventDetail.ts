const eventDetail = {
  channelNotAvailable: 'This channel is not in your playlist',
} as const;
export default eventDetail;

declare module 'i18next' {
  interface Texts {
    eventDetail: typeof eventDetail;
  }
}
