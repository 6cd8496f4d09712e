const offline = {
  fullScreenTitle: 'You are offline',
  retry: 'Check again',
  stillOffline: 'Still no connection',
} as const;
export default offline;

declare module 'i18next' {
  interface Texts {
    offline: typeof offline;
  }
}
