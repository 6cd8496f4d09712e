export default {
  exit: {
    title: 'لماذا تغادر؟',
    body: 'إجابتك تساعدنا على التحسن. لم يُحذف أي شيء بعد.',
    messageHint: 'هل من شيء آخر؟ (اختياري)',
    skip: 'تخطي',
    continue: 'متابعة',
  },
  reason: {
    playlist_not_working: 'قائمتي لا تعمل',
    add_failed: 'لم أتمكن من إضافة قائمتي',
    missing_feature: 'تنقصه ميزة',
    bugs_slow: 'أخطاء أو بطء',
    other_app: 'أستخدم تطبيقًا آخر',
    no_subscription: 'لم يعد لدي مزوّد',
    other: 'سبب آخر',
  },
};
