const profiles = {
  switchProfile: 'Switch profile',
  whoIsWatching: 'Who is watching?',
} as const;
export default profiles;

declare module 'i18next' {
  interface Texts {
    profiles: typeof profiles;
  }
}
