const tvV2 = {
  nav: {
    search: 'Search',
    live: 'Live TV',
    agenda: 'Agenda',
    settings: 'Settings',
  },
  settings: {
    playlist: {
      refreshNow: 'Refresh now',
      test: 'Test',
      testFail: 'The playlist does not work at the moment',
      testOk: 'The playlist works',
      testSub: 'Ask the provider whether it works',
      testing: 'Testing the playlist…',
      use: 'Watch this one',
    },
  },
} as const;
export default tvV2;

declare module 'i18next' {
  interface Texts {
    tvV2: typeof tvV2;
  }
}
