const liveTv = {
  guideYesterday: 'Yesterday',
} as const;
export default liveTv;

declare module 'i18next' {
  interface Texts {
    liveTv: typeof liveTv;
  }
}
