export default {
  nav: {
    search: 'بحث',
    live: 'البث المباشر',
    agenda: 'الأجندة',
    settings: 'الإعدادات',
  },
  settings: {
    playlist: {
      refreshNow: 'تحديث الآن',
      test: 'اختبار',
      testFail: 'القائمة لا تعمل حاليًا',
      testOk: 'القائمة تعمل',
      testSub: 'سؤال المزوّد إن كانت تعمل',
      testing: 'جارٍ اختبار القائمة…',
      use: 'مشاهدة هذه',
    },
  },
};
