export default {
  title: 'حجم الترجمة',
};
