export default {
  stepOf: 'الخطوة {{current}} من {{total}} · {{label}}',
  tvAddPlaylistTitle: 'أضف قائمتك',
  tvAddPlaylistSubtitle: 'أعطاك مزوّدك رابطًا أو بيانات دخول. اضغط OK على حقل للكتابة.',
  tvSectionFormat: 'ماذا استلمت؟',
  tvTypeM3u: 'رابط (M3U)',
  tvTypeXtream: 'اسم مستخدم وكلمة مرور',
  tvTypeMac: 'بوابة (MAC)',
  tvSectionDetails: 'التفاصيل',
  macPortalLimited: 'تعرض البوابات تفاصيل أقل عن الأفلام والمسلسلات من القوائم الأخرى.',
  validateAndContinue: 'تحقق وأضف',
  skipNoSubscription: 'لاحقًا',
};
