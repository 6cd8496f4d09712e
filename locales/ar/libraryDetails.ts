export default {
  title: 'المكتبة',
  refresh: 'تحديث',
};
