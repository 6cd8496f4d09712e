const coldStart = {
  finalize: 'Almost there',
  library: 'Opening your library',
  personalData: 'Finding where you left off',
  playlists: 'Loading your playlists',
  profile: 'Getting your profile',
  session: 'Good to see you',
  token: 'Connecting',
} as const;
export default coldStart;

declare module 'i18next' {
  interface Texts {
    coldStart: typeof coldStart;
  }
}
