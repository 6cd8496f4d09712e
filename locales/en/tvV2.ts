const tvV2 = {
  nav: { search: 'Search', live: 'Live TV', agenda: 'Agenda', settings: 'Settings' },
  settings: {
    playlist: {
      refreshNow: 'Refresh now',
      test: 'Test',
      testFail: 'The playlist does not work at the moment',
      testOk: 'The playlist works',
      testSub: 'Ask the provider whether it works',
      testing: 'Testing the playlist…',
      use: 'Watch this one',
      kicker: 'Your playlists',
      autoLive: 'Channels',
      autoLiveValue: 'Every 6 hours',
      autoVod: 'Films and series',
      autoVodValue: 'Every 12 hours',
      autoLast: 'Last refresh',
      noMovies: 'no films or series',
      health: {
        online: 'works',
        warning: 'unstable',
        offline: 'does not answer',
        maintenance: 'maintenance',
        checking: 'being checked',
      },
      expired: 'Expired',
      noExpiry: 'No end date',
      expires: 'Until {{date}}',
      channels_one: '{{n}} channel',
      channels_other: '{{n}} channels',
      movies_one: '{{n}} film',
      movies_other: '{{n}} films',
      series_one: '{{n}} series',
      series_other: '{{n}} series',
    },
    key: { okLong: 'Hold OK' },
    hint: {
      usePlaylist: 'Watch',
      manage: 'Rename, test, delete',
      choose: 'Choose',
      sections: 'Back to the list',
      change: 'Change',
      toggle: 'Show or hide',
      bulk: 'All at once',
      try: 'Try it',
      open: 'Open',
    },
    account: {
      languageKicker: 'Language',
      signOutBody:
        'Everything of your account leaves this television. It is all there again when you sign in.',
      delete: 'Delete account',
      deleteSub: 'For good, on all devices',
      deleteTitle: 'Delete your account?',
      deleteBody: 'Your profiles, playlists, favourites and history are deleted for good, on all devices.',
      deleteFailed: 'Nothing was deleted and you are still signed in. Please try again later.',
    },
    section: { account: 'Account & profiles', help: 'Help' },
  },
} as const;
export default tvV2;

declare module 'i18next' {
  interface Texts {
    tvV2: typeof tvV2;
  }
}
