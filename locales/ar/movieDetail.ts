export default {
  play: 'تشغيل',
  similar: 'عناوين مشابهة',
  director: 'الإخراج',
  loadFailedTitle: 'تعذّر تحميل هذا الفيلم',
};
