const matchDetail = {
  details: 'Details',
  yourPlayers: 'Your players',
  openFailed: 'The channel could not be opened',
  notInPlaylist: 'Not in your playlist',
  searchingPlaylist: 'Searching your playlist…',
  nowOnAir: 'Now: {{title}}',
  watchOn: 'Watch on {{channel}}',
  remindMe: 'Remind me',
  atHome: 'At home',
  inProgress: 'In progress',
  kickoffIn: 'Kick-off in {{time}}',
} as const;
export default matchDetail;

declare module 'i18next' {
  interface Texts {
    matchDetail: typeof matchDetail;
  }
}
