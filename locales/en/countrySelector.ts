const countrySelector = {
  tvCountry: 'Country of your TV channels',
  searchCountry: 'Search for a country',
} as const;
export default countrySelector;

declare module 'i18next' {
  interface Texts {
    countrySelector: typeof countrySelector;
  }
}
