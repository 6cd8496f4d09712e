export default {
  seeAll: 'عرض الكل',
  newBadge: 'جديد',
  watch: 'شاهد',
  moreLikeThis: 'المزيد من هذا النوع',
};
