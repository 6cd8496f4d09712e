export default {
  collections: 'المجموعات',
  all: 'الكل',
  tags: 'الوسوم',
  noCollectionsFound: 'لم يُعثر على مجموعات',
  tryAnotherFilter: 'جرّب تصفية أخرى.',
  viewAll: 'عرض الكل',
  unavailable: 'لا يمكن فتح هذه المجموعة الآن.',
};
