export default {
  directing: 'الإخراج',
  writing: 'الكتابة',
  camera: 'التصوير',
  acting: 'التمثيل',
  production: 'الإنتاج',
  editing: 'المونتاج',
  sound: 'الصوت',
  art: 'التصميم الفني',
  costume: 'الأزياء والمكياج',
  default: 'فنان',
};
