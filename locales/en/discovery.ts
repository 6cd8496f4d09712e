const discovery = {
  explorer: {
    inPlaylistDot: 'In your playlist',
  },
} as const;
export default discovery;

declare module 'i18next' {
  interface Texts {
    discovery: typeof discovery;
  }
}
