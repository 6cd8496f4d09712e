const bookmark = {
  add: 'Watch later',
} as const;
export default bookmark;

declare module 'i18next' {
  interface Texts {
    bookmark: typeof bookmark;
  }
}
