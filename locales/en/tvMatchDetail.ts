const tvMatchDetail = {
  lineups: 'Line-ups',
} as const;
export default tvMatchDetail;

declare module 'i18next' {
  interface Texts {
    tvMatchDetail: typeof tvMatchDetail;
  }
}
