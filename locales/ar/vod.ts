export default {
  seeAll: 'عرض الكل',
  newBadge: 'جديد',
  watch: 'شاهد',
};
