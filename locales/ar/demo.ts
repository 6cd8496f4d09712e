export default {
  discoveryTitle: 'جرّب قناة',
  discoverySubtitle: 'تعرّف على المشغّل قبل إضافة قائمتك.',
  badge: 'تجريبي',
  addYourSource: 'إضافة قائمتك',
};
