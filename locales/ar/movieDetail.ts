export default {
  similar: 'عناوين مشابهة',
  director: 'الإخراج',
  loadFailedTitle: 'تعذّر تحميل هذا الفيلم',
};
