export default {
  director: 'الإخراج',
  loadFailedTitle: 'تعذّر تحميل هذا الفيلم',
};
