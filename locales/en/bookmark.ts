const bookmark = {
  sectionTitle: 'Watch later',
  removeFromList: 'Remove from the list',
} as const;
export default bookmark;

declare module 'i18next' {
  interface Texts {
    bookmark: typeof bookmark;
  }
}
