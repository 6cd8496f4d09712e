/**
 * Supplies two match texts, a players heading and a reminder label.
 */
const matchDetail = {
  yourPlayers: 'Your players',
  remindMe: 'Remind me',
} as const;
export default matchDetail;

declare module 'i18next' {
  interface Texts {
    matchDetail: typeof matchDetail;
  }
}
