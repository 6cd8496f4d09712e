export default {
  conflict: 'المشاهدة جارية على جهاز آخر',
  activeOn: 'هذا الاشتراك مستخدم على {{device}}.',
  warning: 'قد تؤدي المشاهدة على الجهازين إلى توقف أحدهما.',
  cancel: 'إلغاء',
  watchAnyway: 'المشاهدة على أي حال',
};
