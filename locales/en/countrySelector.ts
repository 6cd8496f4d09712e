const countrySelector = {
  tvCountry: 'Channel country',
  searchCountry: 'Search for a country',
  nothingFound: 'No country of that name',
} as const;
export default countrySelector;

declare module 'i18next' {
  interface Texts {
    countrySelector: typeof countrySelector;
  }
}
