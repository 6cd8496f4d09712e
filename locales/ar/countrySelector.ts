export default {
  tvCountry: 'بلد قنواتك التلفازية',
  searchCountry: 'ابحث عن بلد',
};
