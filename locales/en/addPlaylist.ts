const addPlaylist = {
  body: 'A playlist brings the channels, films and series of your provider. Until you can add your own here, this one shows what Korvello does.',
  defaultName: 'My playlist',
  demo: 'Add the demo playlist',
  diagnosis: {
    botCheckpoint:
      'A protection page stands in front of this server and lets only browsers in. Ask your provider for another address.',
    credentialsRefused:
      'The server refuses this user name or password. Check both for typing mistakes, capitals included.',
    dnsNotFound: 'There is no server named “{{host}}”. Check the address for a typing mistake.',
    dnsNotFoundNoHost: 'There is no server at this address. Check it for a typing mistake.',
    expired: 'Your subscription with this provider has ended.',
    expiredOn: 'Your subscription with this provider ended on {{date}}.',
    malformedLink: 'This link is not complete. It should look like this: {{example}}',
    notAPlaylist:
      'A web page answers at this address, not a playlist. The link should look like this: {{example}}',
    notAPlaylistStore:
      'This link leads to an app store or a web site, not to a playlist. Your provider’s link looks like this: {{example}}',
    notAServer: 'No television server answers at this address. It should look like this: {{example}}',
    unreachable: 'The server does not answer at the moment. Try again later, or ask your provider.',
  },
  failed: 'The playlist could not be added. Try again.',
  later: 'Later',
  title: 'Your first playlist',
} as const;
export default addPlaylist;

declare module 'i18next' {
  interface Texts {
    addPlaylist: typeof addPlaylist;
  }
}
