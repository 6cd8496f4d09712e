export default {
  directing: 'الإخراج',
  writing: 'الكتابة',
  camera: 'التصوير',
};
