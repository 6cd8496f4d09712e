/**
 * Supplies the English names of the navigation entries; the key and the label can differ, as with
 * nextUp, which reads "Agenda".
 */
const navigation = {
  home: 'Home',
  explorer: 'Explore',
  tv: 'TV',
  nextUp: 'Agenda',
  playlists: 'Playlists',
  monitoring: 'State of the provider',
  liveTv: 'Live TV',
} as const;
export default navigation;

declare module 'i18next' {
  interface Texts {
    navigation: typeof navigation;
  }
}
