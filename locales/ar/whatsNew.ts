export default {
  eyebrow: 'ما الجديد',
  title_zero: 'ميزات جديدة: {{count}}',
  title_one: 'ميزات جديدة: {{count}}',
  title_two: 'ميزات جديدة: {{count}}',
  title_few: 'ميزات جديدة: {{count}}',
  title_many: 'ميزات جديدة: {{count}}',
  title_other: 'ميزات جديدة: {{count}}',
  seeAll: 'عرض كل الميزات',
  later: 'لاحقًا',
  tvHint: 'OK للتجربة · رجوع للإغلاق',
};
