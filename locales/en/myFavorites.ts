/**
 * Supplies the heading for the list of the user's own favourites.
 */
const myFavorites = {
  title: 'My favourites',
} as const;
export default myFavorites;

declare module 'i18next' {
  interface Texts {
    myFavorites: typeof myFavorites;
  }
}
