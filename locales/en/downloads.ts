const downloads = {
  settingsTitle: 'Downloads',
  settingsSubtitle: 'Where and how films are kept',
} as const;
export default downloads;

declare module 'i18next' {
  interface Texts {
    downloads: typeof downloads;
  }
}
