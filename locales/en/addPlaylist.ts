const addPlaylist = {
  body: 'A playlist brings the channels, films and series of your provider. Until you can add your own here, this one shows what Korvello does.',
  demo: 'Add the demo playlist',
  failed: 'The playlist could not be added. Try again.',
  later: 'Later',
  title: 'Your first playlist',
} as const;
export default addPlaylist;

declare module 'i18next' {
  interface Texts {
    addPlaylist: typeof addPlaylist;
  }
}
