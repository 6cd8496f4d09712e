export default {
  tvCountry: 'بلد القنوات',
  searchCountry: 'ابحث عن بلد',
  nothingFound: 'لا يوجد بلد بهذا الاسم',
};
