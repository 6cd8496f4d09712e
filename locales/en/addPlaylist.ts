const addPlaylist = {
  defaultName: 'My playlist',
  demo: 'No provider yet? Try the demo',
  diagnosis: {
    botCheckpoint: 'This server only lets web browsers in. Ask your provider for another address.',
    credentialsRefused:
      'The server refuses this user name or password. Check both for typing mistakes, capitals included.',
    dnsNotFound: 'There is no server named “{{host}}”. Check the address for a typing mistake.',
    dnsNotFoundNoHost: 'There is no server at this address. Check it for a typing mistake.',
    emptyPlaylist:
      'This playlist is empty: it has no channels, films or series. Ask your provider whether your subscription is active.',
    expired: 'Your subscription with this provider has ended.',
    expiredOn: 'Your subscription with this provider ended on {{date}}.',
    malformedLink: 'This link is not complete. It should look like this: {{example}}',
    notAPlaylist: 'There is no playlist at this address. The link should look like this: {{example}}',
    notAPlaylistStore:
      'This link leads to an app store or a web site, not to a playlist. Your provider’s link looks like this: {{example}}',
    notALink: 'This is a file on a device. Korvello needs a link, which begins with “http”.',
    notAPlaylistStream:
      'This link plays a single channel or film. The link to the whole list looks like this: {{example}}',
    notAServer: 'No television server answers at this address. It should look like this: {{example}}',
    portalWantsLogin:
      'This portal wants a user name and a password, which cannot be entered here. Ask your provider for an Xtream login or an M3U link.',
    portalRefused:
      'The portal refuses this device: “{{reason}}”. Check the MAC address, or ask your provider to add it.',
    portalRefusedKind:
      'The portal does not accept this kind of device: “{{reason}}”. Ask your provider which ones it does.',
    refused:
      'The server answers, but refuses access. Check the user name and password, or ask your provider whether your subscription is active.',
    unreachable:
      'The server does not answer at the moment. Check the address and its port number, or try again later.',
    untrusted:
      'A secure connection to this server is not possible: it has no certificate that a known authority has signed for this address.',
  },
  title: 'Add a playlist',
  firstTitle: 'Your first playlist',
  intro:
    'Your provider gave you a link or a login. Enter it here and Korvello brings your channels, films and series.',
  pasteTitle: 'Copied the message?',
  pasteBody: 'Paste all of it: the link in it is found and filled in.',
  pasteButton: 'Paste',
  pasteEmpty:
    'There is no link on the clipboard. Copy the message from your provider, then paste it, or type the address.',
  typeHintXtream: 'A server with a user name and a password. Most providers give you this.',
  typeHintM3u: 'One long link, often with “get.php” or “.m3u” in it.',
  typeHintMac: 'A portal that knows you by the MAC address of your box.',
  server: 'Server address',
  identifier: 'User name',
  password: 'Password',
  passwordHint: 'From your provider',
  nameOptional: 'Name (optional)',
  playlistName: 'Name',
  m3uUrl: 'Playlist link',
  m3uCarriesXtream: 'This link carries a login, so Korvello can also show programmes and details.',
  portalUrl: 'Portal address',
  macAddress: 'MAC address',
  macAddressInvalid: 'A MAC address has six pairs: 00:1A:79:12:34:56',
  checking: 'Checking with your provider…',
  added: 'Playlist added',
  filling: 'Fetching your channels, films and series…',
  findingOut: 'Finding out why…',
  add: 'Add playlist',
  tryHttp: 'Try without encryption (http)',
  tryHttps: 'Try with encryption (https)',
  linkXtreamFilled: 'Link found: server, user name and password are filled in.',
  linkM3uFilled: 'Link found and filled in.',
  linkMacFilled: 'Link found: portal address and MAC address are filled in.',
  playlistType: 'Kind',
  information: 'Information',
  authentication: 'Connection',
  validating: 'Checking the connection…',
  validatingSubtitle: 'Waiting for your provider. This takes a few seconds.',
  correctFormErrors: 'Please correct the marked fields',
  xtreamRecommendedTip: 'Xtream is recommended: it also brings the guide.',
} as const;
export default addPlaylist;

declare module 'i18next' {
  interface Texts {
    addPlaylist: typeof addPlaylist;
  }
}
