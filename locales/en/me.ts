/**
 * Supplies the English texts of the personal area: its entries, the favourites tabs and the
 * messages for empty lists. Bookmarks, favourites and teams have separate empty messages, so the
 * caller picks by list.
 */
const me = {
  title: 'Me',
  downloads: 'Downloads',
  favorites: 'Favourites',
  watchLater: 'Watch later',
  myPlaylist: 'My playlist',
  changePlaylist: 'Change playlist',
  settings: 'Settings',
  account: 'Account',
  help: 'Help',
  emptyBookmarks: 'Nothing saved for later yet',
  emptyFavorites: 'No favourites here yet',
  emptyTeams: 'No favourite teams yet',
  favoritesMovies: 'Films',
  favoritesSeries: 'Series',
  favoritesTeams: 'Teams',
  addFavorite: 'Add a favourite',
} as const;
export default me;

declare module 'i18next' {
  interface Texts {
    me: typeof me;
  }
}
