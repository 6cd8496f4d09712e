const terms = {
  mustAccept: 'Please accept the terms first',
  title: 'Terms',
} as const;
export default terms;

declare module 'i18next' {
  interface Texts {
    terms: typeof terms;
  }
}
