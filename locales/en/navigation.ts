const navigation = {
  home: 'Home',
} as const;
export default navigation;

declare module 'i18next' {
  interface Texts {
    navigation: typeof navigation;
  }
}
