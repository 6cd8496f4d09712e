const subtitleSize = {
  title: 'Subtitle size',
} as const;
export default subtitleSize;

declare module 'i18next' {
  interface Texts {
    subtitleSize: typeof subtitleSize;
  }
}
