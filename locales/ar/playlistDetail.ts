export default {
  subscriptionExpired: 'انتهى الاشتراك',
  expiresIn: 'ينتهي خلال {{time}}',
  server: 'الخادم: {{location}}',
  channelHealth: 'حالة القنوات',
  channelHealthSubtitle: 'اعرف أي القنوات تعمل',
  dataRefreshed: 'تم تحديث البيانات',
  loadingData: 'جارٍ التحميل…',
  loadingError: 'تعذّر تحميل التفاصيل',
  retry: 'إعادة المحاولة',
};
