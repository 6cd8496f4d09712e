export default {
  compositions: 'التشكيلات',
  probable: 'متوقعة',
  official: 'رسمية',
  final_: 'نهائية',
  notYetAnnounced: 'لم تُعلن التشكيلات بعد',
  seeAllStarters: 'عرض كل الأساسيين',
  seeLess: 'عرض أقل',
  showSubstitutes: 'عرض البدلاء',
  hideSubstitutes: 'إخفاء البدلاء',
};
