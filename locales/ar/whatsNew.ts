export default {
  eyebrow: 'ما الجديد',
  title_zero: 'لا ميزات جديدة',
  title_one: 'ميزة جديدة',
  title_two: 'ميزتان جديدتان',
  title_few: '{{count}} ميزات جديدة',
  title_many: '{{count}} ميزة جديدة',
  title_other: '{{count}} ميزة جديدة',
  seeAll: 'عرض كل الميزات',
  later: 'لاحقًا',
  tvHint: 'OK للتجربة · رجوع للإغلاق',
};
