export default {
  discoveryTitle: 'جرّب قناة',
  discoverySubtitle: 'تعرّف على المشغّل قبل إضافة قائمة التشغيل.',
  badge: 'تجريبي',
  addYourSource: 'أضف قائمة تشغيلك',
};
