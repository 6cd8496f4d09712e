export default {
  availableTitle: 'يتوفر إصدار جديد',
  firetvHint: 'افتح تطبيق Downloader على هذا الجهاز وأدخل الرمز {{code}}.',
  requiredBody: 'لم يعد هذا الإصدار يعمل مع خدماتنا. حدّث Korvello لمتابعة المشاهدة.',
  requiredTitle: 'حان وقت التحديث',
  updateNow: 'تحديث',
};
