const tvV2 = {
  nav: {
    search: 'Search',
    live: 'Live TV',
    agenda: 'Agenda',
    settings: 'Settings',
  },
} as const;
export default tvV2;

declare module 'i18next' {
  interface Texts {
    tvV2: typeof tvV2;
  }
}
