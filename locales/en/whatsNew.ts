const whatsNew = {
  eyebrow: 'What’s new',
  title_one: '{{count}} new feature',
  title_other: '{{count}} new features',
  seeAll: 'See all features',
  later: 'Later',
  tvHint: 'OK to try it · Back to close',
} as const;
export default whatsNew;

declare module 'i18next' {
  interface Texts {
    whatsNew: typeof whatsNew;
  }
}
