const me = {
  title: 'Me',
} as const;
export default me;

declare module 'i18next' {
  interface Texts {
    me: typeof me;
  }
}
