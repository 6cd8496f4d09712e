export default {
  tvCountry: 'بلد قنواتك التلفزيونية',
  searchCountry: 'ابحث عن بلد',
};
