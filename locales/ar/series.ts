export default {
  seeAll: 'عرض الكل',
  newBadge: 'جديد',
  watch: 'شاهد',
  loadError: 'تعذّر تحميل هذه الحلقة.',
};
