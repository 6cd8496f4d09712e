export default {
  noTrailerForMovie: 'لا يوجد مقطع دعائي لهذا العمل',
  errorOpeningTrailer: 'تعذّر فتح المقطع الدعائي',
  liveTrending: 'الرائج على الهواء',
  liveTrendingViewers: 'المشاهدون: {{viewers}}',
  recentlyAdded: 'أضيف حديثًا',
};
