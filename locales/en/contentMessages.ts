const contentMessages = {
  movies: 'Films',
  series: 'Series',
} as const;
export default contentMessages;

declare module 'i18next' {
  interface Texts {
    contentMessages: typeof contentMessages;
  }
}
